// The fields of a DataWindow in their tab order, and where the cursor goes among them.
#pragma once

#include "runtime/datawindow/store.h"

class Fields {
 public:
  struct Cell {
    int row = 0;
    QString column;
    bool operator==(const Cell&) const = default;
  };

  explicit Fields(const DataStore& store);

  // Neither hidden nor protected in that row. While criteria are typed, every shown column is a field.
  bool takes_cursor(const Cell& cell) const;
  // The field that a click on an object means, also a protected one; "" when it means none. In a grid, what
  // is only shown belongs to the field before it.
  QString clicked(const QString& name) const;
  bool is_behind(const Cell& cell, const Cell& other) const;
  // The next one in a direction (1 or -1), also in other rows; in a form it ends with the record. Neither
  // this nor the first one is a field to skip.
  std::optional<Cell> next(const Cell& from, int direction) const;
  // The first one of a row in a direction.
  std::optional<Cell> first(int row, int direction = 1) const;

 private:
  bool takes_cursor(int row, const DrawingObject& object) const;
  bool is_stop(int row, const DrawingObject& object) const;
  const DrawingObject* object(const QString& column) const;

  const DataStore& store_;
  std::vector<const DrawingObject*> order_;
};
