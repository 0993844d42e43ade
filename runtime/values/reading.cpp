// Reads numbers, dates and times from text in the program's fixed forms.
#include "runtime/values/reading.h"

#include <QList>
#include <algorithm>

#include "runtime/values/digits.h"

namespace {

// Reads numbers, dates and times from text, and writes numbers back. The readers return nothing if
// any part of the text doesn't fit, rather than a partial result. Dates come in two layers: the
// reader with a DatesMeant splits short input and fills in the missing month and year, then hands
// the completed text to the strict reader, which does all the checking. read_moment() joins the
// strict date reader with read_time().
std::optional<int> read_whole(QStringView text, int most_digits) {
  if (text.isEmpty() || text.size() > most_digits) return std::nullopt;
  int number = 0;
  for (QChar c : text) {
    if (c < u'0' || c > u'9') return std::nullopt;
    number = number * 10 + (c.unicode() - '0');
  }
  return number;
}

}  // namespace

std::optional<Decimal> read_number(QStringView text) {
  text = text.trimmed();
  const bool negative = text.startsWith(u'-');
  if (negative || text.startsWith(u'+')) text = text.mid(1);

  // Refuses 1234,500 and 0,500: the comma is meant as a decimal point there, not for thousands.
  const auto first_comma = text.indexOf(u',');
  if (first_comma == 0 || first_comma > 3 || (first_comma > 0 && text.startsWith(u'0'))) return std::nullopt;

  Decimal::Wide units = 0;
  // `places` is -1 until the point is read, and `since_comma` is -1 until a comma is; from then on
  // they count the digits behind it.
  int digits = 0, places = -1, since_comma = -1;
  for (QChar c : text) {
    if (c >= u'0' && c <= u'9') {
      // Refuses a 29th digit before the units can overflow. Leading zeros before the point aren't
      // counted, decimals are.
      if (digits == 28) return std::nullopt;
      units = units * 10 + (c.unicode() - '0');
      digits += units != 0 || places >= 0;
      if (places >= 0)
        ++places;
      else if (since_comma >= 0)
        ++since_comma;
    } else if (c == u',' && places < 0 && since_comma != 0 && (since_comma < 0 || since_comma == 3)) {
      // A further comma or the point is accepted only after exactly three digits: 1,234.5 gives
      // 12345 units with 1 place, while 1,23.4 is refused.
      since_comma = 0;
    } else if (c == u'.' && places < 0 && (since_comma < 0 || since_comma == 3)) {
      places = 0;
    } else {
      return std::nullopt;
    }
  }
  // Only digits, commas and one point can be left here, and a leading comma was refused above. So
  // a length above that of the point proves a digit: ".5" and "5." pass, "." doesn't.
  const bool any_digit = text.size() > (places >= 0 ? 1 : 0);
  if (!any_digit || (places < 0 && since_comma >= 0 && since_comma != 3)) return std::nullopt;
  return Decimal::scaled(negative ? -units : units, std::max(places, 0));
}

std::optional<QDate> read_date(QStringView text) {
  const QList<QStringView> parts = text.trimmed().split(u'/');
  if (parts.size() != 3) return std::nullopt;
  const auto day = read_whole(parts[0], 2), month = read_whole(parts[1], 2);
  auto year = read_whole(parts[2], 4);
  if (!day || !month || !year || parts[2].size() == 3 || parts[2].size() == 1) return std::nullopt;
  // Two-digit years run from 1950 to 2049: 49 is 2049, 50 is 1950.
  if (parts[2].size() == 2) year = *year + (*year < 50 ? 2000 : 1900);
  const QDate date(*year, *month, *day);
  return date.isValid() ? std::optional(date) : std::nullopt;
}

// Counts calendar months and ignores the days: 31 January to 1 February is 1. The result is
// negative if `to` lies in an earlier month.
int months_between(QDate from, QDate to) {
  return 12 * (to.year() - from.year()) + to.month() - from.month();
}

DatesMeant DatesMeant::up_to(QDate month) {
  return {month, QDate(month.year(), month.month(), month.daysInMonth())};
}

// Gives the latest year in which this day isn't after `last`. If that is 31/03/2024, 15/02 belongs
// to 2024 and 01/04 to 2023.
int DatesMeant::year_of(int month_of_year, int day) const {
  return last.year() - (std::pair(month_of_year, day) > std::pair(last.month(), last.day()) ? 1 : 0);
}

// "ma" fits March and May of every year. Those in the right year come first, then those before, and of these,
// the one nearest to `month`.
std::size_t DatesMeant::choose(const std::vector<QDate>& months) const {
  // Needs at least one month in the list.
  const auto [first, latest] = std::ranges::minmax(months);
  // If all the months lie within one year, the year is taken as settled and only nearness counts.
  const bool has_year = latest < first.addYears(1);
  const auto rank = [&](QDate date) {
    const bool is_other_year = !has_year && in_its_year(date) != date;
    // Tuples compare from the left, and false comes before true, so nearness decides only between
    // dates that are equal in the first two. On a tie the earlier entry in the list wins.
    return std::tuple(is_other_year, is_other_year && date > last, std::abs(months_between(month, date)));
  };
  return std::size_t(std::ranges::min_element(months, {}, rank) - months.begin());
}

std::optional<QDate> read_date(QStringView text, const DatesMeant& meant) {
  QStringList parts{""};
  for (const QChar c : text.trimmed()) {
    const bool parts_them = c == u'/' || c == u'-' || c == u'.';
    // Two digits complete a day or month, so separators may be left out: 150324 is split into 15,
    // 03 and 24. The third part takes all the rest.
    if (parts_them || (parts.size() < 3 && parts.back().size() == 2)) parts += "";
    if (!parts_them) parts.back() += c;
  }
  // A separator typed last, as in "15/", begins no new part.
  if (parts.size() > 1 && parts.back().isEmpty()) parts.removeLast();
  // A day alone gets both month and year here, so the next line applies only to a day with a
  // month.
  if (parts.size() == 1) parts << QString::number(meant.month.month()) << QString::number(meant.month.year());
  // toInt() gives 0 for a part that is no number; the strict reader below still refuses such a
  // part.
  if (parts.size() == 2) parts += QString::number(meant.year_of(parts[1].toInt(), parts[0].toInt()));
  return read_date(QStringView(parts.join(u'/')));
}

std::optional<QTime> read_time(QStringView text) {
  text = text.trimmed();
  int milliseconds = 0;
  if (const auto point = text.indexOf(u'.'); point >= 0) {
    const auto fraction = read_whole(text.mid(point + 1), 3);
    if (!fraction) return std::nullopt;
    milliseconds = *fraction;
    // Digits behind the point are a fraction, not a count: .5 is 500 ms and .05 is 50 ms.
    for (auto length = text.size() - point - 1; length < 3; ++length) milliseconds *= 10;
    text = text.left(point);
  }
  const QList<QStringView> parts = text.split(u':');
  if (parts.size() < 2 || parts.size() > 3) return std::nullopt;
  const auto hour = read_whole(parts[0], 2), minute = read_whole(parts[1], 2);
  // Missing seconds count as 0, but unreadable ones refuse the whole time.
  const auto second = parts.size() == 3 ? read_whole(parts[2], 2) : std::optional(0);
  if (!hour || !minute || !second) return std::nullopt;
  const QTime time(*hour, *minute, *second, milliseconds);
  return time.isValid() ? std::optional(time) : std::nullopt;
}

std::optional<QDateTime> read_moment(QStringView text) {
  text = text.trimmed();
  const auto blank = text.indexOf(u' ');
  const auto date = read_date(blank < 0 ? text : text.left(blank));
  // A date without a time means midnight. read_time() trims its text, so several blanks between
  // the two do no harm.
  const auto time = blank < 0 ? std::optional(QTime(0, 0)) : read_time(text.mid(blank + 1));
  if (!date || !time) return std::nullopt;
  return QDateTime(*date, *time, Qt::UTC);
}

QString write_number(const Decimal& number) {
  QString text;
  if (number.is_negative()) text += u'-';
  const Decimal::Wide units = number.units();
  // The sign is already written, so the digits are taken from the absolute value.
  append_digits(text, units < 0 ? -units : units, number.places(), {});
  return text;
}
