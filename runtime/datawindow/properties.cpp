// Changes a DataWindow's look at run time, in its own copy of the definition. Also returns the texts that
// cells show.
#include "runtime/datawindow/crosstab.h"
#include "runtime/datawindow/store_state.h"
#include "runtime/values/functions.h"

namespace {

constexpr int white = 16777215;
constexpr int line_height = 52, widest_digit = 30;  // in layout units, for a text of 8 points

// Returns the setting with the names in its expression resolved; nothing if one of them is unknown.
std::optional<Setting> fitted(const Definition& definition, const Setting& setting, const Setting& former) {
  // A setting without an expression replaces the former one whole, even if its constant is null.
  if (setting.rule.is_empty()) return setting;
  Setting fitted = setting;
  // Without a new constant, the former one stays. It applies to rows for which the expression gives null.
  if (fitted.fixed.is_null()) fitted.fixed = former.fixed;
  // Names in an incomplete definition stay unresolved here.
  if (!definition.is_complete) return fitted;
  fitted.rule = setting.rule.bound([&](const Name& name) { return definition.resolve(name); });
  // An empty rule can only mean a failed binding at this point, because settings that had no
  // expression returned above.
  return fitted.rule.is_empty() ? std::nullopt : std::optional(fitted);
}

// Stands in for an object that doesn't exist, so that Item's arrow operator never gives null.
// set_note() relies on this when it reads the text and height of a note that isn't there yet.
const DrawingObject& nothing() {
  static const DrawingObject nothing;
  return nothing;
}

}  // namespace

// Copies on write: the first change replaces the definition in use by a copy that belongs to this
// store alone, and later changes edit that copy in place. If another definition has been put in
// its place since, the pointers differ and a new copy is made. Every change to the look has to go
// through here, or it would alter a definition that other holders of the pointer see.
void DataStore::change_definition(const std::function<void(Definition&)>& change) {
  std::shared_ptr<const Definition>& changed = state_->designed();
  std::shared_ptr<Definition>& own = state_->own_definition;
  if (own != changed) {
    own = std::make_shared<Definition>(*changed);
    changed = own;
  }
  change(*own);
  // The definition of a crosstab is derived from its design and the keys found in the data, so a
  // change to the design shows only after it is built again.
  if (state_->design) state_->definition = crosstab_definition(*state_->design, state_->crosstab_keys);
  look_changed();
}

void DataStore::change_object(const Name& name,
                              const std::function<void(const Definition&, DrawingObject&)>& change) {
  const Definition& definition = *state_->designed();
  const int index = definition.object_index(name);
  if (index < 0) {
    // A column that isn't drawn has no object to change, but that is no mistake in the name.
    if (definition.column_index(name) < 0) report_unknown_name(name);
    return;
  }
  // The change may first copy the definition, so the object is looked up again in `own`. The index
  // still fits, because a copy keeps the order of objects.
  change_definition([&](Definition& own) { change(own, own.objects[std::size_t(index)]); });
}

DataStore::Item& DataStore::Item::set_initial(const Value& value) {
  const int index = store_.definition().column_index(name_);
  if (index < 0)
    store_.report_unknown_name(name_);
  else
    store_.change_definition([&](Definition& own) { own.columns[std::size_t(index)].initial = value; });
  return *this;
}

DataStore::Item& DataStore::Item::set_mask(const Text& mask) {
  store_.change_object(name_, [&](const Definition& definition, DrawingObject& object) {
    // Only a plain field becomes a masked one; a field with another edit style keeps its kind.
    if (object.edit.kind == EditStyle::Kind::Plain) object.edit.kind = EditStyle::Kind::Mask;
    const bool is_text =
        object.column >= 0 && definition.columns[std::size_t(object.column)].type.kind == Value::Kind::Text;
    if (is_text)
      object.edit.mask = TextMask(mask.text());
    else
      object.edit.pattern = mask.text();
    // shown_text() applies `edit.mask` to texts only. Values of other types reach the screen
    // through `format`, so that must follow the mask, too.
    if (!is_text && definition.is_complete) object.format = Format(mask.text());
  });
  return *this;
}

DataStore::Item& DataStore::Item::set_codes(const CodeTable& codes) {
  store_.change_object(name_, [&](const Definition& definition, DrawingObject& object) {
    CodeTable typed = codes;
    // The stored values take the column's type, because shown_text() compares them with the
    // column's values.
    if (object.column >= 0)
      for (Code& code : typed)
        code.stored = code.stored.as(definition.columns[std::size_t(object.column)].type.kind);
    // shown_text() looks into the codes only for lists and radio buttons, so a plain field must
    // change its kind to show them.
    if (object.edit.kind == EditStyle::Kind::Plain) object.edit.kind = EditStyle::Kind::List;
    object.edit.codes = std::make_shared<const CodeTable>(std::move(typed));
  });
  return *this;
}

// If a name in the expression is unknown, the property keeps its former value and the mistake is
// reported.
DataStore::Item& DataStore::Item::set(Setting DrawingObject::*property, const Setting& setting) {
  store_.change_object(name_, [&](const Definition& definition, DrawingObject& object) {
    if (const auto value = fitted(definition, setting, object.*property))
      object.*property = *value;
    else
      store_.report_program_mistake("no entiende \"" + setting.rule.source() + "\"");
  });
  return *this;
}

DataStore::Item& DataStore::Item::set_text(const Text& text) {
  store_.change_object(name_, [&](const Definition&, DrawingObject& object) { object.text = text.text(); });
  return *this;
}

DataStore::Item& DataStore::Item::set_x(int x) {
  store_.change_object(name_, [&](const Definition&, DrawingObject& object) { object.x = x; });
  return *this;
}

DataStore::Item& DataStore::Item::set_place(const QRect& place) {
  store_.change_object(name_, [&](const Definition&, DrawingObject& object) {
    object.x = place.x();
    object.y = place.y();
    object.width = place.width();
    object.height = place.height();
  });
  return *this;
}

bool DataStore::Item::exists() const {
  const Definition& definition = store_.definition();
  return definition.object_index(name_) >= 0 || definition.column_index(name_) >= 0;
}

// The pointer leads into the current definition. Don't keep it across a change, which may replace
// the definition or move its objects.
const DrawingObject* DataStore::Item::operator->() const {
  const int index = store_.definition().object_index(name_);
  return index < 0 ? &nothing() : &store_.definition().objects[std::size_t(index)];
}

// A column that isn't drawn counts as protected.
bool DataStore::is_protected(int row, const Name& column) const {
  const int index = definition().object_index(column);
  return index < 0 || definition().objects[std::size_t(index)].protect.of(context(row)).is_true();
}

void DataStore::set_colour(const Value& colour) {
  change_definition([&](Definition& own) { own.colour = colour; });
}

int DataStore::colour() const { return coalesce(definition().colour, white); }

void DataStore::set_band_height(Band::Kind band, int height) {
  change_definition([&](Definition& own) { own.heights[band] = height; });
}

void DataStore::add_object(const DrawingObject& added) {
  change_definition([&](Definition& own) {
    DrawingObject object = added;
    // Unlike Item::set(), this reports no unknown name: the setting then falls back to its
    // constant alone.
    for (const auto property : row_settings)
      object.*property = fitted(own, added.*property, Setting()).value_or(Setting((added.*property).fixed));
    object.expression = added.expression.bound([&](const Name& name) { return own.resolve(name); });
    // New objects go to the end, so the indexes by which expressions refer to computed fields stay
    // right.
    own.objects.push_back(object);
  });
}

void DataStore::remove_object(const Name& name) {
  const int index = state_->designed()->object_index(name);
  if (index < 0) return;
  change_definition([&](Definition& own) {
    const auto object = own.objects.begin() + index;
    // The search starts at the removed object itself, so a computed field leaves an empty object
    // behind even if it is the last one.
    const bool is_followed_by_fields = std::any_of(object, own.objects.end(), [](const DrawingObject& next) {
      return next.kind == DrawingObject::Kind::Compute;
    });
    // Expressions refer to computed fields by their index in `objects`. So if computed fields follow, an
    // empty object takes the place of the removed one.
    if (is_followed_by_fields)
      *object = DrawingObject();
    else
      own.objects.erase(object);
  });
}

void DataStore::set_note(const Text& text) {
  const QString former = object(Definition::note)->text;
  if (former == text.text()) return;
  DrawingObject note;
  // This is the footer's height without the former note, and must be read before the note is
  // removed. With a footer of 204 and a note of 104, the new note starts at 100.
  int foot = definition().heights[Band::Footer] - object(Definition::note)->height;
  remove_object(Definition::note);
  if (text != "") {
    note.name = Definition::note;
    note.text = text.text();
    note.band = Band::Footer;
    note.y = foot;
    note.x = 9;
    note.width = 3400;  // fits on every report, because none is narrower
    note.wraps = true;
    // Estimates the lines as if each character were as wide as the widest digit. For 200
    // characters, 200 × 30 / 3400 is 1 in whole numbers, so the note gets 2 lines and a height of
    // 104.
    note.height = line_height * (1 + int(note.text.size()) * widest_digit / note.width);
    foot += note.height;
    add_object(note);
  }
  // An empty text adds no note, and the footer shrinks back to its height without one.
  set_band_height(Band::Footer, foot);
}

// Makes the list of a column when it is first asked for, and keeps it under the folded name. An
// unknown column is reported, but still gets an empty store, so that callers always have one to
// work with. The column's `edit.child` is read only at that first call.
DataStore& DataStore::child(const Name& column) {
  std::unique_ptr<DataStore>& child = state_->children[column.folded()];
  if (!child) {
    if (!this->column(column).exists()) report_unknown_name(column);
    child = std::make_unique<DataStore>();
    const QString definition = this->column(column)->edit.child;
    if (!definition.isEmpty()) child->set_definition(definition);
  }
  return *child;
}

DataStore& DataStore::prepared_list(const Name& column) {
  DataStore& list = child(column);
  if (state_->connection) list.set_transaction(*state_->connection);
  // Only the constant background is passed on, not an expression that depends on the row. If it is
  // null, colour() makes the list white.
  list.set_colour(this->column(column)->background.fixed);
  return list;
}

int DataStore::fill_list_with(const Name& column, bool optional, const std::vector<Value>& arguments) {
  DataStore& list = prepared_list(column);
  const int rows = list.retrieve_with(arguments);
  // The empty entry goes in as row 1, where listed_text() looks for null. It isn't counted in the
  // returned number of rows.
  if (optional) list.insert(1);
  list_changed();
  return rows;
}

// Copies the list of the first column into those of the others, which spares a query for each. The
// first list must be filled already, and `columns` can't be empty. `rows` is merely handed back to
// the caller.
int DataStore::share_list(const std::vector<Name>& columns, int rows) {
  DataStore& read = child(columns.front());
  for (std::size_t i = 1; i < columns.size(); ++i) {
    DataStore& list = prepared_list(columns[i]);
    // The copies take over the arguments as well as the rows, since they don't retrieve anything
    // themselves.
    list.state_->calculator->arguments = read.state_->calculator->arguments;
    list.reset();
    read.copy_rows(1, read.row_count(), list, 0);
    list.clear_flags();
  }
  list_changed();
  return rows;
}

// ---- shown texts

QString DataStore::shown_text(int row, const Name& object) const {
  const int index = definition().object_index(object);
  return index < 0 ? QString() : shown_text(row, definition().objects[std::size_t(index)]);
}

QString DataStore::shown_text(const RowContext& row, const DrawingObject& object) const {
  if (object.kind == DrawingObject::Kind::Compute)
    return object.format.apply(object.expression.evaluate(row));
  if (object.kind != DrawingObject::Kind::Column) return object.text;

  const Value value = row.column(object.column);
  const EditStyle& edit = object.edit;
  // This comes before the edit styles and the format, so that none of them can reveal a password.
  // Only its length shows.
  if (edit.password) return QString(value.text().size(), u'*');
  switch (edit.kind) {
    case EditStyle::Kind::CheckBox: return {};
    case EditStyle::Kind::DropDown: return listed_text(object, value);
    case EditStyle::Kind::RadioButtons:
    case EditStyle::Kind::List:
      // The first matching code wins. A value without a code leaves the switch and is formatted
      // like that of a plain field. These two kinds need a code table, even if it is empty.
      for (const Code& code : *edit.codes)
        if (code.stored.same_as(value)) return code.shown;
      break;
    case EditStyle::Kind::Mask:
      if (!edit.mask.is_empty()) return edit.mask.shown(value.text());
      break;
    case EditStyle::Kind::Plain: break;
  }
  return object.format.apply(value);
}

// Returns the text that a drop-down list shows for a value. A value that isn't in the list is shown as it is.
QString DataStore::listed_text(const DrawingObject& object, const Value& value) const {
  // Looks the list up without child(), which would create a missing one.
  const auto child = state_->children.find(object.name);
  if (child == state_->children.end()) return object.format.apply(value);
  const DataStore& list = *child->second;
  if (list.row_count() == 0) return object.format.apply(value);
  const EditStyle& edit = object.edit;
  // find() never finds null, but the entry for null is always the first row of an optional list.
  const int row =
      value.is_null() ? int(list.get(1, edit.data_column).is_null()) : list.find(edit.data_column, value);
  return row > 0 ? list.get(row, edit.display_column).text() : object.format.apply(value);
}
