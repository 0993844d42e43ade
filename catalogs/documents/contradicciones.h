// Finds contradictions in the settings of a document type: its documents would be booked on one side and
// reported on the other.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

struct Contradiccion {
  Name campo;  // the field in which the user can correct the contradiction
  QString texto;
};

// Returns the contradictions in the settings of the document type in row `fila`, but not those that are
// already stored, because the user has confirmed them before. `tipos` holds all document types of the
// company, with their drop-down lists.
std::vector<Contradiccion> contradicciones_nuevas(DataStore& tipos, int fila);
