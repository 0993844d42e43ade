// Shows the notes that are marked as notices, one message box for each.
#pragma once

#include "runtime/values/value.h"

// Both return how many notes were shown, or -1 if they couldn't be read.
int f_mostrar_notas_globales();  // shows the notes that belong to no company
int f_mostrar_notas_empresa(const Text& as_id_empresa, const Text& as_nombre_de_empresa);
