// Small services for windows.
#pragma once

#include <vector>

#include "runtime/values/value.h"

class DataWindow;
class TabControl;
class Window;
struct MenuItem;

// Runs that event of every other open window that has it.
void avisar_a_las_ventanas(const char* evento, const Window* de = nullptr);

// Marks the current row of a list with a dot; -1 when the list can't take it.
int f_pone_indicador_de_fila(DataWindow& adw, int al_color);
int f_abrir_pagina_de_internet(const Text& as_sitio);

// Lets the user choose one of the options "A;B;C": its number, 0 when he cancelled.
int f_seleccion_opciones(const Text& as_titulo, const Text& as_opciones);

// While Shift is held: tells a window's class and copies it to the clipboard. What every window with a list
// does when its surface is double-clicked, for those who build it.
void mostrar_clase(const Window& ventana);

// Adds a tab page for each item of the menu's first level.
int f_asociar_menu_a_tab(const std::vector<MenuItem>& amenu_fuente, TabControl& atab_destino);

// Returns the background colour of windows for "VENTANA" and "FONDO", and 0 for any other pair.
int f_color_del_sistema(const Text& as_objeto, const Text& as_subobjeto);
