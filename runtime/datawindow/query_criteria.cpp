// Writes criteria as SQL. Typed values are always arguments, never SQL, and the query's own condition still
// applies.
#include "runtime/datawindow/query_criteria.h"

#include <QStringList>

// Both the column list and the conditions in with_criteria() take their names from here, so they
// match whatever the query calls its columns.
static QString column_name(int column) { return QString("columna_%1").arg(column); }

// Removes the operator at the start of the typed text and returns it; "=" if there is none.
static QString take_operation(QString& typed) {
  // Longer operators come first. Otherwise "<=5" would be read as "<" with "=5" left over.
  for (const char* operation : {"<>", "<=", ">=", "=", "<", ">"}) {
    if (!typed.startsWith(QLatin1String(operation))) continue;
    typed = typed.mid(qsizetype(qstrlen(operation))).trimmed();
    return operation;
  }
  return "=";
}

std::optional<QueryCriterion> read_criterion(const QString& typed, const Definition& definition, int column,
                                             const DatesMeant& meant) {
  const Definition::Column& asked = definition.columns[std::size_t(column)];
  const int object = definition.object_index(asked.name);
  // The order matters: take_operation() cuts the operator off `text`, so "<> 5" leaves "5".
  QString text = typed.trimmed(), operation = take_operation(text), fault;
  const bool is_pattern =
      asked.type.kind == Value::Kind::Text && (text.contains(u'%') || text.contains(u'_'));
  // Wildcards change only these two operators: "A%" becomes LIKE and "<>A%" becomes NOT LIKE,
  // while "<A%" stays a plain comparison.
  if (is_pattern && operation == "=") operation = "LIKE";
  if (is_pattern && operation == "<>") operation = "NOT LIKE";
  const auto comparison =
      Comparison::read(operation, text, object < 0 ? nullptr : &definition.objects[std::size_t(object)],
                       asked.type.kind, meant, &fault);
  return comparison ? std::optional(QueryCriterion{column, *comparison}) : std::nullopt;
}

QString with_criteria(const QString& select, int column_count, const std::vector<QueryCriterion>& criteria) {
  if (criteria.empty()) return select;
  QStringList columns, conditions;
  for (int column = 0; column < column_count; ++column) columns += column_name(column);
  for (const QueryCriterion& criterion : criteria)
    conditions += criterion.comparison.in_query(column_name(criterion.column), criterion.argument());
  // The query becomes a subquery, so the criteria filter its result and leave its own WHERE or
  // GROUP BY alone. `column_count` must equal the number of columns it returns, because the new
  // names are given by position.
  return "SELECT * FROM (\n" + select + "\n) AS consulta (" + columns.join(", ") + ") WHERE " +
         conditions.join(" AND ");
}
