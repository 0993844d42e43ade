// Choosing one of a few options. The window is opened with its title and them, "Importar;Catálogo;Archivo";
// the answer is the option's number, from 1.
#pragma once

#include "ui/select/ws_basica.h"

class ws_opciones_multiples : public ws_basica {
  Q_OBJECT

 public:
  ws_opciones_multiples() : ws_basica("", "ds_opciones_multiples", {}, "") {}

 private:
  int wf_recuperar(const Text& parametro) override {
    QStringList opciones = parametro.text().split(u';');
    set_title(opciones.takeFirst());
    if (!opciones.isEmpty() && opciones.last().trimmed().isEmpty()) opciones.removeLast();  // "A;B;"
    for (const QString& opcion : opciones) dw_1.set(dw_1.insert(), "texto", opcion);
    return dw_1.row_count();
  }
  void wf_cambiar_retorno(int fila) override { stringretorno = fila; }
};
