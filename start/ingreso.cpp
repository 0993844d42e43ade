// Opens the sign-in dialog and checks what is typed there.
#include "start/ingreso.h"

#include "app/conexiones.h"
#include "app/contrasenas.h"
#include "runtime/values/functions.h"
#include "start/w_login.h"

Text f_login() { return open_window<w_login>().text; }

// Earlier versions stored only the first 20 characters of a password. The user types all of it, so a longer
// password is also compared by its first 20 characters.
static bool es_la_guardada(const Text& guardada, const Text& password, const Text& usuario) {
  constexpr int limite = 20;
  return es_la_contrasena(guardada, password, usuario) ||
         (len(password) > limite && es_la_contrasena(guardada, left(password, limite), usuario));
}

bool f_validar_usuario_password(const Text& as_usuario, const Text& as_password) {
  const Text usuario = lower(coalesce(as_usuario, "")), password = coalesce(as_password, "");
  Text guardada;
  if (!conexionbd.of_bd()
           .select("SELECT password FROM usuarios WHERE id_usuario = :usuario", usuario)
           .into(guardada))
    return false;
  // Earlier versions could store an empty password. Nobody may sign in with one. This version's hashes, which
  // are slow to check, are never of an empty password.
  const bool esta_vacia = es_contrasena_descifrable(guardada) && es_la_contrasena(guardada, "", usuario);
  return !esta_vacia && es_la_guardada(guardada, password, usuario);
}
