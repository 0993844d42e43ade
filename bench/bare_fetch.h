// The bare loop with which the benchmarks compare retrievals: it fetches with the client library alone, and
// keeps the values as strings and 64-bit integers.
#pragma once

#include <string>
#include <vector>

#include "runtime/database/client.h"

class DataStore;

class BareFetch {
 public:
  explicit BareFetch(const QString& database);
  ~BareFetch();

  struct Column {
    std::vector<std::string> texts;
    std::vector<qint64> numbers;
  };
  // All rows of a query without arguments.
  std::vector<Column> fetch(const char* sql);

 private:
  client::Status status_;
  client::Handle<Firebird::IAttachment> attachment_;
  client::Handle<Firebird::ITransaction> transaction_;
};

// The query of a list or report from its definition, with the arguments of its last retrieval filled in.
QByteArray query_of(const DataStore& rows);
