// Changes the company on which the user works. All windows read its data from the globals (app/globales.h).
// Only these two functions write them, and then trigger ue_cambio_de_empresa() in every open window.
#pragma once

#include "runtime/values/fault.h"

// If the company can't be read, the former one stays open.
Fault abrir_empresa(const Text& id_empresa);
void cerrar_empresa();
