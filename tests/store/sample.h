// Small DataWindows for tests, written like definition files.
#pragma once

#include <gtest/gtest.h>

#include "runtime/datawindow/store.h"

inline std::shared_ptr<const Definition> sample(const char* source) {
  QString fault;
  auto definition = Definition::parse("ejemplo", QString::fromUtf8(source), &fault);
  EXPECT_TRUE(definition) << qPrintable(fault);
  return definition;
}

// A column's values from the first row to the last: "FAC, PDA, -"; a null shows as "-".
inline QString column(const DataStore& store, const char* name) {
  QStringList values;
  for (int row = 1; row <= store.row_count(); ++row) {
    const Value value = store.get(row, name);
    values += value.is_null() ? QString("-") : value.text();
  }
  return values.join(", ");
}

// GoogleTest prints texts with this function when they differ.
inline void PrintTo(const QString& text, std::ostream* out) { *out << text.toStdString(); }
