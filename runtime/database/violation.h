// The rule of the data that a statement broke, and where, as far as the database tells.
#pragma once

#include <QStringList>

struct Violation {
  enum class Rule { None, Missing, Duplicate, Used, Gone };  // Gone: refers to a row that doesn't exist
  Rule rule = Rule::None;
  // Used: the table whose rows refer to this row. Missing: the table that requires the value.
  QString table;
  // Missing, Duplicate, Gone: the columns with the refused values. All names are in lower case.
  QStringList columns;
};
