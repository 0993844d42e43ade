// The words of an expression.
#pragma once

#include <QString>
#include <vector>

struct Token {
  enum class Kind { Number, Text, Name, Symbol, End };
  Kind kind;
  QString text;  // of a text what it stands for, without its quotes; of a name in lower case
  int start, end;

  bool is(QStringView symbol_or_word) const {
    return (kind == Kind::Symbol || kind == Kind::Name) && text == symbol_or_word;
  }
};

// All of them, with one End behind the last. Throws an Expression::Fault.
std::vector<Token> read_tokens(const QString& source);
