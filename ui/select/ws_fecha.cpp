// Opens the calendar at a given day.
#include "ui/select/ws_fecha.h"

#include "runtime/values/functions.h"

ws_fecha::ws_fecha() : Window(Kind::Response, "Seleccione fecha", 1160, 1020) {
  pb_1.set_default();
  pb_cerrar.set_cancel();
}

void ws_fecha::on_open() {
  const QString parametro = message().text.text();
  set_title(parametro.section(u';', 0, 0));
  const Value dia = parametro.section(u';', 1, 1), ultimo = parametro.section(u';', 2);
  // A day that is missing or isn't a date is replaced by today.
  mc_1.set_date(is_date(dia) ? dia : today());
  // If the text has no third part, `ultimo` is empty, so the calendar keeps its own limit.
  if (is_date(ultimo)) mc_1.set_last_meant(ultimo);
  mc_1.take_focus();
}
