// The base of the maintenance and the query windows, which show lists or forms below a button bar. It fits
// the window to its contents, and handles the keys.
#pragma once

#include <list>

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "ui/base/empresa_de_ventana.h"

// Whose rows a list shows. The rows of a company can be changed only while it is the current one.
enum class Filas { DeLaEmpresa, DeTodos };

// The properties of one list in a window. For the first list, dw_1, functions such as wf_campo_llave() set
// them. Further lists are added like this:
//
//   wf_agregar_lista({.dw = &dw_2, .llave = "id_nota"});
//   wf_agregar_lista({.dw = &dw_2, .de_la_fila = true, .fija = true});
struct Lista {
  DataWindow* dw;
  Filas filas = Filas::DeLaEmpresa;
  // The rows belong to the current row of dw_1. Whenever another row becomes the current one, the event
  // <name>_ue_recuperar reads them again.
  bool de_la_fila = false;
  bool fija = false;  // rows are neither added nor deleted
  Name llave = "";    // the column that gets a new key in every new row
  Text entidad = "";  // how the question before a deletion calls a row: "la cuenta bancaria"
  Name nombre = "";   // the column with a row's name
  Name codigo = "";   // the column with a row's code, if rows have one
  // The column with the key of the document that a row shows. The row is read again when that document
  // changes elsewhere.
  Name documento = "";
  // Advice for a user who types where no field takes text; "" for the usual advice, such as to press F4.
  Text que_ayuda = "";
};

class w_base_lista : public Window {
  Q_OBJECT

  bool hides_for_sheets() const override { return true; }

 public slots:
  void on_open() override;
  void on_reopen() override;
  void on_resize(int ancho, int alto) override;
  int on_key(int key, int flags) override;
  void ue_cambio_de_empresa();  // another company was chosen, or none
  void on_activate() override;

  // ---- changes made elsewhere
  // A single changed document is read again at once. After changes to names or to many documents, all rows
  // are read again when the user returns to the window.
  virtual void ue_catalogos_cambiados();
  void ue_documentos_cambiados() { ib_por_releer = true; }
  void ue_cambiado(Text id_documento_contable) { wf_leer_cambios(id_documento_contable); }
  void ue_eliminado(Text id_documento_contable) { wf_leer_cambios(id_documento_contable); }
  void ue_releer() { wf_leer_cambios(null); }
  void ue_ayuda();

  virtual int dw_1_ue_recuperar();

  // ---- events of every list, unless the window has a function for one of them, such as dw_2_ue_tecla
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
  // With Filas::DeLaEmpresa, the window doesn't open while no company is chosen.
  // `mas` are further features of the window, such as MaximiseBox.
  w_base_lista(const Text& titulo, const char* definicion, Filas filas, Kind tipo, int mas = 0);
  QRect subject() override;  // the current row, which dialogs shouldn't cover

  // ---- what the constructor of a derived class says about its lists
  void wf_agregar_lista(const Lista& lista);
  // With true, scrolling makes the first visible row the current one.
  void wf_sincronizar_firstrowonpage(bool ab_valor) { ib_sincronizada = ab_valor; }

  // Tells the user why a value isn't accepted. Returns what itemchanged must return to refuse it.
  int wf_mensaje_error(const DataWindow& adw, const Text& as_mensaje);

  void wf_poner_titulo(const Text& as_titulo);

  // Fills the drop-down lists of the fields. This may happen while the user is typing into one of them.
  virtual void wf_llenar_listas() {}

  // Sets the connection and the colours of a list. wf_agregar_lista() does this by itself.
  void wf_preparar(DataWindow& adw);
  // Places the lists when the window opens and whenever its size changes. A list that is alone on its page
  // fills it.
  virtual void wf_acomodar_tamanos();
  // Handles the keys of every list: F4 adds a row, F11 saves, F12 prints. Enter goes to the next field, and
  // from the last field back to the first. In lists to which no rows can be added, it goes on to the next
  // row.
  virtual int wf_tecla(DataWindow& adw, int key);
  // Assigns the window to the company that is the current one now.
  void wf_tomar_la_empresa_actual();
  // Refuses text in stored rows until the user has moved to one, because somebody who has just opened the
  // window would overwrite one unawares.
  void rechazar_texto_hasta_moverse();
  // Whether rows may be added to the list now, or its changes saved. If not, the user is told.
  bool wf_empresa_actual(const Lista& lista) const;

  Lista& lista(const DataWindow& dw);
  Lista& lista_activa();
  const std::list<Lista>& listas() const { return listas_; }
  void mostrar_lista(const DataWindow& dw);  // brings the list's tab page to the front

  EmpresaDeVentana empresa;
  int ii_help_topic_id = 1;

  TabControl tab_1{*this, "tab_1", {32, 188, 2587, 1900}};
  TabPage tabpage_1{tab_1, "tabpage_1", "Básicos"};
  DataWindow dw_1;

 private:
  void ajustar_a_la_lista(DataWindow& dw);
  bool esta_sola(const DataWindow& dw) const;
  void wf_leer_cambios(const Value& id_documento_contable);  // null means all documents

  Text is_titulo;
  std::list<Lista> listas_;  // the first list is dw_1
  bool ib_sincronizada = false, ib_por_releer = false;
};
