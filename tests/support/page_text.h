// A page of a report as text, to be compared with a file beside the test.
#pragma once

#include <gtest/gtest.h>

#include "runtime/datawindow/pages.h"

// One line for each text that the page shows: how far down and across it stands in layout units, and what it
// says; **bold** between asterisks.
QString page_as_text(const DataStore& report, int page = 1, const PrintProperties& properties = {});
// Its first page, whenever it is printed.
QString undated_page(const DataStore& report);

// Fails with the differing lines. With the environment variable WRITE_PAGES the files are written anew: look
// at their differences before you commit them.
void expect_text(const QString& text, const QString& file);
#define EXPECT_PAGE(text, name)              \
  do {                                       \
    SCOPED_TRACE(name);                      \
    expect_text(text, TEST_FOLDER "/" name); \
  } while (false)
