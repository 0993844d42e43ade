// Draws the rows like any list, in a pop-up.
#include "runtime/window/editing/droplist.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QScreen>
#include <QScrollBar>

#include "runtime/database/faults.h"
#include "runtime/drawing/colours.h"
#include "runtime/window/events.h"

namespace {

constexpr int rows_at_most = 12;

}  // namespace

DropList::DropList(QWidget* editor, DataStore& rows)
    : QAbstractScrollArea(editor), editor_(editor), rows_(rows), view_(rows) {
  setWindowFlags(Qt::Popup);
  setFrameStyle(QFrame::Box | QFrame::Plain);
  setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  setFocusPolicy(Qt::NoFocus);
  setAttribute(Qt::WA_NoMouseReplay);
  viewport()->setMouseTracking(true);
}

// Opens the list below its field, or above it near the bottom of the screen. It is at least as wide as the
// field.
void DropList::open(int row) {
  const QRect field(editor_->mapToGlobal(QPoint()), editor_->size());
  const QRect screen = editor_->screen()->availableGeometry();
  const QSize size = wanted_size().expandedTo({field.width(), 0}).boundedTo(screen.size());
  const bool fits_below = field.bottom() + size.height() <= screen.bottom();
  const int left =
      std::clamp(field.left(), screen.left(), std::max(screen.left(), screen.right() - size.width()));
  setGeometry({{left, fits_below ? field.bottom() + 1 : field.top() - size.height()}, size});
  show();
  mark(row);
}

QSize DropList::wanted_size() const {
  const Definition& definition = rows_.definition();
  const Scale scale;
  const int rows = std::clamp(rows_.row_count(), 1, rows_at_most);
  const int height =
      scale.down(definition.heights[Band::Header]) + rows * scale.down(definition.heights[Band::Detail]);
  const int bar = rows_.row_count() > rows ? verticalScrollBar()->sizeHint().width() : 0;
  const QSize frame(2 * frameWidth(), 2 * frameWidth());
  return QSize(scale.across(BandPainter(rows_).width()) + bar, height) + frame;
}

void DropList::mark(int row) {
  rows_.select(0, false);
  if (row > 0) {
    rows_.select(row, true);
    verticalScrollBar()->setValue(view_.position_of(row));
  }
  viewport()->update();
}

// Passes a click beside the list on to the field there, because the user means to type in it. Qt itself would
// only close the list.
bool DropList::event(QEvent* event) {
  if (event->type() != QEvent::MouseButtonPress) return QAbstractScrollArea::event(event);
  const auto& press = static_cast<QMouseEvent&>(*event);
  const QPointF point = press.globalPosition();
  if (geometry().contains(point.toPoint())) return true;  // a click on the list's frame does nothing
  hide();
  QWidget* fields = editor_->parentWidget()->parentWidget();
  const QPoint place = fields->mapFromGlobal(point.toPoint());
  // A click on the list's own field only closes the list.
  if (fields->rect().contains(place) && !fields->childAt(place))
    post(*fields, [fields, place, point, button = press.button()] {
      QMouseEvent click(QEvent::MouseButtonPress, place, point, button, button, {});
      QCoreApplication::sendEvent(fields, &click);
    });
  return true;
}

void DropList::paintEvent(QPaintEvent*) {
  QPainter painter(viewport());
  painter.fillRect(viewport()->rect(), colour_of(qint64(rows_.colour())));
  read_to_draw([&] { view_.draw(painter); });
  const int pointed = row_at(viewport()->mapFromGlobal(QCursor::pos()));
  if (pointed == 0) return;
  painter.setPen(palette().color(QPalette::Highlight));
  painter.drawRect(view_.place_of(pointed).adjusted(0, 0, -1, -1));
}

void DropList::resizeEvent(QResizeEvent*) {
  view_.resize(viewport()->size(), 100);
  const View::Bar bar = view_.down();
  verticalScrollBar()->setRange(0, bar.last);
  verticalScrollBar()->setPageStep(bar.page);
}

void DropList::scrollContentsBy(int, int) {
  view_.scroll(0, verticalScrollBar()->value());
  viewport()->update();
}

int DropList::row_at(QPoint point) { return viewport()->rect().contains(point) ? view_.at(point).row : 0; }

// Only frames the row under the pointer: if it selected the row, a nudged mouse would change what the keys
// have chosen.
void DropList::mouseMoveEvent(QMouseEvent*) { viewport()->update(); }

// Ignores the pressed mouse wheel, which a user may press while turning it.
void DropList::mouseReleaseEvent(QMouseEvent* event) {
  const int row = row_at(event->position().toPoint());
  if (row > 0 && event->button() == Qt::LeftButton) on_chosen(row);
}

void DropList::keyPressEvent(QKeyEvent* event) { QCoreApplication::sendEvent(editor_, event); }
