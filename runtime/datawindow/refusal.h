// Why a row can't be written, in the user's words, and the field in question.
#pragma once

#include "runtime/database/connection.h"
#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/rows/row_set.h"

// Thrown where a row can't be written.
struct Refusal {
  Text what;
  std::optional<Slot> slot = {};  // of the row
  int column = -1;                // of its field, where one is to blame
  bool is_fault = false;          // something failed, and the row itself may be right
};

// A field that must not stay empty.
Text why_missing(const Definition& definition, int column);
// What the connection's last error means for the row.
Refusal refusal_by_database(const Connection& connection, const Definition& definition, const RowSet& rows,
                            Slot slot);
// Somebody else has changed a text since it was read.
Refusal overtaken(const Definition& definition, Slot slot, int column, const Text& stored);
// A row that misses one of these columns.
void check_given(const Definition& definition, const RowSet& rows, Slot slot,
                 const std::vector<Name>& columns);
// The database would cut or refuse such a text.
void check_text(const Definition& definition, const RowSet& rows, Slot slot, int column);
