// A statement with named arguments, taken apart for the database, which only knows "?".
#pragma once

#include <QByteArray>
#include <QString>
#include <vector>

class NamedSql {
 public:
  explicit NamedSql(const QString& sql);
  // The same statement for several rows, whose arguments stand one behind the other, as a query that tells
  // how many rows of the table all have touched. `types` are those of the places.
  NamedSql(const NamedSql& of_one, int rows, const std::vector<QByteArray>& types);
  // Which of the rows stands in that line of its text.
  int row_at(int line) const;

  // Each name once, in the order in which they first appear.
  const std::vector<QString>& names() const { return names_; }
  // For every place where an argument stands, the index of its name.
  const std::vector<int>& places() const { return places_; }
  // The statement in the database's character set. Where `widths` holds more than 0, the argument is declared
  // as a text of that length, whatever it is compared with.
  QByteArray text(const std::vector<int>& widths) const;

 private:
  std::vector<QString> names_;
  std::vector<int> places_;
  std::vector<QByteArray> pieces_;  // what stands around the places
  // For several rows: what the places are declared as, and how many lines each row takes.
  std::vector<QByteArray> types_;
  int lines_ = 1;
};
