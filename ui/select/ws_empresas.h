// Choosing a company that the user may access: the answer is its key.
//
// The program also asks at its start, when the user must decide. Unless it is opened with "ESCAPE", a window
// takes no Esc and offers to go on without a company, which answers "(NULL!ID)".
#pragma once

#include "app/globales.h"
#include "ui/select/ws_basica.h"

class ws_empresas_activas_e_inactivas : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_empresas_activas_e_inactivas(const char* lista = "dws_empresas_activas_e_inactivas");

 public slots:
  void ue_ayuda();  // the menu asks, not the window behind it

 private:
  int wf_recuperar(const Text& parametro) override;
  void wf_cambiar_retorno(int fila) override;
};

// Only active companies; the one that he works with, or else chose last, is marked.
class ws_empresas : public ws_empresas_activas_e_inactivas {
  Q_OBJECT

 public:
  ws_empresas() : ws_empresas_activas_e_inactivas("dws_empresas") {}

 private:
  int wf_primera_eleccion() override;
};

// Whose chart of accounts is copied. The company that the window is opened with isn't offered.
class ws_empresas_para_copiar_nomenclatura : public ws_basica {
  Q_OBJECT

 public:
  ws_empresas_para_copiar_nomenclatura()
      : ws_basica("Selección de empresa", "dws_empresas_para_nomenclatura", {"id_empresa", "nombre"},
                  "id_empresa") {}

 private:
  int wf_recuperar(const Text& parametro) override { return dw_1.retrieve(parametro, gs_usuario); }
};
