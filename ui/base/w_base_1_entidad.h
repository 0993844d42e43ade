// The base of the maintenance windows, in which the user adds, changes and deletes the rows of a table. It
// has a list or form and a button bar, and asks before unsaved changes are lost.
//
// A derived class gives a title, a definition, and what is special about its table:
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
// The definition's query gets the company's id as its argument, and new rows get this id in `idf_empresa`.
// While another company is the current one, nothing can be added or saved. If the table belongs to no
// company, pass Filas::DeTodos.
//
// For rules of its own, a derived class overrides the events below, and calls the inherited function for the
// rest. Events of the DataWindow, such as dw_1_itemchanged, are added under `public slots:`.
//
// Further lists are members that the constructor passes to wf_agregar_lista() (see Lista). All lists are
// saved in one transaction, and keys and buttons act on the one in which the user works. Functions for the
// events of a single list begin with its name: dw_2_ue_insertar, dw_2_itemchanged.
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

  // ---- events of the button bar and the keys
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
  // Saves all lists. Returns 1, or -1 after a message; then the lists keep their changes.
  virtual int dw_1_ue_salvar();
  virtual void ue_importar() {}

  void lista_ue_insertar(DataWindow* dw);
  void lista_ue_eliminar(DataWindow* dw);
  int lista_rowfocuschanging(DataWindow* dw);
  int lista_rowrefused(DataWindow* dw) override;
  void lista_rowfocuschanged(DataWindow* dw);
  void lista_clicked(DataWindow* dw);
  void ue_catalogos_cambiados() override;
  void ue_siguiente_paso();  // shows a hint in the status line

 protected:
  w_base_1_entidad(const Text& titulo, const char* definicion, Filas filas = Filas::DeLaEmpresa,
                   Kind tipo = Kind::Popup)
      : w_base_lista(titulo, definicion, filas, tipo) {}

  // ---- what the constructor of a derived class says about its table
  // How the question before a deletion names a row: the word for it, such as "la cuenta bancaria", and the
  // columns with its name and its code.
  void wf_registrar_entidad(const Text& as_entidad, const Name& as_campo_nombre,
                            const Name& as_campo_codigo = "");
  // The column that gets a new key in every new row.
  void wf_campo_llave(const Name& as_llave) { lista(dw_1).llave = as_llave; }
  // A column that can't be changed any more once its row has been saved with a value there.
  void wf_campo_protegido(const Name& as_campo) { wf_campo_protegido(dw_1, as_campo); }
  void wf_campo_protegido(DataWindow& adw, const Name& as_campo);

  // Columns that also change reports on old documents. Before a change in these columns is saved, the user is
  // asked. `as_como_conservarla` is the advice in this question, such as "Una cuenta nueva los deja como
  // están."
  struct Historia {
    std::vector<Name> campos;
    // The query for the documents that a change in these columns affects. `:nit`, for example, is the new
    // value of the column `nit`; the table still contains the old value.
    QString documentos;
  };
  void wf_campos_con_historia(const std::vector<Historia>& campos, const Text& as_como_conservarla);
  // Asks before changes in the columns of wf_campos_con_historia() are saved. dw_1_ue_salvar() calls this; a
  // window that saves dw_1 in another way must call it, too.
  bool wf_confirmar_otra_historia();
  // Asks whether to save a change that affects booked documents. `cambiados` names the changed rows, and
  // `documentos` is the number of documents.
  bool wf_confirmar_documentos_que_siguen(const QStringList& cambiados, const Number& documentos,
                                          const Text& as_consejo);

  // Returns what a row lacks. Then the save is refused before anything is asked, locked or written.
  virtual Fault wf_revisar() { return {}; }
  // Asks about unusual values in the rows. Returns false if the user wants to correct them.
  virtual bool wf_confirmar() { return true; }
  // Writes or locks what belongs to the same transaction, before the lists are written. A fault refuses the
  // save.
  virtual Fault wf_antes_de_salvar() { return {}; }
  // Called when the lists have been written, but not committed. Writes or checks whatever needs the new rows.
  // A fault undoes the whole save.
  virtual Fault wf_despues_de_salvar() { return {}; }
  // The hint for the status line, which helps beginners with the first row.
  virtual Text wf_siguiente_paso();
  // Asks whether the current row of dw_1 may be left although lists that belong to it have unsaved changes.
  // If so, drops these changes.
  virtual bool wf_dejar_fila();

  // For lists in which the user ticks companies. Call this before the save: it gives new rows the key of
  // their user or group, because a company that was never ticked has no row in the table yet.
  static void wf_completar_llaves(DataWindow& adw, const Name& columna, const Value& llave);

  static int wf_copiar_al_clipboard(const Text& as_texto);
  // Whether the next save changes this field in a stored row of dw_1.
  bool wf_cambio(int fila, const Name& campo) const;
  // Gives a field and its drop-down list another colour than the usual one, which wf_preparar() sets.
  static int wf_colorear_dropdown(DataWindow& adw_main, DataStore& adw_child, const Name& as_campo,
                                  int al_color_dropdown);

  // The row in words, for questions about it: "1-01-001 Caja".
  virtual Text wf_nombre_de_fila(const Lista& lista, int fila) const;
  void ir_a(int fila);  // makes this row the current one, if it exists

  vo_barra_de_botones uo_botones{*this, "uo_botones", {32, 12, 2217, 168}};

 private:
  bool hay_cambios(bool solo_de_la_fila) const;
  bool hay_algo_sin_guardar() const;  // also true for text that is still being typed
  Fault contar_documentos_que_siguen(int fila, Number& documentos);
  bool aceptar_lo_escrito();
  void leer_lo_de_la_fila();

  DataWindow* comenzada_ = nullptr;  // the list in which F4 has added the current row
  std::vector<Historia> campos_con_historia_;
  Text como_conservarla_;
};
