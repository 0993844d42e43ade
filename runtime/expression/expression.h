// The expressions of DataWindows: filters, sorts, searches, computed fields and property rules.
// Parsed once into a tree, bound once to what its names mean, evaluated often.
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

// sum(...) and its relatives over many rows. The rows' owner computes and keeps them.
struct Aggregate {
  enum class Function { Sum, CumulativeSum, CrosstabSum };
  enum class Range { All, Group1, Group2, Crosstab, Graph };
  Function function = Function::Sum;
  Range range = Range::All;
  int id = 0;  // unique in the process, to keep results by
  // What is summed, for each row; of a CrosstabSum the number of the crosstab's value, a constant from 1.
  std::shared_ptr<const Expression> operand;
};

// What an expression may ask about the row it is evaluated for.
class RowContext {
 public:
  virtual ~RowContext() = default;
  virtual Value column(int index) const = 0;
  virtual Value original(int column) const = 0;  // as it is stored
  virtual Value compute(int index) const = 0;
  virtual Value argument(int index) const = 0;
  virtual Value aggregate(const Aggregate& aggregate) const = 0;
  virtual int row() const = 0;  // from 1, in the current order
  virtual int row_count() const = 0;
  virtual int current_row() const = 0;
  virtual bool is_row_new() const = 0;
  virtual bool is_selected() const = 0;
  virtual bool continues_block(int /*group*/) const { return false; }  // the row above is of the same one
  virtual int page() const { return 1; }
  virtual int page_count() const { return 1; }
};

class Expression {
 public:
  struct Fault {
    QString message;   // in English, for the one who writes definitions
    int position = 0;  // in the source, from 0
  };

  Expression() = default;
  // Parses; `fault` is filled and the expression empty when the text is none.
  // Until it is bound, its names give null.
  static Expression parse(const QString& source, Fault* fault = nullptr);
  // The same expression with its names resolved; empty, with the fault told, when a name or function is
  // unknown.
  Expression bound(const Resolver& resolver, Fault* fault = nullptr) const;

  bool is_empty() const { return !tree_; }
  const QString& source() const { return source_; }
  Value evaluate(const RowContext& row) const;
  bool is_true(const RowContext& row) const { return evaluate(row).is_true(); }

  // The kind of value it gives, as far as the types of its names tell; Null when they don't.
  Value::Kind type() const;

  // What it depends on, to find out the order of computed fields and which sums a change makes void. The
  // references hold those inside its aggregates too; an aggregate within another one is found in that one's
  // operand.
  const std::vector<Reference>& references() const;
  const std::vector<std::shared_ptr<const Aggregate>>& aggregates() const;
  // Whether one of its own functions does: each further row may be one more question to a server.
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

// One of the criteria "cuenta, signo * -1 D".
struct SortKey {
  Expression expression;
  bool descending = false;
  bool by_number = false;  // "N": 99 before 100
};
// Parses sort criteria, not yet bound; none, with the fault told, when one of them is no expression.
std::vector<SortKey> parse_sort(const QString& criteria, Expression::Fault* fault = nullptr);
QString sort_criteria(const std::vector<SortKey>& keys);  // the opposite

// One of the program's functions, as expressions call it. The result of one that reads the database is kept
// for the same arguments until forget_database_results(), which a retrieval calls.
enum class ReadsDatabase : bool { No, Yes };
struct ExpressionFunction {
  int arguments;
  Value::Kind type;  // of the result
  ReadsDatabase reads;
  std::function<Value(const Value* arguments)> call;
};
void register_function(const Name& name, ExpressionFunction function);
void forget_database_results();
// What a function gives for another argument, too: one that has read many results at once leaves nobody to
// ask again.
void keep_database_result(const Name& function, const Value& argument, const Value& result);

// The same for a function as it stands: register_function("f_nombre_empresa", f_nombre_empresa,
// ReadsDatabase::Yes). A null for a parameter that can't hold one gives null.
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
