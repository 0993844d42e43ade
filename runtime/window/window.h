// The base of every window: opened with a message, asked before it closes, answering with a message.
//
// A window declares its controls as members, in the order in which Tab visits them; the layer then runs, in
// this order: the `constructor` events of the controls (`dw_1_constructor`), on_open(), the first showing,
// on_resize() and whatever was posted meanwhile.
#pragma once

#include <QAbstractButton>
#include <QBasicTimer>
#include <QHash>
#include <QPointer>
#include <QWidget>
#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>

#include "runtime/window/events.h"
#include "runtime/window/message.h"

class Unread;

// A place in layout units: 32/7 to a pixel across, 4 down.
struct Place {
  int x = 0, y = 0, width = 0, height = 0;
  QRect pixels() const;
};
int units_across(int pixels);
int units_down(int pixels);
int pixels_across(int units);
int pixels_down(int units);

// A class's name as the program calls it.
Text type_name(const std::type_info& type);

class Window : public QWidget {
  Q_OBJECT

 public:
  enum class Kind { Main, Popup, Response, Sheet };
  enum Feature {
    TitleBar = 1,
    CloseBox = 2,
    MinimiseBox = 4,
    MaximiseBox = 8,
    Sizable = 16,
    Centred = 32,
    Maximised = 64,  // when it opens
  };

  // Width and height are the outer ones, in layout units.
  Window(Kind kind, const Text& title, int width, int height, int features = TitleBar | CloseBox | Centred);
  ~Window() override;

  Kind kind() const { return kind_; }
  Text title() const { return windowTitle(); }
  void set_title(const Text& title) { setWindowTitle(title.text()); }
  Text class_name() const;
  const Message& message() const { return message_; }  // what it was opened with
  const Message& answer() const { return answer_; }    // of a response window that has closed

  // Closes after asking on_closequery(); the answer reaches the opener of a response window. False when it
  // stays.
  bool close_window();
  bool close_with(const Message& answer);
  bool is_closed() const { return closed_; }

  // So that the user sees what a question is about: at the end of the program also windows behind others ask.
  virtual void come_forward();
  // Steps aside until that window is closed, or this one is called from the menu or with Ctrl+Tab.
  void give_way_to(Window& other);

  void set_timer(const Decimal& seconds);  // 0 stops it
  void set_colour(const Value& colour);
  int colour() const { return colour_; }

  // Sizes in layout units: with the frame and the title bar, or without.
  int outer_width() const;
  int outer_height() const;
  void set_outer_size(int width, int height);
  int inner_width() const { return units_across(width()); }
  int inner_height() const { return units_down(height()); }
  int tallest() const;  // the outer height that the screen has room for
  // What a question of this window is about, on the screen: the question doesn't cover it.
  virtual QRect subject() { return {}; }

  // What Enter and Esc press.
  void set_default_button(QAbstractButton* button);
  void set_cancel_button(QAbstractButton* button) { cancel_button_ = button; }
  // The one button that looks chosen is the one that Enter would press: that with the focus, else the default
  // one.
  void frame_button(QAbstractButton* focused);
  // Presses the button that the key stands for; false when there is none.
  bool press_button(int key);
  // Runs the command of the frame's menu whose key counts in every window; false when there is none.
  static bool press_menu_key(int menu_key);

  Unread* unread() const { return unread_; }  // null where text is typed

  // The window that holds a control or a part of one; null when there is none.
  static Window* holding(const QObject* part);

 public slots:
  virtual void on_open() {}
  virtual void on_reopen() {}                // called once more while it is open
  virtual int on_closequery() { return 0; }  // 1 keeps the window open
  virtual void on_close() {}
  virtual void on_activate() {}  // the user turns to it, or to another of its sheets
  virtual void on_resize(int /*width*/, int /*height*/) {}      // inner size in layout units
  virtual int on_key(int /*key*/, int /*flags*/) { return 0; }  // a key that no control took; 1 consumes it
  virtual void on_doubleclicked() {}
  virtual void on_timer() {}
  // Whether it steps aside for the sheet to which one turns from it.
  virtual bool gives_way() const { return false; }
  // For a response window: whether it may be answered before it can be read, and whether text may be typed
  // into it.
  virtual bool is_foreseen() const { return true; }
  virtual bool takes_text() const { return true; }
  // Text was typed into it, which is forgotten. When that may have chosen an answer, the one proposed at
  // first stands there `anew`. False when it only tells something.
  virtual bool propose_answer(bool /*anew*/) { return false; }

 signals:
  void closed();

 protected:
  // Written by on_close() of the few windows that answer also when they are simply closed.
  void set_answer(const Message& answer) { answer_ = answer; }

  void closeEvent(QCloseEvent* event) override;
  void changeEvent(QEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  friend class Windows;
  friend class Frame;
  friend class CellCursor;
  friend int events::run(QObject&, const Name&, const events::Argument*, int);

  // One of the window's functions is running: a window that it closes lives on until it has returned.
  class Running {
   public:
    explicit Running(Window* window);
    ~Running();

   private:
    QPointer<Window> window_;
  };

  void close_by_keyboard();
  bool finish(const Message* answer);
  // A key that another window didn't take, as the menus write it.
  virtual bool answer_from_elsewhere(int /*menu_key*/) { return false; }
  virtual bool may_close() { return on_closequery() == 0; }
  virtual void close_now(const Message* answer);
  void start(const Message& message);  // constructors of the controls, then on_open()
  void show_first();
  void wait_for_answer();
  void resize_inner(QSize size);

  Kind kind_;
  int features_;
  int colour_;
  Message message_, answer_;
  QBasicTimer timer_;
  Unread* unread_ = nullptr;
  QPointer<QAbstractButton> default_button_, cancel_button_, framed_button_;
  int running_ = 0;
  bool opened_ = false, closing_ = false, closed_ = false;
};

// Opens windows, by type where the type is at hand and by class name where it belongs to a higher floor.
class Windows {
 public:
  using Factory = std::function<Window*()>;

  // windows.cpp lists every window of the program once. The events of a class without Q_OBJECT would never
  // reach it.
  template <class W>
  static void add() {
    static_assert(std::is_same_v<decltype(&W::metaObject), const QMetaObject* (W::*)() const>,
                  "The window's class begins with Q_OBJECT");
    add(type_name(typeid(W)), [] { return new W; });
  }
  static void add(const Name& class_name, Factory factory);
  // A function of a higher floor, which a lower one opens by its name as if it were a window.
  static void add_function(const Name& name, std::function<void()> function);
  static bool has(const Name& name);
  static const QHash<Name, Factory>& known();  // all that were added

  // A response window: returns its answer when it has closed. Any other: returns at once; a second opening of
  // the same class brings the first to the front.
  static Message open(const Name& class_name, const Message& message = {});
  static Message open(const Name& class_name, const Factory& factory, const Message& message);
  // Made, constructed and opened, but not shown: for the frame, which puts it into its area as a sheet. Null
  // when there is no such class or when it closed itself at once.
  static Window* prepare(const Name& class_name, const Message& message = {});
  static const std::vector<Window*>& all();  // the open ones, in the order of their opening
  static Window* active();                   // that gets the keys; null while another program does
};

template <class W>
Message open_window(const Message& message = {}) {
  return Windows::open(
      type_name(typeid(W)), [] { return new W; }, message);
}
inline Message open_window(const Name& class_name, const Message& message = {}) {
  return Windows::open(class_name, message);
}
