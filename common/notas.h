// Shows the notes that are marked as notices, one message box for each.
#pragma once

#include "runtime/values/value.h"

// The number of notes shown, -1 when they couldn't be read.
int f_mostrar_notas_globales();  // those of no company
int f_mostrar_notas_empresa(const Text& as_id_empresa, const Text& as_nombre_de_empresa);
