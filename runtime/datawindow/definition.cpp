// Finds definitions by name, and makes them from their files or from a query.
#include "runtime/datawindow/definition.h"

#include <QDir>
#include <QFile>
#include <QHash>

#include "runtime/database/faults.h"
#include "runtime/datawindow/reading/completion.h"
#include "runtime/datawindow/reading/reader.h"
#include "runtime/values/functions.h"

namespace {

// The ":/" prefix reads from the resources that Qt builds into the program, so no definition is
// looked up on disk. The trailing slash is needed because file() only appends the name and ".dw".
const QString folder = QStringLiteral(":/datawindows/");

// All DataWindows share these definitions, which are kept until the program ends.
struct Library {
  // `parsed` also keeps the empty definitions that load() returns for a missing or mistaken file,
  // and the fragments of piece() under keys beginning with "take ". `completed` is filled only by
  // completed(), so a definition already handed out from `parsed` doesn't change.
  QHash<QString, std::shared_ptr<const Definition>> parsed, completed;  // by name
};
Library& library() {
  static Library library;
  return library;
}

// Never returns null. The empty definition counts as complete, so completed() hands it back
// without asking the database. When a file exists but has a mistake, parse() replaces the first
// text of `fault` with the place and message.
std::shared_ptr<const Definition> load(const QString& name) {
  QString fault = "there is no definition \"" + name + "\"";
  if (const QString source = Definition::file(name); !source.isNull())
    if (auto definition = Definition::parse(name, source, &fault)) return definition;
  // named() stores whatever is returned here, so a broken definition is reported at its first use
  // and not at each later one.
  report_fault("Error en la definición de datos", fault);
  auto empty = std::make_shared<Definition>();
  empty->name = name;
  empty->is_complete = true;
  return empty;
}

}  // namespace

// The words "null" and "today" count in any case of letters; any other text is converted to the
// column's type.
Value Definition::Column::initial_value() const {
  if (!initial.is_text()) return initial.as(type.kind);
  const QString text = initial.text();
  if (text.compare("null", Qt::CaseInsensitive) == 0) return null;
  // In a text column "today" stays the plain word. In a date column the present moment is reduced
  // to its date by as().
  if (text.compare("today", Qt::CaseInsensitive) == 0 && type.kind != Value::Kind::Text)
    return now().as(type.kind);
  return initial.as(type.kind);
}

// The key is in lower case, so that "Ventas" and "ventas" share one definition, which also gets
// its name in that form. completed() relies on this: it looks the definition up by its `name`.
std::shared_ptr<const Definition> Definition::named(const QString& name) {
  const QString key = name.toLower();
  if (const auto known = library().parsed.value(key)) return known;
  // The right side runs first, so the entry appears only together with its loaded definition.
  return library().parsed[key] = load(key);
}

// Wraps the fragment in a minimal definition and keeps only the resulting `select`. As that has a
// query, parse() doesn't complete it, and no connection is needed. After a mistake the entry stays
// null, so the next call parses and reports again.
QString Definition::piece(const QString& taken) {
  std::shared_ptr<const Definition>& query = library().parsed["take " + taken];
  QString fault;
  if (!query) query = parse(taken, "select\n  take " + taken, &fault);
  if (query) return query->select;
  report_fault("Error en la definición de datos", fault);
  return {};
}

QString Definition::file(const QString& name) {
  QFile file(folder + name + ".dw");
  return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

std::vector<QString> Definition::names() {
  std::vector<QString> names;
  // chopped(3) removes ".dw": "ventas.dw" becomes "ventas", which named() accepts.
  for (const QString& file : QDir(folder).entryList({"*.dw"}, QDir::Files, QDir::Name))
    names.push_back(file.chopped(3));
  return names;
}

std::shared_ptr<Definition> Definition::parse(const QString& name, const QString& source, QString* fault) {
  auto definition = std::make_shared<Definition>();
  definition->name = name;
  definition->source = source;
  // The reader fills the definition in place, so after a mistake it may be half filled and is
  // dropped.
  const Mistake mistake = DefinitionReader(*definition).read();
  if (mistake.is_made()) {
    *fault = mistake.place.tell(mistake.message);
    return nullptr;
  }
  // Without a query there are no columns to ask the database for, so names can be resolved now.
  // With a query the definition is returned incomplete, and completed() finishes it later.
  if (definition->select.isEmpty() && !definition->complete(nullptr, fault)) return nullptr;
  return definition;
}

// An empty text from Completion means success. If the definition is already complete, `fault`
// isn't touched, so callers must go by the returned value.
bool Definition::complete(Connection* connection, QString* fault) {
  if (is_complete) return true;
  *fault = Completion(*this, connection).run();
  return fault->isEmpty();
}

std::shared_ptr<const Definition> Definition::completed(std::shared_ptr<const Definition> definition,
                                                        Connection& connection, QString* fault) {
  if (definition->is_complete) return definition;
  // Compares pointers, not just names: a control's own changed copy bears the same name, but must
  // neither receive the shared completed definition nor replace it.
  const bool is_shared = library().parsed.value(definition->name) == definition;
  if (is_shared && library().completed.contains(definition->name))
    return library().completed[definition->name];
  // Others may hold the incomplete definition and read it as constant, so the work is done on a
  // copy.
  auto copy = std::make_shared<Definition>(*definition);
  if (!copy->complete(&connection, fault)) return nullptr;
  // Stored only after success, so a failed attempt is repeated at the next call. Once stored, the
  // copy also serves calls with other connections.
  if (is_shared) library().completed[definition->name] = copy;
  return copy;
}

std::shared_ptr<Definition> Definition::from_query(Connection& connection, const QString& sql,
                                                   QString* fault) {
  auto definition = std::make_shared<Definition>();
  definition->select = sql;
  const Query query(connection, sql);
  // The first column that comes from a table decides. In a query that joins several, only this
  // table can be written to.
  for (const Query::Column& column : query.columns())
    if (definition->update_table.isEmpty()) definition->update_table = column.table;

  // Only a table whose whole key is among the columns can be written back.
  auto keys = connection.cursor(
      "SELECT TRIM(s.rdb$field_name) FROM rdb$relation_constraints c "
      "JOIN rdb$index_segments s ON s.rdb$index_name = c.rdb$index_name "
      "WHERE c.rdb$constraint_type = 'PRIMARY KEY' AND c.rdb$relation_name = :tabla ORDER BY "
      "s.rdb$field_position",
      definition->update_table.toUpper());
  // Firebird keeps unquoted names in upper case, hence toUpper() for the search and toLower() for
  // the names used here.
  for (Text key; keys.fetch(key);) definition->update_keys.push_back(key.text().toLower());
  // Checked before the keys are used, because a list cut short by an error could make a partial
  // key look whole.
  if (const Fault error = connection.fault()) {
    *fault = error.text().text();
    return nullptr;
  }
  for (const QString& key : definition->update_keys) {
    const auto is_key = [&](const Query::Column& column) { return column.field == key; };
    if (std::any_of(query.columns().begin(), query.columns().end(), is_key)) continue;
    // If the key is (empresa, numero) and the query reads only numero, an update could hit rows of
    // other companies. Table and keys are therefore cleared together.
    definition->update_table.clear();
    definition->update_keys.clear();
    break;
  }
  return definition->complete(&connection, fault) ? definition : nullptr;
}

int Definition::column_index(const Name& name) const {
  for (std::size_t i = 0; i < columns.size(); ++i)
    if (columns[i].name == name.folded()) return int(i);
  return -1;
}

int Definition::object_index(const Name& name) const {
  for (std::size_t i = 0; i < objects.size(); ++i)
    if (objects[i].name == name.folded()) return int(i);
  return -1;
}

// The mask belongs to the object that has the column's name, so a column without such an object is
// no code.
bool Definition::is_code(const Name& column) const {
  const int object = object_index(column);
  return object >= 0 && !objects[std::size_t(object)].edit.mask.is_empty();
}

// The order decides between equal names: column, computed field, argument. An object that shows a
// column usually shares its name, and the column wins. Texts and other objects are passed over, so
// they don't hide an argument.
std::optional<Reference> Definition::resolve(const Name& name) const {
  if (const int column = column_index(name); column >= 0)
    return Reference{Reference::Kind::Column, column, columns[column].type.kind};
  if (const int object = object_index(name);
      object >= 0 && objects[object].kind == DrawingObject::Kind::Compute)
    return Reference{Reference::Kind::Compute, object, objects[object].expression.type()};
  for (std::size_t i = 0; i < arguments.size(); ++i)
    if (arguments[i].name == name.folded())
      return Reference{Reference::Kind::Argument, int(i), arguments[i].type};
  return {};
}

// Works through a list of open expressions instead of recursing. If total is neto + iva, and iva
// is neto * 0.19, it reads total, then iva, and returns neto once.
std::vector<int> Definition::columns_behind(const Expression& expression) const {
  std::vector<bool> read(columns.size()), seen(objects.size());
  std::vector<const Expression*> open = {&expression};
  while (!open.empty()) {
    const Expression& next = *open.back();
    open.pop_back();
    for (const Reference& reference : next.references()) {
      // The index counts in `columns`, `objects` or `arguments`, depending on the kind, so the
      // kind is tested before each use.
      const auto index = std::size_t(reference.index);
      if (reference.kind == Reference::Kind::Column) read[index] = true;
      if (reference.kind != Reference::Kind::Compute || seen[index]) continue;
      // Marked before it is opened, so that fields which refer to each other can't keep the loop
      // running.
      seen[index] = true;
      open.push_back(&objects[index].expression);
    }
  }
  std::vector<int> found;
  for (std::size_t i = 0; i < columns.size(); ++i)
    if (read[i]) found.push_back(int(i));
  return found;
}

// The reference points into `columns` and is valid only until another column is added. The name is
// stored as given and must be in lower case, or column_index() won't find it again.
Definition::Column& Definition::stated_column(const QString& name) {
  if (const int known = column_index(name); known >= 0) return columns[known];
  columns.emplace_back().name = name;
  return columns.back();
}
