// Menus, button bars, and the frame with its sheets.
#include <gtest/gtest.h>

#include <QMenuBar>
#include <QStatusBar>
#include <QTest>
#include <QTimer>
#include <QToolButton>
#include <csignal>

#include "runtime/window/application.h"
#include "runtime/window/controls.h"
#include "runtime/window/frame.h"
#include "runtime/window/keys.h"
#include "runtime/window/typeahead.h"
#include "runtime/window/unattended.h"

namespace {

// Drives menus, button bars and sheets with key, mouse and signal events. Most tests use the
// Frames fixture: SetUp opens a frame, open_sheet adds sheets, and TearDown closes everything and
// carries out the deferred deletions. The menus report through shared state: the counters closings
// and prints, which SetUp resets, and operate, which a test may replace and must put back. Where
// the program would wait for a user, at a menu or a question, a hook in unattended() acts instead;
// it is set before the call and cleared after it.
int closings = 0, prints = 0;
std::function<void()> operate = [] {};

// Builds a new menu for each caller, so a test or sheet_menu can change its own without touching
// the others. m_close starts hidden and disabled, to tell the two states apart.
std::vector<MenuItem> frame_menu() {
  return {
      {.name = "m_file",
       .text = "&Archivo",
       .items = {{.name = "m_close",
                  .text = "&Cerrar\tCtrl+F4",
                  .key = Key::F4 + Key::WithCtrl,
                  .visible = false,
                  .enabled = false,
                  .command = [] { ++closings; }},
                 {.name = "m_print", .text = "Imprimir\tF12", .key = Key::F12, .command = [] { ++prints; }},
                 {.name = "m_restore", .text = "Restaurar", .tag = "Empresa=N"},
                 {.name = "m_dash1", .text = "-"},
                 {.name = "m_exit",
                  .text = "S&alir",
                  .button = {"exit!", "Terminar,Terminar la aplicación", 1000}}}},
      {.name = "m_results",
       .text = "Reportes",
       .button = {.picture = "report!", .text = "Reportes", .order = 800, .drops_down = true},
       .items = {{.name = "m_books",
                  .text = "Libros",
                  .items = {{.name = "m_diario",
                             .text = "Libro Diario",
                             .tag = "(empresa=s)",
                             .enabled = false,
                             .button = {"datawindow!", "Diario"}}}}}},
      {.name = "m_operate",
       .text = "Operar",
       .button = {"thunder16x16.png", "Operar", 1},
       .command = [] { operate(); }},
      {.name = "m_window",
       .text = "&Ventana",
       .items = {{.name = "m_layer", .text = "&Capas", .enabled = false}}},
      {.name = "m_help", .text = "A&yuda"}};
}

std::vector<MenuItem> sheet_menu() {
  auto menu = frame_menu();
  // Only the enabling changes. The item stays hidden, so Ctrl+F4 can work in a sheet although the
  // menu doesn't show the item. The spelling in capitals also checks that names ignore case.
  item_named(menu, "M_CLOSE").enabled = true;
  item_named(menu, "m_exit").button.shown = false;
  return menu;
}

class sheet : public Sheet {
  Q_OBJECT

 public:
  sheet() : Sheet("Hoja", 2926, 1732, sheet_menu()) {}
  // Makes on_closequery refuse. TearDown clears it, or the frame couldn't close.
  bool stays = false;

 public slots:
  void on_open() override { set_title(message().text != "" ? message().text : Text("Hoja")); }
  int on_closequery() override { return stays ? 1 : 0; }

 private:
  LineEdit sle_1{*this, "sle_1", {50, 50, 800, 84}};
};

// The user keeps this sheet open at the first signal to end the program. Then a second signal comes.
class sheet_with_changes : public Sheet {
  Q_OBJECT

 public:
  sheet_with_changes() : Sheet("Cambios", 1000, 1000, sheet_menu()) {}
  // Static, because the count is read after the sheet may have been deleted.
  static inline int asked = 0;

 public slots:
  int on_closequery() override {
    if (++asked > 1) return 0;
    // The second signal waits for the event loop, so it comes after this refusal has taken effect.
    // The next question is answered with 0, which lets the program end.
    QTimer::singleShot(0, [] { std::raise(SIGTERM); });
    return 1;
  }
};

// A window outside the frame.
class catalogue : public Window {
  Q_OBJECT

 public:
  catalogue() : Window(Kind::Popup, "Catálogo", 1000, 800) {}
};

class list : public catalogue {
  Q_OBJECT

 public:
  bool hides_for_sheets() const override { return true; }
};

// A sheet that shows a message while it opens, and is closed before the message.
class brief_sheet : public Sheet {
  Q_OBJECT

 public:
  brief_sheet() : Sheet("Breve", 1000, 1000, sheet_menu()) { ++living; }
  ~brief_sheet() override { --living; }
  // Counts the objects that exist, to show whether a closed sheet has really been destroyed or
  // only closed.
  static inline int living = 0;

 protected:
  // Runs an event loop inside the show event, as a message box would. The timer closes the sheet
  // there and lets the loop run 20 ms longer, time enough for a premature deletion to happen. The
  // sheet must outlive the loop, because its own show event is still on the stack.
  void showEvent(QShowEvent*) override {
    QEventLoop message;
    QTimer::singleShot(0, this, [&] {
      close_window();
      QTimer::singleShot(20, &message, &QEventLoop::quit);
    });
    message.exec();
    EXPECT_EQ(living, 1);
  }
};

class frame : public Frame {
  Q_OBJECT

 public:
  frame() : Frame("Marco", 5399, 2172, frame_menu()) {}
};

QStringList texts(const QList<QAction*>& actions) {
  QStringList texts;
  for (const QAction* action : actions) texts << action->text();
  return texts;
}

class Frames : public testing::Test {
 protected:
  void SetUp() override {
    Windows::add<sheet>();
    open_window<frame>();
    // The frame was opened last, so it is the last of all windows.
    frame_ = static_cast<Frame*>(Windows::all().back());
    closings = prints = 0;
  }
  void TearDown() override {
    // The cast holds only for sheets of the class sheet. A test in this fixture that opens another
    // kind must close it before it ends.
    for (Sheet* each : frame_->sheets()) static_cast<sheet*>(each)->stays = false;
    EXPECT_TRUE(frame_->close_window());
    // Outside a running event loop, processEvents leaves deferred deletions waiting. Sent here,
    // they can't reach into the next test.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  }
  sheet& open_sheet() {
    // The name was registered as sheet, so this also checks that case doesn't matter when a window
    // is looked up.
    EXPECT_EQ(frame_->open_sheet("SHEET"), 1);
    QCoreApplication::processEvents();
    return static_cast<sheet&>(*frame_->active_sheet());
  }
  // Presses Ctrl+Tab `tabs` times, or Ctrl+Shift+Tab if `tabs` is negative.
  Sheet* go_back(int tabs) {
    // Asks for the active window at each event, since an earlier key may have changed it.
    const auto send = [](bool press, Qt::Key key, Qt::KeyboardModifiers with = Qt::ControlModifier) {
      QTest::simulateEvent(QApplication::activeWindow(), press, key, with, {}, false);
      QCoreApplication::processEvents();
    };
    // Ctrl stays down over all the tabs and is released at the end. That makes it one walk through
    // the windows, in which those passed on the way don't count as used.
    send(true, Qt::Key_Control);
    for (; tabs > 0; --tabs) send(true, Qt::Key_Tab);
    // Qt reports Tab with Shift as a key of its own, Backtab.
    for (; tabs < 0; ++tabs) send(true, Qt::Key_Backtab, Qt::ControlModifier | Qt::ShiftModifier);
    send(false, Qt::Key_Control);
    return frame_->active_sheet();
  }

  Frame* frame_ = nullptr;
};

}  // namespace

// The tag is found whatever its case, inside "(empresa=s)" too, and three levels down. Items
// without a tag keep their state, so m_print still runs. choose refuses what is disabled as well
// as what is hidden.
TEST(Menus, enable_by_tag_at_every_depth) {
  Menu menu(frame_menu());
  menu.enable_tagged("EMPRESA=S", true);
  menu.enable_tagged("EMPRESA=N", false);
  EXPECT_TRUE(menu.is_enabled("m_diario"));
  EXPECT_FALSE(menu.is_enabled("m_restore"));
  EXPECT_TRUE(menu.is_enabled("m_print"));
  EXPECT_TRUE(menu.choose("m_print"));
  EXPECT_FALSE(menu.choose("m_restore"));
  EXPECT_FALSE(menu.choose("m_close")) << "what is hidden can't be pointed at";
}

TEST(Menus, pop_up_at_the_pointer_and_run_before_they_return) {
  int zoom = 100;
  Menu menu({{.name = "m_90", .text = "90%", .command = [&] { zoom = 90; }},
             {.name = "m_100", .text = "100%", .checked = true}});
  // Runs in place of the user while the menu is up. The command must have run by the time pop_up
  // returns, so zoom can be checked directly after it.
  unattended().at_menu = [](QMenu& menu) {
    EXPECT_FALSE(menu.actions()[0]->isChecked());
    EXPECT_TRUE(menu.actions()[1]->isChecked());
    menu.actions()[0]->trigger();
  };
  menu.pop_up();
  unattended() = {};
  EXPECT_EQ(zoom, 90);
}

TEST(Menus, answer_to_the_first_letters_of_their_items) {
  QString chosen;
  const auto item = [&](const char* text, bool enabled = true) {
    // chosen is captured by reference, but text by value, because the parameter is gone when the
    // command runs.
    return MenuItem{.name = text, .text = text, .enabled = enabled, .command = [&, text] { chosen = text; }};
  };
  MenuItem accounts = item("Cuentas");
  accounts.items = {item("Clases")};
  Menu menu({item("Usuarios"), accounts, item("Notas", false), item("Catálogo"), item("S&alir")});
  unattended().at_menu = [&](QMenu& shown) {
    shown.popup({});
    // "n" finds only a disabled item and does nothing. Two entries share the letter c, so it moves
    // between them without choosing: Cuentas, Catálogo, and Cuentas again. A letter with a single
    // match, like u, runs its item at once.
    QTest::keyClicks(&shown, "ncCc");
    EXPECT_EQ(shown.activeAction()->text(), "Cuentas");
    EXPECT_FALSE(shown.activeAction()->menu()->isVisible()) << "it would take the next letter";
    EXPECT_EQ(chosen, "");
    QTest::keyClicks(&shown, "u");
    // Empties chosen as it is read, so that the next check sees the effect of the next key alone.
    EXPECT_EQ(std::exchange(chosen, ""), "Usuarios");
    // In "S&alir" the marked letter counts, not the first one.
    QTest::keyClicks(&shown, "a");
    EXPECT_EQ(chosen, "S&alir");
  };
  menu.pop_up();
  // The hook refers to local variables of this test and mustn't outlive them.
  unattended() = {};
}

// The order numbers decide, not the places in the menu: 1 for Operar, 800 for Reportes, 1000 for
// Terminar. A comma in the text of a button separates its label from its tip; without one, the
// label serves as both. Diario belongs below its button, so it doesn't count among the three.
TEST(Menus, put_their_buttons_in_order) {
  const Menu menu(frame_menu());
  const ButtonBar bar(menu);
  QStringList buttons;
  for (const QToolButton* button : bar.findChildren<QToolButton*>())
    if (!button->text().isEmpty()) buttons << button->text() + "|" + button->toolTip();
  // Sorted because findChildren tells nothing about the order on the bar. That order is checked on
  // menu.buttons() below.
  std::ranges::sort(buttons);
  EXPECT_EQ(buttons, (QStringList{"Operar|Operar", "Reportes|Reportes", "Terminar|Terminar la aplicación"}));
  ASSERT_EQ(menu.buttons().size(), 3u);
  EXPECT_EQ(menu.buttons()[0].look.text, "Operar");
  ASSERT_EQ(menu.buttons()[1].below.size(), 1u);
  EXPECT_EQ(menu.buttons()[1].below[0].look.text, "Diario");
}

TEST(Menus, list_short_texts_below_a_button) {
  Menu menu(frame_menu());
  const ButtonBar bar(menu);
  const QAction* diary = bar.findChild<QMenu*>()->actions().value(0);
  EXPECT_EQ(diary->text(), "Diario");
  EXPECT_FALSE(diary->isEnabled());
  menu.enable_tagged("empresa=s", true);
  // The entry below the button follows its menu item even when that changes after the bar was
  // built.
  EXPECT_TRUE(diary->isEnabled());
}

TEST_F(Frames, show_the_menu_of_the_active_sheet) {
  const auto* bar = frame_->findChild<QMenuBar*>();
  const QStringList entries{"&Archivo", "Reportes", "Operar", "&Ventana", "A&yuda"};
  EXPECT_EQ(texts(bar->actions()), entries);
  // The first press comes while no sheet is open, so the frame's own menu, with m_close disabled,
  // has to answer.
  QTest::keyClick(frame_, Qt::Key_F4, Qt::ControlModifier);
  EXPECT_EQ(closings, 0) << "disabled in the frame's own menu";

  sheet& first = open_sheet();
  sheet& second = open_sheet();
  EXPECT_NE(&first, &second);
  EXPECT_EQ(texts(bar->actions()), entries);
  QTest::keyClick(frame_, Qt::Key_F4, Qt::ControlModifier);
  EXPECT_EQ(closings, 1) << "hidden, but enabled in a sheet's menu";
  // The frame and both sheets have an item with F12. If more than one were live, Qt would find the
  // key ambiguous and run none of them.
  QTest::keyClick(frame_, Qt::Key_F12);
  EXPECT_EQ(prints, 1) << "one menu answers, not three";

  // Counts the visible bars among those of the frame and its sheets; there may be one at most.
  const auto bars = [this] {
    int shown = 0;
    for (const ButtonBar* bar : frame_->findChildren<ButtonBar*>()) shown += bar->isVisible();
    return shown;
  };
  EXPECT_EQ(bars(), 1);
  frame_->show_bar(false);
  // The active menu changes while the bars are switched off. The bar of the next sheet mustn't
  // appear because of that.
  second.close_window();
  EXPECT_EQ(bars(), 0);
  frame_->show_bar(true);
  first.close_window();
  EXPECT_EQ(bars(), 1);
  QCoreApplication::processEvents();
  EXPECT_EQ(frame_->active_sheet(), nullptr);
  EXPECT_EQ(texts(bar->actions()), entries);
  // With the last sheet gone the frame's own menu is back, so the count stays at 1.
  QTest::keyClick(frame_, Qt::Key_F4, Qt::ControlModifier);
  EXPECT_EQ(closings, 1);
}

// On a slow desktop the frame keeps the focus behind a question, so Qt still finds the shortcuts of its menu.
TEST_F(Frames, have_no_keys_while_a_question_waits) {
  class Key : public QObject {
   public:
    using QObject::QObject;
    int pressed = 0;

   protected:
    // Takes shortcut events and counts them. One that is held back before it gets here leaves the
    // count as it was.
    bool event(QEvent* event) override { return event->type() == QEvent::Shortcut && ++pressed; }
  } key(frame_);
  const auto press = [&] {
    QShortcutEvent event(Qt::Key_F12, 0);
    QCoreApplication::sendEvent(&key, &event);
  };
  // The press happens while the question is open, which is the moment under test.
  unattended().at_window = [&](Window&) { return press(), false; };
  Windows::open("question", [] { return new Window(Window::Kind::Response, "", 1000, 1000); }, {});
  unattended() = {};
  EXPECT_EQ(key.pressed, 0);
  // The same press must arrive once the question has closed, which shows that the zero above
  // wasn't due to the way the event is sent.
  press();
  EXPECT_EQ(key.pressed, 1);
}

TEST_F(Frames, list_their_sheets) {
  sheet& first = open_sheet();
  // A single & would mark an access key in a menu, so the list has to double it to show it.
  open_sheet().set_title("Otra & más");
  QMenu* list = frame_->findChild<QMenuBar*>()->actions()[3]->menu();
  emit list->aboutToShow();
  // The second signal stands for opening the menu again: the list must be built anew, not added
  // to.
  emit list->aboutToShow();
  EXPECT_EQ(texts(list->actions()), (QStringList{"&Capas", "Hoja", "Otra && más"}));
  EXPECT_TRUE(list->actions()[2]->isChecked());
  list->actions()[1]->trigger();
  EXPECT_EQ(frame_->active_sheet(), &first);
}

// The frame keeps its sheets in the order of their use, newest first, and Ctrl+Tab walks along it.
// Closing or minimizing a sheet leads to the next in this order. Windows outside the frame take
// part in the same walk.
TEST_F(Frames, turn_to_the_sheet_that_was_used_last) {
  sheet &sale = open_sheet(), &purchase = open_sheet();
  open_sheet().close_window();
  EXPECT_EQ(frame_->active_sheet(), &purchase);

  sheet& report = open_sheet();
  // The order is now report, purchase, sale. One step goes to the purchase, the next walk's single
  // step returns to the report, and a step backwards wraps round to the sale.
  EXPECT_EQ(go_back(1), &purchase);
  EXPECT_EQ(go_back(1), &report);
  EXPECT_EQ(go_back(-1), &sale);
  sale.close_window();
  EXPECT_EQ(frame_->active_sheet(), &report) << "the purchase was only passed";

  report.parentWidget()->showMinimized();
  QCoreApplication::processEvents();
  EXPECT_EQ(frame_->active_sheet(), &purchase);
  // A minimized sheet is still reached, and is restored on arrival.
  EXPECT_EQ(go_back(1), &report);
  EXPECT_FALSE(report.parentWidget()->isMinimized());

  open_window<catalogue>();
  QCoreApplication::processEvents();
  // From the catalogue the order is catalogue, report, purchase, so two steps lead to the
  // purchase. That puts the catalogue second, and the next two steps pass it on the way to the
  // report.
  EXPECT_EQ(go_back(2), &purchase);
  EXPECT_EQ(Windows::active(), frame_);
  EXPECT_EQ(go_back(2), &report) << "past the catalogue";
  go_back(2);
  EXPECT_EQ(Windows::active()->title(), "Catálogo");
  Windows::open("list", [] { return new Window(Window::Kind::Popup, "Lista", 1000, 800); }, {});
  {
    // A plain widget that isn't a Window takes the activation and disappears again. This mustn't
    // count as use of the sheets behind it.
    QWidget file_dialog;
    file_dialog.show();
    QCoreApplication::processEvents();
  }
  Windows::all().back()->activateWindow();
  QCoreApplication::processEvents();
  go_back(1);
  EXPECT_EQ(Windows::active()->title(), "Catálogo") << "the sheets behind weren't used meanwhile";
  // The order is catalogue, list, report, purchase, so the step backwards reaches the purchase,
  // which lies in the frame.
  go_back(-1);
  EXPECT_EQ(Windows::active(), frame_) << "to the one that wasn't used for the longest time";
  go_back(1);
  Windows::all().back()->close_window();
  // The same keys that close a sheet close the catalogue here, and the frame takes over.
  QTest::keyClick(Windows::active(), Qt::Key_F4, Qt::ControlModifier);
  EXPECT_EQ(Windows::active(), frame_);
}

// Lists cover the sheets, so they are hidden while the user works in a sheet. But a list to which he changes
// from a sheet stays visible, because he wants to see both.
TEST_F(Frames, show_the_sheet_to_which_one_turns_from_a_list) {
  open_sheet();
  open_window<list>();
  Windows::open("another", [] { return new list; }, {});
  // Both lists were opened last, so they are the last two windows. The pointers stay good because
  // the lists are hidden, not closed.
  const std::vector<Window*> lists(Windows::all().end() - 2, Windows::all().end());
  const auto shown = [&] {
    QCoreApplication::processEvents();
    std::vector<int> shown;
    for (const Window* each : lists) shown.push_back(each->isVisible());
    return shown;
  };
  const std::vector<int> none{0, 0}, last{0, 1}, both{1, 1};
  EXPECT_EQ(shown(), both);
  sheet &purchase = open_sheet(), &report = open_sheet();
  EXPECT_EQ(shown(), none);
  EXPECT_EQ(Windows::active(), frame_);
  purchase.come_forward();
  purchase.close_window();
  EXPECT_EQ(shown(), none) << "the report was used later";
  EXPECT_EQ(Windows::active(), frame_);
  // The first sheet is still open, but the lists were used after it. So the turn goes to them and
  // not to that sheet.
  report.close_window();
  EXPECT_EQ(shown(), both);
  EXPECT_EQ(Windows::active(), lists.back());

  // The order is second list, first list, sheet, so two steps reach the sheet and both lists hide.
  go_back(2);
  EXPECT_EQ(shown(), none);
  EXPECT_EQ(Windows::active(), frame_);
  // The step from the sheet leads back to the second list alone. It now lies beside the sheet, and
  // neither the click into the frame nor a new sheet may hide it.
  go_back(1);
  EXPECT_EQ(shown(), last);
  QTest::mouseClick(frame_->windowHandle(), Qt::LeftButton, {}, frame_->rect().center());
  open_sheet();
  EXPECT_EQ(shown(), last) << "it lay beside the sheet";
}

// Text typed into the empty frame would be lost.
TEST_F(Frames, give_the_keyboard_to_a_catalogue_behind_the_last_sheet) {
  sheet &first = open_sheet(), &last = open_sheet();
  open_window<catalogue>();
  QCoreApplication::processEvents();
  // Using both sheets once more puts the catalogue behind them. Closing the last one therefore
  // leads to the first sheet, and only closing that one, too, leads to the catalogue.
  first.come_forward();
  last.come_forward();
  last.close_window();
  QCoreApplication::processEvents();
  EXPECT_EQ(Windows::active(), frame_);
  first.close_window();
  QCoreApplication::processEvents();
  EXPECT_EQ(Windows::active()->title(), "Catálogo");
}

// The frame's menu and buttons serve every window: a click there doesn't leave the catalogue.
TEST_F(Frames, leave_the_keyboard_to_the_catalogue_in_which_one_was_before_a_command) {
  open_sheet();
  open_window<catalogue>();
  QCoreApplication::processEvents();
  const auto open = [](Window::Kind kind) {
    Windows::open("another", [kind] { return new Window(kind, "Otra", 1000, 800); }, {});
  };
  // Closes the question as soon as it is up, or the command would wait for an answer.
  unattended().at_window = [](Window& window) { return window.close_window(); };
  // The command may do nothing, ask a question, or open a window that is closed further down. In
  // each case the keyboard must return to the catalogue.
  for (const auto& command : std::initializer_list<std::function<void()>>{
           [] {}, [&] { open(Window::Kind::Response); }, [&] { open(Window::Kind::Popup); }}) {
    operate = command;
    const auto buttons = frame_->findChildren<QToolButton*>();
    // The frame and its sheet each have a button with this text, but only the one on the visible
    // bar can be clicked.
    const auto* button = *std::ranges::find_if(
        buttons, [](auto* each) { return each->isVisible() && each->text() == "Operar"; });
    // Goes to the window handle, so Qt finds the widget below the pointer itself, as with a real
    // mouse.
    QTest::mouseClick(frame_->windowHandle(), Qt::LeftButton, {},
                      button->mapTo(frame_, button->rect().center()));
    QCoreApplication::processEvents();
    if (Windows::active()->title() == "Otra") Windows::active()->close_window();
    QCoreApplication::processEvents();
    EXPECT_EQ(Windows::active()->title(), "Catálogo");
  }
  // The last command refers to the local lambda open, so operate mustn't keep it.
  operate = [] {};
  unattended() = {};
}

// The frame's menu only gets letters that the catalogue doesn't use, also if they were typed ahead.
TEST_F(Frames, leave_a_catalogue_its_own_access_letters) {
  open_window<catalogue>();
  CommandButton button(*Windows::all().back(), "cb_add", "&Agregar", {0, 0, 402, 112});
  bool is_pressed = false;
  QObject::connect(&button, &CommandButton::clicked, [&] { is_pressed = true; });
  button.show();
  // Alt+A fits both "&Agregar" and the frame's "&Archivo". The key is queued instead of sent to a
  // widget, so the program itself has to find the right window for it.
  type_ahead({QEvent::KeyPress, Qt::Key_A, Qt::AltModifier, "a"});
  EXPECT_TRUE(QTest::qWaitFor([&] { return is_pressed; }, 1000));
}

// The help of a catalogue may stay open when the catalogue is closed. After Esc has closed the help, too,
// typed keys go to the frame.
TEST_F(Frames, have_the_keyboard_behind_a_window_whose_opener_has_gone) {
  open_window<catalogue>();
  Window* opener = Windows::all().back();
  Windows::open("help", [] { return new Window(Window::Kind::Popup, "Ayuda", 1000, 800); }, {});
  Window* help = Windows::all().back();
  QCoreApplication::processEvents();
  opener->close_window();
  EXPECT_EQ(Windows::active(), help);
  help->close_window();
  EXPECT_EQ(Windows::active(), frame_);
}

TEST_F(Frames, keep_a_sheet_until_it_is_shown_although_it_was_closed_meanwhile) {
  Windows::add<brief_sheet>();
  frame_->open_sheet("brief_sheet");
  // By now the show event has closed the sheet, so the frame no longer lists it. The object goes
  // only with the deferred deletion sent next.
  EXPECT_TRUE(frame_->sheets().empty());
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  EXPECT_EQ(brief_sheet::living, 0);
}

TEST_F(Frames, keep_a_sheet_as_large_as_their_area) {
  sheet& large = open_sheet();
  large.fill_frame();
  sheet& small = open_sheet();
  const QSize before = small.size();
  // Moving the bar changes the area for the sheets without resizing the frame. The two sizes after
  // it then try a smaller and a larger frame.
  frame_->set_bar_place(Frame::BarPlace::Left);
  QCoreApplication::processEvents();
  for (const QSize size : {QSize(900, 600), QSize(1300, 900)}) {
    frame_->showNormal();
    frame_->resize(size);
    QCoreApplication::processEvents();
    // The parent of a sheet is its holder with the title bar, and the parent of that is the area.
    // The filled holder must cover it exactly.
    EXPECT_EQ(large.parentWidget()->geometry(), large.parentWidget()->parentWidget()->rect());
  }
  EXPECT_EQ(small.size(), before);
}

TEST_F(Frames, keep_the_icon_of_a_sheet_above_those_that_fill_them) {
  QWidget& icon = *open_sheet().parentWidget();
  icon.showMinimized();
  QCoreApplication::processEvents();
  open_sheet().fill_frame();
  QCoreApplication::processEvents();
  // The filled sheet was opened later and covers the whole area. What childAt finds at a point on
  // the icon shows which of the two lies on top.
  EXPECT_EQ(icon.parentWidget()->childAt(icon.pos() + QPoint(30, 10)), &icon);
}

TEST_F(Frames, close_one_sheet_after_the_other_below_a_mouse_that_rests) {
  for (int i = 0; i < 3; ++i) open_sheet().fill_frame();
  const QWidget& holder = *frame_->active_sheet()->parentWidget();
  // Taken once, from the sheet on top, 14 pixels from its right edge and 12 below its top. The
  // sheets fill the same area, so the next close box must lie below the same point.
  const QPoint close_box = holder.mapTo(frame_, QPoint(holder.width() - 14, 12));
  // left is lowered before the body runs, so it is 2, 1 and 0: the number of sheets that must
  // remain after each click.
  for (std::size_t left = 3; left-- > 0;) {
    QTest::mouseClick(frame_->windowHandle(), Qt::LeftButton, {}, close_box);
    EXPECT_EQ(frame_->sheets().size(), left);
  }
}

// While the pointer is on a button, the status line explains this button. A hint that is set meanwhile
// appears afterwards.
TEST_F(Frames, show_a_hint_only_while_there_is_no_status) {
  frame_->set_status("Cambiar empresa");
  frame_->set_hint("Elija su empresa");
  const auto* hint = frame_->findChild<QStatusBar*>()->findChild<QLabel*>();
  frame_->set_status("");
  EXPECT_TRUE(hint->isVisible());
  frame_->set_status("Exportar");
  // Gives a delayed update the chance to bring the hint back; it must stay hidden then, too.
  for (int turn = 0; turn < 3; ++turn) QCoreApplication::processEvents();
  EXPECT_FALSE(hint->isVisible());
}

TEST_F(Frames, close_with_all_their_windows_or_with_none) {
  open_sheet();
  sheet& stubborn = open_sheet();
  stubborn.stays = true;
  // The first sheet would agree to close, but one refusal keeps both open. TearDown clears the
  // refusal, so the frame can close there.
  EXPECT_FALSE(frame_->close_window());
  EXPECT_EQ(frame_->sheets().size(), 2u);
  EXPECT_EQ(frame_->open_sheet("no_such_window"), -1);
}

TEST(Signals, close_the_frame_unless_a_sheet_stays) {
  Windows::add<sheet_with_changes>();
  open_window<frame>();
  // The frame may be deleted while the loop runs, and QPointer then becomes null instead of
  // dangling.
  const QPointer<Window> open = Windows::all().back();
  EXPECT_EQ(static_cast<Frame&>(*open).open_sheet("sheet_with_changes"), 1);
  close_at_signals();
  // Raised from within the loop: the first signal is refused by the sheet, which sends the second,
  // and that one ends exec with 0. So the sheet is asked twice.
  QTimer::singleShot(0, [] { std::raise(SIGTERM); });
  EXPECT_EQ(QApplication::exec(), 0);
  EXPECT_EQ(sheet_with_changes::asked, 2);
  EXPECT_TRUE(!open || open->is_closed());
  // Puts the default handling back, so that a signal ends the test program again.
  for (const int signal : {SIGTERM, SIGHUP, SIGINT}) std::signal(signal, SIG_DFL);
}

#include "menus.moc"
