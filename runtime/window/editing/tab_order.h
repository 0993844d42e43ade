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

  // Whether the field is neither hidden nor protected in that row. In query mode, every visible column takes
  // the cursor.
  bool takes_cursor(const Cell& cell) const;
  // Returns the field to which a click on an object leads, even a protected one; "" if there is none. In a
  // grid, a click on an object that is no field leads to the field before it.
  QString clicked(const QString& name) const;
  bool is_behind(const Cell& cell, const Cell& other) const;
  // Returns the next field in a direction (1 or -1), also in other rows, but in a form only in the same
  // record. Like first(), it leaves out fields that the definition marks with `skip`.
  std::optional<Cell> next(const Cell& from, int direction) const;
  // Returns the first field of a row, or the last one if `direction` is -1.
  std::optional<Cell> first(int row, int direction = 1) const;

 private:
  bool takes_cursor(int row, const DrawingObject& object) const;
  bool is_stop(int row, const DrawingObject& object) const;
  const DrawingObject* object(const QString& column) const;

  const DataStore& store_;
  std::vector<const DrawingObject*> order_;
};
