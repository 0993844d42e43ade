// The lines of a definition file: comments gone, continued lines joined, and what repeats written out.
#pragma once

#include <QString>
#include <vector>

// Line and column in a file, from 1.
struct SourcePlace {
  int line = 0, column = 0;
};

// The first mistake of a file; those after it are mostly its consequences.
struct Mistake {
  SourcePlace place;
  QString message;

  bool is_made() const { return !message.isEmpty(); }
  void note(SourcePlace at, const QString& what) {
    if (!is_made()) *this = {at, what};
  }
};

struct SourceLine {
  int indent = 0;
  QString text;  // without the blanks around it

  // Where a character of the text came from.
  SourcePlace place(qsizetype offset = 0) const;

  // From `offset` on the text stands at `place` of the file.
  struct Mark {
    qsizetype offset;
    SourcePlace place;
  };
  std::vector<Mark> marks;
};

std::vector<SourceLine> read_lines(const QString& source, Mistake& mistake);
