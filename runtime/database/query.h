// A prepared statement with its columns and rows, with which DataWindows retrieve and write. Values are read
// directly from the client library's buffer. For single rows and loops, Connection is simpler.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "runtime/database/column.h"

class Session;

class Query {
 public:
  using Column = QueryColumn;

  // Prepares the statement on a Connection. If the database refuses it, is_valid() is false, and the
  // connection's sqlerrtext() tells why.
  Query(Session& session, const QString& sql);
  ~Query();
  Query(const Query&) = delete;

  bool is_valid() const;
  const std::vector<Column>& columns() const;
  // The named arguments in the order in which they first appear.
  const std::vector<QString>& argument_names() const;

  // Runs a statement that returns no rows. Returns the number of rows that it touched, or -1 after an error.
  [[nodiscard]] int execute(const std::vector<Value>& arguments);
  // Runs the statement for many rows: `arguments` holds the values of the first row, then those of the
  // second, and so on. A server gets many rows at once. After an error the rows before the failed one may
  // have been written, so the caller must roll back.
  [[nodiscard]] int execute_all(const std::vector<Value>& arguments);
  int failed_row() const;  // the row, from 0, at which execute_all() failed

  bool open(const std::vector<Value>& arguments);
  bool fetch();  // false at the end and on an error; the connection's sqlcode tells which
  void close();

  // Values of the fetched row. integer() returns 12.50 as 1250, dates as days since 1970, and moments as
  // milliseconds since 1970. text() returns Windows-1252 without trailing blanks, valid until the next fetch.
  // Floating-point numbers can only be read with value().
  bool is_null(int column) const;
  std::string_view text(int column) const;
  qint64 integer(int column) const;
  Value value(int column) const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
