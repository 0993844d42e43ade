// All that a DataWindow is and holds at one moment. Only the store's own files see it.
#pragma once

#include <QObject>
#include <map>
#include <optional>
#include <set>

#include "runtime/datawindow/query_criteria.h"
#include "runtime/datawindow/rows/calculator.h"
#include "runtime/datawindow/rows/search_texts.h"
#include "runtime/datawindow/store.h"

struct DataStore::State {
  explicit State(std::shared_ptr<const Definition> definition) { take_definition(std::move(definition)); }

  // Another definition with its own criteria, and no rows yet.
  void take_definition(std::shared_ptr<const Definition> definition);
  // Replaces all rows; arguments stay.
  void take_rows(std::unique_ptr<RowSet> rows);
  int column(const Name& name) const { return definition->column_index(name); }
  // What properties are changed in: a crosstab's matrix is made again from its design.
  std::shared_ptr<const Definition>& designed() { return design ? design : definition; }

  std::shared_ptr<const Definition> definition;
  std::shared_ptr<Definition> own_definition;              // once something was changed at run time
  std::map<QString, std::unique_ptr<DataStore>> children;  // by the column that they list for
  std::set<QString> missed;                                // names that were told to be wrong

  Connection* connection = nullptr;
  bool reads_snapshot = false;
  std::optional<DatesMeant> dates_meant;
  bool is_query_mode = false;
  std::vector<QueryCriterion> query_criteria;

  std::unique_ptr<RowSet> rows;
  std::unique_ptr<Calculator> calculator;  // arguments and the current row among what it knows
  Expression filter;
  std::vector<SortKey> sort;
  std::optional<SearchTexts> search_texts;

  // Of a crosstab: the definition shows the matrix that the design and the keys make.
  std::shared_ptr<const Definition> design;
  std::vector<QString> crosstab_keys;

  QObject later;  // what is posted for this DataWindow is dropped with it
};
