// The texts by which people know the rows of a list, made once for many keys, and how well a typed one names
// each row. Case, accents, signs such as the dashes of a code, and the zeros before a number don't count, nor
// do blanks where nothing begins as it was typed.
#pragma once

#include <compare>
#include <vector>

#include "runtime/datawindow/rows/row_set.h"

// The least is best.
struct Naming {
  // What a column begins with comes first: "cliente" is "Clientes" before "Atención al cliente".
  enum Kind : quint8 { Equal, FirstWords, FirstBeginnings, Words, Beginnings, Within, None };
  Kind kind = None;
  bool is_later = false;  // the column begins otherwise
  quint16 column = 0;     // where the last word stands: "A 12" is the series and the number

  auto operator<=>(const Naming&) const = default;
};

class SearchTexts {
 public:
  // The columns hold a cell for every slot.
  SearchTexts(const RowSet& rows, const std::vector<Name>& names, const std::vector<const Cells*>& columns);

  const std::vector<Name>& names() const { return names_; }
  // By slot. The typed words stand in their order, either in any columns, at worst within other words, where
  // the characters of patterns keep their meaning; or in one column, where each begins a word.
  enum class Reach { AnyColumns, OneColumn };
  std::vector<Naming> namings(const QString& typed, Reach reach) const;

 private:
  class Typed;
  void find_named(const std::vector<Typed>& ways, Reach reach, std::vector<Naming>& namings) const;
  void find_matching(const QString& typed, std::vector<Naming>& namings) const;
  QStringView text_of(std::size_t first, std::size_t last) const;  // neighbouring cells of a row
  void append(const Cells& cells, Cells::Cell cell);

  std::vector<Name> names_;  // of the columns
  std::size_t columns_;      // of them, those that exist
  std::vector<Slot> slots_;
  std::vector<qsizetype> ends_;  // of the cells, row after row
  std::size_t slot_count_;
  QString text_;
};
