// One line of a definition file, read word by word. A wrong word is noted as the file's mistake, and the
// reader gets something harmless to go on with.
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
  // Reads the next word when it is this one.
  bool take(QLatin1String word);

  Word next(const char* what);
  QString name(const char* what);  // in lower case
  QString text(const char* what);
  int number(const char* what);
  int colour();  // 255 or rgb(255,0,0)
  // The words up to here stand before the ones not yet read.
  void insert(const std::vector<Word>& words);
  std::vector<Word> rest();

  // What follows " = ".
  bool has_expression() const { return expression_start_ >= 0; }
  Expression expression();

  // Of the word last read.
  SourcePlace place() const { return next_ > 0 ? words_[next_ - 1].place : line_.place(); }
  void fail(const QString& message) { mistake_.note(place(), message); }
  // When something is left unread.
  void expect_end();

 private:
  void split();

  const SourceLine& line_;
  Mistake& mistake_;
  std::vector<Word> words_;
  std::size_t next_ = 0;
  qsizetype expression_start_ = -1;
};
