// Splits the text of an expression into tokens.
#pragma once

#include <QString>
#include <vector>

struct Token {
  enum class Kind { Number, Text, Name, Symbol, End };
  Kind kind;
  QString text;  // a text without its quotes, a name in lower case
  int start, end;

  bool is(QStringView symbol_or_word) const {
    return (kind == Kind::Symbol || kind == Kind::Name) && text == symbol_or_word;
  }
};

// Returns all tokens, and an End after the last. Throws an Expression::Fault.
std::vector<Token> read_tokens(const QString& source);
