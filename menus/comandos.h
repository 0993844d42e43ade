// What the items of the menu do beyond opening a window.
#pragma once

#include "runtime/window/menu.h"

// An item that opens a window of its own, or brings it to the front.
MenuItem abre(const char* clase, MenuItem opcion);
// An item that opens one more sheet in the frame.
MenuItem hoja(const char* clase, MenuItem opcion);
// An item that runs an event of the frame now, or behind the click.
MenuItem avisa(const char* evento, MenuItem opcion);
// An item that shows a page of one of the maker's sites, as the installation's settings name them. Without
// such a setting it is disabled.
MenuItem pagina(const char* sitio, const Text& direccion, MenuItem opcion);

// The page about the window in which the user works; about the program while that is the frame.
void mostrar_ayuda();
void mejorar_rendimiento();
void importar_una_empresa();
void restaurar_backup();

// The VAT books: of one branch where the company has branches, else of the whole company.
MenuItem libro_de_iva(const char* clase, const char* clase_por_sucursal, MenuItem opcion);
// The book of the whole company, for companies with branches.
MenuItem libro_de_iva_consolidado(const char* clase, MenuItem opcion);
