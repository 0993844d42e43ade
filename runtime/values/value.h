// The one value type of the program: a text, number, date, time or date with time, or null.
//
// A comparison with null is always false, even `!=`, and arithmetic with null gives null. So the rules of the
// books need no checks for null: `if (nivel == i)`.
#pragma once

#include <QDateTime>
#include <QString>
#include <concepts>
#include <functional>
#include <iosfwd>
#include <variant>

#include "runtime/values/decimal.h"

template <class T>
concept Whole = std::integral<T>;

class Value {
 public:
  enum class Kind : quint8 { Null, Text, Number, Date, Time, DateTime };

  Value() = default;
  Value(const char* utf8) : data_(QString::fromUtf8(utf8)) {}
  Value(const QString& text) : data_(text) {}
  Value(const Decimal& number);  // null if `number` is undefined, as after a division by zero
  Value(Whole auto number) : data_(Decimal(number)) {}
  Value(QDate date) : data_(date) {}
  Value(QTime time) : data_(time) {}
  Value(const QDateTime& moment) : data_(moment) {}
  Value(double) = delete;  // no amount is ever floating point

  Kind kind() const { return Kind(data_.index()); }
  bool is_null() const { return kind() == Kind::Null; }
  bool is_text() const { return kind() == Kind::Text; }
  bool is_number() const { return kind() == Kind::Number; }
  // True for a number other than 0. This is how `if`, `and` and a filter test a condition.
  bool is_true() const { return is_number() && !std::get<Decimal>(data_).is_zero(); }

  // Converts as everywhere in the program: numbers plain, dates dd/mm/yyyy; null gives "", 0 or 01/01/1900.
  QString text() const;
  Decimal number() const;
  QDate date() const;
  QTime time() const;
  QDateTime moment() const;
  // This value as another kind; null stays null.
  Value as(Kind kind) const;

  operator int() const { return int(number().whole()); }
  operator qint64() const { return number().whole(); }
  explicit operator bool() const = delete;  // use is_null(), is_true() or a comparison

  // Null-safe: two nulls are the same. For keys, caches and tests of "has it changed".
  bool same_as(const Value& other) const { return data_ == other.data_; }

  friend bool operator==(const Value& a, const Value& b) {
    return compare(a, b) == std::partial_ordering::equivalent;
  }
  friend bool operator!=(const Value& a, const Value& b) {
    const auto order = compare(a, b);
    return order != std::partial_ordering::unordered && order != std::partial_ordering::equivalent;
  }
  friend bool operator<(const Value& a, const Value& b) { return compare(a, b) < 0; }
  friend bool operator<=(const Value& a, const Value& b) { return compare(a, b) <= 0; }
  friend bool operator>(const Value& a, const Value& b) { return compare(a, b) > 0; }
  friend bool operator>=(const Value& a, const Value& b) { return compare(a, b) >= 0; }

  // `+` joins texts if one operand is a text. A date plus or minus a number moves by days, and a date minus
  // another gives the days between them.
  friend Value operator+(const Value& a, const Value& b);
  friend Value operator-(const Value& a, const Value& b);
  friend Value operator*(const Value& a, const Value& b);
  friend Value operator/(const Value& a, const Value& b);
  Value operator-() const { return Value(0) - *this; }
  Value& operator+=(const Value& other) { return *this = *this + other; }
  Value& operator-=(const Value& other) { return *this = *this - other; }

  // The same operators with plain numbers and literals, which would otherwise be ambiguous with the built-in
  // ones.
  friend Value operator+(const Value& a, const char* b) { return a + Value(b); }
  friend Value operator+(const char* a, const Value& b) { return Value(a) + b; }
  friend bool operator==(const Value& a, Whole auto b) { return a == Value(b); }
  friend bool operator!=(const Value& a, Whole auto b) { return a != Value(b); }
  friend bool operator<(const Value& a, Whole auto b) { return a < Value(b); }
  friend bool operator<=(const Value& a, Whole auto b) { return a <= Value(b); }
  friend bool operator>(const Value& a, Whole auto b) { return a > Value(b); }
  friend bool operator>=(const Value& a, Whole auto b) { return a >= Value(b); }
  friend bool operator==(Whole auto a, const Value& b) { return Value(a) == b; }
  friend bool operator!=(Whole auto a, const Value& b) { return Value(a) != b; }
  friend bool operator<(Whole auto a, const Value& b) { return Value(a) < b; }
  friend bool operator<=(Whole auto a, const Value& b) { return Value(a) <= b; }
  friend bool operator>(Whole auto a, const Value& b) { return Value(a) > b; }
  friend bool operator>=(Whole auto a, const Value& b) { return Value(a) >= b; }
  friend Value operator+(const Value& a, Whole auto b) { return a + Value(b); }
  friend Value operator-(const Value& a, Whole auto b) { return a - Value(b); }
  friend Value operator*(const Value& a, Whole auto b) { return a * Value(b); }
  friend Value operator/(const Value& a, Whole auto b) { return a / Value(b); }
  friend Value operator+(Whole auto a, const Value& b) { return Value(a) + b; }
  friend Value operator-(Whole auto a, const Value& b) { return Value(a) - b; }
  friend Value operator*(Whole auto a, const Value& b) { return Value(a) * b; }
  friend Value operator/(Whole auto a, const Value& b) { return Value(a) / b; }

  // Prints the value for the message of a failed test: "Caja", 5, 01/05/2024 or null.
  friend std::ostream& operator<<(std::ostream& out, const Value& value);

 private:
  // Unordered when either is null or the two cannot be compared.
  static std::partial_ordering compare(const Value& a, const Value& b);

  std::variant<std::monostate, QString, Decimal, QDate, QTime, QDateTime> data_;
};

size_t qHash(const Value& value, size_t seed = 0);

// Variables of one kind: whatever is assigned is converted to this kind, and null stays null. They start as
// "", 0 and 01/01/1900.
template <Value::Kind K>
class ValueOf : public Value {
 public:
  ValueOf() : Value(Value("").as(K)) {}
  ValueOf(const Value& value) : Value(value.kind() == K ? value : value.as(K)) {}
  template <class T>
  requires(!std::derived_from<std::remove_cvref_t<T>, Value> && std::constructible_from<Value, T>)
      ValueOf(T&& value)
      : ValueOf(Value(std::forward<T>(value))) {}
};

using Text = ValueOf<Value::Kind::Text>;
using Number = ValueOf<Value::Kind::Number>;
using Date = ValueOf<Value::Kind::Date>;
using Time = ValueOf<Value::Kind::Time>;
using DateTime = ValueOf<Value::Kind::DateTime>;

// The order of keys in containers such as std::map, in which null is a key, too, and comes first.
template <>
struct std::less<Value> {
  bool operator()(const Value& a, const Value& b) const { return !b.is_null() && (a.is_null() || a < b); }
};
template <Value::Kind K>
struct std::less<ValueOf<K>> : std::less<Value> {};

// Null, to be assigned or passed where a value is expected.
inline const Value null;
