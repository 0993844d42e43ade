// Reads the statements of definition files.
#include "runtime/datawindow/reading/reader.h"

namespace {

// Fills a Definition from the indented lines of its source. read() moves the cursor next_ over
// lines_ and gives each statement to read_line(), which chooses a handler by the first word.
// Handlers whose content stands on deeper lines fetch it with next_below(), which moves the same
// cursor, so read() goes on behind what they took. Drawing objects are passed to objects_, and
// both readers record mistakes in the shared mistake_, which ends the reading.
std::vector<QString> names(Words& words, const char* what) {
  std::vector<QString> names;
  // The name comes before the test for a comma, so a list has at least one name, and a comma at
  // the end of the line is a mistake because a name must follow it.
  do names.push_back(words.name(what));
  while (words.take(QLatin1String(",")));
  return names;
}

}  // namespace

// Members are initialised in the order the class declares them, so mistake_ must stay declared
// above lines_ and objects_, which are given it here.
DefinitionReader::DefinitionReader(Definition& definition)
    : definition_(definition),
      lines_(read_lines(definition.name, definition.source, mistake_)),
      objects_(definition, mistake_) {}

// Maps a statement's first word to its handler, so a new statement needs an entry here.
// read_line() looks here last, after the kinds, `style`, `codes`, `default` and the bands.
const QHash<QString, DefinitionReader::Statement>& DefinitionReader::statements() {
  using R = DefinitionReader;
  static const QHash<QString, Statement> statements{
      {"arguments", &R::read_arguments}, {"colour", &R::read_colour},     {"sort", &R::read_sort},
      {"filter", &R::read_filter},       {"update", &R::read_update},     {"select", &R::read_select},
      {"columns", &R::read_columns},     {"crosstab", &R::read_crosstab}, {"whole", &R::read_whole},
      {"balances", &R::read_balances},   {"prefer", &R::read_prefer},
  };
  return statements;
}

// next_ is advanced before the statement is read. While a handler runs and has taken no line
// below, its own line is therefore lines_[next_ - 1], which read_sort() and read_select() rely on.
Mistake DefinitionReader::read() {
  while (next_ < lines_.size() && !mistake_.is_made()) read_line(lines_[next_++]);
  objects_.write_titles();
  return mistake_;
}

void DefinitionReader::read_line(const SourceLine& line) {
  using enum Definition::Kind;
  static const QHash<QString, Definition::Kind> kinds{
      {"form", Form},     {"blocks", Blocks},     {"list", List},         {"grid", Grid},
      {"report", Report}, {"crosstab", Crosstab}, {"richtext", RichText}, {"data", Data}};
  // Must be set before any handler runs, because next_below() compares the following lines with
  // it.
  indent_ = line.indent;
  Words words(line, mistake_);
  const QString first = words.name("a statement");
  // `crosstab` alone only states the kind, while `crosstab rows cuenta` has more words and goes on
  // to read_crosstab() through the table of statements.
  if (kinds.contains(first) && (first != u"crosstab" || words.at_end())) {
    definition_.kind = kinds[first];
    words.expect_end();
  } else if (first == u"style") {
    objects_.read_style(words);
  } else if (first == u"codes") {
    objects_.read_codes(words);
  } else if (first == u"default") {
    objects_.read_default(words);
  } else if (!read_band(first, words)) {
    const auto statement = statements().find(first);
    if (statement == statements().end()) return words.fail("there is no statement \"" + first + "\"");
    (this->**statement)(words);
  }
  // Handlers that accept lines below have taken them by now, so a deeper line that is still left
  // belongs to nothing.
  expect_none_below();
}

// Takes a line only if it is indented deeper than the statement. Below a statement at 0, lines at
// 2, 4 and 2 are returned in turn, and the next one at 0 is left for read(). It also returns null
// once a mistake is made, which ends the loops of all callers.
const SourceLine* DefinitionReader::next_below() {
  if (next_ == lines_.size() || lines_[next_].indent <= indent_ || mistake_.is_made()) return nullptr;
  return &lines_[next_++];
}

void DefinitionReader::expect_none_below() {
  if (const SourceLine* line = next_below())
    mistake_.note(line->place(), "nothing stands below the line above");
}

// Returns false only if the first word names neither a band nor a group. No further word has been
// taken then, so read_line() can still try the line as another statement.
bool DefinitionReader::read_band(const QString& first, Words& words) {
  static const QHash<QString, Band::Kind> bands{{"header", Band::Header},
                                                {"detail", Band::Detail},
                                                {"summary", Band::Summary},
                                                {"footer", Band::Footer}};
  // Band::Count stands for "no band yet" down to the test that returns false.
  Band::Kind band = bands.value(first, Band::Count);
  if (first == u"group") {
    const bool second = words.take(QLatin1String("2"));
    if (!second && words.text("the group's number") != u"1") words.fail("a group is 1 or 2");
    if (words.take(QLatin1String("header"))) band = second ? Band::Group2Header : Band::Group1Header;
    if (words.take(QLatin1String("trailer"))) band = second ? Band::Group2Trailer : Band::Group1Trailer;
    // Without `header` or `trailer`, the line states the column to group by: `group 1 cuenta` sets
    // groups[0] and `group 2 mes` sets groups[1].
    if (band == Band::Count) {
      definition_.groups[second] = words.name("the group's column");
      words.expect_end();
      return true;
    }
  }
  if (band == Band::Count) return false;

  // A band without a height comes from the definition that this one is `like`. The band keeps its objects,
  // and the lines below change some of them or add others.
  if (!words.at_end() || definition_.heights[band] == 0) {
    // Also reached if the band has no height so far and none is stated, and number() then records
    // that it is missing.
    definition_.heights[band] = words.number("the band's height");
    objects_.clear(band);
  }
  words.expect_end();
  // The first line below the band sets the indent of its objects. If that is 4, a line at 4 is
  // another object, one at 8 gives properties to the object before it, and one at 2 is a mistake
  // although it is still below the band.
  int object_indent = -1;
  while (const SourceLine* line = next_below()) {
    Words object(*line, mistake_);
    if (object_indent < 0) object_indent = line->indent;
    if (line->indent > object_indent) {
      objects_.read_property_line(object);
    } else if (line->indent < object_indent || !objects_.read(band, object)) {
      object.fail("an object is expected here");
    }
  }
  return true;
}

void DefinitionReader::read_arguments(Words& words) {
  static const QHash<QString, Value::Kind> kinds{
      {"text", Value::Kind::Text}, {"number", Value::Kind::Number}, {"date", Value::Kind::Date}};
  do {
    Definition::Argument argument;
    argument.name = words.name("the argument's name");
    const QString type = words.name("the argument's type");
    if (!kinds.contains(type)) words.fail("an argument is a text, number or date");
    // For an unknown type, value() gives a default kind, and the mistake recorded above ends the
    // reading after this statement.
    argument.type = kinds.value(type);
    definition_.arguments.push_back(std::move(argument));
  } while (words.take(QLatin1String(",")));
  words.expect_end();
}

void DefinitionReader::read_colour(Words& words) {
  definition_.colour = words.colour();
  words.expect_end();
}

// The criteria are expressions, which can't be read word by word, so they are taken from the line itself.
void DefinitionReader::read_sort(Words&) {
  const SourceLine& line = lines_[next_ - 1];
  // The offset serves twice: it cuts off the keyword, and it turns a position within the criteria
  // into one within the line. A fault at 3 is thus reported at 7.
  const qsizetype start = QStringLiteral("sort").size();
  Expression::Fault fault;
  definition_.sort = parse_sort(line.text.mid(start), &fault);
  // An empty result is the sign of failure here.
  if (definition_.sort.empty()) mistake_.note(line.place(start + fault.position), fault.message);
}

void DefinitionReader::read_whole(Words& words) {
  definition_.is_whole = true;
  words.expect_end();
}

void DefinitionReader::read_balances(Words& words) {
  definition_.has_balances = true;
  words.expect_end();
}

void DefinitionReader::read_prefer(Words& words) {
  definition_.preferred = words.name("the column that is least");
  words.expect_end();
}

void DefinitionReader::read_filter(Words& words) {
  // Takes what follows the lone "=". expect_end() then rejects any words that stood between
  // `filter` and it.
  definition_.filter = words.expression();
  words.expect_end();
}

// Reads `update documentos  key id_documento`, and perhaps `only idf_periodo_conciliacion` behind it: the
// table and columns to write back.
void DefinitionReader::read_update(Words& words) {
  definition_.update_table = words.name("the table");
  if (!words.take(QLatin1String("key"))) words.fail("\"key\" and the table's key are missing");
  // names() stops at the first word that no comma precedes, so in `key a, b only c` the word
  // `only` is left for the next test.
  definition_.update_keys = names(words, "the key's column");
  if (words.take(QLatin1String("only"))) definition_.update_only = names(words, "a column");
  words.expect_end();
}

void DefinitionReader::read_select(Words& words) {
  words.expect_end();
  // Must come before the loop below, while next_ - 1 is still the line of `select`.
  definition_.select = text_below(lines_, next_ - 1).text;
  if (definition_.select.isEmpty()) words.fail("the query is missing");
  // Skips the lines of the query, which read() would otherwise take for statements.
  while (next_below()) {
  }
}

void DefinitionReader::read_columns(Words& words) {
  words.expect_end();
  while (const SourceLine* line = next_below()) {
    Words column(*line, mistake_);
    read_column(column);
  }
}

// Reads a line below `columns`. A number renames the query's column at that position:
//
// nivel number initial "3"       fecha initial "today"       9 documentos_contables_descripcion
void DefinitionReader::read_column(Words& words) {
  using enum Value::Kind;
  static const QHash<QString, ColumnType> types{
      {"text", {Text, 0, -1}},         {"decimal", {Number, 0, 2}}, {"int", {Number, 0, 0}},
      {"number", {Number, 0, -1}},     {"date", {Date, 0, -1}},     {"time", {Time, 0, -1}},
      {"datetime", {DateTime, 0, -1}},
  };
  // 0 means that the line begins with no number, so it renames nothing.
  const int position = words.at_number() ? words.number("the column's place") : 0;
  // If the definition that this one is `like` has renamed the same column, removes that name.
  if (position > 0)
    std::erase_if(definition_.columns, [&](const auto& column) { return column.position == position; });
  // Comes after the removal above, which would otherwise find this column too once its position is
  // set.
  Definition::Column& column = definition_.stated_column(words.name("the column's name"));
  column.position = position;
  // take() skips `initial` as part of the test, so `nivel initial "3"` passes over the type and
  // reads its value at the end. `nivel number` returns after the type, and `9 descripcion` returns
  // as a mere renaming.
  if (!words.at_end() && !words.take(QLatin1String("initial"))) {
    const QString type = words.name("the column's type");
    if (!types.contains(type)) words.fail("there is no type \"" + type + "\"");
    column.type = types.value(type);
    if (type == u"text" && words.at_number()) column.type.length = words.number("the length");
    // The places must follow `decimal`, whereas the length behind `text` may be left out.
    if (type == u"decimal") column.type.places = words.number("the decimal places");
    if (words.at_end()) return;
    if (!words.take(QLatin1String("initial"))) return words.expect_end();
  } else if (words.at_end() && position > 0) {
    return;
  }
  column.initial = words.text("the initial value");
  words.expect_end();
}

// Reads which columns identify a row of the crosstab, and the expression whose values, such as months, become
// the other columns:
//
// crosstab rows cuenta, nombre_de_cuenta
//          columns = string(mes,"yyyy/mm")
void DefinitionReader::read_crosstab(Words& words) {
  definition_.kind = Definition::Kind::Crosstab;
  if (!words.take(QLatin1String("rows"))) words.fail("\"rows\" is missing");
  definition_.crosstab_rows = names(words, "a column");
  words.expect_end();
  // Takes one line only, so a second one is reported by expect_none_below().
  const SourceLine* line = next_below();
  if (!line) return words.fail("the line \"columns = ...\" is missing below");
  Words columns(*line, mistake_);
  if (!columns.take(QLatin1String("columns"))) columns.fail("\"columns = ...\" is expected here");
  definition_.crosstab_column = columns.expression();
  columns.expect_end();
}
