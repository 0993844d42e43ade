// What the maintenance and the query windows have in common: lists or forms below a bar of buttons, sized to
// fit, and what makes it comfortable to work in them from the keyboard.
#pragma once

#include <list>

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "ui/base/empresa_de_ventana.h"

// Whose rows a list shows. Those of a company are changed only while it is the current one.
enum class Filas { DeLaEmpresa, DeTodos };

// What a window says of one of its lists. The first one, dw_1, gets it through the functions wf_...; further
// ones are added with it:
//
//   wf_agregar_lista({.dw = &dw_2, .llave = "id_nota"});
//   wf_agregar_lista({.dw = &dw_2, .de_la_fila = true, .fija = true});
struct Lista {
  DataWindow* dw;
  Filas filas = Filas::DeLaEmpresa;
  // Its rows belong to the current row of dw_1, and <name>_ue_recuperar reads them whenever that is another
  // one.
  bool de_la_fila = false;
  bool fija = false;  // rows are neither added nor deleted
  Name llave = "";    // the column that gets a new key in every new row
  Text entidad = "";  // how the question before a deletion calls a row: "la cuenta bancaria"
  Name nombre = "";   // the column with its name
  Name codigo = "";   // and the one with its code, where it has one
  // The column with the document that a row shows: it is read again when that one changes elsewhere.
  Name documento = "";
  Text que_ayuda = "";  // somebody who types where there is no field; "" where F4 does
};

class w_base_lista : public Window {
  Q_OBJECT

  bool gives_way() const override { return true; }

 public slots:
  void on_open() override;
  void on_reopen() override;
  void on_resize(int ancho, int alto) override;
  int on_key(int key, int flags) override;
  void ue_cambio_de_empresa();  // another company was chosen, or none
  void on_activate() override;

  // ---- what others change meanwhile. One document is read again at once; the names in all rows, and many
  // documents, when the user turns to the window.
  virtual void ue_catalogos_cambiados();
  void ue_documentos_cambiados() { ib_por_releer = true; }
  void ue_cambiado(Text id_documento_contable) { wf_leer_cambios(id_documento_contable); }
  void ue_eliminado(Text id_documento_contable) { wf_leer_cambios(id_documento_contable); }
  void ue_releer() { wf_leer_cambios(null); }
  void ue_ayuda();

  virtual int dw_1_ue_recuperar();

  // ---- of every list, unless the window has a function for one of them, such as dw_2_ue_tecla
  int lista_ue_tecla(DataWindow* dw, int key) { return wf_tecla(*dw, key); }
  int lista_itemerror(DataWindow* dw);
  int lista_textrefused(DataWindow* dw, Text ayuda);
  virtual int lista_rowrefused(DataWindow* dw) {
    mostrar_lista(*dw);
    return 0;
  }
  void lista_scrollvertical(DataWindow* dw);
  void tab_1_selectionchanged(int pagina);

 protected:
  // A window of a company doesn't open without one.
  w_base_lista(const Text& titulo, const char* definicion, Filas filas, Kind tipo);
  QRect subject() override;  // the current row

  // ---- what a descendant says of its lists, in its constructor
  void wf_agregar_lista(const Lista& lista);
  // While one scrolls, the first row in view is the current one.
  void wf_sincronizar_firstrowonpage(bool ab_valor) { ib_sincronizada = ab_valor; }

  // Tells why a value of that list can't be taken; what itemchanged answers to refuse it.
  int wf_mensaje_error(const DataWindow& adw, const Text& as_mensaje);

  void wf_poner_titulo(const Text& as_titulo);

  // Reads the drop-down lists of its fields, also while somebody types into one.
  virtual void wf_llenar_listas() {}

  // Makes ready a list that isn't added: its connection and its colours.
  void wf_preparar(DataWindow& adw);
  // Places the lists when the window opens and whenever its size changes. One that is alone fills its page.
  virtual void wf_acomodar_tamanos();
  // The keys of every list: F4 adds a row, F11 saves, F12 prints, Enter goes through all fields of the row
  // and begins again; where rows are neither added nor deleted, it goes on to the next one.
  virtual int wf_tecla(DataWindow& adw, int key);
  // From now on the window belongs to the company that is current.
  void wf_tomar_la_empresa_actual();
  void esperar_un_paso();  // who has just opened the window types into no stored row
  // Whether rows may be added to the list now, or its changes saved. If not, the user is told.
  bool wf_empresa_actual(const Lista& lista) const;

  Lista& lista(const DataWindow& dw);
  Lista& lista_activa();  // the one that the user works in
  const std::list<Lista>& listas() const { return listas_; }
  void mostrar_lista(const DataWindow& dw);  // brings its page to the front

  EmpresaDeVentana empresa;
  int ii_help_topic_id = 1;

  TabControl tab_1{*this, "tab_1", {32, 188, 2587, 1900}};
  TabPage tabpage_1{tab_1, "tabpage_1", "Básicos"};
  DataWindow dw_1;

 private:
  void ajustar_a_la_lista(DataWindow& dw);
  bool esta_sola(const DataWindow& dw) const;
  void wf_leer_cambios(const Value& id_documento_contable);  // null: all

  Text is_titulo;
  std::list<Lista> listas_;  // dw_1 first
  bool ib_sincronizada = false, ib_por_releer = false;
};
