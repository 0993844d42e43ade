// A page of a report as text, to be compared with a file beside the test.
#pragma once

#include "runtime/datawindow/pages.h"
#include "tests/support/expected_text.h"

// One line for each text that the page shows: how far down and across it stands in layout units, and what it
// says; **bold** between asterisks.
QString page_as_text(const DataStore& report, int page = 1, const PrintProperties& properties = {});
// Its first page, whenever it is printed.
QString undated_page(const DataStore& report);
