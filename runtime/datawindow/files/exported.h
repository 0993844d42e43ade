// The fields that a DataWindow writes into files: its columns in their order, then the computed fields of the
// detail band.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

struct ExportedField {
  QString name, heading;  // `heading`: the field's title, else its name
  int column = -1;        // index of the column; -1 for a computed field
  int computed = -1;      // index of the computed field in the definition's `objects`; -1 for a column
  // If this field is the sum of a group, the number of that group, else 0. Such a sum is exported only once,
  // for example in the first line of each account.
  int group = 0;
  Format format;
  ColumnType type;                       // of kind Null if a computed field's type isn't known
  int width = 0;                         // in layout units, 0 when it isn't drawn
  const DrawingObject* drawn = nullptr;  // the object that shows the field in a report, if any

  Value value(const RowContext& row) const {
    return column >= 0 ? row.column(column) : row.compute(computed);
  }
};

enum class Fields { Columns, ColumnsAndComputed };
std::vector<ExportedField> exported_fields(const DataStore& rows, Fields which);
// Only the fields that a report shows: those of the detail band from left to right, then those of the group
// headers. Hidden columns with a title of their own (`called`) come last, too.
std::vector<ExportedField> drawn_fields(const DataStore& report);

// Returns a value as table files contain it: numbers with all decimals of their column, dates as yyyy-mm-dd.
QString exported_text(const Value& value, const ColumnType& type);
