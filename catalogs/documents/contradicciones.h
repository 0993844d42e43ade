// Finds contradictions in the settings of a document type: its documents would be booked on one side and
// reported on the other.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

struct Contradiccion {
  Name campo;  // the field in which the user can correct it
  QString texto;
};

// Returns only the contradictions that the next save adds, because the user has already confirmed the stored
// ones. `tipos` holds all document types of the company, with their drop-down lists.
std::vector<Contradiccion> contradicciones_nuevas(DataStore& tipos, int fila);
