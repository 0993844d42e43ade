// Buttons, pressed by mouse, key or access letter (the underlined one, with Alt).
#pragma once

#include <QCheckBox>
#include <QPushButton>
#include <QRadioButton>

#include "runtime/window/control.h"

class CommandButton : public Control<QPushButton> {
 public:
  CommandButton(QWidget& owner, const char* name, const Text& text, const Place& place,
                QWidget* parent = nullptr);
  std::vector<const char*> events() const override { return {"clicked()"}; }
  void set_text(const Text& text) { setText(text.text()); }
  void set_default();  // Enter presses it
  void set_cancel();   // Esc presses it

 protected:
  bool event(QEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;
};

class PictureButton : public CommandButton {
 public:
  PictureButton(QWidget& owner, const char* name, const Text& picture, const Text& tip, const Place& place,
                QWidget* parent = nullptr);
  void set_picture(const Text& picture, const Text& when_disabled = "");
  void set_pressed(bool pressed);  // looks pressed while its function is switched on

 protected:
  void resizeEvent(QResizeEvent* event) override;

 private:
  void fit();
};

class CheckBox : public Control<QCheckBox> {
 public:
  CheckBox(QWidget& owner, const char* name, const Text& text, const Place& place, QWidget* parent = nullptr);
  std::vector<const char*> events() const override { return {"clicked()"}; }
  void set_checked(bool checked) { setChecked(checked); }
  bool is_checked() const { return isChecked(); }
};

// Of the radio buttons in one group box, or of those outside all boxes, only one can be chosen.
class RadioButton : public Control<QRadioButton> {
 public:
  RadioButton(QWidget& owner, const char* name, const Text& text, const Place& place,
              QWidget* parent = nullptr);
  std::vector<const char*> events() const override { return {"clicked()"}; }
  void set_checked(bool checked) { setChecked(checked); }
  bool is_checked() const { return isChecked(); }
};
