// What a drop-down list offers: the entries of a code table, the rows of a DataWindow of their own, or texts.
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
  Value stored(int row) const;
  QString shown(int row) const;
  // The row that is named best (`DataStore::named`), by the text that the closed field shows or by another
  // one of the list: "mayo 2024" finds "Mayo de 2024". Of several the list's definition may prefer one. 0
  // when there is none.
  int find(const QString& typed);

 private:
  std::vector<Name> texts() const;

  std::shared_ptr<const CodeTable> codes_;
  std::unique_ptr<DataStore> code_rows_;
  DataStore* rows_;
  QString data_column_, display_column_;
};
