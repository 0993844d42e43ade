// Reading and writing zip files.
#include "archive/archivo_de_tablas.h"
#include "runtime/datawindow/store.h"
#include "tests/archive/archivos.h"

namespace {

using Zip = Archivos;

}  // namespace

// Packs three entries and checks them by listing, extracting and copying them. They differ in what
// the list has to derive: a long text that packs well, a name with folders but no extension, and
// an empty file.
TEST_F(Zip, lo_que_se_guarda_se_lista_y_se_saca_igual) {
  const QByteArray largo = QByteArray("línea con más de una letra\r\n").repeated(2000);
  const QString archivo =
      hacer("a.zip", {{"parametros.csv", largo}, {"sub/dir/LEEME", "x"}, {"vacio.txt", ""}});
  n_ziplib zip;

  DataStore lista("d_zipdirectory");
  ASSERT_FALSE(lista.import_text(zip.of_dwdirectory(archivo).text()));
  ASSERT_EQ(lista.row_count(), 3);
  EXPECT_EQ(lista.get(1, "name"), "parametros.csv");
  EXPECT_EQ(lista.get(1, "type"), "CSV File");
  EXPECT_EQ(lista.get(1, "size"), largo.size());
  EXPECT_LT(lista.get(1, "ratio"), 1);
  EXPECT_EQ(lista.get(1, "attributes"), "A");
  EXPECT_EQ(lista.get(1, "modified").date(), su_fecha);
  // The path is shown with backslashes, while the full name keeps the slashes that are stored in
  // the archive.
  EXPECT_EQ(lista.get(2, "path"), "sub\\dir\\");
  EXPECT_EQ(lista.get(2, "fullname"), "sub/dir/LEEME");
  EXPECT_EQ(lista.get(2, "type"), "File");

  const unsigned numero = zip.of_unzopen(archivo);
  // The entry is called "parametros.csv", so names are found whatever their case.
  ASSERT_TRUE(zip.of_extractfile(numero, "PARAMETROS.CSV", ruta("p.csv")));
  QFile sacado(ruta("p.csv"));
  ASSERT_TRUE(sacado.open(QFile::ReadOnly));
  EXPECT_EQ(sacado.readAll(), largo);
  EXPECT_FALSE(zip.of_extractfile(numero, "x.csv", ruta("x.csv")));
  EXPECT_EQ(oficina.mensaje(), "Unable to locate file 'x.csv' within archive!");
  EXPECT_FALSE(zip.of_extractfile(numero, "vacio.txt", ruta("no hay/x.csv")));
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Unable to open the output file!"));

  // Copies an entry into another archive without unpacking it.
  Text nombre = "parametros.csv";
  QByteArray crudo;
  unsigned tamano = 0, crc = 0;
  int metodo = 0, nivel = 0;
  ASSERT_TRUE(zip.of_extractblobraw(numero, nombre, crudo, tamano, crc, metodo, nivel));
  EXPECT_EQ(zip.of_unzclose(numero), 0);
  const unsigned copia = zip.of_zipopen(ruta("b.zip"));
  ASSERT_EQ(zip.of_zipopennewfileinzip2(copia, ruta("p.csv"), metodo, nivel), 0);
  ASSERT_EQ(zip.of_zipwriteinfileinzip(copia, crudo), 0);
  // The writer saw only packed bytes, so it can't work out the size and checksum of the original.
  // They must be passed on from the first archive, or the copy couldn't be verified when it is
  // read.
  ASSERT_EQ(zip.of_zipclosefileinzipraw(copia, tamano, crc), 0);
  ASSERT_EQ(zip.of_zipclose(copia, "hecho a mano"), 0);
  EXPECT_EQ(contenido(ruta("b.zip")).front().second, largo);
}

TEST_F(Zip, lo_danado_no_se_da_por_leido) {
  QFile archivo(hacer("a.zip", {{"a.csv", "abcdefgh"}}));
  ASSERT_TRUE(archivo.open(QFile::ReadWrite));
  QByteArray bytes = archivo.readAll();
  // That makes 38, the fourth byte of the data. A local zip header has 30 fixed bytes, and "a.csv"
  // has 5. Changing the header or the name instead would test another failure.
  constexpr int en_los_datos = 30 + 5 + 3;  // after the header, the name and three bytes of the data
  bytes[en_los_datos] = char(bytes[en_los_datos] ^ 4);
  ASSERT_TRUE(archivo.seek(0) && archivo.write(bytes) == bytes.size());
  archivo.close();

  n_ziplib zip;
  const unsigned numero = zip.of_unzopen(archivo.fileName());
  Text nombre = "a.csv";
  QByteArray datos;
  EXPECT_FALSE(zip.of_extractblob(numero, nombre, datos));
  EXPECT_EQ(oficina.mensaje(), "Los datos están dañados o incompletos.");
  EXPECT_TRUE(datos.isEmpty());
  EXPECT_EQ(zip.of_unzclose(numero), 0);
}

TEST_F(Zip, con_contrasena_lo_dice) {
  QFile archivo(hacer("a.K2B", {{"notas.csv", ""}}));
  ASSERT_TRUE(archivo.open(QFile::ReadWrite));
  QByteArray bytes = archivo.readAll();
  // "PK\1\2" begins an entry of the zip directory. Its flags are 8 bytes further on, and their
  // lowest bit means that the entry is encrypted.
  bytes[bytes.indexOf("PK\1\2") + 8] |= 1;
  ASSERT_TRUE(archivo.seek(0) && archivo.write(bytes) == bytes.size());
  archivo.close();
  EXPECT_FALSE(ArchivoDeTablas(ArchivoDeTablas::Clase::BackupCompleto).abrir(archivo.fileName()));
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("El archivo tiene contraseña."));
}

TEST_F(Zip, los_datos_van_y_vuelven_en_memoria) {
  n_ziplib zip;
  QByteArray comprimido, devuelto;
  const QByteArray datos = QByteArray("abc").repeated(100);
  ASSERT_TRUE(zip.of_compress(datos, comprimido));
  ASSERT_TRUE(zip.of_uncompress(comprimido, 1000, devuelto));
  EXPECT_EQ(devuelto, datos);
  // The data has 300 bytes, so room for 299 is just too little. The 1000 above is only an upper
  // limit, and the result still has 300.
  EXPECT_FALSE(zip.of_uncompress(comprimido, unsigned(datos.size()) - 1, devuelto));
  EXPECT_EQ(oficina.mensaje(), "Not enough room in the output buffer!");
  EXPECT_TRUE(devuelto.isNull());
  EXPECT_FALSE(zip.of_uncompress("no es", 10, devuelto));
  EXPECT_EQ(oficina.mensaje(), "The input data was corrupted!");
  // Levels of zlib end at 9, and -2 is its code for an invalid parameter.
  EXPECT_FALSE(zip.of_compress2(datos, comprimido, 10));
  EXPECT_EQ(oficina.mensaje(), "Undefined error: -2");
  Text texto;
  ASSERT_TRUE(zip.of_compress2(Text("Ñandú €"), comprimido, 9));
  // The text has 7 characters of two bytes each in UTF-16, so 14 bytes are exactly enough.
  ASSERT_TRUE(zip.of_uncompress(comprimido, 14, texto));
  EXPECT_EQ(texto, "Ñandú €");

  EXPECT_EQ(zip.of_replaceall("aaaa", "aa", "b"), "bb");
  // What was inserted isn't searched again; otherwise replacing a dot with two would never end.
  EXPECT_EQ(zip.of_replaceall("a.b.c", ".", ".."), "a..b..c");
  EXPECT_EQ(zip.of_internal_fa("Txt") + zip.of_internal_fa("csv"), 1);
  // Bits are counted from 1. 5 is 101 in binary, so bit 3 is set and bit 2 isn't, and 2147483648
  // is bit 32 alone. A null number has no bits set.
  EXPECT_TRUE(zip.of_getbit(5, 3) && !zip.of_getbit(5, 2) && zip.of_getbit(2147483648LL, 32) &&
              !zip.of_getbit(null, 1));
}
