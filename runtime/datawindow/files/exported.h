// What a DataWindow's files hold: its columns in their order, then the computed fields of its lines.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

struct ExportedField {
  QString name, heading;  // what the user calls it, else its name
  int column = -1;        // one of the two
  int computed = -1;      // an object of the definition
  int group = 0;          // whose sum it is, which stands in the first line of each block
  Format format;
  ColumnType type;                       // Null where a computed field's isn't known
  int width = 0;                         // in layout units, 0 when it isn't drawn
  const DrawingObject* drawn = nullptr;  // which tells how and where a report shows it

  Value value(const RowContext& row) const {
    return column >= 0 ? row.column(column) : row.compute(computed);
  }
};

enum class Fields { Columns, ColumnsAndComputed };
std::vector<ExportedField> exported_fields(const DataStore& rows, Fields which);
// Those that somebody sees: what a line shows, from left to right, then what heads its groups.
std::vector<ExportedField> drawn_fields(const DataStore& report);

// A value as the table files write it: numbers with their full scale, dates as yyyy-mm-dd.
QString exported_text(const Value& value, const ColumnType& type);
