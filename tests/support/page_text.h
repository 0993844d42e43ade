// A page of a report as text, to be compared with a file beside the test.
#pragma once

#include "runtime/datawindow/pages.h"
#include "tests/support/expected_text.h"

// Returns one line for each text on the page: its distances from the top and the left in layout units, and
// the text itself, **bold** between asterisks.
QString page_as_text(const DataStore& report, int page = 1, const PrintProperties& properties = {});
// The first page, with "(hoy)" in place of the time of printing.
QString undated_page(const DataStore& report);
