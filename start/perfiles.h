// Connection profiles: the databases that the office offers, listed in the file Ruzavozv2.ini of the folder
// in which the program starts. Without that file there is only the program's own database.
#pragma once

#include <optional>
#include <vector>

#include "runtime/values/value.h"

// The key of the settings that tell, for each profile, who signed in with it last on this computer.
inline const Text llave_de_perfiles = "Perfiles";

struct PerfilDeConexion {
  Text id, nombre;
};
std::vector<PerfilDeConexion> perfiles_de_conexion(const Text& as_ini_file);

// Whether the profile file exists, even if it can't be read.
bool hay_perfiles(const Text& as_ini_file);
// Whether the user can choose the program's own database. A workstation that uses only a server needs none.
bool ofrecen_la_base_propia(const Text& as_ini_file);

struct DatosDeConexion {
  Text perfil, fabricante, connectstring;
};
// Lets the user choose a connection profile. Without a profile file, returns the program's own database.
// Returns nothing if the user cancels, if the file can't be read, or if the profile names an unknown database
// vendor.
std::optional<DatosDeConexion> f_perfiles_conexion(const Text& as_ini_file);
