// Fills a bar with a menu's buttons.
#include "runtime/window/toolbar.h"

#include <QApplication>
#include <QEvent>
#include <QToolButton>

#include "runtime/drawing/pictures.h"

namespace {

// Turns a menu into a tool bar: a menu button without entries below it is added as its own action,
// one with such entries becomes a QToolButton that opens a list, and the list's entries trigger
// the menu's actions. Whether texts and tips appear is one state shared by all bars. show_texts()
// pushes a change to the existing bars through Qt's style signal, while tips are looked up at each
// ToolTip event, so show_tips() only stores its value.
struct Look {
  bool texts = true, tips = true;
};
Look& look() {
  static Look look;
  return look;
}

Qt::ToolButtonStyle button_style() {
  return look().texts ? Qt::ToolButtonTextBesideIcon : Qt::ToolButtonIconOnly;
}

}  // namespace

ButtonBar::ButtonBar(const Menu& menu) : QToolBar("Barra de botones") {
  setMovable(false);
  setIconSize({16, 16});
  setToolButtonStyle(button_style());
  for (const Menu::Button& button : menu.buttons()) {
    if (button.look.space) addSeparator();
    if (button.below.empty()) {
      addAction(button.action);
      continue;
    }
    auto* list = new QMenu(this);
    for (const Menu::Button& below : button.below) add_below(below, *list);
    auto* opener = new QToolButton;
    // If the button took the focus, keys typed outside all fields would open its list.
    opener->setFocusPolicy(Qt::NoFocus);
    opener->setIcon(picture_named(button.look.picture));
    opener->setText(button.action->iconText());
    opener->setToolTip(button.action->toolTip());
    opener->setMenu(list);
    opener->setPopupMode(QToolButton::InstantPopup);
    // QToolBar styles only the buttons that it makes itself, so this one gets the style here and
    // follows later changes through the signal.
    opener->setToolButtonStyle(button_style());
    connect(this, &QToolBar::toolButtonStyleChanged, opener, &QToolButton::setToolButtonStyle);
    connect(button.action, &QAction::enabledChanged, opener, &QToolButton::setEnabled);
    addWidget(opener);
  }
  // This comes after the loop so that it reaches both the openers and the buttons that the bar has
  // made for plain actions.
  for (QToolButton* button : findChildren<QToolButton*>()) button->installEventFilter(this);
  connect(this, &QToolBar::orientationChanged, this, &ButtonBar::line_up);
  // Slots run in the order of connection. This one comes after those of the openers, so line_up()
  // measures them in their new style.
  connect(this, &QToolBar::toolButtonStyleChanged, this, &ButtonBar::line_up);
}

// The entry shows the button's text, because that of the menu item is longer.
void ButtonBar::add_below(const Menu::Button& button, QMenu& list) {
  if (button.look.space) list.addSeparator();
  const QAction* item = button.action;
  QAction* entry = list.addAction(item->icon(), item->iconText(), item, &QAction::trigger);
  // The signal reports only later changes, so the present state is copied first.
  entry->setEnabled(item->isEnabled());
  connect(item, &QAction::enabledChanged, entry, &QAction::setEnabled);
}

// In a vertical bar, equal widths align all buttons on the left.
void ButtonBar::line_up() {
  int widest = 0;
  for (QAction* action : actions()) {
    // Removes the width set by an earlier call. In a horizontal bar it stays removed, because the
    // second loop runs only for a vertical one.
    widgetForAction(action)->setMinimumWidth(0);
    widest = std::max(widest, widgetForAction(action)->sizeHint().width());
  }
  if (orientation() == Qt::Vertical)
    for (QAction* action : actions()) widgetForAction(action)->setMinimumWidth(widest);
}

bool ButtonBar::eventFilter(QObject* button, QEvent* event) {
  // Returning true ends the event here, so Qt shows no tip.
  return (event->type() == QEvent::ToolTip && !look().tips) || QToolBar::eventFilter(button, event);
}

void ButtonBar::show_texts(bool on) {
  look().texts = on;
  for (QWidget* widget : QApplication::allWidgets())
    if (auto* bar = qobject_cast<ButtonBar*>(widget)) {
      bar->setToolButtonStyle(button_style());
      // A floating bar is a window of its own, and no main window's layout fits it to the new size
      // of its buttons.
      if (bar->isWindow()) bar->resize(bar->sizeHint());
    }
}

void ButtonBar::show_tips(bool on) { look().tips = on; }
bool ButtonBar::shows_texts() { return look().texts; }
bool ButtonBar::shows_tips() { return look().tips; }
