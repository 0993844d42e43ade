// The base of the windows in which the user chooses one row of a list.
//
// Such a window can be opened with a text, for example the key of a month. It returns a text from the chosen
// row, or "" if the user cancels. A derived class gives a title, the list's definition, the columns in which
// typed words are searched, and the column that is returned:
//
//   class ws_documentos : public ws_basica {
//    public:
//     ws_documentos() : ws_basica("Selección de documentos", "dws_documentos",
//                                 {"abreviatura", "nombre"}, "id_documento") {}
//   };
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "ui/base/vo_botones.h"

class ws_basica : public Window {
  Q_OBJECT

 public slots:
  void on_open() override;
  void on_doubleclicked() override;
  void ue_seleccionar();
  void ue_cerrar() { close_window(); }

  void uo_1_constructor();
  void dw_1_constructor();
  void sle_buscar_changed();
  int sle_buscar_key(int key);
  void dw_1_clicked(int fila);
  void dw_1_doubleclicked(int fila);
  virtual int dw_1_ue_tecla(int key) { return wf_tecla(key); }
  void dw_1_getfocus() { dw_1.set_row_mark(RowMark::Rectangle); }
  void dw_1_losefocus() { dw_1.set_row_mark(RowMark::None); }

 protected:
  // If `busca_en` is empty, the user can't search by typing.
  ws_basica(const Text& titulo, const char* lista, const std::vector<Name>& busca_en, const char* responde,
            int ancho = 2651, int alto = 1744);

  // The message that appears instead of an empty list, because the user wouldn't know what is missing. "" if
  // the list may be empty.
  virtual Text wf_si_no_hay() const { return ""; }
  // Reads the list. Its query may use the current company's id. Derived classes may also use `parametro`, the
  // text with which the window was opened.
  virtual int wf_recuperar(const Text& parametro);
  // The row that is marked at first, and again when the user has erased the typed text.
  virtual int wf_primera_eleccion() { return std::min(1, dw_1.row_count()); }
  // Returns the row that the typed text means, or 0. If there is none and the user confirms anyway,
  // wf_por_que_no() tells him why.
  virtual int wf_buscar(const Text& tecleado) { return dw_1.search(busca_en_, tecleado); }
  virtual Text wf_por_que_no(const Text& buscado);
  virtual void wf_cambiar_retorno(int fila) { stringretorno = dw_1.get(fila, responde_); }
  virtual Message wf_respuesta() const;
  void wf_seleccionar(int fila);  // 0 marks no row

  LineEdit sle_buscar;
  DataWindow dw_1;
  vo_botones_para_ws uo_1{*this, "uo_1", {32, 20, 1819, 160}};

  Text stringretorno;
  bool ib_escapeactivado = true;

 private:
  int wf_tecla(int key);
  void wf_desplazar(int registros);
  void mostrar_definicion();

  const std::vector<Name> busca_en_;
  const Name responde_;
  int propuesta_ = 0;  // the row that is marked at first
};
