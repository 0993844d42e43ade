// The base of the windows in which the rows of one table are maintained: a list or form with its button bar,
// and everything from adding a row to the question before unsaved changes are lost.
//
// A descendant is a title, a definition, and what is particular to its table:
//
//   class w_sucursales : public w_base_1_entidad {
//    public:
//     w_sucursales() : w_base_1_entidad("Sucursales", "dw_sucursales") {
//       ii_help_topic_id = 4;
//       wf_registrar_entidad("la sucursal", "nombre");
//       wf_campo_llave("id_sucursal");
//       wf_campo_protegido("sucursal");
//       wf_primera_y_ultima_columnas("sucursal", "nombre");
//     }
//   };
//
// The list is retrieved with the company's id, new rows get it in `idf_empresa`, and nothing is added or
// saved while another company is the current one. A table that belongs to no company says Filas::DeTodos.
//
// Rules of its own override the events below, calling the inherited one for what stays as it is;
// dw_1_itemchanged and the like are added under `public slots:`.
#pragma once

#include "ui/base/vo_barra_de_botones.h"
#include "ui/base/w_base_lista.h"

class w_base_1_entidad : public w_base_lista {
  Q_OBJECT

 public slots:
  int on_closequery() override;
  void on_doubleclicked() override;

  // ---- of the button bar and the keys
  virtual void ue_boton_salvar() { dw_1_ue_salvar(); }
  void ue_boton_recuperar() { dw_1_ue_recuperar(); }
  void ue_boton_insertar();
  void ue_boton_eliminar() { dw_1_ue_eliminar(); }
  void ue_boton_primero() { ir_a(1); }
  void ue_boton_previo() { ir_a(dw_1.row() - 1); }
  void ue_boton_siguiente() { ir_a(dw_1.row() + 1); }
  void ue_boton_ultimo() { ir_a(dw_1.row_count()); }
  void ue_boton_ordenar() { dw_1.sort(); }
  virtual void ue_boton_importar() {}
  void ue_boton_help();

  // ---- the rows
  virtual void dw_1_ue_insertar();
  virtual void dw_1_ue_eliminar();
  virtual int dw_1_ue_salvar();  // 1, or -1 after a message: then all changes are still there

 protected:
  w_base_1_entidad(const Text& titulo, const char* definicion, Filas filas = Filas::DeLaEmpresa);

  // ---- what a descendant says of its table, in its constructor
  // How the question before a deletion calls a row: "la cuenta bancaria", and the column with its name.
  void wf_registrar_entidad(const Text& as_entidad, const Name& as_campo_nombre);
  // The column that gets a new key in every new row.
  void wf_campo_llave(const Name& as_llave) { is_campo_llave = as_llave; }
  // A column that is typed only while its row is new.
  void wf_campo_protegido(const Name& as_campo);
  // Another list of the window, which is saved together with dw_1.
  void wf_agregar_lista(DataWindow& adw);

  // Writes what belongs to the same save, before the lists; false on an error of the database.
  virtual bool wf_antes_de_salvar() { return true; }

  // The row in words, for the question before its deletion.
  Text wf_nombre_de_fila(int fila) const;
  void ir_a(int fila);  // makes it the current row, if there is one, and brings it into view

  vo_barra_de_botones uo_botones{*this, "uo_botones", {18, 12, 2217, 168}};
  Text is_entidad;
  Name is_camponombreentidad = "", is_campo_llave = "";

 private:
  std::vector<DataWindow*> listas_;
};
