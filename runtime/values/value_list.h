// Several values as the key of a QHash, in which two nulls are the same.
#pragma once

#include <QHash>
#include <algorithm>
#include <vector>

#include "runtime/values/value.h"

struct ValueList {
  std::vector<Value> values;

  friend bool operator==(const ValueList& a, const ValueList& b) {
    return std::equal(a.values.begin(), a.values.end(), b.values.begin(), b.values.end(),
                      [](const Value& one, const Value& other) { return one.same_as(other); });
  }
  friend size_t qHash(const ValueList& list, size_t seed = 0) {
    return qHashRange(list.values.begin(), list.values.end(), seed);
  }
};
