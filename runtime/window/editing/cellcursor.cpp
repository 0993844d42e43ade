// Moves from cell to cell, and accepts or refuses typed text. The window's event functions may do anything
// meanwhile: open message boxes, move the cursor, replace the rows, close the window.
#include "runtime/window/editing/cellcursor.h"

#include <QApplication>
#include <QMouseEvent>
#include <QScopedValueRollback>
#include <QSignalBlocker>

#include "runtime/database/faults.h"
#include "runtime/datawindow/refusal.h"
#include "runtime/drawing/colours.h"
#include "runtime/window/editing/celleditor.h"
#include "runtime/window/keys.h"
#include "runtime/window/view/rowview.h"

namespace {

bool is_text(const QKeyEvent& key) { return !key.text().isEmpty() && key.text()[0].isPrint(); }

bool enters_text(const QKeyEvent& key) { return is_text(key) || key.matches(QKeySequence::Paste); }

bool erases_text(const QKeyEvent& key) {
  return key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete;
}

bool is_command(const QKeyEvent& key) { return menu_key(key) >= Key::F1; }  // F11, Ctrl+P

// Whether the key is Enter, an arrow, Backspace or the like. A user who presses one of these sees which row
// is current. So this row accepts text from then on, even after refuse_text_until_moved(). Ctrl+Tab isn't one
// of these keys, because it leaves the window.
bool is_move(const QKeyEvent& key) {
  const bool is_tab = key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab;
  return key.key() > Qt::Key_Escape && key.key() < Qt::Key_Shift && !enters_text(key) &&
         !(is_tab && key.modifiers() & Qt::ControlModifier);
}

}  // namespace

CellCursor::CellCursor(DataWindow& control) : control_(control) {
  // Watches the focus of the whole program, because Qt doesn't always tell this control that it has lost the
  // focus, for example when the user comes back from another window by clicking another control.
  // focus_moved() is posted, so that the focus has moved before the window asks the user something.
  connect(qApp, &QApplication::focusChanged, this, [this] {
    if (is_focus_inside() != has_keyboard_) post(control_, [this] { focus_moved(); });
  });
}

CellCursor::~CellCursor() {
  qApp->disconnect(this);
  if (editor_) watch(*editor_, false);  // the window is half destroyed: no more events
  delete editor_;
}

const DrawingObject* CellCursor::object() const {
  const int index = column_.isEmpty() ? -1 : control_.definition().object_index(column_);
  return index < 0 ? nullptr : &control_.definition().objects[std::size_t(index)];
}

bool CellCursor::is_in_record() const {
  return is_typing() || control_.status(control_.row()) == RowStatus::NewModified;
}

// ---- typed text

int CellCursor::accept() {
  if (is_accepting_) return -1;  // the window is still checking this text, perhaps by asking the user
  if (is_coming_back_ && is_typing()) return -1;
  return !is_typing() || take_typed() ? 1 : -1;
}

bool CellCursor::take_typed() {
  const QScopedValueRollback accepting(is_accepting_, true);
  const Handle edited = edited_row_;
  const QString column = column_;
  QString fault;
  const std::optional<Value> value = typed_value(&fault);
  if (!value) return refuse(fault);

  const int answer = control_.tell("itemchanged", control_.row(), Text(column), Text(editor_->text()));
  const int row = control_.row_of(edited);
  if (row == 0) return true;  // the rows were replaced: there is nothing left to type into
  if (answer == 1) return refuse("Este valor no se acepta en este campo.");
  if (answer == refused_and_told) return refuse("");
  if (answer != 2) control_.DataStore::set(row, column, *value);
  if (editor_ && edited_row_ == edited && column_ == column) {
    entered_ = control_.get(row, column);
    editor_->show_value(entered_);
  }
  return true;
}

// Writes the typed value into the row at each key. An invalid text counts as null: otherwise figures computed
// from the former value would seem to belong to it.
void CellCursor::follow_typing() {
  QString fault;
  control_.DataStore::set(control_.row_of(edited_row_), column_, typed_value(&fault).value_or(Value()));
}

std::optional<Value> CellCursor::typed_value(QString* fault) const {
  if (!control_.is_query_mode()) return editor_->value(fault);
  const QString text = editor_->text();
  if (text.isEmpty()) return Value();
  if (control_.is_criterion(column_, text)) return Value(text);
  *fault = "En este campo no se puede buscar \"" + text + "\".";
  return std::nullopt;
}

// Selects the refused text, so that the next text typed replaces it. If the user has gone on to another
// control, this one takes the keyboard back, but only after the current event: until then Qt may still be
// moving the keyboard to the other control.
bool CellCursor::refuse(const QString& reason) {
  if (!editor_) return false;
  editor_->select_all();
  editor_->is_refused = true;
  // Keeps the window alive if the user closes it while a message is open.
  const Window::Running running(Window::holding(&control_));
  const int answer = control_.tell("itemerror", control_.row(), Text(column_), Text(editor_->text()));
  if (answer == 0 && !reason.isEmpty()) report_fault("Restricción del sistema", reason);
  if (!is_focus_inside())
    post(control_, [this] {
      const QScopedValueRollback coming_back(is_coming_back_, true);
      control_.take_focus();
      if (editor_) editor_->select_all();
    });
  return false;
}

QString CellCursor::text() const {
  return editor_ ? editor_->text() : control_.get(control_.row(), column_).text();
}

void CellCursor::set_text(const QString& text) {
  if (!editor_) open_editor();
  if (editor_) editor_->set_text(text);
}

void CellCursor::show_written_value() {
  ++writes_;
  if (!editor_) return;
  editor_->show_value(control_.get(control_.row(), column_));
  editor_->select_all();
}

// ---- moves

// Whether the user has typed in a new row and left it unsaved, perhaps by an arrow instead of Enter. He
// probably means the next text for that row, too.
bool CellCursor::has_left_new() const {
  return !has_arrived() && control_.status(control_.row_of(reached_->row)) == RowStatus::NewModified;
}

void CellCursor::arrive_by_key() {
  if (!has_left_new()) arrive();
}

bool CellCursor::leave(bool goes_on) {
  if (accept() < 0) return false;
  const DrawingObject* field = object();
  if (!goes_on || !editor_ || !field->edit.required || field->edit.read_only || control_.is_query_mode())
    return true;
  if (!control_.get(control_.row(), column_).text().isEmpty()) return true;
  return refuse(why_missing(control_.definition(), field->column).text());
}

bool CellCursor::may_go_to(int row) {
  return row == control_.row() || control_.tell("rowfocuschanging", row) != 1;
}

// The cursor also enters a protected field if a click or the program sends it there. Otherwise, what the user
// types for that field would get into another one.
void CellCursor::enter(const Fields::Cell& cell) {
  is_shut_out_ = cell.column != column() && !Fields(control_).takes_cursor(cell);
  if (column_ != cell.column) close_editor();
  column_ = cell.column;
  if (cell.row != control_.row())
    control_.DataStore::set_row(cell.row);
  else
    settle();
}

// Moves the cursor to the clicked row and field. While the user is typing, a click on the background of the
// row does nothing: otherwise the amount typed so far would be accepted and selected, and the next digit
// would replace it.
bool CellCursor::click(const Fields::Cell& cell, const QMouseEvent& event) {
  const Fields fields(control_);
  const QString field = fields.clicked(cell.column);
  const Fields::Cell to{cell.row, field.isEmpty() ? column_ : field};
  if (is_typing() && to == Fields::Cell{control_.row(), column_}) return true;
  if (!leave(fields.is_behind(to, {control_.row(), column_})) || !may_go_to(cell.row)) return false;
  enter(to);
  arrive();
  const bool is_on_field = !field.isEmpty() && field == cell.column && event.button() == Qt::LeftButton;
  if (editor_ && is_on_field) editor_->click(event.position().toPoint() - editor_->pos());
  return true;
}

// A user who clicks below the last row may want to begin a new one there. So the current row takes no text
// until he moves to it: otherwise he would overwrite one of its fields.
void CellCursor::click_below() {
  if (reached_ && !is_in_record() && !here().is_new) refuse_text_until_moved();
}

bool CellCursor::move_field(int direction, bool is_by_arrow) {
  if (!leave(direction > 0)) return false;
  const auto next = Fields(control_).next({control_.row(), column_}, direction);
  const bool goes_on = next && (control_.tabs_through_rows_ || next->row == control_.row());
  if (goes_on) return go_to(*next);
  // An arrow key doesn't lead to the next control, which may be a button, and buttons take no text. The
  // window decides where the user goes on.
  return is_by_arrow ? (control_.tell("passedon"), true) : leave_control(direction);
}

bool CellCursor::go_to(const Fields::Cell& cell) {
  if (!may_go_to(cell.row)) return false;
  enter(cell);
  arrive_by_key();
  control_.show_cursor();
  return true;
}

bool CellCursor::move_round(DataWindow::Round round) {
  if (!leave(true)) return false;
  const bool stays = round == DataWindow::Round::Row;
  const int row = control_.row();
  const Fields fields(control_);
  auto next = fields.next({row, column_}, 1);
  const bool goes_round = !next || (stays && next->row != row);
  if (goes_round) next = fields.first(stays ? row : 1);
  if (!next || !go_to(*next)) return false;
  const bool is_filled = !control_.get(row, column_).text().isEmpty();
  // The cursor is back in the first field of the same new row, but the user may think that this is the next
  // row. So it takes no text until he moves.
  if (goes_round && stays && is_filled && here().is_new) refuse_text_until_moved();
  return true;
}

// After the last field, the next control gets the keyboard. If there is none, the cursor goes round to the
// first field.
bool CellCursor::leave_control(int direction) {
  {
    const QScopedValueRollback leaving(is_leaving_control_, true);
    control_.setFocusProxy(nullptr);
    control_.setFocus(Qt::TabFocusReason);  // focusNextPrevChild() starts from the control with the focus
    control_.focusNextPrevChild(direction > 0);
  }
  // Qt reports no change of focus while no window is active, for example just after a message box.
  focus_moved();
  if (!has_keyboard_) return control_.tell("passedon"), true;
  close_editor();
  if (const auto first = Fields(control_).first(control_.row(), direction)) enter(*first);
  settle();
  return true;
}

bool CellCursor::move_row(int rows) {
  const int row = std::clamp(control_.row() + rows, 1, std::max(1, control_.row_count()));
  return row != control_.row() && leave(rows > 0) && go_to({row, column_});
}

void CellCursor::definition_changed() {
  close_editor();
  column_.clear();
  told_ = {};
}

void CellCursor::leave_lost_row() {
  if (editor_ && here().row != edited_row_) close_editor();
  if (reached_ && control_.row_of(reached_->row) == 0) refuse_text_until_moved();
}

void CellCursor::settle() {
  const int row = control_.row();
  if (row > 0 && !object()) {
    const auto first = Fields(control_).first(row);
    column_ = first ? first->column : QString();
  }
  const std::pair cell(here().row, column_);
  if (has_keyboard_ && row > 0 && !column_.isEmpty() && cell != told_) {
    told_ = cell;
    control_.tell("itemfocuschanged", row, Text(column_));
  }
  open_editor();
  control_.viewport()->update();
}

// ---- the editor

// While the returned guard exists, closed editors aren't deleted. deleteLater() alone would delete an editor
// in the middle of its event if the window opens a dialog during that event.
auto CellCursor::working() {
  ++working_;
  return qScopeGuard([this] {
    if (--working_ > 0) return;
    for (CellEditor* editor : std::exchange(closed_, {})) editor->deleteLater();
  });
}

// The editor covers the cell, so the control sees its events only through this filter.
void CellCursor::watch(CellEditor& editor, bool watches) {
  QWidgetList parts = editor.findChildren<QWidget*>();
  parts += &editor;
  for (QWidget* part : std::as_const(parts))
    watches ? part->installEventFilter(this) : part->removeEventFilter(this);
}

// If the control's sheet is in the background, `part` gets the keyboard only when the user returns to this
// sheet. Otherwise Qt would bring the sheet to the front at once, and the user's next keys would go there.
// This happens when a save in another sheet changes the control's rows.
void CellCursor::give_keyboard(QWidget& part) {
  QWidget* used = control_.window()->focusWidget();
  const Window* in_front = used ? Window::holding(used) : nullptr;
  const bool is_behind =
      in_front && in_front->kind() == Window::Kind::Sheet && in_front != Window::holding(&control_);
  const QSignalBlocker unnoticed(is_behind ? qApp : nullptr);
  part.setFocus(Qt::OtherFocusReason);
  if (is_behind) used->setFocus(Qt::OtherFocusReason);
}

void CellCursor::open_editor() {
  if (editor_ || !has_keyboard_ || is_leaving_control_ || control_.shows_pages()) return;
  if (!Fields(control_).takes_cursor({control_.row(), column_})) return;

  const DrawingObject& field = *object();
  const bool is_criterion = control_.is_query_mode();
  const ColumnType& stored = control_.definition().columns[std::size_t(field.column)].type;
  const ColumnType type = is_criterion ? ColumnType{Value::Kind::Text} : stored;
  EditStyle edit = is_criterion ? EditStyle() : field.edit;
  edit.criterion |= is_criterion;
  edit.figure = field.edit.figure || stored.kind != Value::Kind::Text;
  edited_row_ = control_.handle(control_.row());
  edited_mask_ = field.edit.mask.source();
  entered_ = control_.get(control_.row(), column_);
  editor_ = CellEditor::make(control_.viewport(), control_, field, edit, type, entered_);
  editor_->on_chosen = [this] {
    const auto until_done = working();
    accept();
  };
  editor_->on_typed = [this] {
    const auto until_done = working();
    if (control_.is_live_) follow_typing();
  };
  place_editor();
  editor_->show();
  QWidget* input = editor_->input();
  input->setAccessibleDescription(control_.definition().tip_of(field).simplified());
  input->setFocusPolicy(Qt::ClickFocus);
  watch(*editor_, true);
  give_keyboard(*input);
  control_.setFocusProxy(input);
  editor_->select_all();
}

// Leaves the keyboard with the control until settle() opens the next editor.
void CellCursor::close_editor() {
  if (!editor_) return;
  CellEditor* former = std::exchange(editor_, nullptr);
  watch(*former, false);
  former->on_chosen = former->on_typed = nullptr;
  control_.setFocusProxy(nullptr);
  if (has_keyboard_) {
    const QScopedValueRollback leaving(is_leaving_control_, true);
    give_keyboard(control_);
  }
  former->hide();
  const auto until_done = working();
  closed_.push_back(former);
}

void CellCursor::refresh() {
  const bool is_idle = editor_ && !editor_->is_typed();
  if (is_idle && (!Fields(control_).takes_cursor({control_.row(), column_}) ||
                  object()->edit.mask.source() != edited_mask_))
    close_editor();
  open_editor();
}

void CellCursor::place_editor() {
  if (!editor_ || !object()) return;
  BandPainter::Look look = control_.rows().look(control_.row(), *object());
  if (look.background.alpha() == 0) look.background = control_.paper();
  // An editor that is scrolled out of view keeps the keyboard, so that the next key scrolls back to its row.
  if (look.place.isEmpty()) look.place = QRect(-200, -200, 100, 20);
  editor_->take_look(look);
}

void CellCursor::draw(QPainter& painter) {
  const DrawingObject* field = object();
  if (!has_keyboard_ || !field || control_.row() == 0) return;
  if (!field->visible.of(control_.context(control_.row())).is_true()) return;
  const QRect cell = control_.rows().place_of(control_.row(), *field);
  if (cell.isEmpty()) return;
  painter.setPen(control_.palette().color(QPalette::Highlight));
  painter.setBrush(Qt::NoBrush);
  painter.drawRect(cell.adjusted(-1, -1, 0, 0));
}

// ---- keyboard

// Whether the control has the keyboard, or will get it back with its window or sheet. While a sheet goes to
// the back, nothing in it has the focus: then returns the same as before.
bool CellCursor::is_focus_inside() const {
  const Window* window = Window::holding(&control_);
  const QWidget* holder = window ? window->focusWidget() : QApplication::focusWidget();
  if (window && !holder) return has_keyboard_;
  return holder && (holder == &control_ || control_.isAncestorOf(holder));
}

void CellCursor::focus_moved() {
  const bool inside = is_focus_inside();
  if (inside == has_keyboard_) {
    if (control_.hasFocus() && editor_ && !is_leaving_control_) editor_->input()->setFocus();
    return;
  }
  has_keyboard_ = inside;
  if (inside) {
    if (editor_) control_.setFocusProxy(editor_->input());
    control_.tell("getfocus");
    settle();
    return;
  }
  told_ = {};
  control_.setFocusProxy(nullptr);
  if (editor_ && !editor_->is_typed()) close_editor();
  control_.viewport()->update();
  control_.tell("losefocus");
}

bool CellCursor::eventFilter(QObject* part, QEvent* event) {
  const auto until_done = working();
  switch (event->type()) {
    case QEvent::FocusIn:
    case QEvent::FocusOut: focus_moved(); return false;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick: return tell_click(*static_cast<QMouseEvent*>(event));
    case QEvent::KeyPress:
      return part == editor_->input() && !is_passing_on_ && press(*static_cast<QKeyEvent*>(event));
    default: return false;
  }
}

// Tells the window of a click in the editor. Returns true if that has closed the editor.
bool CellCursor::tell_click(const QMouseEvent& event) {
  const CellEditor* clicked = editor_;
  arrive();
  control_.pointer_ = control_.viewport()->mapFromGlobal(event.globalPosition().toPoint());
  if (event.button() == Qt::LeftButton)
    control_.tell(event.type() == QEvent::MouseButtonPress ? "clicked" : "doubleclicked", control_.row(),
                  Text(column_));
  return editor_ != clicked;
}

bool CellCursor::press(QKeyEvent& event) {
  if (object() && is_lost_digit(event)) return true;
  if (is_move(event)) arrive_by_key();
  if (editor_ && editor_->has_open_list() && editor_->wants(event)) return false;
  // If the command opens a message box, an open list could get the keys for the message box.
  if (editor_ && is_command(event)) editor_->close_list();
  if (editor_) control_.show_cursor();

  const CellEditor* editor = editor_;
  const int writes = writes_;
  if (control_.tell("ue_tecla", key_code(event), key_flags(event)) == 1) return forget_letters(), true;
  // If the program has filled the cell or gone to another one because of this key, the key isn't typed as
  // well.
  if (is_text(event) && (editor != editor_ || writes != writes_)) return true;

  if (editor_ && editor_->wants(event) && (has_arrived() || !is_text(event))) return false;
  if (Window::press_menu_key(menu_key(event)) || move_by(event)) return true;
  return (enters_text(event) || (has_left_new() && erases_text(event))) && refuses_text();
}

bool CellCursor::refuses_text() {
  if (takes_text()) return false;
  const Text help(way_in());
  // `help` tells the user that he has left the new row. Now that he knows it, the next row to which he moves
  // accepts text.
  if (has_left_new()) refuse_text_until_moved();
  return control_.tell("textrefused", help) == 1;
}

bool CellCursor::takes_text() const {
  return editor_ && has_arrived() && (control_.is_query_mode() || object()->edit.takes_text());
}

QString CellCursor::way_in() const {
  const DrawingObject* field = object();
  if (!field || control_.row() == 0) return {};
  if (has_left_new())
    return "Este es otro registro. Regrese al que estaba ingresando, o haga clic en el campo que quiere "
           "cambiar.";
  if (!has_arrived()) return {};
  if (field->edit.read_only) return control_.definition().tip_of(*field).simplified();
  if (!editor_) return "Este dato no se puede cambiar.";
  return field->edit.kind == EditStyle::Kind::CheckBox ? "La barra espaciadora marca la casilla."
                                                       : "La barra espaciadora pasa a la otra opción.";
}

void CellCursor::pass_on(QKeyEvent& event) {
  if (!editor_) return event.ignore();  // the window may handle the key
  const QScopedValueRollback passing(is_passing_on_, true);
  QCoreApplication::sendEvent(editor_->input(), &event);
}

bool CellCursor::move_by(const QKeyEvent& event) {
  if (control_.shows_pages() && control_.scroll_by(event)) return true;
  const bool is_form = control_.is_query_mode() || control_.definition().kind == Definition::Kind::Form;
  const bool is_far = event.modifiers() & Qt::ControlModifier;
  const int page = std::max(1, control_.last_row_on_page() - control_.first_row_on_page());
  switch (event.key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
      if (is_far) return false;
      move_field(event.modifiers() & Qt::ShiftModifier ? -1 : 1);
      return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
      if (!control_.press_window_button(Key::Enter) && !column_.isEmpty()) move_field(1);
      return true;
    case Qt::Key_Escape: return restore() || control_.press_window_button(Key::Esc) || true;
    case Qt::Key_Up: return is_form ? move_field(-1, true) : move_row(-1), true;
    case Qt::Key_Down: return is_form ? move_field(1, true) : move_row(1), true;
    case Qt::Key_PageUp: return move_row(-page), true;
    case Qt::Key_PageDown: return move_row(page), true;
    case Qt::Key_Home: return is_far || !editor_ ? (move_row(-control_.row_count()), true) : false;
    case Qt::Key_End: return is_far || !editor_ ? (move_row(control_.row_count()), true) : false;
    default: return false;
  }
}

bool CellCursor::restore() {
  if (!is_typing()) return false;
  if (control_.is_live_) control_.DataStore::set(control_.row(), column_, entered_);
  editor_->show_value(control_.get(control_.row(), column_));
  editor_->select_all();
  return true;
}
