// Finds the arguments of a statement, outside its quotes and comments.
#include "runtime/database/named_sql.h"

#include <QRegularExpression>
#include <algorithm>

#include "runtime/values/ansi.h"

namespace {

bool is_name_part(QChar c) { return c.isLetterOrNumber() || c == u'_'; }

// Returns the end of the quoted text or comment that begins at `start`, or `start` if none begins there.
qsizetype skip(const QString& sql, qsizetype start) {
  const QChar c = sql[start];
  const auto after = [&](const QString& end) {
    const qsizetype found = sql.indexOf(end, start + 1);
    return found < 0 ? sql.size() : found + end.size();
  };
  if (c == u'\'' || c == u'"') return after(c);
  if (QStringView(sql).mid(start).startsWith(u"--")) return after("\n");
  if (QStringView(sql).mid(start).startsWith(u"/*")) return after("*/");
  return start;
}

// Returns the position up to which ":name" is an argument. In the body of an EXECUTE BLOCK, ":name" is a
// variable of the block.
qsizetype end_of_arguments(const QString& sql) {
  static const QRegularExpression body("\\sAS\\s");
  return QStringView(sql).trimmed().startsWith(u"EXECUTE BLOCK") ? sql.indexOf(body) : sql.size();
}

}  // namespace

NamedSql::NamedSql(const QString& sql) {
  qsizetype piece = 0;
  for (qsizetype i = 0, end_of_all = end_of_arguments(sql); i < end_of_all;) {
    if (const qsizetype end = skip(sql, i); end > i) {
      i = end;
      continue;
    }
    if (sql[i] != u':' || i + 1 == sql.size() || !is_name_part(sql[i + 1])) {
      ++i;
      continue;
    }
    qsizetype end = i + 1;
    while (end < sql.size() && is_name_part(sql[end])) ++end;
    const QString name = sql.mid(i + 1, end - i - 1).toLower();
    const auto known = std::ranges::find(names_, name);
    places_.push_back(int(known - names_.begin()));
    if (known == names_.end()) names_.push_back(name);
    pieces_.push_back(ansi::encode(QStringView(sql).mid(piece, i - piece)));
    i = piece = end;
  }
  pieces_.push_back(ansi::encode(QStringView(sql).mid(piece)));
}

// Each row begins a new line, because the database reports the line in which an error occurred:
//
//   EXECUTE BLOCK (a0 VARCHAR(32) = ?, a1 VARCHAR(32) = ?) RETURNS (touched INTEGER) AS BEGIN touched = 0;
//   DELETE FROM notas WHERE id_nota = :a0; touched = touched + ROW_COUNT;
//   DELETE FROM notas WHERE id_nota = :a1; touched = touched + ROW_COUNT; SUSPEND; END
NamedSql::NamedSql(const NamedSql& of_one, int rows, const std::vector<QByteArray>& types)
    : pieces_{"EXECUTE BLOCK"} {
  QByteArray work;
  for (int row = 0; row < rows; ++row) {
    names_.insert(names_.end(), of_one.names_.begin(), of_one.names_.end());
    work += '\n' + of_one.pieces_.front();
    for (std::size_t i = 0; i < types.size(); ++i) {
      const QByteArray name = 'a' + QByteArray::number(places_.size());
      pieces_.back() += (places_.empty() ? " (" : ", ") + name + ' ';
      pieces_.emplace_back();
      places_.push_back(row * int(of_one.names_.size()) + of_one.places_[i]);
      types_.push_back(types[i]);
      work += ':' + name + of_one.pieces_[i + 1];
    }
    work += "; touched = touched + ROW_COUNT;";
    if (row == 0) lines_ = int(work.count('\n'));
  }
  pieces_.back() += types.empty() ? " " : ") ";
  pieces_.back() += "RETURNS (touched INTEGER) AS BEGIN touched = 0;" + work + " SUSPEND; END";
}

int NamedSql::row_at(int line) const { return std::max(0, line - 2) / lines_; }

QByteArray NamedSql::text(const std::vector<int>& widths) const {
  QByteArray text = pieces_.front();
  for (std::size_t i = 0; i < places_.size(); ++i) {
    QByteArray type = types_.empty() ? QByteArray() : types_[i];
    if (widths[i] > 0) type = "VARCHAR(" + QByteArray::number(widths[i]) + ")";
    text += !types_.empty() ? type + " = ?" : type.isEmpty() ? "?" : "CAST(? AS " + type + ")";
    text += pieces_[i + 1];
  }
  return text;
}
