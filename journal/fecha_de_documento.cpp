// Asks about a date of another month.
#include "journal/fecha_de_documento.h"

#include "common/messagebox.h"
#include "runtime/values/functions.h"

namespace {

// An invoice that arrives late counts in the month in which it is entered, and hardly later than this.
constexpr int meses_de_atraso = 2;

int mes_de(const Date& fecha) { return year(fecha) * 12 + month(fecha); }

}  // namespace

bool es_del_mes(const Date& fecha, const Date& mes) { return date(year(fecha), month(fecha), 1) == mes; }

// Whoever enters last month's invoices answers "Sí" without reading: a wrong year must look different. And
// who has mistyped the month and types on must not answer it at all.
bool aceptar_fecha(const Date& fecha, const Date& mes, const Text& nombre_del_mes) {
  if (es_del_mes(fecha, mes)) return true;
  const int atraso = mes_de(mes) - mes_de(fecha);
  const bool llega_tarde = atraso > 0 && atraso <= meses_de_atraso;
  const bool es_de_otra_epoca = abs(year(fecha) - year(mes)) > 1;
  return messagebox({.titulo = "Posible error...",
                     .mensaje = (es_de_otra_epoca
                                     ? "El documento sería del año " + Text(year(fecha)) +
                                           ", y el período contable es " + nombre_del_mes
                                     : Text("La fecha proporcionada no corresponde al período contable")) +
                                ". ¿Desea continuar de todas formas?\r\n\r\nSi: queda en " + nombre_del_mes +
                                " con esa fecha" + (llega_tarde ? ", como una factura que llegó tarde" : "") +
                                ".\r\nNo: se escribe otra fecha.",
                     .simbolo = icon::StopSign,
                     .botones = button::SiNo,
                     .predeterminado = llega_tarde ? 1 : 2,
                     .es_previsible = !llega_tarde}) == 1;
}
