// What a window shows and nobody types into: texts, pictures, frames.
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
  void set_text(const Text& text);  // seen at once, also in the middle of long work
  void set_alignment(Qt::Alignment alignment) { setAlignment(alignment | Qt::AlignTop); }
  void set_lowered_border();
  void set_one_line();  // what has no room ends in "…"; the tip tells all
  // The text's access letter takes the cursor into that field.
  void set_field(QWidget& field) { setBuddy(&field); }
  void set_background(const Value& colour);
  Number background() const { return background_; }

 protected:
  void paintEvent(QPaintEvent* event) override;

 private:
  bool is_one_line_ = false;
  Number background_ = colours::button_face;
};

// A picture of the program by its file or stock name, filling its place.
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

// The titled frame around controls that belong together; its radio buttons exclude each other.
class GroupBox : public Control<QGroupBox> {
 public:
  GroupBox(QWidget& owner, const char* name, const Text& title, const Place& place,
           QWidget* parent = nullptr);
  // Of the title alone: what stands inside keeps its own.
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
