// The columns of a query, as the database describes them.
#pragma once

#include <QString>

#include "runtime/values/value.h"

struct ColumnType {
  Value::Kind kind = Value::Kind::Text;
  int length = 0;   // how many characters a text may have; 0 if it has no limit
  int places = -1;  // the decimal places of a number; -1 if they aren't fixed

  bool operator==(const ColumnType&) const = default;
};

struct QueryColumn {
  QString name;   // as the query names it, in lower case
  QString table;  // the table that contains the column; empty if the query computes it
  QString field;  // the column's name in `table`
  ColumnType type;
};
