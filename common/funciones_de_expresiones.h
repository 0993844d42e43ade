// The program's functions that the expressions of DataWindows call by name.
#pragma once

// Call this once, before the first definition is used.
void registrar_funciones_de_expresiones();
