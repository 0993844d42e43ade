// Returns a file's bytes, for comparing.
#pragma once

#include <gtest/gtest.h>

#include "runtime/files/files.h"

inline QByteArray content_of(const Text& path) {
  QByteArray content;
  const Fault fault = read_file(path, content);
  EXPECT_FALSE(fault) << fault.text().text().toStdString();
  return content;
}
