// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include "journal/lineas_del_total.h"

// A line as the other document gets it.
struct LineaCopiada : Monto {
  Text descripcion, descripcion_larga = null;
};

struct Modelo {
  // With the type that it has, and the rates of its party. A reversal is read as what it reverses. In a
  // template, several lines on one account become one.
  bool leer(const Text& id, bool es_plantilla);
  bool es_plantilla() const { return es_plantilla_; }
  bool lleva(Monto::Papel papel) const { return del_total_.fila_de(papel) > 0; }
  // One serves documents of its own kind, that of an invoice also its credit note.
  bool sirve_para(const DocumentoContable& otro) const;
  // The line of its total, if it stands on an account that neither type names, such as "Caja" for
  // "Proveedores"; else 0. Where both are banks or cash, it goes with the type.
  int total_en_otra_cuenta(const DocumentoContable& otro) const;
  bool deja_su_total = true;  // there

  // Its lines in proportion to the total of another document, which books `alli`. The taxes are those of the
  // other one, and stand like the total on its accounts. Without one of the totals the amounts stay. Below a
  // total, lines of a template have no texts of their own.
  std::vector<LineaCopiada> lineas_en(const DocumentoContable& otro, const std::vector<Monto>& alli) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};

 private:
  bool es_plantilla_ = false;
  LineasDelTotal del_total_{lineas};
};
