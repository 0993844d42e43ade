// The paper that a report asks for by its width, and where it is cut when no paper is wide enough.
#pragma once

#include <QPageLayout>
#include <QSize>
#include <vector>

#include "runtime/datawindow/printing.h"

struct Paper {
  QPageSize::PageSizeId kind = QPageSize::Letter;
  QPageLayout::Orientation orientation = QPageLayout::Portrait;
  QSize size{3730, 4224};  // layout units

  static constexpr double margin = 0.25;                       // inches
  static constexpr int margin_across = 110, margin_down = 96;  // the same
  QSize room() const { return size - QSize(2 * margin_across - 1, 2 * margin_down); }

  // The smallest that takes the width; a wider report takes several sheets side by side.
  static Paper for_width(int width, PrintProperties::Orientation orientation);
};

// Where each sheet begins: between two columns of the lines and their sums, when there is such a place.
std::vector<int> sheet_starts(const Definition& definition, int width, int room);
// The width of a crosstab's row headings, which stand on each of its sheets; 0 where nothing is repeated.
int repeated_width(const Definition& definition, int room);
