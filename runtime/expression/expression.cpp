// Parses, binds and evaluates expressions.
#include "runtime/expression/expression.h"

#include "runtime/expression/parser.h"

namespace {

// Returns the result of `read`. If that throws, returns an empty one and fills `fault`.
template <class Result>
Result parsed(Expression::Fault* fault, const std::function<Result()>& read) {
  try {
    return read();
  } catch (const Expression::Fault& found) {
    // Only faults are caught here; any other exception goes on to the caller. On success nothing
    // is written, so a `fault` used for an earlier call keeps its old content.
    if (fault) *fault = found;
    return {};
  }
}

}  // namespace

Expression Expression::parse(const QString& source, Fault* fault) {
  return parsed<Expression>(fault, [&] { return ExpressionParser(source, nullptr).whole(); });
}

// Parses the kept source text a second time, now with a resolver, instead of changing the tree. So
// this expression stays unbound and can be bound again with other names.
Expression Expression::bound(const Resolver& resolver, Fault* fault) const {
  return parsed<Expression>(fault, [&] { return ExpressionParser(source_, &resolver).whole(); });
}

std::vector<SortKey> parse_sort(const QString& criteria, Expression::Fault* fault) {
  return parsed<std::vector<SortKey>>(fault, [&] { return ExpressionParser(criteria, nullptr).sort_keys(); });
}

// The direction is written even when it is ascending. A key with the source " fecha " and
// `descending` set gives "fecha D"; no keys give an empty text.
QString sort_criteria(const std::vector<SortKey>& keys) {
  QStringList criteria;
  for (const SortKey& key : keys)
    criteria += key.expression.source().trimmed() + (key.descending ? " D" : " A");
  return criteria.join(", ");
}

// An empty expression shares one constant tree, so it evaluates to null and has no references, and
// callers needn't test for it first.
const Expression::Tree& Expression::tree() const {
  static const Tree nothing{constant(null), {}, {}, false};
  return tree_ ? *tree_ : nothing;
}

Value Expression::evaluate(const RowContext& row) const { return tree().root->evaluate(row); }
Value::Kind Expression::type() const { return tree().root->type; }
bool Expression::reads_database() const { return tree().reads_database; }
const std::vector<Reference>& Expression::references() const { return tree().references; }
const std::vector<std::shared_ptr<const Aggregate>>& Expression::aggregates() const {
  return tree().aggregates;
}
