// One column of a DataWindow's rows. A cell takes eight bytes; texts lie beside the cells, a repeated one
// once.
#pragma once

#include <QString>
#include <compare>
#include <cstdint>
#include <limits>
#include <string_view>
#include <vector>

#include "runtime/database/query.h"

using Slot = std::uint32_t;  // where a row is stored: its number changes with the order, this never does

class Cells {
 public:
  // A number as an integer of 10^-places, a date as days and a moment as milliseconds since 1970, a time as
  // milliseconds, a text as its place and length. A number without fixed places keeps them in the cell.
  using Cell = std::int64_t;
  static constexpr Cell null = std::numeric_limits<Cell>::min();

  explicit Cells(const ColumnType& type) : type_(type) {}

  const ColumnType& type() const { return type_; }
  Cell operator[](Slot slot) const { return cells_[slot]; }
  void append(Cell cell) { cells_.push_back(cell); }
  void put(Slot slot, Cell cell) { cells_[slot] = cell; }

  // Whether a number has digits for which the column has no room.
  bool is_too_large(const Value& value) const;
  // A value converted to the column's type, rounded to its places; null when it is too large.
  Cell cell(const Value& value);
  Cell cell(std::string_view ansi) { return keep(ansi, false); }
  // The same only to compare with: valid until the next cell is made.
  Cell probe(const Value& value) const;

  Value value(Cell cell) const;
  QString text(Cell cell) const;            // of a text column; null gives ""
  bool is_foreign(Cell cell) const;         // a text with characters that the database lacks
  std::string_view bytes(Cell cell) const;  // of a text, as Windows-1252 unless it is foreign
  Decimal number(Cell cell) const;          // of a number, not null

  bool same(Cell a, Cell b) const;
  std::size_t hash(Cell cell) const;
  // The order of sorted rows, nulls not among them.
  std::strong_ordering compare(Cell a, Cell b) const;
  // A number that orders like the cells, as far as 64 bits can tell them apart. Null comes first.
  std::uint64_t rank(Cell cell) const;
  // Whether equal ranks mean equal cells.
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
  std::size_t write(std::string_view bytes) const;  // behind what is kept; its place

  ColumnType type_;
  std::vector<Cell> cells_;
  mutable std::vector<char> store_;  // texts, and numbers with more digits than a cell takes
  std::size_t kept_ = 0;             // how much of it
  std::vector<Recent> recent_;       // texts met lately, by hash
};
