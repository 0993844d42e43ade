// A question that the user answers with the numeric keypad or with a click. It shows the chosen answer in
// large letters, and returns its number, "1" to "4", when it closes.
#pragma once

#include "runtime/window/datawindow.h"

// The question and its two to four answers. Empty answers aren't shown.
struct structdef_parametros_mas_menos {
  Text titulo;
  Text opcion1;
  Text opcion2;
  Text opcion3 = "";
  Text opcion4 = "";
  int predeterminado = 1;
  // If false, the dialog ignores keys until the user can have read the question.
  bool es_previsible = true;
  Text nota = "";  // an explanation in small letters
};

class w_mas_o_menos : public Window {
  Q_OBJECT

 public:
  w_mas_o_menos() : Window(Kind::Response, "Seleccione una opción", 2107, 876, TitleBar | Centred) {}
  bool is_expected() const override { return ib_es_previsible; }
  bool takes_text() const override { return false; }
  bool propose_answer(bool anew) override {
    if (anew) wf_opcion(ii_propuesta);
    return true;
  }

 public slots:
  void on_open() override;
  void on_close() override { set_answer(dw_1.get(1, "opcion")); }
  int dw_1_ue_tecla(int key);
  void dw_1_clicked(int fila, Text objeto);

 private:
  void wf_opcion(int opcion) { dw_1.set(1, "opcion", Text(opcion)); }

  DataWindow dw_1{*this, "dw_1", "dw_mas_o_menos", {27, 8, 2002, 756}};
  int ii_numerodeopciones = 0, ii_propuesta = 1;
  bool ib_es_previsible = true;
};
