// Compares a text with a file beside the test, which also shows it to readers.
#pragma once

#include <gtest/gtest.h>

#include <QString>

// Fails and prints the lines that differ. If the environment variable WRITE_PAGES is set, writes the file
// anew instead: check its differences before you commit it.
void expect_text(const QString& text, const QString& name);
#define EXPECT_PAGE(text, name)              \
  do {                                       \
    SCOPED_TRACE(name);                      \
    expect_text(text, TEST_FOLDER "/" name); \
  } while (false)
