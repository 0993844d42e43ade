// The company on which the user works. Every window finds what it needs of it in the globals; only these two
// write them, and then run ue_cambio_de_empresa() of every open window.
#pragma once

#include "runtime/values/fault.h"

// Makes it the current one. When it can't be read, the former one stays as it was.
Fault abrir_empresa(const Text& id_empresa);
void cerrar_empresa();  // works without one from now on
