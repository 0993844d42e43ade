// How windows open, hear their events, ask and answer.
#include <gtest/gtest.h>

#include <QTest>

#include "runtime/window/controls.h"
#include "runtime/window/front.h"
#include "runtime/window/keys.h"
#include "runtime/window/unattended.h"

namespace {

// A group that tells its window which button was pressed.
class bar : public Group {
  Q_OBJECT

 public:
  using Group::Group;
  // Names what the group can tell its window. "pressed" from the control uo_1 arrives at the
  // window's uo_1_pressed, which takes only the number and leaves out the text.
  std::vector<const char*> events() const override { return {"pressed(int,Text)"}; }

 public slots:
  void pb_1_clicked() { tell("pressed", 1, "uno"); }

 private:
  // The name given here links the button to pb_1_clicked and lets the tests find it.
  CommandButton pb_1{*this, "pb_1", "", {0, 0, 174, 152}};
};

// A window that two buttons close. It records all its events.
class dialog : public Window {
  Q_OBJECT

 public:
  // The buttons are declared further down but already exist here, since members are built before
  // the constructor's body runs. Enter then presses cb_ok and Esc presses cb_no.
  dialog() : Window(Kind::Response, "Prueba", 2843, 1078) {
    cb_ok.set_default();
    cb_no.set_cancel();
  }

  // These are static because open_window builds the window itself, so a test has no object to
  // prepare beforehand.
  static inline QStringList notes;
  static inline std::function<void(dialog&)> opening;
  static inline bool stays = false;

 public slots:
  void uo_1_constructor() { notes << "uo_1"; }
  void cb_ok_constructor() { notes << "cb_ok"; }
  void on_open() override {
    notes << "open " + message().text.text();
    // Posted events wait until opening is over: "primero" is noted after "resize". The letter case
    // of the name doesn't matter.
    post(*this, "UE_Primero");
    post(*this, "ue_segundo", "2");
    if (opening) opening(*this);
  }
  void on_resize(int width, int height) override { notes << QString("resize %1 %2").arg(width).arg(height); }
  void ue_primero() { notes << "primero"; }
  void ue_segundo(Text argument) { notes << "segundo " + argument.text(); }
  int ue_cuenta(int a) { return a * 2; }
  void uo_1_pressed(int number) { notes << QString::number(number); }
  // 1 refuses to close, 0 allows it.
  int on_closequery() override { return stays ? 1 : 0; }
  // This answer counts only when the window closes without one. After close_with("1") the answer
  // is still "1".
  void on_close() override { set_answer("plain"); }
  // The comma notes the key first and then returns 0.
  int on_key(int key, int flags) override { return notes << QString("key %1 %2").arg(key).arg(flags), 0; }
  void cb_ok_clicked() { close_with("1"); }
  void cb_no_clicked() { close_window(); }

 private:
  // The order of declaration is the order of the constructor events: uo_1 comes before cb_ok.
  // cb_no has no such event, which is allowed.
  bar uo_1{*this, "uo_1", {18, 12, 1000, 168}};
  CommandButton cb_ok{*this, "cb_ok", "&Ok", {1979, 816, 402, 112}};
  CommandButton cb_no{*this, "cb_no", "&No", {2395, 816, 402, 112}};
};

// A dialog in which Enter presses "Ok".
class printing : public Window {
  Q_OBJECT

 public:
  printing() : Window(Kind::Response, "Imprimir", 2000, 1000) {
    cb_ok.set_default();
    cb_no.set_cancel();
  }

 public slots:
  void cb_ok_clicked() { close_with(ddlb_pages.selected()); }
  void cb_no_clicked() { close_window(); }

 private:
  DropDownList ddlb_pages{*this, "ddlb_pages", {"Todas", "Pares", "Impares"}, {50, 50, 800, 88}};
  CommandButton cb_ok{*this, "cb_ok", "&Ok", {50, 300, 402, 112}};
  CommandButton cb_no{*this, "cb_no", "&No", {500, 300, 402, 112}};
};

class sheetless : public Window {
  Q_OBJECT

 public:
  // Counts the living objects, so a test can tell a closed window from a deleted one.
  sheetless() : Window(Kind::Popup, "Suelta", 1000, 800) { ++living; }
  ~sheetless() override { --living; }
  static inline int living = 0;

 public slots:
  // The object must outlive its own closing until this event returns. Otherwise the lines after
  // close_window would use a deleted window.
  void ue_largo() {
    close_window();  // closes while its own event runs
    EXPECT_EQ(living, 1);
    finished = true;
  }
  // Posted before the window closed but due after it, so it must be dropped.
  void ue_tarde() { ADD_FAILURE() << "The window had closed"; }

 public:
  static inline bool finished = false;
};

class endless : public Window {
  Q_OBJECT

 public:
  // Four units down make one pixel, so 9000 ask for 2250 pixels.
  endless() : Window(Kind::Popup, "Larga", 1000, 9000, Sizable | Centred) {}
};

class Dialogs : public testing::Test {
 protected:
  // The tests share the static members of dialog, so each starts with them emptied.
  void SetUp() override {
    dialog::notes.clear();
    dialog::opening = nullptr;
    dialog::stays = false;
  }
  // The hooks may refer to variables of the test that has just ended.
  void TearDown() override { unattended() = {}; }
};

// Searches inside groups too, so it finds pb_1 within uo_1. An unknown name gives null, which the
// caller must not use.
QAbstractButton* button(Window& window, const char* name) { return window.findChild<QAbstractButton*>(name); }

}  // namespace

TEST_F(Dialogs, open_in_order_and_answer) {
  // Takes the user's place once the window is open and its posted events have run. The note "user"
  // therefore follows "segundo 2".
  unattended().at_window = [](Window& window) {
    dialog::notes << "user";
    button(window, "pb_1")->click();
    QTest::keyClick(&window, Qt::Key_Return);
    return true;
  };
  EXPECT_EQ(open_window<dialog>("hola").text, "1");
  // Enter is noted by on_key as "key 13 0" and still presses the default button, which gives the
  // answer "1".
  EXPECT_EQ(dialog::notes.join(", ").toStdString(),
            "uo_1, cb_ok, open hola, resize 2811 976, primero, segundo 2, user, 1, key 13 0");
}

TEST_F(Dialogs, answer_only_what_they_were_told) {
  const struct {
    Qt::Key key;
    const char* answer;
  } cases[] = {{Qt::Key_Return, "1"}, {Qt::Key_Escape, "plain"}};
  for (const auto& [key, answer] : cases) {
    unattended().at_window = [key = key](Window& window) {
      // Enter and Esc press buttons, which must be visible for that.
      QTest::keyClick(&window, key);
      return true;
    };
    EXPECT_EQ(open_window<dialog>().text, answer);
  }
}

// A held key would answer the next question before the user has read it.
TEST_F(Dialogs, a_held_key_answers_nothing) {
  // Sends straight to the widget. The last argument marks the event as a repeat of a held key.
  const auto press = [](Window& window, Qt::Key key, bool again) {
    QKeyEvent event(QEvent::KeyPress, key, {}, "", again);
    QCoreApplication::sendEvent(&window, &event);
  };
  unattended().at_window = [&](Window& window) {
    dialog::notes.clear();
    press(window, Qt::Key_X, true);  // the key was pressed before the window opened
    press(window, Qt::Key_Return, true);
    EXPECT_EQ(dialog::notes, QStringList());
    // When a window has just opened, the desktop repeats a held key as if it had been released and pressed
    // again.
    for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress}) {
      QKeyEvent event(type, Qt::Key_Return, {}, 36, 0, 0);
      event.setTimestamp(1000);
      QCoreApplication::sendEvent(window.windowHandle(), &event);
    }
    EXPECT_EQ(dialog::notes, QStringList());
    // Once this window has seen the first press itself, repeats count as well: X is noted twice.
    press(window, Qt::Key_X, false);
    press(window, Qt::Key_X, true);
    EXPECT_EQ(dialog::notes, QStringList({"key 88 0", "key 88 0"}));
    // A remote desktop delivers two presses together. Qt takes the second for a repeat.
    dialog::notes.clear();
    // The opposite case: the second press is marked as a repeat and has the same time, yet both
    // must be noted.
    for (const bool again : {false, true}) {
      QKeyEvent event(QEvent::KeyPress, Qt::Key_F5, {}, 71, 0, 0, "", again);
      event.setTimestamp(2000);
      QCoreApplication::sendEvent(window.windowHandle(), &event);
    }
    EXPECT_EQ(dialog::notes, QStringList({"key 116 0", "key 116 0"}));
    QTest::keyClick(&window, Qt::Key_Return);
    return true;
  };
  Window before(Window::Kind::Main, "", 1000, 1000);
  // The first press of X goes to another window, so the repeats that reach the dialog belong to a
  // press it never had.
  press(before, Qt::Key_X, false);
  EXPECT_EQ(open_window<dialog>().text, "1");
}

TEST(Keys, of_functions_are_others_with_shift_ctrl_or_alt_and_work_once) {
  // The first number is what a window hears, the second what a menu compares. Ctrl+F12 gives 0 to
  // the window and a code only to the menu. With Alt or Meta both are 0.
  const struct {
    Qt::KeyboardModifiers with;
    int key, menu;
  } presses[] = {
      {Qt::NoModifier, Key::F12, Key::F12},
      {Qt::ShiftModifier, Key::WithShift + Key::F12, Key::WithShift + Key::F12},
      {Qt::ControlModifier, 0, Key::WithCtrl + Key::F12},
      {Qt::AltModifier, 0, 0},
      {Qt::MetaModifier, 0, 0},
  };
  for (const auto& [with, key, menu] : presses) {
    const QKeyEvent event(QEvent::KeyPress, Qt::Key_F12, with);
    EXPECT_EQ(key_code(event), key) << with;
    EXPECT_EQ(menu_key(event), menu) << with;
  }
  // If Ctrl+F12 is held and Ctrl is released first, the keyboard goes on repeating F12, which must do
  // nothing.
  QKeyEvent held(QEvent::KeyPress, Qt::Key_F12, {}, "", true);
  EXPECT_TRUE(must_drop_key(QObject(), held));
}

TEST(WindowsDeathTest, one_that_nobody_knows_stops_a_test) {
  unattended().at_window = [](Window&) { return false; };
  // The call runs in a child process, which ends with this message while the test itself goes on.
  // The hook's false means that nobody handled the window.
  EXPECT_DEATH(open_window("w_nadie"), "There is no window w_nadie");
  unattended() = {};
}

TEST_F(Dialogs, a_key_that_closes_a_list_answers_nothing) {
  unattended().at_window = [](Window& window) {
    // Keys sent to the handle reach an open list first, as real ones do.
    const auto press = [&](Qt::Key key) { QTest::keyClick(window.windowHandle(), key); };
    // The first round picks an entry with Return. The second moves on but leaves with Esc, so the
    // answer stays 2. Neither key may reach the buttons while the list is open.
    for (const Qt::Key key :
         {Qt::Key_F4, Qt::Key_Down, Qt::Key_Return, Qt::Key_F4, Qt::Key_Down, Qt::Key_Escape})
      press(key);
    EXPECT_TRUE(window.isVisible());
    press(Qt::Key_Return);
    return true;
  };
  EXPECT_EQ(open_window<printing>().number, 2);
}

// If a question were covered by its own help while it has the focus, typed keys would answer it unseen.
TEST_F(Dialogs, come_over_their_help_and_let_it_be_used) {
  Window frame(Window::Kind::Main, "", 1000, 1000);
  frame.show();
  bring_to_front(frame);
  unattended().at_window = [&](Window& question) {
    open_window<sheetless>();
    Window& help = *Windows::all().back();
    // The help belongs to the main window, not to the question. If it belonged to the question, it
    // would always lie above it.
    EXPECT_EQ(help.windowHandle()->transientParent(), frame.windowHandle());
    EXPECT_EQ(front_window(), &help);
    // The desktop activates windows with a delay, so this waits until the front window has become
    // active.
    const auto turn_to = [](Window& window) {
      window.activateWindow();
      QCoreApplication::processEvents();
      EXPECT_TRUE(QTest::qWaitFor([] { return front_window()->isActiveWindow(); }));
      return front_window();
    };
    // Turning to the main window leads back to the question, which still waits for its answer. The
    // help may be used meanwhile.
    EXPECT_EQ(turn_to(frame), &question);
    EXPECT_EQ(turn_to(help), &help);
    help.close();
    EXPECT_EQ(front_window(), &question);
    return false;
  };
  open_window<dialog>();
}

TEST_F(Dialogs, may_close_while_they_open) {
  // A window that closes in its open event must never reach the user. The comma makes the function
  // return false after noting the failure.
  unattended().at_window = [](Window&) { return ADD_FAILURE() << "It was shown", false; };
  dialog::opening = [](dialog& window) { window.close_with(7); };
  EXPECT_EQ(open_window<dialog>().number, 7);
}

TEST_F(Dialogs, stay_open_when_they_refuse) {
  int asked = 0;
  unattended().at_window = [&](Window& window) {
    // True only in the first round: close then fails and the window stays open, so the hook is
    // called again. In the second round it closes, which makes two calls.
    dialog::stays = ++asked == 1;
    EXPECT_EQ(window.close(), !dialog::stays);
    return true;
  };
  open_window<dialog>();
  EXPECT_EQ(asked, 2);
}

TEST_F(Dialogs, live_until_their_work_is_done) {
  open_window<sheetless>();
  open_window<sheetless>();  // opens no second window, but brings the first one to the front
  ASSERT_EQ(sheetless::living, 1);
  EXPECT_EQ(Windows::all().back()->windowType(), Qt::Dialog);  // a dialog stays above a maximised frame
  Window& window = *Windows::all().back();
  // Both are queued before either runs, so the first closes the window while the second still
  // waits.
  post(window, "ue_largo");
  post(window, "ue_tarde");
  QCoreApplication::processEvents();
  EXPECT_TRUE(sheetless::finished);
  // processEvents leaves deferred deletions waiting, so they are sent here by hand.
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  EXPECT_EQ(sheetless::living, 0);
}

TEST_F(Dialogs, hear_nothing_in_the_middle_of_a_long_work) {
  unattended().at_window = [](Window& window) {
    dialog::notes.clear();
    post(window, "ue_primero");
    {
      // Holds events back until the end of its block, even the one posted before it. Afterwards
      // they arrive in the order they were posted.
      const HeldEvents held;
      post(window, "ue_segundo", "2");
      QCoreApplication::processEvents();
      EXPECT_TRUE(dialog::notes.isEmpty());
    }
    QCoreApplication::processEvents();
    EXPECT_EQ(dialog::notes.join(", "), "primero, segundo 2");
    return false;
  };
  open_window<dialog>();
}

TEST_F(Dialogs, hear_events_by_name) {
  unattended().at_window = [](Window& window) {
    dialog::notes.clear();
    EXPECT_EQ(trigger(window, "Ue_Cuenta", 21), 42);
    // Surplus arguments are dropped. With too few, the event isn't called and the result is 0.
    EXPECT_EQ(trigger(window, "ue_cuenta", 21, "more than it takes"), 42);
    EXPECT_EQ(trigger(window, "ue_cuenta"), 0);  // too few arguments
    EXPECT_EQ(trigger(window, "ue_nadie"), 0);
    EXPECT_EQ(trigger(window, "close"), 0);  // Qt's own functions are no events
    EXPECT_TRUE(dialog::notes.isEmpty());
    return false;
  };
  open_window<dialog>();
}

TEST(Places, are_pixels_at_96_dots_per_inch) {
  // Down, 256 units are 64 pixels, four to one. Across, 293 units are 64, so 18 units make about
  // 3.9, which must be rounded to 4 and not cut.
  EXPECT_EQ((Place{18, 8, 293, 256}.pixels()), QRect(4, 2, 64, 64));
  // From pixels to units and back nothing may be lost, left of zero either. The other way can't be
  // exact, since several units share a pixel.
  for (int pixels : {-7, 0, 1, 100, 1365}) {
    EXPECT_EQ(pixels_across(units_across(pixels)), pixels);
    EXPECT_EQ(pixels_down(units_down(pixels)), pixels);
  }
}

// With large letters on a small screen, the end of a page would be below the screen.
TEST(Places, end_on_the_screen) {
  open_window<endless>();
  for (Window* window : Windows::all()) {
    // The frame's geometry includes title bar and borders, and the available area leaves out the
    // desktop's panels.
    EXPECT_LE(window->frameGeometry().bottom(), window->screen()->availableGeometry().bottom());
    window->close_window();
  }
}

#include "windows.moc"
