// Lays documents out at 96 dots per inch, and draws them at any size.
#include "runtime/datawindow/painting/rich_text.h"

#include <QAbstractTextDocumentLayout>
#include <QImage>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextDocument>
#include <QTextList>

#include "runtime/drawing/fonts.h"

// Builds a fresh QTextDocument for each call, either to paint HTML or to read its lines. The
// fields in an object's text are first replaced by a row's values, which gives HTML for both uses.
// Both set this style before the HTML, because Qt applies a default style sheet only to HTML that
// is set later.
static constexpr const char* style =
    "p, li, ul, ol { margin-top: 0; margin-bottom: 0 } p, li { white-space: pre-wrap }";

void draw_rich_text(QPainter& painter, const QRect& place, double dot, int page_height, const QString& html) {
  // 3780 dots per metre are 96 per inch. The layout measures fonts by this image, not by the
  // painter's device, so lines break alike at any scale.
  QImage screen(1, 1, QImage::Format_RGB32);
  screen.setDotsPerMeterX(3780);
  screen.setDotsPerMeterY(3780);
  QTextDocument document;
  document.documentLayout()->setPaintDevice(&screen);
  document.setDocumentMargin(0);
  document.setIndentWidth(48);  // half an inch, like the tab stops
  QTextOption option = document.defaultTextOption();
  option.setTabStopDistance(48);
  document.setDefaultTextOption(option);
  document.setDefaultFont(text_font(10));
  document.setDefaultStyleSheet(style);
  document.setHtml(html);
  // Divided by `dot` because scale() multiplies by it again: 1200 pixels with a `dot` of 2.5 are
  // laid out 480 wide.
  document.setPageSize({place.width() / dot, page_height / dot});

  painter.save();
  painter.translate(place.topLeft());
  painter.scale(dot, dot);
  // Read after translate() and scale(), so that the clip is in the document's coordinates.
  const QRectF visible = painter.hasClipping() ? painter.clipBoundingRect() : QRectF();
  document.drawContents(&painter, visible);
  painter.restore();
}

QString rich_text_of_row(const DataStore& store, const DrawingObject& object, int row) {
  static const QRegularExpression field("\\{(\\w+)\\}");
  QString text;
  qsizetype done = 0;
  for (auto fields = field.globalMatch(object.text); fields.hasNext();) {
    const QRegularExpressionMatch match = fields.next();
    text += QStringView(object.text).mid(done, match.capturedStart() - done);
    // Escaped, so that a "<" in a value is shown and doesn't begin a tag.
    text += store.get(row, match.captured(1)).text().toHtmlEscaped();
    done = match.capturedEnd();
  }
  return text + object.text.mid(done);
}

QStringList lines_of_rich_text(const QString& html) {
  QTextDocument document;
  document.setDefaultStyleSheet(style);
  document.setHtml(html);
  QStringList lines;
  for (QTextBlock block = document.begin(); block.isValid(); block = block.next())
    lines << (block.textList() ? block.textList()->itemText(block) + ' ' : QString()) + block.text();
  return lines;
}
