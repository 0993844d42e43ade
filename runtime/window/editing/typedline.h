// A line of text that applies the typing rules of its field.
#pragma once

#include "runtime/window/editing/figureline.h"
#include "runtime/window/editing/typing.h"

class TypedLine : public FigureLine {
 public:
  explicit TypedLine(QWidget* parent, std::unique_ptr<Typing> typing = {});
  void set_typing(std::unique_ptr<Typing> typing) { typing_ = std::move(typing); }

  // Returns the text as events read it: codes without dashes, amounts without thousands separators, and dates
  // completed to dd/mm/yyyy.
  QString plain() const { return typing_->plain(text()); }
  void set_plain(const QString& plain);

 protected:
  bool is_typed_anew() const override { return typing_->is_typed_anew(); }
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
  // Counts the typed marks, such as slashes, that changed nothing because the field had already inserted
  // them. The same number of Backspaces will change nothing, either. 0 after the cursor has moved.
  int marks_ = 0;
};
