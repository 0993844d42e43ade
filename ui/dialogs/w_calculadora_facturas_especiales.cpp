// Prepares the calculator's form, and moves the cursor when the user presses Enter.
#include "ui/dialogs/w_calculadora_facturas_especiales.h"

#include "app/globales.h"
#include "runtime/window/keys.h"

void w_calculadora_facturas_especiales::dw_1_constructor() {
  dw_1.set_scroll_bars(false);
  dw_1.insert();
  dw_1.set_colour(gl_fondo);
  dw_1.set_live(true);
}

int w_calculadora_facturas_especiales::dw_1_ue_tecla(int key) {
  if (key != Key::Enter) return 0;
  if (dw_1.is_typing() && dw_1.column_name() == "total_sin_isr")
    dw_1.accept();
  else
    dw_1.next_field_round(DataWindow::Round::Row);
  return 1;
}
