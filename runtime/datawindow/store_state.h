// The data of a DataStore. Only the store's own source files include this.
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

  // Sets another definition with its filter and sort, and removes all rows.
  void take_definition(std::shared_ptr<const Definition> definition);
  // Replaces all rows, but keeps the values of the query's arguments.
  void take_rows(std::unique_ptr<RowSet> rows);
  int column(const Name& name) const { return definition->column_index(name); }
  // The definition in which properties are changed. For a crosstab this is its design, from which the matrix
  // is created again.
  std::shared_ptr<const Definition>& designed() { return design ? design : definition; }

  std::shared_ptr<const Definition> definition;
  std::shared_ptr<Definition> own_definition;              // this store's copy, made when a property changes
  std::map<QString, std::unique_ptr<DataStore>> children;  // the drop-down lists, by column
  std::set<QString> reported_names;                        // unknown names that were already reported

  Connection* connection = nullptr;
  bool reads_snapshot = false;
  std::optional<DatesMeant> dates_meant;
  bool is_query_mode = false;
  std::vector<QueryCriterion> query_criteria;

  std::unique_ptr<RowSet> rows;
  std::unique_ptr<Calculator> calculator;  // also holds the arguments and the current row
  Expression filter;
  std::vector<SortKey> sort;
  std::optional<SearchTexts> search_texts;

  // Only for a crosstab: `design` is the definition as its file states it, `definition` that of the resulting
  // matrix. `crosstab_keys` are the keys, such as months, that the last retrieval found.
  std::shared_ptr<const Definition> design;
  std::vector<QString> crosstab_keys;

  QObject later;  // work posted to this is dropped when the DataStore ends or gets another definition
};
