// Reads the lines of a definition file: removes comments, joins continued lines, inserts the definition that
// this one is `like`, and writes out repeated blocks.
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

// The first mistake in a file. Later ones aren't recorded, because most are consequences of the first.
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

  // Returns where a character of the text is in the file.
  SourcePlace place(qsizetype offset = 0) const;

  // Tells where in the file the text from `offset` on is. All text that a statement `take` has inserted
  // (`is_taken`) has the place of this statement.
  struct Mark {
    qsizetype offset;
    SourcePlace place;
    bool is_taken = false;
  };
  std::vector<Mark> marks;
};

// `name` is the definition's name, for messages.
std::vector<SourceLine> read_lines(const QString& name, const QString& source, Mistake& mistake);

// Joins the lines that are indented below this one into one text, with line breaks. Empty if there are none.
SourceLine text_below(const std::vector<SourceLine>& lines, std::size_t line);
