// Asks the user, and closes or opens the month.
#include "periods/w_proceso_abrir_cerrar_periodos.h"

#include "common/periodos.h"
#include "common/salvar.h"
#include "periods/cierre_mensual.h"
#include "periods/cierres_anuales.h"
#include "runtime/window/keys.h"
#include "start/basededatos.h"

namespace {

// Whether the year's closing is complete, or the user wants to close the month anyway.
bool con_el_cierre_anual_completo(const Text& id_mes, const Text& mes) {
  bool falta = false;
  Text posteriores;
  // One fault variable serves both reads. The later closings are read only if something is
  // missing, because only the question mentions them. A failed read returns false, so the month
  // stays open.
  Fault fallo = leer_si_falta_repetir_el_cierre_anual(id_mes, falta);
  if (!fallo && falta) fallo = leer_cierres_anuales_posteriores(id_mes, posteriores);
  if (deshacer_si_fallo(fallo)) return false;
  // Without missing entries this is true at once and nobody is asked. The sentence about later
  // closings appears only if there are some.
  return !falta || confirmar_lo_inusual(
                       "Cerrar el periodo...",
                       "En " + mes +
                           " ya está el asiento de cierre anual, pero las cuentas de resultados volvieron a "
                           "tener saldo. Si cierra el período así, ese saldo será utilidad del año "
                           "siguiente.\r\n\r\n"
                           "Para incluirlo en este año, ejecute otra vez \"Cierre anual\" en este mes." +
                           (posteriores == ""
                                ? posteriores
                                : " Antes se eliminan estos cierres, y después se repiten en sus meses:\r\n" +
                                      posteriores) +
                           "\r\n\r\n¿Desea cerrar el período de todos modos?");
}

}  // namespace

w_proceso_abrir_cerrar_periodos::w_proceso_abrir_cerrar_periodos()
    : w_base_lista("Apertura y cierre de períodos mensuales", "dw_proceso_abrir_cerrar_periodos",
                   Filas::DeLaEmpresa, Kind::Popup, MaximiseBox) {
  ii_help_topic_id = 30;
  tabpage_1.set_text("Períodos mensuales");
  tabpage_1.set_tip("");
  lista(dw_1).que_ayuda = "Enter cierra el mes elegido, o lo abre.";
}

void w_proceso_abrir_cerrar_periodos::uo_1_constructor() {
  // The button names the same event that Enter and a double click post, so all three ways go
  // through the checks in ue_cambiar.
  uo_1.of_activar_boton(1, "switch2.jpg", "", "ue_cambiar", "Cambiar el estado (Enter)");
  uo_1.of_activar_boton(6, "Help.png", "", "ue_ayuda", "Ayuda");
}

// Stays at the chosen month. At first, chooses the first open month, which is the next to be closed.
int w_proceso_abrir_cerrar_periodos::dw_1_ue_recuperar() {
  // Must be read before retrieve() replaces the rows, since the row number may belong to another
  // month afterwards.
  const Text id_mes = dw_1.get(dw_1.row(), "id_periodo_mensual");
  const int meses = dw_1.retrieve(empresa.id());
  const int fila = dw_1.find("id_periodo_mensual", id_mes);
  // If the month is not found, find() gives 0 and the first row with "S" becomes current.
  // Searching by id keeps the choice even when rows have moved.
  dw_1.set_row(fila > 0 ? fila : dw_1.find("periodo_abierto", "S"));
  return meses;
}

int w_proceso_abrir_cerrar_periodos::dw_1_ue_tecla(int tecla) {
  if (tecla != Key::Enter) return 0;
  // Posted and not called directly, so that the key event ends before the list is read again and
  // questions open.
  post(*this, "ue_cambiar");
  return 1;
}

void w_proceso_abrir_cerrar_periodos::dw_1_doubleclicked(int fila) {
  // A double click outside the rows does nothing. The row number is not passed on: ue_cambiar
  // works with the current row.
  if (fila > 0) post(*this, "ue_cambiar");
}

// Reads the list again first, because another workstation may have closed or opened the month. If that fails,
// the list is empty until the user presses Enter again.
void w_proceso_abrir_cerrar_periodos::ue_cambiar() {
  // Remembers the month by its id before the list is read again. The company check comes first, so
  // the list is not read again if that check fails.
  const Text id_mes = dw_1.get(dw_1.row(), "id_periodo_mensual");
  if (!empresa.exigir_que_sea_la_actual() || dw_1_ue_recuperar() < 0) return;
  const int fila = dw_1.find("id_periodo_mensual", id_mes);
  // The month is no longer in the list, so there is nothing to close or open.
  if (fila == 0) return;
  const Text mes = f_nombre_periodo_mensual(id_mes);
  // Uses the state just read, not the one the user saw: if another workstation has closed the
  // month meanwhile, the user is now asked about opening it.
  if (dw_1.get(fila, "periodo_abierto") == "S")
    wf_cerrar(id_mes, mes);
  else
    wf_abrir(id_mes, mes);
}

void w_proceso_abrir_cerrar_periodos::wf_cerrar(const Text& id_mes, const Text& mes) {
  // Comes before the question, so that nobody confirms a closing that is then refused.
  if (deshacer_si_fallo(revisar_que_le_toque_cerrarse(id_mes))) return;
  // The order matters: the check of the annual closing, which may ask a second question, runs only
  // after a yes to this one.
  if (messagebox("Cerrar el periodo...", "¿Está seguro que desea cerrar el período?\r\n\r\n" + mes,
                 icon::StopSign, button::SiNo, 2) != 1 ||
      !con_el_cierre_anual_completo(id_mes, mes))
    return;
  // The list is read again whether or not the closing succeeded, but the statistics are only
  // updated after a success, when the list already shows the new state.
  const bool cerrado = cerrar_mes(id_mes) == 1;
  dw_1_ue_recuperar();
  if (cerrado) estadisticas_despues_de_un_cierre();
}

void w_proceso_abrir_cerrar_periodos::wf_abrir(const Text& id_mes, const Text& mes) {
  if (messagebox("Abrir un mes para operación...",
                 "¿Está seguro que desea abrir el período Y TODOS los posteriores del año?\r\n\r\n" + mes,
                 icon::Question, button::SiNo, 2) != 1)
    return;
  // The list is read again in any case, so it shows the stored state of all the months that this
  // may have changed.
  abrir_mes(id_mes);
  dw_1_ue_recuperar();
}
