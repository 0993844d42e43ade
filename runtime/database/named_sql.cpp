// Finds the arguments of a statement, outside its quotes and comments.
#include "runtime/database/named_sql.h"

#include <algorithm>

#include "runtime/values/ansi.h"

namespace {

bool is_name_part(QChar c) { return c.isLetterOrNumber() || c == u'_'; }

// Where the quoted text or comment that begins at `start` ends; `start` itself when none begins there.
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

}  // namespace

NamedSql::NamedSql(const QString& sql) {
  qsizetype piece = 0;
  for (qsizetype i = 0; i < sql.size();) {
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

QByteArray NamedSql::text(const std::vector<int>& widths) const {
  QByteArray text = pieces_.front();
  for (std::size_t i = 0; i < places_.size(); ++i) {
    text += widths[i] > 0 ? "CAST(? AS VARCHAR(" + QByteArray::number(widths[i]) + "))" : QByteArray("?");
    text += pieces_[i + 1];
  }
  return text;
}
