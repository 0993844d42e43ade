// A condition by which the user searches a field, such as "> 15/02/2024". He types values as the field shows
// them. The condition finds the same rows in a filter and in a query.
#pragma once

#include <optional>

#include "runtime/datawindow/definition.h"
#include "runtime/values/reading.h"

class Comparison {
 public:
  // `operation` is "=", "<>", "<", "<=", ">", ">=" or, only for queries, "LIKE" or "NOT LIKE". `typed` is a
  // value like 1-01-002, 576937K, 15/02, 05/2024, 1,120.00 or (8,250.00). Returns nothing if the field can't
  // hold it, and `fault` tells the user why. `field` is null if no object shows the column.
  static std::optional<Comparison> read(const QString& operation, const QString& typed,
                                        const DrawingObject* field, Value::Kind kind, const DatesMeant& meant,
                                        QString* fault);
  static Comparison with_key(const Value& key);  // finds exactly this key

  const QString& said() const { return said_; }  // the value as it was understood: "15/02/2024"
  const char* sign() const;                      // the operator to show to the user: "=" also for LIKE
  const Value& value() const { return value_; }

  QString in_filter(const QString& field) const;
  // Returns the condition in SQL. `argument` is the name of the query's argument that takes the value.
  QString in_query(const QString& column, const QString& argument) const;

 private:
  // How the field and the typed value are compared. Code: without dashes and leading zeros. PartOfCode: only
  // without dashes, because a part of a code may begin with zeros. Digits: as numbers, 99 before 100.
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
  int places_ = -1;  // decimals that the field shows; -1 = not rounded
};

// Returns the decimals that a format shows, as zeros: "00" for "#,##0.00".
QString shown_places(const Format& format);
// Returns the text in quotes, as an expression contains it.
QString quoted_text(const QString& text);
