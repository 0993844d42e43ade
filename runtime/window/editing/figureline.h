// A line for amounts, dates and numbers. A click selects all of it, however unsteady, until somebody has
// typed there: 400 must not become 400,383.00. From then on only a double one does; another leads to its
// digit, or behind the text.
#pragma once

#include <QLineEdit>

class FigureLine : public QLineEdit {
 public:
  using QLineEdit::QLineEdit;

 protected:
  virtual bool is_figure() const { return true; }  // in other texts a click leads to its letter
  virtual bool is_code() const { return false; }   // so does one click in these, but not a double one

  void mousePressEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void dropEvent(QDropEvent* event) override;

 private:
  void begin_at(const QMouseEvent& press);
  void end_click();

  int pressed_at_ = 0;
  bool is_beside_ = false;  // the first press, and not on the text
  bool is_double_ = false;
  bool selects_part_ = false;  // the user drags over it, or holds Shift
};
