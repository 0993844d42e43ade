// The titles by which the user knows the fields of a DataWindow.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

// Returns the title of a column or computed field as the user reads it: a text of the definition, or one that
// the rows contain, such as the name of a month. Returns the field's name if it has no title.
QString title_of(const DataStore& rows, const Name& name);

// A field that the user can choose for a filter or a sort, because he sees its value and its title.
struct TitledField {
  const DrawingObject* object;
  QString title;       // no other field in the list has the same title
  QString expression;  // gives the field's value, without blanks that only indent it
  QString order = {};  // the expression to sort by
};
// Returns the fields of the detail lines and of the headers and totals of groups, from left to right in each
// band.
std::vector<TitledField> titled_fields(const DataStore& rows);
