// A second thread measures how long the program hasn't returned to its event loop.
#include "runtime/window/waiting.h"

#include <xcb/xcb.h>

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QBasicTimer>
#include <QElapsedTimer>
#include <QPlatformSurfaceEvent>
#include <QPointer>
#include <QThread>
#include <QWidget>
#include <QWindow>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <thread>

#include "runtime/datawindow/store.h"
#include "runtime/values/format.h"
#include "runtime/window/events.h"
#include "runtime/window/notice.h"
#include "runtime/window/progress.h"
#include "runtime/window/x11.h"

// Declared here because <X11/Xlib.h> defines macros with names that Qt uses, too.
extern "C" unsigned long XCreateFontCursor(_XDisplay* display, unsigned shape);

namespace {

using std::chrono::steady_clock;
constexpr unsigned watch_shape = 150;                // XC_watch: a clock as the mouse pointer
constexpr std::chrono::milliseconds moment(150);     // work this long turns the pointer into a clock
constexpr std::chrono::milliseconds patience(1000);  // work this long opens a box with the number of rows
constexpr std::chrono::milliseconds rest(100);       // the time between two updates of this box
constexpr std::chrono::milliseconds silence(1200);   // work this long shows a notice if there is no box

class Waiting : public QObject {
 public:
  explicit Waiting(const QNativeInterface::QX11Application& x11)
      : desktop_(x11.connection()), pointer_(xcb_cursor_t(XCreateFontCursor(x11.display(), watch_shape))) {
    connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this,
            &Waiting::end);
    qApp->installEventFilter(this);
    DataStore::on_passing = [this](DataStore::Passing what) { count(what); };
  }
  ~Waiting() override {
    DataStore::on_passing = {};
    forget_counting();
  }

  // Removes the box with the number of rows, and the notice that the program is working. The notice then
  // waits for its full time again: otherwise it could cover a question that has just appeared.
  void forget_counting() {
    delete counting_;
    const std::lock_guard lock(mutex_);
    notice_.hide();
    began_ = steady_clock::now();
  }

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override {
    if (!is_working_) begin();
    if (event->type() == QEvent::PlatformSurface && receiver->isWindowType())
      surface_changed(static_cast<QWindow&>(*receiver), static_cast<QPlatformSurfaceEvent&>(*event));
    return false;
  }

 private:
  void begin() {
    const std::lock_guard lock(mutex_);
    is_working_ = true;
    began_ = steady_clock::now();
    if (is_asleep_) wake_.notify_one();
    // If the box is still open, this event continues the work of the event before, so the count isn't reset.
    if (counting_) return;
    count_ = 0;
    told_next_ = began_ + patience;
  }

  void end() {
    const std::lock_guard lock(mutex_);
    is_working_ = false;
    // The posted events may take long, too, so the pointer is restored after them, by a timer.
    if (is_shown_) idle_.start(0, this);
  }

  void timerEvent(QTimerEvent*) override {
    idle_.stop();
    forget_counting();
    {
      const std::lock_guard lock(mutex_);
      is_shown_ = false;
    }
    // Qt only restores a pointer that it has changed itself, but the clock was set without Qt. So Qt sets it
    // here, too, and then restores the pointer.
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    QGuiApplication::restoreOverrideCursor();
  }

  void count(DataStore::Passing what) {
    if (std::exchange(counted_, what) != what) count_ = 0;
    ++count_;
    const steady_clock::time_point now = steady_clock::now();
    if (now < told_next_) return;
    told_next_ = now + rest;
    if (!Progress::is_any()) tell_count();
  }

  // Draws the box without handling events: a function that runs now would find only half of the rows. The X
  // server keeps what is drawn, so the box needs no paint events.
  void tell_count() {
    static constexpr struct {
      const char *work, *one, *many;
    } words[] = {{"Leyendo los datos", " línea", " líneas"},
                 {"Escribiendo el archivo", " línea", " líneas"},
                 {"Preparando las páginas", " página", " páginas"}};
    const auto& [work, one, many] = words[int(counted_)];
    const bool is_new = !counting_;
    if (is_new) counting_ = new ProgressBox(work);
    counting_->setWindowTitle(work);
    counting_->what.setText(Format("#,##0").apply(count_) + (count_ == 1 ? one : many));
    if (is_new) {
      counting_->bar.hide();  // because the total isn't known
      counting_->show();
      wait_until_mapped(*counting_);
    }
    counting_->repaint();
  }

  // Waits until the desktop shows the window, because anything drawn earlier is lost. Then sets WA_Mapped,
  // without which Qt draws nothing: Qt itself would set it in an event, and no event may run now.
  void wait_until_mapped(QWidget& window) const {
    for (int tries = 0; tries < 20 && !is_mapped(window); ++tries) QThread::msleep(5);
    window.setAttribute(Qt::WA_Mapped);
  }
  bool is_mapped(const QWidget& window) const {
    const auto question = xcb_get_window_attributes(desktop_, xcb_window_t(window.winId()));
    const std::unique_ptr<xcb_get_window_attributes_reply_t, decltype(&std::free)> answer(
        xcb_get_window_attributes_reply(desktop_, question, nullptr), &std::free);
    return answer && answer->map_state == XCB_MAP_STATE_VIEWABLE;
  }

  void surface_changed(const QWindow& window, const QPlatformSurfaceEvent& event) {
    const auto id = xcb_window_t(window.winId());
    const std::lock_guard lock(mutex_);
    if (event.surfaceEventType() != QPlatformSurfaceEvent::SurfaceCreated) return void(windows_.erase(id));
    windows_.insert(id);
    // Until the program draws the window, the X server fills it with the background colour. The X server also
    // stores the window's content, but not if the desktop does so: with both, the window would sometimes stay
    // empty.
    const uint32_t look[] = {QGuiApplication::palette().color(QPalette::Window).rgba(),
                             XCB_BACKING_STORE_WHEN_MAPPED};
    const uint32_t given = XCB_CW_BACK_PIXEL | (has_compositor_ ? 0 : XCB_CW_BACKING_STORE);
    xcb_change_window_attributes(desktop_, id, given, look);
  }

  void watch(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (!stop.stop_requested()) {
      is_asleep_ = true;
      wake_.wait(lock, stop, [&] { return is_working_; });
      is_asleep_ = false;
      const steady_clock::time_point began = began_;
      wake_.wait_for(lock, stop, moment, [] { return false; });
      if (!is_working_ || began_ != began || stop.stop_requested()) continue;
      // This loop sets the pointer again and again, because the work may open windows or change pointers.
      is_shown_ = true;
      for (const xcb_window_t window : windows_)
        xcb_change_window_attributes(desktop_, window, XCB_CW_CURSOR, &pointer_);
      xcb_flush(desktop_);
      if (steady_clock::now() - began_ > silence && !notice_.is_shown() && !ProgressBox::is_any())
        break_silence();
    }
  }

  // Shows the notice, for example while the database searches for the first row. A user who is working with
  // another program needs none.
  void break_silence() {
    const std::unique_ptr<xcb_get_input_focus_reply_t, decltype(&std::free)> focus(
        xcb_get_input_focus_reply(desktop_, xcb_get_input_focus(desktop_), nullptr), &std::free);
    if (focus && windows_.contains(focus->focus))
      notice_.show(focus->focus, "El programa está trabajando. Un momento, por favor.");
  }

  xcb_connection_t* const desktop_;
  const xcb_cursor_t pointer_;
  const bool has_compositor_ = ::has_compositor();
  QBasicTimer idle_;
  DataStore::Passing counted_ = {};
  int count_ = 0;  // rows or pages since the work began
  steady_clock::time_point told_next_;
  QPointer<ProgressBox> counting_;  // may be destroyed with the window that it belongs to
  std::mutex mutex_;                // protects all members below
  std::condition_variable_any wake_;
  std::set<xcb_window_t> windows_;
  steady_clock::time_point began_;
  bool is_working_ = false, is_asleep_ = false, is_shown_ = false;
  Notice notice_{desktop_};
  std::jthread watcher_{[this](const std::stop_token& stop) { watch(stop); }};
};

std::optional<Waiting>& waiting() {
  static std::optional<Waiting> waiting;
  return waiting;
}

}  // namespace

void wait_until_drawn(QWidget& window) {
  constexpr int patience = 1000;  // milliseconds to wait for the desktop, which may never show the window
  if (waiting()) waiting()->forget_counting();
  const HeldEvents held;
  QElapsedTimer time;
  for (time.start(); !window.windowHandle()->isExposed() && time.elapsed() < patience;)
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents, 10);
  // Without this, Qt would handle keys typed meanwhile only when another key arrives.
  QAbstractEventDispatcher::instance()->wakeUp();
}

void watch_waiting() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  if (!x11 || !x11->connection()) return;
  waiting().emplace(*x11);
  qAddPostRoutine([] { waiting().reset(); });  // ends the thread before Qt disconnects from the desktop
}
