// A text that a file beside the test shows to readers.
#pragma once

#include <gtest/gtest.h>

#include <QString>

// Fails with the differing lines. With the environment variable WRITE_PAGES the files are written anew: look
// at their differences before you commit them.
void expect_text(const QString& text, const QString& name);
#define EXPECT_PAGE(text, name)              \
  do {                                       \
    SCOPED_TRACE(name);                      \
    expect_text(text, TEST_FOLDER "/" name); \
  } while (false)
