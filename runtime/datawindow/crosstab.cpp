// Sums source rows into a matrix.
#include "runtime/datawindow/crosstab.h"

#include <QHash>
#include <algorithm>
#include <numeric>
#include <unordered_map>

#include "runtime/datawindow/crosstab/cell_fields.h"

namespace {

using Evaluate = std::function<Value(const Expression&, int row)>;

// Numbers the different combinations of values in some columns, in the order in which they appear.
class Combinations {
 public:
  Combinations(const RowSet& rows, std::vector<int> columns)
      : rows_(rows), columns_(std::move(columns)), known_(64, Hash{*this}, Same{*this}) {}
  Combinations(const Combinations&) = delete;

  std::size_t number_of(int row) {
    const auto [entry, is_new] = known_.try_emplace(row, firsts_.size());
    if (is_new) firsts_.push_back(row);
    return entry->second;
  }
  const std::vector<int>& first_rows() const { return firsts_; }

 private:
  struct Hash {
    const Combinations& all;
    std::size_t operator()(int row) const {
      std::size_t hash = 0;
      for (const int column : all.columns_)
        hash = hash * 31 + all.rows_.column(column).hash(all.rows_.cell(row, column));
      return hash;
    }
  };
  struct Same {
    const Combinations& all;
    bool operator()(int a, int b) const {
      return std::all_of(all.columns_.begin(), all.columns_.end(), [&](int column) {
        return all.rows_.column(column).same(all.rows_.cell(a, column), all.rows_.cell(b, column));
      });
    }
  };

  const RowSet& rows_;
  const std::vector<int> columns_;
  std::vector<int> firsts_;
  // The key is the first row with a combination of values, the value is the combination's number.
  std::unordered_map<int, std::size_t, Hash, Same> known_;
};

std::vector<int> row_columns(const Definition& design) {
  std::vector<int> columns;
  for (const QString& name : design.crosstab_rows) columns.push_back(design.column_index(name));
  return columns;
}

// Null values add 0: only a cell without source rows is null.
void add(Value& sum, const Value& value) {
  if (sum.is_null()) sum = 0;
  if (!value.is_null()) sum += value;
}

class Summing {
 public:
  Summing(const Definition& design, const RowSet& source, const Evaluate& evaluate)
      : design_(design),
        source_(source),
        evaluate_(evaluate),
        cells_(crosstab::cells(design)),
        rows_(source, row_columns(design)),
        headings_(source, design.columns_behind(design.crosstab_column)) {}

  Crosstab run() {
    for (int row = 1; row <= source_.count(); ++row) add_row(row);

    std::vector<std::size_t> order(keys_.size());
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), [&](auto a, auto b) { return keys_[a] < keys_[b]; });
    Crosstab matrix;
    for (const std::size_t key : order) matrix.keys.push_back(keys_[key]);
    matrix.definition = crosstab_definition(design_, matrix.keys);
    matrix.rows = std::make_unique<RowSet>(matrix.definition->columns);
    for (std::size_t row = 0; row < rows_.first_rows().size(); ++row) write_row(*matrix.rows, row, order);
    return matrix;
  }

 private:
  void add_row(int row) {
    const std::size_t first_sum = key_of(row) * cells_.size(), number = rows_.number_of(row);
    for (std::size_t cell = 0; cell < cells_.size(); ++cell) {
      std::vector<Value>& column = sums_[first_sum + cell];
      if (column.size() <= number) column.resize(std::max(number + 1, column.size() * 2));
      add(column[number], evaluate_(crosstab::operand(*cells_[cell]), row));
    }
  }

  // Returns the index of the key, such as the month, to which a source row belongs. The expression for the
  // key is evaluated only once for each combination of the values that it reads, such as each date. Several
  // combinations may give the same key: two dates of a month.
  std::size_t key_of(int row) {
    const std::size_t heading = headings_.number_of(row);
    if (heading < key_of_heading_.size()) return key_of_heading_[heading];
    const QString text = evaluate_(design_.crosstab_column, row).text();
    const std::size_t key = known_keys_.value(text, keys_.size());
    if (key == keys_.size()) {
      known_keys_.insert(text, key);
      keys_.push_back(text);
      sums_.resize(sums_.size() + cells_.size());
    }
    key_of_heading_.push_back(key);
    return key;
  }

  void write_row(RowSet& matrix, std::size_t row, const std::vector<std::size_t>& order) const {
    int column = 0;
    const auto write = [&](const Value& value) {
      Cells& cells = matrix.column(column++);
      cells.append(cells.cell(value));
    };
    for (const int key : row_columns(design_)) write(source_.value(rows_.first_rows()[row], key));
    std::vector<Value> totals(cells_.size());
    for (const std::size_t key : order) {
      for (std::size_t cell = 0; cell < cells_.size(); ++cell) {
        const std::vector<Value>& sum = sums_[key * cells_.size() + cell];
        const Value value = row < sum.size() ? sum[row] : Value();
        write(value);
        add(totals[cell], value);
      }
    }
    for (const DrawingObject* total : crosstab::totals(design_))
      write(totals.at(std::size_t(crosstab::operand(*total).source().trimmed().toInt()) - 1));
    matrix.add(0, RowStatus::Stored);
  }

  const Definition& design_;
  const RowSet& source_;
  const Evaluate& evaluate_;
  const std::vector<const DrawingObject*> cells_;
  Combinations rows_, headings_;
  std::vector<std::size_t> key_of_heading_;
  std::vector<QString> keys_;  // such as months, in the order of the source rows
  QHash<QString, std::size_t> known_keys_;
  // For each key and cell, such as the debits of March: the sum in each row.
  std::vector<std::vector<Value>> sums_;
};

}  // namespace

Crosstab cross(const Definition& design, const RowSet& source, const Evaluate& evaluate) {
  return Summing(design, source, evaluate).run();
}
