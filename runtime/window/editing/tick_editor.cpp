// Space toggles a box or chooses the next radio button; the left and right arrows choose radio buttons, too.
#include "runtime/window/editing/tick_editor.h"

#include <QMouseEvent>

// Keeps a value of its own and changes it by choosing an entry of the code table. Keys and clicks
// are turned into an index, and choose() ignores one that is out of range or already chosen. It
// needs a code table in the object's edit style.
TickEditor::TickEditor(QWidget* parent, const DataStore& store, const DrawingObject& object,
                       const ColumnType& type, const Value& value)
    : CellEditor(parent), painter_(store), object_(object), type_(type), value_(value) {}

void TickEditor::show_value(const Value& value) {
  value_ = value;
  set_typed(false);
}

void TickEditor::set_text(const QString& text) { show_value(Value(text)); }

int TickEditor::chosen() const {
  const CodeTable& codes = *object_.edit.codes;
  for (std::size_t i = 0; i < codes.size(); ++i)
    if (codes[i].stored.text() == value_.text()) return int(i);
  return -1;
}

// The new value and the typed mark are set before on_chosen() runs, so that the callback can read
// them. If the mark is still set afterwards, the former value returns.
void TickEditor::choose(int index) {
  const CodeTable& codes = *object_.edit.codes;
  if (index < 0 || index >= int(codes.size()) || index == chosen()) return;
  const Value former = std::exchange(value_, codes[std::size_t(index)].stored);
  set_typed(true);
  if (on_chosen) on_chosen();
  if (is_typed()) show_value(former);  // the window has refused the choice
}

bool TickEditor::wants(const QKeyEvent& event) const {
  const bool is_radio = object_.edit.kind == EditStyle::Kind::RadioButtons;
  return event.key() == Qt::Key_Space ||
         (is_radio && (event.key() == Qt::Key_Left || event.key() == Qt::Key_Right));
}

// With three radio buttons, Space goes from index 2 to 0, and from no choice (-1) to 0. The arrows
// stop at the ends, because choose() ignores -1 and 3.
void TickEditor::keyPressEvent(QKeyEvent* event) {
  event->accept();
  if (!wants(*event)) return;
  const int count = int(object_.edit.codes->size());
  // A box without a tick, whatever its value, becomes ticked.
  if (event->key() == Qt::Key_Space)
    choose(object_.edit.kind == EditStyle::Kind::CheckBox ? chosen() == 0 : (chosen() + 1) % count);
  if (event->key() == Qt::Key_Right) choose(chosen() + 1);
  if (event->key() == Qt::Key_Left) choose(chosen() - 1);
}

void TickEditor::mousePressEvent(QMouseEvent* event) {
  if (event->button() == Qt::LeftButton) click(event->position().toPoint());
}

// A click on a ticked box (index 0) chooses index 1, any other state index 0.
void TickEditor::click(QPoint point) {
  const int clicked = painter_.choice_at(object_, point);
  const bool is_tick = object_.edit.kind == EditStyle::Kind::CheckBox;
  choose(is_tick && clicked == 0 ? int(chosen() == 0) : clicked);
}
