// Lets the user choose a stored document of one type, and returns its key.
#pragma once

#include "ui/select/ws_basica.h"

// Documents of all months, with their amounts. The window is opened with the key of a document type.
//
// The first five columns to search are in the order of preference: a single typed number is rather that of
// the document than its number in the month. But the list shows the number in the month first. So the other
// columns are searched again behind it: the user can type several of them in the order in which he sees them.
class ws_documentos_contables_1tipo : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_documentos_contables_1tipo(const char* lista = "dws_documentos_contables_1_tipo",
                                         int ancho = 3230)
      : ws_basica("Selección de documentos del período", lista,
                  {"abreviatura", "serie", "numero", "referencia", "secuencia_mes_fiscal", "abreviatura",
                   "referencia", "serie", "numero", "descripcion"},
                  "id_documento_contable", ancho) {}

 protected:
  int wf_recuperar(const Text& parametro) override { return dw_1.retrieve(parametro); }
};

// Documents of one month. The window is opened with the keys of the month and the type, joined by a point.
class ws_documentos_contables : public ws_documentos_contables_1tipo {
  Q_OBJECT

 public:
  ws_documentos_contables() : ws_documentos_contables_1tipo("dws_documentos_contables_1_periodo", 2651) {}

 private:
  int wf_recuperar(const Text& parametro) override {
    const QString claves = parametro.text();
    return dw_1.retrieve(claves.section(u'.', 0, 0), claves.section(u'.', 1));
  }
};
