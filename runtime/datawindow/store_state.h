// What a DataWindow keeps besides its definition: rows, criteria and drop-down lists. Only the store's own
// files see it.
#pragma once

#include <map>
#include <optional>

#include "runtime/datawindow/query_criteria.h"
#include "runtime/datawindow/rows/calculator.h"
#include "runtime/datawindow/rows/search_texts.h"
#include "runtime/datawindow/store.h"

struct DataStore::State {
  explicit State(const std::shared_ptr<const Definition>& definition);

  // Replaces all rows; arguments stay.
  void take_rows(std::unique_ptr<RowSet> rows);
  int column(const Name& name) const { return definition->column_index(name); }

  const std::shared_ptr<const Definition>& definition;  // the store's
  std::unique_ptr<RowSet> rows;
  std::unique_ptr<Calculator> calculator;
  Expression filter;
  std::vector<SortKey> sort;
  std::optional<SearchTexts> search_texts;
  std::vector<QueryCriterion> query_criteria;
  std::map<QString, std::unique_ptr<DataStore>> children;  // by the column that they list for
  std::shared_ptr<Definition> own_definition;              // once something was changed at run time

  // Of a crosstab: the definition shows the matrix that the design and the keys make.
  std::shared_ptr<const Definition> design;
  std::vector<QString> crosstab_keys;
};
