// A prepared statement. It takes values for its arguments, and its rows are read directly from its buffer.
#pragma once

#include <cstring>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "runtime/database/client.h"
#include "runtime/database/column.h"
#include "runtime/database/named_sql.h"

class Statement {
 public:
  Statement(client::Status& status, Firebird::IAttachment& attachment, Firebird::ITransaction& transaction,
            const QString& sql);
  ~Statement() { close(); }

  bool belongs_to(const Firebird::IAttachment* attachment) const { return attachment_.get() == attachment; }
  // Prepares the statement again if it belongs to another connection.
  void follow(Firebird::IAttachment& attachment, Firebird::ITransaction& transaction);

  const std::vector<QString>& argument_names() const { return sql_.names(); }
  const std::vector<QueryColumn>& columns() const { return columns_; }
  bool changes_structure() const { return changes_structure_; }
  // Whether the statement probably needs only a read-only transaction. But a query may write or lock rows: a
  // caller that finds this out calls note_that_it_writes().
  bool only_reads() const { return only_reads_; }
  void note_that_it_writes() { only_reads_ = false; }

  // Returns the number of rows touched. `arguments` holds the values for `rows` rows, one row after the
  // other. After an error none of them has been written.
  int execute(Firebird::ITransaction& transaction, const std::vector<Value>& arguments, int rows);
  int most_rows() const;                          // how many rows execute() takes at once
  int failed_row() const { return failed_row_; }  // counted from 0

  void open(Firebird::ITransaction& transaction, const std::vector<Value>& arguments);
  bool fetch() { return rows_->fetchNext(&status_, row_.data()) == Firebird::IStatus::RESULT_OK; }
  void close() noexcept;

  // Query describes these functions.
  bool is_null(int column) const { return read<short>(cells_[column].null_mark) != 0; }
  std::string_view text(int column) const;
  qint64 integer(int column) const;
  Value value(int column) const;

 private:
  Statement(const Statement& one, Firebird::ITransaction& transaction, int rows);

  // The place and type of a value in a message, the buffer that the library fills or sends.
  struct Cell {
    unsigned type = 0, offset = 0, null_mark = 0, length = 0;
    int places = 0;
  };
  using Metadata = client::Handle<Firebird::IMessageMetadata>;

  std::vector<QByteArray> declared_places() const;
  void prepare(Firebird::ITransaction& transaction);
  Metadata simplify(Metadata described, std::vector<Cell>& cells, std::vector<unsigned char>& message);
  void describe_columns(Firebird::IMessageMetadata& described);
  bool send(const std::vector<Value>& arguments);
  void bind(Firebird::ITransaction& transaction, const std::vector<Value>& arguments);
  template <class T>
  T read(unsigned offset) const {
    T value;
    std::memcpy(&value, row_.data() + offset, sizeof value);
    return value;
  }

  client::Status& status_;
  client::Handle<Firebird::IAttachment> attachment_;
  NamedSql sql_;
  std::vector<int> widths_;
  bool changes_structure_ = false, changes_rows_ = false, only_reads_ = true;
  // Statements that write several rows at once, by the number of rows (see NamedSql). Even a single row is
  // written in this way, because the statement also returns how many rows it has touched. Otherwise the
  // server would have to be asked again.
  std::map<int, std::unique_ptr<Statement>> for_rows_;
  int failed_row_ = 0;

  client::Handle<Firebird::IStatement> handle_;
  client::Handle<Firebird::IResultSet> rows_;
  Metadata input_, output_;
  std::vector<Cell> places_, cells_;  // where each argument is in `sent_`, and each column in `row_`
  std::vector<unsigned char> sent_, row_;
  std::vector<QueryColumn> columns_;
};
