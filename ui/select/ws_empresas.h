// Offers the companies that the user may open, and returns the key of the chosen one.
//
// If the window is opened with the text "ESCAPE", the key Esc closes it. Otherwise the user must decide, as
// at the start of the program: the first row, "*** SIN EMPRESA ***", means to go on without a company, and
// returns "(NULL!ID)".
#pragma once

#include "app/globales.h"
#include "ui/select/ws_basica.h"

class ws_empresas_activas_e_inactivas : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_empresas_activas_e_inactivas(const char* lista = "dws_empresas_activas_e_inactivas");

 public slots:
  // Shows the help index. Without this function, F1 would show the page of the window behind the list, which
  // has nothing to do with the choice of a company.
  void ue_ayuda();

 private:
  int wf_recuperar(const Text& parametro) override;
  void wf_cambiar_retorno(int fila) override;
};

// Only active companies. Marks the current one or, at the start, the user's last choice.
class ws_empresas : public ws_empresas_activas_e_inactivas {
  Q_OBJECT

 public:
  ws_empresas() : ws_empresas_activas_e_inactivas("dws_empresas") {}

 private:
  int wf_primera_eleccion() override;
};

// Asks from which company the chart of accounts is copied. The window is opened with the key of the company
// that gets the copy, which isn't in the list.
class ws_empresas_para_copiar_nomenclatura : public ws_basica {
  Q_OBJECT

 public:
  ws_empresas_para_copiar_nomenclatura()
      : ws_basica("Selección de empresa", "dws_empresas_para_nomenclatura", {"id_empresa", "nombre"},
                  "id_empresa") {}

 private:
  int wf_recuperar(const Text& parametro) override { return dw_1.retrieve(parametro, gs_usuario); }
};
