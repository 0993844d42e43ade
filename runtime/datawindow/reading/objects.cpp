// Reads drawing objects, their titles and their properties.
#include "runtime/datawindow/reading/objects.h"

namespace {

using Object = DrawingObject;

// "value" is a computed field as well; read() gives it no place and hides it. "titles" and
// "change" are missing here because read() handles them itself.
const QHash<QString, Object::Kind>& kinds() {
  using enum Object::Kind;
  static const QHash<QString, Object::Kind> kinds{
      {"column", Column},       {"compute", Compute},
      {"value", Compute},       {"text", Text},
      {"button", Button},       {"line", Line},
      {"rectangle", Rectangle}, {"roundrectangle", RoundRectangle},
      {"ellipse", Ellipse},     {"groupbox", GroupBox},
      {"graph", Graph},         {"richtext", RichText},
  };
  return kinds;
}

// For these kinds read_place() demands a height. Others may leave it out and keep the one they
// have.
bool has_two_ends(Object::Kind kind) {
  using enum Object::Kind;
  return kind == Line || kind == Rectangle || kind == RoundRectangle || kind == Ellipse || kind == Graph;
}

// Objects of these kinds may have a quoted text behind their place, which they show themselves.
// For columns and computed fields such a text is a title instead, see has_title().
bool holds_text(Object::Kind kind) {
  using enum Object::Kind;
  return kind == Text || kind == Button || kind == GroupBox || kind == RichText;
}

// The title is kept in the object's "text" until write_titles() makes an object of its own from
// it.
bool has_title(Object::Kind kind) { return kind == Object::Kind::Column || kind == Object::Kind::Compute; }

}  // namespace

// Keeps the words unread. read_properties() reads them where the style is used, so a style may
// contain other styles, and a wrong word in it is noticed only there.
void ObjectReader::read_style(Words& words) {
  const QString name = words.text("the style's name");
  // Styles are looked up before properties, so a style of the same name would hide the property.
  if (properties().contains(name)) words.fail("\"" + name + "\" is a property already");
  styles_[name] = words.rest();
}

void ObjectReader::read_codes(Words& words) {
  const QString name = words.name("the list's name");
  // Objects share the table through a pointer. A later list of the same name gets a new table and
  // leaves objects that already use the former one unchanged.
  auto table = std::make_shared<CodeTable>();
  do {
    const QString shown = words.text("the text of an entry");
    // The value is kept as text here. Completion converts it when the column's type is known.
    table->push_back({shown, words.text("the value of an entry")});
  } while (words.take(QLatin1String(",")));
  words.expect_end();
  codes_[name] = std::move(table);
}

void ObjectReader::read_default(Words& words) {
  // A `default` without a height keeps the previous height, because a field without height can't be clicked.
  const int height = default_.height;
  // Apart from the height, nothing carries over from the previous "default": after "default bold"
  // and then "default italic", new objects are italic but not bold.
  default_ = {};
  default_.height = height;
  read_properties(words, default_);
}

// Returns false only if the first word names no object, "titles" or "change". A line with a
// mistake still returns true, because it was recognised.
bool ObjectReader::read(Band::Kind band, Words& words) {
  const QString kind = words.name("an object");
  if (kind == u"titles") {
    read_titles(band, words);
    return true;
  }
  const bool changes = kind == u"change";
  if (!changes && !kinds().contains(kind)) return false;

  const QString name = words.name("the object's name");
  const SourcePlace place = words.place();
  // "-" stands for an object without a name. Any number of these may exist, and none can be
  // changed later.
  const int known = name == u"-" ? -1 : definition_.object_index(name);
  if (changes && known < 0) words.fail("there is no \"" + name + "\" to change");
  if (!changes && known >= 0) words.fail("there already is a \"" + name + "\"");
  // fail() only records the mistake, so the method must leave here, before "known" is used as an
  // index.
  if (changes != (known >= 0)) return true;

  // For a new object this is the index that it gets from push_back() below. read_property_line()
  // uses it to find the object that its line belongs to.
  current_ = std::size_t(changes ? known : int(definition_.objects.size()));
  if (!changes) {
    // A new object starts as a copy of the current default. A changed one keeps its kind, its band
    // and whatever its line doesn't state.
    definition_.objects.push_back(default_);
    definition_.objects.back().band = band;
    definition_.objects.back().kind = kinds().value(kind);
    if (name != u"-") definition_.objects.back().name = name;
  }
  // Taken only after push_back(), which may move all objects in memory.
  Object& object = definition_.objects[current_];
  // Kept for write_titles(), which reports mistakes when the words of this line are gone. After
  // "change" it is the place of that line.
  object.place = place;
  // A "value" has no place in its line. It exists so that expressions can use its result.
  if (kind == u"value") {
    object.height = 0;
    object.visible = 0;
  } else {
    read_place(words, object);
  }
  if (holds_text(object.kind) && words.at_text()) object.text = words.text("the text");
  if (has_title(object.kind) && words.at_text()) read_title(words, object);
  // Must come before read_properties(), which fills this entry in. "change" starts it afresh too,
  // so its line has to state the graph's properties again.
  if (object.kind == Object::Kind::Graph) definition_.graphs[object.name] = {};
  read_properties(words, object);
  const bool is_computed = object.kind == Object::Kind::Compute || object.kind == Object::Kind::Graph;
  // A new computed field or graph must have an expression. With "change" it may be left out, and
  // the old one stays.
  if (is_computed && (!changes || words.has_expression())) object.expression = words.expression();
  words.expect_end();
  return true;
}

// Reads `titles  308 52  bold underlined`: the y, the height and the look of a band's titles.
void ObjectReader::read_titles(Band::Kind band, Words& words) {
  // Starts from the default in force at this line, so a later "default" doesn't affect these
  // titles. A second "titles" line in the same band replaces the first.
  Object& look = titles_[band].emplace(default_);
  look.band = band;
  look.y = words.number("y");
  if (words.at_number()) look.height = words.number("the height");
  read_properties(words, look);
  words.expect_end();
}

// Reads the title behind `column  cuenta  9 0 453`: `"Cuenta"`, or `"Cuenta" as t_4`, which also names the
// title.
void ObjectReader::read_title(Words& words, Object& object) {
  object.text = words.text("the title");
  if (words.take(QLatin1String("as"))) title_names_[object.name] = words.name("the title's name");
  // Looks at this band and those above it: for band 2, the entries 0, 1 and 2. It is checked here
  // as well as in write_titles() so that the message points at the title.
  const auto end = titles_.begin() + object.band + 1;
  if (std::none_of(titles_.begin(), end, [](const auto& titles) { return titles.has_value(); }))
    words.fail("no line \"titles\" above tells where it stands");
}

// Also forgets the band's "titles" line, so titles of bands below may then take their place from
// one further up. Objects behind the erased ones move forward, so indices taken before no longer
// fit.
void ObjectReader::clear(Band::Kind band) {
  std::erase_if(definition_.objects, [band](const Object& object) { return object.band == band; });
  titles_[band].reset();
}

// Adds a text object for each title. It needs the objects in their final form, since a "change"
// can still move or rename what a title depends on.
void ObjectReader::write_titles() {
  // Counted before the loop, as the loop itself appends to the list.
  const std::size_t count = definition_.objects.size();
  for (std::size_t i = 0; i < count && !mistake_.is_made(); ++i) {
    const Object& object = definition_.objects[i];
    if (!has_title(object.kind) || object.text.isEmpty()) continue;
    // The line `titles` of the object's band tells where the title stands. If the band has no such line, the
    // nearest band above that has one counts.
    int band = object.band;
    while (band > 0 && !titles_[band]) --band;
    // read_title() found such a line, but clear() may have removed it since.
    if (!titles_[band]) return mistake_.note(object.place, "no line \"titles\" tells where its title stands");

    Object title = *titles_[band];
    title.kind = Object::Kind::Text;
    // Without "as", the title of "cuenta" is called "t_cuenta". An object without a name gets a
    // title without a name.
    if (!object.name.isEmpty()) title.name = title_names_.value(object.name, "t_" + object.name);
    if (definition_.object_index(title.name) >= 0 && !title.name.isEmpty())
      return mistake_.note(object.place, "there already is a \"" + title.name + "\"");
    title.place = object.place;
    title.text = object.text;
    // The title stands over its column: the horizontal place, the alignment and the crosstab role
    // come from the object, the rest of the look from the "titles" line.
    title.x = object.x;
    title.width = object.width;
    title.alignment = object.alignment;
    title.crosstab = object.crosstab;
    // Titles with more lines begin higher, so that the last lines of all are level.
    const int lines_above = int(title.text.count(u'\n'));
    // The height must still be that of one line here. With y 308, height 52 and one line break, y
    // becomes 256 and the height 104, so the lower edge stays at 360.
    title.y -= lines_above * title.height;
    title.height += lines_above * title.height;
    // This may move the objects in memory, so "object" must not be used after it.
    definition_.objects.push_back(std::move(title));
  }
}

// Without a fourth number the height stays as it is: that of the default for a new object, the
// former one for a changed object.
void ObjectReader::read_place(Words& words, Object& object) {
  object.x = words.number("x");
  object.y = words.number("y");
  object.width = words.number("the width");
  if (has_two_ends(object.kind) || words.at_number()) object.height = words.number("the height");
}

// Reads a line of properties for the object that read() handled last, so there must be one
// already. Such a line holds either plain properties or a single property with an expression.
void ObjectReader::read_property_line(Words& words) {
  using Rule = Setting Object::*;
  // Only these properties can be given by an expression. They are members of type Setting, which
  // holds a rule beside its fixed value.
  static const QHash<QString, Rule> rules{
      {"colour", &Object::colour},   {"background", &Object::background},
      {"visible", &Object::visible}, {"protect", &Object::protect},
      {"skip", &Object::skip},       {"weight", &Object::weight},
  };
  Object& object = definition_.objects[current_];
  if (!words.has_expression()) return read_properties(words, object);
  const auto rule = rules.find(words.name("a property"));
  if (rule == rules.end()) return words.fail("this property takes no expression");
  (object.**rule).rule = words.expression();
  words.expect_end();
}

// Words are taken one by one. A property's function reads its own values from the same words, so
// the next turn starts at the next property. Quoted words are refused, as they can only be values.
void ObjectReader::read_properties(Words& words, Object& object) {
  while (!words.at_end() && !mistake_.is_made()) {
    const Word word = words.next("a property");
    if (const auto style = styles_.find(word.text); !word.quoted && style != styles_.end()) {
      // The style's words take the place of its name, and the loop reads them next. Properties
      // written after the style therefore override it.
      words.insert(*style);
    } else if (const auto property = properties().find(word.text);
               !word.quoted && property != properties().end()) {
      (*property)(*this, words, object);
    } else {
      words.fail("there is no property \"" + word.text + "\"");
    }
  }
}

// Finds only lists that were read before this line. Returns null for an unknown name, after
// recording the mistake.
std::shared_ptr<const CodeTable> ObjectReader::codes(Words& words) {
  const QString name = words.name("the list's name");
  if (!codes_.contains(name)) words.fail("there are no codes \"" + name + "\" above");
  return codes_.value(name);
}

// The functions capture nothing; what they need from the reader comes in as the first parameter.
// Each must read its values in the order in which the file states them.
const QHash<QString, ObjectReader::Property>& ObjectReader::properties() {
  using R = ObjectReader;
  using W = Words;
  using O = Object;
  using Kind = EditStyle::Kind;
  // "tab" without a number continues from the last one: after "tab 20" the next gets 30. This
  // count belongs to the reader and not to the object, so it runs on across objects.
  static const QHash<QString, Property> properties{
      // ---- look
      {"left", [](R&, W&, O& o) { o.alignment = Qt::AlignLeft; }},
      {"right", [](R&, W&, O& o) { o.alignment = Qt::AlignRight; }},
      {"centre", [](R&, W&, O& o) { o.alignment = Qt::AlignHCenter; }},
      {"font", [](R&, W& w, O& o) { o.size = w.number("the size in points"); }},
      {"face", [](R&, W& w, O& o) { o.face = w.text("the typeface"); }},
      {"bold", [](R&, W&, O& o) { o.weight = 700; }},
      {"normal", [](R&, W&, O& o) { o.weight = 400; }},
      {"italic", [](R&, W&, O& o) { o.italic = true; }},
      {"underlined", [](R&, W&, O& o) { o.underline = true; }},
      {"height", [](R&, W& w, O& o) { o.height = w.number("the height"); }},
      {"colour", [](R&, W& w, O& o) { o.colour = w.colour(); }},
      {"background", [](R&, W& w, O& o) { o.background = w.colour(); }},
      {"format", [](R&, W& w, O& o) { o.format = Format(w.text("the format")); }},
      {"wrap", [](R&, W&, O& o) { o.wraps = true; }},
      {"hidden", [](R&, W&, O& o) { o.visible = 0; }},
      {"norepeat", [](R&, W&, O& o) { o.suppress_repeats = true; }},
      {"pen", [](R&, W& w, O& o) { o.pen = w.number("the pen's width"); }},
      {"called", [](R&, W& w, O& o) { o.called = w.text("the name"); }},
      {"by", [](R&, W& w, O& o) { o.by = w.name("the column that sorts it"); }},
      {"picture", [](R&, W& w, O& o) { o.picture = w.text("the picture's name"); }},
      {"border",
       [](R&, W& w, O& o) {
         static const QHash<QString, O::Border> borders{{"none", O::Border::None},
                                                        {"underline", O::Border::Underline},
                                                        {"lowered", O::Border::Lowered},
                                                        {"raised", O::Border::Raised},
                                                        {"box", O::Border::Box}};
         const QString border = w.name("the border");
         // The mistake doesn't end the function; the line below then sets the enumeration's zero
         // value.
         if (!borders.contains(border)) w.fail("a border is none, underline, lowered, raised or box");
         o.border = borders.value(border);
       }},
      {"corners",
       [](R&, W& w, O& o) {
         o.corner_x = w.number("the corners' width");
         o.corner_y = w.number("the corners' height");
       }},
      {"tip",
       [](R&, W& w, O& o) {
         o.tip_title = w.text("the tip's title");
         o.tip = w.text("the tip");
       }},
      {"repeated", [](R&, W&, O& o) { o.crosstab = O::Crosstab::Repeated; }},
      {"behind", [](R&, W&, O& o) { o.crosstab = O::Crosstab::Behind; }},

      // ---- editing
      {"tab", [](R& r, W& w, O& o) { o.tab = r.tab_ = w.at_number() ? w.number("the place") : r.tab_ + 10; }},
      {"protected", [](R&, W&, O& o) { o.protect = 1; }},
      {"required", [](R&, W&, O& o) { o.edit.required = true; }},
      {"initial",
       [](R& r, W& w, O& o) { r.definition_.stated_column(o.name).initial = w.text("the value"); }},
      {"limit", [](R&, W& w, O& o) { o.edit.limit = w.number("the number of characters"); }},
      {"multiline", [](R&, W&, O& o) { o.edit.multiline = o.wraps = true; }},
      {"password", [](R&, W&, O& o) { o.edit.password = true; }},
      {"read_only", [](R&, W&, O& o) { o.edit.read_only = true; }},
      {"criterion", [](R&, W&, O& o) { o.edit.criterion = true; }},
      {"figure", [](R&, W&, O& o) { o.edit.figure = true; }},
      {"mask",
       [](R&, W& w, O& o) {
         o.edit.kind = Kind::Mask;
         // Kept as text, because only the column's type decides whether it becomes a text mask or
         // a format. Completion::fit_edit_style() does that.
         o.edit.pattern = w.text("the mask");
       }},
      {"spin",
       [](R&, W& w, O& o) {
         o.edit.spin_from = w.number("the lowest value");
         o.edit.spin_to = w.number("the highest value");
         o.edit.spin_step = w.number("the step");
       }},
      {"check",
       [](R&, W& w, O& o) {
         o.edit.kind = Kind::CheckBox;
         // Read in a statement of its own, so that the ticked value comes first. The table has
         // exactly two entries, ticked and then not ticked, and neither has a text to show.
         const QString on = w.text("the value when ticked");
         o.edit.codes =
             std::make_shared<CodeTable>(CodeTable{{"", on}, {"", w.text("the value when not ticked")}});
         if (w.at_text()) o.edit.caption = w.text("the text");
       }},
      {"radio",
       [](R& r, W& w, O& o) {
         o.edit.kind = Kind::RadioButtons;
         o.edit.codes = r.codes(w);
       }},
      {"list",
       [](R& r, W& w, O& o) {
         o.edit.kind = Kind::List;
         o.edit.codes = r.codes(w);
       }},
      {"typing", [](R&, W&, O& o) { o.edit.free_typing = true; }},
      {"dropdown",
       [](R&, W& w, O& o) {
         o.edit.kind = Kind::DropDown;
         // Only names are stored here; the list's definition isn't looked up while reading.
         o.edit.child = w.name("the list's definition");
         o.edit.data_column = w.name("the column that is stored");
         o.edit.display_column = w.name("the column that is shown");
       }},

      // ---- graphs
      {"pie", [](R& r, W&, O& o) { r.definition_.graphs[o.name].kind = Graph::Kind::Pie; }},
      {"lines", [](R& r, W&, O& o) { r.definition_.graphs[o.name].kind = Graph::Kind::Line; }},
      {"category",
       [](R& r, W& w, O& o) { r.definition_.graphs[o.name].category = w.name("the categories"); }},
      {"label",
       [](R& r, W& w, O& o) {
         Graph& graph = r.definition_.graphs[o.name];
         graph.label = Format(w.text("the labels' format"));
         // Both numbers may be left out, but a single one is the size, so an angle can't be given
         // without a size.
         if (w.at_number()) graph.label_size = w.number("the labels' size");
         if (w.at_number()) graph.label_angle = w.number("the labels' angle");
       }},
      {"axes",
       [](R& r, W& w, O& o) {
         r.definition_.graphs[o.name].category_axis = w.text("the title of the category axis");
         r.definition_.graphs[o.name].value_axis = w.text("the title of the value axis");
       }},
  };
  return properties;
}
