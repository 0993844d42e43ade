// Reads rows again that were changed elsewhere, and leaves alone what the user has entered into them.
#include <QHash>

#include "runtime/database/faults.h"
#include "runtime/datawindow/store_state.h"

namespace {

// Returns the stored rows, also deleted ones, grouped by the record whose key is in `column`: only the rows
// of `record` or, if that is null, of all records.
QHash<QString, QList<Slot>> rows_by_record(const RowSet& rows, int column, const Value& record) {
  QHash<QString, QList<Slot>> by_record;
  for (const std::vector<Slot>& stored : {rows.own(), rows.deleted()})
    for (const Slot slot : stored) {
      const Value its = rows.column(column).value(rows.column(column)[slot]);
      if (!is_new(rows.status(slot)) && (record.is_null() || its.same_as(record)))
        by_record[its.text()].append(slot);
    }
  return by_record;
}

// Removes rows in view that the database no longer has.
void drop(RowSet& rows, const QHash<QString, QList<Slot>>& gone) {
  std::vector<bool> is_gone(rows.slot_count());
  for (const QList<Slot>& rest : gone)
    for (const Slot slot : rest) is_gone[slot] = true;
  std::vector<int> removed;
  for (int row = 1; row <= rows.count(); ++row) {
    if (!is_gone[rows.slot(row)]) continue;
    rows.set_status(rows.slot(row), RowStatus::New);  // or update() would try to delete its missing record
    removed.push_back(row);
  }
  rows.remove(removed);
}

}  // namespace

int DataStore::read_again(const Name& name, const Value& record) {
  const int column = state_->column(name);
  if (column < 0) report_unknown_name(name);
  if (column < 0 || is_query_mode()) return row_count();
  forget_database_results();
  DataStore stored;
  stored.set_definition(state_->definition);
  stored.state_->connection = state_->connection;
  stored.state_->calculator->arguments = state_->calculator->arguments;
  stored.state_->query_criteria = state_->query_criteria;
  if (!record.is_null()) stored.state_->query_criteria.push_back({column, Comparison::with_key(record)});
  if (const Fault fault = stored.fetch()) {
    report_fault("Error de base de datos", fault.text());
    return -1;
  }
  const RowSet& read = *stored.state_->rows;
  RowSet& rows = *state_->rows;
  QHash<QString, QList<Slot>> former = rows_by_record(rows, column, record);
  std::vector<int> added;
  for (int row = 1; row <= read.count(); ++row) {
    QList<Slot>& its = former[read.value(row, column).text()];
    if (its.isEmpty())
      added.push_back(row);
    else
      rows.show_stored(its.takeFirst(), read, row);
  }
  state_->search_texts.reset();
  if (record.is_null()) {
    state_->calculator->rows_changed();
    look_changed();
    return row_count();
  }
  reorder([&](RowSet&) {
    show_all(rows);
    drop(rows, former);
    for (const int row : added) rows.add_stored(read, row);
    filter_rows(rows);
    sort_rows(rows);
  });
  return row_count();
}
