// Connection profiles: which databases the office offers, in the file Ruzavozv2.ini of the folder in which
// the program starts. Without that file there is one, the program's own database.
#pragma once

#include <optional>
#include <vector>

#include "runtime/values/value.h"

// Where this computer remembers, for each profile, who signed in with it last.
inline const Text llave_de_perfiles = "Perfiles";

struct PerfilDeConexion {
  Text id, nombre;
};
std::vector<PerfilDeConexion> perfiles_de_conexion(const Text& as_ini_file);

// Whether there is such a file, readable or not.
bool hay_perfiles(const Text& as_ini_file);
// Whether the program's own database can be chosen. A station that works with a server alone needs none.
bool ofrecen_la_base_propia(const Text& as_ini_file);

// What a connection takes, once its profile is chosen.
struct DatosDeConexion {
  Text perfil, fabricante, connectstring;
};
// Lets the user choose if there is a file, and tells him what it lacks. Nothing when he chose none, when the
// file can't be read, and for another maker's database.
std::optional<DatosDeConexion> f_perfiles_conexion(const Text& as_ini_file);
