// Asks what a report wants to know. Opened with an n_parametros_de_reportes, which comes back with the
// answers, or not at all when the user cancels.
#pragma once

#include "reports/framework/n_parametros_de_reportes.h"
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
  int dw_1_itemchanged(int row, Text column, Text data);
  int dw_1_itemerror(int row, Text column, Text data);
  void pb_aceptar_clicked();
  void pb_cancelar_clicked() { close_window(); }

 private:
  // Fills a drop-down list with what the company has; the first entry is offered where the texts of the form
  // ask for an answer at once.
  void llenar_lista(const char* campo, bool ofrecer_la_primera);
  void ofrecer_la_primera(const char* campo);
  QString campo_sin_contestar() const;  // the first that is asked for and left empty, or ""
  void elegir_con_ventana();            // F2

  DataWindow dw_1{*this, "dw_1", "dp_basica", {32, 24, 2380, 1688}};
  PictureButton pb_aceptar{*this, "pb_aceptar", "Accept.jpg", "Ejecutar el reporte", {2036, 1748, 183, 160}};
  PictureButton pb_cancelar{*this, "pb_cancelar", "Cancel.jpg", "Cancelar", {2229, 1748, 183, 160}};
  n_parametros_de_reportes i_parametros{""};
};
