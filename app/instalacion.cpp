// Makes the program's own database and chooses the passwords with which it begins.
#include "app/instalacion.h"

#include <QFile>
#include <QLockFile>
#include <QRandomGenerator>
#include <cstdio>

#include "runtime/database/engine.h"
#include "runtime/database/schema.h"
#include "runtime/database/sources.h"
#include "runtime/window/settings.h"

namespace {

// Without letters and digits that look alike.
Text contrasena_al_azar() {
  static const QString signos = "abcdefghjkmnpqrstuvwxyz23456789";
  QString contrasena;
  while (contrasena.size() < 10)
    contrasena += signos[QRandomGenerator::system()->bounded(int(signos.size()))];
  return contrasena;
}

Text crear_base_de_datos(const QString& archivo) {
  // Two first starts at the same moment make one database.
  QLockFile candado(archivo + ".lock");
  // Waits until another start has finished; the lock is released when the function returns.
  candado.lock();
  // Looks again under the lock, because another start may have made the file since the caller
  // looked. An empty text means success.
  return QFile::exists(archivo) ? QString() : create_database(archivo);
}

bool guardar_ajustes(const Text& contrasena) {
  // Stops at the first value that can't be written. The administrator's password must stay last,
  // because its presence tells preparar_instalacion() that the settings are complete.
  return set_installation_value("UsuarioBDPorDefecto", "SYSDBA") &&
         set_installation_value("ContrasenaBDPorDefecto", "") &&
         set_installation_value("ContrasenaInicialAdmin", contrasena);
}

}  // namespace

// Returns an empty text, or the reason for the failure. Each step checks what is already there, so
// a start that was interrupted before the password was stored is completed by the next one.
Text preparar_instalacion() {
  const QString carpeta = data_folder().text(), archivo = carpeta + "/contabilidad.fdb";
  if (const QString fallo = set_up_engine(carpeta); !fallo.isEmpty()) return fallo;
  set_own_database("Csbwfnjh7", archivo);
  if (!QFile::exists(archivo))
    if (const Text fallo = crear_base_de_datos(archivo); fallo != "") return fallo;
  if (installation_value("ContrasenaInicialAdmin")) return "";

  const Text contrasena = contrasena_al_azar();
  // The password is shown only after it was stored, so nobody notes one that doesn't count.
  if (!guardar_ajustes(contrasena))
    return "No se puede escribir en la carpeta de datos del programa: " + carpeta;
  const QString aviso =
      "\nPara entrar la primera vez:\n  Usuario:    admin\n  Contraseña: %1\n\n"
      "Anótela: no se volverá a mostrar.\n\n";
  std::fputs(aviso.arg(contrasena.text()).toLocal8Bit().constData(), stdout);
  // Output to a pipe or file is buffered, and the notice could otherwise appear much later.
  std::fflush(stdout);
  return "";
}
