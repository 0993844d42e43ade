// Writes, lists and reads zip archives, and compresses data in memory.
//
// An open archive is identified by a small number; 0 means none. Functions that return an int return the zip
// library's code, 0 for success. Names and comments in archives are in Windows-1252.
#pragma once

#include <QByteArray>
#include <map>
#include <vector>

#include "runtime/values/fault.h"

class Output;

class n_ziplib {
 public:
  // ---- writing: open, import each file, close
  unsigned of_zipopen(const Text& as_filename);  // creates an archive; returns 0 after an error message
  unsigned of_zipopen(const Output& salida);     // creates an archive in a file that is already open
  // Adds a file under the given path, without the drive. Returns -1 if the file can't be opened.
  int of_importfile(unsigned aul_zipfile, const Text& as_filename);
  int of_zipclose(unsigned aul_zipfile, const Text& as_comment);
  // Add a file to the archive: open it, write its data, close it. It gets the name and the time of
  // `as_filename` on the disk.
  int of_zipopennewfileinzip(unsigned aul_zipfile, const Text& as_filename);
  int of_zipwriteinfileinzip(unsigned aul_zipfile, const QByteArray& ablob_data);
  int of_zipclosefileinzip(unsigned aul_zipfile);
  // Add data that are already compressed, such as from of_extractblobraw().
  int of_zipopennewfileinzip2(unsigned aul_zipfile, const Text& as_filename, int ai_method, int ai_level);
  int of_zipclosefileinzipraw(unsigned aul_zipfile, unsigned aul_origsize, unsigned aul_crc);

  // ---- reading
  unsigned of_unzopen(const Text& as_filename);  // opens an archive; returns 0 after an error message
  int of_unzclose(unsigned aul_unzfile);
  // Returns a line for each file, in the form that d_zipdirectory imports; "" after a message.
  Text of_dwdirectory(const Text& as_filename);
  // Extracts a file, or the current one if `as_filename` is "". If this fails, shows a message and writes
  // nothing.
  bool of_extractfile(unsigned aul_unzfile, const Text& as_filename, const Text& as_filepath);

  // of_entradas() and of_extraer() show no messages, but return faults for the caller to show.
  struct Entrada {
    Text fullname;                // the name with its folders, as stored
    bool has_control_characters;  // in `fullname`, where normal programs write none
    bool has_password;
    qint64 size;
  };
  Fault of_entradas(const Text& ruta, std::vector<Entrada>& entradas);       // lists all files and folders
  Fault of_extraer(const Text& ruta, const std::map<Text, Text>& destinos);  // extracts each file to its path

  // These work with the archive's current file: the first one, until another is chosen.
  int of_unzgotofirstfile(unsigned aul_unzfile);
  int of_unzgotonextfile(unsigned aul_unzfile);  // returns -100 after the last file
  int of_unzlocatefile(unsigned aul_unzfile, const Text& as_filename);
  // Returns the line that of_dwdirectory() contains for the current file; "" for a folder.
  Text of_unzgetcurrentfileinfo(unsigned aul_unzfile);
  int of_unzopencurrentfile(unsigned aul_unzfile);
  int of_unzopencurrentfile2(unsigned aul_unzfile, int& ai_method, int& ai_level);  // to read compressed data
  int of_unzreadcurrentfile(unsigned aul_unzfile, QByteArray& ablob_data, unsigned aul_destlen);
  int of_unzclosecurrentfile(unsigned aul_unzfile);
  int of_unzgetglobalinfo(unsigned aul_unzfile, unsigned& aul_entries, unsigned& aul_cmtsize);
  Text of_unzgetglobalcomment(unsigned aul_unzfile);

  // Read a file of the archive into memory, and set `as_filename` to its stored name. Return false after a
  // message.
  bool of_extractblob(unsigned aul_unzfile, Text& as_filename, QByteArray& ablob_data);
  bool of_extractblobraw(unsigned aul_unzfile, Text& as_filename, QByteArray& ablob_data,
                         unsigned& aul_origsize, unsigned& aul_crc, int& ai_method, int& ai_level);

  // ---- in memory. These return false after a message; then the destination is empty. Texts are compressed
  // as UTF-16, two bytes for each character.
  bool of_compress(const QByteArray& ablob_source, QByteArray& ablob_dest);
  bool of_compress(const Text& as_source, QByteArray& ablob_dest);
  bool of_compress2(const QByteArray& ablob_source, QByteArray& ablob_dest, int ai_level);
  bool of_compress2(const Text& as_source, QByteArray& ablob_dest, int ai_level);
  bool of_uncompress(const QByteArray& ablob_src, unsigned aul_destlen, QByteArray& ablob_dest);
  bool of_uncompress(const QByteArray& ablob_src, unsigned aul_destlen, Text& as_dest);
  Text of_zlibversion();

  // ---- small things
  int of_internal_fa(const Text& as_extension);  // 1 if files with this extension are marked as text
  Text of_replaceall(const Text& as_oldstring, const Text& as_findstr, const Text& as_replace);
  bool of_getbit(const Value& al_decimal, int aui_bit);  // bit 1 is the least significant one
};
