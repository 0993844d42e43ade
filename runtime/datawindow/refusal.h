// Tells the user why a row can't be written, and which field is to blame.
#pragma once

#include "runtime/database/connection.h"
#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/rows/row_set.h"

// Thrown if a row can't be written.
struct Refusal {
  Text what;
  std::optional<Slot> slot = {};  // the row that can't be written
  int column = -1;                // of the field that is to blame; -1 = none
  bool is_fault = false;          // a technical failure: the row itself may be right
};

// The message for an empty field that must be filled.
Text why_missing(const Definition& definition, int column);
// Translates the connection's last error into a message about the row.
Refusal refusal_by_database(const Connection& connection, const Definition& definition, const RowSet& rows,
                            Slot slot);
// The refusal if another workstation has changed a field since it was read.
Refusal overtaken(const Definition& definition, Slot slot, int column, const Text& stored);
// Throws a Refusal if one of these columns is empty.
void check_given(const Definition& definition, const RowSet& rows, Slot slot,
                 const std::vector<Name>& columns);
// Throws a Refusal if the database would cut or reject the text.
void check_text(const Definition& definition, const RowSet& rows, Slot slot, int column);
