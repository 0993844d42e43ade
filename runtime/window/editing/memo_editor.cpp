// Edits several lines of text in their cell.
#include "runtime/window/editing/memo_editor.h"

#include <QSignalBlocker>
#include <QTextFrame>

MemoEditor::MemoEditor(QWidget* parent, const EditStyle& edit, const ColumnType& type, const Value& value)
    : CellEditor(parent), edit_(edit), type_(type) {
  text_.setFrameShape(QFrame::NoFrame);
  text_.document()->setDocumentMargin(0);
  text_.setReadOnly(edit.read_only);
  text_.setTabChangesFocus(true);
  text_.setAcceptRichText(false);
  text_.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  show_value(value);
  text_.moveCursor(QTextCursor::End);  // where the user continues to write
  connect(&text_, &QTextEdit::textChanged, this, [this] { set_typed(text() != present_); });
}

// Adds the new line for Enter, because Qt adds none if the cursor is in an empty line of fixed height.
void MemoEditor::Lines::keyPressEvent(QKeyEvent* event) {
  if (isReadOnly() || !event->matches(QKeySequence::InsertParagraphSeparator))
    return QTextEdit::keyPressEvent(event);
  textCursor().insertBlock();
  ensureCursorVisible();
}

void MemoEditor::take_look(const BandPainter::Look& look) {
  const QFont former = font();
  CellEditor::take_look(look);
  text_.setGeometry(rect());
  if (font() != former) put(text());
}

// Gives the lines the same height as in the painted cell.
void MemoEditor::put(const QString& text) {
  const QSignalBlocker quiet(text_);
  const int place = text_.textCursor().position();
  text_.setPlainText(text);
  const QFontMetricsF letters(font());
  const int height = qRound(letters.height());
  QTextBlockFormat line;
  line.setLineHeight(height, QTextBlockFormat::FixedHeight);
  QTextCursor cursor(text_.document());
  cursor.select(QTextCursor::Document);
  cursor.mergeBlockFormat(line);
  // Qt puts the baseline at 80 % of a fixed line height, but the painted cell puts it at the font's ascent.
  // The top margin makes up for the difference.
  QTextFrameFormat frame = text_.document()->rootFrame()->frameFormat();
  frame.setTopMargin(qRound(letters.ascent() - height * 0.8));
  text_.document()->rootFrame()->setFrameFormat(frame);
  text_.document()->clearUndoRedoStacks();
  select(place, 0);
  set_typed(text != present_);
}

void MemoEditor::show_value(const Value& value) {
  present_ = value.text();
  present_.remove(u'\r');  // imported texts may end their lines with "\r\n"
  // An unchanged text isn't put again, because the user could then no longer undo his typing.
  if (text() != present_) put(present_);
  set_typed(false);
}

std::optional<Value> MemoEditor::value(QString* fault) const {
  return typed_value(text(), edit_, type_, fault);
}

void MemoEditor::select(int start, int length) {
  QTextCursor cursor = text_.textCursor();
  cursor.setPosition(std::min(start, int(text().size())));
  cursor.setPosition(std::min(start + length, int(text().size())), QTextCursor::KeepAnchor);
  text_.setTextCursor(cursor);
}

// Takes all keys that move within the text, even at its ends, and Esc, which would otherwise discard what was
// typed.
bool MemoEditor::wants(const QKeyEvent& event) const {
  switch (event.key()) {
    case Qt::Key_Escape: return is_typed();
    case Qt::Key_Return:
    case Qt::Key_Enter: return !edit_.read_only;
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
    case Qt::Key_Home:
    case Qt::Key_End: return true;
    default: return false;
  }
}
