// What contradicts itself in the settings of a document type: its documents would be booked on one side and
// reported on another.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

struct Contradiccion {
  Name campo;  // where it can be corrected
  QString texto;
};

// Only those that the next save brings: who has confirmed one isn't asked again. The row is one of all types
// of the company, with their drop-down lists.
std::vector<Contradiccion> contradicciones_nuevas(DataStore& tipos, int fila);
