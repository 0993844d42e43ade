// The expressions of DataWindows: filters, sorts, searches, computed fields and property rules.
// Parsed once into a tree, bound once to what its names mean, evaluated often.
#pragma once

#include <QString>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "runtime/values/name.h"
#include "runtime/values/value.h"

class Expression;

// What a name in an expression stands for.
struct Reference {
  enum class Kind { Column, Compute, Argument };
  Kind kind;
  int index;
};
using Resolver = std::function<std::optional<Reference>(const Name&)>;

// sum(...) and its relatives over many rows. The rows' owner computes and keeps them.
struct Aggregate {
  enum class Function { Sum, CumulativeSum, Count, Average, Minimum, Maximum, CrosstabSum };
  enum class Range { All, Group1, Group2, Page, Crosstab, Graph };
  Function function = Function::Sum;
  Range range = Range::All;
  int id = 0;  // unique in the process, to keep results by
  std::shared_ptr<const Expression> operand;
};

// What an expression may ask about the row it is evaluated for.
class RowContext {
 public:
  virtual ~RowContext() = default;
  virtual Value column(int index) const = 0;
  virtual Value compute(int index) const = 0;
  virtual Value argument(int index) const = 0;
  virtual Value aggregate(const Aggregate& aggregate) const = 0;
  virtual int row() const = 0;  // from 1, in the current order
  virtual int row_count() const = 0;
  virtual int current_row() const = 0;
  virtual bool is_row_new() const = 0;
  virtual bool is_selected() const = 0;
  virtual int page() const { return 1; }
  virtual int page_count() const { return 1; }
};

class Expression {
 public:
  struct Node;
  struct Fault {
    QString message;  // in English, for the one who writes definitions
    int position = 0;  // in the source, from 0
  };

  Expression() = default;
  // Parses; `fault` is filled and the expression empty when the text is none.
  static Expression parse(const QString& source, Fault* fault = nullptr);
  // The same expression with its names resolved; empty, with the fault told, when a name or function is unknown.
  Expression bound(const Resolver& resolver, Fault* fault = nullptr) const;

  bool is_empty() const { return !root_; }
  const QString& source() const { return source_; }
  Value evaluate(const RowContext& row) const;
  bool is_true(const RowContext& row) const { return evaluate(row).is_true(); }

  // What it depends on, to find out the order of computed fields and what a change repaints.
  const std::vector<Reference>& references() const;
  const std::vector<std::shared_ptr<const Aggregate>>& aggregates() const;
  bool depends_on_current_row() const;
  bool depends_on_page() const;
  bool depends_on_page_count() const;

 private:
  QString source_;
  std::shared_ptr<const Node> root_;
};

// Lets expressions call one of the program's functions by name. One that reads the database is evaluated again
// only when an argument changes or rows are retrieved.
using ExpressionFunction = std::function<Value(const std::vector<Value>&)>;
void register_function(const Name& name, int arguments, ExpressionFunction function, bool reads_database);
