// One long text for all rows, searched word by word.
#include "runtime/datawindow/rows/search_texts.h"

#include <algorithm>
#include <array>
#include <optional>

#include "runtime/values/ansi.h"
#include "runtime/values/letters.h"
#include "runtime/values/pattern.h"

namespace {

constexpr QChar between_columns = u'\x1F';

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

bool counts(QChar c) { return c.isLetterOrNumber(); }
bool is_gap(QChar c) { return c == between_columns || c.isSpace(); }
bool is_sign(QChar c) { return !counts(c) && !is_gap(c); }
bool is_digit(QChar c) { return c >= u'0' && c <= u'9'; }

template <typename Passes>
qsizetype skip(QStringView text, qsizetype at, Passes passes) {
  while (at < text.size() && passes(text[at])) ++at;
  return at;
}

qsizetype skip_zeros(QStringView text, qsizetype at) {
  while (at + 1 < text.size() && text[at] == u'0' && is_digit(text[at + 1])) ++at;
  return at;
}

// What somebody typed, read in one way.
class Typed {
 public:
  // Signs belong to its words, as in 1-01-002, or part them: "Z-6" is a series and a number.
  Typed(const QString& typed, bool signs_part_words)
      : all_(in_capitals(typed.trimmed())), signs_part_words_(signs_part_words) {
    bool goes_on = false;
    for (const QChar c : typed) {
      if (counts(c)) {
        if (!goes_on) words_.emplace_back();
        words_.back().letters += capital(c);
        goes_on = true;
      } else if (goes_on && (signs_part_words || is_gap(c))) {
        const QString& letters = words_.back().letters;
        words_.back().is_whole = is_digit(letters.back()) || (signs_part_words && letters.size() == 1);
        goes_on = false;
      }
    }
    for (Word& word : words_) {
      word.zeros = skip_zeros(word.letters, 0);
      word.letters.remove(0, word.zeros);
    }
  }

  std::size_t word_count() const { return words_.size(); }
  // The parts of a code stand within too many others.
  bool stands_in(QStringView text) const {
    return find(text, signs_part_words_ ? Naming::Beginnings : Naming::Within).has_value();
  }

  // Of a text of one or more columns.
  Naming naming(QStringView text) const {
    if (words_.empty()) return naming_by_signs(text);
    if (is_all_of(text)) return {Naming::Equal};
    for (const auto kind : {Naming::Words, Naming::Beginnings, Naming::Within}) {
      const auto found = find(text, kind);
      if (!found) continue;
      const QStringView before = text.first(found->first);
      const auto is_word = [](QChar c) { return counts(c) && c != u'0'; };
      return {kind, std::ranges::any_of(before.sliced(before.lastIndexOf(between_columns) + 1), is_word),
              quint16(text.first(found->last).count(between_columns))};
    }
    return {};
  }

 private:
  struct Word {
    QString letters;  // without signs and the zeros before a number
    qsizetype zeros = 0;
    // A number or, as in "S.A.", a letter behind which he went on: "1 2024" isn't October.
    bool is_whole = false;
  };
  struct Places {
    qsizetype first = -1, last = -1;  // of the words
  };

  // Signs alone are meant as they stand: ##-##.
  Naming naming_by_signs(QStringView text) const {
    if (all_.isEmpty() || !text.startsWith(all_)) return {};
    return {text == all_ ? Naming::Equal : Naming::Beginnings};
  }

  // Behind the word, if it stands here; signs may part its letters.
  static std::optional<qsizetype> end_of(const Word& word, QStringView text, qsizetype at) {
    for (const QChar letter : word.letters) {
      if (at < text.size() && text[at] != letter) at = skip(text, at, is_sign);
      if (at == text.size() || text[at] != letter) return {};
      ++at;
    }
    return at;
  }

  // Where the word begins that has its first letter or, behind zeros, digit here; -1 within one.
  static qsizetype start_of(QStringView text, qsizetype at) {
    if (is_digit(text[at]))
      while (at > 0 && text[at - 1] == u'0') --at;
    return at == 0 || !counts(text[at - 1]) ? at : -1;
  }

  // Whether the word is found here: as a whole one, as the beginning of one, or anyhow.
  static bool is_named(const Word& word, Naming::Kind kind, QStringView text, qsizetype at, qsizetype end) {
    if (kind == Naming::Within) return true;
    const qsizetype start = start_of(text, at);
    if (start < 0) return false;
    if (end == text.size() || !counts(text[end])) return true;
    return kind == Naming::Beginnings && !word.is_whole && at - start >= word.zeros;  // 02 doesn't begin 2024
  }

  std::optional<Places> find(QStringView text, Naming::Kind kind) const {
    Places places;
    qsizetype at = 0;
    for (const Word& word : words_) {
      std::optional<qsizetype> end;
      for (;; ++at) {
        at = text.indexOf(word.letters.front(), at);
        if (at < 0) return {};
        end = end_of(word, text, at);
        if (end && is_named(word, kind, text, at, *end)) break;
      }
      if (places.first < 0) places.first = at;
      places.last = at;
      at = signs_part_words_ ? skip(text, *end, [](QChar c) { return !is_gap(c); }) : *end;
    }
    return places;
  }

  bool is_all_of(QStringView text) const {
    const auto next = [&](qsizetype at) { return skip(text, at, [](QChar c) { return !counts(c); }); };
    qsizetype at = 0;
    for (const Word& word : words_) {
      const auto end = end_of(word, text, skip_zeros(text, next(at)));
      if (!end) return false;
      at = skip(text, *end, is_sign);
      if (at < text.size() && !is_gap(text[at])) return false;
    }
    return next(at) == text.size();
  }

  QString all_;
  std::vector<Word> words_;
  bool signs_part_words_;
};

}  // namespace

SearchTexts::SearchTexts(const RowSet& rows, const std::vector<Name>& names,
                         const std::vector<const Cells*>& columns)
    : names_(names), columns_(columns.size()), slot_count_(rows.slot_count()) {
  if (!columns.empty()) slots_ = rows.living();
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

std::vector<Naming> SearchTexts::namings(const QString& typed, Reach reach) const {
  std::vector<Typed> ways{{typed, false}};
  const bool has_signs = std::ranges::any_of(typed, is_sign);
  if (has_signs && ways.front().word_count() > 0) ways.emplace_back(typed, true);
  QString sought;
  for (const QString& word : typed.split(u' ', Qt::SkipEmptyParts)) sought += ".*" + in_capitals(word);
  const Pattern pattern(sought);

  std::vector<Naming> namings(slot_count_);
  for (std::size_t row = 0; row < slots_.size(); ++row) {
    const std::size_t first = row * columns_, behind = first + columns_;
    const QStringView text = text_of(first, behind - 1);
    Naming& best = namings[slots_[row]];
    for (const Typed& way : ways) {
      if (!way.stands_in(text)) continue;
      for (std::size_t cell = first; cell < behind; ++cell) {
        Naming naming = way.naming(text_of(cell, cell));
        naming.column = quint16(cell - first);
        best = std::min(best, naming);
      }
      if (reach == Reach::AnyColumns && way.word_count() > 1) best = std::min(best, way.naming(text));
    }
    if (reach == Reach::OneColumn && best.kind == Naming::Within) best = {};
    if (reach == Reach::AnyColumns && best.kind == Naming::None && pattern.found_in(text))
      best = {Naming::Within, true, quint16(columns_)};
  }
  return namings;
}

QStringView SearchTexts::text_of(std::size_t first, std::size_t last) const {
  const bool begins_row = first % columns_ == 0;
  const qsizetype start = (first == 0 ? 0 : ends_[first - 1]) + (begins_row ? 0 : 1);
  return QStringView(text_).sliced(start, ends_[last] - start);
}
