// The graphs of reports: a line through the months, or a pie of the accounts.
#pragma once

#include <QPainter>

#include "runtime/datawindow/painting/typeface.h"
#include "runtime/datawindow/store.h"

struct GraphPoint {
  Value category;
  Decimal value;
};

// One point for each category of the rows in view, in their order; equal categories are added up.
std::vector<GraphPoint> graph_points(const DataStore& store, const DrawingObject& object);

struct GraphCanvas {
  QPainter& painter;
  QRect place;
  double dot;  // what a pixel of 100 percent measures
  Typefaces& typefaces;
};

void draw_line_graph(const GraphCanvas& canvas, const Graph& graph, const std::vector<GraphPoint>& points);
// Negative amounts have no slice, but they count: each slice is labelled with its part of the sum of all, as
// a column of percentages tells it.
void draw_pie_graph(const GraphCanvas& canvas, const Graph& graph, const std::vector<GraphPoint>& points);
