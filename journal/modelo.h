// The model: another document, whose lines are copied into the current one. The user chooses it, or it is the
// template of the document's NIT.
#pragma once

#include "journal/lineas_del_total.h"

// A line of the model, as it is copied into another document.
struct LineaCopiada : Monto {
  Text descripcion, descripcion_larga = null;
  bool va_sin_importe = false;  // whether the line is also written while its amount is 0
};

struct Modelo {
  // Reads the model with its type and the tax rates of its party. A reversal gets the amounts of the document
  // that it reverses. In a template, lines on the same account are added up into one.
  bool leer(const Text& id, bool es_plantilla);
  bool es_plantilla() const { return es_plantilla_; }
  bool lleva(Monto::Papel papel) const { return del_total_.fila_de(papel) > 0; }
  // Whether the model can be the template of `otro`: both must affect the VAT books in the same way, but the
  // template of an invoice also serves its credit note.
  bool sirve_para(const DocumentoContable& otro) const;
  // Returns the row of the model's total if the total is on an account that neither document's type names for
  // it, such as "Caja" where both types name "Proveedores". Returns 0 if a type names the account, or if this
  // account and the one that the type of `otro` names are both cash or banks: then the copy takes the account
  // of the type.
  int total_en_otra_cuenta(const DocumentoContable& otro) const;
  // Whether the copied total stays on the account that it has in the model.
  bool conserva_la_cuenta_del_total = true;

  // Returns the lines that the document `otro` gets from this model. `alli` are the amounts that `otro` books
  // for its own total and taxes.
  //
  // The amounts change in proportion to the totals of the two documents; if one of them has no total, they
  // stay. The lines of the total and of the taxes take amounts and accounts from `alli`. If `otro` has a
  // total, lines from a template get the composed description of `otro` instead of their own texts.
  //
  // If no line of the model has an amount, the user has saved only its accounts, to type the amounts later.
  // Then all of its lines are copied, and those of the total and of the taxes get their amounts.
  std::vector<LineaCopiada> lineas_en(const DocumentoContable& otro, const std::vector<Monto>& alli) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};

 private:
  bool es_plantilla_ = false, sin_importes_ = false;
  LineasDelTotal del_total_{lineas};
};
