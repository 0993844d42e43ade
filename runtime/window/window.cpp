// What all windows have in common: opening, asking before they close, closing.
#include "runtime/window/window.h"

#include <QApplication>
#include <QCloseEvent>
#include <QEventLoop>
#include <QMenu>
#include <QPushButton>
#include <QScreen>
#include <QShortcut>
#include <QWindow>
#include <algorithm>
#if defined(__GNUG__)
#include <cxxabi.h>
#endif

#include "runtime/database/faults.h"
#include "runtime/drawing/colours.h"
#include "runtime/drawing/pictures.h"
#include "runtime/window/front.h"
#include "runtime/window/group.h"
#include "runtime/window/keys.h"
#include "runtime/window/unattended.h"
#include "runtime/window/unread.h"
#include "runtime/window/used.h"
#include "runtime/window/waiting.h"

namespace {

// The part of a window's outer size that its frame and title bar take, in layout units.
constexpr int frame_across = 32;
int frame_down(int features) { return features & Window::TitleBar ? 104 : 24; }

// A static inside the function exists from the first call on, so the order in which files are
// initialised doesn't matter. A window is in the list from start() until close_now() or its
// destructor.
std::vector<Window*>& open_windows() {
  static std::vector<Window*> windows;
  return windows;
}

// Multiplies by times / by and rounds to the nearest whole number, halves away from zero. Doubling
// both sides lets half of the divisor be added without a fraction: 100 units across give 100 * 7 *
// 2 = 1400, plus 32 is 1432, and 1432 / 64 gives 22 pixels. Because division cuts towards zero,
// negative values subtract the half instead, so -100 gives -22.
int rounded(int value, int times, int by) {
  const int product = value * times * 2;
  return (product + (product < 0 ? -by : by)) / (by * 2);
}

Qt::WindowFlags flags_of(Window::Kind kind, int features) {
  // A sheet is a plain child widget, so its features don't become flags here.
  if (kind == Window::Kind::Sheet) return Qt::Widget;
  // Windows beside the frame are dialogs for Qt, because desktops keep only dialogs above their owner.
  Qt::WindowFlags flags = kind == Window::Kind::Main ? Qt::Window : Qt::Dialog;
  // Without this hint Qt would add its default buttons, even those that the features don't ask
  // for.
  flags |= Qt::CustomizeWindowHint;
  if (features & Window::TitleBar) flags |= Qt::WindowTitleHint;
  if (features & Window::CloseBox) flags |= Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
  if (features & Window::MinimiseBox) flags |= Qt::WindowMinimizeButtonHint;
  if (features & Window::MaximiseBox) flags |= Qt::WindowMaximizeButtonHint;
  return features & Window::TitleBar ? flags : flags | Qt::FramelessWindowHint;
}

// If a window at `place` would cover `subject`, moves `place` below or above `subject`, where there is room.
void uncover(QRect subject, QRect& place, const QRect& area) {
  constexpr int title_bar = 40;  // most desktops put it above the position that the window asks for
  // The added height leaves room for the title bar of the window that is placed below. A subject
  // with top 300 and height 100 then ends at 439 instead of 399, and the window moves to 439. If
  // there is room neither below nor above, `place` stays as it was.
  subject.setHeight(subject.height() + title_bar);
  if (!place.intersects(subject)) return;
  if (subject.bottom() + place.height() <= area.bottom())
    place.moveTop(subject.bottom());
  else if (subject.top() - place.height() >= area.top())
    place.moveBottom(subject.top());
}

// Runs the `constructor` events of the controls in `holder`, each after those of the controls inside it.
void run_constructors(const QWidget& holder, QObject& owner) {
  // A copy of the list, because a constructor event may add controls to the holder or remove some.
  const QObjectList controls = holder.children();
  for (QObject* child : controls) {
    auto* control = qobject_cast<QWidget*>(child);
    if (!control || control->isWindow()) continue;
    // Controls inside a Group send their events to that group; those in other containers still
    // send them to the owner passed down.
    run_constructors(*control, qobject_cast<Group*>(control) ? *control : owner);
    if (!control->objectName().isEmpty()) trigger(owner, control->objectName() + "_constructor");
  }
}

}  // namespace

// Across, 32 units are 7 pixels; down, 4 units are 1 pixel. Units converted to pixels and back may
// change: 100 units across become 22 pixels, and these become 101 units. Pixels converted to units
// and back stay the same.
int pixels_across(int units) { return rounded(units, 7, 32); }
int pixels_down(int units) { return rounded(units, 1, 4); }
int units_across(int pixels) { return rounded(pixels, 32, 7); }
int units_down(int pixels) { return pixels * 4; }

// Position and size are rounded separately, so the right edge can differ by a pixel from the
// rounded sum: x = 2 and width = 2 give 0 + 0, while 4 units are 1 pixel.
QRect Place::pixels() const {
  return {pixels_across(x), pixels_down(y), pixels_across(width), pixels_down(height)};
}

Text type_name(const std::type_info& type) {
#if defined(__GNUG__)
  // The demangled name is allocated with malloc, so it must be released with free, not delete. If
  // demangling fails, the pointer is null and the result is an empty text.
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  const QString whole = name.get();
#else
  const QString whole = QString(type.name()).section(u' ', -1);  // name() is "class w_mb_padre"
#endif
  // Drops namespaces, so that a class has the same name here as in the tables of Windows.
  return whole.section("::", -1);
}

// ---- Window

Window::Window(Kind kind, const Text& title, int width, int height, int features)
    : QWidget(nullptr, flags_of(kind, features)), kind_(kind), features_(features) {
  set_title(title);
  set_colour(colours::button_face);
  // This needs kind_ and features_, which are set by now. A sheet has no parent widget yet, so its
  // size, too, is calculated here as if it had a frame of its own.
  set_outer_size(width, height);
  if (kind == Kind::Response) setWindowModality(Qt::ApplicationModal);
  const bool is_beside_frame = kind == Kind::Popup || kind == Kind::Response;
  if (is_beside_frame && features & CloseBox) close_by_keyboard();
}

// The keys that close a sheet also close this window: Ctrl+F4, or Alt+minus and Enter. Some desktops use
// Ctrl+F4 themselves.
void Window::close_by_keyboard() {
  // close() leads to closeEvent() and so to may_close(), just as the button in the title bar does.
  new QShortcut(Qt::CTRL | Qt::Key_F4, this, [this] { close(); });
  new QShortcut(Qt::ALT | Qt::Key_Minus, this, [this] {
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    QAction* close = menu->addAction("&Cerrar\tCtrl+F4", this, &QWidget::close);
    menu->popup(mapToGlobal(QPoint()));
    // Selects the command in advance, so that Enter alone is enough after Alt+minus.
    menu->setActiveAction(close);
  });
}

// Also covers windows destroyed without close_now(), which would otherwise leave a dangling
// pointer in the list.
Window::~Window() { std::erase(open_windows(), this); }

Text Window::class_name() const { return type_name(typeid(*this)); }

// The search begins with the part itself, so a window is found as its own holder. Null gives null.
Window* Window::holding(const QObject* part) {
  for (; part; part = part->parent())
    if (auto* window = qobject_cast<const Window*>(part)) return const_cast<Window*>(window);
  return nullptr;
}

// Every function that runs events of a window holds a Running. If an event closes the window, the
// object must outlive all calls still on the stack: a key handler that closes its window raises
// the count to 2 in finish(), and only when the count is back at 0 is the window given up for
// deletion.
Window::Running::Running(Window* window) : window_(window) {
  if (window_) ++window_->running_;
}

Window::Running::~Running() {
  if (!window_ || --window_->running_ > 0 || !window_->closed_) return;
  if (window_->kind_ != Kind::Response) window_->deleteLater();  // Windows::open() destroys response windows
}

// The message is stored and the window listed before any event runs, so the events can use both. A
// constructor event may already close the window, and then on_open() is skipped. opened_ is set
// last, which keeps on_activate() and on_resize() from running before on_open() is done.
void Window::start(const Message& message) {
  const Running running(this);
  message_ = message;
  open_windows().push_back(this);
  if (!takes_text()) unread_ = new Unread(*this);
  run_constructors(*this, *this);
  if (!closed_) on_open();
  opened_ = true;
}

bool Window::close_window() { return finish(nullptr); }

bool Window::close_with(const Message& answer) { return finish(&answer); }

// Returns whether the window is closed afterwards. may_close() can ask the user and so handle
// further events; closing_ makes a second attempt during that time fail instead of asking twice.
bool Window::finish(const Message* answer) {
  if (closed_) return true;
  if (closing_) return false;  // an earlier call is still asking the user
  const Running running(this);
  closing_ = true;
  const bool closes = may_close();
  closing_ = false;
  if (closes) close_now(answer);
  return closes;
}

void Window::close_now(const Message* answer) {
  // may_close() may have closed the window itself, and on_close() must not run twice.
  if (closed_) return;
  const Running running(this);
  // Set before on_close(), so that an attempt to close from there returns at once.
  closed_ = true;
  std::erase(open_windows(), this);
  on_close();
  if (answer) answer_ = *answer;
  timer_.stop();
  leave_front(*this);
  hide();
  // Ends the loop in wait_for_answer(), after which Windows::open() reads answer_. So the answer
  // must be stored before this signal.
  emit closed();
}

void Window::come_forward() {
  setWindowState(windowState() & ~Qt::WindowMinimized);  // a maximised window stays maximised
  show();
  raise();
  bring_to_front(*this);
}

void Window::hide_for(Window& sheet) {
  leave_front(*this);
  hide();
  use_window(*this);  // the user comes back to this window when the sheet closes
  use_window(sheet);
}

// Zero, negative values and fractions below a millisecond stop the timer. 0.5 starts it with 500
// milliseconds, replacing a running one.
void Window::set_timer(const Decimal& seconds) {
  const int milliseconds = int((seconds * 1000).whole());
  if (milliseconds > 0)
    timer_.start(milliseconds, this);
  else
    timer_.stop();
}

void Window::set_icon(const Name& picture) { setWindowIcon(picture_named(picture)); }

void Window::set_colour(const Value& colour) {
  colour_ = colour;
  QPalette palette = this->palette();
  palette.setColor(QPalette::Window, colour_of(colour));
  setPalette(palette);
  // Qt fills the background of top-level windows by itself, but a sheet is a child widget and
  // would let its parent show through.
  setAutoFillBackground(true);
}

// The border and the title bar of a sheet belong to its parent widget.
int Window::outer_width() const {
  return kind_ == Kind::Sheet && parentWidget() ? units_across(parentWidget()->width())
                                                : inner_width() + frame_across;
}

int Window::outer_height() const {
  return kind_ == Kind::Sheet && parentWidget() ? units_down(parentWidget()->height())
                                                : inner_height() + frame_down(features_);
}

// The counterpart of outer_width() and outer_height(): the frame is subtracted before the
// conversion to pixels. A width of 1000 leaves 968 units, which are 212 pixels.
void Window::set_outer_size(int width, int height) {
  if (kind_ == Kind::Sheet && parentWidget())
    parentWidget()->resize(pixels_across(width), pixels_down(height));
  else
    resize_inner({pixels_across(width - frame_across), pixels_down(height - frame_down(features_))});
}

// Leaves room below the window for the line that Unread adds. The window is centred, so the same room is left
// above it.
int Window::tallest() const {
  return units_down(screen()->availableGeometry().height() - (unread_ ? 2 * unread_->room() : 0));
}

void Window::resize_inner(QSize size) {
  // A fixed size sets the minimum and the maximum, so the user can't drag the border, yet a later
  // call can still change the size.
  if (kind_ != Kind::Sheet && !(features_ & Sizable))
    setFixedSize(size);
  else
    resize(size);
}

void Window::set_default_button(QAbstractButton* button) {
  default_button_ = button;
  frame_button(qobject_cast<QPushButton*>(focusWidget()));
}

// A focused push button takes over the frame, and without one it returns to the default button.
// This changes only the look: press_button() uses default_button_, whichever button is framed.
void Window::frame_button(QAbstractButton* focused) {
  if (auto* former = qobject_cast<QPushButton*>(framed_button_)) former->setDefault(false);
  framed_button_ = focused ? focused : default_button_.data();
  if (auto* next = qobject_cast<QPushButton*>(framed_button_)) next->setDefault(true);
}

// An event that isn't accepted makes Qt leave the window open, for example when the user declines.
void Window::closeEvent(QCloseEvent* event) { event->setAccepted(close_window()); }

void Window::changeEvent(QEvent* event) {
  QWidget::changeEvent(event);
  // Qt sends this event on losing activation, too, hence the test for the active window.
  if (event->type() != QEvent::ActivationChange || !isActiveWindow() || !opened_ || closed_) return;
  const Running running(this);
  if (unread_) unread_->appeared();
  on_activate();
}

void Window::resizeEvent(QResizeEvent* event) {
  QWidget::resizeEvent(event);
  if (!opened_ || closed_ || isMinimized()) return;
  const Running running(this);
  on_resize(inner_width(), inner_height());
}

void Window::keyPressEvent(QKeyEvent* event) {
  const Running running(this);
  const int key = key_code(*event);
  // The order decides who gets the key: first the window's own on_key(), where any result but 0
  // ends the matter, then the default or cancel button, then the menus of all open windows. Only a
  // key that nobody took is ignored and passed to Unread.
  if (on_key(key, key_flags(*event)) != 0 || press_button(key) || press_menu_key(menu_key(*event))) return;
  event->ignore();
  if (unread_) unread_->typed(*event);
}

bool Window::press_menu_key(int menu_key) {
  const std::vector<Window*> windows = Windows::all();  // a copy, because the command may open a window
  return std::ranges::any_of(windows,
                             [&](Window* window) { return window->handle_key_from_other_window(menu_key); });
}

bool Window::press_button(int key) {
  QAbstractButton* button = key == Key::Enter ? default_button_ : key == Key::Esc ? cancel_button_ : nullptr;
  // A hidden button lets the key go on to the menus. A disabled one still uses it up, although
  // click() then does nothing.
  if (!button || !button->isVisible()) return false;
  button->click();
  return true;
}

void Window::mouseDoubleClickEvent(QMouseEvent*) {
  const Running running(this);
  on_doubleclicked();
}

void Window::timerEvent(QTimerEvent* event) {
  // Qt's own timers for the widget arrive here as well.
  if (event->timerId() != timer_.timerId()) return QWidget::timerEvent(event);
  const Running running(this);
  on_timer();
}

void Window::show_first() {
  // A response window stays above the window from which it was opened, a pop-up window only above the frame.
  // Otherwise the help opened from a question would always cover that question.
  QWidget* opener = kind_ == Kind::Main ? nullptr : front_window();
  if (opener) setScreen(opener->screen());
  // Makes the native window without showing it. windowHandle() would be null before, and the owner
  // should be known to the desktop when the window appears.
  create();
  QWindow* owner = opener && opener != this ? opener->windowHandle() : nullptr;
  while (kind_ == Kind::Popup && owner && owner->transientParent()) owner = owner->transientParent();
  if (owner) windowHandle()->setTransientParent(owner);
  if (features_ & Centred) {
    const QRect area = screen()->availableGeometry();
    // If the window is too high for the screen, it becomes smaller, and its content scrolls.
    if (features_ & Sizable && outer_height() > tallest()) set_outer_size(outer_width(), tallest());
    QRect place({}, QSize(pixels_across(outer_width()), pixels_down(outer_height())));
    place.moveCenter(area.center());
    if (auto* asked_from = qobject_cast<Window*>(opener); asked_from && kind_ == Kind::Response)
      uncover(asked_from->subject(), place, area);
    // A window larger than the screen keeps its top left corner visible: with a height of 900 on
    // an area from 0 to 767, centring gives -66, which becomes 0.
    move(std::max(area.left(), place.left()), std::max(area.top(), place.top()));
  }
  if (features_ & Maximised)
    showMaximized();
  else
    show();
  bring_to_front(*this);
  if (!events::are_done()) wait_until_drawn(*this);
}

void Window::wait_for_answer() {
  // Without a user, at_window acts on the window again and again until the window is closed or the
  // function returns false. In the latter case the window is still open when this returns, and the
  // caller gets answer_ as it stands.
  while (!closed_ && unattended().at_window) {
    QCoreApplication::processEvents();
    if (!closed_ && !unattended().at_window(*this)) return;
  }
  if (closed_) return;
  if (unread_ && !is_expected()) unread_->surprise();
  QEventLoop loop;
  // Declared outside the lambda so that it lasts until this function returns. Created inside, it
  // would end as soon as the signal has been handled.
  std::optional<HeldEvents> opener_goes_on_first;
  connect(this, &Window::closed, &loop, [&] {
    opener_goes_on_first.emplace();
    loop.quit();
  });
  loop.exec();
}

// ---- Windows

namespace {

QHash<Name, Windows::Factory>& factories() {
  static QHash<Name, Windows::Factory> table;
  return table;
}

QHash<Name, std::function<void()>>& functions() {
  static QHash<Name, std::function<void()>> functions;
  return functions;
}

// Returns the open window of this class, or null. Sheets and response windows don't count, because several of
// one class can be open.
Window* find_open(const Name& class_name) {
  for (Window* window : open_windows())
    if (Name(window->class_name()) == class_name && !window->is_closed() &&
        (window->kind() == Window::Kind::Main || window->kind() == Window::Kind::Popup))
      return window;
  return nullptr;
}

}  // namespace

void Windows::add(const Name& class_name, Factory factory) {
  // A second factory with the same name replaces the first.
  factories().insert(class_name, std::move(factory));
}

void Windows::add_function(const Name& name, std::function<void()> function) {
  functions().insert(name, std::move(function));
}

bool Windows::has(const Name& name) { return factories().contains(name) || functions().contains(name); }

const QHash<Name, Windows::Factory>& Windows::known() { return factories(); }

// This is the live list, which changes when windows open or close. Copy it before a loop that may
// run events.
const std::vector<Window*>& Windows::all() { return open_windows(); }

// Null if no window of the program is active, or if the active one isn't a Window, such as a plain
// Qt dialog.
Window* Windows::active() { return qobject_cast<Window*>(QApplication::activeWindow()); }

Message Windows::open(const Name& class_name, const Message& message) {
  const auto factory = factories().constFind(class_name);
  if (factory != factories().constEnd()) return open(class_name, *factory, message);
  // value() gives a copy, which is empty if the name is unknown. Windows come first: a function
  // with the name of a window is not reached.
  if (const auto function = functions().value(class_name)) {
    function();
    return {};
  }
  if (unattended().at_window) qFatal("There is no window %s", qUtf8Printable(class_name.folded()));
  report_fault("Error", "El programa no tiene la ventana " + class_name.folded());
  return {};
}

Message Windows::open(const Name& class_name, const Factory& factory, const Message& message) {
  // An error that the program hasn't checked is shown first, and the window doesn't open.
  if (const Fault unchecked = unchecked_error_to_show()) {
    report_fault("Error de base de datos", unchecked.text());
    return {};
  }
  if (Window* window = find_open(class_name)) {
    // on_reopen() may close the window, which must then last until the end of this block.
    const Window::Running running(window);
    window->come_forward();
    window->on_reopen();
    return {};
  }
  Window* window = factory();
  // The window may close itself in here. Even then is_closed() can still be asked below, because
  // deleteLater() waits for the event loop and response windows aren't deleted by Running at all.
  window->start(message);
  if (window->kind() != Window::Kind::Response) {
    if (!window->is_closed()) window->show_first();
    return {};
  }
  // A response window belongs to this call and is destroyed on return, after its answer has been
  // copied. Other windows live on and are deleted by Running once they are closed.
  const std::unique_ptr<Window> owned(window);
  if (!window->is_closed()) {
    window->show_first();
    window->wait_for_answer();
  }
  return window->answer_;
}

// Starts a new window without showing it, even if one of this class is open. Null means that the
// class is unknown or that the window closed itself while starting.
Window* Windows::prepare(const Name& class_name, const Message& message) {
  const auto factory = factories().constFind(class_name);
  if (factory == factories().constEnd()) return nullptr;
  Window* window = (*factory)();
  window->start(message);
  return window->is_closed() ? nullptr : window;
}
