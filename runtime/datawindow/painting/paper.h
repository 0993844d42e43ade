// Chooses the paper for a report by its width, and divides reports that are too wide for any.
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
  static constexpr int margin_across = 110, margin_down = 96;  // `margin` in layout units
  QSize room() const { return size - QSize(2 * margin_across - 1, 2 * margin_down); }

  // Returns the smallest paper of this orientation on which the width fits. A wider report takes several
  // sheets side by side.
  static Paper for_width(int width, PrintProperties::Orientation orientation);
};

// Returns the x at which each sheet of a wide page begins: between two columns, if possible. `room` is the
// width of a sheet.
std::vector<int> sheet_starts(const Definition& definition, int width, int room);
// Returns the width of the row headings that each sheet of a crosstab repeats, or 0 if it repeats none.
int repeated_width(const Definition& definition, int room);
