// Opens the journal editor for a month and a document type, and types there.
#pragma once

#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"

class Editor : public testing::Test {
 protected:
  Ventana abrir(const QString& tipo, const QString& mes = "Mayo de 2024") {
    return oficina.abrir<w_documentos_contables>(mes, tipo);
  }
  // Types into one field after the other, as the cursor reaches them.
  static Ventana& teclear(Ventana& hoja, const QStringList& campos) { return hoja.llenar(campos); }
  // Fills the whole header, so that the next key goes into the first line.
  static Ventana& hasta_las_lineas(Ventana& hoja, const QStringList& campos) {
    const QString campo = hoja.llenar(campos).texto("st_campo");
    EXPECT_TRUE(campo.startsWith("det."))
        << "The header shows a field more before the lines: the cursor stands in " << campo.toStdString();
    return hoja;
  }
  // Presses this key in the next question that offers options. Enter takes the proposed option.
  void responder(int tecla) {
    oficina.en_el_dialogo([tecla](Ventana& opciones) {
      opciones.tecla(tecla);
      if (opciones.abierta()) opciones.tecla(Key::Enter);
    });
  }
  // Returns the lines as "201001 -1120.00", without the empty one at the end.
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
