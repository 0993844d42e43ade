// A group of controls that several windows use. It has its own functions for its controls' events, and tells
// its window by events of its own:
//
//   class vo_botones : public Group {
//     Q_OBJECT
//    public:
//     vo_botones(QWidget& owner, const char* name, const Place& place) : Group(owner, name, place) {}
//     std::vector<const char*> events() const override { return {"elegido(int)"}; }
//    public slots:
//     void pb_1_clicked() { tell("elegido", 1); }       // calls the window's <name>_elegido(int)
//    private:
//     PictureButton pb_1{*this, "pb_1", "Retrieve!", {0, 0, 174, 152}};
//   };
#pragma once

#include "runtime/window/control.h"

class Group : public Control<QWidget> {
  Q_OBJECT

 public:
  Group(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr)
      : Control(owner, name, place, parent) {}

  // Calls the window's function with exactly this name, which the window has given to the group. tell() would
  // put the group's own name before it.
  int tell_window(const Name& event) { return trigger(owner_, event); }
};
