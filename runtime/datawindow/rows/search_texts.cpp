// One long text for all rows, searched by a pattern compiled once a key.
#include "runtime/datawindow/rows/search_texts.h"

#include <algorithm>
#include <array>

#include "runtime/values/ansi.h"
#include "runtime/values/pattern.h"

namespace {

const QString between_columns = QStringLiteral("ªºª");  // no word reaches over two of them

// Without its accent: "compania" finds "Compañía".
QChar capital(QChar letter) {
  const bool is_accented = letter.decompositionTag() == QChar::Canonical;
  return (is_accented ? letter.decomposition().front() : letter).toUpper();
}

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
    : names_(names), slots_(rows.living()), slot_count_(rows.slot_count()) {
  ends_.reserve(slots_.size());
  for (const Slot slot : slots_) {
    for (const Cells* cells : columns) {
      if (cells != columns.front()) text_ += between_columns;
      append(*cells, (*cells)[slot]);
    }
    ends_.push_back(std::size_t(text_.size()));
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
  return marked([&](QStringView text) { return pattern.found_in(text); });
}

std::vector<bool> SearchTexts::saying(const QString& typed) const {
  const QString sought = in_capitals(typed.trimmed());
  if (sought.isEmpty()) return std::vector<bool>(slot_count_);
  return marked([&](QStringView text) {
    return text.contains(sought) && text.split(between_columns).contains(sought);
  });
}

std::vector<bool> SearchTexts::marked(const std::function<bool(QStringView)>& suits) const {
  std::vector<bool> marked(slot_count_);
  std::size_t start = 0;
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    marked[slots_[i]] = suits(QStringView(text_).mid(qsizetype(start), qsizetype(ends_[i] - start)));
    start = ends_[i];
  }
  return marked;
}
