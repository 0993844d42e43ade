// The controls of a window. Each is declared as a member with its owner, name, content and place, and its events
// reach the owner as <name>_<event>: `CommandButton cb_ok{*this, "cb_ok", "&Ok", {1979, 932, 402, 112}}` calls
// cb_ok_clicked().
#pragma once

#include <QLabel>
#include <QPushButton>

#include "runtime/window/window.h"

// What all controls share. Places are in layout units of the widget that holds the control.
template <class Widget>
class Control : public Widget {
 public:
  Control(Window& owner, const char* name, const Place& place, QWidget* parent)
      : Widget(parent ? parent : &owner), owner_(owner) {
    this->setObjectName(name);
    set_place(place);
  }

  Place place() const { return place_; }
  void set_place(const Place& place) {
    place_ = place;
    this->setGeometry(place.pixels());
  }
  void move_to(int x, int y) { set_place({x, y, place_.width, place_.height}); }
  void take_focus() { this->setFocus(Qt::OtherFocusReason); }

 protected:
  // Runs the owner's <name>_<event>.
  template <class... A>
  int tell(const char* event, const A&... arguments) {
    return trigger(owner_, this->objectName() + u'_' + QString::fromUtf8(event), arguments...);
  }

  Window& owner_;

 private:
  Place place_;
};

class CommandButton : public Control<QPushButton> {
 public:
  CommandButton(Window& owner, const char* name, const Text& text, const Place& place, QWidget* parent = nullptr);
  void set_default();  // Enter presses it
  void set_cancel();   // Esc presses it
};

// A picture of the program by its name in Graficas, or one of the stock names ending in "!".
class Picture : public Control<QLabel> {
 public:
  Picture(Window& owner, const char* name, const Text& picture, const Place& place, QWidget* parent = nullptr);
  void set_picture(const Text& picture);
};
