// What somebody looks for in a field: read from what he types, as the field shows its values, and compared
// alike in the rows at hand and in the database. What a filter finds a query finds, too.
#pragma once

#include <optional>

#include "runtime/datawindow/definition.h"
#include "runtime/values/reading.h"

class Comparison {
 public:
  // By "=", "<>", "<", "<=", ">", ">=", "LIKE" or "NOT LIKE", the last two only in queries: with 1-01-002,
  // 576937K, 15/02, 05/2024, 1,120.00 or (8,250.00). Nothing when it is no value of the field, and `fault`
  // tells the user why. `field` is null where none shows the column.
  static std::optional<Comparison> read(const QString& operation, const QString& typed,
                                        const DrawingObject* field, Value::Kind kind, const DatesMeant& meant,
                                        QString* fault);
  static Comparison with_key(const Value& key);  // letter by letter

  const QString& said() const { return said_; }  // the value as it was understood: "15/02/2024"
  const char* sign() const;                      // a pattern is typed behind "=" or "<>"
  const Value& value() const { return value_; }

  QString in_filter(const QString& field) const;
  QString in_query(const QString& column, const QString& argument) const;  // which stands for the value

 private:
  // A code is found without its dashes and leading zeros, of which a part of it may begin with some; in an
  // order digits count as a number.
  enum class As { Text, Key, Code, PartOfCode, Digits, Number, Date, Day, Month, Time };

  bool excludes() const { return operation_ == "<>" || operation_ == "NOT LIKE"; }
  bool read_number(const DrawingObject* field, QString typed);
  bool read_month(const QString& typed, bool is_of_months, const DatesMeant& meant);
  bool read_code(const TextMask& mask, QString typed);
  void read_text(const QString& typed);
  QString filtered(const QString& field) const;
  QString queried(const QString& column, const QString& argument) const;

  As as_ = As::Text;
  QString operation_, said_;
  Value value_;
  int places_ = -1;  // to which the field is rounded, as one reads it
};

// As many as a format shows, as zeros: "00" of "#,##0.00".
QString shown_places(const Format& format);
// A text as an expression holds it.
QString quoted_text(const QString& text);
