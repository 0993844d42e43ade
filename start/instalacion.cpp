// Creates the program's own database, and chooses the first password of "admin".
#include "start/instalacion.h"

#include <QFile>
#include <QLockFile>
#include <QRandomGenerator>
#include <cstdio>

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/database/engine.h"
#include "runtime/database/schema.h"
#include "runtime/database/sources.h"
#include "runtime/files/files.h"
#include "runtime/files/settings.h"
#include "start/perfiles.h"

namespace {

// Uses no letters and digits that look alike.
Text contrasena_al_azar() {
  static const QString signos = "abcdefghjkmnpqrstuvwxyz23456789";
  QString contrasena;
  while (contrasena.size() < 10)
    contrasena += signos[QRandomGenerator::system()->bounded(int(signos.size()))];
  return contrasena;
}

void mostrar(const Text& contrasena) {
  const QString aviso =
      "\nPara entrar la primera vez:\n  Usuario:    admin\n  Contraseña: %1\n\n"
      "Anótela. También queda escrita en %2\n\n";
  std::fputs(aviso.arg(contrasena.text(), installation_file().text()).toLocal8Bit().constData(), stdout);
  std::fflush(stdout);
}

// Runs before the database is created. Otherwise an interrupted first start could leave a database whose
// password the user has never seen.
Fault elegir_contrasena_inicial() {
  const char* const ajuste = "ContrasenaInicialAdmin";
  const Text elegida = installation_value(ajuste).value_or("");
  const Text contrasena = elegida == "" ? contrasena_al_azar() : elegida;
  mostrar(contrasena);
  return elegida == "" ? set_installation_value(ajuste, contrasena) : Fault();
}

Fault crear_base_de_datos(const QString& archivo) {
  // If two programs start for the first time at the same moment, only one creates the database and its
  // password.
  QLockFile candado(archivo + ".lock");
  if (!candado.lock()) return "No se puede escribir en la carpeta de datos del programa: " + data_folder();
  if (QFile::exists(archivo)) return {};
  if (Fault fallo = elegir_contrasena_inicial()) return fallo;
  return create_database(archivo);
}

// Adds only missing settings, because the office may have changed the others.
Fault completar_ajustes() {
  for (const auto& [ajuste, valor] :
       {std::pair("UsuarioBDPorDefecto", "SYSDBA"), {"ContrasenaBDPorDefecto", ""}})
    if (!installation_value(ajuste))
      if (Fault fallo = set_installation_value(ajuste, valor)) return fallo;
  return {};
}

}  // namespace

Text preparar_instalacion() {
  remove_abandoned_folders();
  const QString carpeta = data_folder().text(), archivo = carpeta + "/contabilidad.fdb";
  if (const Fault fallo = check_installation_values()) return fallo.text();
  if (const Fault fallo = check_user_values())
    messagebox("Error", fallo.text() + "\r\n\r\nEl programa trabajará sin las preferencias que están ahí.");
  if (const QString fallo = set_up_engine(carpeta); !fallo.isEmpty()) return fallo;
  set_own_database("Csbwfnjh7", archivo);
  if (!QFile::exists(archivo) && ofrecen_la_base_propia(gs_archivo_ini))
    if (const Fault fallo = crear_base_de_datos(archivo)) return fallo.text();
  return completar_ajustes().text();
}
