// One long text for all rows, searched by a pattern compiled once a key.
#include "runtime/datawindow/rows/search_texts.h"

#include <algorithm>
#include <array>

#include "runtime/values/ansi.h"
#include "runtime/values/letters.h"
#include "runtime/values/pattern.h"

namespace {

const QString between_columns = QStringLiteral("ªºª");  // no word reaches over two of them

QChar capital(QChar letter) { return without_accent(letter).toUpper(); }

QString in_capitals(QString text) {
  std::ranges::transform(text, text.begin(), capital);
  return text;
}

const std::array<QChar, 256>& capitals() {
  static const std::array<QChar, 256> capitals = [] {
    std::array<QChar, 256> table;
    for (int byte = 0; byte < 256; ++byte)
      table[std::size_t(byte)] = capital(ansi::character_of(std::uint8_t(byte)));
    return table;
  }();
  return capitals;
}

}  // namespace

SearchTexts::SearchTexts(const RowSet& rows, const std::vector<Name>& names,
                         const std::vector<const Cells*>& columns)
    : names_(names), columns_(columns.size()), slots_(rows.living()), slot_count_(rows.slot_count()) {
  ends_.reserve(slots_.size() * columns_);
  for (const Slot slot : slots_) {
    for (const Cells* cells : columns) {
      if (cells != columns.front()) text_ += between_columns;
      append(*cells, (*cells)[slot]);
      ends_.push_back(text_.size());
    }
  }
}

void SearchTexts::append(const Cells& cells, Cells::Cell cell) {
  if (cell == Cells::null) return;
  if (cells.type().kind != Value::Kind::Text || cells.is_foreign(cell)) {
    text_ += in_capitals(cells.value(cell).text());
    return;
  }
  const std::string_view bytes = cells.bytes(cell);
  const qsizetype start = text_.size();
  text_.resize(start + qsizetype(bytes.size()));
  std::transform(bytes.begin(), bytes.end(), text_.begin() + start,
                 [&table = capitals()](char byte) { return table[std::uint8_t(byte)]; });
}

std::vector<bool> SearchTexts::holding(const QString& words) const {
  QString sought;
  for (const QString& word : words.split(u' ', Qt::SkipEmptyParts)) sought += ".*" + in_capitals(word);
  const Pattern pattern(sought);
  std::vector<bool> marked(slot_count_);
  for (std::size_t cell = 0; cell < ends_.size(); cell += columns_)
    marked[slots_[cell / columns_]] = pattern.found_in(text_of(cell, cell + columns_ - 1));
  return marked;
}

std::vector<bool> SearchTexts::saying(const QString& typed) const {
  const QString sought = in_capitals(typed.trimmed());
  std::vector<bool> marked(slot_count_);
  for (std::size_t cell = 0; !sought.isEmpty() && cell < ends_.size(); ++cell)
    if (text_of(cell, cell) == sought) marked[slots_[cell / columns_]] = true;
  return marked;
}

QStringView SearchTexts::text_of(std::size_t first, std::size_t last) const {
  const bool begins_row = first % columns_ == 0;
  const qsizetype start = (first == 0 ? 0 : ends_[first - 1]) + (begins_row ? 0 : between_columns.size());
  return QStringView(text_).sliced(start, ends_[last] - start);
}
