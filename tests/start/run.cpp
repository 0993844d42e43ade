// The script ./run, with a small program that is quickly built.
#include <gtest/gtest.h>
#include <unistd.h>

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>
#include <csignal>

#include "runtime/files/files.h"
#include "tests/support/sources.h"

namespace {

// A program folder whose build needs one source file.
class Carpeta {
 public:
  explicit Carpeta(const QByteArray& preparar) {
    QDir(carpeta_.path()).mkdir("tools");
    EXPECT_TRUE(QFile::copy(source_path("run"), ruta("run")));
    escribir("tools/setup.sh", "install_packages() { :; }\nbuild() {\n" + preparar + "}\n");
  }
  QString ruta(const char* nombre) const { return carpeta_.filePath(nombre); }
  void escribir(const char* nombre, const QByteArray& texto) const {
    EXPECT_FALSE(write_file(ruta(nombre), texto));
    QFile archivo(ruta(nombre));
    EXPECT_TRUE(archivo.open(QFile::ReadWrite));
    EXPECT_TRUE(archivo.setFileTime(QDateTime(QDate(2020, 1, 1), QTime()), QFile::FileModificationTime));
  }
  void correr(QProcess& programa) const { programa.start("bash", {ruta("run")}); }

 private:
  QTemporaryDir carpeta_;
};

QString lo_ultimo_que_dice(QProcess& programa) {
  EXPECT_TRUE(programa.waitForFinished());
  return QString::fromUtf8(programa.readAllStandardOutput()).section('\n', -2).trimmed();
}

}  // namespace

// An update may bring files that are older than the built program, which must still be built again.
TEST(Run, prepara_el_programa_cuando_los_archivos_son_otros) {
  const Carpeta carpeta(
      "  [ \"una fuente\" -ot build/release/contabilidad ] ||\n"
      "    install \"una fuente\" build/release/contabilidad\n");
  for (const char* version : {"1", "2"}) {
    carpeta.escribir("una fuente", QByteArray("#!/bin/sh\necho ").append(version));
    for (int vez = 1; vez <= 2; ++vez) {
      QProcess programa;
      carpeta.correr(programa);
      EXPECT_EQ(lo_ultimo_que_dice(programa), version);
    }
  }
}

TEST(Run, espera_a_quien_ya_prepara_el_programa) {
  // The build adds a line to the program, so a second build would show.
  const Carpeta carpeta(
      "  until [ -e build/ya ]; do sleep 0.05; done\n"
      "  echo 'echo listo' >>build/release/contabilidad\n"
      "  chmod +x build/release/contabilidad\n");
  QProcess uno, otro;
  for (QProcess* programa : {&uno, &otro}) {
    carpeta.correr(*programa);
    ASSERT_TRUE(programa->waitForReadyRead());
  }
  EXPECT_TRUE(otro.readAllStandardOutput().startsWith("El programa ya se está preparando en otra terminal."));
  EXPECT_FALSE(write_file(carpeta.ruta("build/ya"), ""));
  for (QProcess* programa : {&uno, &otro}) EXPECT_TRUE(lo_ultimo_que_dice(*programa).endsWith("listo"));
  QFile preparado(carpeta.ruta("build/release/contabilidad"));
  EXPECT_TRUE(preparado.open(QFile::ReadOnly));
  EXPECT_EQ(preparado.readAll(), "echo listo\n");
}

// Sends the signals of Ctrl+C and of a closed terminal.
TEST(Run, el_programa_sigue_abierto_sin_su_terminal) {
  const Carpeta carpeta(
      "  echo 'echo abierto; until [ -e build/ya ]; do sleep 0.05; done; touch build/sigue' "
      ">build/release/contabilidad\n"
      "  chmod +x build/release/contabilidad\n");
  QProcess terminal;
  terminal.setChildProcessModifier([] { ::setsid(); });
  carpeta.correr(terminal);
  while (!terminal.readAllStandardOutput().contains("abierto")) ASSERT_TRUE(terminal.waitForReadyRead());
  ::kill(-pid_t(terminal.processId()), SIGINT);
  ::kill(-pid_t(terminal.processId()), SIGHUP);
  EXPECT_FALSE(write_file(carpeta.ruta("build/ya"), ""));
  EXPECT_TRUE(terminal.waitForFinished());
  EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(carpeta.ruta("build/sigue")); }));
}

// Build tools refuse some characters in paths, and files dated in the future. This cmake() does the same.
TEST(Run, prepara_el_programa_en_una_carpeta_de_cualquier_nombre) {
  const QTemporaryDir carpeta;
  for (const char* nombre : {"contabilidad", "Año 2024", "R&H", "<d'Ana> (2)"}) {
    const QDir programa(carpeta.filePath(nombre));
    ASSERT_TRUE(programa.mkpath("tools"));
    ASSERT_TRUE(QFile::copy(source_path("tools/setup.sh"), programa.filePath("tools/setup.sh")));
    QFile archivo(programa.filePath("tools/setup.sh"));
    ASSERT_TRUE(archivo.open(QFile::ReadWrite));
    ASSERT_TRUE(archivo.setFileTime(QDateTime::currentDateTime().addDays(1), QFile::FileModificationTime));
    QProcess preparar;
    preparar.setWorkingDirectory(programa.path());
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    // A home folder can have such a name, too, so the cache's path gets the same special characters.
    ambiente.insert("XDG_CACHE_HOME", programa.path());
    ambiente.insert("TMPDIR", carpeta.path());
    preparar.setProcessEnvironment(ambiente);
    preparar.start(
        "bash",
        {"-c",
         "cmake() { [[ $PWD != *[\"&<>'()\"]* && -e tools/setup.sh && ! $(find tools/ -newermt now) ]]; }\n"
         ". tools/setup.sh; build release"});
    EXPECT_TRUE(preparar.waitForFinished());
    EXPECT_EQ(preparar.exitCode(), 0) << nombre;
  }
}
