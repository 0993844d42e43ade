// The cursor of a DataWindow: it knows the current cell, opens an editor over it while the control has the
// keyboard, and writes typed text into the row.
#pragma once

#include <QObject>

#include "runtime/window/datawindow.h"
#include "runtime/window/editing/celleditor.h"
#include "runtime/window/editing/tab_order.h"

class CellCursor : public QObject {
 public:
  explicit CellCursor(DataWindow& control);
  ~CellCursor() override;

  // Returns "" if the cursor was sent into a protected field: the user sees it there, but can't type.
  QString column() const { return is_shut_out_ && !editor_ ? QString() : column_; }
  bool has_keyboard() const { return has_keyboard_; }

  // ---- typed text
  int accept();  // returns -1 if the typed text is refused, else 1
  bool is_accepting() const { return is_accepting_; }
  bool is_typing() const { return editor_ && editor_->is_typed(); }
  bool is_refused() const { return is_typing() && editor_->is_refused; }
  bool is_in_record() const;  // the user is typing, or has begun a new row and not saved it yet
  QString text() const;
  void set_text(const QString& text);
  CellEditor* editor() { return editor_; }
  void show_written_value();  // call it after the program has set the current cell

  // ---- moves
  bool leave(bool goes_on);  // accepts the text; if the user moves forward, a required field must be filled
  bool may_go_to(int row);   // asks the window, which may refuse
  void enter(const Fields::Cell& cell);
  bool go_to(const Fields::Cell& cell);  // like enter(), but first asks the window, and scrolls to the cell
  // The position of `event` is in pixels of the viewport.
  bool click(const Fields::Cell& cell, const QMouseEvent& event);
  void click_below();
  bool move_field(int direction, bool is_by_arrow = false);
  bool move_round(DataWindow::Round round);
  bool move_row(int rows);
  // Call this when the user has gone to the current row himself: from then on that row takes text.
  void arrive() {
    if (reached_) reached_ = here();
  }
  void refuse_text_until_moved() { reached_ = Place(); }

  // ---- what happens to the control
  void definition_changed();
  void leave_lost_row();  // closes the editor if its row isn't current any more
  void settle();          // puts the cursor into a field of the current row, and opens its editor
  void refresh();         // call it after the current field was protected or unprotected, or got another mask
  void focus_moved();
  bool press(QKeyEvent& event);    // false: the key is for the editor
  void pass_on(QKeyEvent& event);  // sends the key to the editor
  void place_editor();
  void draw(QPainter& painter);

 protected:
  bool eventFilter(QObject* part, QEvent* event) override;

 private:
  using Handle = DataWindow::RowHandle;
  struct Place {
    Handle row;
    // Whether the row is new. Once saved, the row therefore counts as another place, which accepts no text
    // until the user moves: otherwise he might type the next row over the saved one.
    bool is_new = false;
    bool operator==(const Place&) const = default;
  };

  const DrawingObject* object() const;
  bool take_typed();
  void follow_typing();
  std::optional<Value> typed_value(QString* fault) const;
  bool is_focus_inside() const;
  bool refuse(const QString& reason);  // `reason` is "" if the user already knows it
  void watch(CellEditor& editor, bool watches);
  void give_keyboard(QWidget& part);
  void open_editor();
  void close_editor();
  [[nodiscard]] auto working();
  bool tell_click(const QMouseEvent& event);
  Place here() const { return {control_.handle(control_.row()), is_new(control_.status(control_.row()))}; }
  bool has_arrived() const { return !reached_ || *reached_ == here(); }
  bool has_left_new() const;
  void arrive_by_key();
  bool takes_text() const;
  bool refuses_text();     // whether the current cell takes no text; if so, tells the user
  QString way_in() const;  // advises a user whose text isn't accepted; "" if there is no advice
  bool move_by(const QKeyEvent& event);
  bool leave_control(int direction);
  bool restore();

  DataWindow& control_;
  QString column_;
  CellEditor* editor_ = nullptr;
  std::vector<CellEditor*> closed_;  // deleted when the current event is done
  int working_ = 0;
  Handle edited_row_;
  QString edited_mask_;
  Value entered_;  // what the cell held before the typing
  // The cell that itemfocuschanged reported last. Empty while the control doesn't have the keyboard.
  std::pair<Handle, QString> told_;
  std::optional<Place> reached_;  // the only row that takes text; if it has no value, all rows do
  bool has_keyboard_ = false;
  bool is_shut_out_ = false;  // the program or a click has sent the cursor into a protected field
  bool is_accepting_ = false, is_leaving_control_ = false, is_passing_on_ = false;
  int writes_ = 0;  // counts how often the program sets the current cell, so that press() notices it
  // True while a control takes the keyboard back because its text was refused. Text typed in the control that
  // loses the keyboard isn't checked yet: if it were also refused, both controls would take the keyboard from
  // each other for ever.
  static inline bool is_coming_back_ = false;
};
