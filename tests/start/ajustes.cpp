// The two files that store settings outside of the database.
#include <QDir>

#include "runtime/files/settings.h"
#include "start/instalacion.h"
#include "tests/driver/oficina.h"
#include "tests/support/file.h"

namespace {

Text archivo(const char* nombre) { return data_folder() + "/" + nombre; }

void escribir(const char* nombre, const char* contenido) {
  EXPECT_FALSE(write_file(archivo(nombre), contenido, Readers::OwnerOnly));
}

}  // namespace

// A value is everything between the first "=" and the end of its line, so quotes, semicolons,
// backslashes and a space at the end belong to it. Names are found in any case, but only whole:
// "Contrasena" merely begins both names.
TEST(Ajustes, valen_hasta_el_fin_de_su_linea) {
  escribir("instalacion.ini", "ContrasenaInicialAdmin=a,b;c=\"d\" \\e \r\nContrasenaBDPorDefecto=\n");
  EXPECT_EQ(installation_value("ContrasenaInicialAdmin").value(), "a,b;c=\"d\" \\e ");
  EXPECT_EQ(installation_value("contrasenabdpordefecto").value(), "");
  EXPECT_FALSE(installation_value("Contrasena"));

  EXPECT_FALSE(set_installation_value("ContrasenaBDPorDefecto", " \"otra\" "));
  // A line break would turn the rest of the value into a line of its own. The value is refused,
  // and the file keeps the one stored before.
  EXPECT_TRUE(set_installation_value("ContrasenaBDPorDefecto", "dos\nlíneas"));
  EXPECT_EQ(content_of(archivo("instalacion.ini")),
            "ContrasenaInicialAdmin=a,b;c=\"d\" \\e \nContrasenaBDPorDefecto= \"otra\" \n");
}

// The older format has sections, quoted values with backslash escapes, "@@" for a leading "@", and
// names with percent codes: %3D is "=", %F1 is "ñ" and %U20AC is "€".
TEST(Ajustes, de_versiones_anteriores) {
  escribir("instalacion.ini",
           "[General]\nContrasenaBDPorDefecto=a,b;c\nContrasenaInicialAdmin=\"\\\"x\\\" \\\\y;\"\n"
           "SitioOficial=@@año\n");
  escribir("usuario.ini",
           "[hkey_current_user]\nsoftware\\perfiles\\a%3Db%20%F1%20%U20AC\\usuario=ana\n"
           "software\\perfiles\\otro\\usuario=eva\n");
  const Text perfil = "HKEY_CURRENT_USER\\Software\\Perfiles\\A=b ñ €";
  for (int vez = 1; vez <= 2; ++vez) {  // the first round rewrites both files
    EXPECT_EQ(installation_value("ContrasenaBDPorDefecto").value(), "a,b;c");
    EXPECT_EQ(installation_value("ContrasenaInicialAdmin").value(), "\"x\" \\y;");
    EXPECT_EQ(installation_value("SitioOficial").value(), "@año");
    EXPECT_EQ(user_value(perfil, "usuario").value(), "ana");
    EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
    // Changes the neighbouring profile, so the second round also shows that rewriting the file
    // keeps "ana".
    EXPECT_FALSE(set_user_value("HKEY_CURRENT_USER\\Software\\Perfiles\\otro", "usuario", "luz"));
  }
}

TEST(Ajustes, lo_que_no_se_puede_leer_se_dice_y_no_se_reemplaza) {
  Oficina oficina;
  for (const char* nombre : {"instalacion.ini", "usuario.ini"}) {
    // The file has to go first, because no folder can be made under a name that a file has.
    QFile::remove(archivo(nombre).text());
    QDir().mkpath(archivo(nombre).text());  // a folder in place of the file: not even root can read it
  }
  EXPECT_TRUE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
  EXPECT_TRUE(set_user_value("Perfiles", "usuario", "ana"));
  // Environment variables belong to the whole process. They are put back below for the tests that
  // follow.
  const QByteArray motor = qgetenv("FIREBIRD"), candados = qgetenv("FIREBIRD_LOCK");
  EXPECT_TRUE(preparar_instalacion().text().contains("instalacion.ini"));
  qputenv("FIREBIRD", motor);
  qputenv("FIREBIRD_LOCK", candados);
  // rmdir() succeeds only with an empty folder, so nothing has replaced it or written into it.
  for (const char* nombre : {"instalacion.ini", "usuario.ini"})
    EXPECT_TRUE(QDir().rmdir(archivo(nombre).text())) << nombre;
}
