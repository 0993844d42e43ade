// The texts that a search box looks through, joined and in capitals without accents, made once for many keys.
#pragma once

#include <vector>

#include "runtime/datawindow/rows/row_set.h"

class SearchTexts {
 public:
  // The columns hold a cell for every slot.
  SearchTexts(const RowSet& rows, const std::vector<Name>& names, const std::vector<const Cells*>& columns);

  const std::vector<Name>& names() const { return names_; }
  // Marks the slots whose text holds the words, in their order, whatever their case and accents. The
  // characters of patterns that a word has keep their meaning.
  std::vector<bool> holding(const QString& words) const;
  // Marks the slots of which one column says just this, likewise.
  std::vector<bool> saying(const QString& typed) const;

 private:
  QStringView text_of(std::size_t first, std::size_t last) const;  // neighbouring cells of a row
  void append(const Cells& cells, Cells::Cell cell);

  std::vector<Name> names_;  // of the columns
  std::size_t columns_;      // of them, those that exist
  std::vector<Slot> slots_;
  std::vector<qsizetype> ends_;  // of the cells, row after row
  std::size_t slot_count_;
  QString text_;
};
