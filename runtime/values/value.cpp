// Conversions, comparisons and arithmetic of values.
#include "runtime/values/value.h"

#include <ostream>

#include "runtime/values/reading.h"

namespace {

// Stands in for whatever has no date: moment() gives it for null, a number, a time or an
// unreadable text. It is in UTC, as are the dates that moment() converts, so both count
// milliseconds on the same scale.
QDateTime empty_moment() { return QDateTime(empty_date, QTime(0, 0), Qt::UTC); }

bool is_moment(Value::Kind kind) { return kind == Value::Kind::Date || kind == Value::Kind::DateTime; }

}  // namespace

// An undefined number leaves `data_` at its first alternative, which is Null. The arithmetic
// operators rely on this, since their Decimal results come back through this constructor.
Value::Value(const Decimal& number) {
  if (number.is_defined()) data_ = number;
}

QString Value::text() const {
  switch (kind()) {
    case Kind::Null: return QString("");
    case Kind::Text: return std::get<QString>(data_);
    case Kind::Number: return write_number(std::get<Decimal>(data_));
    case Kind::Date: return std::get<QDate>(data_).toString(u"dd/MM/yyyy");
    case Kind::Time: return std::get<QTime>(data_).toString(u"HH:mm:ss");
    case Kind::DateTime: return std::get<QDateTime>(data_).toString(u"dd/MM/yyyy HH:mm:ss");
  }
  return {};
}

// A text that is no number counts as 0, and so do dates and times: "1,234.50" gives 1234.5, "Caja"
// gives 0.
Decimal Value::number() const {
  if (is_number()) return std::get<Decimal>(data_);
  return is_text() ? read_number(std::get<QString>(data_)).value_or(Decimal(0)) : Decimal(0);
}

QDate Value::date() const {
  switch (kind()) {
    case Kind::Date: return std::get<QDate>(data_);
    case Kind::DateTime: return std::get<QDateTime>(data_).date();
    // Reads the text as a moment, so that a date followed by a time is accepted too; the time is
    // then dropped.
    case Kind::Text: return read_moment(std::get<QString>(data_)).value_or(empty_moment()).date();
    default: return empty_date;
  }
}

QTime Value::time() const {
  switch (kind()) {
    case Kind::Time: return std::get<QTime>(data_);
    case Kind::DateTime: return std::get<QDateTime>(data_).time();
    case Kind::Text: return read_time(std::get<QString>(data_)).value_or(QTime(0, 0));
    default: return QTime(0, 0);
  }
}

QDateTime Value::moment() const {
  switch (kind()) {
    case Kind::DateTime: return std::get<QDateTime>(data_);
    case Kind::Date: return QDateTime(std::get<QDate>(data_), QTime(0, 0), Qt::UTC);
    case Kind::Text: return read_moment(std::get<QString>(data_)).value_or(empty_moment());
    default: return empty_moment();
  }
}

// The first test keeps null from turning into "", 0 or 01/01/1900, which the conversions below
// would give.
Value Value::as(Kind wanted) const {
  if (is_null() || kind() == wanted) return *this;
  switch (wanted) {
    case Kind::Null: return {};
    case Kind::Text: return text();
    case Kind::Number: return number();
    case Kind::Date: return date();
    case Kind::Time: return time();
    case Kind::DateTime: return moment();
  }
  return {};
}

// All comparison operators rest on this. The kinds decide how: "10" is less than "9" as two texts,
// but "10" is greater than the number 9.
std::partial_ordering Value::compare(const Value& a, const Value& b) {
  if (a.is_null() || b.is_null()) return std::partial_ordering::unordered;
  if (a.kind() == b.kind()) {
    switch (a.kind()) {
      case Kind::Text: return std::get<QString>(a.data_).compare(std::get<QString>(b.data_)) <=> 0;
      case Kind::Number: return std::get<Decimal>(a.data_) <=> std::get<Decimal>(b.data_);
      case Kind::Date:
        return std::get<QDate>(a.data_).toJulianDay() <=> std::get<QDate>(b.data_).toJulianDay();
      case Kind::Time: return a.time().msecsSinceStartOfDay() <=> b.time().msecsSinceStartOfDay();
      default: return a.moment().toMSecsSinceEpoch() <=> b.moment().toMSecsSinceEpoch();
    }
  }
  // The other operand becomes a moment too, and a date counts as its midnight. So 05/01/2024
  // equals 05/01/2024 00:00:00 but is less than 05/01/2024 00:00:01.
  if (is_moment(a.kind()) || is_moment(b.kind()))
    return a.moment().toMSecsSinceEpoch() <=> b.moment().toMSecsSinceEpoch();
  // If a text is a number, it is compared with numbers as one: '5' = 5.
  if (a.is_number() && b.is_text())
    if (const auto number = read_number(std::get<QString>(b.data_)))
      return std::get<Decimal>(a.data_) <=> *number;
  // The number read from `a` stays on the left; swapped operands would reverse the order.
  if (b.is_number() && a.is_text())
    if (const auto number = read_number(std::get<QString>(a.data_)))
      return *number <=> std::get<Decimal>(b.data_);
  // Left are pairs such as a number with a text that is no number: 10 and "Caja" compare as "10"
  // and "Caja".
  return a.text().compare(b.text()) <=> 0;
}

std::ostream& operator<<(std::ostream& out, const Value& value) {
  const std::string text = value.text().toStdString();
  return out << (value.is_null() ? "null" : value.is_text() ? '"' + text + '"' : text);
}

Value operator+(const Value& a, const Value& b) {
  if (a.is_null() || b.is_null()) return {};
  // Comes before the date cases, so a text plus a date joins them: "Caja " + 05/01/2024 gives
  // "Caja 05/01/2024".
  if (a.is_text() || b.is_text()) return a.text() + b.text();
  if (a.kind() == Value::Kind::Date && b.is_number()) return a.date().addDays(b.number().whole());
  if (a.kind() == Value::Kind::DateTime && b.is_number()) return a.moment().addDays(b.number().whole());
  return a.number() + b.number();
}

Value operator-(const Value& a, const Value& b) {
  if (a.is_null() || b.is_null()) return {};
  // Counts calendar days and ignores the time of day: 02/01/2024 00:05 minus 01/01/2024 23:55 is
  // 1. The result is positive if `a` is later.
  if (is_moment(a.kind()) && is_moment(b.kind())) return b.date().daysTo(a.date());
  if (a.kind() == Value::Kind::Date && b.is_number()) return a.date().addDays(-b.number().whole());
  if (a.kind() == Value::Kind::DateTime && b.is_number()) return a.moment().addDays(-b.number().whole());
  return a.number() - b.number();
}

Value operator*(const Value& a, const Value& b) {
  if (a.is_null() || b.is_null()) return {};
  return a.number() * b.number();
}

Value operator/(const Value& a, const Value& b) {
  if (a.is_null() || b.is_null()) return {};
  // A divisor that converts to 0, such as the text "Caja", makes the result null.
  return a.number() / b.number();
}

// Values that same_as() finds equal must get equal hashes, or a QHash would miss them. Different
// values may share one: times that differ only in milliseconds have the same text, and the
// comparison of keys then tells them apart.
size_t qHash(const Value& value, size_t seed) {
  switch (value.kind()) {
    case Value::Kind::Null: return seed;
    // 1 and 1.00 are the same number.
    case Value::Kind::Number: {
      const Decimal number = value.number().trimmed();
      return qHashMulti(seed, quint64(number.units()), number.places());
    }
    case Value::Kind::Date: return qHash(value.date().toJulianDay(), seed);
    case Value::Kind::DateTime: return qHash(value.moment().toMSecsSinceEpoch(), seed);
    default: return qHash(value.text(), seed);
  }
}
