// Functions that many kinds of windows use.
#include "common/ventanas.h"

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/keys.h"
#include "runtime/window/menu.h"
#include "runtime/window/services.h"
#include "runtime/window/tabs.h"

// Offers small helpers for windows: events sent to the open ones, a mark for the current row,
// dialogs and colours. The functions that send events loop over a copy of the list of windows,
// because a handler may open or close windows and so change the list meanwhile.
void avisar_a_las_ventanas(const char* evento, const Window* de) {
  for (Window* ventana : std::vector(Windows::all()))
    if (ventana != de) trigger(*ventana, evento);
}

void avisar_de_la_empresa(const Text& id_empresa) {
  avisar_a_las_ventanas("ue_catalogos_cambiados");
  // Comes after the event for the catalogues, which has gone to the windows by then.
  for (Window* ventana : std::vector(Windows::all())) trigger(*ventana, "ue_empresa_cambiada", id_empresa);
}

int f_pone_indicador_de_fila(DataWindow& adw, int al_color) {
  DrawingObject indicador;
  indicador.kind = DrawingObject::Kind::Ellipse;
  indicador.name = "indicador_de_fila";
  indicador.x = 14;
  indicador.y = 16;
  indicador.width = 41;
  indicador.height = 36;
  indicador.pen = 5;
  indicador.colour = indicador.background = al_color;
  // The expression depends on the row, so one object is enough, and the dot follows the current
  // row.
  indicador.visible = "if(getrow() = currentrow(), 1, 0)";
  adw.add_object(indicador);
  // The object is looked up by its name to learn whether the list took it.
  return adw.object(indicador.name).exists() ? 1 : -1;
}

int f_abrir_pagina_de_internet(const Text& as_sitio) {
  open_web_page(as_sitio);
  return 1;
}

int f_seleccion_opciones(const Text& as_titulo, const Text& as_opciones) {
  // Title and options travel in one text, so the title must not contain a semicolon.
  return open_window("ws_opciones_multiples", as_titulo + ";" + as_opciones).text;
}

void mostrar_clase(const Window& ventana) {
  if (!is_key_down(Key::ShiftKey)) return;
  const Text clase = ventana.class_name();
  copy_to_clipboard(clase);
  messagebox("Ventana", clase);
}

int f_asociar_menu_a_tab(const std::vector<MenuItem>& amenu_fuente, TabControl& atab_destino) {
  for (const MenuItem& comando : amenu_fuente) new TabPage(atab_destino, "u_temporal", comando.text);
  return 1;
}

int f_color_del_sistema(const Text& as_objeto, const Text& as_subobjeto) {
  return upper(as_objeto) == "VENTANA" && upper(as_subobjeto) == "FONDO" ? gl_color_ventana_fondo : 0;
}
