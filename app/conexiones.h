// The program's two connections to the database, both opened with the same profile.
#pragma once

#include "runtime/database/connection.h"

class n_administrador_de_conexiones {
 public:
  int of_conectar(const Text& as_connectstring);  // 1, or -1: then of_error() tells why
  // Connects to a data source of this computer. The last two arguments are ignored, because the data source
  // already names the server and the file.
  int of_conectar(const Text& as_dsn, const Text& as_uid, const Text& as_pwd, const Text& as_server,
                  const Text& as_file);
  int of_desconectar();
  Connection& of_bd();
  const Text& of_error() const { return is_error; }

 private:
  // Created at its first use, because the database library must be set up before.
  std::unique_ptr<Connection> basededatos;
  Text is_error;
};

// The main connection, for all work. Code that changes something commits it or rolls it back.
inline n_administrador_de_conexiones conexionbd;
// The second connection, for what must be committed apart from the user's unsaved work, such as the counters
// of years and months.
inline n_administrador_de_conexiones conexionalternabd;
