// Books of any size for benchmarks and tests: one company with its chart of accounts, fiscal years, document
// types, customers and balanced entries. The same size always gives the same books.
#pragma once

#include "runtime/database/connection.h"

// The last of the years is 2024, and only its months are open. Documents have two lines on average.
struct BooksSize {
  int documents = 500'000;
  int documents_in_may_2024 = 50'000;  // the busiest month
  int customers = 50'000;
  int years = 5;
};

// Fills an empty database. Returns false after an error; the connection has its message.
bool write_books(Connection& bd, const BooksSize& size);

// Returns the path of a file with books of this size, and writes the file if it is missing. Returns "" if
// that fails.
QString books_file(const QString& folder, const BooksSize& size = {});
