// Writes archives.
#include <minizip/zip.h>

#include <QDateTime>
#include <QFile>
#include <map>

#include "archive/archivos_abiertos.h"
#include "archive/n_ziplib.h"
#include "common/messagebox.h"
#include "runtime/files/files.h"
#include "runtime/values/ansi.h"
#include "runtime/values/functions.h"

namespace archivos_abiertos {

// Keeps the zip library's open archives in one table and writes archives through the numbers it
// hands out. Opening an archive puts its handle in the table, each entry is then opened, written
// and closed through a lookup by number, and closing the archive takes the handle out. One entry
// at a time is open in an archive. The entry's name, time and zip64 choice come from the file on
// the disk, while its data come from the caller.
static std::map<unsigned, void*>& todos() {
  static std::map<unsigned, void*> todos;
  return todos;
}

// Takes the lowest free number: with 1 and 3 in use, the next archive gets 2. A null handle gives
// 0, so callers can pass the result of a failed open straight in.
unsigned agregar(void* archivo) {
  if (!archivo) return 0;
  unsigned numero = 1;
  while (todos().contains(numero)) ++numero;
  todos()[numero] = archivo;
  return numero;
}

// Uses find() and not [], which would add an empty element for an unknown number. The library
// answers the null pointer with a parameter error.
void* buscar(unsigned numero) {
  const auto archivo = todos().find(numero);
  return archivo == todos().end() ? nullptr : archivo->second;
}

// The number is free for another archive as soon as this returns, so the caller must close the
// handle it gets.
void* quitar(unsigned numero) {
  void* const archivo = buscar(numero);
  todos().erase(numero);
  return archivo;
}

}  // namespace archivos_abiertos

namespace {

constexpr unsigned atributo_de_archivo = 32;
constexpr qint64 limite_del_formato = 0xFFFFFFFF;  // in bytes; larger entries need the zip64 format

// "C:\datos\a.txt" becomes "datos/a.txt", because zip archives separate folders with a slash.
Text nombre_de_entrada(n_ziplib& zip, const Text& archivo) {
  const Text sin_unidad = mid(archivo, 2, 2) == ":\\" ? Text(mid(archivo, 4)) : archivo;
  return zip.of_replaceall(sin_unidad, "\\", "/");
}

int abrir_entrada(n_ziplib& zip, unsigned numero, const Text& archivo, int metodo, int nivel, bool cruda) {
  const Value escrito = file_time(archivo);
  // Without a time, it stops before the library has opened an entry, so there is nothing to close.
  if (escrito.is_null()) return -1;
  const QDateTime fecha = escrito.moment();
  zip_fileinfo datos{};
  datos.tmz_date.tm_year = uInt(fecha.date().year());
  // The library counts months from 0, so March is 2.
  datos.tmz_date.tm_mon = uInt(fecha.date().month() - 1);
  datos.tmz_date.tm_mday = uInt(fecha.date().day());
  datos.tmz_date.tm_hour = uInt(fecha.time().hour());
  datos.tmz_date.tm_min = uInt(fecha.time().minute());
  datos.tmz_date.tm_sec = uInt(fecha.time().second());
  datos.internal_fa = uLong(zip.of_internal_fa(right(archivo, 3)));
  datos.external_fa = atributo_de_archivo;
  const QByteArray nombre = ansi::encode(nombre_de_entrada(zip, archivo).text());
  // The header is written before the data, so the library must know now whether to leave room for
  // zip64 sizes.
  return zipOpenNewFileInZip2_64(archivos_abiertos::buscar(numero), nombre.constData(), &datos, nullptr, 0,
                                 nullptr, 0, nullptr, metodo, nivel, cruda,
                                 file_size(archivo) >= limite_del_formato);
}

// Lets the zip library write into a file that is already open.
zlib_filefunc64_def hacia(QFileDevice& archivo) {
  static constexpr auto abierto = [](void* archivo) { return static_cast<QFileDevice*>(archivo); };
  zlib_filefunc64_def como{};
  como.opaque = &archivo;
  // Returns `opaque` as the stream and ignores the name, which is why of_zipopen() can pass "".
  como.zopen64_file = [](void* archivo, const void*, int) { return archivo; };
  como.zwrite_file = [](void*, void* archivo, const void* bytes, uLong cuantos) {
    Output{*abierto(archivo)}(QByteArray::fromRawData(static_cast<const char*>(bytes), qsizetype(cuantos)));
    // A count other than `cuantos` tells the library that writing failed.
    return abierto(archivo)->error() == QFileDevice::NoError ? cuantos : 0;
  };
  como.ztell64_file = [](void*, void* archivo) { return ZPOS64_T(abierto(archivo)->pos()); };
  // When an entry is closed, the library goes back to its header to fill in checksum and sizes,
  // then returns to the end. The device must therefore allow seeking.
  como.zseek64_file = [](void*, void* archivo, ZPOS64_T lugar, int desde) {
    return desde == ZLIB_FILEFUNC_SEEK_SET && abierto(archivo)->seek(qint64(lugar)) ? 0L : -1L;
  };
  // The file belongs to whoever opened it, so closing the archive leaves it open.
  como.zclose_file = [](void*, void*) { return 0; };
  como.zerror_file = [](void*, void* archivo) { return int(abierto(archivo)->error()); };
  return como;
}

unsigned recibir(zipFile archivo) {
  const unsigned numero = archivos_abiertos::agregar(archivo);
  if (numero == 0)
    messagebox("Ziplib Error in of_zipOpen", "The zip file could not be opened!", icon::StopSign);
  return numero;
}

}  // namespace

unsigned n_ziplib::of_zipopen(const Text& as_filename) {
  return recibir(
      zipOpen64(QFile::encodeName(real_path(as_filename).text()).constData(), APPEND_STATUS_CREATE));
}

unsigned n_ziplib::of_zipopen(const Output& salida) {
  // The library copies this structure, so it may be local. The device itself must stay open until
  // of_zipclose().
  zlib_filefunc64_def como = hacia(salida.device());
  return recibir(zipOpen2_64("", APPEND_STATUS_CREATE, nullptr, &como));
}

int n_ziplib::of_importfile(unsigned aul_zipfile, const Text& as_filename) {
  QFile archivo(real_path(as_filename).text());
  if (!archivo.open(QIODevice::ReadOnly)) return -1;
  int codigo = of_zipopennewfileinzip(aul_zipfile, as_filename);
  if (codigo != ZIP_OK) return codigo;
  while (codigo == ZIP_OK) {
    const QByteArray bloque = archivo.read(1 << 16);
    // A failed read also returns an empty block, so this check must come before the break;
    // otherwise a file cut short would count as complete.
    if (archivo.error() != QFileDevice::NoError) codigo = ZIP_ERRNO;
    if (bloque.isEmpty()) break;
    codigo = of_zipwriteinfileinzip(aul_zipfile, bloque);
  }
  // Closes the entry even after an error, but reports the first error rather than the result of
  // closing.
  const int al_cerrar = of_zipclosefileinzip(aul_zipfile);
  return codigo == ZIP_OK ? al_cerrar : codigo;
}

int n_ziplib::of_zipclose(unsigned aul_zipfile, const Text& as_comment) {
  // Closing writes the archive's directory, without which it can't be read. The number is given up
  // even if this fails.
  return zipClose(archivos_abiertos::quitar(aul_zipfile), ansi::encode(as_comment.text()).constData());
}

int n_ziplib::of_zipopennewfileinzip(unsigned aul_zipfile, const Text& as_filename) {
  return abrir_entrada(*this, aul_zipfile, as_filename, Z_DEFLATED, Z_DEFAULT_COMPRESSION, false);
}

int n_ziplib::of_zipwriteinfileinzip(unsigned aul_zipfile, const QByteArray& ablob_data) {
  return zipWriteInFileInZip(archivos_abiertos::buscar(aul_zipfile), ablob_data.constData(),
                             unsigned(ablob_data.size()));
}

int n_ziplib::of_zipclosefileinzip(unsigned aul_zipfile) {
  return zipCloseFileInZip(archivos_abiertos::buscar(aul_zipfile));
}

int n_ziplib::of_zipopennewfileinzip2(unsigned aul_zipfile, const Text& as_filename, int ai_method,
                                      int ai_level) {
  // The last argument makes the library store the data as they come. It then can't work out size
  // and checksum, so the entry must be closed with of_zipclosefileinzipraw().
  return abrir_entrada(*this, aul_zipfile, as_filename, ai_method, ai_level, true);
}

int n_ziplib::of_zipclosefileinzipraw(unsigned aul_zipfile, unsigned aul_origsize, unsigned aul_crc) {
  return zipCloseFileInZipRaw(archivos_abiertos::buscar(aul_zipfile), aul_origsize, aul_crc);
}

int n_ziplib::of_internal_fa(const Text& as_extension) {
  static const QStringList de_texto{"TXT", "BAT", "INI", "HTM", "HTML"};
  return de_texto.contains(as_extension.text().toUpper());
}

Text n_ziplib::of_replaceall(const Text& as_oldstring, const Text& as_findstr, const Text& as_replace) {
  return as_findstr == "" ? as_oldstring : Text(replace(as_oldstring, as_findstr, as_replace));
}

bool n_ziplib::of_getbit(const Value& al_decimal, int aui_bit) {
  // For 32 and bit 6, 32 >> 5 is 1, which is odd, so the bit is set. Comparing with 0 also works
  // for negative numbers, whose remainder is -1.
  return !al_decimal.is_null() && aui_bit >= 1 && aui_bit <= 32 &&
         (qint64(al_decimal) >> (aui_bit - 1)) % 2 != 0;
}
