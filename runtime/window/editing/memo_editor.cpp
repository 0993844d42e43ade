// Several lines laid over a cell.
#include "runtime/window/editing/memo_editor.h"

#include <QScopedValueRollback>
#include <QTextBlock>

#include "runtime/window/editing/typing.h"

MemoEditor::MemoEditor(QWidget* parent, const EditStyle& edit, const ColumnType& type, const Value& value)
    : CellEditor(parent), edit_(edit), type_(type) {
  text_.setFrameShape(QFrame::NoFrame);
  text_.document()->setDocumentMargin(0);
  text_.setReadOnly(edit.read_only);
  text_.setTabChangesFocus(true);
  show_value(value);
  connect(&text_, &QPlainTextEdit::textChanged, this, [this] { set_typed(text() != present_); });
}

void MemoEditor::take_look(const BandPainter::Look& look) {
  CellEditor::take_look(look);
  text_.setGeometry(rect());
}

void MemoEditor::show_value(const Value& value) {
  present_ = value.text();
  present_.remove(u'\r');  // files from elsewhere end their lines with two characters
  text_.setPlainText(present_);
  set_typed(false);
}

void MemoEditor::set_text(const QString& text) { text_.setPlainText(text); }

std::optional<Value> MemoEditor::value(QString* fault) const {
  return typed_value(text(), edit_, type_, fault);
}

void MemoEditor::select(int start, int length) {
  QTextCursor cursor = text_.textCursor();
  cursor.setPosition(std::min(start, int(text().size())));
  cursor.setPosition(std::min(start + length, int(text().size())), QTextCursor::KeepAnchor);
  text_.setTextCursor(cursor);
}

// Everything that moves within the text; from its first and last line the arrows lead on to the next cell.
bool MemoEditor::wants(const QKeyEvent& event) const {
  switch (event.key()) {
    case Qt::Key_Up: return text_.textCursor().blockNumber() > 0;
    case Qt::Key_Down: return text_.textCursor().blockNumber() + 1 < text_.blockCount();
    case Qt::Key_Return:
    case Qt::Key_Enter: return !edit_.read_only;
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
    case Qt::Key_Home:
    case Qt::Key_End: return true;
    default: return false;
  }
}
