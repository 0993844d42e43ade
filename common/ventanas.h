// Functions that many kinds of windows use, for example to tell other windows what has changed.
#pragma once

#include <vector>

#include "runtime/values/value.h"

class DataWindow;
class TabControl;
class Window;
struct MenuItem;

// Triggers an event in every open window that has it, except in `de`.
void avisar_a_las_ventanas(const char* evento, const Window* de = nullptr);
// Tells every open window that a company was imported, or deleted with its books.
void avisar_de_la_empresa(const Text& id_empresa);

// Marks the current row of a list with a dot. Returns 1, or -1 if the list doesn't accept the dot.
int f_pone_indicador_de_fila(DataWindow& adw, int al_color);
int f_abrir_pagina_de_internet(const Text& as_sitio);

// Lets the user choose one of the options "A;B;C". Returns its number, or 0 if he cancels.
int f_seleccion_opciones(const Text& as_titulo, const Text& as_opciones);

// For developers: if Shift is pressed, shows a window's class and copies it to the clipboard. Windows with a
// list call this when their background is double-clicked.
void mostrar_clase(const Window& ventana);

// Adds a tab page for each item of the menu's first level.
int f_asociar_menu_a_tab(const std::vector<MenuItem>& amenu_fuente, TabControl& atab_destino);

// Returns the background colour of windows for "VENTANA" and "FONDO", and 0 for any other pair.
int f_color_del_sistema(const Text& as_objeto, const Text& as_subobjeto);
