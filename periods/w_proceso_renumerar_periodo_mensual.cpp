// Shows the new numbers first, and stores them when the user confirms them.
#include "periods/w_proceso_renumerar_periodo_mensual.h"

#include "app/conexiones.h"
#include "common/periodos.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "periods/renumerar.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/help.h"

// Numbers the documents of a month from 1 upwards by their position in the list, so the user has
// to sort before starting ue_cambiar. ue_post_open asks for the month, and wf_recuperar loads it
// and keeps its id, which the later steps depend on. ue_cambiar writes the numbers into the list
// only; after a yes, guardar hands the document ids to renumerar_mes in list order and finishes
// with salvar_listas.
w_proceso_renumerar_periodo_mensual::w_proceso_renumerar_periodo_mensual()
    : Window(Kind::Popup, "Renumerar los documentos de un periodo mensual", 4080, 2020,
             TitleBar | CloseBox | MinimiseBox | MaximiseBox | Sizable | Centred) {}

void w_proceso_renumerar_periodo_mensual::on_resize(int ancho, int alto) {
  const Place lista = dw_1.place();
  // Leaves the list's left margin free on the right and at the bottom, too: with x 18 and y 196, a
  // window of 4080 by 2020 gives a list of 4044 by 1806.
  dw_1.resize_to(ancho - 2 * lista.x, alto - lista.y - lista.x);
}

void w_proceso_renumerar_periodo_mensual::uo_1_constructor() {
  uo_1.of_activar_boton(1, "right.jpg", "", "ue_Cambiar", "Cambiar el estado");
  uo_1.of_activar_boton(3, "sort.jpg", "", "ue_ordenar", "Cambiar el orden");
  uo_1.of_activar_boton(6, "Help.png", "", "ue_ayuda", "Ayuda");
}

void w_proceso_renumerar_periodo_mensual::dw_1_constructor() {
  dw_1.set_transaction(conexionbd.of_bd());
  dw_1.set_colour(gl_fondo);
}

void w_proceso_renumerar_periodo_mensual::ue_post_open() {
  const Text elegido = open_window("ws_periodos_mensuales", is_id_periodo_mensual).text;
  // If the user cancels, the month already in view stays as it is.
  if (elegido == "") return;
  empresa = {};
  is_mes = f_nombre_periodo_mensual(elegido);
  wf_recuperar(elegido);
}

void w_proceso_renumerar_periodo_mensual::wf_recuperar(const Text& as_mes) {
  // A failed read clears the id, so that ue_cambiar asks for a month again and does not renumber a
  // list that was not loaded.
  is_id_periodo_mensual = dw_1.retrieve(as_mes) < 0 ? "" : as_mes;
}

void w_proceso_renumerar_periodo_mensual::ue_ordenar() {
  if (choose_sort(dw_1)) dw_1.sort();
}

void w_proceso_renumerar_periodo_mensual::ue_ayuda() { show_help(76); }

void w_proceso_renumerar_periodo_mensual::ue_cambiar() {
  if (!empresa.exigir_que_sea_la_actual()) return;
  // Only chooses the month. The user then sees the list, can sort it, and has to start the command
  // again.
  if (is_id_periodo_mensual == "") return ue_post_open();
  if (messagebox(
          "Alerta",
          "Solo debería hacer este procedimiento en casos extraordinarios y cuando ningún otro usuario está "
          "usando esta empresa. ¿Está seguro que desea renumerar los documentos del periodo?\r\n\r\n" +
              is_mes,
          icon::Question, button::SiNo, 2) != 1)
    return;
  const Name numero = "secuencia_mes_fiscal";
  // The position becomes the number: the document in the third row gets 3, whatever it had before.
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) dw_1.set(fila, numero, fila);
  const int respuesta = messagebox(
      "Confirme",
      "La lista muestra los números nuevos, que todavía no están guardados. ¿Desea guardarlos?\r\n\r\n" +
          is_mes,
      icon::Question, button::SiNoCancelar);
  if (respuesta == 1) return guardar();
  if (respuesta == 2) return;  // "No" saves nothing, but the list still shows the new numbers
  // Cancelling brings back the numbers as they were read: a row that had 7 and now shows 3 shows 7
  // again.
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) dw_1.set(fila, numero, dw_1.original(fila, numero));
}

void w_proceso_renumerar_periodo_mensual::guardar() {
  std::vector<Text> documentos;
  // The order of this vector carries the new numbering, so it must follow the rows as they are
  // shown.
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    documentos.push_back(dw_1.get(fila, "id_documento_contable"));
  Connection& bd = conexionbd.of_bd();
  if (const Fault fallo = renumerar_mes(is_id_periodo_mensual, documentos)) {
    // Read before the rollback, which may change the connection's fault. It separates a database
    // error from a refusal by renumerar_mes.
    const bool es_de_la_base = bool(bd.fault());
    bd.rollback();  // first, so that no row stays locked while the user reads the message
    messagebox(es_de_la_base ? "Alerta" : "Restricción del sistema", fallo.text());
    if (!es_de_la_base) wf_recuperar(is_id_periodo_mensual);  // shows what another workstation has changed
  } else if (salvar_listas({}) == 1) {
    // The numbers are stored now, so the rows no longer count as changed. Other windows are told
    // only after this success.
    dw_1.clear_flags();
    avisar_a_las_ventanas("ue_documentos_cambiados");
  }
}
