// The base of all controls. A control is a member of its owner, which is a window or a group of controls. Its
// events call the owner's functions <name>_<event>. For example, a click on `CommandButton cb_ok{*this,
// "cb_ok", "&Ok", {1979, 932, 402, 112}}` calls cb_ok_clicked().
#pragma once

#include <QWidget>
#include <vector>

#include "runtime/drawing/colours.h"
#include "runtime/drawing/fonts.h"
#include "runtime/window/window.h"

// Lists the events of a control, except `constructor`, which all controls have.
class EventSource {
 public:
  virtual ~EventSource() = default;
  // Each event with the types of its arguments: "key(int,int)".
  virtual std::vector<const char*> events() const { return {}; }

 protected:
  bool has_event(const char* name, std::size_t arguments) const;
};

template <class Widget>
class Control : public Widget, public EventSource {
 public:
  // `parent` is the widget that contains the control, such as a page of a tab control; if null, the owner.
  Control(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr)
      : Widget(parent ? parent : &owner), owner_(owner) {
    this->setObjectName(name);
    set_place(place);
  }

  // The control's place in the widget that contains it, in layout units.
  const Place& place() const { return place_; }
  void set_place(const Place& place) {
    place_ = place;
    this->setGeometry(place.pixels());
  }
  void move_to(int x, int y) { set_place({x, y, place_.width, place_.height}); }
  void resize_to(int width, int height) { set_place({place_.x, place_.y, width, height}); }

  void take_focus() { this->setFocus(Qt::OtherFocusReason); }
  void set_tip(const Text& tip) { this->setToolTip(tip.text()); }
  void set_font(int points, bool bold = false) { this->Widget::setFont(text_font(points, bold)); }
  void set_text_colour(const Value& colour) {
    QPalette palette = this->palette();
    palette.setColor(this->foregroundRole(), colour_of(colour));
    this->setPalette(palette);
  }

 protected:
  // Calls the owner's function <name>_<event> and returns its result, or 0 if the window has closed. The
  // function may close the window, so don't use the control afterwards.
  template <class... A>
  int tell(const char* event, const A&... arguments) {
    Q_ASSERT_X(has_event(event, sizeof...(A)), event, "isn't among the events() of its control");
    const Window* window = Window::holding(&owner_);
    if (window && window->is_closed()) return 0;
    return trigger(owner_, this->objectName() + u'_' + QString::fromUtf8(event), arguments...);
  }

  QWidget& owner_;

 private:
  Place place_;
};
