// The frame of the program: menu bar, button bars, status line, and the area in which its sheets live. While
// a sheet is active, its own menu and buttons stand in the place of the frame's.
#pragma once

#include <QLabel>
#include <QMainWindow>
#include <QMdiArea>

#include "runtime/window/menu.h"
#include "runtime/window/toolbar.h"
#include "runtime/window/window.h"

class QSessionManager;

class Sheet : public Window {
  Q_OBJECT

 public:
  Sheet(const Text& title, int width, int height, const std::vector<MenuItem>& menu);
  Menu& menu() { return menu_; }
  void fill_frame();  // takes the whole area, also when called while it opens
  void come_forward() override;

 protected:
  void hideEvent(QHideEvent* event) override;
  void showEvent(QShowEvent* event) override;

 private:
  friend class Frame;
  Menu menu_;
  QPointer<QWidget> had_keyboard_;  // before the sheet became an icon
  QPointer<ButtonBar> buttons_;     // made and placed by the frame
  bool fills_ = false;
};

class Frame : public Window {
  Q_OBJECT

 public:
  Frame(const Text& title, int width, int height, const std::vector<MenuItem>& menu);

  // A new sheet of that class, opened with the message and shown: 1, or -1 when there is no such class or it
  // closed itself at once.
  int open_sheet(const Name& class_name, const Message& message = {});
  Sheet* active_sheet() const;                                   // null when none is open
  const std::vector<Sheet*>& sheets() const { return sheets_; }  // in the order of their opening
  std::vector<Menu*> menus();                                    // the frame's and those of the sheets
  Menu& menu() { return menu_; }
  void set_status(const Text& text);
  void set_hint(const Text& text);  // while there is no other status

  // Closes as when the user logs out: nobody is asked but about unsaved work, which may keep the program
  // open.
  void leave();

  enum class Arrangement { SideBySide, OneAboveTheOther, Layers, Cascade, Icons };
  void arrange(Arrangement arrangement);

  // Of the button bar, whosever it is.
  enum class BarPlace { Left, Top, Right, Bottom, Floating };
  BarPlace bar_place() const { return bar_place_; }
  void set_bar_place(BarPlace place);
  bool is_bar_shown() const { return !shown_->isHidden(); }
  void show_bar(bool shown) { shown_->setVisible(shown); }

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void changeEvent(QEvent* event) override;
  virtual bool holds_work() const { return true; }  // false before somebody has signed in

 private:
  bool answer_from_elsewhere(int menu_key) override;
  // Asks all other windows too; one that refuses keeps the program open, and all of them.
  bool may_close() override;
  void close_now(const Message* answer) override;
  bool others_may_close();
  void leave_session(QSessionManager& session);  // the user logs out, or shuts the computer down
  bool may_leave();

  void add(Sheet& sheet);
  void remove(Sheet& sheet);
  std::vector<QPointer<Window>> used();
  void activate_last_used();
  void pass(int windows);           // with Ctrl+Tab
  void stay();                      // at the last one
  void show_menu_of(Sheet* sheet);  // the frame's own when there is none
  void show_buttons(ButtonBar& bar);
  void list_sheets_in(Menu& menu);

  Menu menu_;
  QMainWindow shell_;
  std::vector<QPointer<Window>> passed_;  // while Ctrl is held down
  QMdiArea area_;
  QLabel hint_;
  ButtonBar buttons_{menu_};
  BarPlace bar_place_ = BarPlace::Top;
  std::vector<Sheet*> sheets_;
  ButtonBar* shown_ = &buttons_;
};
