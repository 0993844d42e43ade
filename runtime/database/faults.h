// The standard box for a database error that the layer met on its own account, during a retrieval or an
// update. The program sets how it looks; tests read what it would have said.
#pragma once

#include <functional>
#include <map>

#include "runtime/values/fault.h"

using FaultReporter = std::function<void(const Text& title, const Text& message)>;

void set_fault_reporter(FaultReporter reporter);
// What the user calls the rows of each table: {"sucursales", "las sucursales"}. A row that can't be deleted
// tells with it what uses it.
void set_table_titles(std::map<QString, QString> titles);
QString table_title(const QString& table);  // empty when there is none
void report_fault(const Text& title, const Text& message);
// Behind the event being handled: whoever began the save rolls it back first, so that no row stays locked for
// others while the user reads.
void report_fault_soon(const Text& title, const Text& message);

// A read that failed leaves its caller with what he would have without a row: "", 0, 01/01/1900. Unless he
// asks the connection how it ended, nothing may rest on that until the event being handled is over: the next
// list isn't read, the next window doesn't open, nothing is committed, and the user is told why.
void leave_unheard(const Text& message);
// What is only drawn lacks a text then, on which nothing rests.
void read_to_draw(const std::function<void()>& draw);
void forget_unheard();
Fault take_unheard();  // for who commits
Fault tell_unheard();  // once, for who shows it: what is written behind it isn't committed all the same
