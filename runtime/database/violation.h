// Which rule of the data a statement broke, and where, as far as the database tells it.
#pragma once

#include <QStringList>

struct Violation {
  enum class Rule { None, Missing, Duplicate, Used, Gone };  // gone: what the row names doesn't exist
  Rule rule = Rule::None;
  QString table;        // of a row in use: the one whose rows use it
  QStringList columns;  // else those that were refused; all names in lower case
};
