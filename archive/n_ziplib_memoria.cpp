// Compresses data in memory.
#include <zlib.h>

#include "archive/n_ziplib.h"
#include "common/messagebox.h"

namespace {

// Calls zlib with `espacio` bytes for the result. Returns false after a message; then the result is empty.
template <class Llamada>
bool llamar(const char* funcion, uLong espacio, QByteArray& resultado, Llamada llamada) {
  // A buffer of its own, so that `resultado` may be the same object as the source, which zlib is
  // still reading.
  QByteArray trabajo(qsizetype(espacio), '\0');
  // Goes in as the room available and comes back as the bytes written.
  uLong largo = espacio;
  const int codigo = llamada(reinterpret_cast<Bytef*>(trabajo.data()), &largo);
  if (codigo == Z_OK) {
    resultado = trabajo.left(qsizetype(largo));
    return true;
  }
  resultado = QByteArray();
  // Compares with the name that of_uncompress() passes, so changing that text also changes which
  // message appears.
  const bool descomprime = qstrcmp(funcion, "of_UnCompress") == 0;
  // Other codes are shown as numbers: a compression level that zlib doesn't accept gives
  // "Undefined error: -2".
  messagebox(Text("Ziplib Error in ") + funcion,
             codigo == Z_MEM_ERROR                   ? Text("Not enough memory!")
             : codigo == Z_BUF_ERROR                 ? Text("Not enough room in the output buffer!")
             : codigo == Z_DATA_ERROR && descomprime ? Text("The input data was corrupted!")
                                                     : "Undefined error: " + Value(codigo),
             icon::StopSign);
  return false;
}

const Bytef* bytes(const QByteArray& datos) { return reinterpret_cast<const Bytef*>(datos.constData()); }
uLong largo(const QByteArray& datos) { return uLong(datos.size()); }
// Data that can't be compressed grow a little, so there is 1 % more room, plus 12 bytes: 1022 for
// 1000 bytes, 12 for none.
uLong espacio_para(const QByteArray& datos) { return largo(datos) * 101 / 100 + 12; }

// "Año" gives 6 bytes, without a terminating zero. The array holds its own copy, so it doesn't
// depend on `texto` afterwards.
QByteArray dos_por_caracter(const Text& texto) {
  const QString& caracteres = texto.text();
  return {reinterpret_cast<const char*>(caracteres.utf16()), caracteres.size() * 2};
}

}  // namespace

bool n_ziplib::of_compress(const QByteArray& ablob_source, QByteArray& ablob_dest) {
  return llamar("of_Compress", espacio_para(ablob_source), ablob_dest, [&](Bytef* destino, uLong* espacio) {
    return compress(destino, espacio, bytes(ablob_source), largo(ablob_source));
  });
}

bool n_ziplib::of_compress(const Text& as_source, QByteArray& ablob_dest) {
  return of_compress(dos_por_caracter(as_source), ablob_dest);
}

bool n_ziplib::of_compress2(const QByteArray& ablob_source, QByteArray& ablob_dest, int ai_level) {
  return llamar("of_Compress2", espacio_para(ablob_source), ablob_dest, [&](Bytef* destino, uLong* espacio) {
    // zlib accepts levels from 0, which doesn't compress, to 9, and -1 for its default.
    return compress2(destino, espacio, bytes(ablob_source), largo(ablob_source), ai_level);
  });
}

bool n_ziplib::of_compress2(const Text& as_source, QByteArray& ablob_dest, int ai_level) {
  return of_compress2(dos_por_caracter(as_source), ablob_dest, ai_level);
}

// Compressed data don't tell their full size, so the caller must have kept it. Too small a size
// fails with a message, while a larger one only takes more memory.
bool n_ziplib::of_uncompress(const QByteArray& ablob_src, unsigned aul_destlen, QByteArray& ablob_dest) {
  return llamar("of_UnCompress", aul_destlen, ablob_dest, [&](Bytef* destino, uLong* espacio) {
    return uncompress(destino, espacio, bytes(ablob_src), largo(ablob_src));
  });
}

// `aul_destlen` counts bytes, so a text of 10 characters needs 20. On failure, `as_dest` becomes
// null and not "".
bool n_ziplib::of_uncompress(const QByteArray& ablob_src, unsigned aul_destlen, Text& as_dest) {
  QByteArray datos;
  const bool hecho = of_uncompress(ablob_src, aul_destlen, datos);
  as_dest =
      hecho ? Text(QString(reinterpret_cast<const QChar*>(datos.constData()), datos.size() / 2)) : Text(null);
  return hecho;
}

// Returns the version of the library in use at run time, which can differ from that of the header.
Text n_ziplib::of_zlibversion() { return zlibVersion(); }
