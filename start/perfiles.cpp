// Reads profiles and builds their connect strings.
#include "start/perfiles.h"

#include <algorithm>

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/files/files.h"
#include "runtime/files/settings.h"
#include "runtime/values/functions.h"
#include "start/cifrado_de_perfiles.h"
#include "start/w_seleccion_de_perfil.h"

namespace {

// Besides being the only vendor accepted, this is the key for the password of a profile that names
// no vendor. With another value, such stored passwords could no longer be decrypted.
const Text fabricante_conocido = "QUARTZEN";
// The name after "=" must be the one that preparar_instalacion() passes to set_own_database().
const Text base_propia = "UXX=Csbwfnjh7";
const Text sin_archivo = "==SIN_INI_FILE";  // a profile with this id means the program's own database

Text por_defecto(const char* ajuste) { return installation_value(ajuste).value_or(""); }

Text connectstring(const Text& conexion, const Text& usuario, const Text& contrasena) {
  return "ConnectString='" + conexion + ";USER=" + usuario + ";PASSWORD=" + contrasena + "'";
}

// Removes the blanks around a connect string, and one ";" at its end.
Text limpiar(const Text& conexion) {
  const Value texto = trim(conexion);
  // connectstring() puts its own ";" before USER, so "DSN=libros; " must become "DSN=libros"
  // first.
  return right(texto, 1) == ";" ? left(texto, len(texto) - 1) : texto;
}

// The own database is reported under this name, not under `sin_archivo`, which is only an id in
// the list of profiles. The question about old books compares the last profile with it.
const Text perfil_propio = "PerfilDefault";

// Trims because perfiles_de_conexion() keeps the blanks around an id: "A; B" gives "A" and " B".
bool es_el_propio(const Text& id) { return trim(id) == sin_archivo; }

DatosDeConexion perfil_sin_archivo() {
  return {
      perfil_propio, fabricante_conocido,
      connectstring(base_propia, por_defecto("UsuarioBDPorDefecto"), por_defecto("ContrasenaBDPorDefecto"))};
}

// Each missing line gets a default, so even a profile without a section yields a complete connect
// string, which leads to the program's own database. f_perfiles_conexion() has to warn of that
// itself.
DatosDeConexion f_perfil_obtener_datos(const Text& as_ini_file, const Text& as_perfil) {
  const auto valor = [&](const char* clave, const Text& si_falta) {
    return profile_value(as_ini_file, as_perfil, clave, si_falta);
  };
  // Must be known before the password, since the vendor is the key that decrypts it.
  const Text fabricante = valor("Fabricante", fabricante_conocido);
  const Text contrasena = valor("Contrasena", "");
  // An empty password means the installation's default, which is stored unencrypted and so isn't
  // decoded.
  return {as_perfil, fabricante,
          connectstring(limpiar(valor("TextoDeConexion", base_propia)),
                        valor("Usuario", por_defecto("UsuarioBDPorDefecto")),
                        contrasena == "" ? por_defecto("ContrasenaBDPorDefecto")
                                         : f_encriptarstring_decodificar(fabricante, contrasena))};
}

// Without the profile file, only the program's own database can be opened. Asks whether the user wants this,
// unless he worked with that database last. Perhaps the file was only left in the folder of the former
// version, and the current books are on a server: he could take old books for the current ones.
bool quiere_los_libros_de_esta_computadora(const Text& as_ini_file) {
  // The last key counts as the profile used last. If there are no keys, there are no former books
  // to confuse, and nothing is asked.
  const QStringList perfiles = user_keys(gs_winregkey_v2 + "\\" + llave_de_perfiles);
  if (perfiles.isEmpty() || Name(perfiles.last()) == Name(perfil_propio)) return true;
  return messagebox(
             "Falta el archivo " + as_ini_file,
             "En esta computadora se ha trabajado con el perfil [" + perfiles.last() +
                 "], que aquí falta. Si instaló una versión nueva, copie " + as_ini_file +
                 " de la carpeta anterior a " + current_folder() +
                 " y abra de nuevo el programa.\r\n\r\n¿Desea abrir en cambio los libros que quedaron en "
                 "esta computadora? Pueden ser viejos.",
             icon::Exclamation, button::SiNo, 2) == 1;
}

}  // namespace

std::vector<PerfilDeConexion> perfiles_de_conexion(const Text& as_ini_file) {
  constexpr int mas_largo = 255;  // how many characters of the profile ids are read after the first ";"
  QString listado = profile_value(as_ini_file, "Perfiles", "Listado", "").text();
  // The first id is always read whole, and the limit counts from behind its ";". In "A;B;C" that
  // ";" is at position 1, so up to 257 characters remain.
  if (const qsizetype primero = listado.indexOf(u';'); primero >= 0)
    listado.truncate(primero + 1 + mas_largo);

  QStringList ids = listado.split(u';');
  // Splitting an empty text still gives one empty id, so last() is valid, and removing it leaves
  // an empty list. "A;B;" gives A and B, but an empty id in the middle stays.
  if (ids.last().trimmed().isEmpty()) ids.removeLast();
  std::vector<PerfilDeConexion> perfiles;
  for (const QString& id : ids) perfiles.push_back({id, profile_value(as_ini_file, id, "Nombre", "")});
  return perfiles;
}

// A folder with the file's name counts too. Then f_perfiles_conexion() reports that reading
// failed, instead of opening the own database as if there were no profiles.
bool hay_perfiles(const Text& as_ini_file) { return file_exists(as_ini_file) || folder_exists(as_ini_file); }

// preparar_instalacion() creates the own database only if this is true, so the conditions must
// match the ways in which f_perfiles_conexion() reaches perfil_sin_archivo().
bool ofrecen_la_base_propia(const Text& as_ini_file) {
  return !hay_perfiles(as_ini_file) ||
         std::ranges::any_of(perfiles_de_conexion(as_ini_file),
                             [](const PerfilDeConexion& perfil) { return es_el_propio(perfil.id); });
}

std::optional<DatosDeConexion> f_perfiles_conexion(const Text& as_ini_file) {
  if (!hay_perfiles(as_ini_file)) {
    if (!quiere_los_libros_de_esta_computadora(as_ini_file)) return std::nullopt;
    return perfil_sin_archivo();
  }
  const Text ruta = real_path(current_folder() + "/" + as_ini_file);
  QByteArray contenido;
  // Reads the file only to find out whether that works; the contents aren't used, since
  // profile_value() is given the file's name.
  if (const Fault fallo = read_file(ruta, contenido)) {
    messagebox("Error", fallo.text());
    return std::nullopt;
  }
  // Only a message: the selection window opens even with an empty list.
  if (perfiles_de_conexion(as_ini_file).empty())
    messagebox("Error",
               "El archivo " + ruta +
                   " no ofrece ningún perfil. Los nombra la línea \"Listado=\" de su sección [Perfiles].");
  const Text perfil = open_window<w_seleccion_de_perfil>(as_ini_file).text;
  if (perfil == "") return std::nullopt;
  // Must come before the profile's data are read, because this id stands for the own database and
  // needs no section in the file.
  if (es_el_propio(perfil)) return perfil_sin_archivo();
  DatosDeConexion datos = f_perfil_obtener_datos(as_ini_file, perfil);
  if (datos.fabricante != fabricante_conocido) {
    messagebox("Error", "Base de datos [" + datos.fabricante + "] del perfil [" + perfil +
                            "] no está predefinida para funcionar con Zerozez Uvirurur");
    return std::nullopt;
  }
  // Asks for the line again with null as the default, because f_perfil_obtener_datos() has already
  // replaced a missing one with `base_propia`. The user is told, but the connection is still
  // returned.
  if (profile_value(as_ini_file, perfil, "TextoDeConexion", null).is_null())
    messagebox("Error", "El archivo " + ruta + " no dice a qué base de datos lleva el perfil [" + perfil +
                            "]: falta su sección, o en ella la línea \"TextoDeConexion=\".\r\n\r\n"
                            "Se abrirá la que está en esta computadora.");
  return datos;
}
