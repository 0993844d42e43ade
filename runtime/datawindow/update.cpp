// Writes the changes of a DataWindow back to its update table.
#include <map>

#include "runtime/database/faults.h"
#include "runtime/database/retry.h"
#include "runtime/datawindow/refusal.h"
#include "runtime/datawindow/store_state.h"
#include "runtime/values/functions.h"

namespace {

Refusal failure(const Text& what) { return {.what = what, .is_fault = true}; }

// Whether users type the values of this column (words, amounts, dates). Only these must not be overwritten
// unnoticed: all others can simply be chosen from a list again.
bool is_written_by_hand(const Definition& definition, int column) {
  return std::ranges::any_of(definition.objects, [&](const DrawingObject& object) {
    const EditStyle& edit = object.edit;
    return object.kind == DrawingObject::Kind::Column && object.column == column && object.tab > 0 &&
           (edit.kind == EditStyle::Kind::Plain || edit.kind == EditStyle::Kind::Mask) && !edit.password;
  });
}

class Writer {
 public:
  Writer(Connection& connection, const Definition& definition, RowSet& rows)
      : connection_(connection), definition_(definition), rows_(rows) {
    for (int column = 0; column < rows.column_count(); ++column) {
      const Definition::Column& stated = definition.columns[std::size_t(column)];
      if (!stated.field.isEmpty()) written_.push_back(column);
      if (stated.key) keys_.push_back(column);
    }
    QStringList conditions, fields;
    for (const int key : keys_) conditions += field(key) + " = :clave_" + field(key);
    for (const int column : written_) fields += field(column);
    condition_ = " WHERE " + conditions.join(" AND ");
    delete_ = "DELETE FROM " + definition.update_table + condition_;
    insert_ = "INSERT INTO " + definition.update_table + " (" + fields.join(", ") +
              ") VALUES (:" + fields.join(", :") + ")";
    put_ = "UPDATE OR " + insert_;
  }

  // Deletes all these rows with one statement. Returns false if the database refuses one of them. The caller
  // then deletes them one by one, to find out which.
  bool remove(const std::vector<Slot>& several) {
    std::vector<Value> keys;
    for (const Slot slot : several) add_originals(keys, keys_, slot);
    try {
      run(delete_, keys, several);
      return true;
    } catch (const Refusal&) {
      if (!connection_.was_refused()) throw;
      return false;
    }
  }
  // Deletes a row. Returns why the row must stay, or nothing.
  Fault remove(Slot slot, const std::function<Fault(const Value& key)>& before) {
    if (before) {
      const Cells& keys = rows_.column(keys_.front());
      const Fault fault = before(keys.value(rows_.original(slot, keys_.front())));
      if (fault && connection_.fault() && !connection_.was_refused()) throw failure(fault.text());
      if (fault) return fault;
    }
    try {
      run(delete_, {}, slot);
      return {};
    } catch (const Refusal& refusal) {
      // If the connection is broken, or another workstation has locked the row, the database hasn't refused
      // to delete it. Then the whole update fails.
      if (!connection_.was_refused()) throw;
      return refusal.what;
    }
  }

  void change(Slot slot) {
    std::vector<int> changed;
    for (const int column : written_)
      if (!rows_.column(column).same(rows_.column(column)[slot], rows_.original(slot, column)))
        changed.push_back(column);
    if (changed.empty()) return;
    QStringList assignments;
    for (const int column : changed) assignments += field(column) + " = :" + field(column);
    const QString sql = "UPDATE " + definition_.update_table + " SET " + assignments.join(", ") + condition_;

    std::vector<int> written;
    QString as_read;
    for (const int column : changed) {
      if (!is_written_by_hand(definition_, column)) continue;
      written.push_back(column);
      as_read += " AND " + field(column) + " IS NOT DISTINCT FROM :leido_" + field(column);
    }
    if (!written.empty()) {
      if (run(sql + as_read, changed, slot, written) > 0) return;
      check_as_read(slot, written);
    }
    if (run(sql, changed, slot) == 0)
      throw Refusal{
          "Este registro ya no existe: alguien lo eliminó mientras tanto.\r\n\r\n"
          "Elimínelo también aquí y salve de nuevo, o lea todo otra vez con \"Recuperar\".",
          slot};
  }

  void insert(const std::vector<Slot>& several) { add(insert_, several); }
  // Inserts records for rows that have none yet (see is_missing()), such as new ticks. If another workstation
  // has inserted the same record since, updates it.
  void put(const std::vector<Slot>& several) {
    try {
      add(put_, several);
    } catch (const Refusal&) {
      if (connection_.violation().rule != Violation::Rule::Duplicate) throw;
      add(put_, several);  // another workstation has just inserted the same record: update it
    }
  }

  // Whether the update table has no record for this row yet, because the query's outer join returned the row
  // without one.
  bool is_missing(Slot slot) const {
    return std::ranges::any_of(keys_, [&](int key) { return rows_.original(slot, key) == Cells::null; });
  }

 private:
  // Refuses to overwrite what somebody else has changed since it was read. If two users edit the same note,
  // the words of the first one to save would be lost unnoticed. Once told, the user may save all the same.
  // Blanks at the end don't count, because the database doesn't store them.
  void check_as_read(Slot slot, const std::vector<int>& columns) {
    QStringList fields;
    for (const int column : columns) fields += field(column);
    Query& query = prepared("SELECT " + fields.join(", ") + " FROM " + definition_.update_table + condition_ +
                            " WITH LOCK");
    std::vector<Value> keys, stored;
    add_originals(keys, keys_, slot);
    retry_while_locked(connection_, [&] {
      if (query.open(keys) && query.fetch())
        for (std::size_t i = 0; i < columns.size(); ++i) stored.push_back(query.value(int(i)));
    });
    if (connection_.fault()) throw refusal_by_database(connection_, definition_, rows_, slot);
    query.close();
    for (std::size_t i = 0; i < stored.size(); ++i) check_as_read(slot, columns[i], stored[i]);
  }
  void check_as_read(Slot slot, int column, const Value& stored) {
    const Cells& cells = rows_.column(column);
    const auto is_stored = [&](Cells::Cell cell) {
      return righttrim(cells.value(cell).text()).text() == stored.text();
    };
    if (is_stored(rows_.original(slot, column)) || is_stored(cells[slot])) return;
    rows_.set_original(slot, column, stored);
    if (rows_.is_new_conflict(slot, column, stored))
      throw overtaken(definition_, slot, column, stored.text());
  }

  void add(const QString& sql, const std::vector<Slot>& several) {
    std::vector<Value> values;
    for (const Slot slot : several) add_present(values, written_, slot);
    run(sql, values, several);
  }

  const QString& field(int column) const { return definition_.columns[std::size_t(column)].field; }

  void add_present(std::vector<Value>& values, const std::vector<int>& columns, Slot slot) const {
    for (const int column : columns) {
      check_text(definition_, rows_, slot, column);
      values.push_back(rows_.column(column).value(rows_.column(column)[slot]));
    }
  }
  void add_originals(std::vector<Value>& values, const std::vector<int>& columns, Slot slot) const {
    for (const int column : columns)
      values.push_back(rows_.column(column).value(rows_.original(slot, column)));
  }

  Query& prepared(const QString& sql) {
    std::unique_ptr<Query>& query = queries_[sql];
    if (!query) query = std::make_unique<Query>(connection_, sql);
    return *query;
  }

  // Runs a statement for several rows, whose arguments follow one another. Returns how many rows it has
  // found. Waits while another workstation writes one of them.
  int run(const QString& sql, const std::vector<Value>& arguments, const std::vector<Slot>& several) {
    if (several.empty()) return 0;
    Query& query = prepared(sql);
    int touched = 0;
    const auto write = [&] { touched = query.execute_all(arguments); };
    if (sql == insert_)
      write();  // no retry: rows inserted before the conflict would be inserted again
    else
      retry_while_locked(connection_, write);
    if (touched >= 0) return touched;
    throw refusal_by_database(connection_, definition_, rows_, several[std::size_t(query.failed_row())]);
  }
  // Runs a statement for one row. Its arguments are the present values of `columns`, then the values that
  // were read from the key columns and from the columns `as_read`.
  int run(const QString& sql, const std::vector<int>& columns, Slot slot,
          const std::vector<int>& as_read = {}) {
    std::vector<Value> arguments;
    add_present(arguments, columns, slot);
    add_originals(arguments, keys_, slot);
    add_originals(arguments, as_read, slot);
    return run(sql, arguments, {slot});
  }

  Connection& connection_;
  const Definition& definition_;
  RowSet& rows_;
  std::vector<int> written_, keys_;
  QString condition_;  // finds a row by the key values that it was stored with
  QString delete_, insert_, put_;
  std::map<QString, std::unique_ptr<Query>> queries_;  // by their SQL: many rows need the same query
};

// Deletes rows one by one, and tries refused ones again after the others, because a refusal may depend on
// another deleted row: a year can't be deleted while a later one exists. Rows that must stay are shown again.
void remove_each(Writer& writer, RowSet& rows, const std::function<Fault(const Value& key)>& before) {
  std::vector<Slot> left = rows.deleted();
  Fault refusal;
  for (std::size_t tried = 0; !left.empty() && left.size() != tried;) {
    tried = left.size();
    refusal = {};
    std::erase_if(left, [&](Slot slot) {
      const Fault fault = writer.remove(slot, before);
      if (!refusal) refusal = fault;
      return !fault;
    });
  }
  for (const Slot slot : left) rows.refuse(slot);
  if (refusal) throw Refusal{refusal.text()};
}

}  // namespace

void DataStore::refuse(const Refusal& refusal) {
  const RowHandle row = refusal.slot ? RowHandle{state_->rows.get(), *refusal.slot} : RowHandle();
  const QString column = refusal.column < 0 ? "" : definition().columns[std::size_t(refusal.column)].name;
  QMetaObject::invokeMethod(
      &state_->later,
      [this, row, column] {
        return_refused();
        if (const int number = row_of(row); number > 0) row_refused(number, column);
      },
      Qt::QueuedConnection);
  report_fault_soon(refusal.is_fault ? "Error de base de datos" : "Restricción del sistema", refusal.what);
}

bool DataStore::has_mandatory() {
  const RowSet& rows = *state_->rows;
  try {
    for (const Slot slot : rows.shown_and_hidden())
      if (const RowStatus status = rows.status(slot);
          status == RowStatus::StoredModified || status == RowStatus::NewModified)
        check_given(definition(), rows, slot, mandatory);
    return true;
  } catch (const Refusal& refusal) {
    refuse(refusal);
    return false;
  }
}

int DataStore::update() {
  return_refused();
  RowSet& rows = *state_->rows;
  if (is_query_mode() || definition().update_table.isEmpty()) return 1;
  if (rows.deleted_count() + modified_count() == 0) return 1;
  if (!has_mandatory()) return -1;
  try {
    if (!state_->connection) throw failure("No hay conexión con la base de datos.");
    Writer writer(*state_->connection, definition(), rows);
    if (before_deletion || !writer.remove(rows.deleted())) remove_each(writer, rows, before_deletion);
    const auto is_changed = [&](Slot slot) { return rows.status(slot) == RowStatus::StoredModified; };
    std::vector<Slot> added, missing;
    for (const Slot slot : rows.shown_and_hidden())
      if (rows.status(slot) == RowStatus::NewModified)
        added.push_back(slot);
      else if (is_changed(slot) && writer.is_missing(slot))
        missing.push_back(slot);
      else if (is_changed(slot))
        writer.change(slot);
    writer.insert(added);
    writer.put(missing);
    return 1;
  } catch (const Refusal& refusal) {
    refuse(refusal);
    return -1;
  }
}

Fault DataStore::insert_all(const std::function<void(qint64 done, qint64 of_all)>& how_far) {
  RowSet& rows = *state_->rows;
  try {
    if (!state_->connection) throw failure("No hay conexión con la base de datos.");
    Writer writer(*state_->connection, definition(), rows);
    constexpr int some = 1024;
    for (int done = 0; done < rows.count();) {
      std::vector<Slot> several;
      while (several.size() < some && rows.has(done + 1)) several.push_back(rows.slot(++done));
      writer.insert(several);
      if (how_far) how_far(done, rows.count());
    }
    return {};
  } catch (const Refusal& refusal) {
    if (!refusal.slot) return refusal.what;
    QStringList key;
    for (int column = 0; column < rows.column_count(); ++column)
      if (definition().columns[std::size_t(column)].key)
        key += rows.column(column).value(rows.column(column)[*refusal.slot]).text();
    // If an imported row has a key that exists already, or refers to a missing row, the user gets the
    // database's own message. refusal_by_database() would wrongly say that an earlier save has stored the
    // row, or that somebody has deleted the missing one.
    const Connection& connection = *state_->connection;
    const Violation::Rule rule = connection.violation().rule;
    const bool is_foreign = rule == Violation::Rule::Gone || rule == Violation::Rule::Duplicate;
    return (is_foreign ? connection.sqlerrtext() : refusal.what) + "\r\n\r\nRegistro: " + key.join(", ");
  }
}

void DataStore::return_refused() {
  int& current = state_->calculator->current_row;
  const RowHandle former = handle(current);
  const int returned = state_->rows->return_refused();
  if (returned == 0) return;
  current = row_of(former);
  rows_differ();
  row_returned(returned);
}
