// What windows hand to the dialogs that they open, and a slot of a button bar.
#pragma once

#include "runtime/values/value.h"

class DataWindow;
class PictureButton;

// For w_iva_de_documento, which reads the amounts of the current row and writes their distribution back into
// it.
struct structdef_parametros_iva {
  DataWindow* interna_dw = nullptr;
  Text interna_nit;
  int interna_forma_del_iva = 0;  // accounting sign of the document type
};

// For w_mas_o_menos, a question with two to four answers: those that aren't empty.
struct structdef_parametros_mas_menos {
  Text titulo;
  Text opcion1;
  Text opcion2;
  Text opcion3 = "";
  Text opcion4 = "";
  int predeterminado = 1;  // the answer that is chosen at first
};

// For ws_campos_vorove_vivov, which offers the values of a report's column: the one that the filter's current
// row names.
struct str_parametros_vorovevivov_ws {
  DataWindow* dw_reporte = nullptr;
  DataWindow* dw_filtro = nullptr;
};

// A button of vo_botones, and the event of the bar's window that it triggers.
struct structdef_picturebutton {
  PictureButton* pb = nullptr;
  Text evento;
};
