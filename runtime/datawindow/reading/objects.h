// Reads the drawing objects of a definition file: their kinds, places and looks.
#pragma once

#include <QHash>

#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/reading/words.h"

class ObjectReader {
 public:
  ObjectReader(Definition& definition, Mistake& mistake) : definition_(definition), mistake_(mistake) {}

  // Reads `style  A  right font 6`: the word A then stands for these properties.
  void read_style(Words& words);
  // Reads `codes  exige  "obligatorio" S, "opcional" N`: a named list of fixed choices.
  void read_codes(Words& words);
  // Reads `default  height 52 font 8`: the default properties of all objects that follow.
  void read_default(Words& words);

  // Returns false if the line doesn't begin with a kind of object.
  bool read(Band::Kind band, Words& words);
  // Reads a line below an object: an expression that sets a property for each row, or more constant
  // properties.
  void read_property_line(Words& words);
  void clear(Band::Kind band);
  // Adds the titles above their columns. Call this after the last line, because any line may move a column.
  void write_titles();

 private:
  using Property = void (*)(ObjectReader&, Words&, DrawingObject&);
  static const QHash<QString, Property>& properties();

  void read_titles(Band::Kind band, Words& words);
  void read_title(Words& words, DrawingObject& object);
  void read_place(Words& words, DrawingObject& object);
  void read_properties(Words& words, DrawingObject& object);
  std::shared_ptr<const CodeTable> codes(Words& words);

  Definition& definition_;
  Mistake& mistake_;
  QHash<QString, std::vector<Word>> styles_;
  QHash<QString, std::shared_ptr<const CodeTable>> codes_;
  DrawingObject default_;
  std::array<std::optional<DrawingObject>, Band::Count> titles_;  // place and look of each band's titles
  QHash<QString, QString> title_names_;  // by column: the title's name, if it isn't "t_<column>"
  std::size_t current_ = 0;              // the object last read
  int tab_ = 0;
};
