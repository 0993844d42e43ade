// What the database tells of a query's columns.
#pragma once

#include <QString>

#include "runtime/values/value.h"

// What a column can hold. `places` is -1 for a number that keeps whatever places it comes with.
struct ColumnType {
  Value::Kind kind = Value::Kind::Text;
  int length = 0;   // characters of a text, 0 = any
  int places = -1;  // of a number

  bool operator==(const ColumnType&) const = default;
};

struct QueryColumn {
  QString name;   // as the query names it, in lower case
  QString table;  // where it comes from; both empty for a computed one
  QString field;
  ColumnType type;
};
