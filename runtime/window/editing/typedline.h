// A line of text that takes its keys by the rules of its field.
#pragma once

#include "runtime/window/editing/figureline.h"
#include "runtime/window/editing/typing.h"

class TypedLine : public FigureLine {
 public:
  explicit TypedLine(QWidget* parent, std::unique_ptr<Typing> typing = {});
  void set_typing(std::unique_ptr<Typing> typing) { typing_ = std::move(typing); }

  // As events read it: without marks, dates in full.
  QString plain() const { return typing_->plain(text()); }
  void set_plain(const QString& plain);

 protected:
  bool is_figure() const override { return typing_->is_figure(); }
  bool is_code() const override { return typing_->is_code(); }
  void keyPressEvent(QKeyEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  void type(QChar character, QKeyEvent* event);
  void erase(bool forward, QKeyEvent* event);
  void put(const Typing::Line& line);
  void put_in_order(const QString& text);
  void select_untouched();

  std::unique_ptr<Typing> typing_;
  bool is_own_change_ = false;
  bool was_selected_ = false;
  int marks_ = 0;  // typed where they stood already, since the cursor came to its place
};
