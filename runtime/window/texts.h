// Controls that only show something: texts, pictures, frames, links.
#pragma once

#include <QFrame>
#include <QGroupBox>
#include <QLabel>

#include "runtime/window/control.h"

class StaticText : public Control<QLabel> {
 public:
  StaticText(QWidget& owner, const char* name, const Text& text, const Place& place,
             QWidget* parent = nullptr);
  Text text() const { return QLabel::text(); }
  void set_text(const Text& text);
  void set_alignment(Qt::Alignment alignment) { setAlignment(alignment | Qt::AlignTop); }
  void set_lowered_border();
  void set_one_line();  // cuts a long text with "…", and shows all of it in the tip
  // Typing the text's access letter with Alt moves the focus to `field`.
  void set_field(QWidget& field) { setBuddy(&field); }
  void set_background(const Value& colour);
  Number background() const { return background_; }

 protected:
  void paintEvent(QPaintEvent* event) override;

 private:
  bool is_one_line_ = false;
  Number background_ = colours::button_face;
};

// One of the program's pictures, by its name (see pictures.h), scaled to the control's size.
class Picture : public Control<QLabel> {
 public:
  Picture(QWidget& owner, const char* name, const Text& picture, const Place& place,
          QWidget* parent = nullptr);
  void set_picture(const Text& picture);

 protected:
  void resizeEvent(QResizeEvent* event) override;

 private:
  QIcon icon_;
};

class Rectangle : public Control<QFrame> {
 public:
  Rectangle(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr);
  void set_fill(const Value& colour);
};

// A frame with a title around controls that belong together. Only one of its radio buttons can be chosen.
class GroupBox : public Control<QGroupBox> {
 public:
  GroupBox(QWidget& owner, const char* name, const Text& title, const Place& place,
           QWidget* parent = nullptr);
  // Sets the font of the title only, not of the controls inside.
  void set_font(int points, bool bold = false) { title_font_ = text_font(points, bold); }

 protected:
  void paintEvent(QPaintEvent* event) override;

 private:
  QFont title_font_ = text_font(8);
};

// Underlined text that opens a web address in the browser.
class Hyperlink : public Control<QLabel> {
 public:
  Hyperlink(QWidget& owner, const char* name, const Text& text, const Text& address, const Place& place,
            QWidget* parent = nullptr);
};
