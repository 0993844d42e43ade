// Finds out what a DataWindow's files hold and how it is written.
#include "runtime/datawindow/files/exported.h"

#include <algorithm>

namespace {

const DrawingObject* object_of(const Definition& definition, const QString& name) {
  const int index = definition.object_index(name);
  return index < 0 ? nullptr : &definition.objects[std::size_t(index)];
}

int shared_width(const DrawingObject& a, const DrawingObject& b) {
  return std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
}

// The lowest text that stands above the object, in the header or in that of a group.
QString text_above(const Definition& definition, const DrawingObject& object) {
  const DrawingObject* above = nullptr;
  for (const DrawingObject& text : definition.objects) {
    if (text.kind != DrawingObject::Kind::Text || text.band >= object.band || text.text.trimmed().isEmpty())
      continue;
    if (shared_width(text, object) * 2 <= text.width) continue;  // a title reaches over several columns
    if (!above || std::pair(text.band, text.y) > std::pair(above->band, above->y)) above = &text;
  }
  return above ? above->text.simplified() : QString();
}

// A heading that the rows bring with them, such as the name of a month; -1 for none.
int column_above(const Definition& definition, const DrawingObject& object) {
  const auto above = std::ranges::find_if(definition.objects, [&](const DrawingObject& other) {
    return other.kind == DrawingObject::Kind::Column && other.band < object.band && other.x == object.x &&
           other.width == object.width;
  });
  return above == definition.objects.end() ? -1 : above->column;
}

bool is_drawn(const DrawingObject& object) {
  return !object.visible.rule.is_empty() || object.visible.fixed.is_true();
}

// The columns that stand outside the lines; those of a group's title may be part of a longer text.
std::vector<bool> columns_in_titles(const Definition& definition) {
  std::vector<bool> found(definition.columns.size());
  for (const DrawingObject& object : definition.objects) {
    if (object.band == Band::Detail || !is_drawn(object)) continue;
    const bool is_group = object.band == Band::Group1Header || object.band == Band::Group2Header;
    if (object.kind == DrawingObject::Kind::Column) found[std::size_t(object.column)] = true;
    if (object.kind == DrawingObject::Kind::Compute && is_group)
      for (const int column : definition.columns_behind(object.expression)) found[std::size_t(column)] = true;
  }
  return found;
}

}  // namespace

std::vector<ExportedField> exported_fields(const Definition& definition, Fields which) {
  std::vector<ExportedField> fields;
  const auto add = [&](ExportedField field, const DrawingObject* object) {
    if (object && object->band == Band::Detail) {
      field.format = object->format;
      field.width = object->width;
      field.heading = text_above(definition, *object);
    }
    if (field.heading.isEmpty()) field.heading = field.name;
    fields.push_back(std::move(field));
  };
  for (std::size_t i = 0; i < definition.columns.size(); ++i) {
    ExportedField field;
    field.name = definition.columns[i].name;
    field.column = int(i);
    field.type = definition.columns[i].type;
    add(std::move(field), object_of(definition, definition.columns[i].name));
  }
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
  const Definition& definition = report.definition();
  std::vector<bool> titles = columns_in_titles(definition);
  std::vector<ExportedField> fields, in_titles;
  for (ExportedField& field : exported_fields(definition, Fields::ColumnsAndComputed)) {
    const DrawingObject* object = object_of(definition, field.name);
    if (object && is_drawn(*object)) field.drawn = object;
    if (!field.drawn || field.width == 0) {
      in_titles.push_back(std::move(field));
      continue;
    }
    const int heading = column_above(definition, *object);
    if (heading >= 0 && field.heading == field.name) {
      field.heading = report.context(1).column(heading).text();
      titles[std::size_t(heading)] = false;
    }
    fields.push_back(std::move(field));
  }
  std::ranges::stable_sort(fields, {}, [](const ExportedField& field) { return field.drawn->x; });
  for (ExportedField& field : in_titles)
    if (field.column >= 0 && titles[std::size_t(field.column)]) fields.push_back(std::move(field));
  return fields;
}

QString exported_text(const Value& value, const ColumnType& type) {
  switch (value.kind()) {
    case Value::Kind::Number: {
      QString text = value.text();
      if (type.kind != Value::Kind::Number || type.places <= 0) return text;
      const qsizetype point = text.indexOf(u'.');
      const qsizetype places = point < 0 ? 0 : text.size() - point - 1;
      if (point < 0) text += u'.';
      return text + QString(type.places - places, u'0');
    }
    case Value::Kind::Date: return value.date().toString(u"yyyy-MM-dd");
    case Value::Kind::DateTime: return value.moment().toString(u"yyyy-MM-dd HH:mm:ss");
    default: return value.text();
  }
}
