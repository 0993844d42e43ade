// Finds the field to which a key or a click moves the cursor.
#include "runtime/window/editing/tab_order.h"

#include <algorithm>

// Collects pointers to the detail columns that the cursor can enter, and answers questions about
// its movement by searching that list. first() and next() walk the list and ask is_stop(), which
// adds `skip` to the tests of takes_cursor(). The pointers lead into the store's definition, so
// the store and its list of objects must outlive this object unchanged. The list is chosen once,
// for the mode at construction, while protection and `skip` follow the mode at the time of each
// call.
Fields::Fields(const DataStore& store) : store_(store) {
  const bool all = store.is_query_mode();
  for (const DrawingObject& object : store.definition().objects)
    if (object.kind == DrawingObject::Kind::Column && object.band == Band::Detail && (all || object.tab > 0))
      order_.push_back(&object);
  // Columns with the same tab number keep the order of the definition. Query mode uses that order
  // for all of them.
  if (!all)
    std::stable_sort(order_.begin(), order_.end(),
                     [](const DrawingObject* a, const DrawingObject* b) { return a->tab < b->tab; });
}

const DrawingObject* Fields::object(const QString& column) const {
  const auto found = std::find_if(order_.begin(), order_.end(),
                                  [&](const DrawingObject* object) { return object->name == column; });
  return found == order_.end() ? nullptr : *found;
}

bool Fields::takes_cursor(const Cell& cell) const {
  const DrawingObject* object = this->object(cell.column);
  return object && cell.row > 0 && takes_cursor(cell.row, *object);
}

bool Fields::takes_cursor(int row, const DrawingObject& object) const {
  const RowContext& context = store_.context(row);
  return object.visible.of(context).is_true() &&
         (store_.is_query_mode() || !object.protect.of(context).is_true());
}

bool Fields::is_stop(int row, const DrawingObject& object) const {
  return takes_cursor(row, object) &&
         (store_.is_query_mode() || !object.skip.of(store_.context(row)).is_true());
}

// Remembers the last field passed on the way to the clicked object, so the result depends on the
// order of the definition.
QString Fields::clicked(const QString& name) const {
  const bool is_grid = store_.definition().kind == Definition::Kind::Grid;
  QString field;
  for (const DrawingObject& object : store_.definition().objects) {
    const bool is_field = this->object(object.name);
    if (is_field) field = object.name;
    if (!name.isEmpty() && object.name == name) return is_field || is_grid ? field : QString();
  }
  return {};
}

// Compares rows first, then places in the list. A column that isn't in the list counts as behind
// all fields of its row.
bool Fields::is_behind(const Cell& cell, const Cell& other) const {
  const auto place = [this](const Cell& cell) {
    return std::pair(cell.row, std::find(order_.begin(), order_.end(), object(cell.column)));
  };
  return place(cell) > place(other);
}

std::optional<Fields::Cell> Fields::first(int row, int direction) const {
  const auto look = [&](auto from, auto to) -> std::optional<Cell> {
    const auto found =
        std::find_if(from, to, [&](const DrawingObject* object) { return is_stop(row, *object); });
    return found == to ? std::nullopt : std::optional(Cell{row, (*found)->name});
  };
  return direction > 0 ? look(order_.begin(), order_.end()) : look(order_.rbegin(), order_.rend());
}

// With three fields, a step back from the second tries index 0, then the rows above, each from its
// last field.
std::optional<Fields::Cell> Fields::next(const Cell& from, int direction) const {
  const auto place = std::find(order_.begin(), order_.end(), object(from.column));
  if (place == order_.end()) return first(from.row, direction);
  for (auto i = place - order_.begin() + direction; i >= 0 && i < std::ssize(order_); i += direction)
    if (is_stop(from.row, *order_[std::size_t(i)])) return Cell{from.row, order_[std::size_t(i)]->name};
  if (store_.definition().kind == Definition::Kind::Form || order_.empty()) return std::nullopt;
  for (int row = from.row + direction; row >= 1 && row <= store_.row_count(); row += direction)
    if (const auto cell = first(row, direction)) return cell;
  return std::nullopt;
}
