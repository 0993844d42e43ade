// Reads rows with the client library alone.
#include "bench/bare_fetch.h"

#include <QRegularExpression>
#include <cstring>

#include "runtime/datawindow/files/exported.h"
#include "runtime/datawindow/store.h"

// Fetches rows through Firebird's own interface, as a lower bound for the program's retrievals.
// The constructor attaches to the database and starts the one transaction that each fetch uses,
// and the destructor ends both. fetch asks the server for a simple row layout and copies each
// value into its column, while query_of supplies the SQL that a DataStore last ran, with its
// arguments written in as literals.
BareFetch::BareFetch(const QString& database) {
  Firebird::IXpbBuilder* options =
      client::master()->getUtilInterface()->getXpbBuilder(&status_, Firebird::IXpbBuilder::DPB, nullptr, 0);
  options->insertString(&status_, isc_dpb_lc_ctype, "WIN1252");
  options->insertString(&status_, isc_dpb_user_name, "SYSDBA");
  const client::Handle<Firebird::IProvider> dispatcher(client::master()->getDispatcher());
  attachment_.reset(dispatcher->attachDatabase(&status_, database.toUtf8().constData(),
                                               options->getBufferLength(&status_),
                                               options->getBuffer(&status_)));
  // The attachment has read the options from the builder's buffer, so the builder can't be
  // released earlier.
  options->dispose();
  transaction_.reset(attachment_->startTransaction(&status_, 0, nullptr));
}

// The transaction has to end first: Firebird refuses to detach while one is active.
BareFetch::~BareFetch() {
  client::finish(transaction_,
                 [this](Firebird::ITransaction& transaction) { transaction.rollback(&status_); });
  client::finish(attachment_, [this](Firebird::IAttachment& attachment) { attachment.detach(&status_); });
}

std::vector<BareFetch::Column> BareFetch::fetch(const char* sql) {
  const client::Handle<Firebird::IStatement> statement(attachment_->prepare(
      &status_, transaction_.get(), 0, sql, SQL_DIALECT_V6, Firebird::IStatement::PREPARE_PREFETCH_METADATA));
  client::Handle<Firebird::IMessageMetadata> row(statement->getOutputMetadata(&status_));
  const unsigned count = row->getCount(&status_);
  const client::Handle<Firebird::IMetadataBuilder> builder(row->getBuilder(&status_));
  for (unsigned i = 0; i < count; ++i) {
    // The lowest bit of a type code only says that the column may be null, so it is cleared before
    // comparing. SQL_LONG, 496, may also arrive as 497.
    const unsigned type = row->getType(&status_, i) & ~1u;
    if (type != SQL_SHORT && type != SQL_LONG) continue;
    // The server is asked to widen small integers to 64 bits, so the loop below needs no case for
    // each width.
    builder->setType(&status_, i, SQL_INT64 | 1);
    builder->setLength(&status_, i, sizeof(qint64));
  }
  // The changed types move the columns, so offsets must be read from this new layout and not from
  // the first one.
  row.reset(builder->getMetadata(&status_));

  struct Place {
    unsigned type, offset, null_mark;
  };
  // Looked up once, to keep calls to the interface out of the loop over the rows.
  std::vector<Place> places;
  for (unsigned i = 0; i < count; ++i)
    places.push_back(
        {row->getType(&status_, i) & ~1u, row->getOffset(&status_, i), row->getNullOffset(&status_, i)});
  std::vector<unsigned char> buffer(row->getMessageLength(&status_));
  std::vector<Column> columns(count);
  client::Handle<Firebird::IResultSet> rows(
      statement->openCursor(&status_, transaction_.get(), nullptr, nullptr, row.get(), 0));
  // Each row overwrites the same buffer, so the values have to be copied out before the next
  // fetch.
  while (rows->fetchNext(&status_, buffer.data()) == Firebird::IStatus::RESULT_OK) {
    for (unsigned i = 0; i < count; ++i) {
      const unsigned char* const value = buffer.data() + places[i].offset;
      short is_null;
      std::memcpy(&is_null, buffer.data() + places[i].null_mark, sizeof is_null);
      // A varying text starts with its length in two bytes, followed by the characters. A null is
      // kept as an empty string, so that the column still has one entry for each row.
      if (places[i].type == SQL_VARYING) {
        unsigned short length;
        std::memcpy(&length, value, sizeof length);
        if (is_null)
          columns[i].texts.emplace_back();
        else
          columns[i].texts.emplace_back(reinterpret_cast<const char*>(value) + sizeof length, length);
      } else {
        // A date fills only four bytes, and the rest stay zero. A null is kept as 0.
        qint64 number = 0;
        if (!is_null)
          std::memcpy(&number, value, places[i].type == SQL_TYPE_DATE ? sizeof(int) : sizeof number);
        columns[i].numbers.push_back(number);
      }
    }
  }
  client::finish(rows, [this](Firebird::IResultSet& ended) { ended.close(&status_); });
  return columns;
}

QByteArray query_of(const DataStore& rows) {
  QString sql = rows.definition().select;
  for (const Definition::Argument& argument : rows.definition().arguments) {
    const Value value = rows.argument(argument.name);
    const QString text = exported_text(value, {argument.type});
    // The word boundary keeps the argument "id" from also replacing the start of ":id_empresa".
    const QRegularExpression name(':' + argument.name + "\\b", QRegularExpression::CaseInsensitiveOption);
    // Numbers are written bare and other values in quotes: 12 stays 12, and the text CATALOGO
    // becomes 'CATALOGO'.
    sql.replace(name, value.is_null() ? "NULL" : value.is_number() ? text : "'" + text + "'");
  }
  return sql.toUtf8();
}
