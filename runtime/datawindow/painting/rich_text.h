// A document with headings, lists, tabs and colours, written as HTML. `{column}` stands for what a column
// shows.
#pragma once

#include <QPainter>
#include <QRect>

#include "runtime/datawindow/store.h"

// `dot` is what a pixel of 100 percent measures. No line is broken where one of its pages ends.
void draw_rich_text(QPainter& painter, const QRect& place, double dot, int page_height, const QString& html);

// The object's text with the row's values in it.
QString rich_text_of_row(const DataStore& store, const DrawingObject& object, int row);

// Without its looks.
QStringList lines_of_rich_text(const QString& html);
