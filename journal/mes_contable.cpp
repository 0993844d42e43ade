// Reads a month, and asks about dates outside it.
#include "journal/mes_contable.h"

#include "app/conexiones.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

bool MesContable::leer(const Text& su_id) {
  Connection& bd = conexionbd.of_bd();
  const bool existe = bd.select("SELECT COALESCE(nombre, ''), " + Definition::piece("inicio_del_mes m") +
                                    " FROM periodos_mensuales m WHERE id_periodo_mensual = :mes",
                                su_id)
                          .into(nombre, inicio);
  Text problema = "";
  if (!existe) problema = bd.fault() ? bd.sqlerrtext() : Text("El mes ya no existe.");
  if (existe && inicio.is_null())  // months from old archives may lack their first day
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

// Only the closing month doesn't begin on the first of a month.
bool MesContable::es_de_cierre() const { return day(inicio) > 1; }

bool MesContable::acepta_facturas() const {
  if (!es_de_cierre()) return true;
  const Text diciembre = f_nombre_mes(month(inicio));
  return confirmar_lo_inusual(
      "Confirmación", "En " + nombre + ", el documento no estará en el libro de IVA de " + diciembre +
                          ". ¿Desea salvarlo así?\r\n\r\nSi debe estar ahí, se ingresa en " + diciembre +
                          ". Un mes cerrado se abre de nuevo en Procesos > Cierre mensual.");
}

// Invoices come late: in January, the first ones to be entered are those of December. So once the user has
// accepted a purchase of December, he isn't asked about others. But he is asked about a sale, because it
// would be missing from the VAT book of December.
bool MesContable::acepta(const Date& fecha, const Text& tipo) {
  const Text atraso = string(fecha, "yyyymm") + tipo;
  if (tiene(fecha) || atrasos_aceptados.contains(atraso)) return true;
  if (messagebox("Posible error...",
                 "La fecha proporcionada no corresponde al período contable. ¿Desea continuar de todas "
                 "formas?\r\n\r\nSi: queda en " +
                     nombre + " con fecha " + string(fecha) + ".\r\nNo: se escribe otra fecha.",
                 icon::StopSign, button::SiNo, 2) != 1)
    return false;
  if (fecha < inicio && !es_de_cierre()) atrasos_aceptados.insert(atraso);  // closings get no late invoices
  return true;
}
