// Somebody who enters documents: the journal editor of a month and a type, and what one types there.
#pragma once

#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"

class Editor : public testing::Test {
 protected:
  Ventana abrir(const QString& tipo, const QString& mes = "Mayo de 2024") {
    return oficina.abrir<w_documentos_contables>(mes, tipo);
  }
  // Field after field, as the cursor comes to them.
  static Ventana& teclear(Ventana& hoja, const QStringList& campos) { return hoja.llenar(campos); }
  // The whole header, so that the next key goes into the first line.
  static Ventana& hasta_las_lineas(Ventana& hoja, const QStringList& campos) {
    const QString campo = hoja.llenar(campos).texto("st_campo");
    EXPECT_TRUE(campo.startsWith("det."))
        << "The header shows a field more before the lines: the cursor stands in " << campo.toStdString();
    return hoja;
  }
  // The next question with options is answered with that key; Enter takes the one that stands there.
  void responder(int tecla) {
    oficina.en_el_dialogo([tecla](Ventana& opciones) {
      opciones.tecla(tecla);
      if (opciones.abierta()) opciones.tecla(Key::Enter);
    });
  }
  // The lines as one reads them: "201001 -1120.00". The empty one that waits at the end isn't told.
  static QStringList lineas(const Ventana& hoja) {
    QStringList lineas;
    const auto* dw = hoja->findChild<DataWindow*>("dw_2");
    const int filas = dw->row_count() - espera_cuenta(*dw, dw->row_count());
    for (int fila = 1; fila <= filas; ++fila)
      lineas << (dw->get(fila, "cuenta") + " " + string(dw->get(fila, "cantidad"), "0.00")).text();
    return lineas;
  }

  Oficina oficina;
};
