// Connection profiles: chosen at the start, each opens its database.
#include "start/perfiles.h"

#include <QDir>
#include <QStringEncoder>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/files/files.h"
#include "runtime/files/settings.h"
#include "runtime/values/ansi.h"
#include "start/basededatos.h"
#include "start/cifrado_de_perfiles.h"
#include "start/instalacion.h"
#include "tests/database/server.h"
#include "tests/driver/oficina.h"
#include "tests/support/file.h"

namespace {

// A folder with a profile file, in which the program starts.
class Inicio {
 public:
  explicit Inicio(const QString& perfiles) {
    EXPECT_FALSE(write_file(archivo(), ansi::encode(QString(perfiles).replace("\n", "\r\n"))));
    EXPECT_FALSE(set_current_folder(carpeta_.path()));
    EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
    EXPECT_FALSE(set_installation_value("ContrasenaBDPorDefecto", "la de siempre"));
  }
  ~Inicio() { EXPECT_FALSE(set_current_folder(anterior_)); }
  Text archivo() const { return carpeta_.file("ruzavozV2.INI"); }

 private:
  Text anterior_ = current_folder();
  TemporaryFolder carpeta_;
};

}  // namespace

TEST(Perfiles, listado) {
  const QString muchos = QString("a;") + QString(254, 'b') + ";c";
  const struct {
    QString listado, nombres;
  } casos[] = {
      {"", ""},
      {"central", "Central"},
      {"central;respaldo", "Central|Año 2013; respaldo, viejo"},
      {"respaldo;central;", "Año 2013; respaldo, viejo|Central"},
      {";central", "|Central"},
      {"central;otro;central", "Central||Central"},
      {muchos, "|"},
      {" central ; respaldo ", "Central|Año 2013; respaldo, viejo"},
  };
  for (const auto& [listado, nombres] : casos) {
    const Inicio inicio("[Perfiles]\nListado=" + listado +
                        "\n[Central]\nNombre = Central \n[respaldo]\nNombre=Año 2013; respaldo, viejo\n");
    QStringList leidos;
    for (const PerfilDeConexion& perfil : perfiles_de_conexion(gs_archivo_ini))
      leidos << perfil.nombre.text();
    EXPECT_EQ(leidos.join('|'), nombres) << listado.toStdString();
  }
}

TEST(Perfiles, los_escribe_cualquier_editor) {
  const Inicio inicio("");
  const QString perfiles = "[Perfiles]\r\nListado=año\r\n[año]\r\nNombre=Año 2013\r\n";
  for (const auto codigo : {QStringConverter::Utf8, QStringConverter::Utf16LE, QStringConverter::Utf16BE}) {
    QStringEncoder con_marca(codigo, QStringConverter::Flag::WriteBom);
    EXPECT_FALSE(write_file(inicio.archivo(), QByteArray(con_marca(perfiles))));
    const auto leidos = perfiles_de_conexion(gs_archivo_ini);
    ASSERT_EQ(leidos.size(), 1U) << codigo;
    EXPECT_EQ(leidos[0].nombre.text(), "Año 2013") << codigo;
  }
}

TEST(Perfiles, texto_de_conexion) {
  Oficina oficina;
  const Inicio inicio(R"([Perfiles]
Listado=todo; nada; ==SIN_INI_FILE; ajeno
[todo]
Nombre=Con todo
TextoDeConexion=  DSN=Oficina;Charset=WIN1252;;
Usuario= ana
Contrasena = 001094165114
Fabricante = QUARTZEN 
[nada]
Nombre=Sin nada
Contrasena=
[==SIN_INI_FILE]
Nombre=El propio
[ajeno]
Nombre=De otro fabricante
Fabricante=Otro
)");
  const struct {
    const char *nombre, *perfil, *texto;
  } casos[] = {
      {"Con todo", "todo", "ConnectString='DSN=Oficina;Charset=WIN1252;;USER=ana;PASSWORD=abc'"},
      {"Sin nada", " nada", "ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD=la de siempre'"},
      {"El propio", "PerfilDefault", "ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD=la de siempre'"},
  };
  for (const auto& [nombre, perfil, texto] : casos) {
    oficina.elegir(nombre);
    const auto datos = f_perfiles_conexion(gs_archivo_ini);
    ASSERT_TRUE(datos);
    EXPECT_EQ(datos->perfil.text(), perfil);
    EXPECT_EQ(datos->fabricante.text(), "QUARTZEN");
    EXPECT_EQ(datos->connectstring.text(), texto);
  }
  oficina.elegir("De otro fabricante");
  EXPECT_FALSE(f_perfiles_conexion(gs_archivo_ini));
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("El archivo " + inicio.archivo().text() +
                                                 " no dice a qué base de datos lleva el perfil [ nada]"));
  EXPECT_EQ(
      oficina.mensaje(),
      "Base de datos [Otro] del perfil [ ajeno] no está predefinida para funcionar con Zerozez Uvirurur");
}

TEST(Perfiles, eleccion_con_el_teclado) {
  Oficina oficina;
  const Inicio inicio(
      "[Perfiles]\nListado=a;b;c\n[a]\nNombre=Uno\n[b]\nNombre=Dos\nTextoDeConexion=DSN=b\n"
      "[c]\nNombre=Tres\n");
  oficina.en_el_dialogo([](Ventana& dialogo) { dialogo.tecla(Key::Down).tecla(Key::Enter); });
  EXPECT_EQ(f_perfiles_conexion(gs_archivo_ini)->perfil.text(), "b");
  oficina.en_el_dialogo([](Ventana& dialogo) { dialogo.tecla(Key::Down).tecla(Key::Esc); });
  EXPECT_FALSE(f_perfiles_conexion(gs_archivo_ini));
}

TEST(Perfiles, una_lista_vacia_solo_se_puede_cancelar) {
  Oficina oficina;
  const Inicio inicio("");
  oficina.en_el_dialogo([](Ventana& dialogo) {
    dialogo.tecla(Key::Enter).pulsar("pb_aceptar");
    EXPECT_TRUE(dialogo.abierta());
    dialogo.pulsar("pb_cancelar");
  });
  EXPECT_EQ(f_basededatos_conectar(), -1);
  EXPECT_TRUE(oficina.mensaje().texto.contains(inicio.archivo().text() + " no ofrece ningún perfil"));
}

TEST(Perfiles, un_archivo_que_no_se_puede_leer_no_abre_otra_base_de_datos) {
  Oficina oficina;
  const Inicio inicio("");
  EXPECT_FALSE(remove_file(inicio.archivo()));
  // Not even root can read a folder as a file.
  ASSERT_TRUE(QDir().mkdir(inicio.archivo().text()));
  EXPECT_EQ(f_basededatos_conectar(), -1);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No se pudo leer el archivo " + inicio.archivo().text()));
}

TEST(Perfiles, una_estacion_del_servidor_no_tiene_base_de_datos_propia) {
  const Oficina oficina(Oficina::MaquinaVacia{});
  const QByteArray motor = qgetenv("FIREBIRD"), candados = qgetenv("FIREBIRD_LOCK");
  const auto preparar = [](const QString& listado) {
    const Inicio inicio("[Perfiles]\nListado=" + listado);
    testing::internal::CaptureStdout();
    EXPECT_EQ(preparar_instalacion().text(), "");
    const bool dice_la_contrasena = !testing::internal::GetCapturedStdout().empty();
    EXPECT_EQ(dice_la_contrasena, file_exists(data_folder() + "/contabilidad.fdb"));
    return dice_la_contrasena;
  };
  EXPECT_FALSE(preparar("oficina;"));
  EXPECT_TRUE(preparar("oficina;==SIN_INI_FILE"));  // this profile offers the computer's own database
  qputenv("FIREBIRD", motor);
  qputenv("FIREBIRD_LOCK", candados);
}

// When an office moved to a server, its old books stayed here. Without profiles, the program asks before it
// opens them.
TEST(Perfiles, una_version_nueva_sin_ellos_no_toma_los_libros_viejos_por_los_de_la_oficina) {
  Oficina oficina(Oficina::MaquinaVacia{});
  const Inicio inicio("");
  EXPECT_FALSE(remove_file(inicio.archivo()));
  EXPECT_TRUE(f_perfiles_conexion(gs_archivo_ini));
  // The first versions wrote the profile's name in lower case.
  EXPECT_FALSE(set_user_value(gs_winregkey_v2 + "\\perfiles\\perfildefault", "usuario", "admin"));
  EXPECT_TRUE(f_perfiles_conexion(gs_archivo_ini));

  EXPECT_FALSE(set_user_value(gs_winregkey_v2 + "\\Perfiles\\oficina", "usuario", "ana"));
  oficina.elegir("No");
  EXPECT_FALSE(f_perfiles_conexion(gs_archivo_ini));
  EXPECT_TRUE(oficina.pregunta().texto.contains("se ha trabajado con el perfil [oficina]"));
  oficina.elegir("Si");
  EXPECT_TRUE(f_perfiles_conexion(gs_archivo_ini));

  // Once the user has worked in the old books again, he is no longer asked whether to open them.
  EXPECT_FALSE(set_user_value(gs_winregkey_v2 + "\\Perfiles\\PerfilDefault", "usuario", "admin"));
  EXPECT_TRUE(f_perfiles_conexion(gs_archivo_ini));
}

TEST(Perfiles, cada_uno_abre_su_servidor) {
  Oficina oficina;
  Server servidor;
  const Inicio inicio(
      "[Perfiles]\nListado=oficina;equivocado;perdido;incompleto;vacio\n"
      "[oficina]\nNombre=La oficina\nTextoDeConexion=DSN=oficina\nContrasena=" +
      f_encriptarstring_codificar("QUARTZEN", "a';b=c").text() +
      "\n[equivocado]\nNombre=Con otra contraseña\nTextoDeConexion=DSN=oficina\n"
      "[perdido]\nNombre=Un origen que no existe\nTextoDeConexion=DSN=nadie;Role=x\n"
      "[incompleto]\nNombre=Sin decir qué es\nTextoDeConexion=pruebas\n"
      "[vacio]\nNombre=Sin origen\nTextoDeConexion=DSN=\n");
  oficina.elegir("La oficina");
  EXPECT_EQ(f_basededatos_conectar(), 1);
  EXPECT_EQ(gs_perfil.text(), "oficina");
  for (auto* conexion : {&conexionbd, &conexionalternabd})
    EXPECT_EQ(conexion->of_bd().select("SELECT nombre FROM empresas").value_or("").text(),
              "Comercial El Roble");
  n_administrador_de_conexiones otra;
  EXPECT_EQ(otra.of_conectar("oficina", "SYSDBA", "a';b=c", "", ""), 1) << qPrintable(otra.of_error().text());

  const struct {
    const char *perfil, *motivo;
  } casos[] = {{"Con otra contraseña", "El usuario o la contraseña"},
               {"Un origen que no existe", "\"DSN=nadie;Role=x\""},
               {"Sin decir qué es", "\"pruebas\""},
               {"Sin origen", "\"DSN=\""}};
  for (const auto& [perfil, motivo] : casos) {  // the user chooses a wrong profile first
    oficina.elegir(perfil).elegir("La oficina");
    EXPECT_EQ(f_basededatos_conectar(), 1);
    const QString mensaje = oficina.mensaje().texto;
    EXPECT_TRUE(mensaje.startsWith("Error de conexión a la base de datos (Conexion Principal)\r\n\r\n"));
    EXPECT_TRUE(mensaje.contains(motivo)) << mensaje.toStdString();
    EXPECT_FALSE(mensaje.contains("la de siempre"));
  }
}

TEST(Perfiles, generador_de_contrasenas) {
  Oficina oficina;
  auto ventana = oficina.abrir("w_generador_password_ini");
  ventana.teclear("abc").pulsar("pb_aceptar");
  EXPECT_EQ(ventana.celda("cifrado"), "001094165114");
  ventana.escribir("password", "2ac").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("cifrado"), "014141119008");
  EXPECT_TRUE(ventana.celda("comentario").startsWith("Este cifrador"));
  EXPECT_EQ(ventana.celda("password"), "***");
}
