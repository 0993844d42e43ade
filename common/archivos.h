// Where the program writes files: the folder for temporary ones, and the name that the user chooses.
#pragma once

#include "runtime/values/value.h"

class Window;

// The system's folder for temporary files, as the environment variable TEMP names it, or null. It may not
// exist. Every window gets the same folder.
Text f_directorio_temporal_del_sistema(const Window* aw_ventana);

// Asks under which name to save a file, and whether to replace an existing one: if the user doesn't want
// that, he can choose another name. The dialog proposes the path or, if that is empty, the name. Returns 1
// and sets both, or returns 0 if the user cancels, and sets the name to "".
//
// `as_extensiones` is the extension that the name always gets, such as "xlsx"; `as_descripcion_extensiones`
// are the filters, as for choose_file_to_save().
int f_obtenernombreparasalvar(const Text& as_titulo, const Text& as_extensiones,
                              const Text& as_descripcion_extensiones, Text& as_rutacompletadelarchivo,
                              Text& as_solonombredelarchivo);
