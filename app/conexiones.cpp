// Connects and disconnects the program's databases.
#include "app/conexiones.h"

// Wraps one connection, made on demand, and keeps the error of the last attempt. Connecting and
// disconnecting both go through of_bd(), so even a disconnect may create the connection first.
// Each attempt replaces the error text, and success clears it.
Connection& n_administrador_de_conexiones::of_bd() {
  if (!basededatos) basededatos = std::make_unique<Connection>();
  return *basededatos;
}

int n_administrador_de_conexiones::of_conectar(const Text& as_connectstring) {
  const bool conectado = of_bd().connect(as_connectstring);
  is_error = conectado ? Text() : of_bd().sqlerrtext();
  return conectado ? 1 : -1;
}

int n_administrador_de_conexiones::of_conectar(const Text& as_dsn, const Text& as_uid, const Text& as_pwd,
                                               const Text&, const Text&) {
  return of_conectar("ConnectString='DSN=" + as_dsn + ";USER=" + as_uid + ";PASSWORD=" + as_pwd + "'");
}

int n_administrador_de_conexiones::of_desconectar() {
  const bool desconectado = of_bd().disconnect();
  is_error = desconectado ? Text() : of_bd().sqlerrtext();
  return desconectado ? 1 : -1;
}
