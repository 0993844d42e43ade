// Whether a row is new or changed since it was last stored, which decides how an update writes it.
#pragma once

#include <QtGlobal>

enum class RowStatus : quint8 {
  New,             // inserted, holds only initial values: never written
  NewModified,     // written by an INSERT
  Stored,          // as in the database
  StoredModified,  // written by an UPDATE of the changed columns
};

constexpr bool is_new(RowStatus status) { return status <= RowStatus::NewModified; }
