// Chooses paper and divides wide reports.
#include "runtime/datawindow/painting/paper.h"

#include <algorithm>

Paper Paper::for_width(int width, PrintProperties::Orientation orientation) {
  static const Paper upright;
  static const Paper landscape{QPageSize::Letter, QPageLayout::Landscape, {4827, 3264}};
  static const Paper legal{QPageSize::Legal, QPageLayout::Landscape, {6144, 3264}};
  using enum PrintProperties::Orientation;
  const bool fits_upright = width <= upright.room().width();
  if (orientation == Upright || (orientation == Printer && fits_upright)) return upright;
  const bool needs_legal = width > landscape.room().width() && width <= legal.room().width();
  return needs_legal ? legal : landscape;
}

std::vector<int> sheet_starts(const Definition& definition, int width, int room) {
  struct Column {
    int left, right;
  };
  std::vector<Column> columns;
  for (const DrawingObject& object : definition.objects) {
    const bool is_field =
        object.kind == DrawingObject::Kind::Column || object.kind == DrawingObject::Kind::Compute;
    // A wide page is cut between columns. Sums in the headers and trailers of groups count as columns, too,
    // because a ledger shows some amounts only there. Texts beside these sums don't count, because they may
    // cross several columns.
    const bool is_sum = object.band >= Band::Group1Header && object.band <= Band::Group1Trailer &&
                        object.alignment & Qt::AlignRight;
    if (is_field && (object.band == Band::Detail || is_sum) && object.width > 0)
      columns.push_back({object.x, object.x + object.width});
  }
  std::sort(columns.begin(), columns.end(), [](const Column& a, const Column& b) { return a.left < b.left; });

  const int headings = repeated_width(definition, room);
  std::vector<int> starts = {0};
  const auto limit_of_last = [&] { return starts.back() + room - (starts.size() > 1 ? headings : 0); };
  while (width > limit_of_last()) {
    const int limit = limit_of_last();
    int cut = limit, right = 0;
    for (const Column& column : columns) {
      // Cuts in the middle between two columns, because titles may begin a little before their column.
      if (right > starts.back() && right <= limit && column.left >= right)
        cut = std::min(limit, (right + column.left) / 2);
      right = std::max(right, column.right);
    }
    if (right <= limit) cut = limit;  // all columns fit on this sheet, only a title is wider
    starts.push_back(cut);
  }
  return starts;
}

int repeated_width(const Definition& definition, int room) {
  if (definition.kind != Definition::Kind::Crosstab) return 0;
  int width = room;
  for (const DrawingObject& object : definition.objects)
    if (object.crosstab == DrawingObject::Crosstab::Repeated) width = std::min(width, object.x);
  return width <= room / 2 ? width : 0;  // wider headings would leave too little room for the columns
}
