// Whether its user has gone to the cell in which the cursor stands. What he types without looking would
// overwrite another row.
#pragma once

#include <QKeyEvent>
#include <optional>

#include "runtime/window/datawindow.h"

class Arrival {
 public:
  struct Cell {
    DataWindow::RowHandle row;
    bool is_new = false;  // when his new row is stored, he goes on with the next
    QString column = {};
    bool operator==(const Cell&) const = default;
    bool is_beside(const Cell& other) const { return row != other.row || is_new != other.is_new; }
  };

  // From now on only the row takes text to which he has gone.
  void wait_for_move() { reached_ = Cell(); }
  const std::optional<Cell>& reached() const { return reached_; }
  void come(const Cell& cell);
  void leave() {
    if (reached_) reached_ = Cell();
  }
  void forget_slip() { slip_.reset(); }  // the program has moved the cursor, or he types where he is
  bool is_at(const Cell& cell) const;

  // ---- keys that move the cursor without being meant to
  void go_round();  // Enter once too often, at the end of a new row
  bool has_slipped() const { return slip_.has_value(); }
  bool is_by_arrow() const { return slip_ && slip_->key == Slip::Arrow; }
  // Whether digits of the keypad have moved the cursor, and the key goes on with what they were to be.
  bool has_lost_digits(const QKeyEvent& key, const Cell& cell) const;
  void tell() {  // him so: he means the next one
    if (slip_) slip_->is_told = true;
  }
  // What a key has meant that led from one cell to another. `before` is how he had come to the first one;
  // `is_in_new_row`, whether he was filling a new row there.
  void judge(const QKeyEvent& key, const Arrival& before, const Cell& from, const Cell& to,
             bool is_in_new_row);

 private:
  struct Slip {
    enum Key { Enter, Arrow, Keypad } key;
    bool is_away = false;  // it has led to another cell
    bool is_told = false;
  };

  std::optional<Cell> reached_;  // without a value every row takes text
  std::optional<Slip> slip_;
};
