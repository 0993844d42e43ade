// The program's main window. It signs the user in, asks for the company, and holds the sheets.
#pragma once

#include "app/globales.h"
#include "ui/frame/n_ruzavoz_sheetmanager.h"

class w_ruzavoz_frame : public Frame {
  Q_OBJECT

 public:
  w_ruzavoz_frame();

  n_ruzavoz_sheetmanager inv_sheetmgt{*this};
  int of_getsheetcount() const { return inv_sheetmgt.of_sheetcount(); }
  int of_classcount(const w_ruzavoz_basesheet& aw_sheet) const {
    return inv_sheetmgt.of_classcount(aw_sheet);
  }
  int of_sheetisclosing(const Sheet& aw_sheet) const { return inv_sheetmgt.of_sheetisclosing(aw_sheet); }
  int of_adjustmenu(Menu& am_menu) const { return inv_sheetmgt.of_adjustmenu(am_menu); }

 public slots:
  void on_open() override;
  int on_closequery() override;
  void on_close() override;
  void on_activate() override { post(*this, "ue_siguiente_paso"); }

  virtual void ue_postopen();
  // Opens a sheet of the class `as_sheetname`. `mensaje` tells the sheet what to show.
  int ue_new(Text as_sheetname, Text mensaje = "") {
    return inv_sheetmgt.of_opensheet(as_sheetname, Message(mensaje));
  }
  void ue_close();
  void ue_print();        // makes the active sheet print its report or document
  void ue_print_query();  // prints a picture of the active sheet
  void ue_terminar() { close_window(); }
  void ue_open_clientes() { open_window("w_clientes_y_proveedores"); }
  virtual void ue_seleccionar_empresa();
  void ue_forzar_datos_empresa();                 // reads the data of the current company again
  void ue_cambio_de_empresa();                    // shows the company in the title and in every menu
  void ue_siguiente_paso();                       // shows what to do next, while no other window is open
  void ue_indicar(Text paso) { set_hint(paso); }  // shows the hint of another window

  void ue_mosaico_vertical() { arrange(Arrangement::SideBySide); }
  void ue_mosaico_horizontal() { arrange(Arrangement::OneAboveTheOther); }
  void ue_capas() { arrange(Arrangement::Layers); }
  void ue_cascada() { arrange(Arrangement::Cascade); }
  void ue_iconos() { arrange(Arrangement::Icons); }

 protected:
  bool holds_work() const override { return gs_usuario != ""; }

 private:
  int wf_numerodeempresas();
  Text wf_siguiente_paso();
  static bool wf_sin_acceso();  // whether there is no company that the user may open
  void revisar_configuracion_regional();

  bool ib_mostrar_notas_globales = true;
};

// Enables the menu items that the user and the current company can use, and disables the others.
void f_habilitar_menu(Menu& menu);

// Enables the items that need an open company, and disables those that need that none is open. If
// `ab_hay_empresa` is false, it is the other way round.
void wf_empresa(Menu& m, bool ab_hay_empresa);
// Enable or disable one item: "Empresas", "Usuarios", "Eliminar los datos de una empresa".
void mf_activar_acceso_a_empresas(Menu& m, bool ab_acceso);
void mf_activar_acceso_a_usuarios(Menu& m, bool ab_acceso);
void mf_activar_acceso_a_eliminar_empresa(Menu& m, bool ab_acceso);
// Changes the item "Valores globales" to "Valores globales de ...".
void wf_definir_base_de_datos(Menu& m, const Text& as_archivo);
