// Makes conditions of a query from the criteria that the user types in query mode.
#pragma once

#include <vector>

#include "runtime/datawindow/comparison.h"

struct QueryCriterion {
  int column;  // the column's index in the query, from 0
  Comparison comparison;

  QString argument() const { return QString("criterio_%1").arg(column); }
};

// Reads "=5", "<>x", ">01/02/2024", "<=02/2024" or "CAJA%". Returns nothing if the column can't hold the
// value.
std::optional<QueryCriterion> read_criterion(const QString& typed, const Definition& definition, int column,
                                             const DatesMeant& meant);

// Returns the query with the criteria added to its own conditions.
QString with_criteria(const QString& select, int column_count, const std::vector<QueryCriterion>& criteria);
