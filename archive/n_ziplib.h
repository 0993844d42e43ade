// The program's zip service: archives written, listed and read, and data compressed in memory.
//
// An open archive is a small number, 0 is none. What answers an int gives the library's code: 0 when it
// worked. Names and comments stand in an archive as Windows-1252.
#pragma once

#include <QByteArray>
#include <map>
#include <vector>

#include "runtime/values/fault.h"

class Output;

class n_ziplib {
 public:
  // ---- writing: open, import each file, close
  unsigned of_zipopen(const Text& as_filename);  // a new one; 0 after a message
  unsigned of_zipopen(const Output& salida);     // the same in a file that is being written
  // Adds a file under its path, without the drive. -1 when it can't be opened.
  int of_importfile(unsigned aul_zipfile, const Text& as_filename);
  int of_zipclose(unsigned aul_zipfile, const Text& as_comment);
  // The same step by step; `as_filename` gives name and time.
  int of_zipopennewfileinzip(unsigned aul_zipfile, const Text& as_filename);
  int of_zipwriteinfileinzip(unsigned aul_zipfile, const QByteArray& ablob_data);
  int of_zipclosefileinzip(unsigned aul_zipfile);
  // For data that are compressed already, as of_extractblobraw() gives them.
  int of_zipopennewfileinzip2(unsigned aul_zipfile, const Text& as_filename, int ai_method, int ai_level);
  int of_zipclosefileinzipraw(unsigned aul_zipfile, unsigned aul_origsize, unsigned aul_crc);

  // ---- reading
  unsigned of_unzopen(const Text& as_filename);  // 0 after a message
  int of_unzclose(unsigned aul_unzfile);
  // One line for each file, which d_zipdirectory imports; "" after a message.
  Text of_dwdirectory(const Text& as_filename);
  // Writes an entry to a file, all of it or, after a message, nothing. "" is the current one.
  bool of_extractfile(unsigned aul_unzfile, const Text& as_filename, const Text& as_filepath);

  // The same for windows that tell in the user's own words why an archive can't be read.
  struct Entrada {
    Text fullname;                // as it is stored
    bool has_control_characters;  // in its name, which no program writes
    bool has_password;
    qint64 size;
  };
  Fault of_entradas(const Text& ruta, std::vector<Entrada>& entradas);       // every one, folders too
  Fault of_extraer(const Text& ruta, const std::map<Text, Text>& destinos);  // files, by entry

  // The current entry: the first one, until another is chosen.
  int of_unzgotofirstfile(unsigned aul_unzfile);
  int of_unzgotonextfile(unsigned aul_unzfile);  // -100 behind the last one
  int of_unzlocatefile(unsigned aul_unzfile, const Text& as_filename);
  Text of_unzgetcurrentfileinfo(unsigned aul_unzfile);  // its line; "" for a folder
  int of_unzopencurrentfile(unsigned aul_unzfile);
  int of_unzopencurrentfile2(unsigned aul_unzfile, int& ai_method, int& ai_level);  // as it is stored
  int of_unzreadcurrentfile(unsigned aul_unzfile, QByteArray& ablob_data, unsigned aul_destlen);
  int of_unzclosecurrentfile(unsigned aul_unzfile);
  int of_unzgetglobalinfo(unsigned aul_unzfile, unsigned& aul_entries, unsigned& aul_cmtsize);
  Text of_unzgetglobalcomment(unsigned aul_unzfile);

  // An entry in memory; its name comes back as it is stored. False after a message.
  bool of_extractblob(unsigned aul_unzfile, Text& as_filename, QByteArray& ablob_data);
  bool of_extractblobraw(unsigned aul_unzfile, Text& as_filename, QByteArray& ablob_data,
                         unsigned& aul_origsize, unsigned& aul_crc, int& ai_method, int& ai_level);

  // ---- in memory: false after a message, with nothing in the destination. Texts go as two bytes a
  // character.
  bool of_compress(const QByteArray& ablob_source, QByteArray& ablob_dest);
  bool of_compress(const Text& as_source, QByteArray& ablob_dest);
  bool of_compress2(const QByteArray& ablob_source, QByteArray& ablob_dest, int ai_level);
  bool of_compress2(const Text& as_source, QByteArray& ablob_dest, int ai_level);
  bool of_uncompress(const QByteArray& ablob_src, unsigned aul_destlen, QByteArray& ablob_dest);
  bool of_uncompress(const QByteArray& ablob_src, unsigned aul_destlen, Text& as_dest);
  Text of_zlibversion();

  // ---- small things
  int of_internal_fa(const Text& as_extension);  // 1 when such files are marked as text
  Text of_replaceall(const Text& as_oldstring, const Text& as_findstr, const Text& as_replace);
  bool of_getbit(const Value& al_decimal, int aui_bit);  // 1 is the least significant one
};
