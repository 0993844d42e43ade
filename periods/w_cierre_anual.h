// Shows the year's result, and books the entry that closes the year: it sets the accounts of income, costs
// and expenses to zero, and divides their balance into taxes, legal reserve and profit to distribute.
#pragma once

#include "runtime/values/fault.h"
#include "runtime/window/datawindow.h"
#include "ui/base/vo_botones.h"

class w_cierre_anual : public Window {
  Q_OBJECT

 public:
  w_cierre_anual() : Window(Kind::Response, "Generación de asiento contable de cierre anual", 3186, 1800) {}

 public slots:
  void dw_1_constructor();
  void dw_2_constructor();
  void uo_1_constructor();
  void dw_1_itemchanged(int fila, Text campo);

  void ue_recalcular_datos();
  void ue_cierre_anual();
  void ue_ayuda();

 private:
  void wf_computar_reserva();
  bool wf_confirmar_cuentas();
  bool wf_confirmar_mes();
  int wf_cerrar();  // 1, or -1 after a message: then nothing was stored
  Fault wf_crear_documento_cierre(DataStore& documento);
  Fault wf_cerrar_cuentas_de_resultados(DataStore& lineas);
  Fault wf_agregar_cuentas_balance(DataStore& lineas);

  DataWindow dw_1{*this, "dw_1", "dw_cierre_anual", {18, 188, 3130, 940}};
  DataWindow dw_2{*this, "dw_2", "dw_datos_poliza_de_cierre", {18, 1148, 3130, 500}};
  Number idec_repartido;  // the part of the year's result that earlier closing entries have distributed
  bool ib_hay_resultados = false;
  vo_botones uo_1{*this, "uo_1", {18, 12, 2217, 168}};
};
