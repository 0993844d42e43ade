// Names a refused field by the title that it has in its window.
#include "runtime/datawindow/refusal.h"

#include "runtime/database/faults.h"
#include "runtime/values/ansi.h"

namespace {

QString quoted(const QString& text) { return u'"' + text.left(60) + (text.size() > 60 ? "…\"" : "\""); }

// Returns the DataWindow's column that is saved in one of these database fields. If a key consists of the
// company's id and a code, returns the code, because the user can type it.
int column_behind(const Definition& definition, const QStringList& fields) {
  int found = -1;
  for (int column = 0; column < int(definition.columns.size()); ++column) {
    const QString& field = definition.columns[std::size_t(column)].field;
    if (field.isEmpty() || !fields.contains(field, Qt::CaseInsensitive)) continue;
    const bool is_typed = std::ranges::any_of(definition.objects, [&](const DrawingObject& object) {
      return object.kind == DrawingObject::Kind::Column && object.column == column && object.tab > 0;
    });
    if (is_typed || found < 0) found = column;
  }
  return found;
}

// Returns the title of a column that refers to another table. If the column isn't shown, makes a title from
// its name: "cuenta contable" from "idf_cuenta_contable".
QString title_of_reference(const Definition& definition, int column) {
  const Definition::Column& key = definition.columns[std::size_t(column)];
  if (definition.object_index(key.name) >= 0) return definition.title_of(key.name);
  return key.field.toLower().remove("idf_").replace(u'_', u' ');
}

// Returns what the user calls a row that can't be deleted: its first two texts, such as "101 Central". They
// are the stored ones, because what he typed before he deleted the row was never saved.
QString name_of_row(const Definition& definition, const RowSet& rows, Slot slot) {
  QStringList names;
  for (const DrawingObject& object : definition.objects) {
    if (object.kind != DrawingObject::Kind::Column || object.tab <= 0 || object.edit.password) continue;
    if (object.edit.kind != EditStyle::Kind::Plain && object.edit.kind != EditStyle::Kind::Mask) continue;
    const Cells& cells = rows.column(object.column);
    if (cells.type().kind != Value::Kind::Text) continue;
    const QString text = cells.value(rows.original(slot, object.column)).text();
    if (!text.isEmpty()) names += text;
    if (names.size() == 2) break;
  }
  return names.isEmpty() ? "Este registro" : quoted(names.join(' '));
}

Refusal missing(const Definition& definition, Slot slot, int column) {
  return {why_missing(definition, column), slot, column};
}

}  // namespace

Text why_missing(const Definition& definition, int column) {
  return "Falta " + quoted(definition.title_of(column)) + ". Este dato no puede quedar vacío.";
}

Refusal refusal_by_database(const Connection& connection, const Definition& definition, const RowSet& rows,
                            Slot slot) {
  const Violation& violation = connection.violation();
  const int column = column_behind(definition, violation.columns);
  const QString title = column < 0 ? QString() : quoted(definition.title_of(column));
  switch (violation.rule) {
    case Violation::Rule::Missing:
      if (column >= 0) return missing(definition, slot, column);
      break;
    case Violation::Rule::Duplicate:
      // The user doesn't see this key: the program generates a new one for each row. If it exists already, an
      // earlier save has stored this row, but the connection broke before the server answered.
      if (column >= 0 && definition.object_index(definition.columns[std::size_t(column)].name) < 0)
        return {"Esto ya quedó guardado cuando se perdió la conexión. Ábralo de nuevo para seguir con él.",
                slot};
      if (column >= 0)
        return {"Otro registro ya tiene " +
                    quoted(rows.column(column).value(rows.column(column)[slot]).text()) + " en " + title +
                    ".",
                slot, column};
      break;
    case Violation::Rule::Used:
      if (const QString users = table_title(violation.table); !users.isEmpty())
        return {name_of_row(definition, rows, slot) + " no se puede borrar porque lo usan " + users + ".",
                slot};
      break;
    case Violation::Rule::Gone:
      if (column >= 0)
        return {"Lo que se eligió en " + quoted(title_of_reference(definition, column)) +
                    " ya no existe: alguien lo eliminó mientras tanto.",
                slot, column};
      break;
    case Violation::Rule::None: break;
  }
  return {connection.sqlerrtext(), slot, -1, true};
}

Refusal overtaken(const Definition& definition, Slot slot, int column, const Text& stored) {
  return {"Otra estación de trabajo cambió " + quoted(definition.title_of(column)) +
              " mientras tanto. Ahora dice:\r\n\r\n" + (stored == "" ? Text("(nada)") : stored) +
              "\r\n\r\nSi salva otra vez, queda lo que usted escribió.",
          slot, column};
}

void check_given(const Definition& definition, const RowSet& rows, Slot slot,
                 const std::vector<Name>& columns) {
  for (const Name& name : columns) {
    const int column = definition.column_index(name);
    const Cells& cells = rows.column(column);
    if (cells.value(cells[slot]).text().isEmpty()) throw missing(definition, slot, column);
  }
}

void check_text(const Definition& definition, const RowSet& rows, Slot slot, int column) {
  const Cells& cells = rows.column(column);
  const Cells::Cell cell = cells[slot];
  if (cell == Cells::null || cells.type().kind != Value::Kind::Text) return;
  const int length = cells.type().length;
  if (!cells.is_foreign(cell) && (length == 0 || int(cells.bytes(cell).size()) <= length)) return;
  const QString text = cells.text(cell), title = quoted(definition.title_of(column));
  QString lost;
  ansi::encode(text, &lost);
  if (!lost.isNull())
    throw Refusal{title + " tiene el carácter \"" + lost + "\", que no se puede guardar.", slot, column};
  throw Refusal{title + QString(" tiene %1 caracteres y solo caben %2.").arg(text.size()).arg(length), slot,
                column};
}
