// Chooses the editor for a cell.
#include "runtime/window/editing/celleditor.h"

#include "runtime/window/editing/line_editor.h"
#include "runtime/window/editing/list_editor.h"
#include "runtime/window/editing/memo_editor.h"
#include "runtime/window/editing/tick_editor.h"

// Picks the concrete editor class from the edit style's kind, passing the parent, type and
// starting value to its constructor, and fits an editor to the painted cell through take_look().
CellEditor* CellEditor::make(QWidget* parent, DataStore& store, const DrawingObject& object,
                             const EditStyle& edit, const ColumnType& type, const Value& value) {
  switch (edit.kind) {
    case EditStyle::Kind::CheckBox:
    case EditStyle::Kind::RadioButtons: return new TickEditor(parent, store, object, type, value);
    case EditStyle::Kind::List:
    case EditStyle::Kind::DropDown: return new ListEditor(parent, store, object, type, value);
    default:
      // The multiline flag counts only for kinds without a case above, so a drop-down stays a
      // ListEditor even if it is set.
      if (edit.multiline) return new MemoEditor(parent, edit, type, value);
      return new LineEditor(parent, store, object, edit, type, value);
  }
}

void CellEditor::take_look(const BandPainter::Look& look) {
  // Qt reads this rectangle in the parent widget's coordinates.
  setGeometry(look.place);
  QFont font = look.font;
  font.setKerning(false);  // cells are painted without kerning
  setFont(font);
  // Starting from the current palette keeps the roles not set below, such as the selection
  // colours.
  QPalette palette = this->palette();
  palette.setColor(QPalette::Text, look.colour);
  palette.setColor(QPalette::Base, look.background);
  setPalette(palette);
}
