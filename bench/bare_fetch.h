// The bare loop beside which retrievals are measured: the client library's own fetch, its values kept in
// strings and 64-bit integers.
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

// The query of a list or report as it stands in its definition, with the arguments of its last retrieval.
QByteArray query_of(const DataStore& rows);
