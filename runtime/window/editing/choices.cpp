// Turns code tables into rows, as drop-down DataWindows have them.
#include "runtime/window/editing/choices.h"

#include <algorithm>

namespace {

// A code table as a list of one column.
std::unique_ptr<DataStore> rows_of(const CodeTable& codes, const DrawingObject& field) {
  auto definition = std::make_shared<Definition>();
  definition->kind = Definition::Kind::List;
  Definition::Column column;
  column.name = "shown";
  column.type = {Value::Kind::Text};
  definition->columns.push_back(column);
  definition->heights[Band::Detail] = 60;
  DrawingObject text;
  text.kind = DrawingObject::Kind::Column;
  text.name = "shown";
  text.column = 0;
  text.x = 9;
  text.y = 4;
  text.width = field.width;
  text.height = 56;
  text.face = field.face;
  text.size = field.size;
  definition->objects.push_back(text);
  definition->is_complete = true;

  auto rows = std::make_unique<DataStore>();
  rows->set_definition(std::move(definition));
  for (const Code& code : codes) rows->set(rows->insert(), "shown", code.shown);
  return rows;
}

}  // namespace

Choices::Choices(DataStore& store, const DrawingObject& object)
    : data_column_(object.edit.data_column), display_column_(object.edit.display_column) {
  if (object.edit.kind == EditStyle::Kind::DropDown) {
    rows_ = &store.child(object.name);
    return;
  }
  codes_ = object.edit.codes ? object.edit.codes : std::make_shared<const CodeTable>();
  code_rows_ = rows_of(*codes_, object);
  rows_ = code_rows_.get();
}

Choices::Choices(const QStringList& texts) {
  CodeTable codes;
  for (const QString& text : texts) codes.push_back({text, text});
  codes_ = std::make_shared<const CodeTable>(std::move(codes));
  code_rows_ = rows_of(*codes_, {});
  rows_ = code_rows_.get();
}

int Choices::row_of(const Value& value) const {
  if (!codes_) {
    if (!value.is_null()) return rows_->find(data_column_, value);
    for (int row = 1; row <= rows_->row_count(); ++row)
      if (stored(row).is_null()) return row;
    return 0;
  }
  const auto found = std::find_if(codes_->begin(), codes_->end(), [&](const Code& code) {
    return code.stored.as(value.kind()).same_as(value) && code.stored.is_null() == value.is_null();
  });
  return found == codes_->end() ? 0 : int(found - codes_->begin()) + 1;
}

int Choices::empty_row() const {
  if (!codes_) return row_of(Value());
  const auto found = std::ranges::find(*codes_, QString(), &Code::shown);
  return found == codes_->end() ? 0 : int(found - codes_->begin()) + 1;
}

Value Choices::stored(int row) const {
  return codes_ ? (*codes_)[std::size_t(row - 1)].stored : rows_->get(row, data_column_);
}

QString Choices::shown(int row) const {
  if (codes_) return (*codes_)[std::size_t(row - 1)].shown;
  const int object = rows_->definition().object_index(display_column_);
  if (object < 0) return rows_->get(row, display_column_).text();
  return rows_->shown_text(row, rows_->definition().objects[std::size_t(object)]);
}

int Choices::find(const QString& typed) {
  const int row = rows_->preferred(rows_->named(texts(), typed, row_of(Value())));
  return row > 0 || !shows_value() ? row : rows_->find(display_column_, typed);
}

bool Choices::shows_value() const {
  const Definition& definition = rows_->definition();
  const int display = definition.object_index(display_column_);
  return display >= 0 && !definition.draws(definition.objects[std::size_t(display)]);
}

// Returns the columns in which typed text is searched. If the list has hidden columns, they are searched
// instead of the visible ones, which may mislead: in a fiscal year that begins in July, the list shows
// 2024-08 for February, the eighth month.
//
// The column that the closed field shows is searched, too. A `value` must be typed as a whole: "2 isr"
// doesn't mean "6-01-002 ISR".
std::vector<Name> Choices::texts() const {
  std::vector<Name> shown, hidden;
  if (!display_column_.isEmpty() && !shows_value()) shown.push_back(display_column_);
  const Definition& definition = rows_->definition();
  for (const DrawingObject& object : definition.objects) {
    const bool has_text =
        object.kind == DrawingObject::Kind::Column ||
        (object.kind == DrawingObject::Kind::Compute && !object.expression.reads_database());
    if (object.band == Band::Detail && has_text && object.name != display_column_)
      (definition.draws(object) ? shown : hidden).push_back(object.name);
  }
  if (hidden.empty()) return shown;
  hidden.insert(hidden.begin(), display_column_);
  return hidden;
}
