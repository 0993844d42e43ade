// The archives' table files: a line for every row, its fields between commas, without headings. Reading takes
// what other programs make of them too.
#pragma once

#include <QByteArray>
#include <QString>
#include <optional>
#include <string>
#include <vector>

#include "runtime/database/query.h"

// How dates stand that aren't written as yyyy-mm-dd.
enum class DateOrder { DayFirst, MonthFirst };

// What an import takes. Where the lines needn't be exact, missing fields are null and surplus ones are
// ignored.
struct TableFile {
  bool exact_lines = false;
  DateOrder dates = DateOrder::DayFirst;
};

class TableReader {
 public:
  // A text between quotes may hold anything; two quotes stand for one.
  struct Field {
    std::string text;
    bool quoted = false;
    bool is_null() const { return text.empty() && !quoted; }
  };

  explicit TableReader(QByteArray content, char separator = ',');

  bool next();  // the next line; false at the end
  int line() const { return line_; }
  const std::vector<Field>& fields() const { return fields_; }
  bool is_broken() const { return broken_; }  // a quote that never ends
  bool is_utf8() const { return utf8_; }      // marked as such; else the bytes are Windows-1252
  QString decoded(const Field& field) const;

 private:
  void read_field(Field& field);
  void end_line();

  QByteArray content_;
  char separator_;
  bool utf8_ = false, broken_ = false;
  qsizetype at_ = 0;
  int line_ = 0, next_line_ = 1;
  std::vector<Field> fields_;
};

// What a text of a file means in a column of that type; nothing when it doesn't fit. In quotes a comma may
// stand for the decimal point.
std::optional<Value> field_value(const QString& text, const ColumnType& type, DateOrder dates,
                                 bool quoted = false);

// The order of the dates in a column whose days are mostly the first of a month.
DateOrder date_order(const QByteArray& content, int column);
