// The criteria of query mode: what the user typed into the empty row, and the condition that it makes.
#pragma once

#include <optional>
#include <vector>

#include "runtime/database/query.h"

struct QueryCriterion {
  int column = 0;     // of the query, from 0
  QString condition;  // with `:criterio_<column>` for the value
  Value value;

  QString argument() const { return QString("criterio_%1").arg(column); }
};

// "=5", "<>x", ">01/02/2024", "<=02/2024", "CAJA%"; nothing when the text is no value of that column.
std::optional<QueryCriterion> read_criterion(const QString& typed, int column, const ColumnType& type);

// The query with the criteria joined to its own conditions.
QString with_criteria(const QString& select, int column_count, const std::vector<QueryCriterion>& criteria);
