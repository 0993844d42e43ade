// Takes the columns from the query, and resolves the names in expressions.
#include "runtime/datawindow/reading/completion.h"

#include <QRegularExpression>
#include <algorithm>

#include "runtime/database/named_sql.h"
#include "runtime/datawindow/reading/lines.h"

// fail() uses these to find a wrong name in the file. They match the text before the name: `listed` in a line
// below `columns`, `computed` in that of a computed field.
static const char* const listed = "^(?:\\d+\\s+)?";
static const char* const computed = "^(?:compute|value)\\s+";

// Each step needs what the one before has built: binding looks names up in names_, and their types
// come from the columns. A step may record a fault and still run to its end; fail() keeps the
// first one, and the later steps are then skipped.
QString Completion::run() {
  if (definition_.select.isEmpty()) {
    check_stated_columns();
  } else {
    take_columns();
  }
  if (fault_.isEmpty()) index_names();
  if (fault_.isEmpty()) place_columns();
  if (fault_.isEmpty()) bind_all();
  definition_.is_complete = fault_.isEmpty();
  return fault_;
}

// A type of kind Null marks a column that is mentioned in the file but has no type. Without a
// query nothing else can supply the type.
void Completion::check_stated_columns() {
  for (const Definition::Column& column : definition_.columns)
    if (column.type.kind == Value::Kind::Null)
      fail("this column is not listed under \"columns\"", "^column\\s+", column.name);
}

void Completion::take_columns() {
  if (!connection_) return fail("the query's columns are known only with a connection", "^", "select");
  const Query query(*connection_, definition_.select);
  if (!query.is_valid()) return fail_in_query(connection_->sqlerrtext().text());
  for (const QString& argument : query.argument_names()) {
    const auto declared = std::find_if(definition_.arguments.begin(), definition_.arguments.end(),
                                       [&](const auto& known) { return Name(known.name) == Name(argument); });
    // The loop goes on after a fault, since fail() ignores all but the first.
    if (declared == definition_.arguments.end()) fail("this argument is not declared", ":", argument);
  }
  // The order matters: name_columns() makes one column for each column of the query, in the same
  // order, and mark_written_columns() relies on equal indices in both lists.
  name_columns(query.columns());
  mark_written_columns(query.columns());
}

// Joins the query's columns with what the file states about them.
void Completion::name_columns(const std::vector<Query::Column>& found) {
  // The list is emptied and built anew in the query's order. Entries that find their column are
  // taken out of "stated", so what remains at the end matches nothing.
  std::vector<Definition::Column> stated = std::exchange(definition_.columns, {});
  for (const Query::Column& source : found) {
    const int position = int(definition_.columns.size()) + 1;
    auto entry = std::find_if(stated.begin(), stated.end(), [&](const auto& column) {
      // An entry with a position is matched by position alone and keeps its own name, so it can
      // rename a column. An entry without one is matched by name.
      return column.position > 0 ? column.position == position : column.name == source.name;
    });
    Definition::Column column;
    if (entry != stated.end()) {
      column = *entry;
      stated.erase(entry);
      if (column.type.kind != Value::Kind::Null)
        fail("the query gives the column its type", listed, column.name);
    } else {
      column.name = source.name;
    }
    // Makes the name unique among the columns before it. If a query takes "nit" three times, they
    // become "nit", "nit_2" and "nit_3".
    for (int i = 2; definition_.column_index(column.name) >= 0; ++i)
      column.name = source.name + u'_' + QString::number(i);
    column.type = source.type;
    definition_.columns.push_back(std::move(column));
  }
  if (!stated.empty()) fail("the query has no such column", listed, stated.front().name);
}

// Gives a field to the columns that are written back. Keys are written in any case, the others if
// "update_only" is empty or lists them. With the key "nit" and "update_only" holding "nombre", a
// third column of the table gets no field here.
void Completion::mark_written_columns(const std::vector<Query::Column>& found) {
  const auto names = [](const std::vector<QString>& list, const QString& field) {
    return std::find(list.begin(), list.end(), field) != list.end();
  };
  QStringList written;
  for (std::size_t i = 0; i < found.size(); ++i) {
    const QString& field = found[i].field;
    if (definition_.update_table.isEmpty() || found[i].table != definition_.update_table) continue;
    // If the query takes a field twice, only its first column is written.
    if (written.contains(field)) continue;
    Definition::Column& column = definition_.columns[i];
    column.key = names(definition_.update_keys, field);
    if (column.key || definition_.update_only.empty() || names(definition_.update_only, field)) {
      column.field = field;
      written += field;
    }
  }
  // A listed field that isn't in "written" is either absent from the query or comes from another
  // table than the one updated.
  for (const auto* list : {&definition_.update_keys, &definition_.update_only})
    for (const QString& field : *list)
      if (!written.contains(field)) fail("the query doesn't take this column", "^update\\b.*\\b", field);
}

// Later entries replace earlier ones of the same name, so a column or a computed field hides an
// argument. A column and a computed field can't share a name.
void Completion::index_names() {
  for (std::size_t i = 0; i < definition_.arguments.size(); ++i)
    names_[definition_.arguments[i].name] = {Reference::Kind::Argument, int(i),
                                             definition_.arguments[i].type};
  for (std::size_t i = 0; i < definition_.objects.size(); ++i) {
    const DrawingObject& object = definition_.objects[i];
    if (object.kind != DrawingObject::Kind::Compute || object.name.isEmpty()) continue;
    if (definition_.column_index(object.name) >= 0)
      fail("a column has this name already", computed, object.name);
    // The type is still unknown here. resolve() adds it once the field's expression is bound.
    names_[object.name] = {Reference::Kind::Compute, int(i)};
  }
  for (std::size_t i = 0; i < definition_.columns.size(); ++i)
    names_[definition_.columns[i].name] = {Reference::Kind::Column, int(i), definition_.columns[i].type.kind};
}

void Completion::place_columns() {
  for (DrawingObject& object : definition_.objects) {
    if (object.kind != DrawingObject::Kind::Column) continue;
    object.column = definition_.column_index(object.name);
    if (object.column < 0) return fail("there is no such column", "^column\\s+", object.name);
    fit_edit_style(object);
  }
}

// The file states masks and codes as texts. What they mean depends on the column's type.
void Completion::fit_edit_style(DrawingObject& object) {
  const Value::Kind kind = definition_.columns[object.column].type.kind;
  EditStyle& edit = object.edit;
  if (edit.codes) edit.codes = typed(edit.codes, kind);
  if (edit.kind != EditStyle::Kind::Mask) return;
  // For text, the pattern moves into a TextMask and is left empty. For other types it serves as
  // the display format, unless the object states a format itself.
  if (kind == Value::Kind::Text) {
    edit.mask = TextMask(std::exchange(edit.pattern, {}));
  } else if (object.format.is_plain()) {
    object.format = Format(edit.pattern);
  }
}

// Converts the stored values of a code list to the column's type. It converts a copy, because
// columns of other types may share the list, and keeps the result by list and type, so that
// columns with equal types share one copy.
std::shared_ptr<const CodeTable> Completion::typed(const std::shared_ptr<const CodeTable>& codes,
                                                   Value::Kind kind) {
  if (kind == Value::Kind::Text) return codes;
  std::shared_ptr<const CodeTable>& known = typed_codes_[{codes.get(), int(kind)}];
  if (!known) {
    CodeTable table = *codes;
    for (Code& code : table) code.stored = code.stored.as(kind);
    known = std::make_shared<const CodeTable>(std::move(table));
  }
  return known;
}

void Completion::bind_all() {
  // The states must exist before the first bind(), because resolve() looks at them for fields
  // anywhere in the list, also further down.
  computes_.assign(definition_.objects.size(), State::Free);
  for (std::size_t i = 0; i < definition_.objects.size(); ++i) {
    DrawingObject& object = definition_.objects[i];
    // Done for objects of every kind: bind() returns at once if the expression is empty.
    bind_compute(int(i));
    for (const auto setting : row_settings) bind((object.*setting).rule);
    if (!object.by.isEmpty()) expect_name(object.by, "\\bby\\s+");
  }
  bind(definition_.filter);
  bind(definition_.crosstab_column);
  for (SortKey& key : definition_.sort) bind(key.expression);
  for (const QString& group : definition_.groups)
    if (!group.isEmpty()) expect_name(group, "^group\\s+\\d\\s+");
  if (!definition_.preferred.isEmpty()) expect_name(definition_.preferred, "^prefer\\s+");
  for (const QString& row : definition_.crosstab_rows) expect_name(row, "^crosstab\\b.*\\b");
  for (const auto& [name, graph] : definition_.graphs) expect_name(graph.category, "\\bcategory\\s+");
}

void Completion::bind(Expression& expression) {
  if (expression.is_empty() || !fault_.isEmpty()) return;
  Expression::Fault fault;
  // Binding calls resolve() for names, which may bind other computed fields first and so come back
  // to this method.
  Expression bound = expression.bound([this](const Name& name) { return resolve(name); }, &fault);
  // If resolve() has already recorded a circular field, that message stays.
  if (bound.is_empty()) return fail(fault.message, "", expression.source(), fault.position);
  expression = std::move(bound);
}

// Binds a computed field before those that use it, so that its type is known and circular ones are found.
void Completion::bind_compute(int object) {
  // "Bound" means done, and "Binding" that a field further up the call chain is waiting for this
  // one. If a uses b and b uses a, binding a starts b, which asks for a while a is still
  // "Binding"; resolve() reports that.
  if (computes_[object] != State::Free) return;
  computes_[object] = State::Binding;
  bind(definition_.objects[object].expression);
  computes_[object] = State::Bound;
}

// Returns nothing for an unknown name.
std::optional<Reference> Completion::resolve(const Name& name) {
  const auto known = names_.find(name.folded());
  if (known == names_.end()) return {};
  if (known->kind == Reference::Kind::Compute) {
    const DrawingObject& object = definition_.objects[known->index];
    if (computes_[known->index] == State::Binding)
      fail("this field is computed from itself", computed, object.name);
    // The type can be read only after this call. Binding adds nothing to names_, so "known" stays
    // valid.
    bind_compute(known->index);
    known->type = object.expression.type();
  }
  return *known;
}

// Computed fields pass too, as names_ holds them beside the columns.
void Completion::expect_name(const QString& name, const char* before) {
  if (!names_.contains(name)) fail("there is no such column", before, name);
}

void Completion::fail(const QString& message, const QString& before, const QString& text, int position) {
  if (!fault_.isEmpty()) return;
  // The text must be the first captured group, so groups in "before" are written as "(?:...)". The
  // end of the pattern keeps "nit" from being found in "nit_2".
  const QRegularExpression sought(before + "(" + QRegularExpression::escape(text) + ")(?!\\w)",
                                  QRegularExpression::CaseInsensitiveOption);
  SourcePlace place{1, 1, definition_.name};
  Mistake none;
  for (const SourceLine& line : read_lines(definition_.name, definition_.source, none)) {
    const QRegularExpressionMatch match = sought.match(line.text);
    if (!match.hasMatch()) continue;
    place = line.place(match.capturedStart(1) + position);
    break;
  }
  fault_ = place.tell(message);
}

// Converts a place that the database reports to one in the definition's query. The database got another text,
// in which each argument was a "?".
static qsizetype place_in_query(const QString& sql, int line, int column) {
  qsizetype start = 0;
  while (--line > 0) start = sql.indexOf(u'\n', start) + 1;
  // Returns how long the text sent to the database is for the first "end" characters of the query.
  const auto sent = [&](qsizetype end) {
    const NamedSql named(sql.left(end));
    return named.text(std::vector<int>(named.places().size())).size();
  };
  // With "a = :nit and b" the database got "a = ? and b". It reports b in column 11, so 10
  // characters come before it, and the loop stops at offset 13, where b stands in the definition.
  const qsizetype sought = sent(start) + column - 1;
  qsizetype place = start;
  while (place < sql.size() && sent(place + 1) <= sought) ++place;
  return place;
}

void Completion::fail_in_query(const QString& message) {
  static const QRegularExpression told("line (\\d+), column (\\d+)");
  const QRegularExpressionMatch match = told.match(message);
  Mistake none;
  const std::vector<SourceLine> lines = read_lines(definition_.name, definition_.source, none);
  // The last "select" is sought, because lines of other definitions may come before this file's
  // own.
  const auto last = std::find_if(lines.rbegin(), lines.rend(), [](const SourceLine& line) {
    return line.indent == 0 && line.text.startsWith("select");
  });
  if (!match.hasMatch() || last == lines.rend()) return fail(message, "^", "select");
  // Turns the reverse iterator into an index: with five lines and "select" at index 3, the
  // difference is 4, less 1 is 3.
  const SourceLine query = text_below(lines, std::size_t(lines.rend() - last) - 1);
  const qsizetype at = place_in_query(query.text, match.captured(1).toInt(), match.captured(2).toInt());
  // Written without asking for an earlier fault: take_columns() calls this before any other check
  // could have failed.
  fault_ = query.place(at).tell(message);
}
