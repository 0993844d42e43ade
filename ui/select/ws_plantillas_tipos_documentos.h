// Lets the user choose a template for a new document type, and returns its code.
#pragma once

#include "ui/select/ws_basica.h"

// The list comes from a fixed table in the code, so no database is read. `wf_recuperar` fills
// `dw_1`, which `ws_basica` searches by `nombre`, and `tipo` is the key of the chosen row.
class ws_plantillas_tipos_documentos : public ws_basica {
  Q_OBJECT

 public:
  ws_plantillas_tipos_documentos()
      : ws_basica("Plantillas predefinidas de tipos de documentos", "d_plantillas_tipos_documentos",
                  {"nombre"}, "tipo") {}

 private:
  int wf_recuperar(const Text&) override {
    static constexpr const char* plantillas[][2] = {
        {"BLANCO", "Documento en blanco"},       {"FVCON", "Factura de ventas contado"},
        {"FVCRE", "Factura de ventas crédito"},  {"FCCON", "Factura de compra contado"},
        {"FCCRED", "Factura de compra crédito"}, {"FESP", "Factura especial"}};
    for (const auto& [tipo, nombre] : plantillas) {
      const int fila = dw_1.insert();
      dw_1.set(fila, "tipo", tipo);
      dw_1.set(fila, "nombre", nombre);
    }
    // The parameter has no influence, so a list that was empty before has 6 rows.
    return dw_1.row_count();
  }
};
