// Lists and reads archives.
#include <minizip/unzip.h>

#include <QDateTime>
#include <QFile>

#include "archive/archivos_abiertos.h"
#include "archive/n_ziplib.h"
#include "common/messagebox.h"
#include "runtime/files/files.h"
#include "runtime/values/ansi.h"
#include "runtime/values/functions.h"

namespace {

// Reads zip archives through the numbers of archivos_abiertos, so callers hold a number and not
// the library's handle. An open archive has one current file, which the functions for choosing,
// describing, opening and reading share. Its data must be opened before they are read, and closed
// afterwards, which is also when the library reports a wrong checksum. Some methods only pass on
// the library's codes, others show messages, while of_entradas() and of_extraer() return faults
// and close the archive themselves.
constexpr int sin_mayusculas = 2;  // the library's code for comparing names without case
constexpr unsigned bloque = 8192;
constexpr const char* danados = "Los datos están dañados o incompletos.";
// Starts with a space because it is appended to another sentence.
constexpr const char* use_otro = " Copie el archivo de nuevo de donde lo obtuvo, o use otro.";

// An unknown number gives null, which the library answers with UNZ_PARAMERROR.
unzFile archivo(unsigned numero) { return archivos_abiertos::buscar(numero); }

// Shows no message, so that both of_unzopen() and the functions that return faults can use it.
unsigned abrir(const Text& ruta) {
  return archivos_abiertos::agregar(unzOpen64(QFile::encodeName(real_path(ruta).text()).constData()));
}

// Returns `codigo`, a result of the zip library. Shows a message first if it is one of the errors below.
int avisar(int codigo, const char* funcion) {
  // Other codes pass silently, among them UNZ_END_OF_LIST_OF_FILE, which is how a loop over the
  // files normally ends.
  const char* const texto = codigo == UNZ_PARAMERROR      ? "Parameter Error!"
                            : codigo == UNZ_BADZIPFILE    ? "Bad zip file!"
                            : codigo == UNZ_INTERNALERROR ? "Internal Error!"
                            : codigo == UNZ_CRCERROR      ? "CRC Error!"
                                                          : nullptr;
  if (texto) messagebox(Text("Ziplib Error in ") + funcion, texto, icon::StopSign);
  return codigo;
}

// An archive that is opened without a message. If that fails, `numero` is 0, and reading fails, too.
struct Abierto {
  explicit Abierto(const Text& ruta) : numero(abrir(ruta)) {}
  // If opening failed, quitar(0) gives null, and unzClose() just returns an error code, which is
  // ignored.
  ~Abierto() { unzClose(archivos_abiertos::quitar(numero)); }
  // A copy would close the same number a second time, when another archive may already have it.
  Abierto(const Abierto&) = delete;
  const unsigned numero;
};

struct Actual {
  // Zeroed, so that sizes, flags and date are 0 if the library can't describe the current file.
  unz_file_info64 datos{};
  Text nombre;
};

Actual actual(unsigned numero) {
  Actual actual;
  // The format stores the length of a name in 16 bits, so 65535 is the limit. A name that fills
  // the buffer gets no terminating zero, so the length is taken from `size_filename`.
  QByteArray nombre(0xFFFF, '\0');  // the longest possible name
  if (unzGetCurrentFileInfo64(archivo(numero), &actual.datos, nombre.data(), uLong(nombre.size()), nullptr, 0,
                              nullptr, 0) == UNZ_OK)
    actual.nombre = ansi::decode({nombre.constData(), std::size_t(actual.datos.size_filename)});
  return actual;
}

// Tabs and line breaks count too. In of_dwdirectory() they would split a name into several fields
// or lines.
bool tiene_caracteres_de_control(const Text& nombre) {
  return std::ranges::any_of(nombre.text(), [](QChar c) { return c < u' ' || c == u'\x7F'; });
}

// Goes to the file `nombre` of the archive. Returns false after an error message.
bool ubicar(n_ziplib& zip, unsigned numero, const Text& nombre, const char* funcion) {
  // An empty or null name means the current file, so nothing is moved.
  if (coalesce(nombre, "") == "" || zip.of_unzlocatefile(numero, nombre) >= 0) return true;
  messagebox(Text("Ziplib Error in ") + funcion, "Unable to locate file '" + nombre + "' within archive!",
             icon::StopSign);
  return false;
}

// Copies the archive's open file, and checks its size: a single wrong bit can end the data early, or make
// them endless.
Fault copiar(unsigned numero, qint64 tamano, const Output& salida) {
  QByteArray parte(bloque, '\0');
  qint64 copiado = 0;
  int leido = 0;
  // Reading goes on when `copiado` equals `tamano`, because only a read that returns 0 proves that
  // the data end there. For 10000 bytes, the reads give 8192, 1808 and 0. If the data don't end,
  // the second read brings the total to 16384, and the loop stops.
  while (copiado <= tamano && (leido = unzReadCurrentFile(archivo(numero), parte.data(), bloque)) > 0) {
    salida(parte.left(leido));
    copiado += leido;
  }
  // Closing compares the checksum once all data are read, so its result is part of the verdict.
  const int al_cerrar = unzCloseCurrentFile(archivo(numero));
  if (leido == 0 && copiado == tamano && al_cerrar == UNZ_OK) return {};
  return danados;
}

// Extracts the current file. `del_archivo` tells whether a fault is in the archive, not on the disk.
Fault extraer(unsigned numero, const Text& destino, bool& del_archivo) {
  // `del_archivo` is set only inside this callback. If write_file() fails without a fault from the
  // archive, it stays false, provided that the caller passed it as false.
  return write_file(destino, [&](const Output& salida) {
    const qint64 tamano = qint64(actual(numero).datos.uncompressed_size);
    const Fault fallo =
        unzOpenCurrentFile(archivo(numero)) == UNZ_OK ? copiar(numero, tamano, salida) : danados;
    del_archivo = bool(fallo);
    return fallo;
  });
}

// Reads the archive's open file into memory. Returns false after a message; then `datos` is empty.
bool leer_entera(n_ziplib& zip, unsigned numero, int al_abrir, qint64 tamano, const char* funcion,
                 QByteArray& datos) {
  // `al_abrir` is the result of an open that the caller has already tried; if that failed, it
  // stands in for the result of reading. A size of 4 GB or more doesn't fit in the limit, so such
  // an entry ends in the message below.
  const int leido =
      al_abrir == UNZ_OK ? zip.of_unzreadcurrentfile(numero, datos, unsigned(tamano)) : al_abrir;
  // Runs even after a failed read, so that the entry doesn't stay open.
  const int al_cerrar = zip.of_unzclosecurrentfile(numero);
  // The library compares no checksum for data read in compressed form, so for those the size is
  // what shows missing data.
  if (leido == UNZ_OK && al_cerrar == UNZ_OK && datos.size() == tamano) return true;
  datos = QByteArray();
  messagebox(Text("Ziplib Error in ") + funcion, danados, icon::StopSign);
  return false;
}

}  // namespace

unsigned n_ziplib::of_unzopen(const Text& as_filename) {
  // The caller must give the number back with of_unzclose().
  const unsigned numero = abrir(as_filename);
  if (numero == 0)
    messagebox("Ziplib Error in of_unzOpen", "The zip file is invalid or can't be found!", icon::StopSign);
  return numero;
}

int n_ziplib::of_unzclose(unsigned aul_unzfile) { return unzClose(archivos_abiertos::quitar(aul_unzfile)); }

int n_ziplib::of_unzgotofirstfile(unsigned aul_unzfile) {
  return avisar(unzGoToFirstFile(archivo(aul_unzfile)), "of_unzGotoFirstFile");
}

int n_ziplib::of_unzgotonextfile(unsigned aul_unzfile) {
  return avisar(unzGoToNextFile(archivo(aul_unzfile)), "of_unzGotoNextFile");
}

Text n_ziplib::of_dwdirectory(const Text& as_filename) {
  const unsigned numero = of_unzopen(as_filename);
  if (numero == 0) {
    messagebox("Ziplib Error in of_DWDirectory", "Unable to open the zip archive file!", icon::StopSign);
    return "";
  }
  QStringList lineas;
  int codigo = of_unzgotofirstfile(numero);
  // Goes through the archive by moving its current file. Folders give "" and are left out, as are
  // names with control characters.
  for (; codigo == UNZ_OK; codigo = of_unzgotonextfile(numero))
    if (const Text linea = of_unzgetcurrentfileinfo(numero);
        linea != "" && !tiene_caracteres_de_control(actual(numero).nombre))
      lineas += linea.text();
  of_unzclose(numero);
  // Any other code means that the directory couldn't be read to its end; then no partial list is
  // returned.
  return codigo == UNZ_END_OF_LIST_OF_FILE ? lineas.join("\r\n") : "";
}

Fault n_ziplib::of_entradas(const Text& ruta, std::vector<Entrada>& entradas) {
  const Abierto abierto(ruta);
  // Calls the library directly, because of_unzgotofirstfile() would show a message. If the archive
  // didn't open, this returns an error, the loop is skipped and the fault below is returned.
  int codigo = unzGoToFirstFile(archivo(abierto.numero));
  for (; codigo == UNZ_OK; codigo = unzGoToNextFile(archivo(abierto.numero))) {
    const Actual entrada = actual(abierto.numero);
    // Bit 0 of the flags marks an encrypted entry. Entries are appended to what `entradas` already
    // holds, and those found before a fault remain in it.
    entradas.push_back({entrada.nombre, tiene_caracteres_de_control(entrada.nombre),
                        (entrada.datos.flag & 1) != 0, qint64(entrada.datos.uncompressed_size)});
  }
  if (codigo == UNZ_END_OF_LIST_OF_FILE) return {};
  return Text("El archivo está dañado, o no es de este programa.") + use_otro;
}

Fault n_ziplib::of_extraer(const Text& ruta, const std::map<Text, Text>& destinos) {
  const Abierto abierto(ruta);
  for (const auto& [entrada, destino] : destinos) {
    // Starts as true for an entry that isn't found; otherwise it is false, as extraer() needs it.
    bool del_archivo = of_unzlocatefile(abierto.numero, entrada) < 0;
    const Fault fallo = del_archivo ? danados : extraer(abierto.numero, destino, del_archivo);
    // Stops at the first fault, so later entries aren't tried. The advice to use another copy is
    // added only if the archive is at fault, not the disk.
    if (fallo) return entrada + ": " + fallo.text() + (del_archivo ? use_otro : "");
  }
  return {};
}

Text n_ziplib::of_unzgetcurrentfileinfo(unsigned aul_unzfile) {
  const Actual entrada = actual(aul_unzfile);
  const unz_file_info64& datos = entrada.datos;
  // Both texts have the same length, so a position found in `camino` also fits `completo`.
  const QString completo = entrada.nombre.text(), camino = of_replaceall(completo, "/", "\\").text();
  // For "fotos/a.txt", this is 6: the folder is "fotos\" and the name "a.txt". Without a folder,
  // lastIndexOf() gives -1, and the cut is at 0. For "fotos/", no name is left, so the entry
  // counts as a folder.
  const qsizetype corte = camino.lastIndexOf(u'\\') + 1;
  const QString nombre = completo.mid(corte), extension = nombre.section(u'.', -1);
  if (nombre.trimmed().isEmpty()) return "";

  // 1000 bytes compressed to 250 give 0.25. Files stored at their full size give 0, as do empty
  // ones, which would otherwise divide by zero.
  const bool se_comprimio = datos.uncompressed_size > 0 && datos.compressed_size != datos.uncompressed_size;
  const Value proporcion =
      se_comprimio ? round(Value(qint64(datos.compressed_size)) / qint64(datos.uncompressed_size), 4)
                   : Value(0);
  const tm_unz& fecha = datos.tmu_date;
  // The library counts months from 0, but QDate from 1. UTC keeps the stored clock time as it is,
  // even in an hour that local time skips in spring.
  const QDateTime modificado(QDate(int(fecha.tm_year), int(fecha.tm_mon) + 1, int(fecha.tm_mday)),
                             QTime(int(fecha.tm_hour), int(fecha.tm_min), int(fecha.tm_sec)), Qt::UTC);
  QString atributos;
  // The numbers are bit positions counted from 1, so attributes of 33 (1 + 32) give "RA".
  for (const auto& [bit, letra] : {std::pair{1, 'R'}, {2, 'H'}, {3, 'S'}, {6, 'A'}})
    if (of_getbit(qint64(datos.external_fa), bit)) atributos += QLatin1Char(letra);
  // The order of the fields must stay as it is, because the lines are imported by position.
  // "a.tar.gz" gives "GZ File"; a name without a dot, or with nothing after it, gives "File".
  const QStringList campos{
      nombre.trimmed(),
      nombre.contains(u'.') && !extension.isEmpty() ? extension.toUpper() + " File" : "File",
      string(Value(modificado)).text(),
      QString::number(datos.uncompressed_size),
      string(proporcion).text(),
      QString::number(datos.compressed_size),
      atributos,
      camino.left(corte).trimmed(),
      completo.trimmed()};
  return campos.join(u'\t');
}

bool n_ziplib::of_extractfile(unsigned aul_unzfile, const Text& as_filename, const Text& as_filepath) {
  if (!ubicar(*this, aul_unzfile, as_filename, "of_ExtractFile")) return false;
  // Read before extraction, because the message needs the stored name even if `as_filename` is "".
  const Text nombre = actual(aul_unzfile).nombre;
  bool del_archivo = false;
  const Fault fallo = extraer(aul_unzfile, as_filepath, del_archivo);
  if (!fallo) return true;
  messagebox(
      "Ziplib Error in of_ExtractFile",
      del_archivo ? nombre + ": " + fallo.text() : "Unable to open the output file!\r\n\r\n" + fallo.text(),
      icon::StopSign);
  return false;
}

int n_ziplib::of_unzlocatefile(unsigned aul_unzfile, const Text& as_filename) {
  // The name is encoded as names are stored. Of names that differ only in case, the first one in
  // the archive is found.
  return unzLocateFile(archivo(aul_unzfile), ansi::encode(as_filename.text()).constData(), sin_mayusculas);
}

int n_ziplib::of_unzopencurrentfile(unsigned aul_unzfile) { return unzOpenCurrentFile(archivo(aul_unzfile)); }

int n_ziplib::of_unzopencurrentfile2(unsigned aul_unzfile, int& ai_method, int& ai_level) {
  // The final 1 asks for the data as they are stored, without decompressing them. Method and level
  // are returned so that the entry can be written again unchanged.
  return unzOpenCurrentFile2(archivo(aul_unzfile), &ai_method, &ai_level, 1);
}

int n_ziplib::of_unzreadcurrentfile(unsigned aul_unzfile, QByteArray& ablob_data, unsigned aul_destlen) {
  ablob_data = QByteArray("");
  QByteArray parte(bloque, '\0');
  int leido = 0;
  while ((leido = unzReadCurrentFile(archivo(aul_unzfile), parte.data(), bloque)) > 0) {
    // With a limit of 10 and a block of 8192, 10 bytes are appended and Z_BUF_ERROR is returned.
    // Data that fit exactly need one more read, which returns 0.
    const qsizetype falta = qsizetype(aul_destlen) - ablob_data.size();
    ablob_data.append(parte.constData(), std::min(qsizetype(leido), falta));
    if (leido > falta) return Z_BUF_ERROR;
  }
  return leido;
}

int n_ziplib::of_unzclosecurrentfile(unsigned aul_unzfile) {
  return unzCloseCurrentFile(archivo(aul_unzfile));
}

int n_ziplib::of_unzgetglobalinfo(unsigned aul_unzfile, unsigned& aul_entries, unsigned& aul_cmtsize) {
  // Zeroed, so both counts are 0 if the library returns an error.
  unz_global_info datos{};
  const int codigo = unzGetGlobalInfo(archivo(aul_unzfile), &datos);
  aul_entries = unsigned(datos.number_entry);
  aul_cmtsize = unsigned(datos.size_comment);
  return codigo;
}

Text n_ziplib::of_unzgetglobalcomment(unsigned aul_unzfile) {
  // Filled with zeros, so that without a comment the first zero is at 0 and the result is empty.
  QByteArray comentario(500, '\0');
  unzGetGlobalComment(archivo(aul_unzfile), comentario.data(), uLong(comentario.size()));
  return ansi::decode(comentario.left(comentario.indexOf('\0')).toStdString());
}

bool n_ziplib::of_extractblob(unsigned aul_unzfile, Text& as_filename, QByteArray& ablob_data) {
  if (!ubicar(*this, aul_unzfile, as_filename, "of_ExtractBlob")) return false;
  const Actual entrada = actual(aul_unzfile);
  // Replaces the name that was asked for, even if reading fails afterwards.
  as_filename = entrada.nombre;
  return leer_entera(*this, aul_unzfile, of_unzopencurrentfile(aul_unzfile),
                     qint64(entrada.datos.uncompressed_size), "of_ExtractBlob", ablob_data);
}

bool n_ziplib::of_extractblobraw(unsigned aul_unzfile, Text& as_filename, QByteArray& ablob_data,
                                 unsigned& aul_origsize, unsigned& aul_crc, int& ai_method, int& ai_level) {
  if (!ubicar(*this, aul_unzfile, as_filename, "of_ExtractBlobRaw")) return false;
  const Actual entrada = actual(aul_unzfile);
  as_filename = entrada.nombre;
  // Size and checksum describe the uncompressed data, as of_zipclosefileinzipraw() needs them,
  // while the read below expects the compressed size.
  aul_origsize = unsigned(entrada.datos.uncompressed_size);
  aul_crc = unsigned(entrada.datos.crc);
  return leer_entera(*this, aul_unzfile, of_unzopencurrentfile2(aul_unzfile, ai_method, ai_level),
                     qint64(entrada.datos.compressed_size), "of_ExtractBlobRaw", ablob_data);
}
