// A prepared statement with its columns and its rows as they lie in the client library's buffer: what
// DataWindows retrieve and write with. Single rows and loops are read more simply through Connection.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "runtime/database/column.h"

class Session;

class Query {
 public:
  using Column = QueryColumn;

  // Prepares, on a Connection; is_valid() tells whether the database took it, the connection's error text why
  // not.
  Query(Session& session, const QString& sql);
  ~Query();
  Query(const Query&) = delete;

  bool is_valid() const;
  const std::vector<Column>& columns() const;
  // The named arguments in the order in which they first appear.
  const std::vector<QString>& argument_names() const;

  // A statement without rows: the number of rows touched, -1 on an error.
  [[nodiscard]] int execute(const std::vector<Value>& arguments);
  // Runs it for each of many rows, whose arguments stand one behind the other. A server gets many at once.
  // After an error, which those before the failed row may have survived, the caller rolls back.
  [[nodiscard]] int execute_all(const std::vector<Value>& arguments);
  int failed_row() const;  // from 0

  bool open(const std::vector<Value>& arguments);
  bool fetch();  // false at the end and on an error; the connection's sqlcode tells which
  void close();

  // The fetched row. Numbers come as integers of 10^-places, dates as days and moments as milliseconds since
  // 1970; texts as Windows-1252 without trailing blanks, valid until the next fetch. A number without fixed
  // places comes through value() alone.
  bool is_null(int column) const;
  std::string_view text(int column) const;
  qint64 integer(int column) const;
  Value value(int column) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
