// Windows in which the user chooses a document type.
#pragma once

#include "app/globales.h"
#include "ui/select/si_no_hay.h"
#include "ui/select/ws_basica.h"

// The document types that can be used in a month. The window is opened with the month's key.
class ws_documentos : public ws_basica {
  Q_OBJECT

 public:
  ws_documentos()
      : ws_basica("Selección de documentos", "dws_documentos", {"abreviatura", "nombre"}, "id_documento") {}

 protected:
  int wf_recuperar(const Text& mes) override { return dw_1.retrieve(gs_id_empresa, mes); }
  Text wf_si_no_hay() const override { return si_no_hay::documentos; }
};

// Only the types that belong to a bank account.
class ws_documentos_con_cuentabancaria : public ws_basica {
  Q_OBJECT

 public:
  ws_documentos_con_cuentabancaria()
      : ws_basica("Selección de documentos", "dws_documentos_con_cuentabancaria", {"abreviatura", "nombre"},
                  "id_documento") {}

 protected:
  Text wf_si_no_hay() const override {
    return "Ningún tipo de documento tiene cuenta bancaria. Se elige en Configuración > Tipos de documentos.";
  }
};

// ws_tipos_documentos_todas_empresas returns the key of a company, this text, and the key of a type.
inline const Text separador_de_llaves = "$$$$$$$$$$";

// The types of all companies that the user may access.
class ws_tipos_documentos_todas_empresas : public ws_basica {
  Q_OBJECT

 public:
  ws_tipos_documentos_todas_empresas()
      : ws_basica("Copiar la configuración de un tipo de documento", "dws_documentos_de_otras_empresas",
                  {"id_empresa", "nombre_corto", "abreviatura", "nombre"}, "", 2966) {}

 private:
  int wf_recuperar(const Text&) override { return dw_1.retrieve(gs_usuario); }
  void wf_cambiar_retorno(int fila) override {
    stringretorno = dw_1.get(fila, "id_empresa") + separador_de_llaves + dw_1.get(fila, "id_documento");
  }
};
