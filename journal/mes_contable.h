// The open month that documents are entered into.
#pragma once

#include <set>

#include "runtime/values/value.h"

struct MesContable {
  bool leer(const Text& su_id);  // false after a message
  bool tiene(const Date& fecha) const;
  // The same of a document's date, or the user wants it so. He is asked once for each month from which
  // invoices come late.
  bool acepta(const Date& fecha);

  Text id, nombre;
  Date inicio;
  std::set<Text> atrasos_aceptados = {};  // months from which invoices came late
};
