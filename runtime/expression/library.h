// The functions that expressions may call, by name.
#pragma once

#include <vector>

#include "runtime/expression/nodes.h"
#include "runtime/values/value_list.h"

struct BuiltIn {
  const char* name;
  int arguments;
  Value::Kind type;
  PlainFunction function;
};

// A function that asks about the row, such as getrow().
struct RowBuiltIn {
  const char* name;
  Value::Kind type;
  RowFunction function;
};

class ProgramFunction {
 public:
  explicit ProgramFunction(ExpressionFunction function) : function_(std::move(function)) {}

  int arguments() const { return function_.arguments; }
  Value::Kind type() const { return function_.type; }
  bool reads_database() const { return function_.reads == ReadsDatabase::Yes; }
  Value call(std::vector<Value> arguments);
  void keep(std::vector<Value> arguments, const Value& answer);
  void forget() { known_.clear(); }

 private:
  ExpressionFunction function_;
  QHash<ValueList, Value> known_;  // the function's earlier results, by its arguments
};

// Return null if there is no function of that name, or none with that many arguments.
const BuiltIn* find_built_in(const QString& name, std::size_t arguments);
const RowBuiltIn* find_row_built_in(const QString& name);
ProgramFunction* find_program_function(const QString& name);
// Whether there is a function of that name, with any arguments.
bool is_function(const QString& name);
