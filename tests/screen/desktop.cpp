// Behaviour of windows that only a real desktop shows.
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <xcb/xcb.h>

#include <QAbstractEventDispatcher>
#include <QClipboard>
#include <QDialog>
#include <QDir>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QFileDialog>
#include <QMenuBar>
#include <QProcess>
#include <QPushButton>
#include <QScreen>
#include <QTest>
#include <QTimer>
#include <QTreeView>
#include <csignal>

#include "runtime/datawindow/store.h"
#include "runtime/files/files.h"
#include "runtime/window/application.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/frame.h"
#include "runtime/window/front.h"
#include "runtime/window/inputs.h"
#include "runtime/window/keys.h"
#include "runtime/window/waiting.h"
#include "runtime/window/window.h"
#include "tests/screen/pointer.h"

namespace {

class Desktop : public testing::Test {
 protected:
  Desktop() {
    frame.set_colour(0x0000ff);  // so that the frame looks different from questions
    frame.move(frame.screen()->availableGeometry().center() - frame.rect().center());
    frame.show();
    bring_to_front(frame);
    EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isActiveWindow(); }));
    QTest::qWait(100);  // some desktops focus a new frame twice, because it also asks for the focus
  }
  static void order(const char* command, const QWidget& window) {
    QProcess::execute("xdotool", {command, QString::number(window.winId())});
  }
  static QStringList move_to(QPoint place) {
    return {"mousemove", QString::number(place.x()), QString::number(place.y())};
  }
  static void point(QPoint place, const QStringList& then) {
    QProcess::execute("xdotool", move_to(place) + then);
    QTest::qWait(100);
  }
  // Presses the button as long as a finger does.
  static void click(QPoint place) {
    point(place, {"mousedown", "1"});
    point(place, {"mouseup", "1"});
    QTest::qWait(200);
  }

  static void turn_wheel(const QWidget& over) {
    const QPoint at = over.mapToGlobal(over.rect().center());
    QProcess::execute("xdotool",
                      {"mousemove", QString::number(at.x()), QString::number(at.y()), "click", "5"});
    QTest::qWait(100);
  }

  static Window* question() { return new Window(Window::Kind::Response, "Pregunta", 1000, 1000); }
  // The middle of the frame, where questions appear.
  QImage seen() const {
    const QPoint middle = frame.mapToGlobal(frame.rect().center());
    return frame.screen()->grabWindow(0, middle.x() - 200, middle.y() - 60, 400, 120).toImage();
  }

  Window frame{Window::Kind::Main, "Marco", 4000, 2000};
};

// A frame with two sheets, of which the second is in use.
struct TwoSheets : Frame {
  TwoSheets() : Frame("Marco", 4000, 2000, {}) {
    show();
    bring_to_front(*this);
    EXPECT_TRUE(QTest::qWaitFor([&] { return isActiveWindow(); }));
    Windows::add("sheet", [] { return new Sheet("Hoja", 1000, 800, {}); });
    for (int i = 0; i < 2; ++i) EXPECT_EQ(open_sheet("sheet"), 1);
  }
  Sheet& first() { return *sheets()[0]; }
};

// A message that returns the key by which it was closed.
struct Notice : Window {
  Notice() : Window(Kind::Response, "", 1000, 1000) {}
  bool is_expected() const override { return false; }
  bool takes_text() const override { return false; }
  int on_key(int key, int) override {
    return key == Key::Enter || key == Key::Esc ? close_with(key == Key::Enter ? "Enter" : "Esc") : 0;
  }
};

// Removes a window from the task bar, as some desktops do if it belongs to another one.
void keep_out_of_taskbar(const QWidget& window) {
  auto* desktop = qGuiApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
  const auto atom = [&](const QByteArray& name) {
    const auto asked = xcb_intern_atom(desktop, false, std::uint16_t(name.size()), name.data());
    return std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)>(
               xcb_intern_atom_reply(desktop, asked, nullptr), std::free)
        ->atom;
  };
  const xcb_atom_t state = atom("_NET_WM_STATE_SKIP_TASKBAR");
  xcb_change_property(desktop, XCB_PROP_MODE_REPLACE, xcb_window_t(window.winId()), atom("_NET_WM_STATE"),
                      XCB_ATOM_ATOM, 32, 1, &state);
}

// A window of another program, which has the focus.
class OtherProgram {
 public:
  OtherProgram() {
    const xcb_screen_t* screen = xcb_setup_roots_iterator(xcb_get_setup(desktop_)).data;
    const xcb_window_t window = xcb_generate_id(desktop_);
    xcb_create_window(desktop_, XCB_COPY_FROM_PARENT, window, screen->root, 0, 0, 50, 50, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    xcb_map_window(desktop_, window);
    xcb_flush(desktop_);
  }
  ~OtherProgram() { xcb_disconnect(desktop_); }

 private:
  xcb_connection_t* desktop_ = xcb_connect(nullptr, nullptr);
};
void type(const QString& key) { QProcess::execute("xdotool", {"key", key}); }

}  // namespace

TEST_F(Desktop, leaves_a_question_standing_when_the_program_was_an_icon) {
  QTimer::singleShot(0, [&] {
    auto* question = static_cast<Window*>(asking_window());
    const auto has_keyboard = [&] { return question->isActiveWindow(); };
    EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
    order("windowminimize", frame);
    EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isMinimized(); }));
    order("windowactivate", frame);
    EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
    EXPECT_EQ(asking_window(), question);
    question->close_window();
  });
  Windows::open("question", question, {});
}

// When the program is restored, the desktop focuses the frame, although the user was in a list.
TEST_F(Desktop, goes_on_in_the_window_that_was_used_before_the_program_was_an_icon) {
  QPointer<Window> list;
  Windows::open("list", [&] { return list = new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
  const auto has_keyboard = [&] { return list->isActiveWindow(); };
  EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
  order("windowminimize", frame);
  EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isMinimized() && !has_keyboard(); }));
  order("windowactivate", frame);
  EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
  delete list;
}

// When another program ends, some desktops focus the frame, although the user was in a list.
TEST_F(Desktop, goes_on_in_the_window_that_was_used_before_another_program) {
  QPointer<Window> list;
  Windows::open("list", [&] { return list = new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
  const auto has_keyboard = [&] { return list->isActiveWindow(); };
  EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
  {
    const OtherProgram other;
    EXPECT_TRUE(QTest::qWaitFor([&] { return !has_keyboard(); }));
    order("windowactivate", frame);
    EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
  }
  const OtherProgram other;
  EXPECT_TRUE(QTest::qWaitFor([&] { return !has_keyboard(); }));
  click(frame.mapToGlobal(QPoint(5, 5)));
  EXPECT_TRUE(frame.isActiveWindow()) << "he has clicked there";
  delete list;
}

TEST_F(Desktop, goes_on_in_the_window_that_was_read_before_another_program) {
  QPointer<Window> list;
  Windows::open("list", [&] { return list = new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
  EXPECT_TRUE(QTest::qWaitFor([&] { return list->isActiveWindow(); }));
  order("windowactivate", frame);
  EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isActiveWindow(); }));
  QTest::qWait(1000);
  const OtherProgram other;
  EXPECT_TRUE(QTest::qWaitFor([&] { return !frame.isActiveWindow(); }));
  order("windowactivate", frame);
  QTest::qWait(300);
  EXPECT_TRUE(frame.isActiveWindow());
  delete list;
}

TEST_F(Desktop, goes_on_in_the_window_whose_title_was_clicked_in_another_program) {
  QPointer<Window> list;
  Windows::open("list", [&] { return list = new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
  EXPECT_TRUE(QTest::qWaitFor([&] { return list->isActiveWindow(); }));
  const OtherProgram other;
  EXPECT_TRUE(QTest::qWaitFor([&] { return !list->isActiveWindow(); }));
  click({frame.frameGeometry().center().x(), frame.frameGeometry().top() + 8});
  EXPECT_TRUE(frame.isActiveWindow());
  delete list;
}

// When another program ends, some desktops focus the topmost window, although their task bar lists only the
// frame.
TEST_F(Desktop, goes_on_in_the_frame_although_a_catalogue_that_is_not_offered_lies_over_it) {
  for (const bool is_in_task_bar : {false, true}) {
    // Only openbox lists the catalogue in its task bar.
    if (is_in_task_bar && qEnvironmentVariable("WINDOW_MANAGER", "openbox") != "openbox") break;
    QPointer<Window> list;
    Windows::open("list", [&] { return list = new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->isActiveWindow(); }));
    click(frame.mapToGlobal(QPoint(5, 5)));
    EXPECT_TRUE(frame.isActiveWindow());
    if (!is_in_task_bar) keep_out_of_taskbar(*list);
    {
      const OtherProgram other;
      EXPECT_TRUE(QTest::qWaitFor([&] { return !frame.isActiveWindow(); }));
      order("windowactivate", *list);
      QTest::qWait(300);
    }
    EXPECT_EQ(list->isActiveWindow(), is_in_task_bar);
    delete list;
  }
}

TEST_F(Desktop, leaves_the_keyboard_where_it_is_at_a_click_into_a_floating_bar) {
  Frame whole("Marco", 4000, 2000, {{.name = "m_exit", .text = "Salir", .button = {"exit!", "Salir"}}});
  whole.show();
  bring_to_front(whole);
  whole.set_bar_place(Frame::BarPlace::Floating);
  auto* bar = whole.findChild<ButtonBar*>();
  ASSERT_TRUE(QTest::qWaitForWindowExposed(bar));
  click(bar->mapToGlobal(bar->rect().center()));
  EXPECT_TRUE(whole.isActiveWindow());
}

// The test clicks a menu item, and then a button in the same place. The second click mustn't be ignored as
// part of a double click.
TEST_F(Desktop, has_the_menu_for_a_catalogue_too_and_leaves_it_the_keyboard) {
  static int chosen;
  chosen = 0;
  const std::vector<MenuItem> menu{
      {.name = "m_file",
       .text = "&Archivo",
       .items = {
           {.name = "m_do", .text = "&Hacer", .button = {"exit!", "Hacer"}, .command = [] { ++chosen; }}}}};
  Windows::open("frame", [&] { return new Frame("Marco", 4000, 2000, menu); }, {});
  const std::unique_ptr<Window> whole(Windows::all().back());
  EXPECT_TRUE(QTest::qWaitFor([&] { return whole->isActiveWindow(); }));
  QTest::qWait(100);  // some desktops focus a new frame twice
  Windows::open("list", [] { return new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
  const std::unique_ptr<Window> list(Windows::all().back());
  const auto has_keyboard = [&] { return list->isActiveWindow(); };
  EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
  const auto* bar = whole->findChild<QMenuBar*>();
  const QPoint title = bar->mapToGlobal(bar->actionGeometry(bar->actions()[0]).center());
  const QPoint below = title + QPoint(0, bar->height());
  int times = 0;
  for (const std::function<void()>& choose : std::initializer_list<std::function<void()>>{
           [] { type("Alt_L"), type("a"), type("h"); }, [] { type("alt+a"), type("h"); },
           [&] { click(title), click(below); }, [&] { click(below); }}) {
    choose();
    EXPECT_TRUE(QTest::qWaitFor([&] { return chosen == times + 1; })) << times;
    EXPECT_TRUE(QTest::qWaitFor(has_keyboard)) << times;
    ++times;
  }
  for (int i = 0; i < 5; ++i) {
    const OtherProgram other;
    EXPECT_TRUE(QTest::qWaitFor([&] { return !has_keyboard(); }));
    // Unlike click(), releases the button at once.
    point({whole->geometry().right() - 20, below.y()}, {"click", "1"});
    QTest::qWait(500);
    EXPECT_TRUE(has_keyboard()) << "he has only clicked beside the buttons";
  }
}

TEST_F(Desktop, changes_nothing_by_the_wheel) {
  ASSERT_TRUE(QTest::qWaitFor([&] { return frame.isActiveWindow(); }));
  LineEdit name(frame, "", {0, 0, 800, 88});
  NumberField copies(frame, "", 1, 99, {0, 200, 800, 88});
  DropDownList pages(frame, "", {"Todas", "Pares"}, {0, 400, 800, 88});
  MonthCalendar day(frame, "", {1000, 0, 1064, 688});
  copies.set_value(5);
  pages.select(1);
  day.set_date(QDate(2024, 5, 3));
  for (QWidget* field : std::initializer_list<QWidget*>{&name, &copies, &pages, &day}) field->show();
  name.take_focus();
  for (const QWidget* field : std::initializer_list<QWidget*>{&copies, &pages, &day}) {
    turn_wheel(*field);
    EXPECT_TRUE(name.hasFocus());
  }
  QApplication::clipboard()->setText("7", QClipboard::Selection);
  point(copies.mapToGlobal(copies.rect().center()), {"click", "2"});  // the wheel, which would paste the 7
  EXPECT_EQ(copies.value(), 5);
  EXPECT_EQ(pages.selected(), 1);
  EXPECT_EQ(day.date(), Date(QDate(2024, 5, 3)));
}

// Shift+Tab has its own key code, for which Qt would select the minimised sheet without opening it.
TEST_F(Desktop, opens_the_sheet_to_which_one_turns_with_the_other_tab) {
  TwoSheets whole;
  whole.first().parentWidget()->showMinimized();
  QTest::qWait(100);
  type("ctrl+shift+Tab");
  EXPECT_TRUE(QTest::qWaitFor([&] { return whole.first().isVisible(); }));
}

// Some desktops focus a list beside the frame while they minimise the program.
TEST_F(Desktop, turns_to_the_sheet_that_was_used_before_the_program_was_an_icon) {
  QPointer<Window> list;
  Windows::open("list", [&] { return list = new Window(Window::Kind::Popup, "Lista", 1000, 1000); }, {});
  TwoSheets whole;
  order("windowactivate", *list);
  EXPECT_TRUE(QTest::qWaitFor([&] { return list->isActiveWindow(); }));
  const OtherProgram other;
  EXPECT_TRUE(QTest::qWaitFor([&] { return !list->isActiveWindow(); }));
  order("windowactivate", whole);
  EXPECT_TRUE(QTest::qWaitFor([&] { return whole.isActiveWindow(); }));
  type("ctrl+Tab");
  EXPECT_TRUE(QTest::qWaitFor([&] { return whole.active_sheet() == &whole.first(); }));
  delete list;
}

// When a sheet closes, the hidden catalogues are shown again, and some desktops focus each of them.
TEST_F(Desktop, gives_the_keyboard_to_the_catalogue_in_front_behind_a_closed_sheet) {
  struct Catalogue : Window {
    Catalogue() : Window(Kind::Popup, "Lista", 1000, 1000) {}
    bool hides_for_sheets() const override { return true; }
  };
  TwoSheets whole;
  for (const char* name : {"clients", "accounts", "notes"}) {
    Windows::open(name, [] { return new Catalogue; }, {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return Windows::all().back()->isActiveWindow(); }));
  }
  const std::vector<Window*> lists(Windows::all().end() - 3, Windows::all().end());
  Window& last = *lists.back();
  last.set_colour(0x00ff00);
  for (int i = 0; i < 6; ++i) {
    EXPECT_EQ(whole.open_sheet("sheet"), 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !last.isActiveWindow(); })) << i;
    whole.active_sheet()->close_window();
    EXPECT_TRUE(QTest::qWaitFor([&] {
      const QPoint corner = last.mapToGlobal(QPoint(5, 5));
      const QImage pixel = frame.screen()->grabWindow(0, corner.x(), corner.y(), 1, 1).toImage();
      return last.isActiveWindow() && pixel.pixelColor(0, 0) == QColor(0, 255, 0);
    })) << i;
  }
  for (Window* list : lists) {
    EXPECT_TRUE(list->isVisible());
    list->close_window();
  }
}

// A catalogue that covers a sheet is hidden while the sheet asks a question.
TEST_F(Desktop, keeps_the_keyboard_where_the_question_was_that_kept_the_program_open) {
  static Window* stubborn;
  const auto ask = [](Window& window) {
    if (&window != stubborn) return 0;
    window.come_forward();
    QTimer::singleShot(300, [] { static_cast<Window*>(asking_window())->close_window(); });
    Windows::open("question", question, {});
    return 1;
  };
  struct Document : Sheet {
    explicit Document(decltype(ask) ask) : Sheet("Hoja", 1000, 800, {}), ask_(ask) {}
    int on_closequery() override { return ask_(*this); }
    decltype(ask) ask_;
  };
  struct Catalogue : Window {
    explicit Catalogue(decltype(ask) ask) : Window(Kind::Popup, "Lista", 1000, 1000), ask_(ask) {}
    bool hides_for_sheets() const override { return true; }
    int on_closequery() override { return ask_(*this); }
    decltype(ask) ask_;
  };
  TwoSheets whole;
  Windows::add("document", [ask] { return new Document(ask); });
  EXPECT_EQ(whole.open_sheet("document"), 1);
  Window& document = *whole.sheets().back();
  for (const char* name : {"clients", "accounts"})
    Windows::open(name, [ask] { return new Catalogue(ask); }, {});
  const std::vector<Window*> lists(Windows::all().end() - 2, Windows::all().end());
  for (Window* about : {&document, lists[0], lists[1], &document}) {
    stubborn = about;
    EXPECT_FALSE(whole.close_window());
    QTest::qWait(700);
    EXPECT_TRUE(about->window()->isActiveWindow()) << about->title().text().toStdString();
    for (const Window* list : lists) EXPECT_TRUE(list->isVisible());
  }
  stubborn = nullptr;
  for (Window* list : lists) list->close_window();
}

// Qt also receives its own request for the focus, and must not take it for the desktop's later answer.
TEST_F(Desktop, gives_the_keyboard_when_it_has_time) {
  const pid_t manager = qEnvironmentVariableIntValue("WINDOW_MANAGER_ID");
  Window other(Window::Kind::Main, "Otra", 1000, 1000);
  other.show();
  EXPECT_TRUE(QTest::qWaitFor([&] { return other.isActiveWindow(); }));
  ::kill(manager, SIGSTOP);
  frame.activateWindow();
  QTest::qWait(200);
  EXPECT_FALSE(frame.isActiveWindow());
  ::kill(manager, SIGCONT);
  EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isActiveWindow(); }));
}

TEST_F(Desktop, does_not_wait_for_a_list_that_is_still_open) {
  Asking<QDialog> question(&frame);
  QWidget list(&question, Qt::Popup);
  QElapsedTimer time;
  QTimer::singleShot(0, [&] {
    EXPECT_TRUE(QTest::qWaitFor([&] { return question.isActiveWindow(); }));
    list.show();
    EXPECT_TRUE(QTest::qWaitForWindowExposed(&list));
    time.start();
    question.accept();
  });
  question.exec();
  EXPECT_LT(time.elapsed(), 1000);
}

// Keys typed ahead may answer a question before it has the focus. The window behind must still get the focus
// back soon.
TEST_F(Desktop, gives_the_keyboard_back_from_questions_answered_at_once) {
  for (int i = 0; i < 30; ++i) {
    QElapsedTimer time;
    QTimer::singleShot(0, [&] {
      auto* question = static_cast<Window*>(asking_window());
      EXPECT_TRUE(QTest::qWaitFor([&] { return question->isActiveWindow(); }));
      time.start();
      question->activateWindow();
      question->close_window();
    });
    Windows::open("question", question, {});
    ASSERT_LT(time.elapsed(), 1000);
  }
}

// In Qt's file dialog, a shaky click could move the chosen file, and Delete or F2 delete or rename it.
TEST_F(Desktop, moves_renames_and_deletes_nothing_in_a_file_dialog) {
  const TemporaryFolder folder;
  ASSERT_FALSE(write_file(folder.file("enero.K2B"), ""));
  ASSERT_TRUE(QDir(folder.path().text()).mkdir("2023"));
  QTimer::singleShot(0, [&] {
    auto* dialog = static_cast<QFileDialog*>(asking_window());
    dialog->setDirectory(folder.path().text());
    const auto* list = dialog->findChild<QTreeView*>();
    const auto in_row = [&](int row) { return list->model()->index(row, 0, list->rootIndex()); };
    EXPECT_TRUE(QTest::qWaitFor([&] { return in_row(1).isValid() && dialog->isActiveWindow(); }));
    const auto place = [&](int row) {
      return list->viewport()->mapToGlobal(list->visualRect(in_row(row)).center());
    };
    // One xdotool command makes the whole drag. Qt returns to this function only when the mouse button is
    // released, so a second command could never release it.
    const QStringList slowly{"sleep", "0.2"};
    QProcess hand;
    hand.start("xdotool", move_to(place(1)) + QStringList{"mousedown", "1"} + slowly +
                              move_to(place(0) - QPoint(9, 0)) + slowly + move_to(place(0)) + slowly +
                              QStringList{"mouseup", "1"} + slowly);
    EXPECT_TRUE(QTest::qWaitFor([&] { return hand.state() == QProcess::NotRunning; }));
    click(place(1));
    for (const char* key : {"Delete", "alt+s", "F2", "x", "Return"}) type(key);
    for (const char* in_its_menu : {"qt_rename_action", "qt_delete_action"})
      EXPECT_FALSE(dialog->findChild<QAction*>(in_its_menu)->isVisible());
    QTest::qWait(300);
    dialog->reject();
  });
  EXPECT_EQ(choose_file_to_open("Restaurar", "Backups,*.K2B"), "");
  EXPECT_EQ(QDir(folder.path().text()).entryList(QDir::NoDotAndDotDot | QDir::AllEntries),
            QStringList({"2023", "enero.K2B"}));
}

TEST_F(Desktop, sends_keys_to_a_menu_that_has_closed_meanwhile) {
  xcb_key_press_event_t key{};
  key.response_type = XCB_KEY_PRESS;
  key.event = 1;  // the number of a window that no longer exists
  qintptr unused = 0;
  QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", &key, &unused);
  EXPECT_EQ(key.event, frame.winId());
}

// Qt itself would compose a ń, which the database can't store.
TEST_F(Desktop, leaves_a_letter_alone_whose_accent_came_too_early) {
  LineEdit text(frame, "", {0, 0, 800, 88});
  text.show();
  text.take_focus();
  QProcess::execute("setxkbmap", {"latam"});
  for (const char* key : {"dead_acute", "n", "dead_acute", "o"}) type(key);
  EXPECT_TRUE(QTest::qWaitFor([&] { return text.text().text().size() == 2; }));
  EXPECT_EQ(text.text().text().toStdString(), "nó");
  QProcess::execute("setxkbmap", {"us"});
}

// If the connection to the display is lost, Qt itself would end the program in the middle of an event.
TEST_F(Desktop, lets_the_program_finish_when_it_goes) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto go = [] {
    auto* desktop = qGuiApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    ::shutdown(xcb_get_file_descriptor(desktop), SHUT_RDWR);
    QApplication::exec();
  };
  EXPECT_EXIT(at_lost_display([] { std::fputs("finished", stderr); });
              go(), testing::ExitedWithCode(EXIT_FAILURE), "finished");
}

TEST_F(Desktop, has_no_answered_question_left_while_the_program_works) {
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&frame));
  const QImage before = seen();
  QTimer::singleShot(0, [&] {
    EXPECT_TRUE(QTest::qWaitFor([&] { return seen() != before; }));
    static_cast<Window*>(asking_window())->close_window();
  });
  Windows::open("question", question, {});
  QElapsedTimer work;
  for (work.start(); seen() != before && work.elapsed() < 3000;) QThread::msleep(10);
  EXPECT_EQ(seen(), before);
}

TEST_F(Desktop, shows_a_window_before_it_works_on) {
  struct Late : Window {
    Late() : Window(Kind::Response, "", 1000, 1000) {}
    void on_open() override {
      post(*this, [this] { close_with(windowHandle()->isExposed() ? "drawn" : "a hole"); });
    }
  };
  EXPECT_EQ(Windows::open("late", [] { return new Late; }, {}).text, "drawn");
}

// A user may press Enter twice, or type on without looking. If this closed the message, he wouldn't learn
// that nothing was saved.
TEST_F(Desktop, closes_no_message_for_somebody_who_has_not_read_it) {
  ASSERT_TRUE(QTest::qWaitFor([&] { return frame.isActiveWindow(); }));
  const struct {
    QStringList typed;  // pressed keys, one every 0.9 seconds
    const char* closed_by;
  } cases[] = {{{"Return", "Return"}, "Enter"},
               {{"", "Return"}, "Enter"},
               {{"x", "Return", "Escape"}, "Esc"},
               {{"Return", "F4", "Return", "Escape"}, "Esc"}};
  for (const auto& [typed, closed_by] : cases) {
    int when = 0, done = 0;
    for (const QString& key : typed) {
      QTimer::singleShot(when, [&, key] { type(key), ++done; });
      when += 900;
    }
    EXPECT_EQ(Windows::open("unread", [] { return new Notice; }, {}).text, closed_by);
    EXPECT_EQ(done, typed.size()) << typed.join(' ').toStdString();
  }
}

// The second click, quick or slow, hits the next question in the same place before the user has read it.
TEST_F(Desktop, answers_one_question_with_a_double_click) {
  struct Question : Window {
    Question() : Window(Kind::Response, "", 1000, 1000) {
      yes.resize(size());
      connect(&yes, &QPushButton::clicked, [this] { close_with("clicked"); });
    }
    QPushButton yes{this};
  };
  const auto ask = [] { return Windows::open("question", [] { return new Question; }, {}).text; };
  for (const auto& [pause, answer] : {std::pair{"0.1", "none"}, {"0.5", "none"}, {"1.2", "clicked"}}) {
    QProcess hand;
    hand.start("xdotool", move_to(frame.screen()->geometry().center()) +
                              QStringList{"sleep", "1", "click", "1", "sleep", pause, "click", "1"});
    EXPECT_EQ(ask(), "clicked");
    QTimer::singleShot(1800, &hand, [] { static_cast<Window*>(asking_window())->close_with("none"); });
    EXPECT_EQ(ask(), answer) << pause;
    hand.waitForFinished();
  }
}

TEST_F(Desktop, knows_who_comes_back_to_a_message) {
  QTimer::singleShot(800, [&] {
    order("windowminimize", frame);
    EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isMinimized(); }));
    order("windowactivate", frame);
    EXPECT_TRUE(QTest::qWaitFor([&] { return asking_window()->isActiveWindow(); }));
    type("Return");
    type("Escape");
  });
  EXPECT_EQ(Windows::open("unread", [] { return new Notice; }, {}).text, "Enter");
}

TEST_F(Desktop, has_the_wait_pointer_while_the_program_works) {
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&frame));
  QCursor::setPos(frame.mapToGlobal(frame.rect().center()));
  QEventLoop program;
  std::string idle, working;
  QTimer::singleShot(50, [&] {
    idle = pointer_name();
    QThread::msleep(300);
    working = pointer_name();
  });
  QTimer::singleShot(500, &program, &QEventLoop::quit);
  program.exec();
  EXPECT_NE(working, idle);
  EXPECT_EQ(pointer_name(), idle);
}

TEST_F(Desktop, tells_of_rows_that_are_still_coming) {
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&frame));
  QEventLoop program;
  const auto read_for = [](int ms) {
    QElapsedTimer time;
    for (time.start(); time.elapsed() < ms; QThread::msleep(10))
      DataStore::on_passing(DataStore::Passing::RowRead);
  };
  QImage before, soon, late;
  bool has_something_run = false;
  QTimer::singleShot(100, [&] {
    before = seen();
    QTimer::singleShot(0, [&] { has_something_run = true; });
    read_for(800);
    soon = seen();
    read_for(700);
    late = seen();
    read_for(300);
    EXPECT_NE(seen(), late) << "It counts on";
    // No event may run before all rows are read: it would find only half of them.
    EXPECT_FALSE(has_something_run);
    QTimer::singleShot(300, &program, &QEventLoop::quit);
  });
  program.exec();
  EXPECT_EQ(soon, before);
  EXPECT_NE(late, before);
  EXPECT_EQ(seen(), before);
}

// The program shows that it is working, whatever it waits for, such as the database.
TEST_F(Desktop, breaks_a_long_silence) {
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&frame));
  QEventLoop program;
  QImage before, soon, late;
  QTimer::singleShot(100, [&] {
    before = seen();
    QThread::msleep(800);
    soon = seen();
    QThread::msleep(1000);
    late = seen();
    QTimer::singleShot(300, &program, &QEventLoop::quit);
  });
  program.exec();
  EXPECT_EQ(soon, before);
  EXPECT_NE(late, before);
  EXPECT_EQ(seen(), before);
}

// The message about the wait is for a user who sees nothing happen. It must not cover a question.
TEST_F(Desktop, leaves_a_question_uncovered_that_comes_after_a_long_silence) {
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&frame));
  const std::unique_ptr<Window> asked(question());
  QEventLoop program;
  QImage while_working;
  QTimer::singleShot(100, [&] {
    QThread::msleep(1500);
    asked->move(frame.geometry().center() - QPoint(100, 100));
    asked->show();
    wait_until_drawn(*asked);
    QThread::msleep(600);
    while_working = seen();
    QTimer::singleShot(300, &program, &QEventLoop::quit);
  });
  program.exec();
  EXPECT_EQ(while_working, seen());
}
