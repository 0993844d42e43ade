// Reads the drawing objects of a definition file: what they are, where they stand and how they look.
#pragma once

#include <QHash>

#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/reading/words.h"

class ObjectReader {
 public:
  ObjectReader(Definition& definition, Mistake& mistake) : definition_(definition), mistake_(mistake) {}

  // style  A  right font 6
  void read_style(Words& words);
  // codes  exige  "obligatorio" S, "opcional" N
  void read_codes(Words& words);
  // default  height 52 font 8
  void read_default(Words& words);

  // False when the line begins with no kind of object.
  bool read(Band::Kind band, Words& words);
  // A line below an object: a rule for each row, or more of its properties.
  void read_property_line(Words& words);

 private:
  using Property = void (*)(ObjectReader&, Words&, DrawingObject&);
  static const QHash<QString, Property>& properties();

  void read_place(Words& words, DrawingObject& object);
  void read_properties(Words& words, DrawingObject& object);
  std::shared_ptr<const CodeTable> codes(Words& words);

  Definition& definition_;
  Mistake& mistake_;
  QHash<QString, std::vector<Word>> styles_;
  QHash<QString, std::shared_ptr<const CodeTable>> codes_;
  DrawingObject default_;
  std::size_t current_ = 0;  // the object last read
  int tab_ = 0;
};
