// Chooses the fields that a DataWindow writes into files, and their headings.
#include "runtime/datawindow/files/exported.h"

#include <algorithm>

#include "runtime/datawindow/titles.h"

namespace {

// Returns null if no object bears the name, as for a column that the query reads but nothing
// shows.
const DrawingObject* object_of(const Definition& definition, const QString& name) {
  const int index = definition.object_index(name);
  return index < 0 ? nullptr : &definition.objects[std::size_t(index)];
}

// Returns a heading for each column that a group's header shows: alone, in a longer text, or as a sum. Hidden
// columns that are `called` something get this title, other columns "".
std::vector<QString> other_headings(const DataStore& report) {
  // The result runs parallel to the definition's columns. An empty entry tells drawn_fields() to
  // leave the column out, unless the detail band draws it.
  const Definition& definition = report.definition();
  std::vector<QString> headings(definition.columns.size());
  for (const DrawingObject& object : definition.objects) {
    if (object.kind == DrawingObject::Kind::Column && !object.called.isEmpty() && !definition.draws(object))
      headings[std::size_t(object.column)] = object.called;
    const bool is_group = object.band == Band::Group1Header || object.band == Band::Group2Header;
    if (!is_group || object.name.isEmpty() || !definition.draws(object)) continue;
    // For a computed field these are the columns it reads, also through other fields. A Column
    // object has its index instead, which the next line takes.
    std::vector<int> columns = definition.columns_behind(object.expression);
    if (object.kind == DrawingObject::Kind::Column) columns = {object.column};
    for (const int column : columns) {
      QString& heading = headings[std::size_t(column)];
      // The object's title fits only if it shows a single column. A text made of two columns gives
      // each of them the column's own title below.
      if (columns.size() == 1) heading = title_of(report, object.name);
      // title_of() returns the bare name if there is no title, so such a heading counts as
      // missing. A real title, also one from an earlier object, is kept.
      if (!heading.isEmpty() && heading != object.name) continue;
      heading = definition.title_of(column);
      if (heading != definition.columns[std::size_t(column)].name) continue;
      // The last resort is the column's name made readable: "fecha_pago" becomes "Fecha pago".
      heading.replace(u'_', u' ');
      heading[0] = heading[0].toUpper();
    }
  }
  return headings;
}

// If the header of a group shows the sum of a column, exports this sum in place of the column. Otherwise an
// opening balance would be missing from the file when the filter hides its line.
void take_sum_of_group(const Definition& definition, ExportedField& field) {
  // The first suitable object in the order of the file wins, even if a later one belongs to the
  // other group.
  for (std::size_t i = 0; i < definition.objects.size(); ++i) {
    const DrawingObject& object = definition.objects[i];
    const bool is_inner = object.band == Band::Group2Header;
    if ((!is_inner && object.band != Band::Group1Header) || object.expression.aggregates().empty()) continue;
    // The sum must read exactly this column. One of debe - haber reads two and can't stand for
    // either.
    if (definition.columns_behind(object.expression) != std::vector{field.column}) continue;
    // With -1 here, ExportedField::value() evaluates the computed field instead. Name, heading and
    // type remain those of the column.
    field.column = -1;
    field.computed = int(i);
    field.group = is_inner ? 2 : 1;
    return;
  }
}

}  // namespace

std::vector<ExportedField> exported_fields(const DataStore& rows, Fields which) {
  const Definition& definition = rows.definition();
  std::vector<ExportedField> fields;
  // Format and width come only from an object in the detail band. A column drawn just in a group's
  // header thus has `drawn` set but width 0, by which drawn_fields() tells the two apart. A hidden
  // object gives its width, too, but no `drawn`.
  const auto add = [&](ExportedField field, const DrawingObject* object) {
    field.heading = object ? title_of(rows, field.name) : field.name;
    // Points into the definition's objects, so the fields must not outlive the definition.
    if (object && definition.draws(*object)) field.drawn = object;
    if (object && object->band == Band::Detail) {
      field.format = object->format;
      field.width = object->width;
    }
    fields.push_back(std::move(field));
  };
  for (std::size_t i = 0; i < definition.columns.size(); ++i) {
    ExportedField field;
    field.name = definition.columns[i].name;
    field.column = int(i);
    field.type = definition.columns[i].type;
    add(std::move(field), object_of(definition, definition.columns[i].name));
  }
  // The loop doesn't run at all for Fields::Columns. Computed fields without a name are passed
  // over, as name and heading depend on it.
  for (std::size_t i = 0; which == Fields::ColumnsAndComputed && i < definition.objects.size(); ++i) {
    const DrawingObject& object = definition.objects[i];
    if (object.kind != DrawingObject::Kind::Compute || object.band != Band::Detail || object.name.isEmpty())
      continue;
    ExportedField field;
    field.name = object.name;
    field.computed = int(i);
    field.type.kind = object.expression.type();
    add(std::move(field), &object);
  }
  return fields;
}

std::vector<ExportedField> drawn_fields(const DataStore& report) {
  const std::vector<QString> headings = other_headings(report);
  std::vector<ExportedField> fields, others;
  for (ExportedField& field : exported_fields(report, Fields::ColumnsAndComputed)) {
    // Both tests are needed: `drawn` excludes hidden objects, and the width excludes those outside
    // the detail band.
    if (field.drawn && field.width > 0) {
      fields.push_back(std::move(field));
    } else if (field.column >= 0 && !headings[std::size_t(field.column)].isEmpty()) {
      // The heading must be taken before take_sum_of_group(), which may set the column's index to
      // -1.
      field.heading = headings[std::size_t(field.column)];
      take_sum_of_group(report.definition(), field);
      others.push_back(std::move(field));
    }
  }
  // Stable, so that fields with the same left edge keep the order of the definition.
  std::ranges::stable_sort(fields, {}, [](const ExportedField& field) { return field.drawn->x; });
  // Added after sorting, because `drawn` is null for hidden columns and the sort reads its
  // position.
  std::ranges::move(others, std::back_inserter(fields));
  return fields;
}

QString exported_text(const Value& value, const ColumnType& type) {
  switch (value.kind()) {
    case Value::Kind::Number: {
      QString text = value.text();
      // A column without decimals, or a computed field, whose type states no places, keeps the
      // number as it is.
      if (type.kind != Value::Kind::Number || type.places <= 0) return text;
      const qsizetype point = text.indexOf(u'.');
      const qsizetype places = point < 0 ? 0 : text.size() - point - 1;
      if (point < 0) text += u'.';
      // With two places, "12.5" has one decimal and gets one zero: "12.50"; "12" becomes "12." and
      // then "12.00". If the number has more decimals than the column, the count is negative,
      // which gives an empty string, so nothing is cut.
      return text + QString(type.places - places, u'0');
    }
    // The pattern is fixed and ignores the field's display format, so files look the same whatever
    // the report shows.
    case Value::Kind::Date: return value.date().toString(u"yyyy-MM-dd");
    case Value::Kind::DateTime: return value.moment().toString(u"yyyy-MM-dd HH:mm:ss");
    default: return value.text();
  }
}
