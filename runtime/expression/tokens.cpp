// Splits expressions into tokens.
#include "runtime/expression/tokens.h"

#include "runtime/expression/expression.h"

namespace {

// Evaluating a longer expression, such as a typed filter, could exhaust the stack.
constexpr std::size_t most_tokens = 4000;

bool begins_name(QChar c) { return c.isLetter() || c == u'_'; }
// Digits and "$" may continue a name but not begin one.
bool continues_name(QChar c) { return c.isLetterOrNumber() || c == u'_' || c == u'$'; }
bool is_digit(QChar c) { return c >= u'0' && c <= u'9'; }

// Reads the quoted text at `at`, and moves `at` behind it. "~" makes the next character literal.
QString read_text(const QString& source, qsizetype& at) {
  // Kept for the error, which points to the opening quote rather than to the end of the source.
  const qsizetype start = at;
  const QChar quote = source[at];
  QString text;
  while (++at < source.size()) {
    if (source[at] == quote) {
      ++at;
      return text;
    }
    // 'a~'b' gives a'b, and "~~" gives a single "~".
    if (source[at] == u'~' && at + 1 < source.size()) ++at;
    text += source[at];
  }
  throw Expression::Fault{"the text that begins here has no closing quote", int(start)};
}

}  // namespace

// Each round skips blanks and reads one token. Characters without a meaning become symbols, which
// the parser rejects.
std::vector<Token> read_tokens(const QString& source) {
  std::vector<Token> tokens;
  qsizetype at = 0;
  const auto skip = [&](auto belongs) {
    while (at < source.size() && belongs(source[at])) ++at;
  };
  for (;;) {
    skip([](QChar c) { return c.isSpace(); });
    const qsizetype start = at;
    // Takes the token's end from `at`, so each branch must first move `at` behind the token.
    const auto add = [&](Token::Kind kind, const QString& text) {
      tokens.push_back({kind, text, int(start), int(at)});
    };
    // The End counts too, so an expression may have 3999 tokens of its own.
    if (tokens.size() == most_tokens) throw Expression::Fault{"this expression is too long", int(start)};
    if (at == source.size()) {
      add(Token::Kind::End, {});
      return tokens;
    }
    const QChar first = source[at];
    if (first == u'\'' || first == u'"') {
      const QString text = read_text(source, at);
      add(Token::Kind::Text, text);
    } else if (begins_name(first)) {
      skip(continues_name);
      // Lower case lets keywords and names match however they are typed.
      add(Token::Kind::Name, source.mid(start, at - start).toLower());
    } else if (is_digit(first) || first == u'.') {
      skip([](QChar c) { return is_digit(c) || c == u'.'; });
      add(Token::Kind::Number, source.mid(start, at - start));
    } else {
      // Tries two characters first, so that "<=" doesn't become "<" and "=". At the end of the
      // source the view is shorter and matches none of the pairs.
      const QStringView two = QStringView(source).mid(at, 2);
      at += two == u"<>" || two == u"<=" || two == u">=" ? 2 : 1;
      add(Token::Kind::Symbol, source.mid(start, at - start));
    }
  }
}
