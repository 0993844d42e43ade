// The program's two connections to the database, both opened with the same profile.
#pragma once

#include "runtime/database/connection.h"

class n_administrador_de_conexiones {
 public:
  int of_conectar(const Text& as_connectstring);  // 1, or -1 after which of_error() tells why
  // To a data source of this machine; the last two say nothing that it doesn't know.
  int of_conectar(const Text& as_dsn, const Text& as_uid, const Text& as_pwd, const Text& as_server,
                  const Text& as_file);
  int of_desconectar();
  Connection& of_bd();
  const Text& of_error() const { return is_error; }

 private:
  // Made at its first use: the database's library must be set up before it is touched.
  std::unique_ptr<Connection> basededatos;
  Text is_error;
};

// All work. Whoever changes something commits it or rolls it back.
inline n_administrador_de_conexiones conexionbd;
// What must be committed apart from the user's pending work: the counters of years and months, the backup's
// lock.
inline n_administrador_de_conexiones conexionalternabd;
