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
  // Whether the model may have withheld tax on a line that its type no longer books.
  bool retuvo_de_otra_manera() const;
  // Whether the model can be the template of `otro`: both must affect the VAT books in the same way, but the
  // template of an invoice also serves its credit note.
  bool sirve_para(const DocumentoContable& otro) const;
  // Returns the row of the model's total if it is on an unexpected account, such as "Caja" where the types of
  // both documents name "Proveedores". Else returns 0, and the copy takes the account that its type names.
  // Two accounts for cash or banks count as the same.
  int total_en_otra_cuenta(const DocumentoContable& otro) const;
  // Whether the copied total stays on the account that it has in the model.
  bool conserva_la_cuenta_del_total = true;

  // Returns the lines that the document `otro` gets from this model. `alli` are the amounts that `otro` books
  // for its own total and taxes: their lines take amounts and accounts from there.
  //
  // The other amounts are copied in proportion: if the total is twice that of the model, they are doubled. If
  // one of the documents has no total, they stay. If `otro` has a total, lines from a template get its
  // description instead of their own.
  //
  // A model may hold only accounts, for which the user types the amounts later. Then all of its lines are
  // copied, and only those of the total and of the taxes get amounts.
  std::vector<LineaCopiada> lineas_en(const DocumentoContable& otro, const std::vector<Monto>& alli) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};

 private:
  // Whether the model's type doesn't book this line.
  bool es_del_usuario(int fila) const { return del_total_.papel_de(fila) == Monto::Complemento; }
  // Returns the total that the model's lines were booked with: with or without the withheld tax. `aqui` are
  // the amounts that the model's type would book today.
  Number su_total(const std::vector<Monto>& aqui) const;
  // Whether the company has paid the withheld tax for its supplier: he got the whole 1,120, but the entry
  // also has 50 of tax.
  bool paga_el_isr() const;
  // If so, returns the row of the expense for this tax; 0 if it has no line of its own.
  int gasto_del_isr() const;

  bool es_plantilla_ = false, sin_importes_ = false;
  LineasDelTotal del_total_{lineas};
};
