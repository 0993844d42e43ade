// Leaves a key to QLineEdit if that gives the same text as the typing rules, so that undo, selection and dead
// keys work as usual.
#include "runtime/window/editing/typedline.h"

#include <QKeyEvent>
#include <QScopedValueRollback>

TypedLine::TypedLine(QWidget* parent, std::unique_ptr<Typing> typing)
    : FigureLine(parent), typing_(std::move(typing)) {
  setFrame(false);
  connect(this, &QLineEdit::textEdited, this, &TypedLine::put_in_order);
  connect(this, &QLineEdit::cursorPositionChanged, this, [this] { marks_ = 0; });
}

void TypedLine::set_plain(const QString& plain) {
  const QString shown = typing_->shown(plain);
  if (text() != shown) setText(shown);  // an unchanged text keeps its cursor
  setModified(false);
  if (hasFocus()) select_untouched();
}

// Selects an amount or a date until the user types there, even one that was just accepted. Otherwise typing
// 383 would turn 400 into 400,383.00, and typing 60 would turn 100.00 into 100.0060.
void TypedLine::select_untouched() {
  if (!typing_->is_text() && !isModified()) selectAll();
}

void TypedLine::keyPressEvent(QKeyEvent* event) {
  const QString typed = as_typed(event->text());
  const bool is_command = event->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
  if (isReadOnly() || event->key() == Qt::Key_Escape) return QLineEdit::keyPressEvent(event);
  // A printable character with Alt is text, not a command: Spanish keyboards type @ and [ with AltGr, which
  // arrives as Ctrl+Alt.
  if (typed.size() == 1 && typed[0].isPrint() && (!is_command || event->modifiers() & Qt::AltModifier)) {
    const bool is_point = event->modifiers() & Qt::KeypadModifier && typed == u"," && typing_->has_point();
    return type(is_point ? u'.' : typed[0], event);
  }
  if (!is_command && event->key() == Qt::Key_Backspace) return erase(false, event);
  if (!is_command && event->key() == Qt::Key_Delete && !(event->modifiers() & Qt::ShiftModifier))
    return erase(true, event);
  QLineEdit::keyPressEvent(event);
}

// Qt removes the selection when the menu or another sheet gets the keyboard. focusInEvent() restores it,
// because the next text typed must still replace the selected one.
void TypedLine::focusOutEvent(QFocusEvent* event) {
  was_selected_ = hasSelectedText() && selectedText() == text();
  QLineEdit::focusOutEvent(event);
}

void TypedLine::focusInEvent(QFocusEvent* event) {
  QLineEdit::focusInEvent(event);
  if (was_selected_) selectAll();
  select_untouched();
}

void TypedLine::type(QChar character, QKeyEvent* event) {
  const int from = hasSelectedText() ? selectionStart() : cursorPosition();
  const int to = hasSelectedText() ? selectionEnd() : from;
  const Typing::Line before = from < to ? typing_->erase(text(), from, to) : Typing::Line{text(), from};
  const Typing::Line after = typing_->type(before, character);
  if (after.text == before.text && after.cursor == before.cursor) return void(++marks_);

  const QString natural = text().left(from) + character + text().mid(to);
  if (event->text() == character && after.text == natural && after.cursor == from + 1) {
    const QScopedValueRollback own(is_own_change_, true);
    QLineEdit::keyPressEvent(event);
  } else {
    put(after);
  }
}

// If the user types a mark that the field has already inserted, nothing changes. So the next Backspace
// changes nothing, either: a user who types without looking expects it to undo his last key.
void TypedLine::erase(bool forward, QKeyEvent* event) {
  if (marks_ > 0 && !forward && !hasSelectedText()) return void(--marks_);
  int from = hasSelectedText() ? selectionStart() : cursorPosition() - !forward;
  int to = hasSelectedText() ? selectionEnd() : from + 1;
  const int natural = from;  // where QLineEdit would erase without the rules
  if (!hasSelectedText()) {
    const int step = forward ? 1 : -1;
    while (from >= 0 && to <= text().size() && typing_->is_mark(text(), from)) from += step, to += step;
    if (from < 0 || to > text().size()) return;
  }
  const Typing::Line after = typing_->erase(text(), from, to);
  if (from == natural && after.text == QString(text()).remove(from, to - from) && after.cursor == from) {
    const QScopedValueRollback own(is_own_change_, true);
    QLineEdit::keyPressEvent(event);
  } else {
    put(after);
  }
}

void TypedLine::put(const Typing::Line& line) {
  const QScopedValueRollback own(is_own_change_, true);
  if (line.text != text()) {
    selectAll();
    insert(line.text);  // unlike setText() it can be undone
  }
  setCursorPosition(line.cursor);
}

// Applies the typing rules to text that was pasted, dropped or composed with dead keys. First undoes that
// change, so that the user's next undo leads to the text before it.
void TypedLine::put_in_order(const QString& text) {
  if (is_own_change_) return;
  if (isRedoAvailable()) {  // after an undo, the next letter must not replace the whole text
    if (typing_->is_text()) deselect();
    return;
  }
  const Typing::Line line = typing_->ordered(in_one_line({text, cursorPosition()}));
  if (line.text != text) {
    const QScopedValueRollback own(is_own_change_, true);
    undo();
  }
  put(line);
}
