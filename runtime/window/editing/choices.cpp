// Code tables and drop-down DataWindows as rows of one kind.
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

// Signs count only where there is nothing else, as in a list of operators.
QString searchable(const QString& text) {
  QString result;
  for (QChar c : text.normalized(QString::NormalizationForm_D))
    if (c.isLetterOrNumber()) result += c.toCaseFolded();
  return result.isEmpty() ? text : result;
}

QStringList from_each_word(const QString& text) {
  QStringList rests;
  const QStringList words = text.split(u' ', Qt::SkipEmptyParts);
  for (int i = 0; i < words.size(); ++i) rests << searchable(words.mid(i).join(u' '));
  return rests;
}

// Whether each typed word begins a word of the text, in the same order.
bool has_words(const QStringList& rests, const QStringList& typed) {
  auto from = rests.begin();
  for (const QString& word : typed) {
    from = std::find_if(from, rests.end(), [&](const QString& rest) { return rest.startsWith(word); });
    if (from == rests.end()) return false;
    ++from;
  }
  return true;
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
  const QString sought = searchable(typed);
  if (sought.isEmpty()) return 0;
  if (entries_.empty()) read_entries();
  const auto row_where = [&](auto matches) {
    std::vector<int> found;
    for (std::size_t i = 0; i < entries_.size(); ++i)
      if (matches(entries_[i])) found.push_back(int(i) + 1);
    return rows_->preferred(found);
  };
  const int whole = row_where([&](const Entry& entry) {
    return entry.shown == sought ||
           std::any_of(entry.texts.begin(), entry.texts.end(),
                       [&](const QStringList& text) { return text.value(0) == sought; });
  });
  if (whole > 0) return whole;
  if (const int row = row_where([&](const Entry& entry) { return entry.shown.startsWith(sought); }))
    return row;
  // Signs alone are meant as they stand: ##-##.
  if (sought == typed && !typed[0].isLetterOrNumber())
    for (int row = 1; row <= rows_->row_count(); ++row)
      if (shown(row).startsWith(typed)) return row;
  QStringList words;
  for (const QString& word : typed.split(u' ', Qt::SkipEmptyParts)) words << searchable(word);
  const auto has_them = [&](const Entry& entry) {
    return std::any_of(entry.texts.begin(), entry.texts.end(), [&](const QStringList& text) {
      return has_words(text, {sought}) || has_words(text, words);
    });
  };
  const int row = row_where([&](const Entry& entry) { return !entry.is_empty && has_them(entry); });
  return row > 0 ? row : row_where(has_them);
}

void Choices::read_entries() {
  for (int row = 1; row <= rows_->row_count(); ++row) {
    Entry& entry = entries_.emplace_back(Entry{searchable(shown(row)), {}, stored(row).is_null()});
    for (const DrawingObject& object : rows_->definition().objects) {
      const bool has_text =
          object.kind == DrawingObject::Kind::Column ||
          (object.kind == DrawingObject::Kind::Compute && !object.expression.reads_database());
      if (object.band == Band::Detail && has_text)
        entry.texts.push_back(from_each_word(rows_->shown_text(row, object)));
    }
  }
}
