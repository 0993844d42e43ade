// Choosing a value for a condition of the filter builder: those that the report's column holds in the rows it
// shows, each once and in order.
#pragma once

#include "ui/select/ws_basica.h"

struct str_parametros_vorovevivov_ws {
  DataWindow* dw_reporte = nullptr;
  DataWindow* dw_filtro = nullptr;  // its current row names the column
};

class ws_campos_vorove_vivov : public ws_basica {
  Q_OBJECT

 public:
  ws_campos_vorove_vivov() : ws_basica("", "ds_paravorovevivov", {"texto"}, "texto") {}

 private:
  int wf_recuperar(const Text& parametro) override;
};
