// How the user edits the cells of a DataWindow.
#include <QApplication>
#include <QClipboard>
#include <QMimeData>
#include <QTest>
#include <QTextEdit>

#include "runtime/database/faults.h"
#include "runtime/window/help.h"
#include "runtime/window/inputs.h"
#include "tests/control/sheet.h"

namespace {

// Types, clicks and drags in a list of journal lines and compares the cells, the cursor, the
// messages and the events in sheet->told. Typed text stays in the editor until something accepts
// it: leaving the cell, accept(), or an action of the program that moves the cursor. The window's
// handler may accept, refuse or replace it, and most rules tested here concern what must then
// happen to text, cursor and keyboard focus. The fixture begins with three empty rows and the
// cursor in "cuenta" of the first. A second list, dw_1, serves where the focus must go elsewhere.
class Editing : public ControlTest {
 protected:
  Editing() {
    show_lines(journal_lines);
    // Drops the events that the click in show_lines() has caused, so that a test sees just its
    // own.
    sheet->told.clear();
  }
  // Tests call this again with a changed definition. The rows are then empty and the cursor is
  // back at the first field.
  void show_lines(const QString& source) {
    show(list, source);
    for (int i = 0; i < 3; ++i) list.insert();
    window.clic("cuenta", 1);
  }
  // QString::replace() does nothing and reports nothing if it doesn't find the text. If the layout
  // of this column in journal_lines changes, the text here must change too.
  void require_description() {
    show_lines(QString(journal_lines).replace("471  4 900 tab", "471  4 900 required tab"));
  }

  // Returns the value of a cell, or "null" if it is empty.
  QString cell(const char* column, int row = 1) const {
    const Value value = list.get(row, column);
    return value.is_null() ? "null" : value.text();
  }
  QString cursor() const { return QString::number(list.row()) + ' ' + list.column_name().text(); }

  enum class Click { Single, Double, Triple, Unsteady, Drag };
  // `x` counts from the left edge of the cell, so -1 hits the frame beside it.
  void make(Click click, const char* column, int x) {
    const QRect place = list.place_of(1, column);
    make(click, *list.viewport(), {place.left() + x, place.center().y()});
  }
  void make(Click click, QWidget& field, QPoint point) {
    esperar();  // a text field finds the clicked letter only after it was painted
    QWindow* sheet = window->windowHandle();
    const QPoint place = field.mapTo(field.window(), point);
    // An unsteady click moves 4 pixels between press and release, little enough to count still as
    // a click. A drag moves 20.
    const QPoint end = place + QPoint(click == Click::Drag ? 20 : click == Click::Unsteady ? 4 : 0, 0);
    if (click == Click::Double || click == Click::Triple)
      QTest::mouseDClick(sheet, Qt::LeftButton, {}, place);
    // QTest::mouseDClick() sends the presses and releases of a double click itself. A triple click
    // adds the single press and release that follow.
    if (click == Click::Double) return;
    QTest::mousePress(sheet, Qt::LeftButton, {}, place);
    if (end != place) QTest::mouseMove(sheet, end);
    QTest::mouseRelease(sheet, Qt::LeftButton, {}, end);
  }

  DataWindow& list = sheet->dw_2;
};

const QStringList nothing;

}  // namespace

TEST_F(Editing, a_line_is_typed_with_enter_alone) {
  window.teclear("101001").tecla(Key::Enter);
  window.teclear("Venta").tecla(Key::Enter);
  window.teclear("1234.5").tecla(Key::Enter);

  EXPECT_EQ(cell("cuenta"), "101001");
  EXPECT_EQ(cell("descripcion"), "Venta");
  EXPECT_EQ(cell("debe"), "1234.5");
  EXPECT_EQ(cursor(), "1 fecha");  // skips the protected credit field
  // A value is reported before the cursor enters the next cell. "haber" appears nowhere, because
  // the amount in "debe" has protected it.
  EXPECT_EQ(sheet->told, QStringList({"cuenta=101001", "cell descripcion", "descripcion=Venta", "cell debe",
                                      "debe=1234.5", "cell fecha"}));
  EXPECT_EQ(list.status(1), RowStatus::NewModified);
}

TEST_F(Editing, undo_takes_back_what_was_pasted_and_typing_goes_on) {
  // The accent is a separate character here, and a line break follows. The pasted text must arrive
  // composed and without the break.
  QApplication::clipboard()->setText("Jose\u0301\r\n");
  window.clic("descripcion", 1).teclear("Venta");
  // select_text() counts from 1, so this puts the cursor before the third letter, with nothing
  // selected.
  list.select_text(3, 0);
  list.paste_from_clipboard();
  EXPECT_EQ(list.edit_text(), "VeJosénta");
  // One undo removes the whole pasted text. The cursor then stands at the end, where the "s"
  // belongs.
  window.tecla('Z', Key::Ctrl);
  EXPECT_EQ(list.edit_text(), "Venta");
  window.teclear("s");
  EXPECT_EQ(list.edit_text(), "Ventas");

  // The same must hold for a text field outside a list. Its cursor positions count from 0, so 2 is
  // the same place as above, and four pasted letters lead to 6.
  LineEdit search(*sheet, "sle_search", {0, 0, 500, 84});
  QTest::keyClicks(&search, "Venta");
  search.setCursorPosition(2);
  search.paste();
  EXPECT_EQ(search.text(), "VeJosénta");
  EXPECT_EQ(search.cursorPosition(), 6);
  search.undo();
  QTest::keyClicks(&search, "s");
  EXPECT_EQ(search.text(), "Ventas");
}

// A user who isn't looking doesn't know that his last character was refused. He presses Backspace to erase
// this character, not the one before it.
TEST_F(Editing, backspace_takes_back_the_last_character_typed_also_a_refused_one) {
  const struct {
    const char *column, *typed, *then, *value;
  } cases[] = {{"cuenta", "1010019", "", "101001"},
               {"descripcion", "Venta de maiz", "", "Venta de mai"},
               {"debe", "15..", "25", "15.25"},
               {"fecha", "3/x", "5/2024", "03/05/2024"}};
  for (const auto& [column, typed, then, value] : cases) {
    window.clic(column, 1).teclear(typed).tecla(Key::Backspace).teclear(then).tecla(Key::Tab);
    EXPECT_EQ(cell(column), value);
  }
  // The first Backspace stands for the refused seventh digit, and only the second erases a digit
  // that is really there.
  window.clic("cuenta", 1).teclear("1010019").tecla(Key::Backspace).tecla(Key::Backspace).tecla(Key::Tab);
  EXPECT_EQ(cell("cuenta"), "10100");
  window.clic("cuenta", 1).teclear("1").tecla(Key::Tab).tecla(Key::Tab, Key::Shift);
  // The typed "1" replaces the cell's "1". Backspace must erase it, although the text looks unchanged.
  window.teclear("1").tecla(Key::Backspace).tecla(Key::Tab);
  EXPECT_EQ(cell("cuenta"), "null");
}

TEST_F(Editing, backspace_behind_a_thousands_mark_erases_the_digit_before_it) {
  // The amount is shown as 17,234,567. Erasing just the comma would change nothing, since it would
  // be put back, so Backspace takes the 7 in front of it.
  window.clic("debe", 1).teclear("17234567");
  list.select_text(4, 0);  // the cursor is here: 17,|234,567
  window.tecla(Key::Backspace).tecla(Key::Tab);
  EXPECT_EQ(cell("debe"), "1234567");
}

TEST_F(Editing, accented_letters_are_typed_with_two_keys) {
  const QHash<QChar, Qt::Key> silent_keys = {
      {u'´', Qt::Key_Dead_Acute}, {u'¨', Qt::Key_Dead_Diaeresis}, {u'|', Qt::Key_Multi_key}};
  const struct {
    const char *typed, *text;  // ´ and ¨ are dead keys, | is the compose key
  } cases[] = {{"´A ping¨uino", "Á pingüino"},
               {"reparacio´n", "reparacion"},  // the database can't store ń
               {"´x", "x"},
               {"O´ Neil 5¨ ", "O'Neil 5\""},
               {"´´", "'"},
               {"an~o |~n|'o'", "an~o ñó'"}};
  for (const auto& [typed, text] : cases) {
    // Leaving the cell and coming back makes the next text replace what the previous case left
    // there.
    window.clic("descripcion", 2).clic("descripcion", 1);
    // Dead keys and the compose key are sent without text, as a keyboard does. The other
    // characters are typed normally, so the plain "~" in "an~o" combines with nothing.
    for (const QChar key : QString(typed))
      if (const auto silent = silent_keys.constFind(key); silent != silent_keys.constEnd())
        QTest::sendKeyEvent(QTest::Click, window->windowHandle(), *silent, QString(), {});
      else
        window.teclear(key);
    window.tecla(Key::Tab);
    EXPECT_EQ(cell("descripcion"), text);
  }
}

TEST_F(Editing, the_program_cuts_pastes_and_takes_back_as_the_keys_do) {
  window.clic("descripcion", 1).teclear("Venta");
  // Selects "Ven". The cut puts it on the clipboard, and undoing the cut doesn't take it away
  // again, so it can be pasted at the end.
  list.select_text(1, 3);
  list.cut_to_clipboard();
  EXPECT_EQ(list.edit_text(), "ta");
  window.tecla('Z', Key::Ctrl);
  EXPECT_EQ(list.edit_text(), "Venta");
  list.select_text(6, 0);
  list.paste_from_clipboard();
  window.tecla(Key::Tab);
  EXPECT_EQ(cell("descripcion"), "VentaVen");
}

TEST_F(Editing, the_cursor_walks_all_fields_and_lines) {
  // Each step starts where the one before ended. Tab and Shift+Tab cross from row to row, while Up
  // in the first row and Down in the last leave the cursor where it is.
  const struct {
    int key, flags;
    const char* cursor;
  } steps[] = {
      {Key::Tab, 0, "1 descripcion"},     {Key::Down, 0, "2 descripcion"},
      {Key::Tab, Key::Shift, "2 cuenta"}, {Key::Tab, Key::Shift, "1 fecha"},
      {Key::Tab, 0, "2 cuenta"},          {Key::Up, 0, "1 cuenta"},
      {Key::Up, 0, "1 cuenta"},           {Key::PageDown, 0, "3 cuenta"},
      {Key::Down, 0, "3 cuenta"},         {Key::Home, Key::Ctrl, "1 cuenta"},
      {Key::End, Key::Ctrl, "3 cuenta"},
  };
  for (const auto& [key, flags, expected] : steps) {
    window.tecla(key, flags);
    EXPECT_EQ(cursor(), expected) << "after key " << key;
  }
}

TEST_F(Editing, a_list_can_be_left_behind_each_row) {
  // Now Tab in the last field and Shift+Tab in the first leave the list, although row 2 has
  // neighbours on both sides.
  list.set_tab_through_rows(false);
  for (const int flags : {0, int(Key::Shift)}) {
    window.clic(flags ? "cuenta" : "fecha", 2);
    EXPECT_TRUE(list.hasFocus());
    window.tecla(Key::Tab, flags);
    EXPECT_TRUE(sheet->dw_1.hasFocus());
  }
}

TEST_F(Editing, what_is_typed_takes_the_place_of_the_cell_until_escape_restores_it) {
  window.teclear("101001").tecla(Key::Down);
  // On return the cell counts as selected, so "2" replaces 101001. Esc then brings back the stored
  // value, not an empty field.
  window.tecla(Key::Up).teclear("2");
  EXPECT_EQ(list.edit_text(), "2");

  window.tecla(Key::Esc);
  EXPECT_EQ(list.edit_text(), "101001");
  window.tecla(Key::Down);
  EXPECT_EQ(cell("cuenta"), "101001");

  // For the same reason Delete empties the whole cell and not just one digit.
  window.tecla(Key::Up).tecla(Key::Delete).tecla(Key::Down);
  EXPECT_EQ(cell("cuenta"), "null");
}

TEST_F(Editing, a_refused_text_stays_and_so_does_the_cursor) {
  // `true` becomes 1, which refuses the text. Any other text gives 0 and is accepted.
  sheet->changing = [](const QString&, const QString& data) { return data == "9"; };
  window.teclear("9").tecla(Key::Tab);
  EXPECT_EQ(cursor(), "1 cuenta");
  EXPECT_EQ(list.edit_text(), "9");
  EXPECT_EQ(cell("cuenta"), "null");
  EXPECT_EQ(messages.size(), 1);

  // Tries the other ways out: keys, a click, and calls by the program. set_row() fails and
  // update() returns -1, so the refused text can't be left behind while the rest is saved.
  for (const auto move : {Key::Down, Key::PageDown, Key::Enter}) window.tecla(move);
  window.clic("debe", 2);
  EXPECT_EQ(cursor(), "1 cuenta");
  EXPECT_FALSE(list.set_row(2));
  EXPECT_EQ(list.update(), -1);

  // The new digits replace the refused "9"; the user needn't erase it first.
  window.teclear("101").tecla(Key::Tab);
  EXPECT_EQ(cell("cuenta"), "101");
  EXPECT_EQ(cursor(), "1 descripcion");
}

TEST_F(Editing, a_text_that_is_no_amount_is_refused_silently_when_the_window_says_so) {
  sheet->silent = 1;
  window.clic("debe", 1).teclear("12x").tecla(Key::Tab);
  EXPECT_EQ(cursor(), "1 debe");
  EXPECT_EQ(sheet->told.last(), "refused debe=12x");
  EXPECT_EQ(messages, nothing);
}

TEST_F(Editing, a_text_whose_user_knows_why_it_is_refused_stays_without_a_word) {
  // Like 1, this value keeps the text and the cursor in place, but it suppresses the message,
  // because the handler has already told the user the reason.
  sheet->changing = [](const QString&, const QString&) { return refused_and_told; };
  window.teclear("9").tecla(Key::Tab);
  EXPECT_EQ(cursor(), "1 cuenta");
  EXPECT_EQ(list.edit_text(), "9");
  EXPECT_EQ(messages, nothing);
}

TEST_F(Editing, a_handler_may_put_another_value_in_place_of_the_typed_one) {
  sheet->changing = [&](const QString&, const QString& data) {
    list.set(1, "descripcion", data.toUpper());
    // 0 would store the typed "venta" over the value set above. 2 drops the typed text and still
    // lets the cursor move on.
    return 2;
  };
  window.clic("descripcion", 1).teclear("venta").tecla(Key::Tab);
  EXPECT_EQ(cell("descripcion"), "VENTA");
  EXPECT_EQ(cursor(), "1 debe");
}

TEST_F(Editing, a_handler_sees_the_old_value_and_may_set_other_cells) {
  QString former;
  sheet->changing = [&](const QString&, const QString&) {
    // The handler runs before the new value is stored, so this reads null and not 1500.
    former = cell("debe");
    list.set(1, "haber", null);
    return 0;
  };
  list.set(1, "haber", 5);
  window.clic("debe", 1).teclear("1500").tecla(Key::Tab);
  EXPECT_EQ(former, "null");
  EXPECT_EQ(cell("debe") + ' ' + cell("haber"), "1500 null");
}

// If the window shows a message box while it checks a typed text, the list loses the focus. That must not
// start the check again.
TEST_F(Editing, a_message_during_the_check_asks_no_second_time) {
  int questions = 0;
  sheet->changing = [&](const QString&, const QString&) {
    ++questions;
    sheet->dw_1.take_focus();
    // A check is already under way, so accept() fails at once and doesn't call the handler again.
    // Without this, the counter below would reach 2.
    EXPECT_EQ(list.accept(), -1);
    list.take_focus();
    return 0;
  };
  window.teclear("101").tecla(Key::Tab);
  EXPECT_EQ(questions, 1);
  EXPECT_EQ(cell("cuenta"), "101");
}

TEST_F(Editing, a_handler_may_close_the_window) {
  sheet->changing = [&](const QString&, const QString&) {
    sheet->close_window();
    return 0;
  };
  // The handler closes the window while the list is still handling Tab. What remains to be done
  // for that key must cope with a window that has gone.
  window.teclear("101").tecla(Key::Tab);
  EXPECT_FALSE(window.abierta());
}

TEST_F(Editing, the_window_may_be_closed_behind_the_message_about_a_refused_text) {
  const QPointer<Window> alive(sheet);
  set_fault_reporter([&](const Text&, const Text&) {
    // Closes the window while the list is still reporting the refused date. Even after the waiting
    // events are handled, the window object must exist, since the code that called the reporter
    // returns into it. It is destroyed once the key has been dealt with.
    window.cerrar();
    esperar();
    EXPECT_TRUE(alive);
  });
  window.clic("fecha", 1).teclear("31/02").tecla(Key::Tab);
  EXPECT_FALSE(alive);
}

TEST_F(Editing, asks_about_a_text_in_the_back_when_the_keyboard_has_come_to_the_front) {
  w_sheet other;
  show(other.dw_1, journal_lines);
  other.dw_1.insert();
  // The check comes late, when the user already works in the other window. It must store the text
  // without pulling the keyboard back.
  sheet->changing = [&](const QString&, const QString&) {
    EXPECT_TRUE(other.dw_1.hasFocus());
    return 0;
  };
  window.teclear("101");
  other.show();
  other.activateWindow();
  esperar();
  other.dw_2.take_focus();
  // `sheet` isn't the active window, so `list` learns only at the next change of focus that it has lost the
  // focus.
  sheet->dw_1.take_focus();
  other.dw_1.take_focus();
  esperar();
  EXPECT_EQ(cell("cuenta"), "101");
}

TEST_F(Editing, a_handler_may_add_a_line_and_go_to_it) {
  // Other keys return 0 and keep their usual effect. For Enter the handler moves the cursor itself
  // and returns 1, so the list doesn't move it a second time. The typed 15 is stored on the way,
  // and the column stays the same.
  sheet->key = [&](int key) {
    if (key != Key::Enter) return 0;
    list.set_row(list.insert());
    return 1;
  };
  window.clic("debe", 3).teclear("15").tecla(Key::Enter);
  EXPECT_EQ(cell("debe", 3), "15");
  EXPECT_EQ(cursor(), "4 debe");
  window.teclear("7");
  EXPECT_EQ(list.edit_text(), "7");
}

TEST_F(Editing, typed_text_follows_its_row_and_ends_with_it) {
  window.clic("descripcion", 2).teclear("abc");
  // The new row is inserted before the first, so the edited row becomes the third. The sort then
  // compares "cuenta", which only the new row has filled. The unfinished text must stay with its
  // row, whatever its number.
  list.insert(1);
  EXPECT_EQ(list.edit_text(), "abc");
  list.set(1, "cuenta", "9");
  list.set_sort("cuenta D");
  list.sort();
  EXPECT_EQ(list.edit_text(), "abc");
  EXPECT_EQ(list.accept(), 1);
  EXPECT_EQ(cell("descripcion", list.row()), "abc");

  window.teclear("xyz");
  // Removing the row discards its unfinished text. find() returns 0 when no row matches, so "xyz"
  // has not slipped into a neighbouring row.
  list.remove();
  EXPECT_EQ(list.edit_text(), "");
  EXPECT_EQ(list.find("descripcion", "xyz"), 0);
}

TEST_F(Editing, losing_the_keyboard_keeps_what_is_typed) {
  show(sheet->dw_1, journal_lines);
  sheet->dw_1.insert();
  window.clic("descripcion", 1);  // in the form above the list
  ASSERT_TRUE(sheet->dw_1.hasFocus());
  window.teclear("abc");
  list.take_focus();
  // Losing the focus stores nothing: the text waits in the editor while the cell is still null.
  // The "d" typed later goes on behind it.
  EXPECT_EQ(sheet->dw_1.edit_text(), "abc");
  EXPECT_TRUE(sheet->dw_1.get(1, "descripcion").is_null());
  sheet->dw_1.take_focus();
  window.teclear("d");
  EXPECT_EQ(sheet->dw_1.accept(), 1);
  EXPECT_EQ(sheet->dw_1.get(1, "descripcion"), "abcd");
}

TEST_F(Editing, a_refused_text_takes_the_keyboard_back_from_another_list) {
  show(sheet->dw_1, journal_lines);
  sheet->dw_1.insert();
  window.clic("debe", 1).teclear("13%");
  list.take_focus();
  // The refusal also moves the focus back to the form, which is why the next "13" replaces "13%"
  // there and not the contents of the list.
  EXPECT_EQ(sheet->dw_1.accept(), -1);
  window.teclear("13");
  EXPECT_EQ(sheet->dw_1.accept(), 1);
  EXPECT_EQ(sheet->dw_1.get(1, "debe"), 13);
}

// Two fields with refused texts would take the focus from each other, with a message every time.
TEST_F(Editing, two_refused_texts_are_asked_about_one_after_the_other) {
  show(sheet->dw_1, journal_lines);
  sheet->dw_1.insert();
  window.clic("debe", 1).teclear("13%");
  list.take_focus();
  window.teclear("101001").tecla(Key::Tab).tecla(Key::Tab).teclear("14%");
  sheet->checks_form = true;
  // Both lists now hold a text that will be refused. Just one message may appear, and the next
  // digits still go into the list, whose text has to be settled first.
  sheet->dw_1.take_focus();
  esperar();
  EXPECT_EQ(messages.size(), 1);
  window.teclear("14").tecla(Key::Tab);
  EXPECT_EQ(cell("debe"), "14");
  sheet->dw_1.take_focus();
  // Only now is the form's "13%" asked about, which brings the second message. "13" then replaces
  // it.
  window.tecla(Key::Tab).teclear("13").tecla(Key::Tab);
  EXPECT_EQ(messages.size(), 2);
  EXPECT_EQ(sheet->dw_1.get(1, "debe"), 13);
}

TEST_F(Editing, goes_on_after_a_message_over_the_window) {
  list.take_focus();
  Window message(Window::Kind::Response, "Mensaje", 1000, 800);
  message.show();
  message.activateWindow();
  QApplication::processEvents();
  message.close();
  sheet->activateWindow();
  QApplication::processEvents();
  EXPECT_TRUE(list.hasFocus());
}

TEST_F(Editing, a_required_field_is_not_left_empty_by_the_user) {
  require_description();
  window.tecla(Key::Tab).tecla(Key::Tab);
  EXPECT_EQ(cursor(), "1 descripcion");
  EXPECT_EQ(messages.size(), 1);
  // The rule binds the user's way forward and not the program: accept() and set_row() succeed,
  // while the keys and the click below are held back.
  EXPECT_EQ(list.accept(), 1);  // saving doesn't require the description
  EXPECT_TRUE(list.set_row(2));
  for (const auto go_on : {Key::Down, Key::Enter}) window.tecla(go_on);
  window.clic("debe", 2);
  EXPECT_EQ(cursor(), "2 descripcion");
  window.teclear("x").tecla(Key::Tab);
  EXPECT_EQ(cursor(), "2 debe");
}

TEST_F(Editing, from_an_empty_required_field_one_may_go_back) {
  require_description();
  // Going back, or to an earlier row, needs no description and causes no message. The user may
  // have entered the field by mistake.
  window.clic("descripcion", 2).tecla(Key::Tab, Key::Shift);
  EXPECT_EQ(cursor(), "2 cuenta");
  window.tecla(Key::Tab).clic("debe", 1);
  EXPECT_EQ(cursor(), "1 debe");
  EXPECT_EQ(messages, nothing);
}

TEST_F(Editing, a_protected_field_keeps_a_cursor_that_stands_in_it_but_takes_no_typing) {
  // An amount in "debe" protects "haber" of the same row. The cursor can still come there from row
  // 2, whose "haber" is open, but the 7 typed there is dropped.
  list.set(1, "debe", 5);
  window.clic("haber", 2).tecla(Key::Up);
  EXPECT_EQ(cursor(), "1 haber");
  window.teclear("7").tecla(Key::Down);
  EXPECT_EQ(cell("haber"), "null");
  window.clic("haber", 1);
  EXPECT_EQ(cursor(), "1 haber");
}

TEST_F(Editing, what_is_typed_for_a_protected_field_falls_into_no_other) {
  list.set(2, "debe", 5);
  // The cursor comes from "debe", which would accept a 7. The digit typed after the click on the
  // protected field must not end up there or in row 2.
  window.clic("debe", 1).clic("haber", 2).teclear("7").tecla(Key::Tab);
  EXPECT_EQ(cell("debe", 2) + ' ' + cell("haber", 2), "5 null");
  EXPECT_EQ(cursor(), "2 fecha");
}

// If the user presses an arrow key in place of Enter in a new row, even in an empty field, the cursor goes to
// another row. The next text must not change that row.
TEST_F(Editing, an_arrow_in_place_of_enter_leads_nobody_out_of_a_new_row) {
  // The three rows now count as stored, and the row inserted next is the new one that the user is
  // filling in.
  list.clear_flags();
  list.refuse_text_until_moved();
  list.set_row(list.insert());
  window.tecla(Key::Up).teclear("1");
  EXPECT_TRUE(list.is_typing()) << "nothing was typed there yet";
  window.tecla(Key::Esc);
  // With a value in row 4, leaving it counts as a mistake. The same arrow that was harmless for an
  // untouched row must now block the next text.
  list.set(4, "descripcion", "Venta");
  for (const auto& keys : {std::vector<int>{Key::Up}, {Key::Up, Key::Up}, {Key::Up, Key::Enter}}) {
    list.go_to(4, "cuenta");
    list.set_row(4);
    for (const int key : keys) window.tecla(key);
    window.teclear("1");
    EXPECT_FALSE(list.is_typing());
    EXPECT_TRUE(sheet->told.last().startsWith("not typed: Este es otro registro."));
    list.go_to(4, "cuenta");
    for (const int key : keys) window.tecla(key);
    const auto told = sheet->told.size();
    window.tecla(Key::Backspace);
    EXPECT_EQ(sheet->told.size(), told + 1) << "nor does he empty it";
    // Moving sideways within the row shows that the user knows where he is, and typing is allowed
    // again.
    window.tecla(Key::Right).teclear("1");
    EXPECT_TRUE(list.is_typing()) << "who has read it goes on";
    window.tecla(Key::Esc);
  }
}

TEST_F(Editing, a_click_below_the_rows_means_none_of_them) {
  const auto click_below = [this] {
    // The middle of the list lies below its few rows.
    QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.viewport()->rect().center());
  };
  list.set(2, "debe", 5);
  list.clear_flags();
  list.refuse_text_until_moved();
  window.clic("descripcion", 2);
  click_below();
  window.teclear("Venta");
  EXPECT_FALSE(list.is_typing());
  // Text already begun in row 2 isn't disturbed by clicks on a heading or below the rows, so "Ven"
  // and "ta" become one word.
  window.clic("descripcion", 2).clic("t_1").teclear("Ven");
  click_below();  // as when the user comes back from another program by a click
  window.teclear("ta").tecla(Key::Enter);
  EXPECT_EQ(cell("descripcion", 2), "Venta");
  list.set_row(list.insert());
  click_below();
  window.teclear("Pago");
  EXPECT_TRUE(list.is_typing()) << "he has just begun that row";
}

// A user who forgets to begin a new row types at once, and would change the stored one.
TEST_F(Editing, a_stored_row_can_wait_for_its_user_to_come) {
  list.set(1, "descripcion", "Venta");
  // Keys that merely pass by, such as Shift, F11 or Esc, don't show that the user means this row.
  // Moving, erasing or confirming does.
  const struct {
    int key, flags;
    bool has_come;
  } cases[] = {{Key::ShiftKey, 0, false},    {Key::F11, 0, false},    {Key::Esc, 0, false},
               {Key::Tab, Key::Ctrl, false}, {'V', Key::Ctrl, false}, {Key::Right, 0, true},
               {Key::Backspace, 0, true},    {Key::Enter, 0, true},   {Key::Down, 0, true}};
  for (const auto& [key, flags, has_come] : cases) {
    window.clic("descripcion", 1).tecla(Key::Esc);
    // These calls come after the click and Esc, which would otherwise belong to the user's arrival
    // and spoil the case.
    list.clear_flags();
    list.refuse_text_until_moved();
    sheet->told.clear();
    window.tecla(key, flags).teclear("1");
    EXPECT_EQ(list.is_typing(), has_come) << key;
    EXPECT_EQ(sheet->told.contains("not typed: "), !has_come) << key;
  }
}

TEST_F(Editing, a_new_row_waits_for_its_user_once_it_is_stored) {
  list.refuse_text_until_moved();
  list.set_row(list.insert());
  window.teclear("1").tecla(Key::Enter).tecla(Key::Up).tecla(Key::Down);
  // Storing the row starts the waiting afresh. The movements made while it was new no longer
  // count.
  list.clear_flags();
  window.teclear("1");
  EXPECT_FALSE(list.is_typing());
}

TEST_F(Editing, the_program_may_lead_into_a_protected_field_too) {
  list.set(2, "debe", 5);
  // go_to() succeeds for a protected field. The 7 is still dropped, and Enter leads on to the next
  // open field.
  EXPECT_TRUE(list.go_to(2, "haber"));
  window.teclear("7").tecla(Key::Enter);
  EXPECT_EQ(cell("debe", 2) + ' ' + cell("haber", 2), "5 null");
  EXPECT_EQ(cursor(), "2 fecha");
}

// A click into 1,234,567 must select all of it: otherwise typing 400 would give 1,240,067.
TEST_F(Editing, any_click_selects_a_whole_figure_until_it_is_typed) {
  // "figure" makes a text column behave like an amount when it is clicked, as the NIT in the last
  // case needs.
  show_lines(QString(journal_lines).replace("471  4 900 tab", "471  4 900 figure tab"));
  NumberField copies(*sheet, "", 1, 999, {9, 8, 800, 88});
  copies.show();
  const struct {
    const char* column;
    Value value;
    int x;
    const char *typed, *accepted;
  } cases[] = {{"debe", 1234567, 70, "400", "400"},
               {"fecha", QDate(2024, 5, 3), 15, "15/6", "15/06/2024"},
               {"descripcion", "576937-K", 15, "8-1", "8-1"}};
  for (const Click click : {Click::Single, Click::Double, Click::Unsteady}) {
    for (const auto& [column, value, x, typed, accepted] : cases) {
      list.set(1, column, value);
      // Puts the cursor into the field first, so the click lands in an open editor, where it would
      // normally just place the cursor between two digits.
      list.go_to(1, column);
      make(click, column, x);
      window.teclear(typed).tecla(Key::Tab);
      EXPECT_EQ(cell(column), accepted) << int(click);
    }
    copies.set_value(250);
    make(click, copies, {10, copies.height() / 2});
    window.teclear("2").clic("cuenta", 1);
    // Had the click not selected the 250, the typed 2 would have been added to its digits.
    EXPECT_EQ(copies.value(), 2) << int(click);
  }
  EXPECT_EQ(messages, nothing);

  list.set(1, "debe", 1234567);
  list.go_to(1, "debe");
  make(Click::Drag, "debe", 70);
  window.teclear("0").tecla(Key::Tab);
  // The 0 replaces only the digits passed by the mouse, so a large number remains. If all were
  // selected, 0 would be left.
  EXPECT_GT(list.get(1, "debe").number(), 1000) << "who drags selects a part";
}

TEST_F(Editing, a_click_leads_to_a_digit_of_a_code_and_two_select_it) {
  // "cuenta" is a code, not an amount. One click puts the cursor behind the last digit, so
  // Backspace erases the 4 and a 5 completes the code. Two clicks select all, so Backspace empties
  // it and the code is typed in full.
  for (const auto& [click, typed] : {std::pair(Click::Single, "5"), {Click::Double, "101005"}}) {
    list.set(1, "cuenta", "101004");
    list.go_to(1, "cuenta");
    make(click, "cuenta", 60);
    window.tecla(Key::Backspace).teclear(typed).tecla(Key::Tab);
    EXPECT_EQ(cell("cuenta"), "101005") << typed;
  }
}

TEST_F(Editing, a_dropped_figure_takes_the_place_of_the_former_one) {
  list.set(1, "debe", 150);
  list.go_to(1, "debe");
  QMimeData dragged;
  // The currency sign and the line break must be removed, and the rest must replace 150 rather
  // than be inserted at the point of the drop.
  dragged.setText("Q 56.00\n");
  QDropEvent drop(QPointF(40, 5), Qt::CopyAction, &dragged, Qt::LeftButton, {});
  QObject& field = *QApplication::focusWidget();
  field.event(&drop);
  window.tecla(Key::Tab);
  EXPECT_EQ(cell("debe"), "56");
}

TEST_F(Editing, an_arrow_leads_to_a_digit_of_a_selected_amount) {
  list.set(1, "debe", 383);
  // Left gives up the selection but keeps the digits, so the 1 is added among the decimals. If the
  // selection remained, the 1 would replace the whole amount.
  window.clic("debe", 1).clic("debe", 1).tecla(Key::Left).teclear("1").tecla(Key::Tab);
  EXPECT_EQ(cell("debe"), "383.01");
}

TEST_F(Editing, a_click_beside_a_typed_amount_goes_on_behind_it) {
  window.clic("debe", 1).teclear("1500");
  // The amount stands at the right, so 5 pixels from the left edge is empty space. A click there
  // must not select the text, or ".75" would replace it.
  make(Click::Single, "debe", 5);
  window.teclear(".75");
  EXPECT_EQ(list.edit_text(), "1500.75");
  // Ten pixels from the right edge is inside the decimals: the 9 lands between the point and the
  // 7.
  const int inside = list.place_of(1, "debe").width() - 10;
  make(Click::Single, "debe", inside);
  window.teclear("9");
  EXPECT_EQ(list.edit_text(), "1500.975");
  make(Click::Double, "debe", 5);
  window.teclear("4");
  EXPECT_EQ(list.edit_text(), "4");
  make(Click::Triple, "debe", 5);
  window.teclear("7");
  EXPECT_EQ(list.edit_text(), "7");
}

TEST_F(Editing, an_arrow_never_leads_out_of_a_numbers_limits) {
  show_lines(QString(journal_lines).replace("4 393 right", "4 393 right spin 1 12 1"));
  // A step starts from the typed number even if it exceeds the limit, and ends at 12. 4294967297
  // is 2^32 + 1: cut to 32 bits it would be 1, and the step would give 2.
  for (const auto& [typed, next] : {std::pair("5", "6"), {"13", "12"}, {"4294967297", "12"}}) {
    window.clic("debe", 1).teclear(typed).tecla(Key::Up);
    EXPECT_EQ(list.edit_text(), next) << typed;
    list.select_text(1, 2);
  }
}

// If a click on a field's frame did nothing, the next keys would go into the former field. If a click beside
// the fields selected the typed text, they would replace it.
TEST_F(Editing, a_click_on_a_frame_leads_into_its_field_and_one_beside_the_fields_nowhere) {
  show_lines(QString(journal_lines).replace("393 right", "393 border lowered right"));
  window.clic("descripcion", 1).teclear("Venta");
  make(Click::Single, "debe", -1);
  window.teclear("7");
  // The second click on the frame finds the cursor already in the field. It must leave "7"
  // unselected, so that the 5 makes 75 and the 0 after the last click makes 750.
  make(Click::Single, "debe", -1);
  window.teclear("5");
  make(Click::Single, *list.viewport(), list.place_of(1, "fecha").bottomLeft() + QPoint(5, 1));
  window.teclear("0").tecla(Key::Tab);
  EXPECT_EQ(cell("descripcion") + ' ' + cell("debe"), "Venta 750");
}

TEST_F(Editing, what_is_typed_behind_an_accepted_value_replaces_amounts_and_goes_on_in_texts) {
  const struct {
    const char *column, *accepted, *then, *value;
  } cases[] = {{"debe", "100", "60", "60"},
               {"fecha", "3/5/2024", "4", "04/05/2024"},
               {"descripcion", "Venta", " 5", "Venta 5"}};
  // accept() is called once with the cursor in the field and once while another list has the
  // focus. Both must have the same effect on the next keys.
  for (const bool is_away : {false, true})
    for (const auto& [column, accepted, then, value] : cases) {
      list.set(1, column, null);
      window.clic(column, 1).teclear(accepted);
      if (is_away) sheet->dw_1.take_focus();
      EXPECT_EQ(list.accept(), 1);
      if (is_away) list.take_focus();
      window.teclear(then).tecla(Key::Down).tecla(Key::Up);
      EXPECT_EQ(cell(column), value) << is_away;
    }
}

TEST_F(Editing, a_key_that_fills_the_cell_is_not_typed_into_it) {
  sheet->key = [&](int key) {
    // The handler sees the key before it is typed. As it fills the cell itself, the 7 must not be
    // added, which would give "427", or replace the new text.
    if (key == '7') list.set(list.row(), "descripcion", "42");
    return 0;
  };
  window.clic("descripcion", 1).teclear("7");
  EXPECT_EQ(list.edit_text(), "42");
}

TEST_F(Editing, a_letter_with_alt_replaces_no_text) {
  const auto press = [this](Qt::Key key, const char* text, Qt::KeyboardModifiers modifiers) {
    QTest::sendKeyEvent(QTest::Click, window->windowHandle(), key, QString(text), modifiers);
  };
  window.clic("descripcion", 1).teclear("Venta");
  list.select_text(1, 5);
  press(Qt::Key_C, "c", Qt::AltModifier);  // the user wants to open a menu
  EXPECT_EQ(list.edit_text(), "Venta");
  // Ctrl and Alt together do type a character. Ignoring every key with Alt would make "@"
  // impossible on keyboards that need AltGr for it.
  press(Qt::Key_At, "@", Qt::ControlModifier | Qt::AltModifier);  // AltGr arrives as Ctrl+Alt
  EXPECT_EQ(list.edit_text(), "@");
}

// If the window closed while Qt drags a text, the program would crash.
TEST_F(Editing, a_selected_text_is_not_dragged_away) {
  // With "multiline" the cell is edited in a QTextEdit, the same kind of control that shows the
  // help text. Both are tested.
  show(list, QString(journal_lines).replace("900 tab", "900 multiline tab"));
  list.insert();
  window.clic("descripcion", 1).teclear("Venta");
  show_help(0);
  esperar();
  Window& help = *Windows::all().back();
  for (auto* text : {window->findChild<QTextEdit*>(), help.findChild<QTextEdit*>()}) {
    text->selectAll();
    const auto behind = [text](int letters) {
      QTextCursor cursor(text->document());
      cursor.setPosition(letters);
      return text->cursorRect(cursor).center();
    };
    // Everything is selected, so Qt would normally take this press as the start of a drag. A new
    // selection must begin instead: from behind letter 1 to behind letter 4 makes three letters.
    QTest::mousePress(text->viewport(), Qt::LeftButton, {}, behind(1));
    QTest::mouseMove(text->viewport(), behind(4));
    QTest::mouseRelease(text->viewport(), Qt::LeftButton, {}, behind(4));
    EXPECT_EQ(text->textCursor().selectedText().size(), 3);
  }
  help.close_window();
}

TEST_F(Editing, a_click_goes_to_its_cell_and_is_told) {
  window.clic("debe", 2);
  // The row is told first, then the cell, then the click. The second click finds the cursor
  // already there and causes no movement.
  EXPECT_EQ(sheet->told, QStringList({"row 2", "cell debe", "clicked 2 debe"}));
  sheet->told.clear();
  window.clic("debe", 2);
  EXPECT_EQ(sheet->told, QStringList({"clicked 2 debe"}));
}

TEST_F(Editing, a_field_that_the_program_locks_takes_no_more_typing) {
  window.clic("descripcion", 1);
  // The lock comes while the cursor stands in the field, so an editor that is already open has to
  // stop accepting keys.
  list.column("descripcion").set_protect(1);
  window.teclear("x").tecla(Key::Down).tecla(Key::Up);
  EXPECT_EQ(cell("descripcion"), "null");
  list.column("descripcion").set_protect(0);
  esperar();
  window.teclear("x").tecla(Key::Down);
  EXPECT_EQ(cell("descripcion"), "x");
}

TEST_F(Editing, criteria_go_into_every_field_whatever_it_holds) {
  // The protection applies to data, not to criteria. ">100" and "1%" are no plain values of their
  // columns, and the form must still hold them as text.
  list.column("haber").set_protect(1);
  list.set_query_mode(true);
  window.clic("haber", 1).teclear(">100").tecla(Key::Tab);
  window.clic("cuenta", 1).teclear("1%").tecla(Key::Tab);
  EXPECT_EQ(cell("haber") + ' ' + cell("cuenta"), ">100 1%");
  EXPECT_EQ(list.row_count(), 1);
  // The comma of the keypad counts as a decimal point, so this gives 12.5.
  window.clic("debe", 1).teclear("12").teclear(",", Qt::KeypadModifier).teclear("5").tecla(Key::Tab);
  EXPECT_EQ(cell("debe"), "12.5");

  window.clic("fecha", 1).teclear("mayo").tecla(Key::Tab);
  EXPECT_EQ(cursor(), "1 fecha");
  EXPECT_EQ(messages, QStringList("En este campo no se puede buscar \"mayo\"."));
  // The refused "mayo" is still in the editor, so leaving the query fails. Esc drops the text,
  // after which the same call succeeds and the list is left without rows.
  list.set_query_mode(false);
  EXPECT_TRUE(list.is_query_mode()) << "a refused criterion keeps the form";
  window.tecla(Key::Esc);
  list.set_query_mode(false);
  EXPECT_EQ(list.row_count(), 0);
}

TEST_F(Editing, the_right_click_that_leads_into_a_field_opens_its_menu) {
  list.set(2, "debe", 5);
  for (const auto& [column, has_menu] : {std::pair("debe", true), {"haber", false}}) {
    const QPoint place = list.viewport()->mapTo(list.window(), list.place_of(2, column).center());
    // No left click comes first: the one right click must move the cursor and open the menu.
    // "haber" is protected in row 2 and offers none.
    QTest::mouseClick(window->windowHandle(), Qt::RightButton, {}, place);
    QWidget* menu = QApplication::activePopupWidget();
    EXPECT_EQ(menu != nullptr, has_menu) << column;
    if (menu) menu->close();
  }
}

// Users who turn the wheel sometimes press it.
TEST_F(Editing, only_the_left_button_double_clicks) {
  list.set(2, "debe", 5);
  const QPoint place = list.viewport()->mapTo(list.window(), list.place_of(2, "haber").center());
  // The middle button has to come first, because sheet->told isn't cleared between the rounds.
  for (const auto button : {Qt::MiddleButton, Qt::LeftButton}) {
    QTest::mouseDClick(window->windowHandle(), button, {}, place);
    EXPECT_EQ(sheet->told.contains("double click 2"), button == Qt::LeftButton);
  }
}

TEST_F(Editing, figures_can_follow_every_key_and_come_back) {
  list.set_live(true);
  list.set(1, "debe", 5);
  window.clic("debe", 1).teclear("12");
  // The sum already contains the 12 that is still being typed. Esc must take it back to 5, and the
  // handler hears of no change, since nothing was accepted.
  EXPECT_EQ(list.get(1, "suma_debe"), 12);
  window.tecla(Key::Esc);
  EXPECT_EQ(list.get(1, "suma_debe"), 5);
  EXPECT_FALSE(sheet->told.contains("debe=12"));
}
