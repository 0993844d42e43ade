// Small books for tests. Their keys are readable: the code of an account, the abbreviation of a document
// type, the month "2024-05", or the type and number of an entry, "FAC-1".
#pragma once

#include <vector>

#include "runtime/database/connection.h"

struct Field {
  const char* name;
  Value value;
};
// Inserts a row; columns that aren't named stay null. An error ends the test program.
void insert(Connection& bd, const char* table, const std::vector<Field>& fields);

struct Line {
  const char* account;
  Number amount;  // positive for a debit
  Text description = null;
};
// Writes a valid entry into the month of its date, with the sum of its debits as `valor`. `more` adds fields
// to its header or replaces them. Returns the key of the entry.
QString write_entry(Connection& bd, const char* type, const char* number, QDate date,
                    const std::vector<Line>& lines, const std::vector<Field>& more = {});

// Adds the open months of a year, with keys from "2025-01" to "2025-12", or "OTRA 2025-01" for another
// company.
void write_months(Connection& bd, int year, const QString& company = "0000000001");
// Adds the open closing month of 2024, with the key "2024-13".
void write_closing_month(Connection& bd);

// Fills an empty database: the company "Comercial El Roble" with the account mask "#-##-###", its chart,
// document types, three customers, the open months of 2024 and the user "admin" with the password "secreto".
void write_ready_books(Connection& bd);

// Adds a year of business to the ready books: purchases, sales, wages, rent, and whatever else reports show,
// from the opening entry to a document annulled in December. Every month looks a little different. Two more
// entries must appear in no balance: one has no month, the other belongs to another company.
void write_year_of_business(Connection& bd);
