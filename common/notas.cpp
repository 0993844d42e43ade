// Reads notes from the database, and shows each in a message box.
#include "common/notas.h"

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// Retrieves notes on the main connection with the given arguments and shows one message box per
// row, counting rows from 1. A negative count skips the loop and goes back to the caller. A null
// title or text counts as empty.
template <class... Argumentos>
int mostrar(const char* notas, const Text& titulo, const Argumentos&... argumentos) {
  DataStore lds(notas);
  lds.set_transaction(conexionbd.of_bd());
  const int numerodenotas = lds.retrieve(argumentos...);
  for (int i = 1; i <= numerodenotas; ++i)
    messagebox(titulo, coalesce(lds.get(i, "titulo"), "") + "\r\n\r\n" + coalesce(lds.get(i, "texto"), ""));
  return numerodenotas;
}

}  // namespace

int f_mostrar_notas_globales() { return mostrar("d_notas_globales_para_mensaje", "Nota Global"); }

int f_mostrar_notas_empresa(const Text& as_id_empresa, const Text& as_nombre_de_empresa) {
  // The id is empty while no company is open, and then no query is made.
  if (as_id_empresa == "") return 0;
  return mostrar("d_notas_empresa_para_mensaje", "Nota de " + as_nombre_de_empresa, as_id_empresa);
}
