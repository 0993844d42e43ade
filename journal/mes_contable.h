// The open month that documents are entered into.
#pragma once

#include "runtime/values/value.h"

struct MesContable {
  bool leer(const Text& su_id);  // false after a message
  bool tiene(const Date& fecha) const;
  // The same of a document's date, or the user wants it so.
  bool acepta(const Date& fecha) const;

  Text id, nombre;
  Date inicio;
};
