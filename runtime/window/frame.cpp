// Puts the sheets into the area, and shows the menu and the buttons of the active one.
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

// A title's buttons learn only from a move that the mouse is over them, and who closes one sheet after the
// other doesn't move it.
class Holder : public QMdiSubWindow {
 protected:
  void mousePressEvent(QMouseEvent* press) override {
    QMouseEvent move(QEvent::MouseMove, press->position(), press->globalPosition(), Qt::NoButton,
                     Qt::NoButton, press->modifiers());
    mouseMoveEvent(&move);
    QMdiSubWindow::mousePressEvent(press);
  }
};

// The lists that were used since the last sheet, and lie over the frame. Who was in a sheet has his others
// where he wants them; help and calculators serve beside a sheet, too, and don't say that they give way.
std::vector<QPointer<Window>> in_the_way(const auto& used) {
  std::vector<QPointer<Window>> lists;
  for (QWidget* each : used) {
    auto* window = qobject_cast<Window*>(each);
    if (window && window->kind() == Window::Kind::Sheet) break;
    if (window && window->kind() == Window::Kind::Popup && window->isVisible() && !window->isMinimized() &&
        window->gives_way())
      lists.insert(lists.begin(), window);  // the last one keeps its place before the others
  }
  return lists;
}

void step_aside(const std::vector<QPointer<Window>>& lists, Sheet& sheet) {
  for (const QPointer<Window>& list : lists)
    if (list && !sheet.is_closed()) list->give_way_to(sheet);
}

// Desktops give it to whatever is shown, however late. Qt reads its attribute for this only when it makes a
// window.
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

// Qt would give the keyboard to the first button, where Enter saves what isn't complete.
void Sheet::hideEvent(QHideEvent* event) {
  Window::hideEvent(event);
  if (had_keyboard_) return;  // Qt tells it once more when the button has it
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

// When the desktop goes nobody can answer any more, and who doesn't leave is killed.
class EndOfSession : public QObject {
 public:
  EndOfSession(Frame& frame, std::function<void()> close)
      : QObject(&frame), frame_(frame), close_(std::move(close)) {
    qApp->installEventFilter(this);
  }
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() != QEvent::Quit || frame_.is_closed()) return false;
    close_();
    QCoreApplication::exit();  // also where a question is open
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
  // As high as with a text: a bar that grows shows the hint through whatever else it says.
  hint_.setMinimumHeight(QLabel("X").sizeHint().height());
  // Beside it, what the field with the cursor offers.
  auto* tip = new QLabel;
  QStatusBar* status = shell_.statusBar();
  status->addWidget(tip, 1);
  // A long one is cut, and doesn't widen the frame.
  tip->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
  connect(qApp, &QApplication::focusChanged, tip, [tip, status](QWidget*, QWidget* field) {
    tip->setText(field ? field->accessibleDescription() : QString());
    if (!tip->text().isEmpty()) status->clearMessage();  // of the button that the pointer has rested on since
  });
  shell_.addToolBar(Qt::TopToolBarArea, &buttons_);
  buttons_.show();
  area_.setHorizontalScrollBarPolicy(Qt::ScrollBarAsNeeded);
  area_.setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);

  area_.viewport()->installEventFilter(this);

  // The control menu of the active sheet, with which it is closed from the keyboard.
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
  // No sheet is active while another window is: its menu stays.
  connect(&area_, &QMdiArea::subWindowActivated, this, [this](QMdiSubWindow* sheet) {
    if (!sheet) return;
    post(area_, [this] {  // Qt raises the sheet behind this event, also over the icons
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
    chosen->come_forward();  // it may be an icon
    if (auto* sheet = qobject_cast<Sheet*>(chosen)) step_aside(in_the_way(passed_), *sheet);
    stay();
  }
  // Sheets that take the whole area go on doing so when it changes.
  if (event->type() == QEvent::Resize && receiver == area_.viewport()) {
    const QSize before = static_cast<QResizeEvent*>(event)->oldSize();
    for (QMdiSubWindow* holder : area_.subWindowList())
      if (holder->geometry() == QRect({}, before)) holder->resize(area_.viewport()->size());
  }
  return Window::eventFilter(receiver, event);
}

// Behind a command that was chosen with keys the menu bar would have them again, and letters open its menus.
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
  shell_.layout()->activate();  // the area is as large as it stays

  const QSize inner = sheet.size();
  auto* holder = new Holder;
  holder->setWidget(&sheet);
  for (QAction* action : holder->systemMenu()->actions()) {
    action->setShortcut({});  // its keys belong to the program's own menu
    if (action->isCheckable()) holder->systemMenu()->removeAction(action);  // "stay on top"
  }
  connect(holder, &QMdiSubWindow::windowStateChanged, this,
          [this, holder](Qt::WindowStates before, Qt::WindowStates now) {
            if (now & ~before & Qt::WindowMinimized) post(*holder, [this] { activate_last_used(); });
          });
  use_window(sheet);
  area_.addSubWindow(holder);
  holder->resize(inner + (holder->size() - holder->contentsRect().size()));
  if (sheet.fills_) sheet.fill_frame();
  // The sheet in front may refuse now what was typed there. Before its message is read, the user may have
  // closed this one.
  const Running until_shown(&sheet);
  sheet.show();
  holder->show();
  if (sheet.is_closed()) holder->hide();
}

void Frame::remove(Sheet& sheet) {
  std::erase(sheets_, &sheet);
  if (QMdiSubWindow* holder = holder_of(sheet)) {
    holder->hide();
    activate_last_used();  // Qt would turn to the one that was opened first
    area_.removeSubWindow(holder);
    holder->setWidget(nullptr);  // the sheet may still be at work and goes on its own
    connect(&sheet, &QObject::destroyed, holder, &QObject::deleteLater);
  }
  show_menu_of(active_sheet());
  sheet.menu_.listen_in(nullptr);
  delete sheet.buttons_;
}

// Its sheets and the windows beside it, the last one first; the empty frame behind them.
std::vector<QPointer<Window>> Frame::used() {
  std::vector<QPointer<Window>> windows;
  for (QWidget* each : used_windows())
    if (auto* window = qobject_cast<Window*>(each); window && !window->is_closed())
      if (window->kind() == Kind::Popup || std::ranges::count(sheets_, window)) windows.emplace_back(window);
  if (sheets_.empty() || windows.empty()) windows.emplace_back(this);
  return windows;
}

// Qt would leave the keyboard to an icon, and what is typed for the sheet in view would be lost. In the empty
// frame it would be lost, too.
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

// Back to the window that was used before this one, with each further Tab to the one before that. Only that
// at which Ctrl is let go has been used. Qt counts several quick Tabs as one, and slow ones in another order.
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

// What is pressed in the windows beside the frame.
bool Frame::answer_from_elsewhere(int menu_key) {
  constexpr int tab = Key::WithCtrl + Key::Tab, tab_back = Key::WithShift + tab;
  if (menu_key != tab && menu_key != tab_back) return menu_.answer_from_elsewhere(menu_key);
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
  // Below the menu bar's first letter, where else the field's tip begins; and apart from it, not one
  // sentence.
  hint_.setIndent(is_there ? 4 : 0);
  hint_.setContentsMargins(0, 0, is_there ? 24 : 0, 0);
}

void Frame::set_status(const Text& text) {
  shell_.statusBar()->showMessage(text.text());
  shell_.statusBar()->repaint();
}

void Frame::show_menu_of(Sheet* sheet) {
  Menu& next = sheet ? sheet->menu_ : menu_;
  for (Menu* menu : menus()) menu->listen_in(menu == &next ? &shell_ : nullptr);
  if (ButtonBar& buttons = sheet ? *sheet->buttons_ : buttons_; &buttons != shown_) show_buttons(buttons);
  // One bar for all menus: Qt deletes a bar that is replaced, with everything that hangs on it.
  shell_.menuBar()->clear();
  shell_.menuBar()->addActions(next.top());
  if (opened_) on_activate();
}

// The open sheets stand at the end of the last entry but one of the menu bar.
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

// All but the frame itself and what waits for an answer.
std::vector<QPointer<Window>> others(const Window* frame) {
  std::vector<QPointer<Window>> windows;
  for (Window* window : Windows::all())
    if (window != frame && window->kind() != Window::Kind::Response) windows.emplace_back(window);
  return windows;
}

// By its user: what a report lacks and what a message says the program fills in.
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

// What has stepped aside for a question comes back when that keeps the program open.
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

// The frame's own question has been answered: only unsaved work asks. The session may go on, since other
// programs ask, too: all windows stay until it ends. While a question is open no other one can be answered.
void Frame::leave_session(QSessionManager& session) {
  session.setRestartHint(QSessionManager::RestartNever);  // the desktop wouldn't find its folder again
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
  post(*this, [this] {  // behind a long work
    if (may_leave()) QCoreApplication::quit();
  });
}

void Frame::close_now(const Message* answer) {
  std::vector<QPointer<Window>> windows = others(this);
  // Else those beside the frame would come forward behind the last sheet.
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
    // What is typed behind a click isn't for the bar.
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
