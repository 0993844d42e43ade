// The grammar of expressions.
#include "runtime/expression/parser.h"

#include <functional>

#include "runtime/expression/library.h"
#include "runtime/values/reading.h"

namespace {

using Kind = Value::Kind;

// Counts the Nesting objects alive at once. Each pair of parentheses passes through negation() and
// signed_operand() and so adds two: 99 pairs around a number reach exactly 200, and one more
// fails.
constexpr int deepest_nesting = 200;

// Has no check for null, unlike compared(), and leaves that case to the operators of Value.
template <class Operator>
Value calculated(const Value* sides) {
  return Operator()(sides[0], sides[1]);
}

// Null on either side gives null, so even null = null isn't true. Otherwise the result is 1 or 0.
template <class Order>
Value compared(const Value* sides) {
  if (sides[0].is_null() || sides[1].is_null()) return {};
  return int(Order()(sides[0], sides[1]));
}

// A greater strength binds more tightly. Operators of equal strength are grouped from the left.
struct Operator {
  const char16_t* symbol;
  int strength;
  PlainFunction function;
};

// Must be the greatest strength in the table, because operation() looks for no operator beyond it.
constexpr int strongest = 2;
constexpr Operator operators[] = {
    {u"=", 0, compared<std::equal_to<>>},     {u"<>", 0, compared<std::not_equal_to<>>},
    {u"<", 0, compared<std::less<>>},         {u"<=", 0, compared<std::less_equal<>>},
    {u">", 0, compared<std::greater<>>},      {u">=", 0, compared<std::greater_equal<>>},
    {u"+", 1, calculated<std::plus<>>},       {u"-", 1, calculated<std::minus<>>},
    {u"*", 2, calculated<std::multiplies<>>}, {u"/", 2, calculated<std::divides<>>},
};

bool is_moment(Kind kind) { return kind == Kind::Date || kind == Kind::DateTime; }

// `+` also joins texts, and `+` and `-` move dates. Every other operator gives a number.
Kind result_type(const Operator& operation, Kind left, Kind right) {
  if (operation.strength != 1) return Kind::Number;
  const bool adds = operation.symbol[0] == u'+';
  // Comes before the test for dates, so that a text joined with a date is a text.
  if (adds && (left == Kind::Text || right == Kind::Text)) return Kind::Text;
  // The difference of two dates is a number, but a date minus a number remains a date.
  if (is_moment(left)) return !adds && is_moment(right) ? Kind::Number : left;
  // An operand of unknown kind may turn out to be a text, so the kind of the sum stays open too. A
  // difference can't be a text.
  return adds && (left == Kind::Null || right == Kind::Null) ? Kind::Null : Kind::Number;
}

// The numbers start at 1 and run on through all expressions, so aggregates of different
// expressions don't share one.
int next_aggregate_id() {
  static int last = 0;
  return ++last;
}

}  // namespace

// Limits the depth of nesting, so that no text can exhaust the stack.
class ExpressionParser::Nesting {
 public:
  explicit Nesting(ExpressionParser& parser) : depth_(parser.depth_) {
    // Must come before the increment: if fail() throws, this object's destructor doesn't run, and
    // nothing would lower the depth again.
    if (depth_ == deepest_nesting) parser.fail("this is nested too deeply", parser.next());
    ++depth_;
  }
  ~Nesting() { --depth_; }

 private:
  int& depth_;
};

// Reads all tokens at once, so a missing quote or an overlong text throws here, before any
// parsing.
ExpressionParser::ExpressionParser(const QString& source, const Resolver* resolver)
    : source_(source), resolver_(resolver), tokens_(read_tokens(source)) {}

// part() stops at the first token it can't use, so the test for the end is what rejects "1 2". The
// result keeps the full source, including the blanks around it that part() cuts off.
Expression ExpressionParser::whole() {
  const Expression expression = part();
  if (next().kind != Token::Kind::End) fail_at_next();
  return Expression(source_, expression.tree_);
}

// Each key is an expression, then perhaps "n", then perhaps "d" or "a", in this order. "city,
// price n d" sorts by city ascending, then by price as a number, descending.
std::vector<SortKey> ExpressionParser::sort_keys() {
  std::vector<SortKey> keys;
  do {
    SortKey key{part()};
    key.by_number = take(u"n");
    key.descending = take(u"d");
    // Ascending is the default, so "a" is only skipped.
    if (!key.descending) take(u"a");
    keys.push_back(std::move(key));
  } while (take(u","));
  if (next().kind != Token::Kind::End) fail_at_next();
  return keys;
}

Expression ExpressionParser::part() {
  // Sets the outer tree aside, so that the references and aggregates found inside are collected in
  // the new one. The outer tree returns below.
  const auto outer = std::exchange(tree_, std::make_shared<Expression::Tree>());
  const int start = next().start;
  tree_->root = alternatives();
  // alternatives() has used at least one token or thrown, so there is a token before at_. In "sum(
  // a + b for all)" the text of the part is "a + b".
  const int end = tokens_[at_ - 1].end;
  const auto tree = std::exchange(tree_, outer);
  return Expression(source_.mid(start, end - start), tree);
}

// Calls conjunction() for each side, so a or b and c means a or (b and c).
Operand ExpressionParser::alternatives() {
  Operand left = conjunction();
  while (take(u"or")) left = logic(std::move(left), conjunction(), true);
  return left;
}

Operand ExpressionParser::conjunction() {
  Operand left = negation();
  while (take(u"and")) left = logic(std::move(left), negation(), false);
  return left;
}

namespace {

// An initializer list would have to copy its elements, and an Operand can only be moved.
template <class... Operands>
std::vector<Operand> listed(Operands... operands) {
  std::vector<Operand> list;
  (list.push_back(std::move(operands)), ...);
  return list;
}

}  // namespace

// `not` binds more weakly than comparisons: not a = b means not (a = b). The negation of null is
// null.
Operand ExpressionParser::negation() {
  const Nesting nesting(*this);
  if (!take(u"not")) return operation(0);
  return call([](const Value* v) { return v->is_null() ? Value() : Value(int(!v->is_true())); }, Kind::Number,
              listed(negation()));
}

// Each level takes its operands from the next stronger one. In 2 + 3 * 4, the right side of `+` is
// already the product 12.
Operand ExpressionParser::operation(int strength) {
  if (strength > strongest) return signed_operand();
  Operand left = operation(strength + 1);
  for (;;) {
    const auto found = std::find_if(std::begin(operators), std::end(operators), [&](const Operator& o) {
      return o.strength == strength && next().is(o.symbol);
    });
    if (found == std::end(operators)) return left;
    ++at_;
    // Asking for a stronger operator leaves the next equal one to this loop, so 1 - 2 - 3 is (1 -
    // 2) - 3 = -4.
    Operand right = operation(strength + 1);
    // The types must be read before both operands are moved into the call.
    const Kind type = result_type(*found, left->type, right->type);
    left = call(found->function, type, listed(std::move(left), std::move(right)));
  }
}

// The sign binds more tightly than `*` and may be repeated: -2 * 3 is (-2) * 3, and 2 * -3 needs
// no parentheses. There is no sign `+`.
Operand ExpressionParser::signed_operand() {
  const Nesting nesting(*this);
  if (!take(u"-")) return operand();
  return call([](const Value* v) { return -*v; }, Kind::Number, listed(signed_operand()));
}

Operand ExpressionParser::operand() {
  // The tokens never change after construction, so this reference stays valid when at_ moves on.
  const Token& token = next();
  if (token.kind == Token::Kind::Name) return name();
  if (take(u"(")) {
    Operand inner = alternatives();
    expect(u")");
    return inner;
  }
  if (token.kind == Token::Kind::Text) {
    ++at_;
    return constant(token.text);
  }
  if (token.kind != Token::Kind::Number) fail_at_next();
  // The token may be any run of digits and points, such as "1.2.3", so it still has to prove to be
  // a number.
  const auto number = read_number(token.text);
  if (!number) fail("\"" + token.text + "\" is no number", token);
  ++at_;
  return constant(*number);
}

Operand ExpressionParser::name() {
  const Token& name = next();
  ++at_;
  // Only a parenthesis makes a name a function, so a column may be called "if" or "sum".
  if (take(u"(")) return function(name);
  if (!resolver_) return unbound();
  const auto reference = (*resolver_)(name.text);
  if (!reference) fail("nothing here is called \"" + name.text + "\"", name);
  // Adds an entry for each use, so a + a lists the column twice.
  tree_->references.push_back(*reference);
  return lookup(*reference);
}

// Starts behind the opening parenthesis, and each way out that returns has taken the closing one.
// The names tested first have a grammar of their own and hide library functions with the same
// name.
Operand ExpressionParser::function(const Token& name) {
  if (name.is(u"if")) return condition();
  if (name.is(u"case")) return choice();
  if (name.is(u"original")) return original();
  if (name.is(u"sum")) return total(Aggregate::Function::Sum);
  if (name.is(u"cumulativesum")) return total(Aggregate::Function::CumulativeSum);
  if (name.is(u"crosstabsum")) return total(Aggregate::Function::CrosstabSum);

  std::vector<Operand> values = arguments();
  // A function with another number of arguments doesn't end the search, so a program's function
  // may share its name with a built-in one if their numbers of arguments differ.
  if (const BuiltIn* found = find_built_in(name.text, values.size()))
    return call(found->function, found->type, std::move(values));
  if (const RowBuiltIn* found = find_row_built_in(name.text); found && values.empty())
    return call(found->function, found->type);
  if (ProgramFunction* found = find_program_function(name.text);
      found && std::size_t(found->arguments()) == values.size()) {
    tree_->reads_database |= found->reads_database();
    return call(*found, std::move(values));
  }
  // Applies without a resolver too: only functions with unknown names are then accepted.
  if (is_function(name.text))
    fail(QString("\"%1\" doesn't take %2 arguments").arg(name.text).arg(values.size()), name);
  if (resolver_) fail("there is no function \"" + name.text + "\"", name);
  return unbound();
}

std::vector<Operand> ExpressionParser::arguments() {
  std::vector<Operand> values;
  if (take(u")")) return values;
  do values.push_back(alternatives());
  while (take(u","));
  expect(u")");
  return values;
}

Operand ExpressionParser::condition() {
  Operand condition = alternatives();
  expect(u",");
  Operand then = alternatives();
  expect(u",");
  Operand otherwise = alternatives();
  expect(u")");
  // The "::" selects the function from nodes.h. Without it, the name would mean the local operand.
  return ::condition(std::move(condition), std::move(then), std::move(otherwise));
}

Operand ExpressionParser::choice() {
  Operand subject = alternatives();
  std::vector<Branch> branches;
  // Requires at least one branch, from which the node takes its type.
  do {
    expect(u"when");
    Operand when = alternatives();
    expect(u"then");
    branches.push_back({std::move(when), alternatives()});
  } while (next().is(u"when"));
  Operand otherwise = take(u"else") ? alternatives() : constant(null);
  expect(u")");
  return ::choice(std::move(subject), std::move(branches), std::move(otherwise));
}

Operand ExpressionParser::original() {
  const Token& column = next();
  ++at_;
  expect(u")");
  if (!resolver_) return unbound();
  const auto reference = (*resolver_)(column.text);
  // Only columns have an original value. The node keeps just the index, so a computed field would
  // be mistaken for the column with the same index.
  if (!reference || reference->kind != Reference::Kind::Column)
    fail("\"" + column.text + "\" is no column", column);
  tree_->references.push_back(*reference);
  return ::original(*reference);
}

Operand ExpressionParser::total(Aggregate::Function function) {
  auto aggregate = std::make_shared<Aggregate>();
  aggregate->function = function;
  // Each occurrence gets a new id, even if the same sum is written twice.
  aggregate->id = next_aggregate_id();
  aggregate->operand = std::make_shared<const Expression>(part());
  if (take(u"for")) aggregate->range = range();
  expect(u")");

  const std::vector<Reference>& inner = aggregate->operand->references();
  // The operand has a tree of its own, so its references are copied here. Otherwise the outer
  // expression wouldn't list a column that only the sum uses.
  tree_->references.insert(tree_->references.end(), inner.begin(), inner.end());
  tree_->aggregates.push_back(aggregate);
  return ::total(std::move(aggregate));
}

Aggregate::Range ExpressionParser::range() {
  if (take(u"all")) return Aggregate::Range::All;
  if (take(u"crosstab")) return Aggregate::Range::Crosstab;
  if (take(u"graph")) return Aggregate::Range::Graph;
  // The word is optional: "for 1" means the same as "for group 1".
  take(u"group");
  const Token& group = next();
  if (group.kind != Token::Kind::Number || (group.text != u"1" && group.text != u"2"))
    fail("\"all\", \"group 1\", \"group 2\", \"crosstab\" or \"graph\" is missing", group);
  ++at_;
  return group.text == u"1" ? Aggregate::Range::Group1 : Aggregate::Range::Group2;
}

// Moves on only after a match. A quoted text never matches, so 'and' isn't taken for the operator.
// Words must be given in lower case, as the tokens hold them.
bool ExpressionParser::take(QStringView symbol_or_word) {
  if (!next().is(symbol_or_word)) return false;
  ++at_;
  return true;
}

void ExpressionParser::expect(QStringView symbol_or_word) {
  if (!take(symbol_or_word)) fail("\"" + symbol_or_word.toString() + "\" is missing", next());
}

void ExpressionParser::fail(const QString& message, const Token& where) const {
  throw Expression::Fault{message, where.start};
}

void ExpressionParser::fail_at_next() const {
  if (next().kind == Token::Kind::End) fail("something is missing at the end", next());
  // Quotes the source rather than the token, whose text has lost its quotes or capital letters.
  fail("\"" + source_.mid(next().start, next().end - next().start) + "\" has no meaning here", next());
}
