// Asks the questions of a report. Open it with an n_parametros_de_reportes; it returns the same object with
// the answers, or nothing if the user cancels.
#pragma once

#include "common/periodos.h"
#include "reports/framework/n_parametros_de_reportes.h"
#include "reports/framework/rango_pedido.h"
#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class wp_basica : public Window {
  Q_OBJECT

 public:
  wp_basica();

 public slots:
  void on_open() override;

  void dw_1_constructor();
  int dw_1_ue_tecla(int key, int flags);
  void dw_1_itemfocuschanged(int row, Text column);
  int dw_1_itemchanged(int row, Text column, Text data);
  int dw_1_itemerror(int row, Text column, Text data);
  void pb_aceptar_clicked();
  void pb_cancelar_clicked() { close_window(); }

 private:
  // Fills the drop-down lists of fields that offer the same entries, such as the first and the last month.
  // `ofrecer_la_primera` proposes the first entry. If the company has no entries, the user couldn't answer:
  // he sees the message `si_no_hay` instead of the questions.
  void llenar_listas(std::vector<Name> campos, bool ofrecer_la_primera, const Text& si_no_hay = "");
  void dejar_el_cierre();
  QString campo_sin_contestar() const;  // the first question without an answer, or ""
  void elegir_con_ventana();            // F2 opens a window to choose the answer

  void preparar_los_rangos();
  RangoPedido* rango_de(const Text& campo);  // null if the field is neither a month nor a date

  DataWindow dw_1{*this, "dw_1", "dp_basica", {32, 24, 2380, 1688}};
  PictureButton pb_aceptar{*this, "pb_aceptar", "Accept.jpg", "Ejecutar el reporte", {2036, 1748, 183, 160}};
  PictureButton pb_cancelar{*this, "pb_cancelar", "Cancel.jpg", "Cancelar", {2229, 1748, 183, 160}};
  n_parametros_de_reportes i_parametros{""};
  UltimoMes i_ultimo;  // the latest month with documents
  RangoPedido i_meses{dw_1, "periodo_inicio", "periodo_final"}, i_fechas{dw_1, "fecha_inicio", "fecha_final"};
  Text is_lo_que_falta;  // message if the company lacks what is asked for
};
