// Lets the user choose one of a few options. The window is opened with its title and the options, such as
// "Importar;Catálogo;Archivo", and returns the option's number, from 1.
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
    // A ";" at the end adds no option.
    if (!opciones.isEmpty() && opciones.last().trimmed().isEmpty()) opciones.removeLast();
    for (const QString& opcion : opciones) dw_1.set(dw_1.insert(), "texto", opcion);
    return dw_1.row_count();
  }
  void wf_cambiar_retorno(int fila) override { stringretorno = fila; }
};
