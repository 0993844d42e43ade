// Asks about a date of another month.
#include "journal/fecha_de_documento.h"

#include "common/messagebox.h"
#include "runtime/values/functions.h"

bool es_del_mes(const Date& fecha, const Date& mes) { return date(year(fecha), month(fecha), 1) == mes; }

// Whoever enters last month's invoices answers "Sí" without reading: a wrong year must look different.
bool aceptar_fecha(const Date& fecha, const Date& mes, const Text& nombre_del_mes) {
  if (es_del_mes(fecha, mes)) return true;
  const bool es_de_otra_epoca = abs(year(fecha) - year(mes)) > 1;
  return messagebox("Posible error...",
                    (es_de_otra_epoca ? "El documento sería del año " + Text(year(fecha)) +
                                            ", y el período contable es " + nombre_del_mes
                                      : Text("La fecha proporcionada no corresponde al período contable")) +
                        ". ¿Desea continuar de todas formas?",
                    icon::StopSign, button::SiNo, 2) == 1;
}
