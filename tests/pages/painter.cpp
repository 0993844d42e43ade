// What objects show of their row: texts that are cut, wrapped, hidden or coloured.
#include "runtime/datawindow/band_painter.h"
#include "runtime/datawindow/painting/text_box.h"
#include "tests/store/sample.h"
#include "tests/support/drawn_texts.h"

namespace {

// Makes a list with one row and puts `object`, one or more lines of a definition, into its detail
// band. The columns get their values from `initial`, except `vacio`, which has none, so that a
// test need not fill the row.
std::unique_ptr<DataStore> store_with(const QString& object) {
  auto store = std::make_unique<DataStore>();
  store->set_definition(sample(QString(R"(list
codes  exige  "obligatorio" S, "opcional" N
columns
  nombre  text 60    initial "Factura de venta Consumidor final"
  cuenta  text 20    initial "101001"
  exige   text 1     initial "N"
  valor   decimal 2  initial "-1234567.89"
  vacio   text 10
default  height 52
detail 200
%1
)")
                                   .arg(object)
                                   .toUtf8()));
  // The new row takes the initial values of the definition.
  store->insert();
  return store;
}

// Draws only the detail band of one row, so headers and other rows can't add texts to the result.
std::vector<DrawnText> drawn(const DataStore& store, int row = 1,
                             BandPainter::Surface surface = BandPainter::Surface::Screen) {
  DrawnTexts paper({2000, 1000});
  QPainter painter(&paper);
  BandPainter(store, surface).draw(painter, {}, Scale(), Band::Detail, row);
  return paper.all();
}

TEST(Painter, a_cell_shows_what_its_style_says) {
  // A line is 52 high, so a height of 104 has room for two lines and 160 for three. Radio buttons
  // show the texts of all codes, a list only that of the row's value. The password has one star
  // for each of the six characters of "101001". The object at 200 starts where the band of 200
  // ends, and the rule for `visible` is false because `cuenta` isn't "1".
  const struct {
    const char *object, *texts;
  } cases[] = {
      {"column nombre 0 0 2000", "Factura de venta Consumidor final"},
      {"column nombre 0 0 470", "Factura de venta C…"},
      {"column nombre 0 0 470 160 wrap", "Factura de venta|Consumidor final"},
      {"column nombre 0 0 250 104 wrap", "Factura de|venta Co…"},  // there is no room for a third line
      {"column cuenta 0 0 500 mask \"#-##-###\"", "1-01-001"},
      {"column valor 0 0 500 right format \"#,##0.00;(#,##0.00)\"", "(1,234,567.89)"},
      {"column valor 0 0 200 right format \"#,##0.00;(#,##0.00)\"",
       "(1,234,567.89)"},  // an amount is never cut
      {"column exige 0 0 500 list exige", "opcional"},
      {"column exige 0 0 900 radio exige", "obligatorio|opcional"},
      {"column exige 0 0 500 check S N \"Exigir\"", "Exigir"},
      {"column cuenta 0 0 500 password", "******"},
      {"column vacio 0 0 500", ""},
      {"text - 0 0 900 104 \"uno\\tdos\\ntres\"", "uno|dos|tres"},
      {"text - 0 0 900 \"x\" hidden", ""},
      {"text - 0 200 900 \"below the band\"", ""},
      {"text - 0 0 900 \"x\"\n    visible = if( cuenta=\"1\",1,0)", ""},
      {"compute - 0 0 900 = page() + \" de \" + pagecount()", "1 de 1"},
  };
  for (const auto& [object, texts] : cases) {
    QStringList found;
    // Each line or part of a text is drawn separately, so "|" marks where a text was broken. An
    // object that isn't drawn leaves an empty result.
    for (const DrawnText& text : drawn(*store_with("  " + QString(object)))) found += text.text;
    EXPECT_EQ(found.join(u'|'), QString(texts)) << object;
  }
}

TEST(Painter, a_text_on_paper_is_squeezed_while_it_can_be_read) {
  // Reads the first text without asking whether there is one, so use it only for objects that draw
  // something.
  const auto printed = [](const char* object) {
    return drawn(*store_with(object), 1, BandPainter::Surface::Paper).front().text;
  };
  // The same width of 470 cuts this text on the screen, as the cases above show. On paper the
  // letters are narrowed instead. At 200 they would become too narrow, and the text is cut after
  // all.
  EXPECT_EQ(printed("  column nombre 0 0 470"), "Factura de venta Consumidor final");
  EXPECT_TRUE(printed("  column nombre 0 0 200").endsWith(u'…'));
}

TEST(Painter, every_title_of_the_program_has_room) {
  Typefaces typefaces;
  // Goes through all definitions of the program, so a new window or report is checked without a
  // change here.
  for (const QString& name : Definition::names())
    for (const DrawingObject& object : Definition::named(name)->objects) {
      if (object.kind != DrawingObject::Kind::Text) continue;
      const Typeface& typeface = typefaces.get({object.size, object.weight.fixed == 700, object.italic});
      const TextBox box{.place = Scale().place({}, 0, 0, object.width, object.height), .wraps = object.wraps};
      // The space at which a line was broken may reach past the edge without harm, so it isn't
      // measured. The width is rounded because the box has whole pixels.
      for (const QStringView line : box.lines(typeface, object.text))
        EXPECT_LE(qRound(typeface.width(line.trimmed())), box.place.width())
            << qPrintable(object.place.tell(object.text));
    }
}

TEST(Painter, colours_follow_rules_formats_and_the_surface) {
  // The amount is negative, so the second part of the format applies and its colour is red. A rule
  // that gives a colour wins over the fixed one.
  const struct {
    const char* object;
    QColor colour;
  } cases[] = {
      {"column valor 0 0 900 colour rgb(1,2,3)", {1, 2, 3}},
      {"column valor 0 0 900 format \"[blue]0;[red]0\"", {255, 0, 0}},
      {"column valor 0 0 900\n    colour = if( valor<0, rgb(128,128,128),0)", {128, 128, 128}},
      {"column valor 0 0 900 colour 255\n    colour = if( valor<0, vacio,0)",
       {255, 0, 0}},                        // the rule's result is null, so the fixed colour 255 applies
      {"column valor 0 0 900", Qt::black},  // text on paper is black, whatever colours the desktop has
  };
  for (const auto& [object, colour] : cases)
    EXPECT_EQ(drawn(*store_with("  " + QString(object)), 1, BandPainter::Surface::Paper).at(0).colour, colour)
        << object;
}

TEST(Painter, repeated_values_are_printed_once_for_each_run) {
  const auto store = store_with("  column cuenta 0 0 500 norepeat");
  // `store_with` has already inserted a row with "101001". Without it, the four codes become rows
  // 1 to 4.
  store->remove(1);
  QStringList shown;
  for (const char* code : {"1", "1", "2", "1"}) store->set(store->insert(), "cuenta", code);
  for (int row = 1; row <= 4; ++row) {
    const auto texts = drawn(*store, row);
    // Row 2 repeats row 1 and draws nothing, which "-" stands for. Row 4 has the value of row 1,
    // but row 3 came between, so it is shown again.
    shown += texts.empty() ? QString("-") : texts.front().text;
  }
  EXPECT_EQ(shown.join(u' '), QString("1 - 2 1"));
}

TEST(Painter, texts_keep_their_proportions_at_every_zoom) {
  const auto store = store_with("  column nombre 0 0 470 160 wrap right");
  // Returns where each line starts, divided by the scale, so that places at different zooms can be
  // compared in the units of the report. The text is aligned to the right, so its start also
  // depends on the measured width of the letters.
  const auto places = [&](const Scale& scale) {
    DrawnTexts paper({20000, 10000});
    QPainter painter(&paper);
    BandPainter(*store).draw(painter, {}, scale, Band::Detail, 1);
    std::vector<double> across;
    for (const DrawnText& text : paper.all()) across.push_back(text.base.x() / scale.x);
    return across;
  };
  const auto paper = places(Scale::of(720));
  // The text breaks into two lines, and the loop below reads both without checking again.
  ASSERT_EQ(paper.size(), 2U);
  for (const int zoom : {50, 80, 120, 150, 200}) {
    const auto screen = places(Scale::of(96, zoom));
    ASSERT_EQ(screen.size(), 2U) << zoom;
    // The tolerance of 9 units is about two pixels at the default scale, where 250 units take 55
    // pixels.
    for (int line = 0; line < 2; ++line) EXPECT_NEAR(screen[line], paper[line], 9) << zoom;
  }
}

TEST(Painter, a_text_is_broken_alike_on_screen_and_paper) {
  // Small steps of the width bring the end of the line close to many different letters, where a
  // slight difference in measuring would break the text at another word.
  for (int width = 400; width < 800; width += 4) {
    const auto store = store_with(QString("  column nombre 0 0 %1 160 wrap").arg(width));
    const auto lines = [&](const Scale& scale) {
      DrawnTexts surface({20000, 10000});
      QPainter painter(&surface);
      BandPainter(*store).draw(painter, {}, scale, Band::Detail, 1);
      QStringList lines;
      for (const DrawnText& text : surface.all()) lines += text.text;
      return lines.join(u'|');
    };
    // The default scale is the measure: both paper at 720 and the screen at 150% have to break the
    // text as it does.
    for (const Scale& scale : {Scale::of(720), Scale::of(96, 150)})
      EXPECT_EQ(lines(scale), lines({})) << width;
  }
}

TEST(Painter, editors_and_clicks_find_their_place) {
  const auto store = store_with(
      "  column exige  0  0 500 104 radio exige\n  column nombre 600 20 250 wrap tab background 255\n"
      "  column cuenta 0 110 500 check S N \"Exigir\"");
  const BandPainter painter(*store);
  const DrawingObject &radio = store->definition().objects[0], &name = store->definition().objects[1];
  // The points are in pixels and a line is 13 high, so 5 falls in the first choice, 20 in the
  // second and 40 below both.
  EXPECT_EQ(painter.choice_at(radio, {50, 5}), 0);
  EXPECT_EQ(painter.choice_at(radio, {50, 20}), 1);
  EXPECT_EQ(painter.choice_at(radio, {50, 40}), -1);
  // The points count from the object's own corner: the check box lies 110 down in the band, yet a
  // height of 5 hits it. The object is about 109 pixels wide, so 105 is still inside it, but past
  // its text, and that isn't a choice.
  for (const DrawingObject& marked : {radio, store->definition().objects[2]}) {
    EXPECT_EQ(painter.choice_at(marked, {30, 5}), 0) << "its text";
    EXPECT_EQ(painter.choice_at(marked, {105, 5}), -1) << "beside it";
  }

  const BandPainter::Look look = painter.look(name, 1, Scale());
  // These are pixels: the column's place 600, 20 and its width of 250 become 131, 5 and 55.
  EXPECT_EQ(look.text, QRect(131, 5, 55, 13));
  EXPECT_EQ(look.background, QColor(255, 0, 0));
  // Unlike `choice_at`, this takes units of the report: 700 lies in the column from 600 to 850,
  // and 550 in the gap before it. The result points to the object in the definition itself, so the
  // addresses can be compared.
  EXPECT_EQ(painter.object_at(Band::Detail, {700, 40}, 1), &name);
  EXPECT_EQ(painter.object_at(Band::Detail, {550, 40}, 1), nullptr);
  // The name needs four lines at a width of 250, and it starts 20 down in the band. That reaches
  // further than the check box, which starts at 110.
  EXPECT_EQ(painter.needed_height(1), 20 + 4 * 52);
}

}  // namespace
