// What a DataWindow shows: rows, records, pages; how it scrolls, and what a click finds.
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QScrollBar>
#include <QWheelEvent>

#include "runtime/datawindow/pages.h"
#include "runtime/window/texts.h"
#include "tests/control/sheet.h"

namespace {

const char* const report = R"(report
columns
  cuenta text 20
default height 52
header 120
  text   titulo 9 0 900 "Cuentas" bold
detail 60
  column cuenta 9 4 400
footer 60
  compute pagina 2800 4 600 right = 'Página ' + page() + ' de ' + pagecount()
)";

// The field nota lies 840 down in a detail 1000 high, so a control 600 high can't show both fields
// at once. Tests that need a record taller than its control build on this.
const char* const record = R"(form
columns
  nombre text 20
  nota   text 20
default height 52
detail 1000
  text   t_nombre 9 8 400 "Nombre:"
  column nombre 420 8 900 tab
  column nota   420 840 700 tab
  compute registro 9 900 900 = getrow() + "/" + rowcount()
)";

const char* const blocks = R"(blocks
columns
  numero text 20
default height 52
detail 400
  column numero 9 8 400
  button b_ver  500 8 300 80 "Ver"
)";

const char* const ticks = R"(list
columns
  activo text 1  initial N
detail 64
  column activo 9 8 60 tab check S N
)";

// Tests act on the list through real scroll actions, wheel events and keys, then compare its rows
// with what the sheet was told.
class Looking : public ControlTest {
 protected:
  // Writes each row's own number into the column, so row 7 holds "7". The record of events is
  // emptied last, so that a test sees only what it causes itself.
  void fill(const char* definition, int rows, const char* column) {
    show(list, definition);
    for (int row = 1; row <= rows; ++row) list.set(list.insert(), column, QString::number(row));
    esperar();
    sheet->told.clear();
  }
  void scroll(QAbstractSlider::SliderAction action) {
    list.verticalScrollBar()->triggerAction(action);
    esperar();
  }

  // Positive notches turn towards earlier rows, negative ones towards later rows. Qt counts 120
  // units for one notch.
  void turn_wheel(int notches) {
    const QPointF middle = list.viewport()->rect().center();
    QWheelEvent turn(middle, list.viewport()->mapToGlobal(middle), {}, {0, 120 * notches}, Qt::NoButton, {},
                     Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(list.viewport(), &turn);
    esperar();
  }

  DataWindow& list = sheet->dw_2;
};

}  // namespace

TEST_F(Looking, a_list_scrolls_by_rows_until_the_last_stands_at_the_bottom) {
  fill(journal_lines, 100, "cuenta");
  // Measured while row 1 is at the top, so the last row's number is also the count of rows that
  // fit. With 12 rows, the bottom position must show 89 to 100, and 101 - 12 = 89.
  const int page = list.last_row_on_page();
  EXPECT_EQ(list.first_row_on_page(), 1);
  EXPECT_GT(page, 10);

  scroll(QAbstractSlider::SliderToMaximum);
  EXPECT_EQ(list.last_row_on_page(), 100);
  EXPECT_EQ(list.first_row_on_page(), 101 - page);
  list.scroll_to_row(50);
  EXPECT_EQ(list.first_row_on_page(), 50);
  list.scroll_to_row(51);
  EXPECT_EQ(list.first_row_on_page(), 50) << "it was in view";
  EXPECT_EQ(list.row(), 1) << "looking moves no cursor";

  list.take_focus();
  window.tecla(Key::Down);
  EXPECT_EQ(list.first_row_on_page(), 1) << "a key brings it back";
  list.reset();
  EXPECT_EQ(list.first_row_on_page(), 0);
}

TEST_F(Looking, other_rows_or_another_order_keep_the_current_one_in_view) {
  DataStore copy;
  // Each change starts with the cursor on row 50 and the view below it. The checks use row() and
  // not 50, because a change may give the current row another number.
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"sorted", [&] { list.set_sort("cuenta D"), list.sort(); }},
      {"filtered", [&] { list.set_filter("cuenta > '2'"), list.filter(); }},
      {"removed above",
       [&] {
         list.remove({1, 2, 3});
       }},
      {"inserted above", [&] { list.insert(1); }},
      {"replaced",
       [&] {
         list.copy_rows(1, 100, copy, 1);
         list.reset();
         copy.copy_rows(1, 100, list, 1);
       }},
  };
  for (const auto& [change, make] : changes) {
    fill(journal_lines, 100, "cuenta");
    copy.set_definition(std::make_shared<const Definition>(list.definition()));
    list.set_row(50);
    scroll(QAbstractSlider::SliderToMaximum);
    // Makes sure that the current row is really out of view; otherwise a change that scrolls
    // nothing would pass too.
    EXPECT_GT(list.first_row_on_page(), 50);
    make();
    esperar();
    EXPECT_LE(list.first_row_on_page(), list.row()) << change;
    EXPECT_GE(list.last_row_on_page(), list.row()) << change;
  }
}

TEST_F(Looking, nothing_is_ticked_out_of_view) {
  fill(ticks, 100, "activo");
  list.take_focus();
  scroll(QAbstractSlider::SliderToMaximum);
  window.tecla(Key::Space);
  // The row held "1" from fill, neither S nor N, so "S" can only come from the key.
  EXPECT_EQ(list.get(1, "activo"), "S");
  EXPECT_EQ(list.first_row_on_page(), 1);
}

TEST_F(Looking, a_form_shows_the_current_record_and_no_other) {
  fill(record, 3, "nombre");
  scroll(QAbstractSlider::SliderSingleStepAdd);
  EXPECT_EQ(list.row(), 2);
  EXPECT_EQ(sheet->told.first(), "row 2");
  list.set_row(3);
  EXPECT_EQ(list.first_row_on_page(), 3);

  list.take_focus();
  window.tecla(Key::PageUp);
  EXPECT_EQ(list.row(), 2);
  window.teclear("x");
  // An answer of 1 refuses the typed text, so the step towards record 3 must fail.
  sheet->changing = [](const QString&, const QString&) { return 1; };
  scroll(QAbstractSlider::SliderSingleStepAdd);
  EXPECT_EQ(list.first_row_on_page(), 2) << "a refused text keeps its record in view";
}

TEST_F(Looking, who_has_only_scrolled_to_a_record_changes_nothing_in_it) {
  fill(record, 3, "nombre");
  list.clear_flags();
  list.refuse_text_until_moved();
  window.clic("nombre");
  // Both ways of scrolling go one record on, from 1 to 2 and then to 3, so three records are just
  // enough. Text typed after either is dropped until a click chooses a field.
  for (const auto& look : {std::function([&] { turn_wheel(-1); }),
                           std::function([&] { scroll(QAbstractSlider::SliderSingleStepAdd); })}) {
    const int row = list.row();
    look();
    EXPECT_EQ(list.row(), row + 1);
    window.teclear("x");
    EXPECT_FALSE(list.is_typing());
  }
  window.clic("nombre").teclear("x");
  EXPECT_TRUE(list.is_typing());
}

TEST_F(Looking, the_wheel_leaves_no_record_that_somebody_types_into) {
  list.set_place({9, 920, 1200, 600});  // shows only a part of the record at a time
  fill(record, 2, "nombre");
  list.clear_flags();
  list.set_row(list.insert());
  list.take_focus();
  turn_wheel(1);
  EXPECT_EQ(list.row(), 2) << "nothing is typed yet";
  list.set_row(3);
  window.teclear("x");
  // The first round has text still being typed, the second has it accepted with Tab. Neither may
  // let the wheel leave the new record.
  for (const bool is_accepted : {false, true}) {
    if (is_accepted) window.tecla(Key::Tab);
    // Record 3 is the last, so only the upward notches could lead to another one. The downward
    // ones then bring the view back through the record.
    for (const int notch : {1, 1, 1, -1, -1, -1, -1}) {
      turn_wheel(notch);
      EXPECT_EQ(list.row(), 3);
    }
    EXPECT_EQ(list.last_row_on_page(), 3);
  }
}

TEST_F(Looking, the_cursor_stays_in_view_where_a_row_has_no_room) {
  const auto sees_cursor = [&] {
    return list.viewport()->rect().contains(list.place_of(list.row(), list.column_name()));
  };
  for (const char* definition : {journal_lines, record}) {
    list.set_place({9, 920, 1200, 600});
    // This compares pointers, not texts, which is enough because the loop takes its values from
    // the same constants.
    fill(definition, 3, definition == record ? "nombre" : "cuenta");
    list.take_focus();
    // The form has two fields in each of three records, so eight steps also go past the last
    // field.
    for (int fields = 0; fields < 8; ++fields) {
      window.tecla(Key::Tab);
      EXPECT_TRUE(sees_cursor()) << list.column_name().text().toStdString();
    }
  }
}

TEST_F(Looking, the_last_block_can_stand_at_the_top) {
  fill(blocks, 4, "numero");
  scroll(QAbstractSlider::SliderToMaximum);
  EXPECT_EQ(list.first_row_on_page(), 4);
}

TEST_F(Looking, a_button_tells_its_row_and_moves_nothing) {
  fill(blocks, 4, "numero");
  window.clic("b_ver", 2);
  // The whole list is compared, so a click or a change of row told besides the button would fail.
  EXPECT_EQ(sheet->told, QStringList({"button 2 b_ver"}));
  EXPECT_EQ(list.row(), 1);
}

TEST_F(Looking, a_report_shows_its_pages) {
  fill(report, 300, "cuenta");
  const Pages pages(list);
  ASSERT_GT(pages.count(), 3);
  const auto page = [&] { return pages.page_of(list.first_row_on_page()); };
  EXPECT_EQ(page(), 1);
  const int rows = list.last_row_on_page();

  // If 20 rows fit on a page, this goes to row 40 and then to 21, both on page 2, which must then
  // begin with 21.
  for (const int row : {2 * rows, rows + 1}) list.scroll_to_row(row);
  EXPECT_EQ(list.first_row_on_page(), rows + 1);
  list.set_zoom(50);
  EXPECT_EQ(page(), 2) << "it stays where one was reading";
  list.insert();
  esperar();
  EXPECT_EQ(page(), 2) << "also among other rows";
  // Takes away the row added at the end, so that the list again has the 300 rows for which the
  // pages were counted.
  list.remove(301);
  list.scroll_to_row(300);
  EXPECT_EQ(page(), pages.count());

  window.clic("cuenta", 300);
  EXPECT_EQ(sheet->told.last(), "clicked 300 cuenta");
  EXPECT_EQ(list.row(), 300);
  EXPECT_EQ(list.object_under_pointer().object, "cuenta");

  list.reset();
  EXPECT_EQ(list.first_row_on_page(), 0);
}

// Scrolling must draw only the visible rows. A smooth screen shows a new picture every 16 milliseconds.
TEST_F(Looking, a_million_rows_scroll_as_quickly_as_ten) {
  show(list, journal_lines);
  for (int row = 1; row <= 1'000'000; ++row) list.insert();
  list.scroll_to_row(500'000);
  // Draws once before the clock starts, so that the first picture isn't measured. Unlike update(),
  // repaint() draws before it returns.
  list.viewport()->repaint();

  QElapsedTimer time;
  time.start();
  for (int i = 0; i < 20; ++i) {
    list.verticalScrollBar()->triggerAction(QAbstractSlider::SliderPageStepAdd);
    list.viewport()->repaint();
  }
  // The division drops fractions: 319 milliseconds in all give 15 and pass, 320 give 16 and fail.
  EXPECT_LT(time.elapsed() / 20, 16);
}

// A list that is only half filled may read its other rows when it is drawn, which takes long over a slow
// line.
TEST_F(Looking, a_label_that_changes_does_not_draw_the_list_beside_it) {
  struct Drawings : QObject {
    bool eventFilter(QObject*, QEvent* event) override {
      // The comma counts the event and then returns false, so that the list still gets it and
      // draws.
      return count += event->type() == QEvent::Paint, false;
    }
    int count = 0;
  } drawings;
  fill(journal_lines, 1, "cuenta");
  StaticText label(*sheet, "", "Abril", {9, 8, 500, 80});
  label.show();
  esperar();
  // Installed only once the first drawings are done, so that they aren't counted.
  list.viewport()->installEventFilter(&drawings);
  list.insert();
  label.set_text("Mayo");
  // The new row has asked for a drawing that is still waiting. Changing the label must not force
  // it early; it comes once, when events are handled.
  EXPECT_EQ(drawings.count, 0);
  esperar();
  EXPECT_EQ(drawings.count, 1);
}
