// The part of the journal editor in which a document is typed: its header (dw_1) and its lines (dw_2). The
// derived class w_documentos_contables opens, saves and deletes the documents.
#pragma once

#include "journal/campos_del_total.h"
#include "journal/mes_contable.h"
#include "journal/nombre_de_cliente.h"
#include "journal/numero_de_documento.h"
#include "runtime/window/texts.h"
#include "ui/base/empresa_de_ventana.h"
#include "ui/base/vo_botones.h"
#include "ui/frame/w_ruzavoz_basesheet.h"

struct Hallazgo;

class w_ingreso_de_documento : public w_ruzavoz_basesheet {
  Q_OBJECT

 public:
  const Text& wf_documento() const { return is_documento; }  // the key of the document type
  // Lock a field of `adw` in all rows, or only in stored ones, until the sheet shows another document or
  // reads this one again.
  static int wf_proteger_campo(DataWindow& adw, const Name& as_campo);
  static int wf_desproteger_solo_en_nuevos(DataWindow& adw, const Name& as_campo);

 public slots:
  void on_resize(int, int) override { wf_acomodar(); }
  void ue_cambio_de_empresa();  // another company was chosen, or this one has got another chart of accounts

  // ---- the header (encabezado.cpp)
  void ue_enfocar();  // moves the cursor to the first field
  void ue_ayuda_en_linea();
  void ue_numerar();  // the key * enters the next number
  int dw_1_ue_tecla(int key, int flags);
  int dw_1_itemchanged(int fila, Text campo, Text escrito);
  int dw_1_textrefused();
  void dw_1_itemfocuschanged(int, Text campo) { st_campo.set_text("docto." + campo); }
  void dw_1_losefocus();
  void dw_1_passedon();
  void dw_1_rowfocuschanged(int) { wf_mostrar_documento(); }

  // ---- the lines (detalles.cpp)
  void ue_catalogos_cambiados();
  void ue_buscar_cuenta();
  void ue_eliminar_detalle();
  int dw_2_ue_tecla(int key, int flags);
  int dw_2_itemchanged(int fila, Text campo, Text texto);
  int dw_2_textrefused() { return dw_1_textrefused(); }
  void dw_2_itemfocuschanged(int, Text campo) { st_campo.set_text("det." + campo); }
  void dw_2_getfocus();
  void dw_2_clicked(int fila);
  void dw_2_losefocus() { dw_2.accept(); }

 protected:
  w_ingreso_de_documento();

  bool wf_exigir_que_se_pueda_cambiar() const;
  bool wf_hay_cambios() const;
  bool wf_exigir_documento() const;
  // Describes the document without reading the database: the question about unsaved changes must also work
  // after the connection was lost.
  Text wf_en_palabras() const;
  bool wf_aceptar() { return dw_1.accept() > 0 && dw_2.accept() > 0; }
  // Like wf_aceptar(), for commands that leave the document. Doesn't check a refused text again, such as the
  // number of an invoice that is already in the books. Such a text counts as an unsaved change.
  bool wf_aceptar_al_salir() {
    return (dw_1.is_refused() || dw_1.accept() > 0) && (dw_2.is_refused() || dw_2.accept() > 0);
  }

  // Changes to another document type. Returns false, after a message, if the type can't be read.
  bool wf_ajustar_documento(const Text& as_id_documento);
  void wf_mostrar_documento();  // opens or locks the document's lines, and places the header's fields
  void wf_acomodar();
  void wf_titular();

  // Moves the keyboard focus to the button bar. When a button is pressed, the focus returns to the list `de`.
  void wf_a_los_botones(DataWindow& de);
  // Handles a key that is pressed in the button bar. Esc and characters move the focus back to the list;
  // after a character, the user is told that it wasn't entered. Returns false for all other keys.
  bool wf_de_los_botones(int key);

  void wf_seguir();          // moves the cursor to where the next account is typed
  void wf_a_las_lineas();    // moves the keyboard focus to the lines, where the next account is typed
  bool wf_repetir_numero();  // asks whether the number may be used twice
  bool wf_esta_completo();   // the checks before a save (revision.cpp)
  bool wf_confirmar_sin_nit();
  // Whether the document isn't reconciled yet, or the user wants to change it anyway.
  bool wf_confirmar_si_conciliado();

  EmpresaDeVentana empresa;
  DataStore tipo{"d_tipo_de_documento"};
  Text is_documento;  // the key of the document type
  MesContable mes;
  Date idate_fecha;         // the date with which the next new document begins
  Text is_marca_de_tiempo;  // the time stamp of lines that are entered now

  vo_botones_documentos_contables uo_botones{*this, "uo_botones", {9, 8, 1957, 168}};
  StaticText st_color_documento{*this, "st_color_documento", "", {2039, 8, 82, 152}};
  StaticText st_nombre_documento{*this, "st_nombre_documento", "(Sin seleccionar)", {2135, 8, 996, 76}};
  StaticText st_campo{*this, "st_campo", "", {2135, 92, 996, 68}};
  DataWindow dw_1{*this, "dw_1", "dw_documentos_contables", {9, 180, 3127, 832}};
  DataWindow dw_2{*this, "dw_2", "dw_detalle_de_diario", {9, 1020, 3127, 1240}};
  StaticText st_teclas{*this, "st_teclas", "", {9, 2268, 3127, 76}};
  DocumentoContable documento{dw_1, tipo};
  NumeroDeDocumento numeracion{documento};
  NombreDeCliente nombre_de_cliente{documento};
  TotalDeDocumento total{documento, dw_2, is_marca_de_tiempo};
  CamposDelTotal campos_del_total{dw_1, documento, total};

 private:
  bool wf_aceptar_campo(const Text& campo, const Text& texto);
  bool wf_aceptar_numero(const Text& numero);
  bool wf_aceptar_fecha(const Text& texto);
  bool wf_aceptar_nit(const Text& as_nit);
  // Tells the user what a check has found or, if `se_puede`, asks whether to save anyway. Returns false if
  // the document must not be saved: then the cursor is where he can correct it.
  bool wf_pasa(const std::vector<Hallazgo>& hallazgos, bool se_puede);
  // Returns false if an account code was typed into a field for something else, unless the user confirms it.
  bool wf_no_es_cuenta(DataWindow& dw, const Text& escrito);
  LineaNueva wf_linea_nueva() const;
  void wf_cantidad_terminada();

  Text is_no_es_cuenta;  // the document's key, and the account code that the user has confirmed
};
