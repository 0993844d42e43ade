// Reads a definition file: its statements, its bands and the objects on them.
#pragma once

#include "runtime/datawindow/reading/objects.h"

class DefinitionReader {
 public:
  // `definition` has only its name and source; read() fills it.
  explicit DefinitionReader(Definition& definition);
  // Returns the first mistake, if any.
  Mistake read();

 private:
  using Statement = void (DefinitionReader::*)(Words&);
  static const QHash<QString, Statement>& statements();

  void read_line(const SourceLine& line);
  bool read_band(const QString& first, Words& words);
  // Returns the next line that is indented below the present statement, or null after the last.
  const SourceLine* next_below();
  void expect_none_below();

  void read_arguments(Words& words);
  void read_colour(Words& words);
  void read_sort(Words& words);
  void read_prefer(Words& words);
  void read_filter(Words& words);
  void read_whole(Words& words);
  void read_balances(Words& words);
  void read_update(Words& words);
  void read_select(Words& words);
  void read_columns(Words& words);
  void read_column(Words& words);
  void read_crosstab(Words& words);

  Definition& definition_;
  Mistake mistake_;
  std::vector<SourceLine> lines_;
  std::size_t next_ = 0;  // the line after the one being read
  int indent_ = 0;        // of the statement being read
  ObjectReader objects_;
};
