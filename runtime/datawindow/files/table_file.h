// The archives' table files: a line for every row, its fields between commas, without headings. Reading takes
// what other programs make of them too.
#pragma once

#include <QByteArray>
#include <QString>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "runtime/database/connection.h"
#include "runtime/database/query.h"

// How dates stand that aren't written as yyyy-mm-dd.
enum class DateOrder { DayFirst, MonthFirst };

// Told now and then: how much is done, of how much.
using HowFar = std::function<void(qint64 done, qint64 of_all)>;

// What an import takes.
struct TableFile {
  // How many fields a line may have, ascending; with none given any number, and missing fields are null,
  // surplus ones ignored.
  std::vector<int> lengths = {};
  int skipped = 0;  // the field, from 1, that the longest lines have beyond the columns
  DateOrder dates = DateOrder::DayFirst;
  HowFar how_far = {};
};

// Writes the rows of a query as a table file, one after the other: however many, they take no room.
Fault save_query(Connection& connection, const QString& sql, const QString& path, const HowFar& how_far = {});

class TableReader {
 public:
  // A text between quotes may hold anything; two quotes stand for one.
  struct Field {
    std::string text;
    bool quoted = false;
    bool is_null() const { return text.empty() && !quoted; }
  };

  explicit TableReader(QByteArray content, char separator = ',');

  bool next();  // the next line that isn't empty; false at the end
  int line() const { return line_; }
  qint64 place() const { return at_; }
  qint64 size() const { return content_.size(); }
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

// What a text of a file means in a column of that type; nothing when it doesn't fit.
std::optional<Value> field_value(const QString& text, const ColumnType& type, DateOrder dates);

// The order of the dates in a column whose days are mostly the first of a month.
DateOrder date_order(const QByteArray& content, int column);
