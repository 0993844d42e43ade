// Reads table files field by field.
#include "runtime/datawindow/files/table_file.h"

#include <QRegularExpression>
#include <algorithm>
#include <array>
#include <limits>

#include "runtime/values/ansi.h"
#include "runtime/values/functions.h"
#include "runtime/values/reading.h"

namespace {

// The parts of a date such as 31/12/2024, 12-31-24 or 2024-12-31.
struct DateParts {
  std::array<int, 3> number{}, digits{};
  bool begins_with_year() const { return digits[0] == 4; }
};

// Splits 31/12/2024 into the numbers 31, 12 and 2024, with 2, 2 and 4 digits. Returns nothing if a
// part is empty or has a fifth digit, if there aren't exactly three parts, or for other
// characters. Doesn't check that the date exists.
std::optional<DateParts> date_parts(QStringView text) {
  DateParts parts;
  std::size_t part = 0;
  for (const QChar c : text) {
    if (c.isDigit() && parts.digits[part] < 4) {
      parts.number[part] = parts.number[part] * 10 + c.digitValue();
      ++parts.digits[part];
    } else if ((c == u'-' || c == u'/' || c == u'.') && parts.digits[part] > 0 && part < 2) {
      ++part;
    } else {
      return std::nullopt;
    }
  }
  return parts.digits[2] > 0 ? std::optional(parts) : std::nullopt;
}

std::optional<QDate> date_value(const QString& text, DateOrder order) {
  const auto parts = date_parts(text);
  if (!parts) return std::nullopt;
  const auto& [first, second, third] = parts->number;
  if (parts->begins_with_year()) {
    const QDate date(first, second, third);
    return date.isValid() ? std::optional(date) : std::nullopt;
  }
  const int day = order == DateOrder::DayFirst ? first : second;
  const int month = order == DateOrder::DayFirst ? second : first;
  // Restores the zeros that were lost when the year became a number: 05 was read as 5 and is
  // written as 05 again. A year of one digit also gets two.
  const int year_digits = std::max(parts->digits[2], 2);
  return read_date(QString("%1/%2/%3").arg(day).arg(month).arg(third, year_digits, 10, QChar(u'0')));
}

// Reads 14:32, 14:32:05.123, 2:32 PM or 2:32 p. m.
std::optional<QTime> time_value(QString text) {
  static const QRegularExpression half_of_day("([ap])\\.?[ \\xA0]?m\\.?$",
                                              QRegularExpression::CaseInsensitiveOption);
  const auto half = half_of_day.match(text);
  const bool twelve_hours = half.hasMatch(), afternoon = half.captured(1).toLower() == u'p';
  if (twelve_hours) text.truncate(half.capturedStart());
  const auto time = read_time(text);
  if (!time || !twelve_hours) return time;
  if (time->hour() < 1 || time->hour() > 12) return std::nullopt;
  // 12 % 12 is 0, so 12 AM gives 0, 12 PM gives 12 and 2 PM gives 14.
  const int hour = time->hour() % 12 + (afternoon ? 12 : 0);
  return QTime(hour, time->minute(), time->second(), time->msec());
}

std::optional<QDateTime> moment_value(const QString& text, DateOrder order) {
  // Cuts at the first blank only, because the time may contain others, as in 2:32 p. m. Without a
  // time, the moment is midnight.
  const auto blank = text.indexOf(u' ');
  const auto date = date_value(blank < 0 ? text : text.left(blank), order);
  const auto time = blank < 0 ? std::optional(QTime(0, 0)) : time_value(text.mid(blank + 1));
  if (!date || !time) return std::nullopt;
  return QDateTime(*date, *time, Qt::UTC);
}

// Whether the column can hold the number without rounding it. A column of whole numbers has only four bytes.
bool fits(const Decimal& number, const ColumnType& type) {
  constexpr qint64 largest = std::numeric_limits<int>::max();
  if (type.places < 0) return true;
  // With 2 places, 1.25 fits, but 1.255 would change when rounded and is refused. With 0 places,
  // the number must also lie between -2147483648 and 2147483647.
  return number.rounded(type.places) == number &&
         (type.places > 0 || (number <= Decimal(largest) && number >= Decimal(-largest - 1)));
}

template <class T>
std::optional<Value> as_value(const std::optional<T>& read) {
  return read ? std::optional<Value>(*read) : std::nullopt;
}

}  // namespace

TableReader::TableReader(QByteArray content, char separator)
    : content_(std::move(content)), separator_(separator) {
  utf8_ = content_.startsWith("\xEF\xBB\xBF");
  if (utf8_) at_ = 3;
}

bool TableReader::next() {
  const auto is_empty = [this] {
    const QByteArrayView rest = QByteArrayView(content_).sliced(at_);
    return rest.startsWith('\n') || rest.startsWith("\r\n");
  };
  while (at_ < content_.size() && is_empty()) end_line();
  if (at_ >= content_.size() || broken_) return false;
  // Kept before the fields are read, because line feeds inside a quoted text advance next_line_.
  // So line() is where the row begins.
  line_ = next_line_;
  std::size_t count = 0;
  for (bool more = true; more; ++count) {
    if (count == fields_.size()) fields_.emplace_back();
    read_field(fields_[count]);
    // A separator at the end of a line still opens a field: "a,b," has three, and the last is
    // empty.
    more = at_ < content_.size() && content_[at_] == separator_;
    if (more) ++at_;
  }
  fields_.resize(count);
  end_line();
  return !broken_;
}

void TableReader::read_field(Field& field) {
  field.text.clear();
  field.quoted = at_ < content_.size() && content_[at_] == '"';
  if (!field.quoted) {
    const qsizetype start = at_;
    while (at_ < content_.size() && content_[at_] != separator_ && content_[at_] != '\n') ++at_;
    field.text.assign(content_.constData() + start, std::size_t(at_ - start));
    if (at_ >= content_.size() || content_[at_] == '\n')
      if (field.text.ends_with('\r')) field.text.pop_back();
    return;
  }
  // Each round copies up to the next quote. If another quote follows it, as in "a""b", one is
  // added to the text and the copying goes on with b. Otherwise the text is closed, and at_
  // already stands behind the quote.
  for (++at_;; ++at_) {
    const qsizetype quote = content_.indexOf('"', at_);
    if (quote < 0) {
      broken_ = true;
      return;
    }
    field.text.append(content_.constData() + at_, std::size_t(quote - at_));
    next_line_ += int(std::count(content_.constData() + at_, content_.constData() + quote, '\n'));
    at_ = quote + 1;
    if (at_ >= content_.size() || content_[at_] != '"') break;
    field.text += '"';
  }
  while (at_ < content_.size() && content_[at_] == ' ') ++at_;
}

void TableReader::end_line() {
  if (at_ < content_.size() && content_[at_] == '\r') ++at_;
  if (at_ < content_.size() && content_[at_] != '\n') broken_ = true;  // something after a closing quote
  // After a last line without a line feed, at_ is one more than the size of the content. So its
  // position must be tested before each access.
  ++at_;
  ++next_line_;
}

QString TableReader::decoded(const Field& field) const {
  return utf8_ ? QString::fromUtf8(field.text.data(), qsizetype(field.text.size()))
               : ansi::decode(field.text);
}

// Returning nothing means that the text doesn't fit the column, while an empty Value is a null.
// Blanks alone give a null for numbers, dates and times, but an empty text in a text column.
std::optional<Value> field_value(const QString& text, const ColumnType& type, DateOrder dates) {
  if (type.kind == Value::Kind::Text) {
    const QString kept = righttrim(text).text();
    return type.length == 0 || kept.size() <= type.length ? std::optional<Value>(kept) : std::nullopt;
  }
  const QString written = text.trimmed();
  if (written.isEmpty()) return Value();
  switch (type.kind) {
    case Value::Kind::Number: {
      const auto number = read_number(written);
      return number && fits(*number, type) ? std::optional<Value>(*number) : std::nullopt;
    }
    case Value::Kind::Time: return as_value(time_value(written));
    default: return as_value(moment_value(written, dates));
  }
}

// Counts how often the first and the second part are 1. With 3/1/2024 and 4/1/2024 the second is 1
// twice, so the month comes first. With 1/3/2024 and 1/4/2024 the day does, as it does if the
// counts are equal or no date was found.
DateOrder date_order(const QByteArray& content, int column) {
  int first_is_one = 0, second_is_one = 0;
  for (TableReader reader(content); reader.next();) {
    if (column >= int(reader.fields().size())) continue;
    const QString text = reader.decoded(reader.fields()[std::size_t(column)]).trimmed();
    const auto parts = date_parts(text.section(u' ', 0, 0));
    if (!parts || parts->begins_with_year()) continue;
    first_is_one += parts->number[0] == 1;
    second_is_one += parts->number[1] == 1;
  }
  return second_is_one > first_is_one ? DateOrder::MonthFirst : DateOrder::DayFirst;
}
