// The cursor of a DataWindow: the cell that it stands in, the editor that lies over this cell while the
// control has the keyboard, and the way that typed text takes into the row.
#pragma once

#include <QObject>

#include "runtime/window/datawindow.h"
#include "runtime/window/editing/celleditor.h"
#include "runtime/window/editing/tab_order.h"

class CellCursor : public QObject {
 public:
  explicit CellCursor(DataWindow& control);
  ~CellCursor() override;

  // "" after the cursor was sent into a protected field: one sees it there, but can't type.
  QString column() const { return is_shut_out_ && !editor_ ? QString() : column_; }
  bool has_keyboard() const { return has_keyboard_; }

  // ---- typed text
  int accept();  // 1 accepted or nothing pending, -1 refused
  bool is_accepting() const { return is_accepting_; }
  bool is_typing() const { return editor_ && editor_->is_typed(); }
  bool is_in_record() const;  // somebody is typing into it, or has begun it and not saved it yet
  QString text() const;
  void set_text(const QString& text);
  CellEditor* editor() { return editor_; }
  void show_written_value();  // the program has set the current cell

  // ---- moves
  bool leave(bool goes_on);  // as the user does: going on, he may not leave a required field empty
  bool may_go_to(int row);   // the window may keep its user where he is
  void enter(const Fields::Cell& cell);
  bool go_to(const Fields::Cell& cell);                            // and shows it
  bool click(const Fields::Cell& cell, const QMouseEvent& event);  // of the viewport
  void click_below();                                              // the last row
  bool move_field(int direction, bool is_by_arrow = false);
  bool move_round(DataWindow::Round round);
  bool move_row(int rows);
  // At the row that is current now, as the user wants it.
  void arrive() {
    if (reached_) reached_ = here();
  }
  void wait_for_move() { reached_ = Place(); }  // from now on only the row takes text to which he has gone

  // ---- what happens to the control
  void definition_changed();
  void leave_lost_row();  // another one is current, or none: its editor goes
  void settle();          // takes a field of the current row, tells of it, opens its editor
  void refresh();         // the current field may have been locked or opened, or got another mask
  void focus_moved();
  bool press(QKeyEvent& event);    // false when the key is the editor's
  void pass_on(QKeyEvent& event);  // to the editor
  void place_editor();
  void draw(QPainter& painter);

 protected:
  bool eventFilter(QObject* part, QEvent* event) override;

 private:
  using Handle = DataWindow::RowHandle;
  struct Place {
    Handle row;
    bool is_new = false;  // when his new row is stored, he goes on with the next
    bool operator==(const Place&) const = default;
  };

  const DrawingObject* object() const;
  bool take_typed();
  void follow_typing();
  std::optional<Value> typed_value(QString* fault) const;
  bool is_focus_inside() const;
  bool refuse(const QString& reason);  // "" when he knows it
  void watch(CellEditor& editor, bool watches);
  void give_keyboard(QWidget& part);
  void open_editor();
  void close_editor();
  [[nodiscard]] auto working();  // as long as its result lives
  bool tell_click(const QMouseEvent& event);
  Place here() const { return {control_.handle(control_.row()), is_new(control_.status(control_.row()))}; }
  bool has_arrived() const { return !reached_ || *reached_ == here(); }
  bool has_left_new() const;  // before it is stored
  void arrive_by_key();
  bool takes_text() const;
  bool refuses_text();     // and tells so
  QString way_in() const;  // how the current cell is filled that takes no text; "" without one
  bool move_by(const QKeyEvent& event);
  bool leave_control(int direction);
  bool restore();

  DataWindow& control_;
  QString column_;
  CellEditor* editor_ = nullptr;
  std::vector<CellEditor*> closed_;  // still in the middle of an event
  int working_ = 0;
  Handle edited_row_;
  QString edited_mask_;
  Value entered_;                    // what the cell held before the typing
  std::pair<Handle, QString> told_;  // what itemfocuschanged told since the keyboard came
  std::optional<Place> reached_;     // without a value every row takes text
  bool has_keyboard_ = false;
  bool is_shut_out_ = false;  // by the field that it was sent into
  bool is_accepting_ = false, is_leaving_control_ = false, is_passing_on_ = false;
  int writes_ = 0;  // of the program, into the current cell
  // The keyboard returns to a refused text. Another one that it leaves for that is asked about later: if it
  // were refused too, each would take the keyboard from the other for ever.
  static inline bool is_coming_back_ = false;
};
