// The entries of a drop-down list: those of a code table, the rows of a DataStore, or texts.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

class Choices {
 public:
  Choices(DataStore& store, const DrawingObject& object);
  explicit Choices(const QStringList& texts);

  DataStore& rows() { return *rows_; }
  // 0 when the value isn't in the list.
  int row_of(const Value& value) const;
  // The entry with which the user empties the field: it stores null or, in a code table, shows no text. 0 if
  // the list has no such entry.
  int empty_row() const;
  Value stored(int row) const;
  QString shown(int row) const;
  // Returns the row that matches a typed text best, or 0 if there is none: "mayo 2024" finds "Mayo de 2024"
  // (see `DataStore::named`). If several rows match, the list's definition may prefer one.
  int find(const QString& typed);

 private:
  // Whether the closed field shows a `value`, which joins texts of the list: "6-01-004 Intereses".
  bool shows_value() const;
  std::vector<Name> texts() const;

  std::shared_ptr<const CodeTable> codes_;
  std::unique_ptr<DataStore> code_rows_;
  DataStore* rows_;
  QString data_column_, display_column_;
};
