// The nodes of a parsed expression. Each gives its value for a row.
#pragma once

#include <memory>
#include <vector>

#include "runtime/expression/expression.h"

class Node {
 public:
  explicit Node(Value::Kind type, bool is_constant = false) : type(type), is_constant(is_constant) {}
  virtual ~Node() = default;
  virtual Value evaluate(const RowContext& row) const = 0;

  const Value::Kind type;  // the kind of the node's values; Null if only the evaluation can tell
  const bool is_constant;  // the same for every row and at any time
};
using Operand = std::unique_ptr<const Node>;

struct Expression::Tree {
  Operand root;
  std::vector<Reference> references;
  std::vector<std::shared_ptr<const Aggregate>> aggregates;
  bool reads_database = false;
};

// A function or operator that needs nothing but its arguments.
using PlainFunction = Value (*)(const Value* arguments);
// A function that asks about the current row, such as getrow().
using RowFunction = Value (*)(const RowContext& row);

Operand constant(const Value& value);
// If all arguments are constant, returns the result as a constant.
Operand call(PlainFunction function, Value::Kind type, std::vector<Operand> arguments);
Operand call(RowFunction function, Value::Kind type);
// Calls one of the program's own functions. `function` must outlive the expression.
Operand call(class ProgramFunction& function, std::vector<Operand> arguments);
Operand lookup(const Reference& reference);
Operand original(const Reference& column);
Operand unbound();
Operand total(std::shared_ptr<const Aggregate> aggregate);
Operand logic(Operand left, Operand right, bool is_or);
Operand condition(Operand condition, Operand then, Operand otherwise);

struct Branch {
  Operand when, then;
};
Operand choice(Operand subject, std::vector<Branch> branches, Operand otherwise);
