// Draws a document with headings, lists, tabs and colours, written as HTML. `{column}` is replaced by the
// column's value.
#pragma once

#include <QPainter>
#include <QRect>

#include "runtime/datawindow/store.h"

// `dot` is the size of a screen pixel at 100 percent. No line of text is cut where a page ends.
void draw_rich_text(QPainter& painter, const QRect& place, double dot, int page_height, const QString& html);

// The object's text with the row's values in it.
QString rich_text_of_row(const DataStore& store, const DrawingObject& object, int row);

// Returns the document's plain text.
QStringList lines_of_rich_text(const QString& html);
