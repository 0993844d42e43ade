// All benchmarks; each prints its results. Most use the file with the large books.
#pragma once

#include <QString>
#include <functional>

void measure_store(const QString& database);
void measure_pages(const QString& database);
void measure_windows(const QString& database);
void measure_queries(const QString& database);
void measure_reports(const QString& database);
void measure_accounts();  // creates its own chart of accounts
void measure_journal(const QString& database);
void measure_deletion(const QString& database);
void measure_renumbering(const QString& database);
void measure_closing(const QString& database);
void measure_archives(const QString& database);
void measure_round_trips(const QString& folder);  // counts requests to a server, with smaller books
void measure_office(const QString& folder);       // one company among 60, with small books
void measure_start(const QString& database);      // start of the whole program
