// Makes and changes archives: backups of all books, and files with one company.
#pragma once

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "app/conexiones.h"
#include "archive/n_ziplib.h"
#include "archive/w_backup_v2_restaurar.h"
#include "common/tablas.h"
#include "tests/driver/oficina.h"

class Archivos : public testing::Test {
 protected:
  Archivos() {
    Connection& bd = oficina.otra_estacion();
    write_year_of_business(bd);
    // Deletes documents without a month, which a restore leaves out, and the other company's entry, which a
    // restore names, because it has accounts of this company.
    bd.execute("DELETE FROM documentos_contables WHERE idf_periodo_mensual IS NULL OR numero = 'ajena'");
    EXPECT_FALSE(bd.commit());
  }

  QString ruta(const char* nombre) const { return carpeta.filePath(nombre); }

  // Returns all rows of a table as sorted texts. A null becomes -, an empty text "".
  QStringList filas(const Text& tabla) {
    QStringList filas;
    Query consulta(oficina.otra_estacion(), "SELECT * FROM " + tabla.text());
    for (consulta.open({}); consulta.fetch();) {
      QStringList fila;
      for (int columna = 0; columna < int(consulta.columns().size()); ++columna)
        fila += consulta.is_null(columna) ? "-" : '"' + consulta.value(columna).text() + '"';
      filas += fila.join(' ');
    }
    filas.sort();
    return filas;
  }
  std::map<Text, QStringList> todo() {
    oficina.otra_estacion().rollback();  // so that only committed rows count
    std::map<Text, QStringList> todo;
    for (const Text& tabla : gs_tablasbackup_v2) todo[tabla] = filas(tabla);
    return todo;
  }

  // Disconnects the other workstation, because nobody else may be connected, and restores a backup.
  void abrir_restauracion() {
    oficina.otra_estacion().disconnect();
    oficina.abrir<w_backup_v2_restaurar>();
  }

  // Names and contents of the files in an archive.
  using Contenido = std::vector<std::pair<QString, QByteArray>>;
  const QDate su_fecha{2024, 5, 31};  // when all files in an archive of hacer() were changed last
  QString hacer(const char* nombre, const Contenido& contenido) {
    n_ziplib zip;
    QTemporaryDir origen;
    const QString antes = QDir::currentPath();
    const unsigned archivo = zip.of_zipopen(ruta(nombre));
    for (const auto& [entrada, bytes] : contenido) {
      QDir(origen.path()).mkpath(QFileInfo(origen.filePath(entrada)).path());
      QFile file(origen.filePath(entrada));
      EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write(bytes) == bytes.size() && file.flush() &&
                  file.setFileTime(su_fecha.startOfDay(), QFile::FileModificationTime));
      file.close();
      QDir::setCurrent(origen.path());
      EXPECT_EQ(zip.of_importfile(archivo, entrada), 0);
    }
    EXPECT_EQ(zip.of_zipclose(archivo, ""), 0);
    QDir::setCurrent(antes);
    return ruta(nombre);
  }
  Contenido contenido(const QString& archivo) {
    n_ziplib zip;
    Contenido contenido;
    const unsigned numero = zip.of_unzopen(archivo);
    for (int codigo = zip.of_unzgotofirstfile(numero); codigo == 0; codigo = zip.of_unzgotonextfile(numero)) {
      Text nombre = "";
      QByteArray bytes;
      EXPECT_TRUE(zip.of_extractblob(numero, nombre, bytes));
      contenido.emplace_back(nombre.text(), bytes);
    }
    zip.of_unzclose(numero);
    return contenido;
  }
  static QByteArray& de(Contenido& archivo, const char* entrada) {
    return std::ranges::find(archivo, QString(entrada), &Contenido::value_type::first)->second;
  }
  // Adds blanks after every field, as some programs do when they save a table.
  static void rellenar(QByteArray& lineas) {
    static const QRegularExpression campo(R"(("(?:[^"]|"")*"|[^,"\r\n]+)(?=[,\r]))");
    lineas = QString::fromLatin1(lineas).replace(campo, "\\1  ").toLatin1();
  }

  Oficina oficina;
  QTemporaryDir carpeta;
};
