// The graphs of reports: a line through the months, or a pie of the accounts.
#pragma once

#include <QPainter>

#include "runtime/datawindow/painting/typeface.h"
#include "runtime/datawindow/store.h"

struct GraphPoint {
  Value category;
  Decimal value;
};

// Returns one point for each category, in the order of the rows in view; rows of the same category are added
// up.
std::vector<GraphPoint> graph_points(const DataStore& store, const DrawingObject& object);

struct GraphCanvas {
  QPainter& painter;
  QRect place;
  double dot;  // the unit of all distances: a screen pixel at 100 percent, in device pixels
  Typefaces& typefaces;
};

void draw_line_graph(const GraphCanvas& canvas, const Graph& graph, const std::vector<GraphPoint>& points);
// A negative amount has no slice, but it counts in the sum from which the percentages are computed. So the
// labels agree with a report's column of percentages.
void draw_pie_graph(const GraphCanvas& canvas, const Graph& graph, const std::vector<GraphPoint>& points);
