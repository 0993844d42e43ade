// Translates a statement with named arguments for the database, which only knows "?".
#pragma once

#include <QByteArray>
#include <QString>
#include <vector>

class NamedSql {
 public:
  explicit NamedSql(const QString& sql);
  // Repeats a statement for several rows, in one query that returns how many rows of the table it has
  // touched. The arguments of the first row come first, then those of the second. `types` holds the SQL type
  // of each `:name` in the statement.
  NamedSql(const NamedSql& of_one, int rows, const std::vector<QByteArray>& types);
  // Returns the row, counted from 0, whose values are used in a line of the text. When an error occurs, the
  // database reports only the line.
  int row_at(int line) const;

  // The names of the arguments, each once, in the order in which they first appear.
  const std::vector<QString>& names() const { return names_; }
  // For every place where an argument stands, the index of its name.
  const std::vector<int>& places() const { return places_; }
  // Returns the statement in the database's character set. `widths` holds a length for each argument: with
  // 300 the argument is a VARCHAR(300), with 0 it has the type of the column with which it is compared.
  QByteArray text(const std::vector<int>& widths) const;

 private:
  std::vector<QString> names_;
  std::vector<int> places_;
  std::vector<QByteArray> pieces_;  // the SQL text between the arguments
  // In a statement for several rows: the SQL type of each argument, and how many lines of text a row takes.
  std::vector<QByteArray> types_;
  int lines_ = 1;
};
