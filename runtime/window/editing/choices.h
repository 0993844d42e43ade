// What a drop-down list offers: the entries of a code table, the rows of a DataWindow of their own, or texts.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

class Choices {
 public:
  Choices(DataStore& store, const DrawingObject& object);
  explicit Choices(const QStringList& texts);

  DataStore& rows() { return *rows_; }
  void rows_changed() { entries_.clear(); }
  // 0 when the value isn't in the list.
  int row_of(const Value& value) const;
  Value stored(int row) const;
  QString shown(int row) const;
  // The row that is called as it was typed, or has that code. Else the first that begins so, in the text that
  // the closed field shows, or else the first with words that begin so, in any of the list's columns: "mayo
  // 2024" finds "Mayo de 2024". There "No es documento de bancos" comes last: who types "banco" has one in
  // mind. Case, accents, blanks and the dashes of account codes don't count. Of several the list's definition
  // may prefer one. 0 when there is none.
  int find(const QString& typed);

 private:
  struct Entry {
    QString shown;
    std::vector<QStringList> texts;  // each from its first, second, third ... word on
    bool is_empty;                   // it empties the field
  };
  void read_entries();

  std::shared_ptr<const CodeTable> codes_;
  std::unique_ptr<DataStore> code_rows_;
  DataStore* rows_;
  QString data_column_, display_column_;
  std::vector<Entry> entries_;  // made ready to search at the first typed character
};
