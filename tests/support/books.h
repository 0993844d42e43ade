// Small books for tests. Keys can be read: an account's is its code, a document type's its abbreviation, a
// month's "2024-05", an entry's type and number, "FAC-1".
#pragma once

#include <vector>

#include "runtime/database/connection.h"

struct Field {
  const char* name;
  Value value;
};
// Inserts a row; what isn't named stays null. An error ends the test program.
void insert(Connection& bd, const char* table, const std::vector<Field>& fields);

struct Line {
  const char* account;
  Number amount;  // positive for a debit
  Text description = null;
};
// Writes an entry into the month of its date, one that is valid and has the lines' total as `valor`; `more`
// adds to its header or replaces something there. Gives its key.
QString write_entry(Connection& bd, const char* type, const char* number, QDate date,
                    const std::vector<Line>& lines, const std::vector<Field>& more = {});

// Opens the months of another year, "2025-01" to "2025-12", or those of another company, "OTRA 2025-01".
void write_months(Connection& bd, int year, const QString& company = "0000000001");

// Fills an empty database: the company "Comercial El Roble" under the mask "#-##-###", its chart, document
// types, three customers, the open months of 2024 and the user "admin" with the password "secreto".
void write_ready_books(Connection& bd);

// A year of business in the ready books: purchases, sales, wages, rent, and what else reports show, from the
// opening entry to a document annulled in December. Every month looks a little different. Two stray entries
// belong to no month of the company.
void write_year_of_business(Connection& bd);
