// Writes and reads the table files of archives: a line for every row, fields separated by commas, no
// headings. Also reads such files after another program has saved them.
#pragma once

#include <QByteArray>
#include <QString>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "runtime/database/connection.h"
#include "runtime/database/query.h"

// The order of day and month in dates that aren't written as yyyy-mm-dd.
enum class DateOrder { DayFirst, MonthFirst };

// Called now and then with the progress: `done` of `of_all`, which is 0 if it isn't known.
using HowFar = std::function<void(qint64 done, qint64 of_all)>;

// What the lines of a file to import look like.
struct TableFile {
  // How many fields a line may have, ascending. If empty, any number: missing fields are null, surplus ones
  // are ignored.
  std::vector<int> lengths = {};
  // The number (from 1) of a field to skip, which only the longest lines have; 0 = none.
  int skipped = 0;
  DateOrder dates = DateOrder::DayFirst;
  HowFar how_far = {};
};

// Writes the rows of a query into a table file one by one, so that even many need little memory.
Fault save_query(Connection& connection, const QString& sql, const QString& path, const HowFar& how_far = {});

class TableReader {
 public:
  // A field in quotes may contain anything; two quotes mean one.
  struct Field {
    std::string text;
    bool quoted = false;
    bool is_null() const { return text.empty() && !quoted; }
  };

  explicit TableReader(QByteArray content, char separator = ',');

  bool next();  // reads the next line that isn't empty; false at the end
  int line() const { return line_; }
  qint64 place() const { return at_; }
  qint64 size() const { return content_.size(); }
  const std::vector<Field>& fields() const { return fields_; }
  bool is_broken() const { return broken_; }  // a text has no closing quote, or something after it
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

// Converts a text from a file to the type of a column. Returns nothing if it doesn't fit.
std::optional<Value> field_value(const QString& text, const ColumnType& type, DateOrder dates);

// Finds out the order of day and month in a column whose dates are mostly the first of a month.
DateOrder date_order(const QByteArray& content, int column);
