// Rows with the same hash are chained in ascending order, so the first match is also the first row.
#include "runtime/datawindow/rows/index.h"

#include <bit>

CellIndex::CellIndex(const Cells& cells, const std::vector<Slot>& view) : cells_(cells), view_(view) {
  spread(std::bit_ceil(view.size() + 1) * 2);
}

void CellIndex::spread(std::size_t chains) {
  chains_.assign(chains, {});
  links_.assign(view_.size() + 1, {});
  for (Row row = 1; row <= view_.size(); ++row) add(int(row));
}

int CellIndex::find(Cells::Cell sought, int from) const {
  if (sought == Cells::null) return 0;
  // If the row before `from` holds the value, too, the caller is looking for the next such row. It is quicker
  // to go on from there than to begin at the first one.
  const Row before = Row(from - 1);
  const bool continues = before >= 1 && before <= view_.size() && cells_.same(cell(before), sought);
  for (Row row = continues ? links_[before].next : chains_[bucket(sought)].first; row; row = links_[row].next)
    if (int(row) >= from && cells_.same(cell(row), sought)) return int(row);
  return 0;
}

void CellIndex::add(int row) {
  const Row added = Row(row);
  if (added > chains_.size()) return spread(chains_.size() * 4);
  if (added >= links_.size()) links_.resize(added + 1);
  if (cell(added) == Cells::null) return;  // find() never looks for null
  Chain& chain = chains_[bucket(cell(added))];
  Row previous = chain.last;
  while (previous > added) previous = links_[previous].previous;
  Row& next = previous ? links_[previous].next : chain.first;
  links_[added] = {previous, next};
  (next ? links_[next].previous : chain.last) = added;
  next = added;
}

void CellIndex::remove(int row) {
  if (cell(Row(row)) == Cells::null) return;
  Chain& chain = chains_[bucket(cell(Row(row)))];
  const Links links = links_[Row(row)];
  (links.previous ? links_[links.previous].next : chain.first) = links.next;
  (links.next ? links_[links.next].previous : chain.last) = links.previous;
}
