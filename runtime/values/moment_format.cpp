// Reads formats of dates and times, and writes moments through them.
#include "runtime/values/moment_format.h"

#include <algorithm>

MomentFormat::MomentFormat(QStringView format) {
  static constexpr QStringView half_of_day = u"AM/PM";
  for (qsizetype i = 0; i < format.size();) {
    const QChar letter = format[i].toLower();
    qsizetype end = i + 1;
    while (end < format.size() && format[end].toLower() == letter) ++end;
    const int count = int(end - i);

    const auto add = [&](Part part, int digits) {
      pieces_.push_back({part, digits, {}});
      i = end;
    };
    if (format.mid(i).startsWith(half_of_day, Qt::CaseInsensitive)) {
      end = i + half_of_day.size();
      add(Part::HalfOfDay, 0);
      twelve_hours_ = true;
    } else if (letter == u'd') {
      add(Part::Day, count);
    } else if (letter == u'm') {
      add(follows_hour() ? Part::Minute : Part::Month, count);
    } else if (letter == u'y') {
      add(Part::Year, count);
    } else if (letter == u'h') {
      add(Part::Hour, count);
    } else if (letter == u's') {
      add(Part::Second, count);
    } else if (letter == u'f') {
      add(Part::Fraction, count);
    } else {
      if (letter == u'\\' && i + 1 < format.size()) ++i;
      pieces_.push_back({Part::Literal, 0, format[i++]});
    }
  }
}

// "m" stands for minutes right behind the hour, or behind the hour and a colon.
bool MomentFormat::follows_hour() const {
  auto last = pieces_.rbegin();
  if (last != pieces_.rend() && last->part == Part::Literal && last->literal == u':') ++last;
  return last != pieces_.rend() && last->part == Part::Hour;
}

void MomentFormat::append(QString& out, const Value& moment) const {
  const QDate date = moment.date();
  const QTime time = moment.time();
  const auto write = [&out](int number, int least_digits) {
    char16_t digits[12];
    int at = 12;
    for (int count = 0; number != 0 || count < std::min(least_digits, 4); ++count, number /= 10)
      digits[--at] = char16_t(u'0' + number % 10);
    out.append(reinterpret_cast<const QChar*>(digits + at), 12 - at);
  };
  for (const Piece& piece : pieces_) {
    switch (piece.part) {
      case Part::Literal:
        out += piece.literal;
        break;
      case Part::Day:
        write(date.day(), piece.digits);
        break;
      case Part::Month:
        write(date.month(), piece.digits);
        break;
      case Part::Year:
        piece.digits > 2 ? write(date.year(), 4) : write(date.year() % 100, 2);
        break;
      case Part::Hour:
        write(twelve_hours_ ? (time.hour() + 11) % 12 + 1 : time.hour(), piece.digits);
        break;
      case Part::Minute:
        write(time.minute(), piece.digits);
        break;
      case Part::Second:
        write(time.second(), piece.digits);
        break;
      case Part::Fraction: {
        const int digits = std::min(piece.digits, 3);
        write(digits == 3 ? time.msec() : digits == 2 ? time.msec() / 10 : time.msec() / 100, digits);
        break;
      }
      case Part::HalfOfDay:
        out += time.hour() < 12 ? u"AM" : u"PM";
        break;
    }
  }
}
