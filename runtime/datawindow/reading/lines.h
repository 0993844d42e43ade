// The lines of a definition file: comments gone, continued lines joined, those of the files that it builds on
// put in, and what repeats written out.
#pragma once

#include <QString>
#include <vector>

// Line and column of a definition file, from 1.
struct SourcePlace {
  int line = 0, column = 0;
  QString file;

  // "name:line:column: message"
  QString tell(const QString& message) const;
};

// The first mistake of a file; those after it are mostly its consequences.
struct Mistake {
  SourcePlace place;
  QString message;

  bool is_made() const { return !message.isEmpty(); }
  void note(const SourcePlace& at, const QString& what) {
    if (!is_made()) *this = {at, what};
  }
};

struct SourceLine {
  int indent = 0;
  QString text;  // without the blanks around it

  // Where a character of the text came from.
  SourcePlace place(qsizetype offset = 0) const;

  // From `offset` on the text stands at `place`, or all of it comes from the one word there.
  struct Mark {
    qsizetype offset;
    SourcePlace place;
    bool is_taken = false;
  };
  std::vector<Mark> marks;
};

// `name` is the definition's, for the places.
std::vector<SourceLine> read_lines(const QString& name, const QString& source, Mistake& mistake);

// What stands below a line as one text, a line of the file on each of its own; empty when nothing does.
SourceLine text_below(const std::vector<SourceLine>& lines, std::size_t line);
