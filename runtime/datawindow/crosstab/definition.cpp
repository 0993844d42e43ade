// Creates the definition that shows a crosstab's matrix.
#include <QRegularExpression>
#include <algorithm>
#include <limits>

#include "runtime/datawindow/crosstab.h"
#include "runtime/datawindow/crosstab/cell_fields.h"

namespace {

using Placing = DrawingObject::Crosstab;

// Adapts an expression to the columns of one key, such as a month: the names of cells in it get the key's
// suffix, such as "_2024_03", except inside quotes.
QString for_key(const QString& source, const std::vector<const DrawingObject*>& cells,
                const QString& suffix) {
  QString text = source;
  for (const DrawingObject* cell : cells) {
    const QRegularExpression name("(\"[^\"]*\"|'[^']*')|\\b" + cell->name + "\\b",
                                  QRegularExpression::CaseInsensitiveOption);
    QString next;
    qsizetype done = 0;
    for (auto places = name.globalMatch(text); places.hasNext();) {
      const QRegularExpressionMatch place = places.next();
      next += text.mid(done, place.capturedStart() - done);
      next += place.captured(1).isEmpty() ? cell->name + suffix : place.captured();
      done = place.capturedEnd();
    }
    text = next + text.mid(done);
  }
  return text;
}

// Returns a suffix for the names of each key's fields: "_2024_03" for 2024/03. The user recognises it in
// lists of fields.
std::vector<QString> suffixes_of(const std::vector<QString>& keys) {
  std::vector<QString> suffixes;
  for (const QString& key : keys) {
    QString suffix = "_" + key.toLower();
    for (QChar& c : suffix)
      if (!c.isLetterOrNumber()) c = u'_';
    while (std::find(suffixes.begin(), suffixes.end(), suffix) != suffixes.end()) suffix += u'_';
    suffixes.push_back(suffix);
  }
  return suffixes;
}

class Matrix {
 public:
  Matrix(const Definition& design, const std::vector<QString>& keys)
      : design_(design), keys_(keys), suffixes_(suffixes_of(keys)), cells_(crosstab::cells(design)) {
    for (const DrawingObject& object : design.objects) {
      if (object.crosstab != Placing::Repeated) continue;
      left_ = std::min(left_, object.x);
      pitch_ = std::max(pitch_, object.width);
    }
  }

  std::vector<Definition::Column> columns() const {
    std::vector<Definition::Column> columns;
    const auto add = [&](const QString& name, const ColumnType& type) {
      Definition::Column& column = columns.emplace_back();
      column.name = name;
      column.type = type;
    };
    for (const QString& name : design_.crosstab_rows)
      add(name, design_.columns[std::size_t(design_.column_index(name))].type);
    for (const QString& suffix : suffixes_)
      for (const DrawingObject* cell : cells_) add(cell->name + suffix, {Value::Kind::Number});
    for (const DrawingObject* total : crosstab::totals(design_)) add(total->name, {Value::Kind::Number});
    return columns;
  }

  std::vector<DrawingObject> objects() const {
    const int growth = (int(keys_.size()) - 1) * pitch_;
    std::vector<DrawingObject> objects;
    for (DrawingObject object : design_.objects) {
      // Completing the design has moved the mask out of `pattern`. The matrix's definition is completed
      // later, and needs the mask there again.
      if (!object.edit.mask.is_empty()) object.edit.pattern = object.edit.mask.source();
      if (object.crosstab == Placing::Repeated) {
        for (std::size_t key = 0; key < keys_.size(); ++key) objects.push_back(repeated(object, key));
        continue;
      }
      if (object.crosstab == Placing::Behind) object.x += growth;
      // Lines and frames around the repeated columns grow with them.
      else if (is_drawn_around(object) && object.x + object.width > left_)
        object.width += growth;
      if (crosstab::is_total(object)) make_column(object);
      objects.push_back(std::move(object));
    }
    return objects;
  }

 private:
  DrawingObject repeated(DrawingObject object, std::size_t key) const {
    const bool is_cell = crosstab::is_cell(object);
    object.x += int(key) * pitch_;
    if (!object.name.isEmpty()) object.name += suffixes_[key];
    object.text.replace("@col", keys_[key]);
    if (is_cell) make_column(object);
    const auto repeat = [&](Expression& expression) {
      if (!expression.is_empty())
        expression = Expression::parse(for_key(expression.source(), cells_, suffixes_[key]));
    };
    repeat(object.expression);
    for (const auto setting : row_settings) repeat((object.*setting).rule);
    return object;
  }

  static bool is_drawn_around(const DrawingObject& object) {
    return object.kind == DrawingObject::Kind::Line || object.kind == DrawingObject::Kind::RoundRectangle;
  }

  static void make_column(DrawingObject& object) {
    object.kind = DrawingObject::Kind::Column;
    object.expression = {};
  }

  const Definition& design_;
  const std::vector<QString>& keys_;
  const std::vector<QString> suffixes_;
  const std::vector<const DrawingObject*> cells_;
  int left_ = std::numeric_limits<int>::max(), pitch_ = 0;  // left edge and width of the repeated columns
};

}  // namespace

std::shared_ptr<const Definition> crosstab_definition(const Definition& design,
                                                      const std::vector<QString>& keys) {
  const Matrix matrix(design, keys);
  auto definition = std::make_shared<Definition>(design);
  definition->columns = matrix.columns();
  definition->objects = matrix.objects();
  definition->sort =
      parse_sort(QStringList(design.crosstab_rows.begin(), design.crosstab_rows.end()).join(u','));
  definition->filter = {};
  definition->crosstab_column = {};

  definition->select.clear();  // so that complete() doesn't ask the database: the columns are known
  definition->is_complete = false;
  QString fault;
  if (!definition->complete(nullptr, &fault)) qFatal("The matrix of %s", qUtf8Printable(fault));
  definition->select = design.select;
  return definition;
}
