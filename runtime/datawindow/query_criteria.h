// The criteria of query mode: what the user typed into the empty row, and the condition that it makes.
#pragma once

#include <vector>

#include "runtime/datawindow/comparison.h"

struct QueryCriterion {
  int column;  // of the query, from 0
  Comparison comparison;

  QString argument() const { return QString("criterio_%1").arg(column); }
};

// "=5", "<>x", ">01/02/2024", "<=02/2024", "CAJA%"; nothing when the text is no value of that column.
std::optional<QueryCriterion> read_criterion(const QString& typed, const Definition& definition, int column,
                                             const DatesMeant& meant);

// The query with the criteria joined to its own conditions.
QString with_criteria(const QString& select, int column_count, const std::vector<QueryCriterion>& criteria);
