// Proposes last year as the first fiscal year, and asks before it accepts a very old one.
#include "periods/w_primer_ano.h"

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"

// Runs the dialog on a single DataWindow row: the constructor event fills it with a default year,
// and the accept button checks the typed year and closes the window with it as text.
w_primer_ano::w_primer_ano() : Window(Kind::Response, "Primer año de la empresa", 1663, 1000) {
  set_default_button(&pb_1);
  set_cancel_button(&pb_2);
}

void w_primer_ano::dw_1_constructor() {
  dw_1.set_scroll_bars(false);
  dw_1.set_colour(gl_fondo);
  // Set before insert(), because the new row takes its initial value from the column.
  dw_1.column("ano").set_initial(year(today()) - 1);
  dw_1.insert();
}

void w_primer_ano::pb_1_clicked() {
  // Takes over what is still being typed. A refused entry keeps the dialog open.
  if (dw_1.accept() < 0) return;
  const Number ano = dw_1.get(1, "ano"), este = year(today());
  if (ano.is_null()) return;
  const Text pregunta = "Sobre crear un año fiscal que está más de " + Text(gi_anos_prescripcion) +
                        " años antes que " + Text(este) + " ¿Está seguro que desea hacerlo?";
  // With a limit of 4 years in 2024, 2020 passes without a question and 2019 asks. Any answer but
  // yes returns to the dialog.
  if (ano < este - gi_anos_prescripcion &&
      messagebox("Alerta", pregunta, icon::Question, button::SiNo, 2) != 1)
    return;
  close_with(Text(ano));
}
