// Joins the texts of all rows into one, and searches it word by word.
#include "runtime/datawindow/rows/search_texts.h"

#include <algorithm>
#include <array>
#include <optional>

#include "runtime/values/ansi.h"
#include "runtime/values/letters.h"
#include "runtime/values/pattern.h"

namespace {

constexpr QChar between_columns = u'\x1F';
constexpr MatchRating held{MatchRating::Within, true, 0xFFFF};  // the worst match: somewhere in the row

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
bool is_no_letter(QChar c) { return !counts(c); }
bool is_gap(QChar c) { return c == between_columns || c.isSpace(); }
bool is_sign(QChar c) { return !counts(c) && !is_gap(c); }
bool is_digit(QChar c) { return c >= u'0' && c <= u'9'; }
// Whether the text is an amount below 0, written as -1,120.00 or (1,120.00).
bool is_negative(QStringView text) {
  return text.size() > 1 && is_digit(text[1]) &&
         (text[0] == u'-' || (text[0] == u'(' && text.back() == u')'));
}

template <typename Passes>
qsizetype skip(QStringView text, qsizetype at, Passes passes) {
  while (at < text.size() && passes(text[at])) ++at;
  return at;
}

qsizetype skip_zeros(QStringView text, qsizetype at) {
  while (at + 1 < text.size() && text[at] == u'0' && is_digit(text[at + 1])) ++at;
  return at;
}

}  // namespace

// A typed text, split into words in one of three ways.
class SearchTexts::Typed {
 public:
  // WithSigns: signs belong to a word, as in 1-01-002. InParts: signs separate words, because "Z-6" may be a
  // series and a number. WithoutBlanks: all is one word, so that "zona10" finds "Zona 10", and "1 01 002"
  // finds the code 101002.
  enum class Way { WithSigns, InParts, WithoutBlanks };
  Typed(const QString& typed, Way way) : all_(in_capitals(typed.trimmed())), way_(way) {
    bool goes_on = false;
    for (const QChar c : typed) {
      if (counts(c)) {
        if (!goes_on) words_.emplace_back();
        words_.back().letters += capital(c);
        words_.back().is_whole = false;
        goes_on = true;
      } else if (goes_on && (way == Way::InParts || is_gap(c))) {
        const QString& letters = words_.back().letters;
        words_.back().is_whole = is_digit(letters.back()) || (way == Way::InParts && letters.size() == 1);
        goes_on = way == Way::WithoutBlanks;
      }
    }
    for (Word& word : words_) {
      word.zeros = skip_zeros(word.letters, 0);
      word.letters.remove(0, word.zeros);
    }
  }

  std::size_t word_count() const { return words_.size(); }
  // Whether the last typed word is complete: a number, or letters with a sign behind them, as in "s.a.". Then
  // columns that begin with a longer word match less well, such as 71 for 7, or "Salazar" for "s.a.".
  bool is_finished() const { return is_digit(words_.back().letters.back()) || is_sign(all_.back()); }
  // Whether the row contains the typed words. Only WithSigns also finds them inside longer words: InParts
  // would find the 6 of "Z-6" in too many rows. If the user has typed only signs, the row must contain these.
  bool is_found_in(QStringView text) const {
    if (words_.empty()) return text.contains(all_);
    return find(text, way_ == Way::WithSigns ? MatchRating::Within : MatchRating::Beginnings).has_value();
  }

  // Rates the match in the text of one or more columns. Kinds worse than `worst` aren't looked for.
  MatchRating rating(QStringView text, MatchRating::Kind worst) const {
    if (words_.empty()) return rating_by_signs(text);
    const bool begins = begins_column(text), has_other_sign = is_negative(text) != is_negative(all_);
    if (begins && is_all_of(text)) return {MatchRating::Equal, has_other_sign};
    for (const auto kind : {MatchRating::FirstWords, MatchRating::FirstBeginnings, MatchRating::Words,
                            MatchRating::Beginnings, MatchRating::Within}) {
      if (kind > worst) break;
      if (is_first(kind) && !begins) continue;
      if (kind == MatchRating::FirstBeginnings && is_finished()) continue;
      const auto found = find(text, kind);
      if (!found) continue;
      return {kind, has_other_sign || is_later(text.first(found->first)),
              quint16(std::ranges::count(text.first(found->last), between_columns))};
    }
    return {};
  }

 private:
  struct Word {
    QString letters;  // the typed word without signs and leading zeros
    qsizetype zeros = 0;
    // Whether the typed word finds only whole words: a number or a single letter, if more is typed behind it.
    // In a drop-down list, "1 2024" finds 01/2024, not 10/2024.
    bool is_whole = false;
  };
  struct Places {
    qsizetype first = -1, last = -1;  // where the first and last word begin
  };

  // If the user has typed only signs, such as ##-##, the column must begin with exactly these.
  MatchRating rating_by_signs(QStringView text) const {
    if (all_.isEmpty() || !text.startsWith(all_)) return {};
    return {text == all_ ? MatchRating::Equal : MatchRating::Beginnings};
  }

  // Whether the column has anything but signs and zeros before the match.
  static bool is_later(QStringView before) {
    for (auto c = before.rbegin(); c != before.rend() && *c != between_columns; ++c)
      if (counts(*c) && *c != u'0') return true;
    return false;
  }

  // If the word begins at `at` in `text`, returns where it ends. Skips signs between its letters, and for
  // WithoutBlanks also blanks, but not between digits.
  std::optional<qsizetype> end_of(const Word& word, QStringView text, qsizetype at) const {
    for (const QChar letter : word.letters) {
      if (at < text.size() && text[at] != letter) {
        const bool is_number = at > 0 && is_digit(text[at - 1]) && is_digit(letter);
        const bool skips_blanks = way_ == Way::WithoutBlanks && !is_number;
        at = skip(text, at, [&](QChar c) { return is_sign(c) || (skips_blanks && c.isSpace()); });
      }
      if (at == text.size() || text[at] != letter) return {};
      ++at;
    }
    return at;
  }

  // Returns where the word at `at` begins, with its leading zeros; -1 if `at` is inside a word.
  static qsizetype start_of(QStringView text, qsizetype at) {
    if (is_digit(text[at]))
      while (at > 0 && text[at - 1] == u'0') --at;
    return at == 0 || !counts(text[at - 1]) ? at : -1;
  }

  static bool is_first(MatchRating::Kind kind) {
    return kind == MatchRating::FirstWords || kind == MatchRating::FirstBeginnings;
  }
  static bool is_of_words(MatchRating::Kind kind) {
    return kind == MatchRating::FirstWords || kind == MatchRating::Words;
  }

  // Whether the typed word, found from `at` to `end`, matches as `kind` requires: as a whole word, as the
  // beginning of a word, or anywhere.
  static bool is_named(const Word& word, MatchRating::Kind kind, QStringView text, qsizetype at,
                       qsizetype end) {
    if (kind == MatchRating::Within) return true;
    const qsizetype start = start_of(text, at);
    if (start < 0) return false;
    if (end == text.size() || !counts(text[end])) return true;
    // Leading zeros that the user has typed must be in the text, too: "02" doesn't find 2024.
    return !is_of_words(kind) && !word.is_whole && at - start >= word.zeros;
  }

  // Whether a column begins with the first typed word. This check is quick, because most columns differ in
  // the first letter.
  bool begins_column(QStringView text) const {
    for (qsizetype at = 0;; ++at) {
      if (end_of(words_.front(), text, skip_zeros(text, skip(text, at, is_no_letter)))) return true;
      at = text.indexOf(between_columns, at);
      if (at < 0) return false;
    }
  }

  std::optional<Places> find(QStringView text, MatchRating::Kind kind) const {
    Places places;
    qsizetype at = 0, behind = 0;  // `behind`: where the previous word ends
    for (const Word& word : words_) {
      std::optional<qsizetype> end;
      for (;; ++at) {
        at = text.indexOf(word.letters.front(), at);
        if (at < 0) return {};
        if (is_first(kind) && is_later(text.sliced(behind, at - behind))) continue;
        end = end_of(word, text, at);
        if (end && is_named(word, kind, text, at, *end)) break;
      }
      if (places.first < 0) places.first = at;
      places.last = at;
      behind = *end;
      at = way_ == Way::InParts ? skip(text, *end, [](QChar c) { return !is_gap(c); }) : *end;
    }
    return places;
  }

  bool is_all_of(QStringView text) const {
    const auto next = [&](qsizetype at) { return skip(text, at, is_no_letter); };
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
  Way way_;
};

SearchTexts::SearchTexts(const RowSet& rows, const std::vector<Name>& names,
                         const std::vector<const Cells*>& columns)
    : names_(names), columns_(columns.size()), slot_count_(rows.slot_count()) {
  if (!columns.empty()) slots_ = rows.shown_and_hidden();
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

std::vector<MatchRating> SearchTexts::ratings(const QString& typed, Reach reach) const {
  std::vector<MatchRating> ratings(slot_count_);
  std::vector<Typed> ways{{typed, Typed::Way::WithSigns}};
  const bool has_words = ways.front().word_count() > 0, has_signs = std::ranges::any_of(typed, is_sign);
  if (has_words && has_signs) ways.emplace_back(typed, Typed::Way::InParts);
  find_named(ways, reach, ratings);
  const auto begins_so = [](const MatchRating& rating) { return rating.kind < MatchRating::Within; };
  if (has_words && std::ranges::none_of(ratings, begins_so))
    find_named({{typed, Typed::Way::WithoutBlanks}}, reach, ratings);
  if (reach == Reach::AnyColumns && (has_signs || !has_words)) find_matching(typed, ratings);
  return ratings;
}

void SearchTexts::find_named(const std::vector<Typed>& ways, Reach reach,
                             std::vector<MatchRating>& ratings) const {
  // With AnyColumns, the caller needs the best match, and whether the other rows match at all. So once a row
  // matches well, the next rows aren't checked for worse kinds.
  MatchRating::Kind worst = reach == Reach::OneColumn ? MatchRating::Beginnings : MatchRating::Within;
  for (std::size_t row = 0; row < slots_.size(); ++row) {
    const std::size_t first = row * columns_, behind = first + columns_;
    const QStringView text = text_of(first, behind - 1);
    MatchRating& best = ratings[slots_[row]];
    for (const Typed& way : ways) {
      if (!way.is_found_in(text)) continue;
      if (reach == Reach::AnyColumns) best = std::min(best, held);
      for (std::size_t cell = first; cell < behind; ++cell) {
        MatchRating rating = way.rating(text_of(cell, cell), worst);
        rating.column = quint16(cell - first);
        best = std::min(best, rating);
      }
      if (reach == Reach::AnyColumns && way.word_count() > 1) best = std::min(best, way.rating(text, worst));
    }
    if (reach == Reach::AnyColumns) worst = std::min(worst, best.kind);
  }
}

// Takes the typed text as a pattern; see runtime/values/pattern.h.
void SearchTexts::find_matching(const QString& typed, std::vector<MatchRating>& ratings) const {
  QString sought;
  for (const QString& word : typed.split(u' ', Qt::SkipEmptyParts)) sought += ".*" + in_capitals(word);
  const Pattern pattern(sought);
  for (std::size_t row = 0; row < slots_.size(); ++row)
    if (MatchRating& rating = ratings[slots_[row]];
        rating.kind == MatchRating::None &&
        pattern.found_in(text_of(row * columns_, (row + 1) * columns_ - 1)))
      rating = held;
}

QStringView SearchTexts::text_of(std::size_t first, std::size_t last) const {
  const bool begins_row = first % columns_ == 0;
  const qsizetype start = (first == 0 ? 0 : ends_[first - 1]) + (begins_row ? 0 : 1);
  return QStringView(text_).sliced(start, ends_[last] - start);
}
