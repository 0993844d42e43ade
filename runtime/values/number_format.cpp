// Reads number formats, and applies them.
#include "runtime/values/number_format.h"

#include <algorithm>

namespace {

// Splits a number format into sections at its semicolons, and writes a number through the section
// that suits its sign. Each section is read into a text before the digits, a digit style and a
// text behind them. choose() picks the section and tells whether a minus must be added;
// Section::apply() then writes the digits without any sign. colour() uses the same choice, so text
// and colour agree.
constexpr int general_places = 8;
// Limits for a format, so that every number fits in 128 bits and its digits in their buffer.
constexpr int most_digits = 40, most_places = 9;

bool is_digit_place(QStringView text) { return text.startsWith(u'#') || text.startsWith(u'0'); }

}  // namespace

NumberFormat::NumberFormat(QStringView format) {
  qsizetype start = 0;
  // Runs one step past the end to close the last section. So there is at least one section, even
  // for an empty format, and choose() relies on that.
  for (qsizetype i = 0; i <= format.size(); ++i) {
    if (i + 1 < format.size() && format[i] == u'\\') {
      ++i;
    } else if (i >= format.size() || format[i] == u';') {
      sections_.emplace_back(format.mid(start, i - start));
      // A percentage shows two decimals more of the number itself: 0.01 in "0%" is 1%, not zero.
      places_ = std::max(places_, sections_.back().places + (sections_.back().percent ? 2 : 0));
      start = i + 1;
    }
  }
}

NumberFormat::Section::Section(QStringView format) {
  bool behind_point = false;
  for (qsizetype i = 0; i < format.size(); ++i) {
    const QChar c = format[i];
    const QStringView rest = format.mid(i + 1);
    if (c == u'#' || c == u'0') {
      shows_number = true;
      if (behind_point) places = std::min(places + 1, most_places);
      // A `0` makes all decimals up to it obligatory, a `#` only allows one more: "0.0#" has 1 to
      // 2.
      if (behind_point && c == u'0') style.least_places = places;
      if (!behind_point && c == u'0') style.least_digits = std::min(style.least_digits + 1, most_digits);
    } else if (c == u',' && shows_number && is_digit_place(rest)) {
      style.grouped = true;
    } else if (c == u'.' && !behind_point && is_digit_place(rest)) {
      behind_point = true;
    } else if (c == u'[' && read_word(rest.left(rest.indexOf(u']')))) {
      // Moves to the "]"; the loop then steps over it.
      i += rest.indexOf(u']') + 1;
    } else {
      // The sign is also written as text. For "\%", `c` is the backslash, so nothing is
      // multiplied.
      percent |= c == u'%';
      if (c == u'\\' && !rest.isEmpty()) ++i;
      (shows_number ? behind : before) += format[i];
    }
  }
  // Even "#.00" shows a digit before the point: 0.50.
  style.least_digits = std::max(style.least_digits, 1);
}

// Reads a word in brackets. Returns false if it has no meaning.
bool NumberFormat::Section::read_word(QStringView word) {
  const auto is = [word](QStringView known) { return word.compare(known, Qt::CaseInsensitive) == 0; };
  if (is(u"general")) {
    shows_number = true;
    places = general_places;
  } else if (is(u"red")) {
    colour = 255;
  } else if (is(u"blue")) {
    colour = 255 * 65536;
  } else {
    return false;
  }
  return true;
}

NumberFormat::Choice NumberFormat::choose(const Decimal& number) const {
  // A number that is rounded to 0 counts as zero: -0.004 shows as 0.00.
  if (number.rounded(places_).is_zero()) return {sections_.size() > 2 ? sections_[2] : sections_[0], false};
  if (!number.is_negative()) return {sections_[0], false};
  // A second section expresses the sign itself: -5 in "0;(0)" is (5), but in "0" it is -5.
  return sections_.size() > 1 ? Choice{sections_[1], false} : Choice{sections_[0], true};
}

QString NumberFormat::apply(const Decimal& number) const {
  const auto [section, minus] = choose(number);
  QString text = section.apply(number);
  if (minus) text.prepend(u'-');
  return text;
}

QString NumberFormat::apply_to_null() const {
  return sections_.size() > 3 ? sections_[3].apply(0) : QString();
}

std::optional<quint32> NumberFormat::colour(const Decimal& number) const {
  return choose(number).section.colour;
}

QString NumberFormat::Section::apply(const Decimal& number) const {
  QString out = before;
  if (shows_number) {
    const Decimal shown = (percent ? number * 100 : number).rounded(places);
    // Rounding may leave fewer decimals than the format has, so the units are scaled up: 1.5 with
    // 2 places becomes 150.
    const Decimal::Wide units = shown.units() * power_of_ten(places - shown.places());
    append_digits(out, units < 0 ? -units : units, places, style);
  }
  out += behind;
  return out;
}
