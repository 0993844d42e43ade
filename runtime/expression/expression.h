// The expressions of DataWindows: filters, sorts, searches, computed fields and property rules.
// An expression is parsed once, bound once (its names are resolved), and evaluated often.
#pragma once

#include <QString>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "runtime/values/name.h"
#include "runtime/values/value.h"

class Expression;

// What a name in an expression stands for. `type` is the kind of value it holds, Null when that isn't known.
struct Reference {
  enum class Kind { Column, Compute, Argument };
  Kind kind;
  int index;
  Value::Kind type = Value::Kind::Null;
};
using Resolver = std::function<std::optional<Reference>(const Name&)>;

// A function over many rows, such as sum(...). The DataStore with these rows computes it and caches the
// result.
struct Aggregate {
  enum class Function { Sum, CumulativeSum, CrosstabSum };
  enum class Range { All, Group1, Group2, Crosstab, Graph };
  Function function = Function::Sum;
  Range range = Range::All;
  int id = 0;  // unique in the process, because results are cached by this id
  // The expression that is added up over the rows. But crosstabsum(1) adds up the cells in a crosstab's row:
  // its operand is only the number of the cell field, 1.
  std::shared_ptr<const Expression> operand;
};

// What an expression may ask about the row it is evaluated for.
class RowContext {
 public:
  virtual ~RowContext() = default;
  virtual Value column(int index) const = 0;
  virtual Value original(int column) const = 0;  // the value in the database, without the user's changes
  virtual Value compute(int index) const = 0;
  virtual Value argument(int index) const = 0;
  virtual Value aggregate(const Aggregate& aggregate) const = 0;
  virtual int row() const = 0;  // the row's number, from 1
  virtual int row_count() const = 0;
  virtual int current_row() const = 0;
  virtual bool is_row_new() const = 0;
  virtual bool is_selected() const = 0;
  // Whether the row above belongs to the same group, at grouping level 1 or 2.
  virtual bool continues_block(int /*group*/) const { return false; }
  virtual int page() const { return 1; }
  virtual int page_count() const { return 1; }
};

class Expression {
 public:
  struct Fault {
    QString message;   // in English, for the one who writes definitions
    int position = 0;  // where the fault is in the source, from 0
  };

  Expression() = default;
  // If the text is no expression, returns an empty one and fills `fault`. Until the expression is bound, its
  // names give null.
  static Expression parse(const QString& source, Fault* fault = nullptr);
  // Returns the same expression with its names resolved. If a name or function is unknown, returns an empty
  // one and fills `fault`.
  Expression bound(const Resolver& resolver, Fault* fault = nullptr) const;

  bool is_empty() const { return !tree_; }
  const QString& source() const { return source_; }
  Value evaluate(const RowContext& row) const;
  bool is_true(const RowContext& row) const { return evaluate(row).is_true(); }

  // The kind of the expression's result, or Null if only the evaluation can tell.
  Value::Kind type() const;

  // What the expression uses: columns, other names and aggregates. When one of them changes, sums over this
  // expression must be computed again. For `sum(a + sum(b))`, references() returns `a` and `b`, but
  // aggregates() only the outer sum, which contains the inner one.
  const std::vector<Reference>& references() const;
  const std::vector<std::shared_ptr<const Aggregate>>& aggregates() const;
  // Whether the expression calls a function that reads the database, so that each row may need a request to
  // the server. Calls inside aggregates don't count.
  bool reads_database() const;

 private:
  friend class ExpressionParser;
  struct Tree;
  Expression(const QString& source, std::shared_ptr<const Tree> tree)
      : source_(source), tree_(std::move(tree)) {}
  const Tree& tree() const;

  QString source_;
  std::shared_ptr<const Tree> tree_;
};

// A sort criterion, such as "signo * -1 D", in which D means descending.
struct SortKey {
  Expression expression;
  bool descending = false;
  bool by_number = false;  // the letter N: texts are sorted by their numbers, 99 before 100
};
// Parses sort criteria, which aren't bound yet. If a criterion is no expression, returns no criteria and
// fills `fault`.
std::vector<SortKey> parse_sort(const QString& criteria, Expression::Fault* fault = nullptr);
// Returns the criteria as text: "fecha D, serie A". Leaves out the letter N, which sorts texts by their
// numbers.
QString sort_criteria(const std::vector<SortKey>& keys);

// A function of the program that expressions can call. If it reads the database, its results are cached by
// arguments until forget_database_results(), which DataStore::retrieve() calls.
enum class ReadsDatabase : bool { No, Yes };
struct ExpressionFunction {
  int arguments;
  Value::Kind type;  // the kind of the function's result
  ReadsDatabase reads;
  std::function<Value(const Value* arguments)> call;
};
void register_function(const Name& name, ExpressionFunction function);
void forget_database_results();
// Caches the result of a function for an argument. A function that has read the results for many arguments at
// once calls this, so that they aren't read again.
void keep_database_result(const Name& function, const Value& argument, const Value& result);

// Registers an ordinary function: register_function("f_nombre_empresa", f_nombre_empresa,
// ReadsDatabase::Yes). If an argument for an integer parameter is null, so is the result.
template <class Result, class... Parameters>
void register_function(const Name& name, Result (*function)(Parameters...), ReadsDatabase reads) {
  const auto call = [function]<std::size_t... I>(const Value* arguments, std::index_sequence<I...>)->Value {
    if ((... || (std::integral<Parameters> && arguments[I].is_null()))) return {};
    return function(arguments[I]...);
  };
  register_function(name,
                    {sizeof...(Parameters), Value(Result()).kind(), reads, [call](const Value* arguments) {
                       return call(arguments, std::index_sequence_for<Parameters...>());
                     }});
}
