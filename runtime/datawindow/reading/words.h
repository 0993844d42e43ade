// Reads a line of a definition file word by word. A wrong word is recorded as the file's mistake, and the
// caller gets a harmless value to go on with.
#pragma once

#include "runtime/datawindow/reading/lines.h"
#include "runtime/expression/expression.h"

struct Word {
  QString text;
  bool quoted = false;
  SourcePlace place;
};

class Words {
 public:
  Words(const SourceLine& line, Mistake& mistake);

  bool at_end() const { return next_ == words_.size(); }
  bool at_text() const { return !at_end() && words_[next_].quoted; }
  bool at_number() const;
  // If the next word is this one, skips it and returns true.
  bool take(QLatin1String word);

  Word next(const char* what);
  QString name(const char* what);  // returns the name in lower case
  QString text(const char* what);
  int number(const char* what);
  int colour();  // written as 255 or rgb(255,0,0)
  // Inserts words, which are then read next.
  void insert(const std::vector<Word>& words);
  std::vector<Word> rest();

  // The expression after " = ".
  bool has_expression() const { return expression_start_ >= 0; }
  Expression expression();

  // The place of the word last read.
  SourcePlace place() const { return next_ > 0 ? words_[next_ - 1].place : line_.place(); }
  void fail(const QString& message) { mistake_.note(place(), message); }
  // Records a mistake if there is more on the line.
  void expect_end();

 private:
  void split();

  const SourceLine& line_;
  Mistake& mistake_;
  std::vector<Word> words_;
  std::size_t next_ = 0;
  qsizetype expression_start_ = -1;
};
