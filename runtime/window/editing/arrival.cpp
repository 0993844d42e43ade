// Tells the keys that somebody presses on purpose from those that he mistakes for others.
#include "runtime/window/editing/arrival.h"

#include "runtime/window/keys.h"

namespace {

bool goes_on(const QKeyEvent& key) { return key_code(key) == Key::Enter || key_code(key) == Key::Tab; }

bool leads_to_another_row(const QKeyEvent& key) {
  const int code = key_code(key);
  return code == Key::Up || code == Key::Down || code == Key::PageUp || code == Key::PageDown;
}

// A dash in a code, a slash in a date, the point of an amount.
bool is_keypad_sign(const QKeyEvent& key) {
  const bool is_digit = !key.text().isEmpty() && key.text()[0].isDigit();
  return key.modifiers() & Qt::KeypadModifier && !is_digit;
}

}  // namespace

void Arrival::come(const Cell& cell) {
  slip_.reset();
  if (reached_) reached_ = cell;
}

bool Arrival::is_at(const Cell& cell) const {
  return !(slip_ && slip_->is_away) && !(reached_ && cell.is_beside(*reached_));
}

bool Arrival::has_lost_digits(const QKeyEvent& key, const Cell& cell) const {
  const bool is_by_keypad = slip_ && slip_->key == Slip::Keypad;
  const bool is_among_digits = is_by_keypad && !slip_->is_told && is_keypad_sign(key);
  return is_among_digits || ((is_by_keypad || is_keypad_arrow(key)) && !is_at(cell));
}

// Who has pressed it once too often, or believes that it begins the next row, would type over what he has
// finished.
void Arrival::go_round() { slip_ = {.key = Slip::Enter, .is_away = true, .is_told = true}; }

// Digits are arrows while Num Lock is off, and in the middle of a new row an arrow may be hit in place of
// Enter. Who doesn't notice goes on with Enter.
void Arrival::judge(const QKeyEvent& key, const Arrival& before, const Cell& from, const Cell& to,
                    bool is_in_new_row) {
  const std::optional<Slip>& former = before.slip_;
  const bool is_away = (former && former->is_away) || to != from;
  const bool is_told = former && former->is_told;
  if (is_keypad_arrow(key))
    slip_ = {.key = Slip::Keypad, .is_away = is_away};
  else if (goes_on(key) && former && !is_told)
    slip_ = {.key = former->key, .is_away = is_away};
  else if (reached_ && is_in_new_row && !is_told && leads_to_another_row(key) &&
           (to == from || to.is_beside(from)))
    slip_ = {.key = Slip::Arrow, .is_away = true};
  else
    come(to);
}
