// Connection profiles: which databases the office offers, in the file Ruzavozv2.ini of the folder in which
// the program starts. Without that file there is one, the program's own database.
#pragma once

#include <optional>
#include <vector>

#include "runtime/values/value.h"

struct PerfilDeConexion {
  Text id, nombre;
};
std::vector<PerfilDeConexion> perfiles_de_conexion(const Text& as_ini_file);

// What a connection takes, once its profile is chosen.
struct DatosDeConexion {
  Text perfil, fabricante, connectstring;
};
// Lets the user choose if there is a file. Nothing when he chose none, or one for another maker's database,
// of which he has been told.
std::optional<DatosDeConexion> f_perfiles_conexion(const Text& as_ini_file);
