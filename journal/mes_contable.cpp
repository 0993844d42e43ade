// Reads a month, and asks about a date of another one.
#include "journal/mes_contable.h"

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

namespace {

// An invoice that arrives late counts in the month in which it is entered, and hardly later than this.
constexpr int meses_de_atraso = 2;

int mes_de(const Date& fecha) { return year(fecha) * 12 + month(fecha); }

}  // namespace

bool MesContable::leer(const Text& su_id) {
  Connection& bd = conexionbd.of_bd();
  const bool existe = bd.select("SELECT COALESCE(nombre, ''), " + Definition::piece("inicio_del_mes m") +
                                    " FROM periodos_mensuales m WHERE id_periodo_mensual = :mes",
                                su_id)
                          .into(nombre, inicio);
  Text problema = "";
  if (!existe) problema = bd.fault() ? bd.sqlerrtext() : Text("El mes ya no existe.");
  if (existe && inicio.is_null())  // it came so from an old archive
    problema = "Falta la fecha en que inicia \"" + nombre +
               "\". Se escribe en Configuración > Períodos contables anuales y mensuales.";
  if (problema != "") messagebox("No puedo abrir el mes", problema);
  id = su_id;
  atrasos_aceptados.clear();
  return problema == "";
}

// The closing month is a single day, the last one of the year.
bool MesContable::tiene(const Date& fecha) const {
  return fecha == inicio || date(year(fecha), month(fecha), 1) == inicio;
}

// Whoever enters last month's invoices answers "Sí" without reading: a wrong year must look different. And
// who has mistyped the month and types on must not answer it at all.
bool MesContable::acepta(const Date& fecha) {
  const int atraso = mes_de(inicio) - mes_de(fecha);
  if (tiene(fecha) || atrasos_aceptados.contains(atraso)) return true;
  const bool es_de_cierre = day(inicio) > 1;  // no invoice comes there
  const bool llega_tarde = !es_de_cierre && atraso > 0 && atraso <= meses_de_atraso;
  const Text lo_que_queda =
      nombre + " con fecha " + string(fecha) + (llega_tarde ? ", como una factura que llegó tarde" : "");
  const bool es_de_otra_epoca = abs(year(fecha) - year(inicio)) > 1;
  const Text problema = es_de_otra_epoca ? "El documento sería del año " + Text(year(fecha)) +
                                               ", y el período contable es " + nombre
                                         : Text("La fecha proporcionada no corresponde al período contable");
  if (messagebox({.titulo = "Posible error...",
                  .mensaje = problema + ". ¿Desea continuar de todas formas?\r\n\r\nSi: queda en " +
                             lo_que_queda + ".\r\nNo: se escribe otra fecha.",
                  .simbolo = icon::StopSign,
                  .botones = button::SiNo,
                  .predeterminado = llega_tarde ? 1 : 2,
                  .es_previsible = !llega_tarde}) != 1)
    return false;
  if (llega_tarde) atrasos_aceptados.insert(atraso);
  return true;
}
