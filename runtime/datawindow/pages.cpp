// Lays the bands of a report on pages and draws them.
#include "runtime/datawindow/pages.h"

#include <algorithm>

#include "runtime/datawindow/painting/paper.h"

namespace {

// A band at its place on a page, such as the detail line of a row.
struct Strip {
  Band::Kind band;
  // On a page where a high band continues, `top` lies above the space for bands and may be below
  // 0.
  int row, top, height;  // `top` and `height` in layout units, `top` from the margin on
};

// A page ends where the next one's `first` begins, so `strips` must stay in the order of the
// pages. `last_row` never decreases, which page_of() needs for its binary search.
struct Page {
  std::size_t first;  // the index of the page's first band in `strips`
  int last_row;       // the last row whose detail line is on this page or an earlier one
};

}  // namespace

struct Pages::State {
  State(const DataStore& store, const PrintProperties& properties);

  void lay_out();
  void begin_page();
  // `company` is the height of what must follow on the same page, such as a group's first line.
  void add(Band::Kind band, int row, int company = 0);

  int sums_behind(int row, bool ends_inner, bool ends_outer);  // the height of the totals after a row

  int height(Band::Kind band) const { return store.definition().heights[band]; }
  // The painter is asked for the height that the band needs for this row. A band whose height is 0
  // in the definition takes no space, whatever it holds.
  int height(Band::Kind band, int row) { return height(band) > 0 ? painter.height(band, row) : 0; }
  // At least 1, because add() advances by this height when it splits a band and would otherwise
  // never end.
  int body() const { return std::max(1, room.height() - height(Band::Header) - height(Band::Footer)); }
  Scale content_scale(const Scale& scale) const { return {scale.x * zoom / 100, scale.y * zoom / 100}; }
  // Pages are numbered from 1, so `pages[page]` is already the next page.
  std::size_t end_of(int page) const {
    return page < int(pages.size()) ? pages[std::size_t(page)].first : strips.size();
  }
  const Page& page(int number) const {
    return pages[std::size_t(std::clamp(number, 1, int(pages.size())) - 1)];
  }
  // The last sheet reaches at least to the layout's right edge, and further if the paper has room:
  // with a width of 1000, a start at 700, room for 800 and headings of 100, it ends at 1400.
  int sheet_end(int sheet) const {
    return sheet + 1 < int(sheets.size())
               ? sheets[std::size_t(sheet) + 1]
               : std::max(width, sheets.back() + room.width() - headings_on(sheet));
  }
  int headings_on(int sheet) const { return sheet > 0 ? headings : 0; }
  // How far right the layout is moved on a sheet, in layout units. Below 0 on later sheets, because their
  // part of it must move left.
  int shift(int sheet) const { return headings_on(sheet) - sheets[std::size_t(sheet)]; }
  // `number` is the sheet's number, counted through all pages.
  void draw_bands(QPainter& painter, const Scale& scale, QPoint corner, int number);

  // The order of the fields matters, because they are initialised in it: the width comes from the
  // painter, the paper from width and zoom, the room from the paper, and the sheets from the room.
  const DataStore& store;
  BandPainter painter;
  int zoom, width;
  Paper paper;
  QSize room;               // the space for bands on a sheet, in layout units
  std::vector<int> sheets;  // the x at which each sheet begins
  int headings;             // the width of the row headings, which later sheets repeat
  std::vector<Strip> strips;
  std::vector<Page> pages;
  // Where the next band goes on the current page, measured like the `top` of a strip.
  int top = 0;
};

// The paper is chosen for the scaled width, but its room is converted back to layout units. At 50
// percent, a width of 2000 needs 1000 on paper, and 900 on paper offer room for 1800.
Pages::State::State(const DataStore& store, const PrintProperties& properties)
    : store(store),
      painter(store, BandPainter::Surface::Paper),
      zoom(std::max(1, properties.scale)),
      width(painter.width()),
      paper(Paper::for_width(width * zoom / 100, properties.orientation)),
      room(paper.room() * 100 / zoom),
      sheets(sheet_starts(store.definition(), width, room.width())),
      headings(repeated_width(store.definition(), room.width())) {
  lay_out();
}

void Pages::State::begin_page() {
  // Takes over the former page's last row, so that a page without detail lines still has a valid
  // number for page_of().
  pages.push_back({strips.size(), pages.empty() ? 0 : pages.back().last_row});
  top = height(Band::Header);
}

void Pages::State::add(Band::Kind band, int row, int company) {
  const int height = this->height(band, row);
  if (height == 0) return;
  const int end = this->height(Band::Header) + body();
  // A band that is the first on its page stays there even if it doesn't fit, since a new page
  // would offer no more space and leave this one empty.
  const bool is_first = pages.back().first == strips.size();
  if (top + height + company > end && !is_first) begin_page();
  strips.push_back({band, row, top, height});
  // Set before the band is split, so a line that continues belongs to the page on which it begins.
  if (band == Band::Detail) pages.back().last_row = row;
  // A band that is higher than a page continues on the next pages.
  for (int shown = body(); shown < height; shown += body()) {
    // The whole band is placed again, moved up by what earlier pages have shown. With a header of
    // 100, a body of 500 and a height of 1200, the three strips begin at 100, -400 and -900, and
    // the next band follows at 300.
    begin_page();
    strips.push_back({band, row, top - shown, height});
    top -= shown;
  }
  top += height;
}

// The summary counts as a total of the last row, so it doesn't end up alone on a page if the last
// line can go with it.
int Pages::State::sums_behind(int row, bool ends_inner, bool ends_outer) {
  return (ends_inner ? height(Band::Group2Trailer, row) : 0) +
         (ends_outer ? height(Band::Group1Trailer, row) : 0) +
         (row == store.row_count() ? height(Band::Summary, row) : 0);
}

void Pages::State::lay_out() {
  const int count = store.row_count();
  const bool is_grouped = !store.definition().groups[0].isEmpty();
  static const std::vector<int> none;
  const std::vector<int>& outer = is_grouped ? store.blocks(1) : none;
  const std::vector<int>& inner = store.definition().groups[1].isEmpty() ? none : store.blocks(2);

  begin_page();
  auto next_outer = outer.begin(), next_inner = inner.begin();
  const auto begins = [](auto next, auto end, int row) { return next != end && *next == row; };
  for (int row = 1; row <= count; ++row) {
    const bool begins_outer = begins(next_outer, outer.end(), row),
               begins_inner = begins(next_inner, inner.end(), row);
    // Moves on by one if a group begins here. This must come before `ends`, which expects the
    // beginning of the following group.
    next_outer += begins_outer;
    next_inner += begins_inner;
    // A group ends at the last row or just before the next beginning: with six rows and groups
    // that begin at 1 and 4, rows 3 and 6 end one.
    const auto ends = [&](const std::vector<int>& blocks, auto next) {
      return !blocks.empty() && (row == count || begins(next, blocks.end(), row + 1));
    };
    const bool ends_outer = ends(outer, next_outer), ends_inner = ends(inner, next_inner);

    // Keeps a group's header on the page of the group's first line, and its total on that of the last line.
    const int behind = sums_behind(row, ends_inner, ends_outer);
    if (begins_outer || begins_inner) {
      // What a header must have below it: the first line and, if the group also ends there, its
      // totals.
      const int line = height(Band::Detail, row) + behind;
      if (begins_outer)
        add(Band::Group1Header, row, (begins_inner ? height(Band::Group2Header, row) : 0) + line);
      if (begins_inner) add(Band::Group2Header, row, line);
    }
    add(Band::Detail, row, behind);
    // The inner total comes first, since the outer group encloses it.
    if (ends_inner) add(Band::Group2Trailer, row);
    if (ends_outer) add(Band::Group1Trailer, row);
  }
  // A report of a single account prints the account's header even if a filter hides all lines.
  if (count == 0 && store.is_of_one_block()) add(Band::Group1Header, 0);
  add(Band::Summary, count);
}

Pages::Pages(const DataStore& store, const PrintProperties& properties)
    : state_(std::make_unique<State>(store, properties)) {}
Pages::~Pages() = default;

int Pages::count() const { return int(state_->pages.size()); }

// Finds the first page whose last row isn't before `row`. If the pages end with rows 10, 10 and
// 25, row 10 is on page 1 and row 11 on page 3. Rows beyond the end give the last page.
int Pages::page_of(int row) const {
  const auto page = std::lower_bound(state_->pages.begin(), state_->pages.end(), row,
                                     [](const Page& page, int row) { return page.last_row < row; });
  return std::min(int(page - state_->pages.begin()) + 1, count());
}

int Pages::first_row(int page) const {
  const int before = page > 1 ? state_->page(page - 1).last_row : 0;
  // If the last row is the same as on the page before, no detail line begins here.
  return state_->page(page).last_row > before ? before + 1 : 0;
}

int Pages::last_row(int page) const { return first_row(page) > 0 ? state_->page(page).last_row : 0; }

QSize Pages::sheet() const { return state_->paper.size; }
QSize Pages::size() const { return {sheet().width() * sheets(), sheet().height()}; }
int Pages::sheets() const { return int(state_->sheets.size()); }
bool Pages::is_landscape() const { return state_->paper.orientation == QPageLayout::Landscape; }

void Pages::use_black_ink() { state_->painter.use_black_ink(); }

void Pages::draw(QPainter& painter, const Scale& scale, int page) {
  for (int sheet = 0; sheet < sheets(); ++sheet) {
    // draw_sheet() leaves its clipping behind, so each sheet gets a painter state of its own.
    painter.save();
    painter.translate(scale.across(sheet * this->sheet().width()), 0);
    draw_sheet(painter, scale, first_sheet(page) + sheet);
    painter.restore();
  }
}

void Pages::draw_sheet(QPainter& painter, const Scale& scale, int number) {
  State& state = *state_;
  // With three sheets to a page, number 5 is the second sheet of page 2, so `sheet` is 1.
  const int sheet = (number - 1) % sheets();
  const Scale inner = state.content_scale(scale);
  const int start = state.sheets[std::size_t(sheet)], end = state.sheet_end(sheet);
  const QPoint margin(scale.across(Paper::margin_across), scale.down(Paper::margin_down));
  const QPoint corner = margin + QPoint(inner.across(state.shift(sheet)), 0);
  if (sheets() == 1) return state.draw_bands(painter, scale, corner, number);

  // `left` is in device pixels, while `units` are layout units that are still to be scaled.
  const auto clip = [&](int left, int units) {
    painter.setClipRect(left, 0, inner.across(units), scale.down(this->sheet().height()), Qt::IntersectClip);
  };
  if (const int headings = state.headings_on(sheet); headings > 0) {
    // Restored before the rest is drawn, because the next clipping would otherwise be intersected
    // with that of the headings.
    painter.save();
    clip(margin.x(), headings);
    state.painter.show_headings(headings);
    state.draw_bands(painter, scale, margin, number);
    painter.restore();
  }
  // The shift cancels out `start`, so the sheet's part begins right after the margin and the
  // repeated headings.
  clip(corner.x() + inner.across(start), end - start);
  state.painter.show_only(start, end - 1, state.headings_on(sheet));
  state.draw_bands(painter, scale, corner, number);
}

void Pages::State::draw_bands(QPainter& painter, const Scale& scale, QPoint corner, int number) {
  const Scale inner = content_scale(scale);
  const int across = int(sheets.size()), page = (number - 1) / across + 1;
  const std::size_t first = this->page(page).first, last = end_of(page);
  // Header and footer take their values from the row of the page's first band, or from row 0 if
  // the page has no bands.
  const int first_row = first < last ? strips[first].row : 0;
  const auto draw = [&](Band::Kind band, int row, int top) {
    this->painter.draw(painter, corner + QPoint(0, inner.down(top)), inner, band, row, number,
                       int(pages.size()) * across);
  };
  draw(Band::Header, first_row, 0);
  for (std::size_t i = first; i < last; ++i) {
    const Strip& strip = strips[i];
    const bool goes_on = strip.height > body();
    if (goes_on) {
      painter.save();
      // Keeps the parts of the band that belong to other pages from covering the header and the
      // footer.
      painter.setClipRect(0, corner.y() + inner.down(height(Band::Header)), scale.across(paper.size.width()),
                          inner.down(body()), Qt::IntersectClip);
    }
    draw(strip.band, strip.row, strip.top);
    if (goes_on) painter.restore();
  }
  // Stands at the bottom of the room, however few bands the page has.
  draw(Band::Footer, first_row, room.height() - height(Band::Footer));
}

Pages::Spot Pages::at(int page, QPoint units) const {
  const State& state = *state_;
  const int sheet = std::clamp(units.x() / this->sheet().width(), 0, sheets() - 1);
  const int inside = units.x() - sheet * this->sheet().width() - Paper::margin_across;
  const int across = inside * 100 / state.zoom;
  // Reverses the shift with which the sheet was drawn. The repeated headings weren't shifted, so a
  // point on them is taken as it is.
  const int x = across < state.headings_on(sheet) ? across : across - state.shift(sheet);
  const int y = (units.y() - Paper::margin_down) * 100 / state.zoom;

  const std::size_t first = state.page(page).first, last = state.end_of(page);
  for (std::size_t i = first; i < last; ++i) {
    const Strip& strip = state.strips[i];
    if (y < strip.top || y >= strip.top + strip.height) continue;
    return {strip.band == Band::Detail ? strip.row : 0,
            state.painter.object_at(strip.band, {x, y - strip.top}, strip.row)};
  }
  const int first_row = first < last ? state.strips[first].row : 0;
  const int footer = state.room.height() - state.height(Band::Footer);
  if (y >= footer) return {0, state.painter.object_at(Band::Footer, {x, y - footer}, first_row)};
  // What is neither in a strip nor in the footer counts as header, even the empty space below the
  // last band.
  return {0, state.painter.object_at(Band::Header, {x, y}, first_row)};
}

// Looks only on the page where the row's detail line begins. The result is empty if that page has
// no strip of the object's band for this row.
QRect Pages::place_of(int row, const DrawingObject& object, const Scale& scale) const {
  const State& state = *state_;
  const int page = page_of(row);
  for (std::size_t i = state.page(page).first; i < state.end_of(page); ++i) {
    const Strip& strip = state.strips[i];
    if (strip.row != row || strip.band != object.band) continue;
    // Finds the sheet on which the object begins. With sheets from 0, 700 and 1400, an x of 900
    // gives sheet 1. Skipping the first start keeps the result from falling below 0.
    const auto next_sheet = std::upper_bound(state.sheets.begin() + 1, state.sheets.end(), object.x);
    const int sheet = int(next_sheet - state.sheets.begin()) - 1;
    const Scale inner = state.content_scale(scale);
    // The position of the sheet and its margins follow the scale of the paper, whereas the layout
    // on it is also zoomed.
    const QPoint corner(
        scale.across(sheet * this->sheet().width() + Paper::margin_across) + inner.across(state.shift(sheet)),
        scale.down(Paper::margin_down) + inner.down(strip.top));
    return inner.place(corner, object.x, object.y, object.width, object.height);
  }
  return {};
}
