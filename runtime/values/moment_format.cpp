// Reads formats of dates and times, and applies them.
#include "runtime/values/moment_format.h"

#include <algorithm>

// Turns a format into a list of pieces once, and writes moments by walking along that list. The
// constructor reads from the left and makes one piece of each AM/PM, run of a known letter or
// single literal character. follows_hour() looks back at the pieces stored so far, so they must be
// added in reading order. An AM/PM anywhere switches all hours of the format to twelve, even those
// before it, because apply() runs after the whole format is read.
MomentFormat::MomentFormat(QStringView format) {
  static constexpr QStringView half_of_day = u"AM/PM";
  static constexpr struct {
    char16_t letter;
    Part part;
    int most_digits;
  } letters[] = {{u'd', Part::Day, 2},  {u'm', Part::Month, 2},  {u'y', Part::Year, 4},
                 {u'h', Part::Hour, 2}, {u's', Part::Second, 2}, {u'f', Part::Fraction, 3}};

  while (!format.isEmpty()) {
    const QChar first = format.front().toLower();
    const auto known = std::find_if(std::begin(letters), std::end(letters),
                                    [&](const auto& known) { return known.letter == first; });
    qsizetype length = 1;
    if (format.startsWith(half_of_day, Qt::CaseInsensitive)) {
      length = half_of_day.size();
      pieces_.push_back({Part::HalfOfDay, 0, {}});
      twelve_hours_ = true;
    } else if (known != std::end(letters)) {
      while (length < format.size() && format[length].toLower() == first) ++length;
      const Part part = known->part == Part::Month && follows_hour() ? Part::Minute : known->part;
      // The whole run is consumed but its width is capped: "yyyyy" is one year of 4 digits.
      pieces_.push_back({part, std::min(int(length), known->most_digits), {}});
    } else {
      // Drops the backslash, so that the character behind it is stored as a literal. A backslash
      // at the very end stands for itself.
      if (first == u'\\' && format.size() > 1) format = format.mid(1);
      pieces_.push_back({Part::Literal, 0, format.front()});
    }
    format = format.mid(length);
  }
}

// Whether an "m" that comes next stands for minutes: it does right behind the hour, or behind the hour and a
// colon. Otherwise it stands for the month.
bool MomentFormat::follows_hour() const {
  auto last = pieces_.rbegin();
  if (last != pieces_.rend() && last->part == Part::Literal && last->literal == u':') ++last;
  return last != pieces_.rend() && last->part == Part::Hour;
}

namespace {

// Fills the buffer from its end, since the last digit comes out first; 7 with 2 digits gives 07.
// Longer numbers aren't cut. `number` mustn't be negative, nor `least_digits` above 12.
void append_padded(QString& out, int number, int least_digits) {
  char16_t digits[12];
  int at = 12;
  for (int count = 0; number != 0 || count < least_digits; ++count, number /= 10)
    digits[--at] = char16_t(u'0' + number % 10);
  out.append(reinterpret_cast<const QChar*>(digits + at), 12 - at);
}

}  // namespace

QString MomentFormat::apply(const Value& moment) const {
  QString out;
  int year, month, day;
  moment.date().getDate(&year, &month, &day);
  const QTime time = moment.time();
  // Maps 0 to 12 and 13 to 1: (13 + 11) % 12 + 1 = 1.
  const int hour = twelve_hours_ ? (time.hour() + 11) % 12 + 1 : time.hour();
  // Indexed by the digits to write, 1 to 3. 250 ms shows as 2, 25 or 250: cut, not rounded.
  constexpr int fraction_unit[] = {1000, 100, 10, 1};

  for (const auto& [part, digits, literal] : pieces_) {
    if (part == Part::Literal) out += literal;
    if (part == Part::Day) append_padded(out, day, digits);
    if (part == Part::Month) append_padded(out, month, digits);
    if (part == Part::Year) append_padded(out, digits > 2 ? year : year % 100, digits);
    if (part == Part::Hour) append_padded(out, hour, digits);
    if (part == Part::Minute) append_padded(out, time.minute(), digits);
    if (part == Part::Second) append_padded(out, time.second(), digits);
    if (part == Part::Fraction) append_padded(out, time.msec() / fraction_unit[digits], digits);
    if (part == Part::HalfOfDay) out += time.hour() < 12 ? u"AM" : u"PM";
  }
  return out;
}
