// Gives the program the same look and language on every machine.
#include "runtime/window/application.h"

#include <sys/eventfd.h>

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QDir>
#include <QFileDialog>
#include <QPainter>
#include <QPalette>
#include <QProxyStyle>
#include <QSocketNotifier>
#include <QStyleOptionToolButton>
#include <QTabBar>
#include <QToolButton>
#include <cerrno>
#include <csignal>

#include "runtime/drawing/fonts.h"
#include "runtime/drawing/pictures.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/frame.h"
#include "runtime/window/front.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/translation.h"
#include "runtime/window/waiting.h"
#include "runtime/window/x11.h"

namespace {

// Forms and reports have colours of their own, made for dark text on a light background. On a dark desktop
// they would be unreadable.
QPalette light_palette() {
  const QColor face(240, 240, 240), text(0, 0, 0), grey(120, 120, 120);
  QPalette palette(text, face, QColor(255, 255, 255), QColor(160, 160, 160), QColor(200, 200, 200), text,
                   QColor(255, 255, 255), QColor(255, 255, 255), face);
  palette.setColor(QPalette::Highlight, QColor(0, 102, 180));
  palette.setColor(QPalette::HighlightedText, Qt::white);
  palette.setColor(QPalette::AlternateBase, QColor(245, 247, 250));
  palette.setColor(QPalette::ToolTipBase, QColor(255, 255, 225));
  palette.setColor(QPalette::ToolTipText, text);
  palette.setColor(QPalette::Link, QColor(0, 90, 170));
  palette.setColor(QPalette::PlaceholderText, grey);
  for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
    palette.setColor(QPalette::Disabled, role, grey);
  palette.setColor(QPalette::Disabled, QPalette::Base, face);
  palette.setColor(QPalette::Disabled, QPalette::Highlight, QColor(190, 190, 190));
  return palette;
}

// Draws widgets alike on every desktop. A password shows the same asterisks while it is typed as afterwards.
class Look : public QProxyStyle {
 public:
  Look() : QProxyStyle("Fusion") {}
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* result) const override {
    return hint == SH_LineEdit_PasswordCharacter ? '*' : QProxyStyle::styleHint(hint, option, widget, result);
  }

  // The mouse wheel only scrolls: it neither moves the focus to the field under the pointer nor changes its
  // value.
  using QProxyStyle::polish;
  void polish(QWidget* widget) override {
    QProxyStyle::polish(widget);
    if (widget->focusPolicy() == Qt::WheelFocus) widget->setFocusPolicy(Qt::StrongFocus);
    if (qobject_cast<QComboBox*>(widget) || qobject_cast<QAbstractSpinBox*>(widget) ||
        qobject_cast<QTabBar*>(widget))
      widget->installEventFilter(this);
    if (auto* dialog = qobject_cast<QFileDialog*>(widget)) only_choose(*dialog);
  }
  bool eventFilter(QObject* field, QEvent* event) override {
    if (event->type() != QEvent::Wheel) return QProxyStyle::eventFilter(field, event);
    event->ignore();  // so that the widget around the field scrolls
    return true;
  }

  // Always marks the focus; Qt would do so only after a move by keyboard.
  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override {
    if (element != PE_FrameFocusRect) return QProxyStyle::drawPrimitive(element, option, painter, widget);
    draw_focus(option->rect, option->palette, painter);
  }

  void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                   const QWidget* widget) const override {
    if (element == CE_PushButton) {
      QProxyStyle::drawControl(element, option, painter, widget);
      // The focus frame is drawn last, or the button's picture would cover it.
      if (option->state & State_HasFocus)
        draw_focus(option->rect.adjusted(2, 2, -2, -2), option->palette, painter);
      return;
    }
    if (element == CE_ToolBar) return;  // a button bar gets no border: the menu bar above has none, either
    if (element == CE_ToolButtonLabel) return draw_tool_label(option, painter, widget);
    // Highlights the current entry of the menu bar even if no menu is open, for users who move along the bar
    // with the arrow keys.
    const auto* entry =
        element == CE_MenuBarItem ? qstyleoption_cast<const QStyleOptionMenuItem*>(option) : nullptr;
    if (!entry || !(entry->state & State_Selected))
      return QProxyStyle::drawControl(element, option, painter, widget);
    QStyleOptionMenuItem current = *entry;
    current.state |= State_Sunken;
    QProxyStyle::drawControl(element, &current, painter, widget);
  }

  // The arrow of a button with a drop-down list is to the right of its text, not below it.
  void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                          const QWidget* widget) const override {
    if (!drops_down(option)) return QProxyStyle::drawComplexControl(control, option, painter, widget);
    auto button = *qstyleoption_cast<const QStyleOptionToolButton*>(option);
    button.features = QStyleOptionToolButton::None;
    QProxyStyle::drawComplexControl(control, &button, painter, widget);
    QStyleOption arrow = button;
    arrow.rect = QRect(button.rect.right() - arrow_width, button.rect.center().y() - 3, 8, 8);
    drawPrimitive(PE_IndicatorArrowDown, &arrow, painter, widget);
  }
  QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                         const QWidget* widget) const override {
    return QProxyStyle::sizeFromContents(type, option, size, widget) +
           QSize(drops_down(option) ? arrow_width : 0, 0);
  }

 private:
  static constexpr int arrow_width = 12;
  static void draw_focus(const QRect& place, const QPalette& palette, QPainter* painter) {
    painter->save();
    painter->setPen(palette.color(QPalette::Highlight));
    painter->setBrush(Qt::NoBrush);
    painter->drawRect(place.adjusted(0, 0, -1, -1));
    painter->restore();
  }
  // Centres the button's text in the space beside the arrow. Qt would leave all free space to its right.
  void draw_tool_label(const QStyleOption* option, QPainter* painter, const QWidget* widget) const {
    auto label = *qstyleoption_cast<const QStyleOptionToolButton*>(option);
    const auto* button = qobject_cast<const QToolButton*>(widget);
    if (button && button->menu()) label.rect.setRight(label.rect.right() - arrow_width);
    if (label.toolButtonStyle == Qt::ToolButtonTextBesideIcon)
      label.rect.translate(label.fontMetrics.horizontalAdvance(u' '), 0);
    QProxyStyle::drawControl(CE_ToolButtonLabel, &label, painter, widget);
  }
  static bool drops_down(const QStyleOption* option) {
    const auto* button = qstyleoption_cast<const QStyleOptionToolButton*>(option);
    return button && button->features & QStyleOptionToolButton::HasMenu &&
           !(button->features & QStyleOptionToolButton::MenuButtonPopup);
  }
};

}  // namespace

void prepare_application() {
  load_fonts();
  QApplication::setStyle(new Look);
  QPalette palette = light_palette();
  QApplication::setPalette(palette);
  palette.setColor(QPalette::Highlight, QColor(204, 228, 247));  // light, so that menu pictures stay visible
  palette.setColor(QPalette::HighlightedText, Qt::black);
  for (const char* menus : {"QMenu", "QMenuBar"}) QApplication::setPalette(palette, menus);
  QApplication::setFont(text_font(8));
  QApplication::setWindowIcon(picture_named("AppIcon!"));
  QApplication::setQuitOnLastWindowClosed(false);  // the program ends when the frame closes

  speak_spanish();

  // Backups and exports need this variable, which names the folder for temporary files.
  if (qEnvironmentVariableIsEmpty("TEMP"))
    qputenv("TEMP", QDir::toNativeSeparators(QDir::tempPath()).toLocal8Bit());

  QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);  // native dialogs don't get keys typed ahead
  watch_front();
  // Comes after watch_front(), because Qt gives events first to the filter that was installed last. So the
  // filter of watch_keyboard() can delay a click before the filter of watch_front() gets it.
  watch_keyboard();
  correct_x11();
  watch_waiting();
}

namespace {

// When the display goes away, Qt calls exit() in the middle of an event. exit() would destroy objects that
// the open windows still use. But it destroys thread_local objects first, such as this one, whose destructor
// ends the program at once.
struct DisplayWatch {
  std::function<void()> finish;
  ~DisplayWatch() {
    if (!QCoreApplication::instance()) return;  // the program has ended normally
    finish();
    std::_Exit(EXIT_FAILURE);
  }
};

}  // namespace

void at_lost_display(std::function<void()> finish) {
  thread_local DisplayWatch watch;
  watch.finish = std::move(finish);
}

namespace {

int signalled = -1;  // a file descriptor that a signal makes readable

// A signal can interrupt the program anywhere, so its handler only makes `signalled` readable. The event loop
// then closes the program.
void tell_of_signal(int) {
  const int error = errno;
  ::eventfd_write(signalled, 1);
  errno = error;
}

}  // namespace

void close_at_signals() {
  signalled = ::eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
  auto* notifier = new QSocketNotifier(signalled, QSocketNotifier::Read, qApp);
  QObject::connect(notifier, &QSocketNotifier::activated, qApp, [] {
    eventfd_t count;
    ::eventfd_read(signalled, &count);
    for (Window* window : Windows::all())
      if (auto* frame = qobject_cast<Frame*>(window)) return frame->leave();
  });
  // A signal that `nohup` has set to be ignored stays ignored.
  for (const int signal : {SIGTERM, SIGHUP, SIGINT})
    if (std::signal(signal, tell_of_signal) == SIG_IGN) std::signal(signal, SIG_IGN);
}
