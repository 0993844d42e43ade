// The program's main window, the frame: menu bar, button bar, status line, and the area that contains the
// sheets. While a sheet is active, its menu and buttons replace those of the frame.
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
  void fill_frame();  // makes the sheet as large as the frame's area; can be called while the sheet opens
  void come_forward() override;

 protected:
  void hideEvent(QHideEvent* event) override;
  void showEvent(QShowEvent* event) override;

 private:
  friend class Frame;
  Menu menu_;
  QPointer<QWidget> had_keyboard_;  // the control with the focus before the sheet was hidden
  QPointer<ButtonBar> buttons_;     // created and shown by the frame
  bool fills_ = false;
};

class Frame : public Window {
  Q_OBJECT

 public:
  Frame(const Text& title, int width, int height, const std::vector<MenuItem>& menu);

  // Opens a new sheet of that class and shows it. Returns 1, or -1 if there is no such class or the sheet
  // closed itself while it opened.
  int open_sheet(const Name& class_name, const Message& message = {});
  Sheet* active_sheet() const;                                   // null when none is open
  const std::vector<Sheet*>& sheets() const { return sheets_; }  // in the order in which they were opened
  std::vector<Menu*> menus();                                    // the menus of the frame and of all sheets
  Menu& menu() { return menu_; }
  void set_status(const Text& text);
  void set_hint(const Text& text);  // shown in the status line while it has no other text

  // Closes the program as a logout does: the user is asked only about unsaved work, and may stay to save it.
  void leave();

  enum class Arrangement { SideBySide, OneAboveTheOther, Layers, Cascade, Icons };
  void arrange(Arrangement arrangement);

  // The place of the button bar, for the frame and all sheets.
  enum class BarPlace { Left, Top, Right, Bottom, Floating };
  BarPlace bar_place() const { return bar_place_; }
  void set_bar_place(BarPlace place);
  bool is_bar_shown() const { return !shown_->isHidden(); }
  void show_bar(bool shown) { shown_->setVisible(shown); }

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  void changeEvent(QEvent* event) override;
  virtual bool holds_work() const { return true; }  // false before a user has signed in

 private:
  bool handle_key_from_other_window(int menu_key) override;
  // Also asks all other windows. If one refuses to close, the program and all its windows stay open.
  bool may_close() override;
  void close_now(const Message* answer) override;
  bool others_may_close();
  void leave_session(QSessionManager& session);  // the user logs out, or shuts the computer down
  bool may_leave();

  void add(Sheet& sheet);
  void remove(Sheet& sheet);
  std::vector<QPointer<Window>> used();
  void activate_last_used();
  void pass(int windows);           // Ctrl+Tab: 1 goes to the window used before, -1 the other way
  void stay();                      // ends Ctrl+Tab: the window reached becomes the one used last
  void show_menu_of(Sheet* sheet);  // null: the frame's own menu
  void show_buttons(ButtonBar& bar);
  void list_sheets_in(Menu& menu);

  Menu menu_;
  QMainWindow shell_;
  std::vector<QPointer<Window>> passed_;  // the windows that Ctrl+Tab goes through, while Ctrl is held down
  QMdiArea area_;
  QLabel hint_;
  ButtonBar buttons_{menu_};
  BarPlace bar_place_ = BarPlace::Top;
  std::vector<Sheet*> sheets_;
  ButtonBar* shown_ = &buttons_;
};
