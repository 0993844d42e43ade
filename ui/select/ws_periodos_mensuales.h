// Choosing a month of the current company: the answer is its key.
#pragma once

#include "ui/select/si_no_hay.h"
#include "ui/select/ws_basica.h"

// An open one.
class ws_periodos_mensuales : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_periodos_mensuales(const Text& titulo = "Selección de períodos contables abiertos",
                                 const char* lista = "dws_periodos_mensual")
      : ws_basica(titulo, lista, {"periodos_anuales_nombre_corto", "correlativo", "nombre"},
                  "id_periodo_mensual") {}

 protected:
  Text wf_si_no_hay() const override {
    return Text(si_no_hay::meses) + " Uno cerrado se abre de nuevo en Procesos > Cierre mensual.";
  }
  // The month that the caller names, where it can be chosen.
  int wf_primera_eleccion() override {
    return std::max(dw_1.find("id_periodo_mensual", message().text), ws_basica::wf_primera_eleccion());
  }
};

// Any, with the number of its documents.
class ws_periodos_mensuales_abier_y_cerrados : public ws_periodos_mensuales {
  Q_OBJECT

 public:
  ws_periodos_mensuales_abier_y_cerrados()
      : ws_periodos_mensuales("Selección de período contable (abiertos y cerrados)",
                              "dws_periodos_mensual_abiert_y_cerrados") {}
};

// Any, with colours that tell open from closed ones.
class ws_periodos_mensuales_abiertos_cerrados : public ws_periodos_mensuales {
  Q_OBJECT

 public:
  ws_periodos_mensuales_abiertos_cerrados()
      : ws_periodos_mensuales("Selección de período contable", "dws_periodos_mensual_abierto_cerrado") {}
};
