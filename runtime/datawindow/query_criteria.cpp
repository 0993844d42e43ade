// Criteria as SQL. Values are always bound, and the query's own condition holds whatever they say.
#include "runtime/datawindow/query_criteria.h"

#include <QStringList>

#include "runtime/values/reading.h"

namespace {

QString column_name(int column) { return QString("columna_%1").arg(column); }

// The operator at the start of what was typed, which loses it; "=" is understood.
QString take_comparison(QString& typed) {
  for (const char* comparison : {"<>", "<=", ">=", "=", "<", ">"}) {
    if (!typed.startsWith(QLatin1String(comparison))) continue;
    typed = typed.mid(qsizetype(qstrlen(comparison))).trimmed();
    return comparison;
  }
  return "=";
}

// People look for "lopez" and mean "López": this order of texts knows neither case nor accents.
QString text_condition(const QString& column, QString comparison, const QString& text,
                       const QString& argument) {
  const bool is_equality = comparison == "=" || comparison == "<>";
  if (is_equality && (text.contains(u'%') || text.contains(u'_')))
    comparison = comparison == "=" ? "LIKE" : "NOT LIKE";
  const QString as_text = " AS VARCHAR(8191) CHARACTER SET WIN1252)";
  return "CAST(" + column + as_text + " COLLATE WIN_PTBR " + comparison + " CAST(:" + argument + as_text;
}

// "05/2024", as lists show a month: its first day. 03/05 would rather be a day without its year.
std::optional<QDate> read_month(const QString& text) {
  return text.section(u'/', -1).size() == 4 ? read_date(QString("1/" + text)) : std::nullopt;
}

}  // namespace

std::optional<QueryCriterion> read_criterion(const QString& typed, int column, const ColumnType& type) {
  QString text = typed.trimmed();
  const QString comparison = take_comparison(text);
  QueryCriterion criterion{column, {}, {}};
  QString compared = column_name(column);
  const bool has_day = type.kind == Value::Kind::Date || type.kind == Value::Kind::DateTime;
  if (const auto month = has_day ? read_month(text) : std::nullopt) {
    const QString day = "CAST(" + compared + " AS DATE)";
    criterion.value = *month;
    criterion.condition = "DATEADD(1 - EXTRACT(DAY FROM " + day + ") DAY TO " + day + ") " + comparison +
                          " :" + criterion.argument();
    return criterion;
  }
  switch (type.kind) {
    case Value::Kind::Number:
      if (const auto number = read_number(text)) criterion.value = *number;
      break;
    case Value::Kind::Date:
      if (const auto date = read_date(text, QDate::currentDate())) criterion.value = *date;
      break;
    case Value::Kind::Time:
      if (const auto time = read_time(text)) criterion.value = *time;
      break;
    case Value::Kind::DateTime:
      if (const auto date = read_date(text, QDate::currentDate())) {
        criterion.value = *date;  // the whole day
        compared = "CAST(" + compared + " AS DATE)";
      } else if (const auto moment = read_moment(text)) {
        criterion.value = *moment;
      }
      break;
    default:
      criterion.value = text;
      criterion.condition = text_condition(compared, comparison, text, criterion.argument());
      return criterion;
  }
  if (criterion.value.is_null()) return std::nullopt;
  criterion.condition = compared + u' ' + comparison + " :" + criterion.argument();
  return criterion;
}

QString with_criteria(const QString& select, int column_count, const std::vector<QueryCriterion>& criteria) {
  if (criteria.empty()) return select;
  QStringList columns, conditions;
  for (int column = 0; column < column_count; ++column) columns += column_name(column);
  for (const QueryCriterion& criterion : criteria) conditions += criterion.condition;
  return "SELECT * FROM (\n" + select + "\n) AS consulta (" + columns.join(", ") + ") WHERE " +
         conditions.join(" AND ");
}
