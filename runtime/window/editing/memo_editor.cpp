// Several lines laid over a cell.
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
  text_.moveCursor(QTextCursor::End);  // where one goes on writing
  connect(&text_, &QTextEdit::textChanged, this, [this] { set_typed(text() != present_); });
}

// In an empty line whose height is fixed, Qt would only free its height.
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

// Its lines stand as close as those of a painted text.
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
  // In a line of fixed height the letters stand on its fourth fifth.
  QTextFrameFormat frame = text_.document()->rootFrame()->frameFormat();
  frame.setTopMargin(qRound(letters.ascent() - height * 0.8));
  text_.document()->rootFrame()->setFrameFormat(frame);
  text_.document()->clearUndoRedoStacks();
  select(place, 0);
  set_typed(text != present_);
}

void MemoEditor::show_value(const Value& value) {
  present_ = value.text();
  present_.remove(u'\r');  // files from elsewhere end their lines with two characters
  // What was typed can still be undone when it is accepted.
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

// Everything that moves within the text, also at its ends. Esc would take all that was typed.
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
