// Asks how to print a report: printer, orientation, copies, pages, or into a PDF file. The window is opened
// with the report's DataWindow, which stores the choices, and returns 1 if the report is to be printed.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_dw_print_options : public Window {
  Q_OBJECT

 public:
  w_dw_print_options();

 public slots:
  void on_open() override;

  void rb_all_clicked() { wf_page_range(); }
  void rb_current_page_clicked() { wf_page_range(); }
  void rb_pages_clicked() { wf_page_range(); }
  void sle_page_range_clicked() { rb_pages.set_checked(true); }
  void sle_page_range_changed() { rb_pages.set_checked(true); }
  void cbx_print_to_file_clicked() { wf_mostrar_archivo(); }
  void cb_file_clicked();
  void cb_printer_clicked();
  void cb_aplicar_clicked() { wf_aplicar(); }
  void cb_ok_clicked();
  void cb_cancel_clicked() { close_with(-1); }

  void sle_1_ue_recarga_papel();

 private:
  void wf_page_range();
  void wf_mostrar_archivo();
  void wf_aplicar() { aplicar(idw_dw->row()); }
  bool aplicar(int fila_de_la_pagina);
  bool leer_opciones(PrintProperties& impresion, int fila_de_la_pagina);
  void mostrar_impresora();

  DataWindow* idw_dw = nullptr;

  CommandButton cb_aplicar{*this, "cb_aplicar", "A&plicar", {1404, 400, 402, 112}};
  StaticText st_2{*this, "st_2", "Copias:", {27, 504, 200, 60}};
  NumberField em_copies{*this, "em_copies", 1, 999, {240, 488, 260, 88}};
  GroupBox gb_1{*this, "gb_1", "Rango de páginas", {27, 608, 1340, 500}};
  RadioButton rb_all{*this, "rb_all", "&Todas", {36, 84, 600, 72}, &gb_1};
  RadioButton rb_current_page{*this, "rb_current_page", "Act&ual", {36, 168, 600, 72}, &gb_1};
  RadioButton rb_pages{*this, "rb_pages", "&Solo las siguientes:", {36, 252, 600, 72}, &gb_1};
  LineEdit sle_page_range{*this, "sle_page_range", {650, 244, 650, 88}, &gb_1};
  StaticText st_3{*this,
                  "st_3",
                  "Ingrese las páginas separadas por comas o especifique rangos",
                  {36, 356, 1264, 120},
                  &gb_1};
  CheckBox cbx_print_to_file{*this, "cbx_print_to_file", "En &archivo", {1404, 1144, 402, 72}};
  CommandButton cb_ok{*this, "cb_ok", "Imprimir", {1404, 28, 402, 112}};
  StaticText st_1{*this, "st_1", "Impresora:", {27, 16, 600, 60}};
  LineEdit sle_printer{*this, "sle_printer", {27, 76, 1340, 88}};
  LineEdit sle_1{*this, "sle_1", {27, 176, 1340, 88}};
  CommandButton cb_cancel{*this, "cb_cancel", "Cancelar", {1404, 152, 402, 112}};
  CommandButton cb_printer{*this, "cb_printer", "&Impresora", {1404, 276, 402, 112}};
  GroupBox gb_2{*this, "gb_2", "Orientación", {27, 288, 1340, 176}};
  RadioButton rb_orientaciondefault{*this, "rb_orientaciondefault", "Default", {36, 76, 400, 72}, &gb_2};
  RadioButton rb_orientacionpaisaje{*this, "rb_orientacionpaisaje", "Paisaje", {450, 76, 400, 72}, &gb_2};
  RadioButton rb_orientacionretrato{*this, "rb_orientacionretrato", "Retrato", {870, 76, 400, 72}, &gb_2};
  StaticText st_4{*this, "st_4", "I&mprimir", {27, 1152, 200, 60}};
  DropDownList ddlb_range{*this, "ddlb_range", {"Todas", "Pares", "Impares"}, {240, 1136, 500, 88}};
  StaticText st_pf{*this, "st_pf", "Archivo:", {27, 1268, 200, 60}};
  StaticText st_print_file{*this, "st_print_file", "", {240, 1252, 1127, 88}};
  CommandButton cb_file{*this, "cb_file", "Archivo...", {1404, 1240, 402, 112}};
};
