// Lets the user choose a value for a condition of the filter builder. It offers the values of one column in
// the rows that the report shows, each once and sorted.
#pragma once

#include "ui/select/ws_basica.h"

struct str_parametros_vorovevivov_ws {
  DataWindow* dw_reporte = nullptr;  // the report whose values are offered
  // The conditions in the filter builder. The current row is the condition that needs a value, and its field
  // `campo` names the report's column whose values are offered.
  DataWindow* dw_filtro = nullptr;
};

class ws_campos_vorove_vivov : public ws_basica {
  Q_OBJECT

 public:
  ws_campos_vorove_vivov() : ws_basica("", "ds_paravorovevivov", {"texto"}, "texto") {}

 private:
  int wf_recuperar(const Text& parametro) override;
};
