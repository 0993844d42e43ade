// Finds the title of each field.
#include "runtime/datawindow/titles.h"

#include <QRegularExpression>
#include <algorithm>

namespace {

using Kind = DrawingObject::Kind;

bool is_field(const DrawingObject& object) {
  return object.kind == Kind::Column || object.kind == Kind::Compute;
}

int shared_width(const DrawingObject& a, const DrawingObject& b) {
  return std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
}

bool stand_in_one_column(const DrawingObject& a, const DrawingObject& b) {
  return a.x == b.x && a.width == b.width;
}

// Whether a text is a field's title: most of it must be above the field. A text that spans several fields is
// the title of something else.
bool heads(const DrawingObject& text, const DrawingObject& field) {
  return text.kind == Kind::Text && text.band < Band::Detail && !text.text.trimmed().isEmpty() &&
         shared_width(text, field) * 2 > text.width;
}

// A name such as "compute_4" doesn't count, because it only numbers the computed field.
bool has_name(const DrawingObject& object) {
  static const QRegularExpression numbered("^compute_\\d+$");
  return !object.name.isEmpty() && !numbered.match(object.name).hasMatch();
}

// Names a total after the column above it: "Suma de Debe". A running balance isn't a sum, so it gets the
// column's title alone.
QString title_of_sum(const DataStore& rows, const DrawingObject& sum) {
  if (sum.band < Band::Detail || !has_name(sum) || sum.expression.type() != Value::Kind::Number) return {};
  const Definition& definition = rows.definition();
  const bool is_balance = std::ranges::any_of(sum.expression.aggregates(), [](const auto& aggregate) {
    return aggregate->function == Aggregate::Function::CumulativeSum;
  });
  for (const DrawingObject& field : definition.objects)
    if (field.band == Band::Detail && is_field(field) && definition.draws(field) &&
        stand_in_one_column(field, sum))
      return (is_balance ? "" : "Suma de ") + title_of(rows, field.name);
  return {};
}

}  // namespace

const DrawingObject* Definition::heading_of(const DrawingObject& field) const {
  if (!is_field(field) || field.band != Band::Detail || !draws(field)) return nullptr;
  const DrawingObject* heading = nullptr;
  for (const DrawingObject& text : objects)
    if (heads(text, field) &&
        (!heading || std::pair(text.band, text.y) > std::pair(heading->band, heading->y)))
      heading = &text;
  if (heading) return heading;
  const auto column = std::ranges::find_if(objects, [&](const DrawingObject& other) {
    return other.kind == DrawingObject::Kind::Column && other.band < Band::Detail &&
           stand_in_one_column(other, field);
  });
  return column == objects.end() ? nullptr : &*column;
}

QString Definition::title_of(const Name& name) const {
  const int index = object_index(name), label = object_index("t_" + name.folded());
  QString title;
  if (index >= 0) title = objects[std::size_t(index)].called;
  if (title.isEmpty() && label >= 0) title = objects[std::size_t(label)].text;
  if (title.isEmpty() && index >= 0) {
    const DrawingObject& field = objects[std::size_t(index)];
    title = !field.text.isEmpty() ? field.text : field.edit.caption;
    const DrawingObject* heading = title.isEmpty() ? heading_of(field) : nullptr;
    if (heading) title = heading->text;
  }
  title = title.simplified();
  if (title.endsWith(u':')) title.chop(1);
  return title.isEmpty() ? name.folded() : title;
}

QString Definition::tip_of(const DrawingObject& field) const {
  const int text = object_index("t_" + field.name);
  return field.tip.isEmpty() && text >= 0 ? objects[std::size_t(text)].tip : field.tip;
}

QString title_of(const DataStore& rows, const Name& name) {
  const Definition& definition = rows.definition();
  const QString title = definition.title_of(name);
  const int index = definition.object_index(name);
  if (title != name.folded() || index < 0) return title;
  const DrawingObject* heading = definition.heading_of(definition.objects[std::size_t(index)]);
  const QString shown = heading ? rows.shown_text(1, *heading).simplified() : QString();
  return shown.isEmpty() ? title : shown;
}

std::vector<TitledField> titled_fields(const DataStore& rows) {
  const Definition& definition = rows.definition();
  std::vector<TitledField> fields;
  for (const DrawingObject& object : definition.objects) {
    if (!is_field(object) || object.name.isEmpty() || !definition.draws(object)) continue;
    if (object.band == Band::Header || object.band == Band::Footer) continue;
    QString title = title_of(rows, object.name);
    if (title == object.name) title = title_of_sum(rows, object);
    const bool is_indented = object.kind == Kind::Compute && object.expression.type() == Value::Kind::Text;
    const QString expression = is_indented ? "trim(" + object.name + ')' : object.name;
    if (!title.isEmpty())
      fields.push_back({&object, title, expression, object.by.isEmpty() ? expression : object.by});
  }
  std::ranges::stable_sort(
      fields, {}, [](const TitledField& field) { return std::pair(field.object->band, field.object->x); });
  // Lists each title only once. A wide page repeats some fields on its second sheet, and the total of a group
  // has the same title as the total of the report.
  std::vector<TitledField> different;
  for (TitledField& field : fields)
    if (std::ranges::find(different, field.title, &TitledField::title) == different.end())
      different.push_back(std::move(field));
  return different;
}
