// Rates how well each row of a list matches a typed text. The rows' texts are prepared once, because they are
// searched at every key. Letter case, accents, signs such as the dashes of a code, and leading zeros don't
// count. If nothing begins with the typed words, blanks don't count either: "zona10" finds "Zona 10".
#pragma once

#include <compare>
#include <vector>

#include "runtime/datawindow/rows/row_set.h"

// How well a row matches the typed text. The least value is the best match.
struct MatchRating {
  // `First...`: the column begins with the typed words. So "cliente" finds "Clientes" before "Atención al
  // cliente".
  enum Kind : quint8 { Equal, FirstWords, FirstBeginnings, Words, Beginnings, Within, None };
  Kind kind = None;
  // The column has other letters or digits before the match, or is an amount with another sign: "120" finds
  // 120.00 before -120.00.
  bool is_later = false;
  // The column where the last typed word was found: for "A 12", that of the 12.
  quint16 column = 0;

  auto operator<=>(const MatchRating&) const = default;
};

class SearchTexts {
 public:
  // Each of `columns` must hold a cell for every slot of `rows`, even for hidden rows.
  SearchTexts(const RowSet& rows, const std::vector<Name>& names, const std::vector<const Cells*>& columns);

  const std::vector<Name>& names() const { return names_; }
  // AnyColumns finds the typed words in any columns of a row, even inside other words, and also takes
  // patterns such as "a.*b". OneColumn finds them only if all of them begin words of the same column.
  enum class Reach { AnyColumns, OneColumn };
  // Returns a rating for each slot. A row matches only if it contains the typed words in the same order.
  std::vector<MatchRating> ratings(const QString& typed, Reach reach) const;

 private:
  class Typed;
  void find_named(const std::vector<Typed>& ways, Reach reach, std::vector<MatchRating>& ratings) const;
  void find_matching(const QString& typed, std::vector<MatchRating>& ratings) const;
  QStringView text_of(std::size_t first, std::size_t last) const;  // the text of neighbouring cells of a row
  void append(const Cells& cells, Cells::Cell cell);

  std::vector<Name> names_;  // the columns to search
  std::size_t columns_;      // how many columns are searched: those of `names_` that exist
  std::vector<Slot> slots_;
  std::vector<qsizetype> ends_;  // where the cells end in `text_`, row after row
  std::size_t slot_count_;
  QString text_;
};
