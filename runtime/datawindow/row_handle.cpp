// Recognises a row by its unchanging slot.
#include "runtime/datawindow/store_state.h"

DataStore::RowHandle DataStore::handle(int row) const {
  const RowSet& rows = *state_->rows;
  return rows.has(row) ? RowHandle{&rows, rows.slot(row)} : RowHandle();
}

// Gives 0 for a handle from another row set, because a slot has a meaning only within its own set.
int DataStore::row_of(const RowHandle& handle) const {
  const RowSet& rows = *state_->rows;
  return handle.rows == &rows ? rows.row_of(handle.slot, row()) : 0;
}
