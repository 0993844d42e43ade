// One column of a DataWindow's rows. A cell takes eight bytes. Texts are stored beside the cells, a repeated
// one usually only once.
#pragma once

#include <QString>
#include <compare>
#include <cstdint>
#include <limits>
#include <string_view>
#include <vector>

#include "runtime/database/query.h"

// The index at which each column stores a row's cell. The row's number changes with the order, its slot never
// does.
using Slot = std::uint32_t;

class Cells {
 public:
  // A number in units of 10^-places, a date as days or a moment as milliseconds since 1970, a time as
  // milliseconds, a text as its position and length in `store_`. If a column of numbers has no fixed number
  // of decimal places, each cell also contains how many its number has.
  using Cell = std::int64_t;
  static constexpr Cell null = std::numeric_limits<Cell>::min();

  explicit Cells(const ColumnType& type) : type_(type) {}

  const ColumnType& type() const { return type_; }
  Cell operator[](Slot slot) const { return cells_[slot]; }
  void append(Cell cell) { cells_.push_back(cell); }
  void put(Slot slot, Cell cell) { cells_[slot] = cell; }

  // Whether a number has more digits than the column can hold.
  bool is_too_large(const Value& value) const;
  // Converts a value to the column's type, rounded to its decimal places; null if it is too large.
  Cell cell(const Value& value);
  Cell cell(std::string_view ansi) { return keep(ansi, false); }
  // Like cell(), but only to compare the result: it is valid until the next cell is made.
  Cell probe(const Value& value) const;

  Value value(Cell cell) const;
  QString text(Cell cell) const;            // of a text column; null gives ""
  bool is_foreign(Cell cell) const;         // a text with characters that the database can't store
  std::string_view bytes(Cell cell) const;  // a text's bytes: Windows-1252, or UTF-16 if is_foreign()
  Decimal number(Cell cell) const;          // for columns of numbers; the cell must not be null

  bool same(Cell a, Cell b) const;
  std::size_t hash(Cell cell) const;
  // The order of the cells in sorted rows. Neither may be null.
  std::strong_ordering compare(Cell a, Cell b) const;
  // Returns a number that orders like the cells, as far as 64 bits can tell them apart. Null comes first.
  std::uint64_t rank(Cell cell) const;
  // Whether two cells with the same rank() are always equal, so that sorting needn't compare them.
  bool is_decided_by_rank() const;

 private:
  struct Recent {
    std::uint32_t mark = 0;
    Cell cell = null;
  };

  bool is_text() const { return type_.kind == Value::Kind::Text; }
  bool is_free_number() const { return type_.kind == Value::Kind::Number && type_.places < 0; }
  Cell keep(std::string_view bytes, bool foreign);
  Cell text_cell(std::string_view bytes, bool foreign) const;
  Cell number_cell(const Decimal& number) const;
  // Writes the bytes behind those that belong to cells, over what the last probe() wrote there. Returns their
  // position in `store_`.
  std::size_t write(std::string_view bytes) const;

  ColumnType type_;
  std::vector<Cell> cells_;
  mutable std::vector<char> store_;  // texts, and numbers with more digits than a cell takes
  std::size_t kept_ = 0;             // how many bytes of `store_` belong to cells
  std::vector<Recent> recent_;       // texts stored lately, by hash, to recognise repeated ones
};
