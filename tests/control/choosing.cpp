// The fields of a form: drop-down lists, checkboxes, numbers with arrows, texts of several lines.
#include <QApplication>
#include <QClipboard>
#include <QMimeData>
#include <QTest>

#include "tests/control/sheet.h"

namespace {

// Plays a user at a form with a single record: simulated keys and clicks go to the window, and the
// tests then read the stored value, the text in the editor, the messages, or the events noted in
// sheet->told. The definition below gives the record the kinds of field under test. The fixture
// shows it, fills the list of accounts and inserts the row, in this order, before a test begins.
// An entry found by typing is stored when the field is left, so the tests press Tab before they
// read the value, whereas ticks, radio buttons and Enter in an open list store at once.
const char* const form = R"(form
codes  exige   "obligatorio" S, "opcional" N
codes  lados   "debe" 1, "haber" -1
codes  uso     "Todos los meses" N, "Apertura" A, "Cierre" C
columns
  nombre   text 20
  activo   text 1   initial S
  exige    text 1   initial N
  lado     number
  cuenta   text 32
  uso      text 1   initial N
  asiento  number   initial 1
  ciudad   text 20
  nota     text 100
  codigo   text 10
default height 52
detail 750
  column  nombre   9   8   400  tab border lowered
  column  activo   9   80  60   tab check S N
  column  exige    9   152 400  tab list exige border lowered
  column  lado     500 152 400  tab list lados border lowered
  column  cuenta   9   224 900  tab dropdown dddw_cuentas id_cuenta nombre border lowered
  column  uso      9   300 1600 tab radio uso
  column  asiento  9   372 300  tab right mask "###,###" spin 1 10000 1 border lowered
  column  ciudad   9   444 400  tab list exige typing border lowered
  column  nota     9   516 900 200 tab multiline wrap border lowered
  column  codigo   500 8   200  tab read_only tip "" "F2 elige el código"
)";

// The computed column makes two searches possible: it shows 101001 as 1-01-001, which "1-01-0"
// finds, and it gives the row without a code the text "Sin cuenta", which "sin" finds.
const char* const accounts = R"(list
columns
  id_cuenta text 32
  codigo    text 20
  nombre    text 80
default height 52
detail 60
  compute c_codigo 9   4 400 = if(isnull(codigo),"Sin cuenta",string(codigo,"@-@@-@@@"))
  column  nombre   420 4 900
)";

class Choosing : public ControlTest {
 protected:
  Choosing() {
    show(record, form);
    DataStore& list = record.child("cuenta");
    QString fault;
    list.set_definition(Definition::parse("dddw_cuentas", accounts, &fault));
    EXPECT_EQ(fault, "");
    const char* const rows[][3] = {{"C1", "101001", "Caja general"},
                                   {"C2", "101002", "Bancos"},
                                   {"C3", "401001", "Ventas"},
                                   {"C4", "501001", "Caja"},
                                   {"C5", "601001", "Otras cuentas"}};
    // This row stays empty. It is the entry by which a user empties the field, and it must remain
    // the first, because a test reaches it with Home.
    list.insert();
    for (const auto& [key, code, name] : rows) {
      const int row = list.insert();
      list.set(row, "id_cuenta", key);
      list.set(row, "codigo", code);
      list.set(row, "nombre", name);
    }
    record.insert();
    esperar();
  }

  // Writes null as "null", so that a test can tell an emptied field from one that holds an empty
  // text.
  QString value(const char* column) const {
    const Value value = record.get(1, column);
    return value.is_null() ? "null" : value.text();
  }
  static bool is_list_open() { return QApplication::activePopupWidget(); }

  // This member is initialized before the body of the constructor runs, which already uses it.
  DataWindow& record = sheet->dw_1;
};

}  // namespace

TEST_F(Choosing, typing_finds_an_entry_by_any_of_its_texts) {
  // The cases run in order on the same record, and some depend on the one before: the blank must
  // leave the C4 that "caja" has chosen, and "sin" must turn C5 into null. An entry that equals
  // the typed text wins over one that merely begins with it.
  const struct {
    const char *field, *typed, *value;
  } cases[] = {
      {"exige", "ob", "S"},       {"lado", "h", "-1"},        {"cuenta", "ban", "C2"},
      {"cuenta", "4", "C3"},      {"cuenta", "1-01-0", "C1"},  // accounts found by their codes
      {"cuenta", "gen", "C1"},                                 // found by the second word, "general"
      {"cuenta", "caja g", "C1"}, {"cuenta", "caja", "C4"},    // "caja": "Caja", not "Caja general"
      {"cuenta", " ", "C4"},      {"cuenta", "cuenta", "C5"},  // "cuenta": "Otras cuentas", not "Sin cuenta"
      {"cuenta", "sin", "null"},
  };
  for (const auto& [field, typed, expected] : cases) {
    window.clic(field).teclear(typed).tecla(Key::Tab);
    EXPECT_EQ(value(field), expected) << typed;
  }
}

TEST_F(Choosing, letters_that_fit_nothing_choose_nothing) {
  window.clic("cuenta").teclear("ban").tecla(Key::Tab);
  // "caja chica" and "1-01-003" begin like existing entries and fail only at a later letter. The
  // whole typed text must appear in the message, while the field keeps C2 and the cursor.
  for (const char* typed : {"ventura", "caja chica", "1-01-003", "x"}) {
    messages.clear();
    window.clic("cuenta").teclear(typed).tecla(Key::Tab);
    EXPECT_EQ(messages, QStringList('"' + QString(typed) + "\" no está en la lista."));
    EXPECT_EQ(value("cuenta") + ' ' + record.column_name().text(), "C2 cuenta");
  }
  window.teclear("ven").tecla(Key::Tab);  // replaces the refused text
  EXPECT_EQ(value("cuenta"), "C3");
}

TEST_F(Choosing, typing_asks_the_database_for_no_row_that_is_out_of_view) {
  // The variable is static because the lambda captures nothing and could not reach an ordinary
  // local one. The registered function also keeps a valid counter after the test has ended.
  static int questions;
  const auto count = [](const Value*) { return ++questions; };
  register_function("f_count", {1, Value::Kind::Number, ReadsDatabase::Yes, count});
  questions = 0;
  DataStore& list = record.child("cuenta");
  QString fault;
  list.set_definition(Definition::parse(
      "dddw_cuentas", QString(accounts) + "  compute many 9 4 400 = f_count(nombre)\n", &fault));
  for (const char* name : {"Caja", "Bancos"}) {
    const int row = list.insert();
    list.set(row, "id_cuenta", name);
    list.set(row, "nombre", name);
  }
  window.clic("cuenta").teclear("ba").tecla(Key::Tab);
  EXPECT_EQ(value("cuenta"), "Bancos");
  // Zero, not merely a small number: the search must find "Bancos" by its name without computing
  // f_count() for a row, since in a long list that would mean a query for each row.
  EXPECT_EQ(questions, 0);
}

TEST_F(Choosing, the_first_click_on_the_arrow_opens_the_list) {
  // The numbers are distances in pixels from the right edge of the field. 12 and even 1 still hit
  // the arrow; 60 lies in the text, where a click must not open the list.
  for (const auto& [field, from_the_right, opens] :
       {std::tuple("lado", 12, true), std::tuple("cuenta", 1, true), std::tuple("exige", 60, false)}) {
    const QPoint right = record.place_of(1, field).topRight();
    QTest::mouseClick(record.viewport(), Qt::LeftButton, {}, right + QPoint(-from_the_right, 2));
    esperar();
    EXPECT_EQ(is_list_open(), opens) << field;
    // A list left open would make the check of the next field meaningless.
    if (opens) window.tecla(Key::Esc);
  }
}

TEST_F(Choosing, a_double_click_opens_the_list_of_another_field) {
  // The click into another field comes first, so that the double click has to bring the cursor to
  // "cuenta" as well as open its list.
  window.clic("nombre").doble_clic("cuenta");
  EXPECT_TRUE(is_list_open());
}

TEST_F(Choosing, a_click_beside_the_open_list_closes_it) {
  for (const char* clicked : {"lado", "nombre"}) {
    window.clic("lado").tecla(Key::F4);
    QWidget* list = QApplication::activePopupWidget();
    ASSERT_TRUE(list);
    const QPoint place = record.viewport()->mapToGlobal(record.place_of(1, clicked).center());
    // An open popup receives the mouse even outside its own area. The click is therefore sent to
    // the window of the list, with the place of the field converted to the list's coordinates.
    // Clicking on "lado" itself must close the list and not open it again.
    QTest::mouseClick(list->windowHandle(), Qt::LeftButton, {}, list->mapFromGlobal(place));
    esperar();
    EXPECT_FALSE(is_list_open());
    EXPECT_EQ(record.column_name(), clicked);
  }
}

TEST_F(Choosing, the_mouse_pastes_only_where_one_may_type) {
  // In "cuenta" letters only search for an entry, so it offers no menu for pasting. "ciudad" is
  // declared with "typing" and accepts free text.
  for (const auto& [field, pastes] : {std::pair("cuenta", false), std::pair("ciudad", true)}) {
    window.clic(field);
    QContextMenuEvent asked(QContextMenuEvent::Mouse, {}, {});
    QCoreApplication::sendEvent(QApplication::focusWidget(), &asked);
    QWidget* menu = QApplication::activePopupWidget();
    EXPECT_EQ(menu != nullptr, pastes) << field;
    if (menu) menu->close();
  }
}

TEST_F(Choosing, an_accented_letter_is_found_as_well) {
  window.clic("cuenta").teclear("bán").tecla(Key::Tab);
  EXPECT_EQ(value("cuenta"), "C2");
}

TEST_F(Choosing, backspace_corrects_the_search_and_esc_begins_it_anew) {
  // The "v" fits no account, but Backspace takes it back and the "n" completes "ban". The editor
  // reports the key C2, not the name of the account.
  window.clic("cuenta").teclear("bav").tecla(Key::Backspace).teclear("n");
  EXPECT_EQ(record.edit_text(), "C2");
  window.tecla(Key::Esc).teclear("caja g").tecla(Key::Tab);
  EXPECT_EQ(value("cuenta"), "C1");
  // Once both letters are erased, no search is left, so Tab keeps C1 and doesn't take "Ventas",
  // which "ve" had found.
  window.clic("cuenta").teclear("ve").tecla(Key::Backspace).tecla(Key::Backspace).tecla(Key::Tab);
  EXPECT_EQ(value("cuenta"), "C1");
}

TEST_F(Choosing, a_choice_in_the_open_list_is_accepted_at_once) {
  window.clic("lado").tecla(Key::F4);
  ASSERT_TRUE(is_list_open());
  // From an empty field, two steps lead to "haber", the second code. They only move the mark: the
  // value stays null until Enter, and a single change is then reported.
  window.tecla(Key::Down).tecla(Key::Down);
  EXPECT_EQ(value("lado"), "null");
  window.tecla(Key::Enter);
  EXPECT_FALSE(is_list_open());
  EXPECT_EQ(value("lado"), "-1");
  EXPECT_EQ(sheet->told, QStringList({"lado=-1"}));
  EXPECT_EQ(record.column_name(), "lado");

  // Esc closes the list and drops the mark that Up has moved, so the accepted -1 stays.
  window.tecla(Key::F4).tecla(Key::Up).tecla(Key::Esc);
  EXPECT_EQ(value("lado"), "-1");
}

TEST_F(Choosing, a_nudged_mouse_and_a_pressed_wheel_choose_nothing_in_the_open_list) {
  window.clic("cuenta").tecla(Key::F4).teclear("ban");
  QWidget* list = QApplication::activePopupWidget();
  ASSERT_TRUE(list);
  // Five pixels above the lower edge lies the last visible entry, far from the marked "Bancos".
  // Neither the movement nor the middle button may carry the mark there, or Enter would choose
  // another account.
  const QPoint last(20, list->height() - 5);
  QTest::mouseMove(list->windowHandle(), last);
  QTest::mouseClick(list->windowHandle(), Qt::MiddleButton, {}, last);
  window.tecla(Key::Enter);
  EXPECT_EQ(value("cuenta"), "C2");
}

TEST_F(Choosing, a_command_closes_the_open_list_and_is_done) {
  for (const auto command : {Key::F4, Key::F9, Key::F11, Key::F12}) {
    window.clic("lado").tecla(Key::F4);
    EXPECT_TRUE(is_list_open());
    int done = 0;
    // The handler is installed after F4 has opened the list, so it sees only the command. The
    // comma operator stores the key in `done` and returns 1.
    sheet->key = [&](int key) { return done = key, 1; };
    window.tecla(command);
    EXPECT_EQ(done, command);
    EXPECT_FALSE(is_list_open()) << command;
    // Without this, the handler would also receive the F4 with which the next round opens its
    // list.
    sheet->key = {};
  }
}

TEST_F(Choosing, a_click_begins_the_search_anew) {
  // If the click didn't end the first search, the letters would add up to "cajven", which fits no
  // account.
  window.clic("cuenta").teclear("caj").clic("cuenta").teclear("ven").tecla(Key::Tab);
  EXPECT_EQ(value("cuenta"), "C3");
}

TEST_F(Choosing, the_empty_entry_empties_the_field) {
  record.set(1, "cuenta", "C2");
  window.clic("cuenta").tecla(Key::F4).tecla(Key::Home).tecla(Key::Enter);
  EXPECT_EQ(value("cuenta"), "null");
}

TEST_F(Choosing, a_value_that_the_list_lacks_stays) {
  // "X" is neither of the two codes. Passing through the field without typing must neither replace
  // it nor report a change.
  record.set(1, "exige", "X");
  window.clic("exige").tecla(Key::Tab);
  EXPECT_EQ(value("exige"), "X");
  EXPECT_EQ(sheet->told, QStringList());
}

TEST_F(Choosing, the_arrows_leave_the_value_where_the_list_is_empty) {
  record.set(1, "cuenta", "C9");
  // Both kinds of list are emptied here: the rows of a child list and the fixed codes of a column.
  // Down and End then have no entry to mark and must not turn the value into null.
  record.child("cuenta").reset();
  record.set(1, "lado", 9);
  record.column("lado").set_codes({});
  for (const auto& [field, present] : {std::pair("cuenta", "C9"), std::pair("lado", "9")}) {
    window.clic(field).tecla(Key::F4).tecla(Key::Down).tecla(Key::End).tecla(Key::Tab);
    EXPECT_EQ(value(field), present);
  }
}

TEST_F(Choosing, a_list_with_free_typing_takes_other_texts) {
  window.clic("ciudad").teclear("Cobán").tecla(Key::Tab);
  EXPECT_EQ(value("ciudad"), "Cobán");
}

TEST_F(Choosing, ticks_and_radio_buttons_change_at_once) {
  // The field starts with S, so the first click unticks it.
  window.clic("activo");
  EXPECT_EQ(value("activo"), "N");
  window.tecla(Key::Space);
  EXPECT_EQ(value("activo"), "S");

  window.clic("uso");  // the middle one of three buttons
  EXPECT_EQ(value("uso"), "A");
  window.tecla(Key::Right);
  EXPECT_EQ(value("uso"), "C");
  // "Cierre" is the last button. Another step to the right neither wraps around nor reports a
  // change, which is why "uso=C" appears once below.
  window.tecla(Key::Right);
  EXPECT_EQ(value("uso"), "C");
  EXPECT_EQ(sheet->told, QStringList({"activo=N", "activo=S", "uso=A", "uso=C"}));

  // A handler that returns 1 refuses the change, so the button must go back to the stored value.
  sheet->changing = [](const QString&, const QString&) { return 1; };
  window.tecla(Key::Left);
  window.tecla(Key::Tab);
  EXPECT_EQ(value("uso"), "C");
}

TEST_F(Choosing, only_a_left_click_on_the_box_ticks) {
  // This click leaves N. Each of the clicks below would bring back S if it counted: one lands 80
  // pixels beside the centre, the others use the wrong button.
  window.clic("activo");
  const QPoint box = record.viewport()->mapTo(record.window(), record.place_of(1, "activo").center());
  for (const auto& [button, beside] :
       {std::pair(Qt::LeftButton, 80), {Qt::RightButton, 0}, {Qt::MiddleButton, 0}}) {
    QTest::mouseClick(window->windowHandle(), button, {}, box + QPoint(beside, 0));
    esperar();
    EXPECT_EQ(value("activo"), "N") << button;
  }
}

TEST_F(Choosing, a_text_for_another_field_ticks_nothing) {
  // Tab leads from the first field of each pair into the second. "Caja de Ana" contains blanks,
  // and a blank normally ticks the box or moves to the next radio button.
  for (const auto& [before, field] : {std::pair("nombre", "activo"), std::pair("cuenta", "uso")}) {
    const QString former = value(field);
    window.clic(before).tecla(Key::Tab).teclear("Caja de Ana");
    EXPECT_EQ(value(field), former);
    window.tecla(Key::Backspace).tecla(Key::Space);  // Backspace shows that the user has noticed his mistake
    EXPECT_NE(value(field), former);
  }
}

// Without Num Lock a digit of the keypad is an arrow or Delete, which would leave the field, choose or erase.
TEST_F(Choosing, a_digit_without_num_lock_does_nothing_and_is_told_in_every_field) {
  record.set(1, "nota", "uno\ndos");
  record.column("ciudad").set_protect(1);
  for (const DrawingObject& field : record.definition().objects) {
    record.go_to(1, field.name);
    // Puts the cursor behind the first letter, where an arrow, Home, End or Delete would have a
    // visible effect if it got through.
    record.select_text(2, 0);
    const Text text = record.edit_text();
    // The loop runs through Qt's key values from Insert to PageDown, which include the keys of the
    // keypad. KeypadModifier is what distinguishes them from the ordinary arrows.
    for (int arrow = Qt::Key_Insert; arrow <= Qt::Key_PageDown; ++arrow) {
      messages.clear();
      QTest::sendKeyEvent(QTest::Click, window->windowHandle(), Qt::Key(arrow), "", Qt::KeypadModifier);
      EXPECT_EQ(messages.size(), 1) << qPrintable(field.name) << arrow;
    }
    EXPECT_EQ(record.edit_text(), text) << qPrintable(field.name);
  }
  EXPECT_EQ(record.modified_count(), 1);
}

TEST_F(Choosing, a_blank_ticks_nothing_in_a_record_to_which_nobody_has_gone) {
  // With its flags cleared, the row counts as stored. Text for it is then refused until the user
  // moves: the first blank leaves S, and the one after Right ticks.
  record.clear_flags();
  record.refuse_text_until_moved();
  record.set_column("activo");
  window.tecla(Key::Space);
  EXPECT_EQ(value("activo"), "S");
  window.tecla(Key::Right).tecla(Key::Space);
  EXPECT_EQ(value("activo"), "N");
}

TEST_F(Choosing, a_field_that_takes_no_text_tells_what_helps) {
  record.column("asiento").set_protect(1);
  // The protected number tells that it can't be changed, in place of the help for its kind. The
  // help of "codigo" comes from the tip in the form's definition.
  for (const auto& [field, help] :
       {std::pair("activo", "La barra espaciadora marca la casilla."),
        std::pair("uso", "La barra espaciadora pasa a la otra opción."),
        std::pair("asiento", "Este dato no se puede cambiar."), std::pair("codigo", "F2 elige el código")}) {
    window.clic(field).teclear("7");
    EXPECT_EQ(sheet->told.last(), QString("not typed: ") + help);
  }
}

TEST_F(Choosing, arrows_step_a_number_between_its_limits) {
  // From the initial 1, two steps up and one down give 2. At 10000, the upper limit in the
  // definition, another step changes nothing.
  window.clic("asiento").tecla(Key::Up).tecla(Key::Up).tecla(Key::Down).tecla(Key::Tab);
  EXPECT_EQ(value("asiento"), "2");
  window.clic("asiento").teclear("10000").tecla(Key::Up).tecla(Key::Tab);
  EXPECT_EQ(value("asiento"), "10000");
}

TEST_F(Choosing, a_text_of_several_lines_has_enter_and_the_arrows_to_itself) {
  // Enter begins a new line and Up goes to the end of "uno", so the "!" lands there. In a field of
  // one line both keys would leave it.
  window.clic("nota")
      .teclear("uno")
      .tecla(Key::Enter)
      .teclear("dos")
      .tecla(Key::Up)
      .teclear("!")
      .tecla(Key::Tab);
  EXPECT_EQ(value("nota"), "uno!\ndos");
}

// The user continues a text of several lines at its end, and can undo whatever he has done to it.
TEST_F(Choosing, a_text_of_several_lines_loses_nothing_by_one_key) {
  const QString text = "uno\ndos";
  record.set(1, "nota", text);
  window.clic("ciudad").tecla(Key::Enter);
  ASSERT_EQ(record.column_name(), "nota");
  // The arrows go beyond the last line and back again, but the cursor must neither leave the field
  // nor end anywhere but behind "dos".
  for (const int key : {Key::Down, Key::Up, Key::Up, Key::Down, Key::Down}) window.tecla(key);
  window.teclear("!").tecla(Key::Esc).tecla(Key::Esc);
  EXPECT_EQ(record.edit_text(), text + "!");
  record.accept();
  // The "x" replaces the whole text. The first undo brings back the "!" text and the second
  // removes the "!", although accept() came in between.
  window.tecla('A', Key::Ctrl).teclear("x").tecla('Z', Key::Ctrl).tecla('Z', Key::Ctrl);
  EXPECT_EQ(record.edit_text(), text);

  // The column holds 100 characters. One too many is refused, not cut off silently, so the user
  // decides what to erase; a single Backspace is enough here.
  const QString too_long(101, 'a');
  record.set_edit_text(too_long);
  EXPECT_EQ(record.accept(), -1);
  EXPECT_EQ(window.tecla(Key::Backspace).tecla(Key::Tab).celda("nota"), too_long.left(100));
}

TEST_F(Choosing, a_click_into_a_long_text_goes_to_the_line_that_one_sees) {
  // Ten lines don't fit into the field, and its middle shows the line "1". If entering the field
  // scrolled the text before the click was placed, the "!" would go to a later line.
  record.set(1, "nota", "0\n1\n2\n3\n4\n5\n6\n7\n8\n9");
  window.clic("nota").teclear("!");
  EXPECT_EQ(record.edit_text(), "0\n1!\n2\n3\n4\n5\n6\n7\n8\n9");
}

TEST_F(Choosing, a_text_of_several_lines_may_begin_with_blank_ones) {
  window.clic("nota").tecla(Key::Enter).tecla(Key::Enter).teclear("uno").tecla(Key::Tab);
  EXPECT_EQ(value("nota"), "\n\nuno");
}

TEST_F(Choosing, a_pasted_name_is_the_one_that_somebody_would_type) {
  for (const char* field : {"nombre", "ciudad", "nota"}) {
    window.clic(field);
    // The clipboard holds an n followed by a combining tilde, and an invisible blank of zero
    // width. Pasting must join the first two into ñ and drop the last, or the name would look
    // right but never be found.
    QApplication::clipboard()->setText("Pen\u0303a\u200B");
    window.tecla('V', Key::Ctrl).teclear("s").tecla(Key::Tab);
    EXPECT_EQ(value(field), "Peñas") << field;
  }
}

TEST_F(Choosing, an_empty_clipboard_leaves_a_text_of_several_lines_as_it_is) {
  window.clic("nota").teclear("uno");
  // This clipboard holds an object without any text, which differs from an empty text. The
  // clipboard takes ownership of the object, so the test doesn't delete it.
  QApplication::clipboard()->setMimeData(new QMimeData);
  window.tecla('V', Key::Ctrl).tecla(Key::Tab);
  EXPECT_EQ(value("nota"), "uno");
}

// The painted field and the editor over it must not differ, or every text would jump when the cursor comes.
TEST_F(Choosing, an_editor_shows_a_text_where_it_was_painted) {
  record.set(1, "nombre", "Venta ñandú");
  record.set(1, "cuenta", "C2");
  record.set(1, "asiento", 1234);
  record.set(1, "nota", "Una nota que es tan larga que se parte en dos líneas\ny otra (gj)");
  for (const char* column : {"nombre", "exige", "cuenta", "asiento", "nota"}) {
    // The cursor goes elsewhere first, so that the field is painted without an editor over it.
    window.clic("activo");
    const QRect place = record.place_of(1, column);
    const QImage painted = record.viewport()->grab(place).toImage();
    window.clic(column);
    QWidget* input = QApplication::focusWidget();
    // Removes the selection made on entering the field, whose colour would make the two images
    // differ.
    record.select_text(1, 0);
    input->setProperty("readOnly", true);  // hides the text cursor
    EXPECT_TRUE(record.viewport()->grab(place).toImage() == painted) << column;
  }
}

TEST_F(Choosing, tab_takes_the_entry_that_is_marked_in_the_open_list) {
  // The field was empty, so the first Down marks "debe", whose value is 1. Tab both takes it and
  // moves on, with no Enter needed.
  window.clic("lado").tecla(Key::F4).tecla(Key::Down).tecla(Key::Tab);
  EXPECT_FALSE(is_list_open());
  EXPECT_EQ(value("lado"), "1");
  EXPECT_EQ(record.column_name(), "cuenta");
}
