// Puts the sheets into the frame's area, and shows the menu and the buttons of the active one.
#include "runtime/window/frame.h"

#include <QActionGroup>
#include <QApplication>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QResizeEvent>
#include <QSessionManager>
#include <QStatusBar>
#include <QVBoxLayout>
#include <QWindow>
#include <algorithm>
#include <ranges>

#include "runtime/window/control.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/front.h"
#include "runtime/window/keys.h"
#include "runtime/window/progress.h"
#include "runtime/window/used.h"

static QMdiSubWindow* holder_of(const Sheet& sheet) {
  return qobject_cast<QMdiSubWindow*>(sheet.parentWidget());
}

namespace {

// The window around a sheet. The buttons in its title bar react only after the mouse has moved over them. A
// user who closes one sheet after another doesn't move the mouse, so each press first simulates a move.
class Holder : public QMdiSubWindow {
 protected:
  void mousePressEvent(QMouseEvent* press) override {
    QMouseEvent move(QEvent::MouseMove, press->position(), press->globalPosition(), Qt::NoButton,
                     Qt::NoButton, press->modifiers());
    mouseMoveEvent(&move);
    QMdiSubWindow::mousePressEvent(press);
  }
};

// Returns the pop-up windows that are hidden when a sheet comes to the front, because they would cover it:
// those used since the user was last in a sheet. Older ones stay where he has left them. So do help and
// calculators, which are useful beside a sheet (hides_for_sheets()).
std::vector<QPointer<Window>> in_the_way(const auto& used) {
  std::vector<QPointer<Window>> lists;
  for (QWidget* each : used) {
    auto* window = qobject_cast<Window*>(each);
    if (window && window->kind() == Window::Kind::Sheet) break;
    if (window && window->kind() == Window::Kind::Popup && window->isVisible() && !window->isMinimized() &&
        window->hides_for_sheets())
      // The windows are hidden in the order of `lists`. Hiding a window counts as using it, so the window
      // used last must come last.
      lists.insert(lists.begin(), window);
  }
  return lists;
}

void step_aside(const std::vector<QPointer<Window>>& lists, Sheet& sheet) {
  for (const QPointer<Window>& list : lists)
    if (list && !sheet.is_closed()) list->hide_for(sheet);
}

// Shows a window without giving it the keyboard. Without the property set here, the desktop would give it the
// keyboard, perhaps late. Qt itself sets the property only when it creates a window.
void show_without_keyboard(Window& list) {
  list.windowHandle()->setProperty("_q_showWithoutActivating", true);
  list.show();
  list.windowHandle()->setProperty("_q_showWithoutActivating", false);
}

}  // namespace

// ---- Sheet

Sheet::Sheet(const Text& title, int width, int height, const std::vector<MenuItem>& menu)
    : Window(Kind::Sheet, title, width, height), menu_(menu) {}

void Sheet::fill_frame() {
  fills_ = true;
  if (QWidget* frame = parentWidget()) frame->setGeometry(frame->parentWidget()->rect());
}

void Sheet::come_forward() {
  QMdiSubWindow* holder = holder_of(*this);
  if (!holder) return;
  const std::vector<QPointer<Window>> lists = in_the_way(used_windows());
  if (holder->isMinimized()) holder->showNormal();
  holder->mdiArea()->setActiveSubWindow(holder);
  use_window(*this);
  step_aside(lists, *this);
  if (auto* frame = qobject_cast<Frame*>(window()); frame && !frame->isActiveWindow()) frame->come_forward();
}

// Remembers which control has the focus. When a minimised sheet is shown again, Qt would give the focus to
// the first button, where Enter saves an incomplete entry.
void Sheet::hideEvent(QHideEvent* event) {
  Window::hideEvent(event);
  // Qt sends two hide events when a sheet is minimised. The second one is ignored, because Qt has already
  // moved the focus to the first button by then.
  if (had_keyboard_) return;
  had_keyboard_ = focusWidget();
  while (had_keyboard_ && !dynamic_cast<EventSource*>(had_keyboard_.data()))
    had_keyboard_ = had_keyboard_->parentWidget();
}

void Sheet::showEvent(QShowEvent* event) {
  Window::showEvent(event);
  if (had_keyboard_) had_keyboard_->setFocus(Qt::OtherFocusReason);
  had_keyboard_ = nullptr;
}

// ---- Frame

namespace {

// Closes the frame without asking the user when his desktop session ends: nobody could answer, and a program
// that stays open is killed.
class EndOfSession : public QObject {
 public:
  EndOfSession(Frame& frame, std::function<void()> close)
      : QObject(&frame), frame_(frame), close_(std::move(close)) {
    qApp->installEventFilter(this);
  }
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() != QEvent::Quit || frame_.is_closed()) return false;
    close_();
    QCoreApplication::exit();  // also ends the event loop of an open question
    return true;
  }

 private:
  Frame& frame_;
  std::function<void()> close_;
};

}  // namespace

Frame::Frame(const Text& title, int width, int height, const std::vector<MenuItem>& menu)
    : Window(Kind::Main, title, width, height,
             TitleBar | CloseBox | MinimiseBox | MaximiseBox | Sizable | Centred | Maximised),
      menu_(menu) {
  auto* whole = new QVBoxLayout(this);
  whole->setContentsMargins(0, 0, 0, 0);
  whole->addWidget(&shell_);
  shell_.setWindowFlags(Qt::Widget);
  shell_.setCentralWidget(&area_);
  shell_.setContextMenuPolicy(Qt::NoContextMenu);
  shell_.statusBar()->setSizeGripEnabled(false);
  shell_.statusBar()->addWidget(&hint_);
  // Reserves the height of a line of text. If the status bar had to grow for the first hint, Qt would draw
  // the hint and the bar's other texts over each other.
  hint_.setMinimumHeight(QLabel("X").sizeHint().height());
  // Beside the hint (see set_hint()), the status bar shows the help of the field that has the cursor.
  auto* tip = new QLabel;
  QStatusBar* status = shell_.statusBar();
  status->addWidget(tip, 1);
  // A long text is cut, and doesn't widen the frame.
  tip->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
  connect(qApp, &QApplication::focusChanged, tip, [tip, status](QWidget*, QWidget* field) {
    tip->setText(field ? field->accessibleDescription() : QString());
    // Removes the help of the button under the mouse, which would hide the field's help.
    if (!tip->text().isEmpty()) status->clearMessage();
  });
  shell_.addToolBar(Qt::TopToolBarArea, &buttons_);
  buttons_.show();
  area_.setHorizontalScrollBarPolicy(Qt::ScrollBarAsNeeded);
  area_.setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);

  area_.viewport()->installEventFilter(this);

  // Alt+- opens the window menu of the active sheet, to close it by keyboard.
  connect(new QShortcut(Qt::ALT | Qt::Key_Minus, &shell_), &QShortcut::activated, this, [this] {
    if (QMdiSubWindow* sheet = area_.currentSubWindow()) sheet->showSystemMenu();
  });

  for (const auto& [keys, sheets] :
       {std::pair(Qt::CTRL | Qt::Key_Tab, 1), {Qt::CTRL | Qt::SHIFT | Qt::Key_Tab, -1}})
    connect(new QShortcut(keys, &shell_), &QShortcut::activated, this, [this, sheets] { pass(sheets); });

  connect(qGuiApp, &QGuiApplication::focusWindowChanged, &area_, [this](QWindow* window) {
    if (!window) stay();
  });

  connect(qGuiApp, &QGuiApplication::commitDataRequest, this, &Frame::leave_session);
  new EndOfSession(*this, [this] { close_now(nullptr); });

  list_sheets_in(menu_);
  show_menu_of(nullptr);
  // When the user turns to a window outside the frame, Qt reports that no sheet is active. Then the menu of
  // the last sheet stays.
  connect(&area_, &QMdiArea::subWindowActivated, this, [this](QMdiSubWindow* sheet) {
    if (!sheet) return;
    // After this event, Qt puts the active sheet above the minimised sheets. These must stay visible, so the
    // posted function raises them again.
    post(area_, [this] {
      for (QMdiSubWindow* each : area_.subWindowList())
        if (each->isMinimized()) each->raise();
    });
    if (front_window() == this) use_window(*active_sheet());
    show_menu_of(active_sheet());
  });
}

bool Frame::eventFilter(QObject* receiver, QEvent* event) {
  if (!passed_.empty() && event->type() == QEvent::KeyRelease && receiver->isWidgetType() &&
      static_cast<QKeyEvent*>(event)->key() == Qt::Key_Control) {
    const QPointer<Window> chosen = used().front();
    chosen->come_forward();  // restores the window if it is minimised
    if (auto* sheet = qobject_cast<Sheet*>(chosen)) step_aside(in_the_way(passed_), *sheet);
    stay();
  }
  // Sheets that fill the whole area are resized with it.
  if (event->type() == QEvent::Resize && receiver == area_.viewport()) {
    const QSize before = static_cast<QResizeEvent*>(event)->oldSize();
    for (QMdiSubWindow* holder : area_.subWindowList())
      if (holder->geometry() == QRect({}, before)) holder->resize(area_.viewport()->size());
  }
  return Window::eventFilter(receiver, event);
}

// Takes the focus from the menu bar when a command opens another window. Otherwise the menu bar would have
// the focus when the user returns to the frame, and letters would open menus.
void Frame::changeEvent(QEvent* event) {
  if (event->type() == QEvent::ActivationChange && !isActiveWindow()) shell_.menuBar()->clearFocus();
  Window::changeEvent(event);
}

int Frame::open_sheet(const Name& class_name, const Message& message) {
  auto* sheet = qobject_cast<Sheet*>(Windows::prepare(class_name, message));
  if (!sheet) return -1;
  const std::vector<QPointer<Window>> lists = in_the_way(used_windows());
  add(*sheet);
  step_aside(lists, *sheet);
  return 1;
}

void Frame::add(Sheet& sheet) {
  sheets_.push_back(&sheet);
  sheet.buttons_ = new ButtonBar(sheet.menu_);
  list_sheets_in(sheet.menu_);
  connect(&sheet, &Window::closed, this, [this, &sheet] { remove(sheet); });
  show_menu_of(&sheet);
  shell_.layout()->activate();  // the new button bar may leave less room for the sheet

  const QSize inner = sheet.size();
  auto* holder = new Holder;
  holder->setWidget(&sheet);
  holder->setWindowIcon(sheet.windowIcon());
  for (QAction* action : holder->systemMenu()->actions()) {
    action->setShortcut({});  // the program's own menu uses these keys
    if (action->isCheckable()) holder->systemMenu()->removeAction(action);  // removes "Stay on Top"
  }
  connect(holder, &QMdiSubWindow::windowStateChanged, this,
          [this, holder](Qt::WindowStates before, Qt::WindowStates now) {
            if (now & ~before & Qt::WindowMinimized) post(*holder, [this] { activate_last_used(); });
          });
  use_window(sheet);
  area_.addSubWindow(holder);
  holder->resize(inner + (holder->size() - holder->contentsRect().size()));
  if (sheet.fills_) sheet.fill_frame();
  // When the new sheet appears, the former sheet may refuse its typed text with a message. If the user closes
  // the new sheet meanwhile, `until_shown` keeps the new sheet from being destroyed.
  const Running until_shown(&sheet);
  sheet.show();
  holder->show();
  if (sheet.is_closed()) holder->hide();
}

void Frame::remove(Sheet& sheet) {
  std::erase(sheets_, &sheet);
  if (QMdiSubWindow* holder = holder_of(sheet)) {
    holder->hide();
    activate_last_used();  // Qt would activate the sheet that was opened first
    area_.removeSubWindow(holder);
    holder->setWidget(nullptr);  // the sheet is destroyed later: its functions may still be running
    connect(&sheet, &QObject::destroyed, holder, &QObject::deleteLater);
  }
  show_menu_of(active_sheet());
  sheet.menu_.enable_keys_in(nullptr);
  delete sheet.buttons_;
}

// Returns the sheets and the pop-up windows, the last used first. If there are no sheets, the frame itself
// comes last.
std::vector<QPointer<Window>> Frame::used() {
  std::vector<QPointer<Window>> windows;
  for (QWidget* each : used_windows())
    if (auto* window = qobject_cast<Window*>(each); window && !window->is_closed())
      if (window->kind() == Kind::Popup || std::ranges::count(sheets_, window)) windows.emplace_back(window);
  if (sheets_.empty() || windows.empty()) windows.emplace_back(this);
  return windows;
}

// Prefers windows that aren't minimised. Qt would leave the focus in a minimised sheet or in the empty frame,
// where typed text is lost.
void Frame::activate_last_used() {
  std::vector<QPointer<Window>> windows = used();
  std::ranges::stable_partition(windows, [](const Window* window) {
    const auto* sheet = qobject_cast<const Sheet*>(window);
    return sheet ? !holder_of(*sheet)->isMinimized() : !window->isMinimized();
  });
  const auto sheet = std::ranges::find_if(windows, [](Window* each) { return qobject_cast<Sheet*>(each); });
  if (front_window() == this && sheet != windows.begin()) {
    for (const QPointer<Window>& each : std::ranges::subrange(windows.begin(), sheet) | std::views::reverse)
      if (each->isHidden()) show_without_keyboard(*each);
    windows.front()->come_forward();
  }
  if (sheet != windows.end()) area_.setActiveSubWindow(holder_of(static_cast<Sheet&>(**sheet)));
}

// Goes to the window used before the current one, and with each further Tab to the one before that. Only the
// window at which the user releases Ctrl counts as used. Qt's own Ctrl+Tab would count several quick Tabs as
// one, and follow another order after slow Tabs.
void Frame::pass(int windows) {
  if (asking_window()) return;
  if (passed_.empty()) {
    use_window(*front_window());
    passed_ = used();
    qApp->installEventFilter(this);
  }
  std::erase_if(passed_, [](const QPointer<Window>& window) { return !window || window->is_closed(); });
  const int count = int(passed_.size());
  if (count == 0) return;
  const int place = int(std::ranges::find(passed_, used().front()) - passed_.begin());
  Window& next = *passed_[std::size_t((place + windows + count) % count)];
  auto* whole = qobject_cast<Window*>(next.window());
  if (whole != Windows::active()) whole->come_forward();
  if (auto* sheet = qobject_cast<Sheet*>(&next)) area_.setActiveSubWindow(holder_of(*sheet));
}

void Frame::stay() {
  if (passed_.empty()) return;
  qApp->removeEventFilter(this);
  passed_.emplace(passed_.begin(), used().front());
  for (const QPointer<Window>& window : passed_ | std::views::reverse)
    if (window) use_window(*window);
  passed_.clear();
}

bool Frame::handle_key_from_other_window(int menu_key) {
  constexpr int tab = Key::WithCtrl + Key::Tab, tab_back = Key::WithShift + tab;
  if (menu_key != tab && menu_key != tab_back) return menu_.handle_key_from_other_window(menu_key);
  pass(menu_key == tab ? 1 : -1);
  return true;
}

Sheet* Frame::active_sheet() const {
  const QMdiSubWindow* holder = area_.currentSubWindow();
  return holder ? qobject_cast<Sheet*>(holder->widget()) : nullptr;
}

std::vector<Menu*> Frame::menus() {
  std::vector<Menu*> menus{&menu_};
  for (Sheet* sheet : sheets_) menus.push_back(&sheet->menu_);
  return menus;
}

void Frame::set_hint(const Text& text) {
  const bool is_there = text != "";
  hint_.setText(text.text());
  // Aligns the hint in the status bar with the first letter of the menu bar. A gap separates the hint from
  // the help of the current field, so that the two don't read as one sentence.
  hint_.setIndent(is_there ? 4 : 0);
  hint_.setContentsMargins(0, 0, is_there ? 24 : 0, 0);
}

void Frame::set_status(const Text& text) {
  shell_.statusBar()->showMessage(text.text());
  shell_.statusBar()->repaint();
}

void Frame::show_menu_of(Sheet* sheet) {
  Menu& next = sheet ? sheet->menu_ : menu_;
  for (Menu* menu : menus()) menu->enable_keys_in(menu == &next ? &shell_ : nullptr);
  if (ButtonBar& buttons = sheet ? *sheet->buttons_ : buttons_; &buttons != shown_) show_buttons(buttons);
  // All menus share one menu bar: if it were replaced, Qt would delete it with all its contents.
  shell_.menuBar()->clear();
  shell_.menuBar()->addActions(next.top());
  if (opened_) on_activate();
}

// Lists the open sheets at the end of the menu "Ventana", which is the last but one.
void Frame::list_sheets_in(Menu& menu) {
  const QList<QAction*> top = menu.top();
  QMenu* list = top.size() > 1 ? top[top.size() - 2]->menu() : nullptr;
  if (!list) return;
  auto* entries = new QActionGroup(list);
  connect(list, &QMenu::aboutToShow, this, [this, list, entries] {
    for (QAction* entry : entries->actions()) delete entry;
    for (Sheet* sheet : sheets_) {
      QAction* entry = list->addAction(sheet->title().text().replace(u'&', "&&"));
      entry->setCheckable(true);
      entry->setChecked(sheet == active_sheet());
      entries->addAction(entry);
      connect(entry, &QAction::triggered, sheet, &Sheet::come_forward);
    }
  });
}

// ---- closing

namespace {

// All windows except the frame and those that wait for an answer.
std::vector<QPointer<Window>> others(const Window* frame) {
  std::vector<QPointer<Window>> windows;
  for (Window* window : Windows::all())
    if (window != frame && window->kind() != Window::Kind::Response) windows.emplace_back(window);
  return windows;
}

// Whether the user has changed something in this window. Reports and messages don't count, because the
// program fills them.
bool has_changes(const Window* window) {
  if (!window->takes_text()) return false;
  return std::ranges::any_of(window->findChildren<DataWindow*>(), [](const DataWindow* each) {
    const Definition::Kind kind = each->definition().kind;
    const bool is_report = kind == Definition::Kind::Report || kind == Definition::Kind::Crosstab;
    return !is_report && (each->is_typing() || each->modified_count() + each->deleted_count() > 0);
  });
}

}  // namespace

bool Frame::may_close() { return Window::may_close() && others_may_close(); }

// Asks all other windows whether they may close. When a sheet comes to the front to ask the user, the pop-up
// windows that cover it are hidden. If a window refuses to close, they are shown again.
bool Frame::others_may_close() {
  std::vector<QPointer<Window>> in_view = used();
  std::erase_if(in_view, [](const Window* each) { return each->isHidden(); });
  for (const QPointer<Window>& window : others(this)) {
    if (!window || window->is_closed() || window->may_close()) continue;
    for (const QPointer<Window>& each : used() | std::views::reverse)
      if (each->isHidden() && std::ranges::count(in_view, each)) show_without_keyboard(*each);
    return false;
  }
  return true;
}

// The user logs out. The frame asks him only about unsaved work, and closes no window, because another
// program may still cancel the logout. If a question is already open, the frame can't ask another one, so
// unsaved or running work cancels the logout.
void Frame::leave_session(QSessionManager& session) {
  // The desktop mustn't start the program at the next login, because it wouldn't find the program's folder.
  session.setRestartHint(QSessionManager::RestartNever);
  if (session.allowsInteraction() && !may_leave()) session.cancel();
}

bool Frame::may_leave() {
  QWidget* question = asking_window();
  if (!question) return others_may_close();
  if (!Progress::is_any() && (!holds_work() || std::ranges::none_of(Windows::all(), has_changes)))
    return true;
  question->activateWindow();
  return false;
}

void Frame::leave() {
  post(*this, [this] {  // waits until the current work has ended
    if (may_leave()) QCoreApplication::quit();
  });
}

void Frame::close_now(const Message* answer) {
  std::vector<QPointer<Window>> windows = others(this);
  // Windows outside the frame close before the sheets. Otherwise they would come to the front after the last
  // sheet has closed.
  std::ranges::stable_partition(windows, [](const Window* each) { return each->kind() != Kind::Sheet; });
  for (const QPointer<Window>& window : windows)
    if (window) window->close_now(nullptr);
  Window::close_now(answer);
  QCoreApplication::quit();
}

// ---- arranging

void Frame::arrange(Arrangement arrangement) {
  if (arrangement == Arrangement::Cascade) return area_.cascadeSubWindows();

  QList<QMdiSubWindow*> shown, icons;
  for (QMdiSubWindow* holder : area_.subWindowList()) (holder->isMinimized() ? icons : shown) << holder;
  const QRect room = area_.viewport()->rect();
  if (arrangement == Arrangement::Icons) {
    int x = 0;
    for (QMdiSubWindow* icon : icons) {
      icon->move(x, room.height() - icon->height());
      x += icon->width();
    }
    return;
  }
  const int count = std::max(1, int(shown.size()));
  for (int i = 0; i < shown.size(); ++i) {
    shown[i]->showNormal();
    const int left = room.width() * i / count, right = room.width() * (i + 1) / count;
    const int top = room.height() * i / count, bottom = room.height() * (i + 1) / count;
    if (arrangement == Arrangement::SideBySide) shown[i]->setGeometry(left, 0, right - left, room.height());
    if (arrangement == Arrangement::OneAboveTheOther)
      shown[i]->setGeometry(0, top, room.width(), bottom - top);
    if (arrangement == Arrangement::Layers) shown[i]->setGeometry(room);
  }
}

// ---- the button bar

void Frame::set_bar_place(BarPlace place) {
  bar_place_ = place;
  show_buttons(*shown_);
}

void Frame::show_buttons(ButtonBar& bar) {
  const bool shown = is_bar_shown();
  const QPoint corner = shown_->isWindow() ? shown_->pos() : mapToGlobal(QPoint(60, 120));
  shell_.removeToolBar(shown_);
  shown_->hide();
  shown_ = &bar;
  if (bar_place_ == BarPlace::Floating) {
    // After a click on the floating bar, the user goes on typing in his window, not in the bar.
    bar.setParent(this, Qt::Tool | Qt::WindowDoesNotAcceptFocus);
    bar.setOrientation(Qt::Horizontal);
    bar.move(corner);
    bar.resize(bar.sizeHint());
  } else {
    static constexpr Qt::ToolBarArea areas[] = {Qt::LeftToolBarArea, Qt::TopToolBarArea, Qt::RightToolBarArea,
                                                Qt::BottomToolBarArea};
    shell_.addToolBar(areas[int(bar_place_)], &bar);
  }
  bar.setVisible(shown);
}
