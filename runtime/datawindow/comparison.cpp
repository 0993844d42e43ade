// Reads values of each kind, and compares them in filters and in SQL.
#include "runtime/datawindow/comparison.h"

#include <QLocale>
#include <QRegularExpression>

#include "runtime/values/functions.h"

namespace {

// Added to a text in SQL, these make the database ignore case and accents: "lopez" finds "López".
const QString as_text = " AS VARCHAR(8191) CHARACTER SET WIN1252)";
// Belongs to the WIN1252 character set, so it can only follow a text cast by `as_text`. The space
// at its end lets an operation such as LIKE come right after it.
const QString any_letters = " COLLATE WIN_PTBR ";

// True for "mm/yyyy", false for "dd/mm/yyyy". Without a field the format is empty, so the answer
// is false.
bool shows_months(const DrawingObject* field) {
  const QString format = field ? field->format.source() : "";
  return format.contains(u'm') && !format.contains(u'd');
}

// Returns the first day of a month that is typed by its name: "1/5" for "mayo", "1/5/24" for "May 24".
// Returns other texts as they are.
QString named_month(const QString& typed) {
  // Three letters are the least that tell "mar" from "may" and "jun" from "jul". The year may
  // stand before the name, with four digits, or after it, with four or two.
  static const QRegularExpression form(R"(^(\d{4})?\W*([a-z]{3,})(?:\W+de)?\W*(\d{4}|\d\d)?$)",
                                       QRegularExpression::CaseInsensitiveOption);
  const auto parts = form.match(typed);
  const QString name = parts.captured(2).toLower(), year = parts.captured(1) + parts.captured(3);
  // Without hasMatch(), a text of another form would leave `name` empty. Each month's name starts
  // with an empty text, so the result would be January.
  for (int month = 1; parts.hasMatch() && month <= 12; ++month)
    if (QLocale(QLocale::Spanish).monthName(month).startsWith(name))
      return "1/" + QString::number(month) + (year.isEmpty() ? "" : "/" + year);
  return typed;
}

}  // namespace

QString shown_places(const Format& format) {
  // Looks only at the part before the first semicolon, and only at zeros right after the point:
  // "0.00;(0.000)" gives "00", "#,##0" gives an empty text.
  static const QRegularExpression places(R"(^[^;.]*\.(0+))");
  return places.match(format.source()).captured(1);
}

QString quoted_text(const QString& text) {
  // Tildes must be doubled first. In the other order, the tilde put before a quote would be
  // doubled too, and the quote would end the text early.
  return u'\'' + QString(text).replace(u'~', "~~").replace(u'\'', "~'") + u'\'';
}

std::optional<Comparison> Comparison::read(const QString& operation, const QString& typed,
                                           const DrawingObject* field, Value::Kind kind,
                                           const DatesMeant& meant, QString* fault) {
  Comparison read;
  // Must be set before the switch, because read_text() chooses the kind of comparison by it.
  read.operation_ = operation;
  read.said_ = typed;
  const auto refused = [&](const char* why) {
    *fault = u'"' + typed + "\" no es " + why;
    return std::nullopt;
  };
  switch (kind) {
    case Value::Kind::Number:
      if (!read.read_number(field, typed)) return refused("un número.");
      break;
    case Value::Kind::Date:
    case Value::Kind::DateTime: {
      // A month is tried first, so 05/2024 finds the whole month even in a field that shows days.
      // A field that shows months accepts nothing else.
      if (read.read_month(typed, shows_months(field), meant)) break;
      if (shows_months(field)) return refused("un mes.");
      const auto date = read_date(typed, meant);
      if (!date) return refused("una fecha.");
      // A DateTime column also holds a time of day. As::Day makes the query cut it off, so that
      // 15/02/2024 finds a row of 14:30 on that day.
      read.as_ = kind == Value::Kind::Date ? As::Date : As::Day;
      read.value_ = *date;
      read.said_ = read.value_.text();
      break;
    }
    case Value::Kind::Time: {
      const auto time = read_time(typed);
      if (!time) return refused("una hora.");
      read.as_ = As::Time;
      read.value_ = *time;
      break;
    }
    default:
      // A pattern for LIKE or NOT LIKE may be just a part of a code, so it isn't held against the
      // mask.
      if (!field || field->edit.mask.is_empty() || operation.endsWith("LIKE"))
        read.read_text(typed);
      else if (!read.read_code(field->edit.mask, typed))
        return refused("un código: aquí solo caben cifras.");
  }
  return read;
}

Comparison Comparison::with_key(const Value& key) {
  Comparison with;
  with.as_ = As::Key;
  with.operation_ = "=";
  with.value_ = key;
  return with;
}

// Reads numbers as reports print them: "Q 5.00", "#12", (5.00) for -5. Computed fields, such as a percentage,
// may have more decimals than the user sees, so they are rounded before they are compared.
bool Comparison::read_number(const DrawingObject* field, QString typed) {
  static const QRegularExpression mark(R"(^\s*(Q\.?|#)\s*)"), negative(R"(^\((.*)\)$)");
  // The mark goes first, so "Q (5.00)" becomes "(5.00)" and then "-5.00". The leading colons call
  // the free function instead of this method.
  const auto number = ::read_number(typed.remove(mark).replace(negative, "-\\1"));
  if (!number) return false;
  as_ = As::Number;
  value_ = *number;
  // A format without decimals leaves `places_` at -1, and the field is then compared unrounded.
  if (field && field->kind == DrawingObject::Kind::Compute)
    if (const auto places = shown_places(field->format).size(); places > 0) places_ = int(places);
  return true;
}

// Reads 05/2024 or 2024/05 as a month. If the field shows months, also reads 15/05/2024, 5 and "mayo 2024" as
// a month.
bool Comparison::read_month(const QString& typed, bool is_of_months, const DatesMeant& meant) {
  // The year needs four digits and begins with 19 or 20, so 15/05 isn't taken for a month here.
  static const QRegularExpression form(R"(^(?:((?:19|20)\d\d)\D(\d\d?)|(\d\d?)\D((?:19|20)\d\d))$)"),
      alone(R"(^\d\d?$)");
  const QString text = typed.trimmed();
  const auto parts = form.match(text);
  std::optional<QDate> month;
  if (parts.hasMatch())
    month = QDate((parts.captured(1) + parts.captured(4)).toInt(),
                  (parts.captured(2) + parts.captured(3)).toInt(), 1);
  else if (is_of_months)
    month = read_date(alone.match(text).hasMatch() ? "1/" + text : named_month(text), meant);
  // 13/2024 fits the form but gives an invalid date, so it is refused as a month.
  if (!month || !month->isValid()) return false;
  as_ = As::Month;
  // May 2024 becomes 202405. The conditions compute the same number from the field, so "<" and ">"
  // also hold across years.
  value_ = month->year() * 100 + month->month();
  said_ = month->toString(u"MM/yyyy");
  return true;
}

bool Comparison::read_code(const TextMask& mask, QString typed) {
  static const QRegularExpression parting("[-/. ]");
  // The mask first strips the typed text in its own way. If the result doesn't fit, the text is
  // tried again without dashes, dots, slashes and spaces.
  QString code = mask.stored(typed);
  if (!mask.takes(code)) code = typed.remove(parting);
  if (!mask.takes(code)) return false;
  value_ = code;
  said_ = mask.shown(code);
  return true;
}

// Compares codes without dashes: a NIT may be stored with its dash or, as invoices print it, without.
void Comparison::read_text(const QString& typed) {
  // A code needs a digit from 1 to 9. Words stay texts, and so does "000", of which nothing would
  // remain without its leading zeros.
  static const QRegularExpression digits("^[0-9]+$"), code("^%*(?=.*[1-9])[0-9A-Za-z-]+%*$");
  value_ = typed;
  const bool is_order = operation_.startsWith(u'<') || operation_.startsWith(u'>');
  // "<>" also starts with "<" but isn't an order, hence excludes().
  if (is_order && !excludes()) {
    if (digits.match(typed).hasMatch()) as_ = As::Digits;
  } else if (code.match(typed).hasMatch()) {
    as_ = operation_.endsWith("LIKE") ? As::PartOfCode : As::Code;
    value_ = as_ == As::Code ? plaincode(typed) : Value(QString(typed).remove(u'-'));
  }
}

const char* Comparison::sign() const {
  for (const char* sign : {"<>", "<=", ">=", "<", ">"})
    if (operation_ == QLatin1String(sign)) return sign;
  return excludes() ? "<>" : "=";
}

// An empty field differs from every value, so "<>" finds it, too.
QString Comparison::in_filter(const QString& field) const {
  return excludes() ? "(isnull(" + field + ") or " + filtered(field) + ')' : filtered(field);
}

QString Comparison::in_query(const QString& column, const QString& argument) const {
  // "=" without a value finds the empty fields, "<>" without a value all others.
  const bool is_asked_for = value_.is_text() && value_.text().isEmpty();
  // SQL finds no empty field by comparing it, so IS NULL is added for "<>" with a value and for
  // "=" without one. When both or neither of the two flags hold, as for "=" with a value, the
  // plain condition is enough.
  if (excludes() == is_asked_for) return queried(column, argument);
  return '(' + column + " IS NULL OR " + queried(column, argument) + ')';
}

QString Comparison::filtered(const QString& field) const {
  const QString value = quoted_text(value_.text());
  switch (as_) {
    case As::Text:
    case As::Key: return field + operation_ + value;
    case As::Code:
    case As::PartOfCode: return "plaincode(" + field + ')' + operation_ + value;
    case As::Digits:
      // Fields with other characters than digits can't be ordered as numbers, so they are compared
      // as texts with the value as typed.
      return "if(match(" + field + ",'^[0-9]+$'),bynumber(" + field + ')' + operation_ +
             quoted_text(bynumber(value_).text()) + ',' + field + operation_ + value + ')';
    case As::Number: {
      // A computed 33.3333 shown as 33.33 is found by "= 33.33" only when rounded to two places.
      const bool is_rounded = places_ >= 0;
      const QString number = is_rounded ? "round(" + field + ',' + QString::number(places_) + ')' : field;
      return number + operation_ + value_.text();
    }
    case As::Date:
    case As::Day: return field + operation_ + "date(" + value + ')';
    case As::Month: return "year(" + field + ")*100+month(" + field + ')' + operation_ + value_.text();
    case As::Time: return field + operation_ + "time(" + quoted_text(string(value_, "hh:mm").text()) + ')';
  }
  return {};
}

QString Comparison::queried(const QString& column, const QString& argument) const {
  // The SQL contains only the argument's name. What belongs in the argument is value(), for
  // instance 202405 for a month.
  const QString text = "CAST(" + column + as_text, value = "CAST(:" + argument + as_text;
  const QString compared = ' ' + operation_ + " :" + argument;
  const QString without_dashes = "REPLACE(" + text + ", '-', '')";
  switch (as_) {
    case As::Text: return text + any_letters + operation_ + ' ' + value;
    case As::Code:
      // Only the column is stripped here, because read_text() has already passed the typed code
      // through plaincode().
      return "TRIM(LEADING '0' FROM " + without_dashes + ')' + any_letters + operation_ + ' ' + value;
    case As::PartOfCode: return without_dashes + any_letters + operation_ + ' ' + value;
    case As::Digits:
      // Padding with zeros to 40 characters makes the order of texts that of numbers: "099" comes
      // before "100", though "99" comes after it.
      return "IIF(" + column + " SIMILAR TO '[0-9]+', LPAD(" + column + ", 40, '0') " + operation_ +
             " LPAD(" + value + ", 40, '0'), " + text + any_letters + operation_ + ' ' + value + ')';
    case As::Day: return "CAST(" + column + " AS DATE)" + compared;
    case As::Month:
      return "EXTRACT(YEAR FROM " + column + ") * 100 + EXTRACT(MONTH FROM " + column + ')' + compared;
    case As::Key:
    case As::Number:
    case As::Date:
    case As::Time: return column + compared;
  }
  return {};
}
