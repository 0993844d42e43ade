// The open month into which documents are entered.
#pragma once

#include <set>

#include "runtime/values/value.h"

struct MesContable {
  bool leer(const Text& su_id);  // returns false, after a message, if the month can't be opened
  bool tiene(const Date& fecha) const;
  bool es_de_cierre() const;  // the month for closing entries
  // Asks the user before an invoice or its reversal is stored in the closing month, because the VAT book of
  // December would lack it.
  bool acepta_facturas() const;
  // Whether a document may have this date: it is within the month, or the user confirms it. For late invoices
  // the user is asked only once for each type and each month from which they come.
  bool acepta(const Date& fecha, const Text& tipo = "");

  Text id, nombre;
  Date inicio;
  std::set<Text> atrasos_aceptados = {};  // types and months of which the user accepts late invoices
};
