// Fills the control with rows or pages, and passes keys and clicks on to its CellCursor.
#include "runtime/window/datawindow.h"

#include <QCoreApplication>
#include <QHelpEvent>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QToolTip>

#include "runtime/database/faults.h"
#include "runtime/window/editing/cellcursor.h"
#include "runtime/window/view/pageview.h"
#include "runtime/window/view/rowview.h"

// The cursor gets the control while the members declared after cursor_ don't exist yet, so its
// constructor mustn't use them. An empty definition leaves the control without one until
// set_definition() is called.
DataWindow::DataWindow(QWidget& owner, const char* name, const QString& definition, const Place& place,
                       QWidget* parent)
    : Control(owner, name, place, parent), cursor_(std::make_unique<CellCursor>(*this)) {
  setFocusPolicy(Qt::StrongFocus);
  set_border(true);
  viewport()->setBackgroundRole(QPalette::Window);
  // Without tracking, Qt sends mouse moves only while a button is held, and pointer_ would be
  // outdated in object_under_pointer().
  viewport()->setMouseTracking(true);
  // QAbstractScrollArea sends the viewport's vertical wheel events on to this scroll bar, so a
  // filter here sees them as well as those over the bar itself.
  verticalScrollBar()->installEventFilter(this);
  if (!definition.isEmpty()) set_definition(definition);
}

// Defined here because the header only declares View and CellCursor, and a unique_ptr can't delete
// an incomplete type.
DataWindow::~DataWindow() = default;

void DataWindow::set_border(bool lowered) {
  setFrameStyle(lowered ? QFrame::Panel | QFrame::Sunken : QFrame::NoFrame);
}

void DataWindow::set_scroll_bars(bool when_needed) {
  const auto policy = when_needed ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff;
  setHorizontalScrollBarPolicy(policy);
  setVerticalScrollBarPolicy(policy);
}

bool DataWindow::press_window_button(int key) {
  Window* window = Window::holding(this);
  return window && window->press_button(key);
}

// ---- typing

int DataWindow::accept() { return cursor_->accept(); }
bool DataWindow::is_typing() const { return cursor_->is_typing(); }
bool DataWindow::is_refused() const { return cursor_->is_refused(); }
void DataWindow::refuse_text_until_moved() {
  // A query row, or a new record that the cursor is already in, is there to be filled, so for
  // these the call has no effect.
  const bool is_to_be_filled = is_query_mode() || (is_new(status(row())) && cursor_->is_in_record());
  if (!is_to_be_filled) cursor_->refuse_text_until_moved();
}
bool DataWindow::next_field() { return cursor_->move_field(1); }
bool DataWindow::next_field_round(Round round) { return cursor_->move_round(round); }

bool DataWindow::first_field() {
  const auto first = Fields(*this).first(row());
  return first && set_column(first->column);
}

// Accepts the typed text before the row changes. If it is refused, or the cursor may not go there,
// the row stays and the result is false. While a text is already being accepted, both checks are
// skipped, so that a function called meanwhile can change the row without starting a second
// acceptance inside the first.
bool DataWindow::make_current(int row) {
  const bool may_go = cursor_->is_accepting() || (accept() > 0 && cursor_->may_go_to(row));
  return may_go && DataStore::set_row(row);
}

bool DataWindow::set_row(int row) {
  if (!make_current(row)) return false;
  // The row is already current when the scrolling starts. In a form, scrollContentsBy() makes the
  // visible record current, and here it finds nothing left to change.
  show_cursor();
  cursor_->arrive();
  return true;
}

// Going to the column where the cursor already is succeeds without accepting the text. A column
// that can't take the cursor is turned down before accept(), so that a useless call doesn't
// disturb the typed text.
bool DataWindow::set_column(const Name& column) {
  const Fields::Cell cell{row(), column.folded()};
  if (cell.column == cursor_->column()) return true;
  if (!Fields(*this).takes_cursor(cell)) return false;
  if (!cursor_->is_accepting() && accept() < 0) return false;
  cursor_->enter(cell);
  // Comes after enter(), because show_cursor() asks the cursor for its column.
  show_cursor();
  return true;
}

void DataWindow::row_refused(int row, const Name& column) {
  // If leaving the current row would lose unsaved changes, the window returns 1, and the cursor stays there.
  const bool stays = tell("rowrefused") == 1;
  // The result 1 matters only if the cursor would have to change rows. If row 3 is current, a
  // refused row 5 is then left alone, but a refused row 3 still gets the cursor in its column.
  // row_returned() passes no column, so the focus isn't taken.
  if ((stays && row != this->row()) || !set_row(row) || column.is_empty()) return;
  take_focus();
  set_column(column);
}

bool DataWindow::go_to(int row, const Name& column) {
  return (cursor_->is_accepting() || accept() > 0) && cursor_->go_to({row, column.folded()});
}

Text DataWindow::column_name() const { return cursor_->column(); }
Text DataWindow::edit_text() const { return cursor_->text(); }
Text DataWindow::typed_text() const { return cursor_->editor() ? Text(cursor_->editor()->typed()) : ""; }
bool DataWindow::is_choice() const { return cursor_->editor() && cursor_->editor()->is_choice(); }
void DataWindow::set_edit_text(const Text& text) { cursor_->set_text(text.text()); }

void DataWindow::select_text(int start, int length) {
  // The caller counts from 1 and the editor from 0: select_text(1, 3) selects the first three
  // characters.
  if (cursor_->editor()) cursor_->editor()->select(start - 1, length);
}

void DataWindow::cut_to_clipboard() {
  if (cursor_->editor()) cursor_->editor()->cut();
}

void DataWindow::copy_to_clipboard() {
  if (cursor_->editor()) cursor_->editor()->copy();
}

void DataWindow::paste_from_clipboard() {
  if (cursor_->editor()) cursor_->editor()->paste();
}

int DataWindow::update() { return accept() < 0 ? -1 : DataStore::update(); }

void DataWindow::set(int row, const Name& column, const Value& value) {
  DataStore::set(row, column, value);
  // If the cursor is in this very cell, it must show the new value, or the user would go on seeing
  // the old one.
  if (row == this->row() && column.folded() == cursor_->column()) cursor_->show_written_value();
}

void DataWindow::set_query_mode(bool on) {
  // A refused text leaves the mode unchanged.
  if (accept() < 0) return;
  cursor_->definition_changed();
  DataStore::set_query_mode(on);
  if (on) cursor_->arrive();
}

// ---- notices from the DataStore

void DataWindow::definition_changed() {
  cursor_->definition_changed();
  // The new definition may be of another kind, and the kind decides which class of view is created
  // next.
  view_.reset();
  show_changes();
}

void DataWindow::rows_changed() {
  // Makes the next arrange() scroll to the current row, whose position may have changed.
  has_other_rows_ = true;
  show_changes();
}

void DataWindow::value_changed(int, int) { show_changes(); }

void DataWindow::list_changed() {
  if (cursor_->editor()) cursor_->editor()->list_changed();
  show_changes();
}

void DataWindow::row_focus_changed(int row) {
  cursor_->leave_lost_row();
  // The window's function may itself move the cursor or change the rows, so settle() has to come
  // after it.
  tell("rowfocuschanged", row);
  cursor_->settle();
}

// ---- layout

bool DataWindow::shows_pages() const {
  const Definition::Kind kind = definition().kind;
  return preview_ || kind == Definition::Kind::Report || kind == Definition::Kind::Crosstab ||
         kind == Definition::Kind::RichText;
}

// Whether the control shows one record at a time, as a form does unless it shows pages.
bool DataWindow::shows_records() const {
  return definition().kind == Definition::Kind::Form && !shows_pages();
}

// Creates the view when it is first needed, and measures it if something has changed since the
// last time. A new definition, set_preview() and set_rulers() can delete the view, so don't keep
// the reference across calls that may reach them.
View& DataWindow::view() {
  if (!view_) {
    if (shows_pages())
      view_ = std::make_unique<PageView>(*this, print_properties_, rulers_);
    else
      view_ = std::make_unique<RowView>(*this);
    is_arranged_ = false;
  }
  if (!is_arranged_) arrange();
  return *view_;
}

// Call this only while shows_pages() is false: otherwise the view is a PageView, and the cast is
// invalid.
RowView& DataWindow::rows() { return static_cast<RowView&>(view()); }

QColor DataWindow::paper() const {
  return definition().colour.is_null() ? palette().color(QPalette::Window) : colour_of(definition().colour);
}

void DataWindow::show_changes() {
  // Of 100 changes in a row, the first posts the event and clears is_arranged_, and the other 99
  // find it cleared. If view() is called in between, the next change posts another event.
  if (is_arranged_) QCoreApplication::postEvent(this, new QEvent(QEvent::LayoutRequest));
  is_arranged_ = false;
  viewport()->update();
}

// Measures the rows or pages, and adapts the scroll bars and the editor to them.
void DataWindow::arrange() {
  // Set before the work, so that a call of view() from one of the steps below returns the view
  // instead of starting arrange() again.
  is_arranged_ = true;
  // Setting a range can show or hide a scroll bar, which resizes the viewport at once. Meanwhile
  // resizeEvent() only marks the layout as outdated, for the next view(), and scrollContentsBy()
  // does nothing.
  const QScopedValueRollback arranging(is_arranging_, true);
  view_->refresh();
  view_->resize(viewport()->size(), zoom_);
  const auto fit = [](QScrollBar* scroll_bar, const View::Bar& bar) {
    scroll_bar->setSingleStep(bar.step);
    scroll_bar->setPageStep(bar.page);
    scroll_bar->setRange(0, bar.last);
  };
  fit(horizontalScrollBar(), view_->across());
  fit(verticalScrollBar(), view_->down());
  // Must follow the new ranges, because a scroll bar cuts off a value beyond its range. The flag
  // is also cleared for pages, which aren't scrolled.
  if (std::exchange(has_other_rows_, false) && !shows_pages())
    verticalScrollBar()->setValue(view_->position_of(row()));
  // Passes the position on directly, because scrollContentsBy() ignores the scroll bars during
  // arrange().
  view_->scroll(horizontalScrollBar()->value(), verticalScrollBar()->value());
  cursor_->place_editor();
}

// Adds the three fixed bands to the needed height of each row: bands of 80, 0 and 60 and three
// rows of 70 give 350. Pages give 0.
int DataWindow::content_height() {
  if (shows_pages()) return 0;
  const auto& heights = definition().heights;
  int height = heights[Band::Header] + heights[Band::Summary] + heights[Band::Footer];
  for (int row = 1; row <= row_count(); ++row) height += rows().needed_height(row);
  return height;
}

void DataWindow::scroll_to_row(int row) {
  // Row 0, which stands for no current row, and rows past the end are ignored.
  if (row >= 1 && row <= row_count()) verticalScrollBar()->setValue(view().position_of(row));
}

// Scrolls to the current row and, because a row may be larger than the visible area, to the current field.
// While the control is hidden, the area's size isn't known, so only the row is scrolled into view.
void DataWindow::show_cursor() {
  if (shows_pages()) return;
  scroll_to_row(row());
  const int field = definition().object_index(cursor_->column());
  // A column without an object in the definition has a negative index; then the scrolling to the
  // row is enough.
  if (!isVisible() || row() == 0 || field < 0) return;
  const QPoint position = rows().position_of(row(), definition().objects[std::size_t(field)]);
  horizontalScrollBar()->setValue(position.x());
  verticalScrollBar()->setValue(position.y());
}

int DataWindow::first_row_on_page() { return view().first_row(); }
int DataWindow::last_row_on_page() { return view().last_row(); }

void DataWindow::set_row_mark(RowMark mark) {
  row_mark_ = mark;
  // A mark takes no room, so nothing needs to be measured again.
  viewport()->update();
}

DataWindow::Spot DataWindow::at(QPoint point) {
  const View::Spot spot = view().at(point);
  return {spot.row, spot.object ? Text(spot.object->name) : Text()};
}

DataWindow::Spot DataWindow::object_under_pointer() {
  // Before the first mouse event, pointer_ is (-1, -1), which lies outside the viewport, so the
  // result is empty.
  return viewport()->rect().contains(pointer_) ? at(pointer_) : Spot();
}

QRect DataWindow::place_of(int row, const Name& object) {
  const int index = definition().object_index(object);
  return index < 0 ? QRect() : view().place_of(row, definition().objects[std::size_t(index)]);
}

// ---- pages

void DataWindow::set_preview(bool preview) {
  // Without a real change, the view and its measurements are kept.
  if (preview == preview_) return;
  preview_ = preview;
  view_.reset();
  show_changes();
}

void DataWindow::set_rulers(bool rulers) {
  rulers_ = rulers;
  // A PageView is given the rulers when it is created, so it must be created anew; a RowView has
  // none.
  if (shows_pages()) view_.reset();
  show_changes();
}

// Keeps the same part of the page in view: at position 400, going from 100 to 150 percent leads to
// 600. The position is read before view() sets the new range and written after it, because the old
// range might cut it off. zoomchanged is sent even if the limits leave the zoom as it was.
void DataWindow::set_zoom(int percent) {
  const int from = std::exchange(zoom_, std::clamp(percent, 10, 500));
  const int position = verticalScrollBar()->value();
  is_arranged_ = false;
  view();
  if (shows_pages()) verticalScrollBar()->setValue(int(qint64(position) * zoom_ / from));
  viewport()->update();
  tell("zoomchanged", zoom_);
}

void DataWindow::set_print_properties(const PrintProperties& properties) {
  print_properties_ = properties;
  show_changes();
}

Fault DataWindow::print_report() {
  if (print_properties_.document_name == "") print_properties_.document_name = window()->windowTitle();
  if (Fault fault = print(*this, print_properties_)) return fault;
  // Reached only if printing succeeded; after a fault the properties stay as they are.
  print_properties_.begin_anew();
  return {};
}

// ---- drawing and scrolling

// Draws once into an unseen picture, because drawing may query the database: the window then appears with its
// data, not empty.
void DataWindow::showEvent(QShowEvent* event) {
  QAbstractScrollArea::showEvent(event);
  // A spontaneous event comes from the window system, for example when a minimised window is
  // restored; the data was then drawn before.
  if (event->spontaneous()) return;
  QImage unseen(1, 1, QImage::Format_RGB32);
  QPainter painter(&unseen);
  read_to_draw([&] { view().draw(painter); });
}

void DataWindow::paintEvent(QPaintEvent*) {
  // Fetched before the painter starts, because arranging can move the scroll bars, the viewport
  // and the editor.
  View& view = this->view();
  QPainter painter(viewport());
  painter.fillRect(viewport()->rect(), paper());
  if (is_query_mode()) show_fields(painter);
  read_to_draw([&] { view.draw(painter); });
  // Pages have neither a row mark nor a cursor, and mark_current_row() needs a RowView.
  if (shows_pages()) return;

  mark_current_row(painter);
  cursor_->draw(painter);
}

// In query mode, criteria can be typed into all columns, so all look like fields.
void DataWindow::show_fields(QPainter& painter) {
  for (const DrawingObject& object : definition().objects)
    if (object.kind == DrawingObject::Kind::Column && object.band == Band::Detail)
      painter.fillRect(view().place_of(row(), object), palette().color(QPalette::Base));
}

void DataWindow::mark_current_row(QPainter& painter) {
  const QRect row = rows().place_of(this->row());
  // If no field shows that the control has the focus, a frame around the row does, except in a form.
  const bool has_keyboard = definition().kind != Definition::Kind::Form && cursor_->has_keyboard() &&
                            cursor_->column().isEmpty() && !is_selected(this->row());
  if (row.isEmpty() || (row_mark_ == RowMark::None && !has_keyboard)) return;
  painter.setPen(QPen(palette().color(QPalette::WindowText), 1, Qt::DotLine));
  // With a pen one pixel wide, drawRect() covers one pixel more than the given size, so a row 200
  // pixels wide needs a width of 199.
  if (row_mark_ != RowMark::Hand) return painter.drawRect(row.adjusted(0, 0, -1, -1));

  // A hand that points at the row.
  painter.save();
  painter.translate(row.left() + 1, row.center().y() - 5);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(palette().color(QPalette::WindowText));
  painter.setBrush(Qt::white);
  // The half coordinates put the thin outlines on pixel centres, so that antialiasing doesn't
  // spread them over two pixels.
  painter.drawRoundedRect(QRectF(0.5, 1.5, 8, 9), 2, 2);
  painter.drawRoundedRect(QRectF(4.5, 1.5, 11, 3), 1.5, 1.5);
  painter.restore();
}

void DataWindow::resizeEvent(QResizeEvent* event) {
  QAbstractScrollArea::resizeEvent(event);
  is_arranged_ = false;
  if (!is_arranging_) view();
}

void DataWindow::scrollContentsBy(int, int dy) {
  if (is_arranging_) return;
  view().scroll(horizontalScrollBar()->value(), verticalScrollBar()->value());
  cursor_->place_editor();
  viewport()->update();
  // Scrolling sideways changes neither the record nor the position that scrollvertical reports.
  if (dy == 0) return;
  // In a form, the visible record becomes the current one, so that nobody deletes a record that he can't see.
  const int shown = view().first_row();
  // If the record can't be left, the bar goes back to it. That calls this function again, which
  // now finds the current record visible and sends scrollvertical, so the outer call ends without
  // sending it. make_current() is used because set_row() would count as a move of the user.
  if (shows_records() && shown != row() && !make_current(shown)) return scroll_to_row(row());
  tell("scrollvertical", verticalScrollBar()->value());
}

bool DataWindow::scroll_by(const QKeyEvent& event) {
  // Returns true so that each case reports its key as used; the zoom cases add it with a comma,
  // because set_zoom() returns nothing.
  const auto scroll = [](QScrollBar* scroll_bar, QAbstractSlider::SliderAction action) {
    scroll_bar->triggerAction(action);
    return true;
  };
  switch (event.key()) {
    case Qt::Key_Up: return scroll(verticalScrollBar(), QAbstractSlider::SliderSingleStepSub);
    case Qt::Key_Down: return scroll(verticalScrollBar(), QAbstractSlider::SliderSingleStepAdd);
    case Qt::Key_PageUp: return scroll(verticalScrollBar(), QAbstractSlider::SliderPageStepSub);
    case Qt::Key_PageDown: return scroll(verticalScrollBar(), QAbstractSlider::SliderPageStepAdd);
    case Qt::Key_Home: return scroll(verticalScrollBar(), QAbstractSlider::SliderToMinimum);
    case Qt::Key_End: return scroll(verticalScrollBar(), QAbstractSlider::SliderToMaximum);
    case Qt::Key_Left: return scroll(horizontalScrollBar(), QAbstractSlider::SliderSingleStepSub);
    case Qt::Key_Right: return scroll(horizontalScrollBar(), QAbstractSlider::SliderSingleStepAdd);
    case Qt::Key_Plus: return set_zoom(zoom_ + 10), true;
    case Qt::Key_Minus: return set_zoom(zoom_ - 10), true;
    default: return false;
  }
}

bool DataWindow::event(QEvent* event) {
  switch (event->type()) {
    case QEvent::LayoutRequest:
      // Arranges the changed rows first, so that the cursor is refreshed on the new layout.
      view();
      cursor_->refresh();
      return true;
    case QEvent::KeyPress:  // also Tab, with which Qt would leave the control at once
      keyPressEvent(static_cast<QKeyEvent*>(event));
      return true;
    default: return QAbstractScrollArea::event(event);
  }
}

bool DataWindow::viewportEvent(QEvent* event) {
  if (event->type() != QEvent::ToolTip) return QAbstractScrollArea::viewportEvent(event);
  const auto* help = static_cast<QHelpEvent*>(event);
  const DrawingObject* object = view().at(help->pos()).object;
  if (object && !(object->tip_title + object->tip).isEmpty()) {
    // The escaping shows characters such as an ampersand as they are, instead of letting the
    // tooltip read them as HTML. Line ends become HTML breaks below.
    QStringList lines = object->tip.toHtmlEscaped().remove(u'\r').split(u'\n');
    if (!object->tip_title.isEmpty()) lines.prepend("<b>" + object->tip_title.toHtmlEscaped() + "</b>");
    QToolTip::showText(help->globalPos(), "<p style='white-space:pre'>" + lines.join("<br>") + "</p>",
                       viewport());
  } else {
    QToolTip::hideText();
  }
  return true;
}

// ---- keys

void DataWindow::keyPressEvent(QKeyEvent* event) {
  // Accepted in advance, so that Qt doesn't offer the key to the parent as well. What the cursor
  // doesn't use goes to pass_on().
  event->accept();
  if (!cursor_->press(*event)) cursor_->pass_on(*event);
}

void DataWindow::focusInEvent(QFocusEvent*) { cursor_->focus_moved(); }
void DataWindow::focusOutEvent(QFocusEvent*) { cursor_->focus_moved(); }

// ---- pointer

void DataWindow::mousePressEvent(QMouseEvent* event) {
  pointer_ = event->position().toPoint();
  const View::Spot spot = view().at(pointer_);
  // The name is taken now, because click() can call functions of the window that replace the
  // definition, and with it the object.
  const Text object = spot.object ? spot.object->name : QString();
  if (spot.object && spot.object->kind == DrawingObject::Kind::Button) {
    // The button acts only when the mouse is released over it; until then its name is kept. The
    // cursor stays where it is.
    if (event->button() == Qt::LeftButton) pressed_button_ = object.text();
    return;
  }
  // If the cursor turns the click down, the window doesn't get the clicked event either.
  if (spot.row > 0 && !cursor_->click({spot.row, object.text()}, *event)) return;
  if (spot.row == 0 && !spot.object && !shows_records()) cursor_->click_below();
  if (event->button() == Qt::LeftButton) tell("clicked", spot.row, object);
}

void DataWindow::mouseReleaseEvent(QMouseEvent* event) {
  const Spot spot = at(event->position().toPoint());
  // Cleared on each release, so a press counts once, and releasing the mouse elsewhere cancels it.
  const QString pressed = std::exchange(pressed_button_, QString());
  if (!pressed.isEmpty() && spot.object == pressed) tell("buttonclicked", spot.row, spot.object);
}

// Qt sends this instead of a second press, so a double click on a button sends buttonclicked once,
// after the first release, and then doubleclicked.
void DataWindow::mouseDoubleClickEvent(QMouseEvent* event) {
  pointer_ = event->position().toPoint();
  const Spot spot = at(pointer_);
  if (event->button() == Qt::LeftButton) tell("doubleclicked", spot.row, spot.object);
}

void DataWindow::mouseMoveEvent(QMouseEvent* event) { pointer_ = event->position().toPoint(); }

// In a form, the mouse wheel doesn't leave a record into which the user is typing.
bool DataWindow::eventFilter(QObject* part, QEvent* event) {
  if (part != verticalScrollBar() || event->type() != QEvent::Wheel || !shows_records() ||
      !cursor_->is_in_record())
    return QAbstractScrollArea::eventFilter(part, event);
  const int step = static_cast<QWheelEvent*>(event)->angleDelta().y() > 0 ? -1 : 1;
  // True swallows the wheel event. The test looks one unit further in the wheel's direction, so a
  // record taller than the control can still be scrolled up to its edge.
  return rows().row_at(verticalScrollBar()->value() + step) != row();
}

void DataWindow::wheelEvent(QWheelEvent* event) {
  // Without Ctrl, or over rows, the base class scrolls, and its event passes through
  // eventFilter().
  if (!shows_pages() || !(event->modifiers() & Qt::ControlModifier))
    return QAbstractScrollArea::wheelEvent(event);
  set_zoom(zoom_ + (event->angleDelta().y() > 0 ? 10 : -10));
}

// Passes the event on to the field, because a right click has just opened an editor there. If the editor
// ignores the event, Qt sends it here again, now with spontaneous() false: then it mustn't be passed on.
void DataWindow::contextMenuEvent(QContextMenuEvent* event) {
  QWidget* field = viewport()->childAt(event->pos());
  // Where no child widget lies, the event is ignored, so that Qt offers it to the parent.
  if (!field || !event->spontaneous()) return event->ignore();
  // The field expects the position in its own coordinates, not in those of the viewport.
  QContextMenuEvent asked(event->reason(), field->mapFrom(viewport(), event->pos()), event->globalPos());
  QCoreApplication::sendEvent(field, &asked);
}
