// Edits one line of text in its cell.
#include "runtime/window/editing/line_editor.h"

#include <algorithm>

#include "runtime/values/reading.h"

namespace {

// Returns how many decimals the cell shows: its editor shows the same.
int shown_places(const QString& format) {
  const QString places = format.section(u';', 0, 0).section(u'.', 1);
  return int(places.count(u'0'));
}

QString written(const Value& value, const QString& format) {
  if (!value.is_number()) return value.text();
  const int places = std::max(shown_places(format), value.number().trimmed().places());
  QString text = write_number(value.number());
  if (places == 0) return text;
  if (!text.contains(u'.')) text += u'.';
  return text + QString(places - (text.size() - text.indexOf(u'.') - 1), u'0');
}

}  // namespace

LineEditor::LineEditor(QWidget* parent, const DataStore& store, const DrawingObject& object,
                       const EditStyle& edit, const ColumnType& type, const Value& value)
    : CellEditor(parent),
      edit_(edit),
      type_(type),
      format_(edit.pattern.isEmpty() ? object.format.source() : edit.pattern),
      dates_meant_(store.dates_meant()),
      line_(this) {
  line_.setAlignment(object.alignment | Qt::AlignTop);
  line_.setReadOnly(edit.read_only);
  if (edit.password) line_.setEchoMode(QLineEdit::Password);
  connect(&line_, &QLineEdit::textEdited, this, [this] { set_typed(true); });
  if (edit.spin_step != 0) {
    arrows_ = std::make_unique<Arrows>(this);
    arrows_->on_pressed = [this](int direction) { step(direction); };
  }
  show_value(value);
}

void LineEditor::take_look(const BandPainter::Look& look) {
  CellEditor::take_look(look);
  line_.setGeometry(rect());
  // Removes the margins of QLineEdit: two pixels on each side and one on top. Texts aligned on the right lose
  // two more there, for the cursor.
  line_.setTextMargins(-2, -1, line_.alignment() & Qt::AlignRight ? -4 : -2, -1);
  if (arrows_) arrows_->place(*this);
}

// A day typed without a month belongs to the month of the date that the field shows.
DatesMeant LineEditor::dates_beside(const Value& value) const {
  const QDate date = value.date();
  const bool is_empty = value.is_null() || date == empty_date;
  DatesMeant meant = dates_meant_.value_or(DatesMeant::near(is_empty ? QDate::currentDate() : date));
  if (!is_empty) meant.month = date;
  return meant;
}

void LineEditor::show_value(const Value& value) {
  present_ = value;
  line_.set_typing(typing_for(edit_, type_, Format(format_), dates_beside(value)));
  line_.set_plain(written(value, format_));
  set_typed(false);
}

void LineEditor::set_text(const QString& text) {
  line_.set_plain(text);
  QString fault;
  const std::optional<Value> value = this->value(&fault);
  set_typed(!value || value->text() != present_.text());
}

bool LineEditor::wants(const QKeyEvent& event) const {
  return arrows_ && (event.key() == Qt::Key_Up || event.key() == Qt::Key_Down);
}

void LineEditor::keyPressEvent(QKeyEvent* event) {
  if (wants(*event)) step(event->key() == Qt::Key_Up ? 1 : -1);
  event->accept();
}

void LineEditor::step(int direction) {
  const Decimal next = Decimal(Value(text()).number().whole()) + direction * edit_.spin_step;
  line_.set_plain(write_number(std::clamp(next, Decimal(edit_.spin_from), Decimal(edit_.spin_to))));
  set_typed(true);
}
