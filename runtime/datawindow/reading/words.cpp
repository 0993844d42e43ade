// Splits a line of a definition file into words, texts and the expression behind them.
#include "runtime/datawindow/reading/words.h"

#include "runtime/values/functions.h"

// Splits a line into words as soon as it is constructed, and then hands them out one by one as
// next_ moves forward. Text behind a lone "=" isn't split but kept for expression(). Methods that
// miss or reject a word record a mistake and still return a value, so callers need no check after
// each call. The line and the mistake are held by reference and must outlive the object.
Words::Words(const SourceLine& line, Mistake& mistake) : line_(line), mistake_(mistake) { split(); }

// Blanks separate words, and a comma is a word of its own, except inside parentheses.
void Words::split() {
  const QString& text = line_.text;
  // The end of the line counts as a blank, so a "=" that comes last still starts an expression,
  // though an empty one.
  const auto ends_word = [&](qsizetype at) { return at >= text.size() || text[at].isSpace(); };
  for (qsizetype at = 0; at < text.size();) {
    const qsizetype start = at;
    if (text[at].isSpace()) {
      ++at;
    } else if (text[at] == u'#') {
      // A "#" starts a remark only where a word could begin: `a#b` is one word, and quoted text
      // keeps its "#".
      return;
    } else if (text[at] == u'=' && ends_word(at + 1)) {
      expression_start_ = at + 1;
      return;
    } else if (text[at] == u',') {
      words_.push_back({",", false, line_.place(at++)});
    } else if (text[at] == u'"') {
      QString value;
      for (++at; at < text.size(); ++at) {
        const QChar next = at + 1 < text.size() ? text[at + 1] : QChar();
        // A doubled quote stands for one quote, so `"a""b"` gives a"b, and only a single one ends
        // the text.
        if (text[at] == u'"' && next != u'"') break;
        if (text[at] == u'"') ++at;
        if (text[at] == u'\\' && (next == u'n' || next == u't')) {
          value += next == u'n' ? u'\n' : u'\t';
          ++at;
        } else {
          value += text[at];
        }
      }
      if (at == text.size()) mistake_.note(line_.place(start), "this text has no end");
      ++at;
      words_.push_back({value, true, line_.place(start)});
    } else {
      // Blanks and commas count only at depth 0, so `rgb(255, 0, 0)` stays one word.
      for (int depth = 0; at < text.size() && (depth > 0 || (!text[at].isSpace() && text[at] != u','));
           ++at) {
        if (text[at] == u'(') ++depth;
        if (text[at] == u')') --depth;
      }
      words_.push_back({text.mid(start, at - start), false, line_.place(start)});
    }
  }
}

// A quoted "3" is not a number here, though number() would accept it.
bool Words::at_number() const {
  bool ok = false;
  if (!at_end() && !words_[next_].quoted) words_[next_].text.toInt(&ok);
  return ok;
}

// Compares the exact case, unlike name(), which lowers what it returns.
bool Words::take(QLatin1String word) {
  if (at_end() || words_[next_].quoted || words_[next_].text != word) return false;
  ++next_;
  return true;
}

Word Words::next(const char* what) {
  if (!at_end()) return words_[next_++];
  // Points behind the end of the line, where the word should have been, and leaves next_ as it is.
  mistake_.note(line_.place(line_.text.size()), QString("%1 is missing").arg(what));
  return {};
}

QString Words::name(const char* what) {
  const Word word = next(what);
  if (word.quoted || word.text == u",") fail(QString("%1 stands without quotes here").arg(what));
  return word.text.toLower();
}

QString Words::text(const char* what) { return next(what).text; }

int Words::number(const char* what) {
  bool ok = false;
  const int number = next(what).text.toInt(&ok);
  if (!ok) fail(QString("%1 is a whole number").arg(what));
  return number;
}

int Words::colour() {
  const QString word = next("a colour").text;
  bool ok = false;
  const int code = word.toInt(&ok);
  if (ok) return code;
  // mid(4) drops `rgb(` and chopped(1) the closing parenthesis, so `rgb(255,0,0)` leaves
  // "255,0,0", which splits into three parts.
  const QStringList parts = word.startsWith("rgb(") ? word.mid(4).chopped(1).split(u',') : QStringList();
  if (parts.size() != 3) {
    fail("a colour is written as 255 or rgb(255,0,0)");
    return 0;
  }
  return rgb(parts[0].toInt(), parts[1].toInt(), parts[2].toInt());
}

// Inserted words keep the place they came with, so a mistake in one is reported where it was
// written.
void Words::insert(const std::vector<Word>& words) {
  words_.insert(words_.begin() + qsizetype(next_), words.begin(), words.end());
}

std::vector<Word> Words::rest() {
  std::vector<Word> rest(words_.begin() + qsizetype(next_), words_.end());
  // Counts the words as read, so that expect_end() doesn't complain about them.
  next_ = words_.size();
  return rest;
}

Expression Words::expression() {
  if (!has_expression()) {
    mistake_.note(line_.place(line_.text.size()), "an expression is missing: \" = \" and its text");
    return {};
  }
  const QString whole = line_.text.mid(expression_start_);
  const QString source = whole.trimmed();
  // Adds the blanks that trimmed() removed, so a fault is placed correctly: in `filter = a` the
  // expression starts at 8 and its text at 9.
  const qsizetype start = expression_start_ + whole.indexOf(source);
  // Marks the expression as read; otherwise expect_end() would report it.
  expression_start_ = -1;
  Expression::Fault fault;
  Expression expression = Expression::parse(source, &fault);
  if (expression.is_empty()) mistake_.note(line_.place(start + fault.position), fault.message);
  return expression;
}

void Words::expect_end() {
  if (!at_end()) {
    // Steps over the surplus word first, because fail() reports the place of the word last read.
    ++next_;
    fail("\"" + words_[next_ - 1].text + "\" has no meaning here");
  } else if (has_expression()) {
    mistake_.note(line_.place(expression_start_ - 1), "no expression is expected here");
  }
}
