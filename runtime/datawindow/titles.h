// What the user calls the fields of a DataWindow: by the titles that he reads.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

// A column or computed field as its user reads it: what heads it, be it a text or what the rows bring with
// them, such as the name of a month. Its name when nothing does.
QString title_of(const DataStore& rows, const Name& name);

// A field that somebody can ask for, since he reads its value and knows what it is called.
struct TitledField {
  const DrawingObject* object;
  QString title;       // no two are the same
  QString expression;  // what stands there, without the blanks that indent a text
  QString order = {};  // what sorts by it
};
// Those of the lines and of the titles and totals of their groups, as they stand from left to right.
std::vector<TitledField> titled_fields(const DataStore& rows);
