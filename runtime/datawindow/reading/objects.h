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
  // Forgets what stands on a band.
  void clear(Band::Kind band);
  // Once all is read: puts the titles above their columns, which a later line may have moved.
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
  std::array<std::optional<DrawingObject>, Band::Count>
      titles_;                           // where they stand on a band, and their look
  QHash<QString, QString> title_names_;  // by the column's name, where it isn't "t_..."
  std::size_t current_ = 0;              // the object last read
  int tab_ = 0;
};
