// Gives the documents of an open month new numbers, in the order in which the user has put them.
#pragma once

#include "runtime/window/datawindow.h"
#include "ui/base/empresa_de_ventana.h"
#include "ui/base/vo_botones.h"

class w_proceso_renumerar_periodo_mensual : public Window {
  Q_OBJECT

 public:
  w_proceso_renumerar_periodo_mensual();

 public slots:
  void on_open() override {
    dw_1.take_focus();
    post(*this, "ue_post_open");
  }
  void on_reopen() override { ue_post_open(); }
  void on_resize(int ancho, int alto) override;
  void uo_1_constructor();
  void dw_1_constructor();
  int dw_1_textrefused() {
    return no_se_ingresa("Los números los pone el programa, en el orden de la lista.");
  }

  void ue_post_open();  // asks for the month
  void ue_cambiar();
  void ue_ordenar();
  void ue_ayuda();

 private:
  void wf_recuperar(const Text& as_mes);
  void guardar();

  EmpresaDeVentana empresa;
  Text is_id_periodo_mensual;  // "" until a month is chosen
  Text is_mes;                 // the name of the chosen month

  vo_botones uo_1{*this, "uo_1", {18, 12, 1200, 168}};
  DataWindow dw_1{*this, "dw_1", "d_renumerador_documentos_periodo_mensual", {18, 196, 4020, 1700}};
};
