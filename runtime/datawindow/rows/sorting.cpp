// Compares rows by ranks, which are numbers in the order of the values, and by the values only if their ranks
// are equal.
#include "runtime/datawindow/rows/sorting.h"

#include <algorithm>

namespace {

// Texts that begin with a number come before all others, in the order of that number.
std::uint64_t rank_by_number(const Cells& cells, Cells::Cell cell) {
  // The ranks lie in separate bands: null is 0, an empty text is 1, numbers of up to 18 digits run
  // from 2 to 10^18 + 1, longer ones lie above these, and other texts have the top bit set. So
  // "99" gives 101, and "100" and "100-A" both give 102.
  constexpr std::uint64_t too_long = 1'000'000'000'000'000'000, others = std::uint64_t(1) << 63;
  if (cell == Cells::null) return 0;
  // The shift frees the top bit for `others` but drops the lowest one, so two neighbouring ranks
  // can become equal. Column::compare_equal_ranks() then decides by the values.
  if (cells.is_foreign(cell)) return others | cells.rank(cell) >> 1;
  std::string_view text = cells.bytes(cell);
  if (text.empty()) return 1;
  const auto is_digit = [](char c) { return c >= '0' && c <= '9'; };
  if (!is_digit(text.front())) return others | cells.rank(cell) >> 1;
  text = text.substr(0, std::size_t(std::ranges::find_if_not(text, is_digit) - text.begin()));
  // "007" ranks like "7". In "000" no other digit is found, so the minimum removes the whole text,
  // and the loop below leaves the number at 0.
  text.remove_prefix(std::min(text.find_first_not_of('0'), text.size()));
  // Longer numbers would overflow the sum below, so they are ranked by their count of digits
  // alone.
  if (text.size() > 18) return too_long + text.size();
  std::uint64_t number = 0;
  for (const char c : text) number = number * 10 + std::uint64_t(c - '0');
  return 2 + number;
}

class Column {
 public:
  explicit Column(const SortColumn& column) : column_(column) {
    ranks_.reserve(column.values.size());
    for (const Cells::Cell cell : column.values) {
      const std::uint64_t rank =
          column.by_number ? rank_by_number(column.cells, cell) : column.cells.rank(cell);
      // Inverting the bits reverses the order: the 0 of a null becomes the greatest rank and comes
      // last.
      ranks_.push_back(column.descending ? ~rank : rank);
    }
  }

  std::uint64_t rank(std::uint32_t place) const { return ranks_[place]; }
  std::strong_ordering compare(std::uint32_t a, std::uint32_t b) const {
    if (ranks_[a] != ranks_[b]) return ranks_[a] <=> ranks_[b];
    return compare_equal_ranks(a, b);
  }
  std::strong_ordering compare_equal_ranks(std::uint32_t a, std::uint32_t b) const {
    const Cells::Cell left = column_.values[a], right = column_.values[b];
    if (left == right || column_.cells.is_decided_by_rank()) return std::strong_ordering::equal;
    const auto order = column_.cells.compare(left, right);
    return column_.descending ? 0 <=> order : order;
  }

 private:
  // This is a reference, so the SortColumn must outlive the object.
  const SortColumn& column_;
  std::vector<std::uint64_t> ranks_;
};

struct Place {
  std::uint64_t rank;  // by the first sort column; most comparisons need only this
  std::uint32_t place;
};

}  // namespace

// Needs at least one sort column, and every column must have as many values as the first.
std::vector<std::uint32_t> sorted_places(const std::vector<SortColumn>& sort_columns) {
  const std::vector<Column> columns(sort_columns.begin(), sort_columns.end());
  const auto count = sort_columns.front().values.size();
  std::vector<Place> places;
  places.reserve(count);
  for (std::uint32_t place = 0; place < count; ++place)
    places.push_back({columns.front().rank(place), place});

  const auto comes_before = [&](const Place& a, const Place& b) {
    if (a.rank != b.rank) return a.rank < b.rank;
    auto order = columns.front().compare_equal_ranks(a.place, b.place);
    for (std::size_t i = 1; order == 0 && i < columns.size(); ++i)
      order = columns[i].compare(a.place, b.place);
    // std::sort may reorder equal elements, so a full tie is decided by the former place.
    return order == 0 ? a.place < b.place : order < 0;
  };
  // Queries often deliver their rows in order already.
  if (!std::is_sorted(places.begin(), places.end(), comes_before))
    std::sort(places.begin(), places.end(), comes_before);

  std::vector<std::uint32_t> sorted;
  sorted.reserve(count);
  for (const Place& place : places) sorted.push_back(place.place);
  return sorted;
}
