// Finds the entry for the letters that the user types, and opens the drop-down list.
#include "runtime/window/editing/list_editor.h"

#include <QApplication>

#include "runtime/datawindow/painting/shapes.h"
#include "runtime/window/editing/typing.h"
#include "runtime/window/events.h"

ListEditor::ListEditor(QWidget* parent, DataStore& store, const DrawingObject& object, const ColumnType& type,
                       const Value& value)
    : CellEditor(parent), edit_(object.edit), type_(type), choices_(store, object), line_(*this) {
  line_.setAlignment(object.alignment | Qt::AlignTop);
  if (!edit_.free_typing) {  // nothing may be pasted or dropped that isn't in the list
    line_.setContextMenuPolicy(Qt::NoContextMenu);
    line_.setAcceptDrops(false);
  }
  connect(&line_, &QLineEdit::textEdited, this, [this] {
    row_ = 0;
    set_typed(true);
  });
  show_value(value);
}

void ListEditor::take_look(const BandPainter::Look& look) {
  CellEditor::take_look(look);
  line_.setGeometry(look.text.translated(-pos()));
  line_.setTextMargins(-2, -1, line_.alignment() & Qt::AlignRight ? -4 : -2, -1);
  arrow_ = look.arrow.translated(-pos());
  // In a table the arrow is drawn over the end of the text, so the line must leave that part free.
  line_.setMask(QRegion(rect()) - QRect(arrow_.left() - 2, 0, width(), height()));
}

void ListEditor::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  painter.fillRect(rect(), palette().color(QPalette::Base));
  shapes::list_arrow(painter, arrow_, palette().color(QPalette::Text));
}

// ---- value

void ListEditor::show_value(const Value& value) {
  present_ = value;
  typed_.clear();
  show_row(choices_.row_of(value));
  if (row_ == 0) line_.setText(value.text());  // a value that the list lacks is shown and returned as it is
  set_typed(false);
}

void ListEditor::set_text(const QString& text) {
  const Value value = text.isEmpty() ? Value() : Value(text).as(type_.kind);
  const Value present = present_;
  show_value(value);
  present_ = present;
  set_typed(!value.same_as(present));
}

// Finds the entry again after the list was read again: it may now be in another row, or gone. A typed text
// that matched no entry may match a new one.
void ListEditor::list_changed() {
  close_list();
  if (list_) list_.release()->deleteLater();  // deleted later, because it may be just calling on_chosen
  const bool was_found = row_ > 0;
  const bool is_sought = is_typed() && !was_found;
  show_row(is_sought ? choices_.find(typed_) : choices_.row_of(chosen()));
  if (was_found && row_ == 0) typed_ = line_.text();
  if (!is_typed()) line_.selectAll();
}

Value ListEditor::chosen() const {
  if (row_ > 0) return entry_;
  return is_typed() ? Value(in_one_line(line_.text())) : present_;
}

std::optional<Value> ListEditor::value(QString* fault) const {
  if (row_ > 0 || !is_typed()) return chosen().as(type_.kind);
  if (typed_.isEmpty()) return typed_value(text(), edit_, type_, fault);
  *fault = u'"' + typed_.trimmed() + "\" no está en la lista.";
  return std::nullopt;
}

void ListEditor::select_all() {
  line_.selectAll();
  begins_anew_ = true;
}

void ListEditor::cut() {
  if (edit_.free_typing) line_.cut();
}

void ListEditor::paste() {
  if (edit_.free_typing) line_.paste();
}

void ListEditor::undo() {
  show_value(present_);
  select_all();
}

void ListEditor::show_row(int row) {
  row_ = row;
  if (row > 0) {
    entry_ = choices_.stored(row);
    line_.setText(choices_.shown(row));
  }
  line_.setCursorPosition(0);
}

void ListEditor::choose(int row) {
  close_list();
  if (row != row_) typed_.clear();
  show_row(row);
  select_all();
  is_choice_ = true;
  set_typed(true);
  if (on_chosen) on_chosen();
}

// ---- the list

void ListEditor::open() {
  if (edit_.read_only || has_open_list() || !isVisible()) return;
  if (!list_) {
    list_ = std::make_unique<DropList>(&line_, choices_.rows());
    list_->on_chosen = [this](int row) { choose(row); };
  }
  list_->open(row_);
}

// A click begins a new search: the user wants another entry than the one he typed.
void ListEditor::open_anew() {
  select_all();
  open();
}

// Opens the list only after the calls that the window has posted for this key or click. If one of them adds a
// row, this editor closes, and no list opens.
void ListEditor::open_soon() {
  post(*this, [this] { open(); });
}

void ListEditor::click(QPoint point) {
  // A click on a cell's arrow opens the editor and then the list. In a table, only the editor has an arrow.
  if (point.x() > line_.geometry().right()) open_soon();
}

void ListEditor::close_list() {
  if (list_) list_->hide();
}

// A text that matches no entry stays as typed, and is refused when the user leaves the field. If unmatched
// letters were dropped, "ahorro" would choose "Alquileres".
void ListEditor::search(const QString& typed) {
  typed_ = typed;
  begins_anew_ = is_choice_ = false;
  show_row(choices_.find(typed));
  set_typed(true);
  if (has_open_list()) list_->mark(row_);
  if (row_ == 0) return line_.setText(typed), QApplication::beep();
  const bool is_beginning = line_.text().startsWith(typed_, Qt::CaseInsensitive);
  line_.setSelection(is_beginning ? int(typed_.size()) : 0, int(line_.text().size()));
}

// ---- keys

bool ListEditor::wants(const QKeyEvent& event) const {
  if (!has_open_list())
    return event.key() == Qt::Key_F4 || (event.key() == Qt::Key_Down && event.modifiers() & Qt::AltModifier);
  switch (event.key()) {
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
    case Qt::Key_Home:
    case Qt::Key_End:
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Escape: return true;
    default: return false;
  }
}

void ListEditor::type(const QString& typed) {
  const QString text = begins_anew_ ? typed : typed_ + typed;
  if (text != u" ") search(text);
}

bool ListEditor::take(const QKeyEvent& event) {
  const auto move = [&](int row) {
    const int last = choices_.rows().row_count();
    if (last == 0) return true;
    typed_.clear();
    is_choice_ = true;
    show_row(std::clamp(row, 1, last));
    list_->mark(row_);
    set_typed(true);
    return true;
  };
  if (wants(event)) {
    switch (event.key()) {
      case Qt::Key_F4: return open_soon(), true;
      case Qt::Key_Down: return has_open_list() ? move(row_ + 1) : (open(), true);
      case Qt::Key_Up: return move(row_ - 1);
      case Qt::Key_PageDown: return move(row_ + list_->rows_in_view());
      case Qt::Key_PageUp: return move(row_ - list_->rows_in_view());
      case Qt::Key_Home: return move(1);
      case Qt::Key_End: return move(choices_.rows().row_count());
      case Qt::Key_Escape: return close_list(), show_value(present_), true;
      default: return row_ > 0 ? choose(row_) : close_list(), true;
    }
  }
  if (edit_.free_typing || edit_.read_only) return false;
  if (event.matches(QKeySequence::SelectAll)) return select_all(), true;

  const QString typed = event.text();
  const bool is_command = event.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
  if (!is_command && event.key() == Qt::Key_Backspace) {
    if (begins_anew_ || typed_.size() <= 1)
      undo();
    else
      search(typed_.chopped(1));
  } else if (!is_command && event.key() == Qt::Key_Delete) {
    undo();
    if (const int empty = choices_.empty_row()) show_row(empty), set_typed(true);
  } else if (!is_command && typed.size() == 1 && typed[0].isPrint()) {
    type(typed);
  } else {
    return false;
  }
  return true;
}

void ListEditor::Line::keyPressEvent(QKeyEvent* event) {
  if (editor_.take(*event)) return event->accept();
  const bool changes = event->matches(QKeySequence::Paste) || event->matches(QKeySequence::Cut);
  if (!changes || editor_.edit_.free_typing) QLineEdit::keyPressEvent(event);
}

void ListEditor::Line::mousePressEvent(QMouseEvent* event) {
  if (editor_.edit_.free_typing) return QLineEdit::mousePressEvent(event);
  editor_.open_anew();
}

// The first click may only have led to this field; the second one opens the list.
void ListEditor::Line::mouseDoubleClickEvent(QMouseEvent* event) {
  if (editor_.edit_.free_typing) return QLineEdit::mouseDoubleClickEvent(event);
  editor_.open_anew();
}
