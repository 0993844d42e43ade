// Creates menu items, and runs the commands that do more than open a window.
#pragma once

#include "runtime/window/menu.h"

// An item that opens a window, or brings it to the front.
MenuItem abre(const char* clase, MenuItem opcion);
// An item that opens one more sheet in the frame.
MenuItem hoja(const char* clase, MenuItem opcion);
// An item that runs an event of the frame, after the click has been handled.
MenuItem avisa(const char* evento, MenuItem opcion);
// An item that shows a page of one of the maker's sites. `sitio` names the installation's setting that
// contains the site's address; without it the item is disabled.
MenuItem pagina(const char* sitio, const Text& direccion, MenuItem opcion);

// If F1 is pressed, shows the help page of the window in which the user works, otherwise the index.
void mostrar_ayuda();
void mejorar_rendimiento();
void importar_una_empresa();
void restaurar_backup();

// A VAT book: of one branch if the company has branches, otherwise of the whole company.
MenuItem libro_de_iva(const char* clase, const char* clase_por_sucursal, MenuItem opcion);
// The VAT book of the whole company, for companies with branches.
MenuItem libro_de_iva_consolidado(const char* clase, MenuItem opcion);
