// Shows the notes that are marked as notices, one message box for each.
#pragma once

#include "runtime/values/value.h"

// All return how many notes were shown, or -1 if they couldn't be read.
int f_mostrar_notas_globales();  // shows the notes that belong to no company
int f_mostrar_notas_empresa(const Text& as_id_empresa, const Text& as_nombre_de_empresa);
// With a company, does the same as f_mostrar_notas_empresa().
inline int f_mostrar_notas_globales(const Text& as_id_empresa, const Text& as_nombre_de_empresa) {
  return f_mostrar_notas_empresa(as_id_empresa, as_nombre_de_empresa);
}
