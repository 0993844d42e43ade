// Scales pictures, and draws titles in their own font.
#include "runtime/window/texts.h"

#include <QStyleOptionGroupBox>
#include <QStylePainter>

#include "runtime/drawing/pictures.h"
#include "runtime/window/services.h"

// Shows texts, pictures, frames and links, mostly by setting up the Qt widget under each control.
// Two classes paint for themselves: StaticText when it is limited to one line, and GroupBox for
// the font of its title. Picture keeps its icon and makes a new pixmap from it at each change of
// size. Hyperlink passes a click on to open_web_page().
StaticText::StaticText(QWidget& owner, const char* name, const Text& text, const Place& place,
                       QWidget* parent)
    : Control(owner, name, place, parent) {
  setTextFormat(Qt::PlainText);
  setWordWrap(true);
  set_alignment(Qt::AlignLeft);
  set_text(text);
}

void StaticText::set_text(const Text& text) {
  setText(text.text());
  // The tip holds the full text that paintEvent() may cut off, so it must change along with it.
  if (is_one_line_) set_tip(text);
}

void StaticText::set_lowered_border() { setFrameStyle(QFrame::Panel | QFrame::Sunken); }

void StaticText::set_one_line() {
  is_one_line_ = true;
  // Covers the text that was set before this call; set_text() takes care of later ones.
  set_tip(text());
}

void StaticText::paintEvent(QPaintEvent* event) {
  if (!is_one_line_) return QLabel::paintEvent(event);
  QPainter painter(this);
  // QLabel's own painting is skipped here, so a border from set_lowered_border() has to be drawn
  // by hand.
  drawFrame(&painter);
  const QRect room = contentsRect().adjusted(3, 0, -3, 0);
  // One line is centred vertically and starts at the left, whatever set_alignment() was given.
  painter.drawText(room, Qt::AlignVCenter | Qt::TextSingleLine,
                   fontMetrics().elidedText(QLabel::text(), Qt::ElideRight, room.width()));
}

void StaticText::set_background(const Value& colour) {
  // Kept as it was given, so that background() returns the caller's number and not the converted
  // colour.
  background_ = colour;
  QPalette palette = this->palette();
  palette.setColor(backgroundRole(), colour_of(colour));
  setPalette(palette);
  // Without this, Qt wouldn't paint the new palette colour behind the text.
  setAutoFillBackground(true);
}

Picture::Picture(QWidget& owner, const char* name, const Text& picture, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  set_picture(picture);
}

void Picture::set_picture(const Text& name) {
  icon_ = picture_named(name);
  setPixmap(icon_.pixmap(size()));
}

void Picture::resizeEvent(QResizeEvent* event) {
  QLabel::resizeEvent(event);
  // Starts from the icon again, because scaling the last pixmap would lose detail each time.
  setPixmap(icon_.pixmap(size()));
}

Rectangle::Rectangle(QWidget& owner, const char* name, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  setFrameStyle(QFrame::Box | QFrame::Plain);
}

void Rectangle::set_fill(const Value& colour) {
  QPalette palette = this->palette();
  palette.setColor(QPalette::Window, colour_of(colour));
  setPalette(palette);
  setAutoFillBackground(true);
}

GroupBox::GroupBox(QWidget& owner, const char* name, const Text& title, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  setTitle(title.text());
}

void GroupBox::paintEvent(QPaintEvent*) {
  QStylePainter painter(this);
  QStyleOptionGroupBox option;
  initStyleOption(&option);
  // The style measures the title with these metrics but draws it with the painter's font, so both
  // must be set alike. Changing the widget's own font instead would pass it on to the controls
  // inside.
  option.fontMetrics = QFontMetrics(title_font_);
  painter.setFont(title_font_);
  painter.drawComplexControl(QStyle::CC_GroupBox, option);
}

Hyperlink::Hyperlink(QWidget& owner, const char* name, const Text& text, const Text& address,
                     const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  // Escaping keeps characters such as & and < from being read as HTML. Both values go into one
  // arg() call, so a "%2" inside the address isn't replaced by the text.
  setText(QString("<a href=\"%1\">%2</a>").arg(address.text().toHtmlEscaped(), text.text().toHtmlEscaped()));
  setTextInteractionFlags(Qt::LinksAccessibleByMouse | Qt::LinksAccessibleByKeyboard);
  connect(this, &QLabel::linkActivated, this, [](const QString& target) { open_web_page(target); });
}
