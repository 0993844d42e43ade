// Translates between the program's values and the client library's messages.
#include "runtime/database/statement.h"

#include <algorithm>
#include <charconv>

#include "runtime/values/ansi.h"
#include "runtime/values/reading.h"

using client::Error;

namespace {

constexpr int days_before_1970 = 40587;  // the database counts from 17 November 1858
constexpr qint64 day = 86'400'000;       // in milliseconds; the database counts tenths of a millisecond

// The quotation marks set the value off from the rest of an error message. An empty text shows as
// "".
QString quoted(const Value& value) { return u'"' + value.text() + u'"'; }

// Turns a number, or a text that reads as one, into a whole number of its smallest units, as the
// database stores NUMERIC values. With 2 places, 12.5 becomes 1250. A text that isn't a number and
// an amount that to_scale() refuses both end in an error that quotes the value.
qint64 units(const Value& value, int places) {
  const std::optional<Decimal> number = value.is_number() ? value.number() : read_number(value.text());
  if (!number) throw Error(quoted(value) + " no es un número.");
  std::int64_t units;
  if (!number->to_scale(places, units)) throw Error("La cantidad " + quoted(value) + " es demasiado grande.");
  return units;
}

// Dates and date-times carry their moment already. A value of any other kind is read from its
// text, so a date typed as text is accepted too. send() has dealt with nulls before it calls this.
QDateTime moment(const Value& value) {
  if (value.kind() == Value::Kind::Date || value.kind() == Value::Kind::DateTime) return value.moment();
  const std::optional<QDateTime> moment = read_moment(value.text());
  if (!moment) throw Error(quoted(value) + " no es una fecha.");
  return *moment;
}

// 1 January 1970 gives 40587, the day after it 40588, and earlier dates smaller numbers.
int days(QDate date) { return int(QDate(1970, 1, 1).daysTo(date)) + days_before_1970; }
// One second after midnight is 1000 milliseconds, so it gives 10000.
unsigned ticks(QTime time) { return unsigned(time.msecsSinceStartOfDay()) * 10; }

// `lost` stays null as long as every character has a place in the ANSI character set. Otherwise
// the text is refused, so that no character is replaced unnoticed in the database.
QByteArray encode(const Value& value) {
  QString lost;
  const QByteArray bytes = ansi::encode(value.text(), &lost);
  if (!lost.isNull())
    throw Error("La base de datos no puede guardar el carácter " + quoted(lost) + " de " + quoted(value) +
                ".");
  return bytes;
}

}  // namespace

// widths_ starts with a zero for each place of an argument in the SQL, which means that no text
// has needed more room yet. The added reference keeps the attachment alive for as long as this
// statement holds it.
Statement::Statement(client::Status& status, Firebird::IAttachment& attachment,
                     Firebird::ITransaction& transaction, const QString& sql)
    : status_(status), attachment_(&attachment), sql_(sql), widths_(sql_.places().size()) {
  attachment.addRef();
  prepare(transaction);
}

// Makes the statement that writes `rows` rows at once from one that writes a single row. `one`
// must be prepared already, because its places_ supply the types that the new SQL text declares
// for its arguments.
Statement::Statement(const Statement& one, Firebird::ITransaction& transaction, int rows)
    : status_(one.status_),
      attachment_(one.attachment_.get()),
      sql_(one.sql_, rows, one.declared_places()),
      widths_(sql_.places().size()) {
  attachment_->addRef();
  prepare(transaction);
}

// The cursor and the statements for several rows belong to the old connection, so they go before
// the attachment is exchanged. The widths learnt from earlier texts stay and are used in the new
// preparation.
void Statement::follow(Firebird::IAttachment& attachment, Firebird::ITransaction& transaction) {
  if (belongs_to(&attachment)) return;
  rows_.reset();
  for_rows_.clear();
  attachment.addRef();
  attachment_.reset(&attachment);
  prepare(transaction);
}

// Returns the SQL type of each place as simplify() has left it, in the order of the places. A
// place with two decimals becomes NUMERIC(18, 2). A text gets a length of at least 1, because SQL
// doesn't allow VARCHAR(0).
std::vector<QByteArray> Statement::declared_places() const {
  std::vector<QByteArray> types;
  for (const Cell& place : places_) switch (place.type) {
      case SQL_INT64: types.push_back("NUMERIC(18, " + QByteArray::number(place.places) + ")"); break;
      case SQL_DOUBLE: types.push_back("DOUBLE PRECISION"); break;
      case SQL_TYPE_DATE: types.push_back("DATE"); break;
      case SQL_TYPE_TIME: types.push_back("TIME"); break;
      case SQL_TIMESTAMP: types.push_back("TIMESTAMP"); break;
      default: types.push_back("VARCHAR(" + QByteArray::number(std::max(place.length, 1u)) + ")");
    }
  return types;
}

// Can be called repeatedly. Each call asks the server to describe the statement anew, so offsets
// in places_ and cells_ and the contents of sent_ and row_ from before no longer hold.
void Statement::prepare(Firebird::ITransaction& transaction) {
  const QByteArray text = sql_.text(widths_);
  handle_.reset(attachment_->prepare(&status_, &transaction, unsigned(text.size()), text.constData(),
                                     SQL_DIALECT_V6, Firebird::IStatement::PREPARE_PREFETCH_METADATA));
  const unsigned type = handle_->getType(&status_);
  // This can go from true to false but not back, so what note_that_it_writes() has recorded
  // survives another preparation.
  only_reads_ = only_reads_ && type == isc_info_sql_stmt_select;
  changes_structure_ = type == isc_info_sql_stmt_ddl;
  changes_rows_ = type == isc_info_sql_stmt_insert || type == isc_info_sql_stmt_update ||
                  type == isc_info_sql_stmt_delete;
  input_ = simplify(Metadata(handle_->getInputMetadata(&status_)), places_, sent_);
  Metadata described(handle_->getOutputMetadata(&status_));
  // The columns are described before simplify() takes the metadata over, because callers should
  // see the types of the database and not the few types used for the transfer.
  describe_columns(*described);
  output_ = simplify(std::move(described), cells_, row_);
}

// Makes the library convert values to a few types: 64-bit integers, floating-point numbers, texts with their
// length, dates and times. All others are sent as texts.
Statement::Metadata Statement::simplify(Metadata described, std::vector<Cell>& cells,
                                        std::vector<unsigned char>& message) {
  const unsigned count = described->getCount(&status_);
  cells.resize(count);
  // Without arguments or columns there is no message, and the library gets a null pointer in place
  // of its description.
  if (count == 0) return nullptr;
  const client::Handle<Firebird::IMetadataBuilder> builder(described->getBuilder(&status_));
  for (unsigned i = 0; i < count; ++i) {
    Cell& cell = cells[i];
    // The lowest bit of a type only says whether null is allowed, so it is removed before
    // comparing. The library gives decimals as a negative scale: -2 becomes 2 places.
    cell = {.type = described->getType(&status_, i) & ~1u,
            .length = described->getLength(&status_, i),
            .places = -described->getScale(&status_, i)};
    switch (cell.type) {
      case SQL_SHORT:
      case SQL_LONG:
      // The scale isn't changed in the builder, so a NUMERIC value arrives as a whole number that
      // still has to be divided according to cell.places.
      case SQL_INT64:
        cell.type = SQL_INT64;
        cell.length = sizeof(qint64);
        break;
      // A fixed-length text keeps its length as the maximum but gets a length prefix, so that
      // text() and send() need to know one layout only.
      case SQL_TEXT: cell.type = SQL_VARYING; break;
      case SQL_FLOAT:
        cell.type = SQL_DOUBLE;
        cell.length = sizeof(double);
        break;
      case SQL_VARYING:
      case SQL_DOUBLE:
      case SQL_TYPE_DATE:
      case SQL_TYPE_TIME:
      case SQL_TIMESTAMP: break;
      default: cell.type = SQL_VARYING; cell.length = 1024;
    }
    builder->setType(&status_, i, cell.type | 1);  // the lowest bit allows null
    builder->setLength(&status_, i, cell.length);
  }
  // Offsets can be read only from the finished metadata, since the type and length of one value
  // shift all values after it.
  Metadata simple(builder->getMetadata(&status_));
  for (unsigned i = 0; i < count; ++i) {
    cells[i].offset = simple->getOffset(&status_, i);
    cells[i].null_mark = simple->getNullOffset(&status_, i);
  }
  message.assign(simple->getMessageLength(&status_), 0);
  return simple;
}

// Names are put in lower case, because the database reports unquoted names in capitals. Decimals
// are the negated scale here too, and a text's length is the one that the database reports.
void Statement::describe_columns(Firebird::IMessageMetadata& described) {
  const auto name = [](const char* text) { return ansi::decode(text).toLower(); };
  columns_.clear();
  for (unsigned i = 0; i < described.getCount(&status_); ++i) {
    ColumnType type;
    switch (described.getType(&status_, i) & ~1u) {
      case SQL_SHORT:
      case SQL_LONG:
      case SQL_INT64: type = {Value::Kind::Number, 0, -described.getScale(&status_, i)}; break;
      case SQL_FLOAT:
      case SQL_DOUBLE: type = {Value::Kind::Number}; break;
      case SQL_TYPE_DATE: type = {Value::Kind::Date}; break;
      case SQL_TYPE_TIME: type = {Value::Kind::Time}; break;
      case SQL_TIMESTAMP: type = {Value::Kind::DateTime}; break;
      default: type = {Value::Kind::Text, int(described.getLength(&status_, i))};
    }
    columns_.push_back({name(described.getAlias(&status_, i)), name(described.getRelation(&status_, i)),
                        name(described.getField(&status_, i)), type});
  }
}

// Writes the arguments into the buffer that the library sends. If a text is too long for its argument, stores
// its length in widths_ and returns false: the statement must then be prepared again.
bool Statement::send(const std::vector<Value>& arguments) {
  // The loop goes on after a text that doesn't fit, so that one pass finds the widths of all texts
  // that are too long and one new preparation is enough.
  bool fits = true;
  // Copies as many bytes as the type of `value` has, so each call must pass exactly the type that
  // the message expects: short for a null mark, 64 bits for a number, ushort for a text's length.
  const auto write = [&](unsigned offset, auto value) {
    std::memcpy(sent_.data() + offset, &value, sizeof value);
  };
  for (std::size_t i = 0; i < places_.size(); ++i) {
    const Cell& cell = places_[i];
    // A place isn't the same as an argument: places() gives the index of the argument for each
    // place, so a name used twice in the SQL is written twice from one value.
    const Value& value = arguments[sql_.places()[i]];
    write(cell.null_mark, short(value.is_null() ? -1 : 0));
    if (value.is_null()) continue;
    switch (cell.type) {
      case SQL_INT64: write(cell.offset, units(value, cell.places)); break;
      case SQL_DOUBLE: write(cell.offset, value.number().approximate()); break;
      case SQL_TYPE_DATE: write(cell.offset, days(moment(value).date())); break;
      case SQL_TYPE_TIME: write(cell.offset, ticks(value.time())); break;
      case SQL_TIMESTAMP: {
        const QDateTime when = moment(value);
        write(cell.offset, ISC_TIMESTAMP{days(when.date()), ticks(when.time())});
        break;
      }
      default: {
        const QByteArray text = encode(value);
        if (text.size() > cell.length) {
          // If the column takes 10 bytes and the text has 12, 12 is stored here, and the next
          // preparation asks for an argument of that length.
          widths_[i] = int(text.size());
          fits = false;
          break;
        }
        write(cell.offset, ushort(text.size()));
        std::ranges::copy(text, sent_.begin() + cell.offset + sizeof(ushort));
      }
    }
  }
  return fits;
}

// An argument takes the type of the column with which it is compared. If a text is longer than the column,
// the database would report an error instead of finding no match. So the statement is then prepared again,
// with an argument as long as the text.
void Statement::bind(Firebird::ITransaction& transaction, const std::vector<Value>& arguments) {
  // Surplus arguments are ignored, but a missing one is reported by the name of the first that has
  // no value.
  if (arguments.size() < sql_.names().size())
    throw Error("Falta el argumento \"" + sql_.names()[arguments.size()] + "\".");
  if (send(arguments)) return;
  prepare(transaction);
  // The new preparation has cleared the buffer and may have moved the offsets, so all arguments
  // are written again and not just the long ones.
  send(arguments);
}

// A statement that doesn't change rows runs directly and reports 0. An insert, update or delete
// runs through a statement made for this number of rows, which is kept in for_rows_ for the next
// call with the same number.
int Statement::execute(Firebird::ITransaction& transaction, const std::vector<Value>& arguments, int rows) {
  if (!changes_rows_) {
    bind(transaction, arguments);
    handle_->execute(&status_, &transaction, input_.get(), sent_.data(), nullptr, nullptr);
    return 0;
  }
  failed_row_ = 0;
  // This refers to the entry in the map itself. If the preparation below fails, the entry stays
  // empty and the next call tries again.
  std::unique_ptr<Statement>& all = for_rows_[rows];
  if (!all) all.reset(new Statement(*this, transaction, rows));
  try {
    all->open(transaction, arguments);
    all->fetch();
  } catch (const Error& error) {
    // The SQL for several rows is one text, so the line that the error names tells which row was
    // refused. The cursor may still be open then; the next open() closes it.
    failed_row_ = all->sql_.row_at(error.line());
    throw;
  }
  // The statement for several rows is run as a query. Its first column holds the number of rows
  // touched.
  const auto touched = int(all->integer(0));
  all->close();
  return touched;
}

// Firebird 3 accepts 64 KB of text, 64 KB of arguments and 255 tables in one statement. UPDATE OR INSERT
// counts as three tables.
int Statement::most_rows() const {
  // With 1500 bytes of SQL and 10 arguments, the text counts as 1500 + 10 * 40 = 1900 bytes, and
  // 64000 / 1900 allows 33 rows. A short statement stops at 80 rows, since 80 * 3 = 240 tables
  // stay below 255. One row is allowed however long the statement is.
  constexpr std::size_t most_bytes = 64'000, most_updates = 80, declaration = 40;
  const std::size_t text = std::size_t(sql_.text(widths_).size()) + declaration * places_.size();
  return int(std::clamp(most_bytes / std::max(text, sent_.size()), std::size_t(1), most_updates));
}

void Statement::open(Firebird::ITransaction& transaction, const std::vector<Value>& arguments) {
  // An earlier cursor must end first, because bind() may replace the prepared statement to which
  // it belongs.
  close();
  bind(transaction, arguments);
  rows_.reset(handle_->openCursor(&status_, &transaction, input_.get(), sent_.data(), output_.get(), 0));
}

void Statement::close() noexcept {
  try {
    client::finish(rows_, [this](Firebird::IResultSet& rows) { rows.close(&status_); });
  } catch (const Error&) {  // the cursor has already ended with its transaction or connection
    rows_.reset();
  }
}

// The result points into row_, so it holds only until the next fetch() or preparation. Trailing
// spaces are cut off because the database pads CHAR columns with them: "ab   " gives "ab". Null
// isn't checked here.
std::string_view Statement::text(int column) const {
  const Cell& cell = cells_[column];
  const char* begin = reinterpret_cast<const char*>(row_.data()) + cell.offset + sizeof(ushort);
  std::size_t length = read<ushort>(cell.offset);
  while (length > 0 && begin[length - 1] == ' ') --length;
  return {begin, length};
}

// Dates become days since 1970, times milliseconds since midnight and timestamps milliseconds
// since 1970. A number comes without its decimal point: 12.50 in a column with 2 places gives
// 1250.
qint64 Statement::integer(int column) const {
  const Cell& cell = cells_[column];
  switch (cell.type) {
    case SQL_TYPE_DATE: return read<int>(cell.offset) - days_before_1970;
    case SQL_TYPE_TIME: return read<unsigned>(cell.offset) / 10;
    case SQL_TIMESTAMP: {
      const auto stamp = read<ISC_TIMESTAMP>(cell.offset);
      // One second after midnight on 2 January 1970 gives (40588 - 40587) * 86400000 + 10000 / 10
      // = 86401000. `day` has 64 bits, so the product doesn't overflow an int.
      return (stamp.timestamp_date - days_before_1970) * day + stamp.timestamp_time / 10;
    }
    default: return read<qint64>(cell.offset);
  }
}

Value Statement::value(int column) const {
  if (is_null(column)) return {};
  const Cell& cell = cells_[column];
  switch (cell.type) {
    case SQL_INT64: return Decimal::scaled(integer(column), cell.places);
    case SQL_TYPE_DATE: return QDate(1970, 1, 1).addDays(integer(column));
    case SQL_TYPE_TIME: return QTime::fromMSecsSinceStartOfDay(int(integer(column)));
    // UTC has no daylight saving time, so adding milliseconds gives exactly the clock time that is
    // stored.
    case SQL_TIMESTAMP: return QDateTime(QDate(1970, 1, 1), QTime(0, 0), Qt::UTC).addMSecs(integer(column));
    case SQL_DOUBLE: {
      // Writes the number with as few digits as identify it, so that 0.1 stays 0.1.
      char digits[64];
      const double number = read<double>(cell.offset);
      const auto end = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed).ptr;
      return read_number(QString::fromLatin1(digits, end - digits)).value_or(Decimal::undefined());
    }
    default: return ansi::decode(text(column));
  }
}
