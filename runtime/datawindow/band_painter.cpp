// Draws the objects of a band for one row.
#include "runtime/datawindow/band_painter.h"

#include <array>
#include <limits>
#include <map>

#include "runtime/datawindow/graph.h"
#include "runtime/datawindow/painting/paper.h"
#include "runtime/datawindow/painting/rich_text.h"
#include "runtime/datawindow/painting/shapes.h"
#include "runtime/datawindow/painting/text_box.h"
#include "runtime/drawing/colours.h"
#include "runtime/drawing/pictures.h"

namespace {

using Kind = DrawingObject::Kind;

constexpr int mark_units = 52;  // the size of a tick box or radio button

// The look of an object in a row, after its properties were evaluated.
struct Style {
  bool visible = true, bold = false;
  QColor colour, background;
};

// An object of a band. If no expression changes its look from row to row, the look is computed only once
// (`fixed`).
struct Part {
  // Points into the definition of the store. The objects there must stay where they are as long as
  // the painter exists; the graphs are found by the same pointers.
  const DrawingObject* object;
  // Sorted so that left <= right, even for a line with a negative width, which runs from right to
  // left.
  int left, right;  // in layout units
  bool has_rules;
  bool has_signal_colours;  // the object's format names a colour, such as "[red]"
  Style fixed;
};

// Covers just the properties that style() evaluates. Whether a field is protected may also depend
// on the row, but drops_down() evaluates that each time.
bool has_rules(const DrawingObject& object) {
  return !object.visible.rule.is_empty() || !object.weight.rule.is_empty() ||
         !object.colour.rule.is_empty() || !object.background.rule.is_empty();
}

// Returns where a radio button is: below the previous one if the field is high enough, else beside it.
QRect choice_place(const QRect& place, int index, int count, int line) {
  // `count` must be at least 1. Three buttons with lines of 52 need a height of 3 * 52 * 9 / 10 =
  // 140, a tenth less than their full size. A field 150 high puts them at 0, 50 and 100. One that
  // is 100 high and 300 wide puts them side by side, 100 apart.
  if (place.height() >= count * line * 9 / 10) {
    const int pitch = place.height() / count;
    return {place.left(), place.top() + index * pitch, place.width(), pitch};
  }
  const int pitch = place.width() / count;
  return {place.left() + index * pitch, place.top(), pitch, place.height()};
}

}  // namespace

// What the drawing functions share. `parts` is filled once, in the order of the definition.
// `scale`, `dot` and `typefaces` follow set_scale(), and `room` follows make_room(), so both must
// be called before a band is drawn.
struct BandPainter::State {
  State(const DataStore& store, Surface surface);

  // A row of a band as it is being drawn.
  struct Canvas {
    QPainter& painter;
    // The place of the band's top left corner on the device. Rows count from 1; row 0 stands for
    // no row, as in a title.
    QPoint origin;
    int row, page, page_count;
  };

  void set_scale(const Scale& wanted);
  QColor colour_on_surface(const Value& code) const;
  Style style(const DrawingObject& object, const RowContext& row) const;
  // Converts an object's place from layout units to the device. The top and the bottom are moved
  // separately, so a wrapped text that needs more lines grows, while an object below it is shifted
  // and keeps its height.
  QRect place(const DrawingObject& object, QPoint origin) const {
    const int top = y_in_row(object.y);
    return scale.place(origin, object.x, top, object.width, y_in_row(object.y + object.height) - top);
  }
  Lettering lettering(const DrawingObject& object, bool bold) const {
    return {object.size, bold, object.italic, object.underline};
  }
  TextBox text_box(const DrawingObject& object, const QRect& place) const;
  void make_room(Band::Kind band, int row);
  int y_in_row(int y) const;
  std::vector<QStringView> lines(const DrawingObject& object, bool bold, QStringView text) const;
  std::pair<int, int> needed_lines(const DrawingObject& object, int row) const;

  void draw(const Canvas& canvas, const Part& part);
  void draw_text(const Canvas& canvas, const Part& part, const Style& style);
  bool drops_down(const DrawingObject& object, const RowContext& row) const;
  QRect arrow_place(const QRect& place) const;
  void draw_choices(const Canvas& canvas, const DrawingObject& object, const Style& style);
  void draw_button(const Canvas& canvas, const DrawingObject& object, const Style& style);
  void draw_group_box(const Canvas& canvas, const DrawingObject& object, const Style& style);
  void draw_graph_of(const Canvas& canvas, const DrawingObject& object);

  const DataStore& store;
  const Surface surface;
  std::array<std::vector<Part>, Band::Count> parts;
  // Tells which parts show_only() treats as texts. Titles on buttons and group boxes don't count.
  static bool is_text(const Part& part) {
    return part.object->kind == Kind::Text || part.object->kind == Kind::Column ||
           part.object->kind == Kind::Compute;
  }
  bool shows(const Part& part) const {
    // A part that ends exactly at from_x is outside, unless it has no width. With from_x at 100, a
    // field from 40 to 100 is left out, but a vertical line at 100 is drawn.
    const bool ends_before = part.right < from_x || (part.right == from_x && part.left < from_x);
    // to_x itself is still inside. Texts must also begin at texts_from_x or further right, whereas
    // lines and boxes may begin before it.
    return !ends_before && part.left <= to_x && (part.left >= texts_from_x || !is_text(part));
  }

  // With these limits every part is shown until show_only() sets others.
  int from_x = std::numeric_limits<int>::min(), to_x = std::numeric_limits<int>::max();
  int texts_from_x = from_x;
  // whole_texts lets texts extend beyond the painter's clipping; has_only_black is for devices
  // without colours.
  bool whole_texts = false, has_only_black = false;
  Scale scale;
  int dot = 1;  // the width of thin lines: one device pixel on a screen at 100 percent
  Typefaces typefaces;
  mutable Typefaces measuring;  // at 100 percent, so that texts wrap alike at every scale
  std::map<int, int> room;      // extra height for wrapped texts; the key is the y at which a text ends
  // The points of each graph are computed when it is first drawn and then kept, so a painter
  // doesn't notice later changes of the data in its graphs.
  std::map<const DrawingObject*, std::vector<GraphPoint>> graphs;
};

// Evaluates the objects without rules once, with no row, and drops those that are invisible.
// Objects with rules are kept, because another row may show them.
BandPainter::State::State(const DataStore& store, Surface surface) : store(store), surface(surface) {
  const RowContext& no_row = store.context(0);
  for (const DrawingObject& object : store.definition().objects) {
    // Until the definition gets a connection, its columns are unknown, and only its titles are drawn.
    const bool needs_columns =
        object.kind == Kind::Column || object.kind == Kind::Compute || object.kind == Kind::Graph;
    if (needs_columns && !store.definition().is_complete) continue;
    const bool rules = has_rules(object);
    // For an object with rules, this is only a placeholder. It counts as visible, so the test
    // below doesn't drop the object.
    const Style fixed = rules ? Style() : style(object, no_row);
    // An object that begins below its band isn't drawn. So a report can leave out the end of its summary,
    // such as a certificate, by reducing the band's height.
    const int height = store.definition().heights[object.band];
    // An object at y 0 is kept even if the band has no height.
    if (!fixed.visible || (object.y >= height && object.y > 0)) continue;
    parts[object.band].push_back({&object, std::min(object.x, object.x + object.width),
                                  std::max(object.x, object.x + object.width), rules,
                                  object.format.source().contains(u'['), fixed});
  }
}

void BandPainter::State::set_scale(const Scale& wanted) {
  // This also holds for the first call: the initial `dot` and `typefaces` already suit a default
  // scale. Returning early keeps the typefaces that were created for this scale.
  if (scale == wanted) return;
  scale = wanted;
  // A scale.y of 0.25 gives 1 here and 96 for the typefaces below. At 0.6 the line is int(2.4) = 2
  // wide. It doesn't get thinner than 1, or it would vanish at small scales.
  dot = std::max(1, int(scale.y * 4));
  typefaces = Typefaces(scale.y * 384);
}

// The colours of windows depend on the settings of the screen. On paper, text in the window's text
// colour is therefore black and the window's background white. Colours chosen explicitly stay as
// they are.
QColor BandPainter::State::colour_on_surface(const Value& code) const {
  if (surface == Surface::Paper && code == colours::window_text) return Qt::black;
  if (surface == Surface::Paper && code == colours::window_background) return Qt::white;
  return colour_of(code);
}

Style BandPainter::State::style(const DrawingObject& object, const RowContext& row) const {
  // The other properties aren't evaluated for an object that isn't shown, so the colours of such a
  // style aren't valid and callers must check `visible` first.
  if (!object.visible.of(row).is_true()) return {false, false, {}, {}};
  // Weights follow the usual scale for fonts, in which 400 is regular and 700 is bold.
  return {true, object.weight.of(row) >= 700, colour_on_surface(object.colour.of(row)),
          colour_on_surface(object.background.of(row))};
}

TextBox BandPainter::State::text_box(const DrawingObject& object, const QRect& place) const {
  TextBox box{place, object.alignment, object.wraps, std::max(1, scale.across(219))};  // tabs of half an inch
  // Only on paper may a text be squeezed, since the widths of its letters can differ a little from
  // those on the screen where the layout was made.
  box.squeezes = surface == Surface::Paper;
  // A long message in the last text of a form may extend below its box, because nothing else is there.
  const Definition& definition = store.definition();
  if (definition.kind == Definition::Kind::Form &&
      object.y + object.height >= definition.heights[object.band])
    box.place.setHeight(std::numeric_limits<short>::max());
  return box;
}

// Breaks a text into the same lines as on the screen, at every scale, so that it fits the height that
// make_room() has computed.
std::vector<QStringView> BandPainter::State::lines(const DrawingObject& object, bool bold,
                                                   QStringView text) const {
  // A default scale and the typefaces in `measuring` are used here instead of the current ones.
  // The result refers to `text`, which must outlive it.
  const QRect place = Scale().place({}, 0, 0, object.width, object.height);
  return text_box(object, place).lines(measuring.get(lettering(object, bold)), text);
}

// Returns how many lines an object's text takes, and the height of one line in layout units.
std::pair<int, int> BandPainter::State::needed_lines(const DrawingObject& object, int row) const {
  const RowContext& context = store.context(row);
  const bool bold = object.weight.of(context) >= 700;
  const QString text = store.shown_text(context, object);
  return {int(lines(object, bold, text).size()), measuring.get(lettering(object, bold)).line_height() * 4};
}

// Replaces the room of the previous row, so it must run again before another row or band is
// measured or drawn. Without a row, or if the definition isn't to show texts whole, all y
// positions stay as designed.
void BandPainter::State::make_room(Band::Kind band, int row) {
  room.clear();
  if (!store.definition().is_whole || row == 0) return;
  for (const Part& part : parts[band]) {
    const DrawingObject& object = *part.object;
    // An invisible text must not push others down. Parts without rules need no test, because the
    // constructor has kept only the visible ones.
    if (!object.wraps || (part.has_rules && !object.visible.of(store.context(row)).is_true())) continue;
    const auto [count, height] = needed_lines(object, row);
    // Texts that end at the same y share one entry. They stand side by side, so the one that needs
    // most decides, and their needs aren't added up.
    int& more = room[object.y + object.height];
    // A field 120 high has room for two lines of 60. If its text takes five, (5 - 2) * 60 = 180
    // units are added. A text that needs fewer lines gives 0 or less, which leaves the entry as it
    // is, so a field doesn't shrink.
    more = std::max(more, (count - std::max(1, object.height / height)) * height);
  }
}

// Returns where a y position of the layout is drawn in the row for which make_room() was called: further down
// if wrapped texts above it need more lines.
int BandPainter::State::y_in_row(int y) const {
  // If a text ending at 70 needs 120 more and one ending at 200 needs 60 more, 10 stays 10, 70
  // becomes 190 and 250 becomes 430. The edge itself moves too, so that the field with the text
  // grows.
  int moved = y;
  for (const auto& [edge, more] : room)
    if (edge <= y) moved += more;
  return moved;
}

// Rules are evaluated with the page and the number of pages, because an expression may use them.
void BandPainter::State::draw(const Canvas& canvas, const Part& part) {
  const DrawingObject& object = *part.object;
  const Style style = part.has_rules
                          ? this->style(object, store.context(canvas.row, canvas.page, canvas.page_count))
                          : part.fixed;
  if (!style.visible) return;

  // Even the thinnest pen stays visible at small scales. Closed shapes with a pen of 0 get a
  // transparent outline below instead.
  const int pen = std::max(1, scale.down(object.pen));
  switch (object.kind) {
    case Kind::Line: {
      // Both ends are scaled as positions, not as a start and a length. So lines that meet in the
      // layout meet on the device too, whatever the rounding.
      const QPoint to(scale.across(object.x + object.width), scale.down(y_in_row(object.y + object.height)));
      return shapes::line(canvas.painter,
                          canvas.origin + QPoint(scale.across(object.x), scale.down(y_in_row(object.y))),
                          canvas.origin + to, {style.colour, {}, pen});
    }
    case Kind::Rectangle:
    case Kind::RoundRectangle:
    case Kind::Ellipse:
      return shapes::outline(
          canvas.painter, object.kind, place(object, canvas.origin),
          {scale.across(object.corner_x), scale.down(object.corner_y)},
          {object.pen > 0 ? style.colour : QColor(Qt::transparent), style.background, pen});
    case Kind::GroupBox: return draw_group_box(canvas, object, style);
    case Kind::Button: return draw_button(canvas, object, style);
    case Kind::Graph: return draw_graph_of(canvas, object);
    case Kind::RichText:
      return draw_rich_text(canvas.painter, place(object, canvas.origin), scale.y * 4,
                            scale.down(Paper().room().height()), rich_text_of_row(store, object, canvas.row));
    case Kind::Text:
    case Kind::Column:
    case Kind::Compute: return draw_text(canvas, part, style);
  }
}

// Draws from back to front: background, border, then the choices or the text. An empty or repeated
// text is left out only at the end, so its field still has its background and border.
void BandPainter::State::draw_text(const Canvas& canvas, const Part& part, const Style& style) {
  const DrawingObject& object = *part.object;
  QPainter& painter = canvas.painter;
  const QRect place = this->place(object, canvas.origin);
  // A transparent background isn't filled, so that what was drawn before shows through.
  if (style.background.alpha() != 0)
    painter.fillRect(shapes::with_border(object.border, place, dot), style.background);

  QColor colour = style.colour;
  const RowContext& row = store.context(canvas.row, canvas.page, canvas.page_count);
  // A colour named in the format takes precedence over the object's own colour, since it depends
  // on the value, such as red for negative numbers.
  if (part.has_signal_colours) {
    const Value value =
        object.kind == Kind::Column ? row.column(object.column) : object.expression.evaluate(row);
    if (const auto signal = object.format.colour(value)) colour = colour_of(qint64(*signal));
  }
  // White stays white, because it is used on dark backgrounds, where black text couldn't be read.
  if (has_only_black && colour != Qt::white) colour = Qt::black;
  if (painter.pen().color() != colour) painter.setPen(colour);
  if (object.border != DrawingObject::Border::None) shapes::border(painter, object.border, place, dot);

  if (object.edit.kind == EditStyle::Kind::CheckBox || object.edit.kind == EditStyle::Kind::RadioButtons)
    return draw_choices(canvas, object, style);
  QRect room = place;
  if (drops_down(object, row)) {
    const QRect arrow = arrow_place(place);
    // Ends the text half an arrow's width before the arrow. look() does the same, so that text
    // being edited has the same room.
    room.setRight(arrow.left() - arrow.width() / 2);
    shapes::list_arrow(painter, arrow, style.colour);
  }
  const QString text = store.shown_text(row, object);
  if (QStringView(text).trimmed().isEmpty()) return;
  // What is compared is the text as shown, not the value. Row 1 has no row before it and shows its
  // text in any case.
  if (object.suppress_repeats && canvas.row > 1 && store.shown_text(canvas.row - 1, object) == text) return;
  const TextBox box = text_box(object, room);
  const Typeface& typeface = typefaces.get(lettering(object, style.bold));
  // A wrapped text is drawn in the lines found at 100 percent, which make_room() has counted.
  // Breaking it anew at this scale could give another number of lines.
  object.wraps ? box.draw(painter, typeface, lines(object, style.bold, text))
               : box.draw(painter, typeface, text);
}

QRect BandPainter::State::arrow_place(const QRect& place) const {
  // If these come to 7 and 4 pixels, the arrow begins 2 * 7 - 7 / 2 = 11 pixels before the right
  // edge of the field and 2 above its centre.
  const int width = scale.down(28), height = scale.down(16);
  return {place.right() - 2 * width + width / 2, place.center().y() - height / 2, width, height};
}

// Whether a field shows the arrow of a drop-down list. In a table the arrows would be in the way.
bool BandPainter::State::drops_down(const DrawingObject& object, const RowContext& row) const {
  // A list can be opened only where the user can edit: in a field that the tab key reaches, that
  // isn't protected, and in an actual row on the screen.
  const Definition::Kind kind = store.definition().kind;
  return object.edit.has_list() && object.tab > 0 && row.row() > 0 && surface == Surface::Screen &&
         (kind == Definition::Kind::Form || kind == Definition::Kind::Blocks) &&
         !object.protect.of(row).is_true();
}

void BandPainter::State::draw_choices(const Canvas& canvas, const DrawingObject& object, const Style& style) {
  // Without a row there is no value that could mark a choice.
  if (canvas.row == 0) return;
  const EditStyle& edit = object.edit;
  const QRect place = this->place(object, canvas.origin);
  const Value value = store.context(canvas.row).column(object.column);
  const Typeface& typeface = typefaces.get(lettering(object, style.bold));
  // In a low field the mark shrinks to the field's height.
  const int size = std::min(scale.down(mark_units), place.height());

  const auto draw = [&](const QRect& room, auto mark, bool on, const QString& text) {
    // Centres the mark in the first line of its room. In a high field it therefore stands beside
    // its text at the top, not in the middle.
    const int top = room.top() + (std::min(room.height(), scale.down(mark_units)) - size) / 2;
    mark(canvas.painter, QRect(room.left(), top, size, size), on, style.colour);
    const int indent = size + scale.down(16);
    TextBox{{room.left() + indent, room.top(), room.width() - indent, room.height()}}.draw(canvas.painter,
                                                                                           typeface, text);
  };
  if (edit.kind == EditStyle::Kind::CheckBox)
    return draw(place, shapes::tick_box, edit.codes->front().stored.same_as(value), edit.caption);
  const int count = int(edit.codes->size());
  for (int i = 0; i < count; ++i) {
    const Code& code = (*edit.codes)[std::size_t(i)];
    // Each button compares its own code with the value, so a value without a code leaves all of
    // them off.
    draw(choice_place(place, i, count, scale.down(mark_units)), shapes::radio_button,
         code.stored.same_as(value), code.shown);
  }
}

void BandPainter::State::draw_button(const Canvas& canvas, const DrawingObject& object, const Style& style) {
  const QRect place = this->place(object, canvas.origin);
  // A button without a background of its own gets the system's colour for buttons.
  const QColor face =
      style.background.alpha() == 0 ? colour_of(qint64(colours::button_face)) : style.background;
  shapes::button_face(canvas.painter, place, face, dot);
  QRect room = place;
  if (has_picture(object.picture)) {
    // The picture is at most 64 units in size and leaves the edge of the button free. On a button
    // of 80 by 22 pixels with a dot of 1, the limits are 16 and 22 - 2 = 20, so it is 16.
    const int size = std::min(scale.down(64), std::min(place.width(), place.height()) - 2 * dot);
    QRect square(0, 0, size, size);
    square.moveCenter(place.center());
    if (!object.text.isEmpty()) {  // beside a text, the picture is at the left, not in the middle
      square.moveLeft(place.left() + size / 4);
      // The title is centred in what the picture leaves free, not in the whole button.
      room.setLeft(square.right());
    }
    picture_named(object.picture).paint(&canvas.painter, square);
  }
  const Typeface& typeface = typefaces.get(lettering(object, style.bold));
  const int top = room.top() + (room.height() - typeface.line_height()) / 2;
  canvas.painter.setPen(style.colour);
  TextBox{{room.left(), top, room.width(), typeface.line_height()}, Qt::AlignHCenter}.draw(
      canvas.painter, typeface, object.text);
}

void BandPainter::State::draw_group_box(const Canvas& canvas, const DrawingObject& object,
                                        const Style& style) {
  QRect frame = place(object, canvas.origin);
  const Typeface& typeface = typefaces.get(lettering(object, style.bold));
  const int width = qRound(typeface.width(object.text));
  // The title is placed before the frame's top is moved, because it starts at the top of the
  // object while the frame runs through the middle of its line.
  const QRect title(frame.left() + scale.down(36), frame.top(), width, typeface.line_height());
  frame.setTop(frame.top() + typeface.line_height() / 2);
  // Leaves a small gap in the frame on both sides of the title. Without a title the frame gets no
  // gap.
  const int space = width > 0 ? 3 * dot : 0;
  shapes::group_frame(canvas.painter, frame, title.left() - space, title.left() + width + space, dot);
  canvas.painter.setPen(style.colour);
  TextBox{title}.draw(canvas.painter, typeface, object.text);
}

void BandPainter::State::draw_graph_of(const Canvas& canvas, const DrawingObject& object) {
  const auto known = graphs.find(&object);
  // Looks the points up by the address of the object and computes them only if they aren't there
  // yet.
  const auto& points = known != graphs.end() ? known->second : graphs[&object] = graph_points(store, object);
  const Graph& graph = store.definition().graphs.at(object.name);
  const GraphCanvas place{canvas.painter, this->place(object, canvas.origin), scale.y * 4, typefaces};
  graph.kind == Graph::Kind::Pie ? draw_pie_graph(place, graph, points)
                                 : draw_line_graph(place, graph, points);
}

BandPainter::BandPainter(const DataStore& store, Surface surface)
    : state_(std::make_unique<State>(store, surface)) {}
BandPainter::~BandPainter() = default;

// Sets the scale and makes room for the row first, since every place computed afterwards depends
// on both. Then it draws the parts in the order of the definition, so that later objects cover
// earlier ones.
void BandPainter::draw(QPainter& painter, QPoint origin, const Scale& scale, Band::Kind band, int row,
                       int page, int page_count) {
  state_->set_scale(scale);
  state_->make_room(band, row);
  // Clipping is switched on again only if the painter had it before, so a painter without clipping
  // stays that way.
  const bool is_clipped = painter.hasClipping();
  for (const Part& part : state_->parts[band]) {
    if (!state_->shows(part)) continue;
    // Switches for every part, because texts and shapes may alternate: shapes stay within the
    // clipping and texts may leave it.
    if (state_->whole_texts) painter.setClipping(is_clipped && !State::is_text(part));
    state_->draw({painter, origin, row, page, page_count}, part);
  }
  if (state_->whole_texts) painter.setClipping(is_clipped);
}

// Limits later drawing to the objects between two x positions, in layout units. It also ends the
// effect of show_headings().
void BandPainter::show_only(int from_x, int to_x, int headings) {
  state_->from_x = from_x;
  state_->to_x = to_x;
  state_->texts_from_x = headings;
  state_->whole_texts = false;
}

void BandPainter::show_headings(int width) {
  // to_x is inclusive, so an object that begins exactly at `width` is left out. show_only() resets
  // whole_texts, so that must be set after this call.
  show_only(0, width - 1);
  state_->whole_texts = true;
}

// Stays in effect for the rest of the painter's life and changes the text fields, not lines,
// shapes or pictures.
void BandPainter::use_black_ink() { state_->has_only_black = true; }

// Searches from the last part to the first, because the one drawn last lies on top. `units` is a
// position in the band in layout units, and the room for wrapped texts in this row is taken into
// account.
const DrawingObject* BandPainter::object_at(Band::Kind band, QPoint units, int row) const {
  const std::vector<Part>& parts = state_->parts[band];
  state_->make_room(band, row);
  for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
    const DrawingObject& object = *part->object;
    const int top = state_->y_in_row(object.y);
    // A line may have a negative width or height. Without normalizing, its rectangle would contain
    // no point.
    const QRect place =
        QRect(object.x, top, object.width, state_->y_in_row(object.y + object.height) - top).normalized();
    constexpr int dot = 5;  // a screen pixel, in layout units
    if (shapes::with_border(object.border, place, dot).contains(units) &&
        (!part->has_rules || object.visible.of(state_->store.context(row)).is_true()))
      return &object;
  }
  return nullptr;
}

// Returns the height in layout units, including the extra room for the wrapped texts that end
// within the band. A text that ends below the designed height adds nothing.
int BandPainter::height(Band::Kind band, int row) {
  state_->make_room(band, row);
  return state_->y_in_row(state_->store.definition().heights[band]);
}

// The right edge of the objects in all bands, in layout units, regardless of show_only(). Objects
// that a rule hides in some rows count too. Without objects it is 0.
int BandPainter::width() const {
  int width = 0;
  for (const std::vector<Part>& band : state_->parts)
    for (const Part& part : band) width = std::max(width, part.right);
  return width;
}

// Gives a caller what it needs to put an edit field exactly over the drawn one: the place relative
// to the row's origin, the room for the text, the arrow, the font and the colours.
BandPainter::Look BandPainter::look(const DrawingObject& object, int row, const Scale& scale) const {
  state_->set_scale(scale);
  const RowContext& context = state_->store.context(row);
  const Style style = state_->style(object, context);
  const QRect place = state_->place(object, {}), arrow = state_->arrow_place(place);
  Look look{place,        place,
            arrow,        state_->typefaces.font(state_->lettering(object, style.bold)),
            style.colour, style.background};
  if (state_->drops_down(object, context)) look.text.setRight(arrow.left() - arrow.width() / 2);
  return look;
}

// Measures every wrapped text of the detail band from its own top and takes the lowest end,
// without moving the objects below. In a band 80 high, a text at y 10 with three lines of 60 needs
// 10 + 180 = 190.
int BandPainter::needed_height(int row) const {
  int height = state_->store.definition().heights[Band::Detail];
  for (const Part& part : state_->parts[Band::Detail]) {
    const DrawingObject& object = *part.object;
    if (!object.wraps) continue;
    const auto [count, line] = state_->needed_lines(object, row);
    height = std::max(height, object.y + count * line);
  }
  return height;
}

// Returns the index of the choice under a point, or -1. The point is relative to the field's top
// left corner, in device pixels. A tick box has a single choice, 0.
int BandPainter::choice_at(const DrawingObject& object, QPoint point, const Scale& scale) const {
  if (!object.edit.codes) return -1;
  state_->set_scale(scale);
  // Measures in bold whatever the row's weight is, so that the area for a click doesn't depend on
  // the row and is wide enough for either.
  const Typeface& widest = state_->typefaces.get(state_->lettering(object, true));
  const QRect place(0, 0, scale.across(object.width), scale.down(object.height));
  const bool is_tick = object.edit.kind == EditStyle::Kind::CheckBox;
  const int count = is_tick ? 1 : int(object.edit.codes->size());
  for (int i = 0; i < count; ++i) {
    const QString& text = is_tick ? object.edit.caption : (*object.edit.codes)[std::size_t(i)].shown;
    QRect choice = choice_place(place, i, count, scale.down(mark_units));
    // Cuts the area off after the mark, the gap of 16 units and the text, as draw_choices() places
    // them. A click in the empty space to the right of a short text thus chooses nothing.
    choice.setWidth(std::min(choice.width(), scale.down(mark_units + 16) + qRound(widest.width(text))));
    if (choice.contains(point)) return i;
  }
  return -1;
}
