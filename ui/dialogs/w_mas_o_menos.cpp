// The keys and the clicks of the option dialog.
#include "ui/dialogs/w_mas_o_menos.h"

#include "runtime/values/functions.h"
#include "runtime/window/keys.h"

void w_mas_o_menos::on_open() {
  const auto* parametros = message().as<structdef_parametros_mas_menos>();
  if (!parametros) return;
  ib_es_previsible = parametros->es_previsible;
  dw_1.set_border(false);
  dw_1.set_scroll_bars(false);
  dw_1.insert();
  dw_1.set(1, "titulo", parametros->titulo);
  dw_1.set(1, "nota", parametros->nota);
  int numero = 0;
  for (const Text& texto :
       {parametros->opcion1, parametros->opcion2, parametros->opcion3, parametros->opcion4}) {
    ++numero;
    if (coalesce(texto, "") == "") continue;
    ++ii_numerodeopciones;
    dw_1.set(1, "texto" + Text(numero), texto);
  }
  if (parametros->predeterminado >= 1 && parametros->predeterminado <= 4)
    ii_propuesta = parametros->predeterminado;
  propose_answer(true);
}

int w_mas_o_menos::dw_1_ue_tecla(int key) {
  switch (key) {
    case Key::Enter: close_window(); break;
    case Key::Space: {
      const int opcion = dw_1.get(1, "opcion");
      wf_opcion(opcion < ii_numerodeopciones ? opcion + 1 : 1);
      break;
    }
    case Key::Subtract: wf_opcion(1); break;
    case Key::Add: wf_opcion(2); break;
    case Key::Multiply:
      if (ii_numerodeopciones >= 3) wf_opcion(3);
      break;
    case Key::Divide:
      if (ii_numerodeopciones >= 4) wf_opcion(4);
      break;
    default: return 0;
  }
  return 1;
}

// A click on an answer, or on the picture of its key, chooses this answer and closes the window.
void w_mas_o_menos::dw_1_clicked(int, Text objeto) {
  for (int opcion = 1; opcion <= ii_numerodeopciones; ++opcion)
    if (objeto == "tecla" + Text(opcion) || objeto == "texto" + Text(opcion)) {
      wf_opcion(opcion);
      close_window();
      return;
    }
}
