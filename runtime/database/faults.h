// Shows the user the database errors that no caller handles: those of a DataWindow that retrieves or updates,
// and failed reads that nobody has checked. The program decides how they are shown; tests only record them.
#pragma once

#include <functional>
#include <map>

#include "runtime/values/fault.h"

using FaultReporter = std::function<void(const Text& title, const Text& message)>;

void set_fault_reporter(FaultReporter reporter);
// Sets what the user calls the rows of each table: {"sucursales", "las sucursales"}. Messages use these
// titles, for example to tell which rows still refer to a row that can't be deleted.
void set_table_titles(std::map<QString, QString> titles);
QString table_title(const QString& table);  // empty if the table has none
void report_fault(const Text& title, const Text& message);
// Shows the error only after the current event has been handled. By then the caller has rolled back a failed
// save; otherwise its rows would stay locked for other workstations while the user reads the message.
void report_fault_soon(const Text& title, const Text& message);

// A failed read returns the same as an empty result: "", 0, 01/01/1900. If the caller doesn't check
// Connection::fault(), such values could reach the books. So keep_unchecked_error() keeps the error until the
// caller checks it or the current event has been handled. Meanwhile the next attempt to retrieve a list, open
// a window or commit fails with this error. The user sees it when the event ends at the latest.
void keep_unchecked_error(const Text& message);
// Runs `draw` and forgets the reads that failed in it: a text is missing on the screen, but no data depend on
// it.
void read_to_draw(const std::function<void()>& draw);
void forget_unchecked_error();
// For commits: returns the error that keep_unchecked_error() has kept, and forgets it.
Fault take_unchecked_error();
// For callers that show the error to the user. Returns it only once, but the next commit still fails, because
// what is written until then may depend on the failed read.
Fault unchecked_error_to_show();
