// The program's connections to the books, for the time of a measure: to themselves, or to a copy that is gone
// afterwards.
#pragma once

#include <QString>

class OpenBooks {
 public:
  enum class As { TheyAre, Copy };
  explicit OpenBooks(const QString& database, As as = As::TheyAre);
  ~OpenBooks();
  OpenBooks(const OpenBooks&) = delete;

 private:
  QString copy_;
};
