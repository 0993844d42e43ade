// The base class of all windows. A window opens with a Message, can refuse to close, and answers with a
// Message.
//
// A window declares its controls as members, in the order in which Tab visits them. When it opens, these run
// in order: the `constructor` events of the controls (`dw_1_constructor`), on_open(), and, once it is shown,
// on_resize() and posted events.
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

// A position and size in layout units. A pixel is 32/7 units wide and 4 units high.
struct Place {
  int x = 0, y = 0, width = 0, height = 0;
  QRect pixels() const;
};
int units_across(int pixels);
int units_down(int pixels);
int pixels_across(int units);
int pixels_down(int units);

// Returns a class's name as it is written in the source: "w_mb_padre".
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

  // `width` and `height` are in layout units and include the frame and the title bar.
  Window(Kind kind, const Text& title, int width, int height, int features = TitleBar | CloseBox | Centred);
  ~Window() override;

  Kind kind() const { return kind_; }
  Text title() const { return windowTitle(); }
  void set_title(const Text& title) { setWindowTitle(title.text()); }
  void set_icon(const Name& picture);  // for its title bar, instead of the program's icon
  Text class_name() const;
  const Message& message() const { return message_; }  // the message with which the window was opened
  const Message& answer() const { return answer_; }    // what a response window has answered

  // Close the window unless on_closequery() refuses, and return false if it stays open. The function that
  // opened a response window gets its `answer`.
  bool close_window();
  bool close_with(const Message& answer);
  bool is_closed() const { return closed_; }

  // Brings the window to the front. Call this before on_closequery() asks something: when the program closes,
  // the window may be behind others.
  virtual void come_forward();
  // Hides this window until `other` is closed, or until the user opens this one from the menu or with
  // Ctrl+Tab.
  void hide_for(Window& other);

  void set_timer(const Decimal& seconds);  // 0 stops it
  void set_colour(const Value& colour);
  int colour() const { return colour_; }

  // Sizes in layout units. The outer ones include the frame and the title bar.
  int outer_width() const;
  int outer_height() const;
  void set_outer_size(int width, int height);
  int inner_width() const { return units_across(width()); }
  int inner_height() const { return units_down(height()); }
  int tallest() const;  // the greatest outer height that fits on the screen
  // The part of the screen that this window's questions are about, such as the current row. They don't cover
  // it.
  virtual QRect subject() { return {}; }

  void set_default_button(QAbstractButton* button);
  void set_cancel_button(QAbstractButton* button) { cancel_button_ = button; }
  // Highlights the one button that Enter would press: the one with the focus, or the default button if
  // `focused` is null.
  void frame_button(QAbstractButton* focused);
  // Presses the button for Enter or Esc. Returns false if there is none.
  bool press_button(int key);
  // Runs a command of the frame's menu by its key, if this key works in all windows
  // (MenuItem::key_everywhere). Otherwise returns false.
  static bool press_menu_key(int menu_key);

  Unread* unread() const { return unread_; }  // null if takes_text()

  // Returns the window that contains a control or a part of one, or null.
  static Window* holding(const QObject* part);

 public slots:
  virtual void on_open() {}
  virtual void on_reopen() {}                // the user has opened this window again while it was open
  virtual int on_closequery() { return 0; }  // 1 keeps the window open
  virtual void on_close() {}
  virtual void on_activate() {}  // the user has turned to this window, or within the frame to another sheet
  virtual void on_resize(int /*width*/, int /*height*/) {}  // the inner size in layout units
  // Gets keys that no control has used. Returns 1 if it has used the key.
  virtual int on_key(int /*key*/, int /*flags*/) { return 0; }
  virtual void on_doubleclicked() {}
  virtual void on_timer() {}
  // Whether this window is hidden when the user turns from it to a sheet, which it would cover.
  virtual bool hides_for_sheets() const { return false; }
  // Whether the user expects this response window, so that he may answer it before he can have read it.
  virtual bool is_expected() const { return true; }
  virtual bool takes_text() const { return true; }  // false in messages and questions: see unread.h
  // Discards text that the user has typed into this question by mistake. If `anew`, also selects the first
  // proposal again, because the text may have selected another answer. Returns false if the window is a
  // message without a question.
  virtual bool propose_answer(bool /*anew*/) { return false; }

 signals:
  void closed();

 protected:
  // For on_close() of the few windows that answer even if they are closed without close_with().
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

  // Exists while one of the window's functions runs. If that function closes the window, the window is
  // destroyed only after the function has returned.
  class Running {
   public:
    explicit Running(Window* window);
    ~Running();

   private:
    QPointer<Window> window_;
  };

  void close_by_keyboard();
  bool finish(const Message* answer);
  // Gets a key that was pressed in another window and not used there. `menu_key` is written as in
  // MenuItem::key.
  virtual bool handle_key_from_other_window(int /*menu_key*/) { return false; }
  virtual bool may_close() { return on_closequery() == 0; }
  virtual void close_now(const Message* answer);
  void start(const Message& message);  // runs the `constructor` events, then on_open()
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

// Opens windows: by their type, or by class name if the class belongs to a higher floor (see
// ARCHITECTURE.md), whose headers can't be included.
class Windows {
 public:
  using Factory = std::function<Window*()>;

  // windows.cpp calls this for every window class. The class must contain Q_OBJECT: otherwise its functions
  // for events wouldn't be found.
  template <class W>
  static void add() {
    static_assert(std::is_same_v<decltype(&W::metaObject), const QMetaObject* (W::*)() const>,
                  "The window's class begins with Q_OBJECT");
    add(type_name(typeid(W)), [] { return new W; });
  }
  static void add(const Name& class_name, Factory factory);
  // Registers a function of a higher floor. Lower floors can't include its header, and call it by name with
  // open_window(), as if it were a window.
  static void add_function(const Name& name, std::function<void()> function);
  static bool has(const Name& name);
  static const QHash<Name, Factory>& known();  // all window classes that were added

  // Opening a response window returns its answer after it has closed. Opening any other window returns at
  // once; if a window of the same class is already open, it comes to the front instead.
  static Message open(const Name& class_name, const Message& message = {});
  static Message open(const Name& class_name, const Factory& factory, const Message& message);
  // Creates a window and runs on_open(), but doesn't show it, because the frame will show it as a sheet.
  // Returns null if there is no such class or the window closed itself at once.
  static Window* prepare(const Name& class_name, const Message& message = {});
  static const std::vector<Window*>& all();  // all open windows, in the order of their opening
  static Window* active();  // the window with the keyboard; null if a Qt dialog or another program has it
};

template <class W>
Message open_window(const Message& message = {}) {
  return Windows::open(
      type_name(typeid(W)), [] { return new W; }, message);
}
inline Message open_window(const Name& class_name, const Message& message = {}) {
  return Windows::open(class_name, message);
}
