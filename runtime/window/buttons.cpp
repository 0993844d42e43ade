// Buttons tell their owner that they were pressed.
#include "runtime/window/buttons.h"

#include <QShortcutEvent>

#include "runtime/drawing/pictures.h"
#include "runtime/window/keys.h"

CommandButton::CommandButton(QWidget& owner, const char* name, const Text& text, const Place& place,
                             QWidget* parent)
    : Control(owner, name, place, parent) {
  set_text(text);
  connect(this, &QAbstractButton::clicked, this, [this] { tell("clicked"); });
}

void CommandButton::set_default() { Window::holding(this)->set_default_button(this); }

void CommandButton::set_cancel() { Window::holding(this)->set_cancel_button(this); }

// The access letter presses the button at once. Qt would first show it pressed for a moment, and an Enter
// typed meanwhile would press the default button instead.
bool CommandButton::event(QEvent* event) {
  if (event->type() != QEvent::Shortcut || static_cast<QShortcutEvent*>(event)->isAmbiguous())
    return QPushButton::event(event);
  click();
  return true;
}

// Enter presses the button that has the focus, even if another one is the default button. A held Enter
// presses it only once, because its repetitions would also answer every question that follows. The arrow keys
// go to the next button, unless the window uses them in on_key().
void CommandButton::keyPressEvent(QKeyEvent* event) {
  if (is_lost_digit(*event)) return;
  const int key = key_code(*event);
  if (key == Key::Enter) {
    if (!event->isAutoRepeat()) click();
    return;
  }
  const bool is_arrow = key >= Key::Left && key <= Key::Down;
  if (!is_arrow || trigger(*Window::holding(this), "on_key", key, key_flags(*event)) == 0)
    QPushButton::keyPressEvent(event);
}

void CommandButton::focusInEvent(QFocusEvent* event) {
  QPushButton::focusInEvent(event);
  if (Window* window = Window::holding(this)) window->frame_button(this);
}

void CommandButton::focusOutEvent(QFocusEvent* event) {
  QPushButton::focusOutEvent(event);
  if (Window* window = Window::holding(this)) window->frame_button(nullptr);
}

PictureButton::PictureButton(QWidget& owner, const char* name, const Text& picture, const Text& tip,
                             const Place& place, QWidget* parent)
    : CommandButton(owner, name, "", place, parent) {
  set_picture(picture);
  set_tip(tip);
}

void PictureButton::set_picture(const Text& name, const Text& when_disabled) {
  QIcon icon = picture_named(name);
  if (when_disabled != "") icon.addPixmap(picture_named(when_disabled).pixmap(iconSize()), QIcon::Disabled);
  setIcon(icon);
  fit();
}

void PictureButton::set_pressed(bool pressed) {
  setCheckable(true);
  setChecked(pressed);
}

void PictureButton::resizeEvent(QResizeEvent* event) {
  CommandButton::resizeEvent(event);
  fit();
}

void PictureButton::fit() {
  constexpr int own_size = 24, edge = 8;
  const int room = std::min(width(), height()) - edge;
  const int side = std::min(own_size, room);
  setIconSize({side, side});
}

namespace {

// The access letter of a check box or radio button changes it at once. Otherwise a quick Enter after the
// letter of "En archivo" (to a file) would still print on paper.
class AccessLetter : public QObject {
 public:
  using QObject::QObject;
  bool eventFilter(QObject* field, QEvent* event) override {
    if (event->type() != QEvent::Shortcut || static_cast<QShortcutEvent*>(event)->isAmbiguous()) return false;
    auto& button = static_cast<QAbstractButton&>(*field);
    button.setFocus(Qt::ShortcutFocusReason);
    button.click();
    return true;
  }
};

}  // namespace

CheckBox::CheckBox(QWidget& owner, const char* name, const Text& text, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  setText(text.text());
  installEventFilter(new AccessLetter(this));
  connect(this, &QAbstractButton::clicked, this, [this] { tell("clicked"); });
}

// Tab goes only to the chosen radio button of a group, and then to the next control.
RadioButton::RadioButton(QWidget& owner, const char* name, const Text& text, const Place& place,
                         QWidget* parent)
    : Control(owner, name, place, parent) {
  setText(text.text());
  installEventFilter(new AccessLetter(this));
  setFocusPolicy(Qt::ClickFocus);
  connect(this, &QAbstractButton::toggled, this,
          [this](bool chosen) { setFocusPolicy(chosen ? Qt::StrongFocus : Qt::ClickFocus); });
  connect(this, &QAbstractButton::clicked, this, [this] { tell("clicked"); });
}
