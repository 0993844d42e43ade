// Computes the year's result and books the closing entry.
#include "periods/w_cierre_anual.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/llaves.h"
#include "common/asientos.h"
#include "common/cuentas.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "common/saldos.h"
#include "common/salvar.h"
#include "periods/cierre_mensual.h"
#include "periods/cierres_anuales.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"
#include "runtime/window/help.h"

namespace {

// The parts into which the result is divided, each with the message that its account is missing.
constexpr struct {
  const char *cantidad, *cuenta, *titulo, *mensaje;
} destinos[] = {
    {"isr", "cuenta_isr", "Problema con la cuenta de ISR",
     "No puedo efectuar el cierre porque hay un valor de ISR que no tengo cuenta a la cual aplicarlo"},
    {"reserva_legal", "cuenta_reserva_legal", "Problema con la cuenta de Reserva Legal",
     "No puedo efectuar el cierre porque hay un valor de RESERVA LEGAL que no tengo cuenta a la cual "
     "aplicarlo"},
    {"compute_utilidades", "cuenta_utilidad_x_distribuir",
     "Problema con la cuenta de 'Utilidades por distribuir'",
     "No puedo efectuar el cierre porque hay un valor de UTILIDAD que no tengo cuenta a la cual aplicarlo"}};

const Text no_se_genero = "No se ha generado el asiento contable";

// Refuses if a later month already has a closing entry, because that entry has closed this month's result,
// too.
Fault revisar_cierres_posteriores(const Text& id_mes) {
  Text posteriores;
  if (Fault fallo = leer_cierres_anuales_posteriores(id_mes, posteriores)) return fallo;
  if (posteriores == "") return {};
  return no_se_genero + ". Ya hay cierres de meses posteriores:\r\n" + posteriores +
         "\r\n\r\nElimínelos, ejecute este cierre y después otra vez los de esos meses.";
}

// Proposes the last month of the year after the last annual closing, such as 2025. But while the last month
// of 2024 is open, the user may want to close corrections of 2024. So that month is proposed until 2025 has
// ended, and even then if there are such corrections.
int mes_propuesto(const DataStore& meses) {
  const int ultimo = meses.find_where("termina_el_ano = 'S' and ano >= ultimo_cerrado");
  const int sigue = meses.find_where("termina_el_ano = 'S' and ano > ultimo_cerrado and ya_termino = 'S'");
  if (ultimo == 0) return meses.row_count();
  bool se_corrigio = false;
  if (sigue <= ultimo ||
      deshacer_si_fallo(leer_si_hay_resultados(meses.get(ultimo, "id_periodo_mensual"), se_corrigio)))
    return ultimo;
  return se_corrigio ? ultimo : sigue;
}

void agregar_linea(DataStore& lineas, const Text& cuenta, const Number& cantidad) {
  const int fila = lineas.insert();
  lineas.set(fila, "id_detalle_de_diario", f_crea_llave());
  lineas.set(fila, "descripcion", "Cierre de periodo");
  lineas.set(fila, "descripcion_larga", "Cierre de periodo");
  lineas.set(fila, "cantidad", cantidad);
  lineas.set(fila, "cuenta_contable", cuenta);
  lineas.set(fila, "marca_de_tiempo", marca_de_tiempo());
}

}  // namespace

void w_cierre_anual::dw_1_constructor() {
  dw_1.set_transaction(conexionbd.of_bd());
  dw_1.set_colour(gl_fondo);
  dw_1.set_live(true);
  dw_1.fill_list("id_mes", gs_id_empresa);
  dw_1.fill_lists({destinos[0].cuenta, destinos[1].cuenta, destinos[2].cuenta}, gs_id_empresa,
                  gs_mascara_para_dddw, gi_niveles_nomenclatura);
  dw_1.insert();
  DataStore& meses = dw_1.child("id_mes");
  meses.set_dates_meant(f_ultimo_mes_con_documentos(meses).hacia_atras());
  dw_1.set(1, "id_mes", meses.get(mes_propuesto(meses), "id_periodo_mensual"));
  post(*this, "ue_recalcular_datos");
}

void w_cierre_anual::dw_2_constructor() {
  dw_2.set_transaction(conexionbd.of_bd());
  dw_2.set_colour(gl_fondo);
  dw_2.fill_list("id_documento", gs_id_empresa);
  dw_2.insert();
}

void w_cierre_anual::uo_1_constructor() {
  uo_1.of_activar_boton(1, "Right.jpg", "", "ue_cierre_anual",
                        "Ejecutar ahora el proceso de generación del asiento contable de cierre anual");
  uo_1.of_activar_boton(6, "Help.png", "", "ue_ayuda", "Ayuda");
}

void w_cierre_anual::ue_ayuda() { show_help(55); }

// ---- the year's result

void w_cierre_anual::dw_1_itemchanged(int, Text campo) {
  if (campo == "id_mes") post(*this, "ue_recalcular_datos");
  if (campo == "isr" || campo == "porciento_reserva") wf_computar_reserva();
}

// Shows the balances of income, costs and expenses, which have accumulated since the last closing entry.
void w_cierre_anual::ue_recalcular_datos() {
  const Text id_mes = dw_1.get(1, "id_mes");
  const Saldos saldos = saldos_al_fin_del_mes(id_mes);
  if (!saldos || deshacer_si_fallo(leer_resultado_repartido(id_mes, idec_repartido))) return;
  ib_hay_resultados = false;
  Number ingresos, costos, gastos;
  for (const SaldoDeCuenta& s : *saldos) {
    ib_hay_resultados |= s.clasificacion >= 4 && s.saldo != 0;
    if (s.clasificacion == 4) ingresos -= s.saldo;
    if (s.clasificacion == 5) costos += s.saldo;
    if (s.clasificacion == 6) gastos += s.saldo;
  }
  dw_1.set(1, "ingresos", ingresos);
  dw_1.set(1, "costo_de_ventas", costos);
  dw_1.set(1, "gastos", gastos);
  wf_computar_reserva();
}

// The reserve is a percentage of the year's profit after tax. If a closed year is corrected and closed again,
// only the change of its profit counts, so the reserve may be negative. A loss counts as a profit of 0.
void w_cierre_anual::wf_computar_reserva() {
  const auto utilidad = [](const Number& resultado) { return resultado > 0 ? resultado : Number(0); };
  const Number uai = dw_1.get(1, "compute_uai"), isr = coalesce(dw_1.get(1, "isr"), 0);
  const Number del_ano = utilidad(idec_repartido + uai), ya_repartida = utilidad(idec_repartido);
  const Number cambio = del_ano - ya_repartida - isr;
  const bool nada_que_reservar = ya_repartida == 0 && (del_ano == 0 || cambio < 0);
  const Value reserva = dw_1.get(1, "porciento_reserva") / 100 * cambio;
  dw_1.set(1, "reserva_legal", nada_que_reservar ? Value(0) : round(reserva, 2));
}

// ---- the closing entry

void w_cierre_anual::ue_cierre_anual() {
  if (dw_1.accept() < 0 || dw_2.accept() < 0) return;
  const Text imposible = "Imposible efectuar el cierre";
  if (dw_1.get(1, "id_mes").is_null()) {
    messagebox(imposible,
               "No puedo efectuar el cierre si no hay un mes abierto en el que quede el asiento. Se abre en "
               "Procesos > Cierre mensual.");
    return;
  }
  if (dw_2.get(1, "id_documento").is_null()) {
    messagebox(imposible,
               Text("No puedo efectuar el cierre si no tengo definido el documento que voy a usar para los "
                    "asientos de cierre. ") +
                   (dw_2.child("id_documento").row_count() > 0
                        ? "Elíjalo en \"Tipo de Documento\"."
                        : "Se crea en Configuración > Tipos de documentos, donde \"Este tipo se usará\" debe "
                          "decir \"Asientos de cierre\"."));
    return;
  }
  for (const auto& [cantidad, cuenta, titulo, mensaje] : destinos)
    if (coalesce(dw_1.get(1, cantidad), 0) != 0 && dw_1.get(1, cuenta).is_null()) {
      messagebox(titulo, mensaje);
      return;
    }
  if (wf_confirmar_cuentas() && wf_confirmar_mes()) wf_cerrar();
}

// Asks before a part of the result goes to an account that can hardly be meant:
// - income, costs or expenses: for the tax that is owed, "ISR" may find the expense of that name;
// - cash: the balance sheet would take the entry for one that closes all accounts, and leave it out.
bool w_cierre_anual::wf_confirmar_cuentas() {
  for (const auto& destino : destinos) {
    const Text cuenta = dw_1.get(1, destino.cuenta);
    if (coalesce(dw_1.get(1, destino.cantidad), 0) != 0 && es_de_resultados(cuenta) &&
        !confirmar_lo_inusual("Confirmación",
                              "Con \"" + f_nombre_cuenta_contable(cuenta) +
                                  "\", parte del resultado quedaría en una cuenta de ingresos, costos o "
                                  "gastos, y contaría en el año siguiente. ¿Desea hacerlo así?\r\n\r\n"
                                  "El ISR va a una cuenta por pagar; la reserva y la utilidad, a cuentas de "
                                  "capital."))
      return false;
  }
  Text efectivo = "";
  for (const auto& destino : destinos)
    if (efectivo == "" && coalesce(dw_1.get(1, destino.cantidad), 0) != 0)
      efectivo =
          conexionbd.of_bd()
              .select("SELECT c.nombre FROM cuentas_contables c WHERE c.id_cuenta_contable = :cuenta AND " +
                          Definition::piece("es_efectivo c"),
                      dw_1.get(1, destino.cuenta))
              .value_or("");
  return efectivo == "" ||
         confirmar_lo_inusual("Confirmación",
                              "Con \"" + efectivo +
                                  "\", el cierre anual llevaría efectivo, y el balance general no lo "
                                  "contaría. ¿Desea hacerlo así?\r\n\r\n"
                                  "Los pagos se ingresan aparte, con un tipo que se use todos los "
                                  "meses.");
}

// Asks before the closing entry distributes the result of an unfinished year, or the results of two years
// together. If there is no result to distribute, asks nothing, because wf_cerrar() refuses.
bool w_cierre_anual::wf_confirmar_mes() {
  if (!ib_hay_resultados) return true;
  const DataStore& meses = dw_1.child("id_mes");
  const int fila = meses.find("id_periodo_mensual", dw_1.get(1, "id_mes"));
  const Text mes = f_nombre_periodo_mensual(dw_1.get(1, "id_mes"));
  if (meses.get(fila, "termina_el_ano") != "S")
    return confirmar_lo_inusual("Confirmación",
                                mes +
                                    " no es el último mes de su año fiscal. El cierre repartiría "
                                    "el resultado de un año que no ha terminado.\r\n\r\n"
                                    "¿Desea hacer el cierre anual en ese mes?");
  bool falta_otro = false;
  if (deshacer_si_fallo(leer_si_falta_cerrar_otro_ano(dw_1.get(1, "id_mes"), falta_otro))) return false;
  if (falta_otro &&
      !confirmar_lo_inusual("Confirmación",
                            "El resultado del año anterior no se ha repartido todavía: quedaría "
                            "junto con el de este año en un solo asiento.\r\n\r\n"
                            "Para cerrar primero el año anterior, abra su último mes y elíjalo "
                            "aquí.\r\n\r\n¿Desea cerrar los dos juntos en " +
                                mes + "?"))
    return false;
  const Date fin = f_fin_periodo_mensual(dw_1.get(1, "id_mes"));
  return fin <= today() ||
         confirmar_lo_inusual("Confirmación",
                              mes + " termina hasta el " + string(fin, "dd/mm/yyyy") +
                                  ". El cierre repartiría el resultado de un año que no ha "
                                  "terminado.\r\n\r\n"
                                  "Para corregir el cierre del año anterior, abra el último mes de "
                                  "ese año y elíjalo aquí.\r\n\r\n"
                                  "¿Desea hacer el cierre anual en " +
                                  mes + "?");
}

// Locks the month before its balances are read, until the entry is stored. Otherwise, amounts that others
// book meanwhile would stay in the accounts of income, costs and expenses.
int w_cierre_anual::wf_cerrar() {
  Connection& bd = conexionbd.of_bd();
  DataStore documento("d_documento_de_cierre"), lineas("dw_detalle_de_diario");
  documento.set_transaction(bd);
  lineas.set_transaction(bd);

  const Text id_mes = dw_1.get(1, "id_mes");
  Fault fallo = bloquear_cierres(id_mes);
  if (!fallo) fallo = bloquear_mes_abierto(id_mes);
  if (!fallo) fallo = wf_crear_documento_cierre(documento);
  if (!fallo) fallo = wf_cerrar_cuentas_de_resultados(lineas);
  if (!fallo) fallo = revisar_cierres_posteriores(id_mes);
  if (!fallo) fallo = wf_agregar_cuentas_balance(lineas);
  if (fallo) {
    const bool es_de_la_base = bool(bd.fault());
    bd.rollback();
    // Calculates the result again: with the old amounts, the next try would be refused, too.
    if (!es_de_la_base) ue_recalcular_datos();
    messagebox("Error", fallo.text());
    return -1;
  }
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    lineas.set(fila, "idf_documento_contable", documento.get(1, "id_documento_contable"));
  if (salvar_asiento(documento, lineas, id_mes) != 1) {
    messagebox("Error", no_se_genero);
    return -1;
  }
  messagebox("Proceso terminado con éxito",
             "Se ha generado el asiento contable " + documento.get(1, "secuencia"));
  return 1;
}

Fault w_cierre_anual::wf_crear_documento_cierre(DataStore& documento) {
  const Text id_mes = dw_1.get(1, "id_mes");
  documento.insert();
  documento.set(1, "id_documento_contable", f_crea_llave());
  documento.set(1, "idf_documento", dw_2.get(1, "id_documento"));
  documento.set(1, "idf_periodo_mensual", id_mes);
  documento.set(1, "fecha", f_fin_periodo_mensual(id_mes));
  documento.set(1, "descripcion_larga",
                "Documento de cierre de período generado con asistencia de  " + gs_nombre_programa);
  for (const char* campo : {"referencia", "serie", "numero", "descripcion", "tasa_de_cambio"})
    documento.set(1, campo, dw_2.get(1, campo));
  return conexionbd.of_bd().fault();
}

Fault w_cierre_anual::wf_cerrar_cuentas_de_resultados(DataStore& lineas) {
  std::vector<SaldoDeCuenta> saldos;
  if (Fault fallo = leer_saldos_al_fin_del_mes(dw_1.get(1, "id_mes"), saldos)) return fallo;
  for (const SaldoDeCuenta& s : saldos)
    if (s.clasificacion >= 4 && s.saldo != 0) agregar_linea(lineas, s.id_cuenta_contable, -s.saldo);
  if (lineas.row_count() > 0) return {};
  return no_se_genero + ". Las cuentas de resultados ya están en cero al final de este mes.";
}

// Adds the lines for tax, reserve and profit as the window shows them. If the result has changed since, the
// entry doesn't balance and is refused.
Fault w_cierre_anual::wf_agregar_cuentas_balance(DataStore& lineas) {
  Number diferencia;
  for (int fila = 1; fila <= lineas.row_count(); ++fila) diferencia += lineas.get(fila, "cantidad");
  for (const auto& destino : destinos) {
    const Number cantidad = coalesce(dw_1.get(1, destino.cantidad), 0);
    if (cantidad == 0) continue;
    agregar_linea(lineas, dw_1.get(1, destino.cuenta), -cantidad);
    diferencia -= cantidad;
  }
  if (diferencia == 0) return {};
  return no_se_genero +
         ". Mientras esta ventana estaba abierta se guardaron documentos que cambian el resultado.\r\n\r\n"
         "Los valores se han leído de nuevo: revíselos y ejecute el cierre otra vez.";
}
