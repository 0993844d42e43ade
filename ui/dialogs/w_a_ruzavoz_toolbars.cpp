// Shows where the button bar is, and whether it has texts and tips.
#include "ui/dialogs/w_a_ruzavoz_toolbars.h"

#include "app/globales.h"

void w_a_ruzavoz_toolbars::on_open() {
  iw_window = qobject_cast<Frame*>(gw_ventanaprincipal);
  if (!iw_window) return void(close_window());
  RadioButton* const lugares[] = {&rb_left, &rb_top, &rb_right, &rb_bottom, &rb_floating};
  RadioButton& elegido = *lugares[int(iw_window->bar_place())];
  elegido.set_checked(true);
  elegido.take_focus();
  cbx_showtext.set_checked(ButtonBar::shows_texts());
  cbx_showtips.set_checked(ButtonBar::shows_tips());
  nombrar_accion();
}

void w_a_ruzavoz_toolbars::cb_visible_clicked() {
  iw_window->show_bar(!iw_window->is_bar_shown());
  nombrar_accion();
}
