// What the maintenance and the query windows have in common: a list or form below a bar of buttons, sized to
// fit, and what makes it comfortable to work in from the keyboard.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "ui/base/empresa_de_ventana.h"

class w_base_lista : public Window {
  Q_OBJECT

 public slots:
  void on_open() override;
  void on_resize(int ancho, int alto) override;
  int on_key(int key, int flags) override;

  virtual void dw_1_ue_recuperar() { dw_1.retrieve(empresa.id()); }
  virtual int dw_1_ue_tecla(int key) { return wf_tecla(dw_1, key); }
  int dw_1_itemerror();
  void dw_1_scrollvertical();

 protected:
  // Whose rows the window shows. Those of a company are changed only while it is the current one, and without
  // a company their window doesn't open.
  enum class Filas { DeLaEmpresa, DeTodos };
  w_base_lista(const Text& titulo, const char* definicion, Filas filas);

  // ---- what a descendant says of its table, in its constructor
  // Enter goes from field to field, and from the last one back to the beginning.
  void wf_primera_y_ultima_columnas(const Name& as_primera, const Name& as_ultima);
  // While one scrolls, the first row in view is the current one.
  void wf_sincronizar_firstrowonpage(bool ab_valor) { ib_sincronizada = ab_valor; }

  // Why the value that is refused now can't be taken, shown once instead of the layer's own message.
  void wf_mensaje_error(const Text& as_mensaje) { is_mensaje_error = as_mensaje; }

  // Makes ready any list of the window: its connection and its colours.
  void wf_preparar(DataWindow& adw);
  // Places the lists in their pages, when the window opens and whenever its size changes.
  virtual void wf_acomodar_tamanos();
  // The keys of every list: F4 adds a row, F11 saves, Enter goes on.
  int wf_tecla(DataWindow& adw, int key);
  // Whether rows may be added and saved now. If not, the user is told.
  bool wf_empresa_actual() const { return filas_ == Filas::DeTodos || empresa.es_la_actual(); }

  const EmpresaDeVentana empresa;
  int ii_help_topic_id = 1;
  Name is_primeracolumna = "", is_ultimacolumna = "";

  TabControl tab_1{*this, "tab_1", {18, 188, 2587, 1900}};
  TabPage tabpage_1{tab_1, "tabpage_1", "Básicos"};
  DataWindow dw_1;

 private:
  void ajustar_al_formulario();

  const Filas filas_;
  Text is_mensaje_error;
  bool ib_sincronizada = false;
};
