// Makes the program's own database and chooses the passwords with which it begins.
#include "start/instalacion.h"

#include <QFile>
#include <QLockFile>
#include <QRandomGenerator>
#include <cstdio>

#include "runtime/database/engine.h"
#include "runtime/database/schema.h"
#include "runtime/database/sources.h"
#include "runtime/files/settings.h"

namespace {

constexpr const char* ajuste_inicial = "ContrasenaInicialAdmin";
Text contrasena_inicial() { return installation_value(ajuste_inicial).value_or(""); }

// Without letters and digits that look alike.
Text contrasena_al_azar() {
  static const QString signos = "abcdefghjkmnpqrstuvwxyz23456789";
  QString contrasena;
  while (contrasena.size() < 10)
    contrasena += signos[QRandomGenerator::system()->bounded(int(signos.size()))];
  return contrasena;
}

// Those that are missing; the office may have changed the others.
Fault completar_ajustes() {
  for (const auto& [ajuste, valor] :
       {std::pair("UsuarioBDPorDefecto", "SYSDBA"), {"ContrasenaBDPorDefecto", ""}})
    if (!installation_value(ajuste))
      if (Fault fallo = set_installation_value(ajuste, valor)) return fallo;
  return contrasena_inicial() != "" ? Fault() : set_installation_value(ajuste_inicial, contrasena_al_azar());
}

void mostrar(const Text& contrasena) {
  const QString aviso =
      "\nPara entrar la primera vez:\n  Usuario:    admin\n  Contraseña: %1\n\n"
      "Anótela: no se volverá a mostrar.\n\n";
  std::fputs(aviso.arg(contrasena.text()).toLocal8Bit().constData(), stdout);
  std::fflush(stdout);
}

}  // namespace

Text preparar_instalacion() {
  const QString carpeta = data_folder().text(), archivo = carpeta + "/contabilidad.fdb";
  if (const QString fallo = set_up_engine(carpeta); !fallo.isEmpty()) return fallo;
  set_own_database("Csbwfnjh7", archivo);
  if (QFile::exists(archivo) && contrasena_inicial() != "") return "";

  // Two first starts at the same moment make one database with one password.
  QLockFile candado(archivo + ".lock");
  if (!candado.lock()) return "No se puede escribir en la carpeta de datos del programa: " + carpeta;
  if (const Fault fallo = completar_ajustes()) return fallo.text();
  if (QFile::exists(archivo)) return "";  // its "admin" has a password already
  const Text fallo = create_database(archivo);
  if (fallo == "") mostrar(contrasena_inicial());
  return fallo;
}
