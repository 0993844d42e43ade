// Reads number formats and writes digits through them.
#include "runtime/values/number_format.h"

#include <algorithm>
#include <array>

#include "runtime/values/reading.h"

namespace {

constexpr int general_places = 8;
// Of a format, so that every number fits in 128 bits and in the space that its digits are written to.
constexpr int most_digits = 40, most_places = 9;

bool is_digit_place(QStringView text) { return text.startsWith(u'#') || text.startsWith(u'0'); }

}  // namespace

NumberFormat::NumberFormat(QStringView format) {
  qsizetype start = 0;
  for (qsizetype i = 0; i <= format.size(); ++i) {
    if (i < format.size() && format[i] == u'\\') {
      ++i;
    } else if (i >= format.size() || format[i] == u';') {
      sections_.emplace_back(format.mid(start, i - start));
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
      int& digits = behind_point ? places : least_digits;
      if (behind_point || c == u'0') digits = std::min(digits + 1, behind_point ? most_places : most_digits);
      if (behind_point && c == u'0') least_places = places;
    } else if (c == u',' && shows_number && is_digit_place(rest)) {
      grouped = true;
    } else if (c == u'.' && !behind_point && is_digit_place(rest)) {
      behind_point = true;
    } else if (rest.startsWith(u"general]", Qt::CaseInsensitive) && c == u'[') {
      shows_number = general = true;
      places = general_places;
      i += 8;
    } else if (rest.startsWith(u"red]", Qt::CaseInsensitive) && c == u'[') {
      colour = 255;
      i += 4;
    } else if (rest.startsWith(u"blue]", Qt::CaseInsensitive) && c == u'[') {
      colour = 255 * 65536;
      i += 5;
    } else {
      percent |= c == u'%';
      if (c == u'\\' && !rest.isEmpty()) ++i;
      (shows_number ? behind : before) += format[i];
    }
  }
  least_digits = std::max(least_digits, 1);
}

NumberFormat::Choice NumberFormat::choose(Decimal::Wide units, int places) const {
  const Digits digits = units < 0 ? -units : units;
  // What is rounded away is zero: -0.004 shows as 0.00.
  const int dropped = places - places_;
  const bool zero = digits == 0 || (dropped > 0 && digits < Digits(power_of_ten(dropped - 1)) * 5);
  if (zero) return {sections_.size() > 2 ? sections_[2] : sections_[0], false};
  if (units > 0) return {sections_[0], false};
  return sections_.size() > 1 ? Choice{sections_[1], false} : Choice{sections_[0], true};
}

void NumberFormat::append(QString& out, Decimal::Wide units, int places) const {
  const auto [section, minus] = choose(units, places);
  if (minus) out += u'-';
  section.append(out, units < 0 ? -units : units, places);
}

void NumberFormat::append_null(QString& out) const {
  if (sections_.size() > 3) sections_[3].append(out, 0, 0);
}

std::optional<quint32> NumberFormat::colour(const Decimal& number) const {
  return choose(number.units(), number.places()).section.colour;
}

namespace {

// Writes digits from the right; `end` is the place behind the last one.
template <class Digits>
QChar* write_digits(QChar* end, Digits digits, int digits_behind_point, int least_places, int least_digits,
                    bool grouped) {
  QChar* at = end;
  for (int place = digits_behind_point; place > 0; --place, digits /= 10)
    if (digits % 10 != 0 || place <= least_places || at != end) *--at = QChar(u'0' + int(digits % 10));
  if (at != end) *--at = u'.';
  for (int count = 0; digits != 0 || count < least_digits; ++count, digits /= 10) {
    if (grouped && count > 0 && count % 3 == 0) *--at = u',';
    *--at = QChar(u'0' + int(digits % 10));
  }
  return at;
}

}  // namespace

void NumberFormat::Section::append(QString& out, Digits digits, int value_places) const {
  if (!before.isEmpty()) out += before;
  if (general) {
    out += write_number(Decimal::scaled(Decimal::Wide(digits), value_places).rounded(general_places));
  } else if (shows_number) {
    if (percent) value_places -= 2;
    if (value_places > places) {
      const Digits kept = digits / Digits(power_of_ten(value_places - places - 1));
      digits = kept / 10 + (kept % 10 >= 5 ? 1 : 0);
    } else if (value_places < places) {
      digits *= Digits(power_of_ten(places - value_places));
    }
    std::array<QChar, 128> space;
    QChar* const end = space.data() + space.size();
    const bool short_one = digits <= ~quint64(0);
    const QChar* start = short_one
                             ? write_digits(end, quint64(digits), places, least_places, least_digits, grouped)
                             : write_digits(end, digits, places, least_places, least_digits, grouped);
    out.append(start, end - start);
  }
  if (!behind.isEmpty()) out += behind;
}
