// Parses the text of an expression into a tree. Throws an Expression::Fault.
#pragma once

#include "runtime/expression/nodes.h"
#include "runtime/expression/tokens.h"

class ExpressionParser {
 public:
  // Without a resolver, names and unknown functions are accepted, and give null.
  ExpressionParser(const QString& source, const Resolver* resolver);

  Expression whole();
  std::vector<SortKey> sort_keys();

 private:
  class Nesting;

  // These functions parse the operators, from those that bind weakest to those that bind strongest.
  Operand alternatives();
  Operand conjunction();
  Operand negation();
  Operand operation(int strength);
  Operand signed_operand();
  Operand operand();

  Operand name();
  Operand function(const Token& name);
  Operand condition();
  Operand choice();
  Operand original();
  Operand total(Aggregate::Function function);
  Aggregate::Range range();
  std::vector<Operand> arguments();
  // Parses an expression with a tree of its own, such as a sort criterion or what a sum adds up.
  Expression part();

  const Token& next() const { return tokens_[at_]; }
  bool take(QStringView symbol_or_word);
  void expect(QStringView symbol_or_word);
  [[noreturn]] void fail(const QString& message, const Token& where) const;
  [[noreturn]] void fail_at_next() const;

  const QString source_;
  const Resolver* resolver_;
  const std::vector<Token> tokens_;
  std::size_t at_ = 0;
  int depth_ = 0;
  std::shared_ptr<Expression::Tree> tree_;  // the expression as parsed so far
};
