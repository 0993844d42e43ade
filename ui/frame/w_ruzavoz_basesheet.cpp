// Sets the title of a sheet, and updates its menu.
#include "ui/frame/w_ruzavoz_basesheet.h"

#include <algorithm>

#include "runtime/window/help.h"
#include "ui/frame/w_ruzavoz_frame.h"

// Opens a sheet in two stages: on_open sets its menu and posts ue_postopen, which numbers the
// title and copies the frame's items below m_new.
w_ruzavoz_basesheet::w_ruzavoz_basesheet(const Text& titulo, int ancho, int alto, const char* menu)
    : Sheet(titulo, ancho, alto, menu_named(menu)) {}

void w_ruzavoz_basesheet::on_open() {
  f_habilitar_menu(menu());
  post(*this, "ue_postopen");
}

void w_ruzavoz_basesheet::ue_postopen() {
  // A second open sheet gets ":2". The number is a count, so it can repeat: after closing the
  // first of three, the next is ":3" again.
  set_title(title() + ":" + numero_de_su_clase());
  if (const auto* marco = qobject_cast<w_ruzavoz_frame*>(Window::holding(parentWidget())))
    marco->of_adjustmenu(menu());
}

void w_ruzavoz_basesheet::ue_ayuda() { show_help(ii_help_topic_id); }

int w_ruzavoz_basesheet::numero_de_su_clase() const {
  const std::vector<Window*> ventanas = Windows::all();
  return int(std::count_if(ventanas.begin(), ventanas.end(),
                           [this](const Window* ventana) { return ventana->class_name() == class_name(); }));
}
