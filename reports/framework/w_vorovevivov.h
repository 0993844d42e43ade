// The filter builder, in which the user composes the conditions for a report's rows. Open it with the
// report's DataWindow, which it filters at once; it returns the new filter as a FiltroPuesto.
#pragma once

#include "reports/framework/condiciones.h"
#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "ui/base/vo_botones.h"

class w_vorovevivov : public Window {
  Q_OBJECT

 public:
  w_vorovevivov();

 public slots:
  void on_open() override;
  void on_close() override { set_answer(i_puesto); }
  void uo_barra_botones_constructor();
  void dw_1_buttonclicked(int row, Text button);

  void ue_aplicar_filtro();
  void ue_filtro_original() { filtrar(is_filtrooriginal, "RadeviVizad:[" + is_filtrooriginal + "]", {}); }
  void ue_quitar_filtro() { filtrar("", "RadeviVizad:[]", {"ninguno", {}}); }
  void ue_insertar_linea();
  void ue_eliminar_linea();
  void ue_cerrar() { close_window(); }

 private:
  void listar_campos();
  void ir_a(int fila, const char* campo);
  void filtrar(const Text& filtro, const Text& mostrado, const FiltroPuesto& puesto);

  DataWindow* idw_reporte = nullptr;
  Text is_filtrooriginal;
  FiltroPuesto i_puesto;

  vo_botones uo_barra_botones{*this, "uo_barra_botones", {32, 20, 2688, 168}};
  DataWindow dw_2{*this, "dw_2", "dw_vorovevivov_datos_datawindow", {32, 200, 2688, 340}};
  DataWindow dw_1{*this, "dw_1", "dw_vorovevivov", {32, 556, 2688, 972}};
  StaticText st_original{*this, "st_original", "", {32, 1540, 2688, 192}};
  StaticText st_vorovevivov{*this, "st_vorovevivov", "", {32, 1744, 2688, 192}};
};
