// Connects the program to the books while this object exists: to the file itself, or to a copy that is
// deleted afterwards.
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
