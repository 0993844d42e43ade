// Evaluates the nodes of expressions. Calculating with numbers allocates no memory.
#include "runtime/expression/nodes.h"

#include <algorithm>
#include <array>

#include "runtime/expression/library.h"

namespace {

// Gives the same value whatever the row. It passes true for is_constant, which lets folding spread
// upwards: a PlainCall whose arguments are all constant is constant too.
class Constant final : public Node {
 public:
  explicit Constant(const Value& value) : Node(value.kind(), true), value_(value) {}
  Value evaluate(const RowContext&) const override { return value_; }

 private:
  Value value_;
};

// The row for constants, which never ask it anything.
class NoRow final : public RowContext {
  Value column(int) const override { return {}; }
  Value original(int) const override { return {}; }
  Value compute(int) const override { return {}; }
  Value argument(int) const override { return {}; }
  Value aggregate(const Aggregate&) const override { return {}; }
  int row() const override { return 0; }
  int row_count() const override { return 0; }
  int current_row() const override { return 0; }
  bool is_row_new() const override { return false; }
  bool is_selected() const override { return false; }
};

// Count is fixed when compiling, so evaluate() can hold the argument values in a local array
// instead of a vector.
template <std::size_t Count>
class PlainCall final : public Node {
 public:
  // The base class is initialized before the body moves the arguments away, so all_of() still sees
  // them. A call such as 2 * 3 is constant, but 2 * price isn't.
  PlainCall(PlainFunction function, Value::Kind type, std::vector<Operand> arguments)
      : Node(type, std::all_of(arguments.begin(), arguments.end(), [](auto& a) { return a->is_constant; })),
        function_(function) {
    // Nothing checks the size here. The vector must hold exactly Count operands, as call() ensures
    // for one, two and three.
    std::move(arguments.begin(), arguments.end(), arguments_.begin());
  }
  Value evaluate(const RowContext& row) const override {
    return evaluate(row, std::make_index_sequence<Count>());
  }

 private:
  template <std::size_t... I>
  Value evaluate(const RowContext& row, std::index_sequence<I...>) const {
    // Evaluates all arguments from left to right before the function runs. What must skip an
    // operand, such as `and` or `if`, therefore needs a node of its own.
    const Value values[] = {arguments_[I]->evaluate(row)...};
    return function_(values);
  }

  PlainFunction function_;
  std::array<Operand, Count> arguments_;
};

// Replaces a constant call by its result while parsing. In 2 * 3 + price, the product becomes the
// constant 6 and the sum remains a call. NoRow is enough, because no node below a constant call
// asks the row.
template <std::size_t Count>
Operand folded(PlainFunction function, Value::Kind type, std::vector<Operand> arguments) {
  auto call = std::make_unique<PlainCall<Count>>(function, type, std::move(arguments));
  if (call->is_constant) return constant(call->evaluate(NoRow()));
  return call;
}

// Isn't constant, because the answer depends on the row. This also keeps the calls around it from
// being folded.
class RowCall final : public Node {
 public:
  RowCall(RowFunction function, Value::Kind type) : Node(type), function_(function) {}
  Value evaluate(const RowContext& row) const override { return function_(row); }

 private:
  RowFunction function_;
};

// Isn't constant even if all its arguments are, so parsing never runs a function of the program.
// It keeps a reference, not a copy.
class ProgramCall final : public Node {
 public:
  ProgramCall(ProgramFunction& function, std::vector<Operand> arguments)
      : Node(function.type()), function_(function), arguments_(std::move(arguments)) {}
  Value evaluate(const RowContext& row) const override {
    std::vector<Value> values;
    values.reserve(arguments_.size());
    for (const Operand& argument : arguments_) values.push_back(argument->evaluate(row));
    return function_.call(std::move(values));
  }

 private:
  ProgramFunction& function_;
  std::vector<Operand> arguments_;
};

// Copies the kind and index, so the Reference needn't outlive the parsing.
class Lookup final : public Node {
 public:
  explicit Lookup(const Reference& reference)
      : Node(reference.type), kind_(reference.kind), index_(reference.index) {}
  Value evaluate(const RowContext& row) const override {
    switch (kind_) {
      case Reference::Kind::Column: return row.column(index_);
      case Reference::Kind::Compute: return row.compute(index_);
      case Reference::Kind::Argument: return row.argument(index_);
    }
    return {};
  }

 private:
  Reference::Kind kind_;
  int index_;
};

// Ignores the kind of the reference and uses its index as that of a column. The parser must reject
// other kinds first.
class Original final : public Node {
 public:
  explicit Original(const Reference& column) : Node(column.type), index_(column.index) {}
  Value evaluate(const RowContext& row) const override { return row.original(index_); }

 private:
  int index_;
};

// Leaves the adding up to the row, and passes it the same Aggregate object that the parser lists
// in the tree.
class Total final : public Node {
 public:
  explicit Total(std::shared_ptr<const Aggregate> aggregate)
      : Node(Value::Kind::Number), aggregate_(std::move(aggregate)) {}
  Value evaluate(const RowContext& row) const override { return row.aggregate(*aggregate_); }

 private:
  std::shared_ptr<const Aggregate> aggregate_;
};

// `and` and `or`. One operand may decide the result, even if the other is null: false and null is false.
class Logic final : public Node {
 public:
  // `settling` is the value that decides the result alone: true for `or`, false for `and`.
  Logic(Operand left, Operand right, bool settling)
      : Node(Value::Kind::Number), left_(std::move(left)), right_(std::move(right)), settling_(settling) {}
  Value evaluate(const RowContext& row) const override {
    const Value left = left_->evaluate(row);
    // The right operand isn't evaluated if the left one decides.
    if (settles(left)) return int(settling_);
    const Value right = right_->evaluate(row);
    if (settles(right)) return int(settling_);
    // Neither side has decided, so each is null or the opposite of settling_. Null or false is
    // null, and false or false is 0.
    return left.is_null() || right.is_null() ? Value() : Value(int(!settling_));
  }

 private:
  bool settles(const Value& side) const { return !side.is_null() && side.is_true() == settling_; }

  Operand left_, right_;
  bool settling_;
};

// Evaluates only the chosen operand. If `then` has no known type, the type is that of `otherwise`:
// if(a, null, 5) is a number.
class Condition final : public Node {
 public:
  Condition(Operand condition, Operand then, Operand otherwise)
      : Node(then->type == Value::Kind::Null ? otherwise->type : then->type),
        condition_(std::move(condition)),
        then_(std::move(then)),
        otherwise_(std::move(otherwise)) {}
  Value evaluate(const RowContext& row) const override {
    return (condition_->evaluate(row).is_true() ? then_ : otherwise_)->evaluate(row);
  }

 private:
  Operand condition_, then_, otherwise_;
};

// Takes its type from the first branch, so `branches` must not be empty. `otherwise` must be a
// node too, and the parser passes a null constant if there is no `else`.
class Choice final : public Node {
 public:
  Choice(Operand subject, std::vector<Branch> branches, Operand otherwise)
      : Node(branches.front().then->type),
        subject_(std::move(subject)),
        branches_(std::move(branches)),
        otherwise_(std::move(otherwise)) {}
  Value evaluate(const RowContext& row) const override {
    const Value subject = subject_->evaluate(row);
    // The first equal branch wins, and later ones aren't evaluated: case(1 when 1 then 10 when 1
    // then 20) gives 10.
    for (const Branch& branch : branches_)
      if (subject == branch.when->evaluate(row)) return branch.then->evaluate(row);
    return otherwise_->evaluate(row);
  }

 private:
  Operand subject_;
  std::vector<Branch> branches_;
  Operand otherwise_;
};

}  // namespace

Operand constant(const Value& value) { return std::make_unique<Constant>(value); }

// Turns the number of arguments into a template parameter. Callers must pass one to three, because
// every other size ends in the case for three.
Operand call(PlainFunction function, Value::Kind type, std::vector<Operand> arguments) {
  switch (arguments.size()) {
    case 1: return folded<1>(function, type, std::move(arguments));
    case 2: return folded<2>(function, type, std::move(arguments));
    default: return folded<3>(function, type, std::move(arguments));
  }
}

Operand call(RowFunction function, Value::Kind type) { return std::make_unique<RowCall>(function, type); }

Operand call(ProgramFunction& function, std::vector<Operand> arguments) {
  return std::make_unique<ProgramCall>(function, std::move(arguments));
}

Operand lookup(const Reference& reference) { return std::make_unique<Lookup>(reference); }

Operand original(const Reference& column) { return std::make_unique<Original>(column); }

// Gives null, but isn't a constant null: as a RowCall it keeps the calls around it from being
// folded. Its type Null says that the kind is unknown.
Operand unbound() {
  return call([](const RowContext&) { return Value(); }, Value::Kind::Null);
}

Operand total(std::shared_ptr<const Aggregate> aggregate) {
  return std::make_unique<Total>(std::move(aggregate));
}

// `or` is settled by true and `and` by false, so is_or serves directly as the settling value.
Operand logic(Operand left, Operand right, bool is_or) {
  return std::make_unique<Logic>(std::move(left), std::move(right), is_or);
}

Operand condition(Operand condition, Operand then, Operand otherwise) {
  return std::make_unique<Condition>(std::move(condition), std::move(then), std::move(otherwise));
}

Operand choice(Operand subject, std::vector<Branch> branches, Operand otherwise) {
  return std::make_unique<Choice>(std::move(subject), std::move(branches), std::move(otherwise));
}
