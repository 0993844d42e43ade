// ./run, with a program that is quickly built.
#include <gtest/gtest.h>

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

#include "runtime/files/files.h"

// An update may be unpacked over the former version, and brings files that are older than the built program.
TEST(Run, prepara_el_programa_cuando_los_archivos_son_otros) {
  const QTemporaryDir carpeta;
  const auto escribir = [&](const char* nombre, const QByteArray& texto) {
    EXPECT_FALSE(write_file(carpeta.filePath(nombre), texto));
    QFile archivo(carpeta.filePath(nombre));
    EXPECT_TRUE(archivo.open(QFile::ReadWrite));
    EXPECT_TRUE(archivo.setFileTime(QDateTime(QDate(2020, 1, 1), QTime()), QFile::FileModificationTime));
  };
  const auto correr = [&] {
    QProcess programa;
    programa.start("bash", {carpeta.filePath("run")});
    EXPECT_TRUE(programa.waitForFinished());
    return QString::fromUtf8(programa.readAllStandardOutput()).section('\n', -2).trimmed();
  };
  QDir(carpeta.path()).mkdir("tools");
  ASSERT_TRUE(QFile::copy(TEST_FOLDER "/../../run", carpeta.filePath("run")));
  escribir("tools/setup.sh",
           "install_packages() { :; }\n"
           "build() {\n"
           "  [ \"una fuente\" -ot build/release/contabilidad ] ||\n"
           "    install \"una fuente\" build/release/contabilidad\n"
           "}\n");
  for (const char* version : {"1", "2"}) {
    escribir("una fuente", QByteArray("#!/bin/sh\necho ").append(version));
    for (int vez = 1; vez <= 2; ++vez) EXPECT_EQ(correr(), version);
  }
}
