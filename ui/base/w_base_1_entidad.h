// The base of the windows in which the rows of a table are maintained: a list or form with its button bar,
// and everything from adding a row to the question before unsaved changes are lost.
//
// A descendant is a title, a definition, and what is particular to its table:
//
//   class w_sucursales : public w_base_1_entidad {
//     Q_OBJECT
//    public:
//     w_sucursales() : w_base_1_entidad("Sucursales", "dw_sucursales") {
//       ii_help_topic_id = 4;
//       wf_registrar_entidad("la sucursal", "nombre", "sucursal");
//       wf_campo_llave("id_sucursal");
//       wf_campo_protegido("sucursal");
//     }
//   };
//
// The list is retrieved with the company's id, new rows get it in `idf_empresa`, and nothing is added or
// saved while another company is the current one. A table that belongs to no company says Filas::DeTodos.
//
// Rules of its own override the events below, calling the inherited one for what stays as it is;
// dw_1_itemchanged and the like are added under `public slots:`.
//
// Further lists are members that wf_agregar_lista() makes known (see Lista): all are saved in one
// transaction, and the keys and buttons act on the one in which the user works. Events of one of them alone
// carry its name: dw_2_ue_insertar, dw_2_itemchanged.
#pragma once

#include "ui/base/vo_barra_de_botones.h"
#include "ui/base/w_base_lista.h"

class w_base_1_entidad : public w_base_lista {
  Q_OBJECT

 public slots:
  void on_open() override;
  void on_reopen() override;
  int on_closequery() override;
  void on_doubleclicked() override;
  void on_activate() override;

  // ---- of the button bar and the keys
  void ue_boton_salvar() { dw_1_ue_salvar(); }
  void ue_boton_recuperar() { dw_1_ue_recuperar(); }
  void ue_boton_insertar();
  void ue_boton_eliminar();
  void ue_boton_primero() { ir_a(1); }
  void ue_boton_previo() { ir_a(lista_activa().dw->row() - 1); }
  void ue_previo() { ue_boton_previo(); }
  void ue_boton_siguiente() { ir_a(lista_activa().dw->row() + 1); }
  void ue_boton_ultimo() { ir_a(lista_activa().dw->row_count()); }
  void ue_boton_ordenar() { lista_activa().dw->sort(); }
  void ue_boton_importar();
  void ue_boton_cortar() { lista_activa().dw->cut_to_clipboard(); }
  void ue_boton_copiar() { lista_activa().dw->copy_to_clipboard(); }
  void ue_boton_pegar() { lista_activa().dw->paste_from_clipboard(); }
  void ue_boton_help() { ue_ayuda(); }

  // ---- the rows
  virtual void dw_1_ue_insertar() { lista_ue_insertar(&dw_1); }
  virtual void dw_1_ue_eliminar() { lista_ue_eliminar(&dw_1); }
  virtual int dw_1_ue_salvar();  // every list: 1, or -1 after a message: then all changes are still there
  virtual void ue_importar() {}

  void lista_ue_insertar(DataWindow* dw);
  void lista_ue_eliminar(DataWindow* dw);
  int lista_rowfocuschanging(DataWindow* dw);
  int lista_rowrefused(DataWindow* dw) override;
  void lista_rowfocuschanged(DataWindow* dw);
  void lista_clicked(DataWindow* dw);
  void ue_catalogos_cambiados() override;
  void ue_siguiente_paso();  // in the frame's status line

 protected:
  w_base_1_entidad(const Text& titulo, const char* definicion, Filas filas = Filas::DeLaEmpresa,
                   Kind tipo = Kind::Popup)
      : w_base_lista(titulo, definicion, filas, tipo) {}

  // ---- what a descendant says of its table, in its constructor
  // How the question before a deletion calls a row: "la cuenta bancaria", and the columns with its name and
  // its code.
  void wf_registrar_entidad(const Text& as_entidad, const Name& as_campo_nombre,
                            const Name& as_campo_codigo = "");
  // The column that gets a new key in every new row.
  void wf_campo_llave(const Name& as_llave) { lista(dw_1).llave = as_llave; }
  // A column that is typed only until its row is stored with it.
  void wf_campo_protegido(const Name& as_campo) { wf_campo_protegido(dw_1, as_campo); }
  void wf_campo_protegido(DataWindow& adw, const Name& as_campo);

  // The columns that reports read as they are now, also for documents booked long ago. Before a change in
  // them is saved the user is asked, and told what of those documents stays as it is, or how.
  struct Historia {
    std::vector<Name> campos;
    // Selects the keys of the documents whose figures follow a change in one of them. `:campo` is what the
    // row is about to store there; what it replaces still stands in the table.
    QString documentos;
  };
  void wf_campos_con_historia(const std::vector<Historia>& campos, const Text& as_como_conservarla);
  bool wf_confirmar_otra_historia();  // for a window that also saves dw_1 by itself
  // The same question, for documents that follow something else than a change in their row.
  bool wf_confirmar_documentos_que_siguen(const QStringList& cambiados, const Number& documentos,
                                          const Text& as_consejo);

  // What a row lacks: it refuses the save before anything is asked, locked or written.
  virtual Fault wf_revisar() { return {}; }
  // Asks about what is unusual in the rows; false goes back to them.
  virtual bool wf_confirmar() { return true; }
  // Writes what belongs to the same save, before the lists. A fault refuses the save.
  virtual Fault wf_antes_de_salvar() { return {}; }
  // The same behind them, when the database has the new rows.
  virtual Fault wf_despues_de_salvar() { return {}; }
  // What comes next, for somebody who is new here: help over the first row.
  virtual Text wf_siguiente_paso();
  // Whether the current row of dw_1 may be left, although lists that belong to it have changes. Asks, and
  // drops them.
  virtual bool wf_dejar_fila();

  // For lists in which every company can be ticked: one that was never ticked has no row in the table yet,
  // and gets its keys now.
  static void wf_dar_llaves(DataWindow& adw, const Name& columna, const Value& llave);

  static int wf_copiar_al_clipboard(const Text& as_texto);
  // Whether a stored row of dw_1 gets another value there with the next save.
  bool wf_cambio(int fila, const Name& campo) const;
  // Gives a field and its drop-down list another colour than the usual one, which wf_preparar() sets.
  static int wf_colorear_dropdown(DataWindow& adw_main, DataStore& adw_child, const Name& as_campo,
                                  int al_color_dropdown);

  // The row in words, for questions about it: "1-01-001 Caja".
  virtual Text wf_nombre_de_fila(const Lista& lista, int fila) const;
  void ir_a(int fila);  // makes it the current row of the list, if there is one, and brings it into view

  vo_barra_de_botones uo_botones{*this, "uo_botones", {32, 12, 2217, 168}};

 private:
  bool hay_cambios(bool solo_de_la_fila) const;
  bool hay_algo_sin_guardar() const;  // also what is still being typed
  Fault contar_documentos_que_siguen(int fila, Number& documentos);
  bool aceptar_lo_escrito();
  void leer_lo_de_la_fila();

  DataWindow* comenzada_ = nullptr;  // the list in whose current row F4 has begun a record
  std::vector<Historia> campos_con_historia_;
  Text como_conservarla_;
};
