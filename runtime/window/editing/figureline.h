// A line for amounts, dates and numbers. Until the user has typed there, a click selects the whole text, even
// if the mouse moves a little: otherwise typing 383 could turn 400 into 400,383.00. After that, only a double
// click selects it; a single one puts the cursor at the clicked digit, or at the end if it is beside the
// text.
#pragma once

#include <QLineEdit>

class FigureLine : public QLineEdit {
 public:
  using QLineEdit::QLineEdit;

 protected:
  virtual bool is_typed_anew() const { return true; }  // false: a click only moves the cursor
  virtual bool is_code() const { return false; }       // true: only a double click selects the whole text

  void mousePressEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void dropEvent(QDropEvent* event) override;

 private:
  void begin_at(const QMouseEvent& press);
  void end_click();

  int pressed_at_ = 0;
  bool is_beside_ = false;  // the click is beside the text
  bool is_double_ = false;
  bool selects_part_ = false;  // the user drags the mouse, or holds Shift
};
