// Rows without a database: inserted, changed, copied, sorted, filtered, searched and summed up.
#include "runtime/database/faults.h"
#include "tests/store/sample.h"

namespace {

// `doble` needs only its own row, `parte` needs the sum of all rows, and `corrido` the rows before
// it, so a single changed `saldo` can alter the computed fields of many rows. `guiones` turns
// 101002 into 1-01-002, a text that no column holds.
const char* const accounts = R"(list
columns
  cuenta  text 20
  nombre  text 120
  saldo   decimal 2  initial 0
  tasa    number
  mes     date       initial "today"
  activa  text 1     initial "S"
detail 60
  column   nombre  0 0 100
  compute  doble   0 0 100  = saldo * 2
  compute  parte   0 0 100  = saldo / sum(saldo for all) * 100
  compute  corrido 0 0 100  = cumulativesum(saldo for all)
  compute  guiones 0 0 100  = string(cuenta, "@-@@-@@@")
)";

// Gives each test a store without rows that has the columns of `accounts`. `add` appends a row and
// returns its number. It sets three columns, so `mes` and `activa` keep their initial values, and
// the row counts as changed.
struct Chart : testing::Test {
  Chart() { store.set_definition(sample(accounts)); }
  int add(const char* code, const char* name, const Value& balance) {
    const int row = store.insert();
    store.set(row, "cuenta", code);
    store.set(row, "nombre", name);
    store.set(row, "saldo", balance);
    return row;
  }
  DataStore store;
};

// Makes a decimal number from its text, so that 10.005 is exactly that and its rounding can be
// tested.
Value number(const char* text) { return Value(text).as(Value::Kind::Number); }

TEST_F(Chart, a_new_row_holds_the_initial_values_and_counts_as_changed_once_one_is_set) {
  store.column("activa").set_initial("N");
  EXPECT_EQ(store.insert(), 1);
  EXPECT_EQ(store.row(), 1);
  EXPECT_EQ(store.get(1, "saldo"), 0);
  EXPECT_EQ(store.get(1, "mes").date(), QDate::currentDate());
  // Names of columns are found in upper case too.
  EXPECT_EQ(store.get(1, "ACTIVA").text(), "N");
  EXPECT_TRUE(store.get(1, "cuenta").is_null());
  EXPECT_EQ(store.status(1), RowStatus::New);
  EXPECT_EQ(store.modified_count(), 0);

  // The value was 0 already, but on a new row setting it is enough to make the row count as
  // changed. On the stored row below, the same assignment changes nothing.
  store.set(1, "saldo", 0);
  EXPECT_EQ(store.status(1), RowStatus::NewModified);
  EXPECT_EQ(store.modified_count(), 1);

  store.insert();
  // Stands for a successful save: row 1, which had been set, becomes stored. Row 2 was only
  // inserted and stays new.
  store.clear_flags();
  EXPECT_EQ(store.status(1), RowStatus::Stored);
  EXPECT_EQ(store.status(2), RowStatus::New) << "it wasn't written";
  store.set(1, "saldo", 0);  // the same value is no change
  EXPECT_EQ(store.modified_count(), 0);
  store.set(1, "saldo", 5);
  store.set(1, "saldo", 7);
  EXPECT_EQ(store.status(1), RowStatus::StoredModified);
  // The original is the value at the last `clear_flags`, not the 5 that came between.
  EXPECT_EQ(store.original(1, "saldo"), 0);
}

TEST_F(Chart, a_cell_keeps_what_its_type_can_hold) {
  store.insert();
  // All cases are written one after the other into the same row. A `decimal 2` rounds halves away
  // from zero, so 10.005 becomes 10.01 and -10.005 becomes -10.01, while the `number` column keeps
  // its digits. A number given to a text column becomes its text.
  const struct {
    const char* column;
    Value given;
    const char* held;
  } cases[] = {
      {"saldo", number("10.005"), "10.01"},
      {"saldo", number("-10.005"), "-10.01"},
      {"saldo", "1,234.5", "1234.5"},
      {"tasa", number("7.123456"), "7.123456"},
      {"tasa", number("1") / number("3"), "0.3333333333333333333333333333"},
      {"tasa", number("-99999999999999999999.5"), "-99999999999999999999.5"},
      {"nombre", "Ñandú – café €", "Ñandú – café €"},
      {"nombre", "flecha → aquí", "flecha → aquí"},  // not in the database's character set
      {"nombre", "", ""},
      {"nombre", 1500, "1500"},
      {"mes", "05/03/2024", "05/03/2024"},
  };
  for (const auto& [column, given, held] : cases) {
    store.set(1, column, given);
    EXPECT_EQ(store.get(1, column).text(), held) << column;
  }
  store.set(1, "nombre", null);
  EXPECT_TRUE(store.get(1, "nombre").is_null());
  store.set(1, "saldo", 5);
  QString told;
  // The reporter refers to the local `told`, so it is removed again right after the one call that
  // should report.
  set_fault_reporter([&](const Text&, const Text& message) { told = message.text(); });
  store.set(1, "saldo", number("99999999999999999999"));
  set_fault_reporter({});
  EXPECT_EQ(told, "La cantidad 99999999999999999999 no cabe en \"saldo\".");
  EXPECT_EQ(store.get(1, "saldo"), 5) << "the former value stays";
  // There is no row 2; reading beyond the last row gives null.
  EXPECT_TRUE(store.get(2, "nombre").is_null());
}

TEST_F(Chart, texts_sort_without_case_and_accents_then_exactly) {
  const char* const names[] = {"oso", "b", "Árbol", "10", "ñu",    "arbol",
                               "9",   "A", "nube",  "a",  "árbol", "Nz"};
  for (const char* name : names) add("", name, 0);
  // This row never gets a name. It shows how null is sorted: first when ascending, last when
  // descending.
  store.set(store.insert(), "saldo", 0);
  ASSERT_TRUE(store.set_sort(" nombre "));
  store.sort();
  // "10" comes before "9" because texts are compared letter by letter. Case and accents only
  // decide between names that are otherwise equal, as with "arbol", "Árbol" and "árbol". The ñ is
  // a letter of its own after n, so "ñu" follows "Nz".
  EXPECT_EQ(column(store, "nombre"), "-, 10, 9, A, a, arbol, Árbol, árbol, b, nube, Nz, ñu, oso");
  ASSERT_TRUE(store.set_sort("nombre d"));
  store.sort();
  // The exact reverse of the list above, which is possible because no two names count as fully
  // equal.
  EXPECT_EQ(column(store, "nombre"), "oso, ñu, Nz, nube, b, árbol, Árbol, arbol, a, A, 9, 10, -");
}

TEST_F(Chart, rows_sort_by_several_criteria_and_stay_as_they_were_where_these_are_equal) {
  // The rows are added from left to right, so accounts 3 and 2, which both hold 10, stand in this
  // order at first.
  add("3", "c", 10), add("1", "a", -5), add("2", "b", 10), add("4", "d", null), add("5", "e", number("9.99"));
  // Each sort starts from the order that the one before it left. By `saldo` alone, 3 stays before
  // 2, as they were added. After the second case 2 stands first, and the third, where both are
  // -10, keeps it so.
  const struct {
    const char *criteria, *order;
  } cases[] = {
      {"saldo", "4, 1, 5, 3, 2"},        {"saldo D, nombre", "2, 3, 5, 1, 4"},
      {"saldo * -1 A", "4, 2, 3, 5, 1"}, {"doble d, cuenta D", "3, 2, 5, 1, 4"},
      {"cuenta", "1, 2, 3, 4, 5"},
  };
  for (const auto& [criteria, order] : cases) {
    ASSERT_TRUE(store.set_sort(criteria));
    store.sort();
    EXPECT_EQ(column(store, "cuenta"), order) << criteria;
  }
  // A criterion that names no column is refused, and the former one stays in force. It is given
  // back with its direction written out.
  EXPECT_FALSE(store.set_sort("no_hay"));
  EXPECT_EQ(store.sort_text(), "cuenta A");
}

TEST_F(Chart, rows_held_back_come_back_at_their_places) {
  for (const char* code : {"1", "2", "3", "4", "5", "6"}) add(code, "", Value(code).as(Value::Kind::Number));
  store.set_row(5);
  store.select(4, true);
  // Of the balances 1 to 6 only 3 and 5 are odd and above 1. Row 4, which was selected, is held
  // back, so no selected row is in view.
  ASSERT_TRUE(store.set_filter("mod(saldo,2)=1 and saldo>1"));
  store.filter();
  EXPECT_EQ(column(store, "cuenta"), "3, 5");
  EXPECT_EQ(store.filtered_count(), 4);
  EXPECT_EQ(store.row(), 2) << "the current row is the same one";
  EXPECT_EQ(store.first_selected(), 0);

  EXPECT_EQ(store.insert(2), 2);
  store.set(2, "cuenta", "4.5");
  store.set(1, "saldo", 100);  // this row no longer fits the filter, but stays until the filter runs again
  store.remove(1);
  EXPECT_EQ(column(store, "cuenta"), "4.5, 5");

  // The comma for thousands isn't allowed in an expression. The filter that is refused leaves the
  // former one in place.
  EXPECT_FALSE(store.set_filter("saldo > 1,000"));
  EXPECT_EQ(store.filter_text(), "mod(saldo,2)=1 and saldo>1");
  ASSERT_TRUE(store.set_filter(""));
  store.filter();
  // The removed account 3 doesn't return. The row inserted between 3 and 5 stands after 4, which
  // had been held back.
  EXPECT_EQ(column(store, "cuenta"), "1, 2, 4, 4.5, 5, 6");
  // The current row is account 5 and the selected one account 4, as chosen before the filter; only
  // their numbers now count the rows around them.
  EXPECT_EQ(store.row(), 5);
  EXPECT_EQ(store.first_selected(), 3);
}

TEST_F(Chart, a_report_fills_in_rows_without_the_users_filter_and_sort) {
  for (const char* code : {"1", "2", "3"}) add(code, "", 0);
  store.set_filter("cuenta <> '2'");
  store.filter();
  store.set_sort("cuenta D");
  store.sort();
  {
    // For as long as this object lives, all rows are there, and `find` reaches account 2, which
    // the filter hides. Its destructor puts the filter and the sort back.
    const DataStore::SuspendedUserOrder suspended(store);
    EXPECT_EQ(store.filter_text(), "");
    EXPECT_EQ(store.find("cuenta", "2"), 2);
    add("4", "", 0);
  }
  // Account 4 was added while the order was suspended, and still comes out first in the descending
  // sort. Account 2 is hidden again.
  EXPECT_EQ(column(store, "cuenta"), "4, 3, 1");
}

TEST_F(Chart, no_filter_hides_what_says_that_there_is_nothing) {
  add("1", "", 0);
  // A pinned row stays in view whatever the filter says. Neither row is account 3, but only the
  // one that isn't pinned disappears.
  store.pin(1);
  add("2", "", 0);
  store.set_filter("cuenta = '3'");
  EXPECT_TRUE(store.has_own_filter());
  store.filter();
  store.sort();
  EXPECT_EQ(column(store, "cuenta"), "1");
  // The pin goes with the rows, while the filter remains. The next row 1 is therefore an ordinary
  // one and is hidden.
  store.reset();
  add("2", "", 0);
  store.filter();
  EXPECT_EQ(store.row_count(), 0);
}

TEST_F(Chart, a_report_without_a_sort_of_the_users_comes_out_in_its_own_order) {
  // The definition sorts by `cuenta` itself. Rows added as 3, 1, 2 take that order when the
  // suspension ends, even though the user has chosen none.
  store.set_definition(sample("data\nsort cuenta\ncolumns\n  cuenta text 20\n"));
  {
    const DataStore::SuspendedUserOrder suspended(store);
    for (const char* code : {"3", "1", "2"}) store.set(store.insert(), "cuenta", code);
  }
  EXPECT_EQ(column(store, "cuenta"), "1, 2, 3");
}

TEST_F(Chart, a_search_box_finds_words_in_their_order_through_several_columns) {
  add("101001", "Caja general", 0), add("101002", "Banco, cuenta de caja", 0), add("6-k", "Ñandú", 0);
  store.set(store.insert(), "cuenta", "solo código");
  // `found` lists the accounts that stay in view, and `meant` is the row that the search returns,
  // 0 if nothing fits. Words must follow each other as typed: "caja general" is found and "gen
  // caja" isn't. Case, accents and extra spaces don't matter, and account codes are also found
  // with other separators or a zero before them.
  const struct {
    const char *typed, *found;
    int meant;
  } cases[] = {
      {"caja", "101001, 101002", 1},
      {"ca", "101001, 101002", 1},
      {"a", "101001, 101002, 6-k", 1},
      {" caja  general", "101001", 1},
      {"  CAJA   gen ", "101001", 1},
      {"gen caja", "", 0},
      {"1010 caja", "", 0},
      {"caja 101002", "101002", 1},
      {"0101002", "101002", 1},
      {"1.01-002", "101002", 1},
      {"ñAND", "6-k", 1},
      {"nandu", "6-k", 1},
      {"6k", "6-k", 1},
      {"SOLO CÒDIGO", "solo código", 1},
      {"c.digo", "solo código", 1},
      {"", "101001, 101002, 6-k, solo código", 1},
      {" Ñandu ", "6-k", 1},
      {"-", "6-k", 1},
      {"/", "", 0},
      {"~ '", "", 0},
  };
  for (const auto& [typed, found, meant] : cases) {
    // Each search looks through all the rows, not just those that the previous one left; otherwise
    // nothing could be found after "gen caja".
    EXPECT_EQ(store.search({"nombre", "cuenta"}, typed), meant) << typed;
    EXPECT_EQ(column(store, "cuenta"), found) << typed;
  }
  store.search({"nombre", "cuenta"}, "");
  // The name changes after searches have already read it. The next search must use the new one.
  store.set(1, "nombre", "otro");
  store.search({"nombre", "cuenta"}, "otro");
  EXPECT_EQ(store.row_count(), 1);
  // An empty search brings all rows back.
  store.search({"nombre"}, "");
  add("ABC", "", 0), add("abc", "", 0);  // keys that differ only in their case
  for (const char* typed : {"abc", "ABC"})
    EXPECT_EQ(store.get(store.search({"nombre", "cuenta"}, typed), "cuenta"), Text(typed));
  // This search finds a row that the last one has hidden, by the computed field `guiones`.
  store.search({"guiones", "nombre"}, "1-01-002 banco");
  // The typed code has the form of `guiones`, where 101002 reads 1-01-002. Its second word comes
  // from the name, so the two words match in different columns.
  EXPECT_EQ(column(store, "cuenta"), "101002");
}

// The user types the first text of a line. The other texts are rows, from the worst match to the best.
TEST_F(Chart, the_row_that_is_named_best_is_meant) {
  // For "7" the order is: a longer number that contains it, one that contains it after zeros, one
  // that begins with it, the number as a later word, the number as the first word, and at last the
  // number alone with zeros before it. With amounts, the sign and the brackets matter too: "-9856"
  // means -9,856.00.
  const std::vector<const char*> rows[] = {
      {"caja", "Encajado", "Reintegro de cajas", "Reintegro de caja", "Cajas", "Caja general", "Caja"},
      {"isr por", "ISR pagado por anticipado", "ISR por pagar"},
      {"iva c", "IVA por cobrar", "IVA crédito"},
      {"7", "Factura 170", "Factura 0071", "71", "Factura 7", "7 facturas", "000007"},
      {"a-7", "Pa7", "Nota A-71", "A 7 días", "A-7"},
      {"de", "Nota de crédito", "Depósito", "De la Cruz"},
      {"s.a.", "Salazar", "Comercial, S. A."},
      {"zona10", "Zona 10"},
      {"1 01 002", "101012", "101002"},
      {"coca cola", "Coca y colas", "Venta de Coca-Cola", "Coca-Cola, S. A.", "Coca Cola"},
      {"9,856", "-9,856.00", "9,856.00"},
      {"9856.00", "(9,856.00)", "9,856.00"},
      {"-9856", "9,856.00", "-9,856.00"},
      {"(9856.00)", "9,856.00", "(9,856.00)"},
  };
  for (const auto& texts : rows) {
    store.reset();
    // Begins at 1, since text 0 is what is typed. The rows are added from the worst to the best,
    // so each new one must beat all those before it, and a search that simply took the first match
    // would fail.
    for (std::size_t i = 1; i < texts.size(); ++i) {
      add(texts[i], "", 0);
      EXPECT_EQ(store.get(store.search({"cuenta"}, texts[0]), "cuenta"), Text(texts[i])) << texts[0];
      // Brings back the rows that the search has hidden, so that the next text has to compete with
      // them all.
      store.search({"cuenta"}, "");
    }
  }
  store.reset();
  add("Caja", "101", 0), add("101", "Caja", 0);
  EXPECT_EQ(store.search({"nombre", "cuenta"}, "101"), 1);  // a match in the first column counts more
  EXPECT_EQ(store.search({"nombre", "cuenta"}, "caja"), 2);
}

TEST_F(Chart, sums_and_running_sums_follow_every_change_at_once) {
  // The sum for all is 40, as null adds nothing. The shares are therefore 10/40 and 30/40, or 25
  // and 75. The share of null is null, while the running sum just carries the 10 past that row.
  add("1", "", 10), add("2", "", null), add("3", "", 30);
  EXPECT_EQ(column(store, "parte"), "25, -, 75");
  EXPECT_EQ(column(store, "corrido"), "10, 10, 40");
  store.set(1, "saldo", 30);
  EXPECT_EQ(column(store, "parte"), "50, -, 50");
  store.set_sort("cuenta D");
  store.sort();
  store.remove(1);
  EXPECT_EQ(column(store, "corrido"), "30, 30");
  // The field is read again after a removal, an addition, a change and a filter. With account 1
  // out of view, the 70 of account 0 is the whole sum, so its share is 100.
  store.set(add("0", "", 0), "saldo", 70);
  store.set_filter("cuenta <> '1'");
  store.filter();
  EXPECT_EQ(column(store, "parte"), "-, 100");
  store.reset();
  EXPECT_EQ(store.row_count(), 0);
  // Without rows there is no current row, which the number 0 says.
  EXPECT_EQ(store.row(), 0);
}

TEST(Groups, a_block_ends_at_every_change_between_neighbours) {
  DataStore store;
  store.set_definition(sample(R"(report
columns
  clase   text 5
  cuenta  text 5
  valor   decimal 2
group 1  clase
group 2  cuenta
detail 60
  compute  de_clase   0 0 9  = sum(valor for group 1)
  compute  de_cuenta  0 0 9  = sum(valor for group 2)
  compute  corrido    0 0 9  = cumulativesum(valor for 1)
)"));
  const struct {
    const char *group, *account;
    int amount;
  } rows[] = {{"A", "1", 1}, {"A", "1", 2}, {"A", "2", 4}, {"B", "2", 8}, {"A", "2", 16}};
  for (const auto& [group, account, amount] : rows) {
    const int row = store.insert();
    store.set(row, "clase", group);
    store.set(row, "cuenta", account);
    store.set(row, "valor", amount);
  }
  // `blocks` gives the first row of each block. Row 5 returns to class A after B, and so begins a
  // block of its own instead of joining the first.
  EXPECT_EQ(store.blocks(1), (std::vector<int>{1, 4, 5}));
  // Rows 3 to 5 all have account 2, but the class changes at 4 and at 5, and a new block of the
  // outer group also begins one of the inner group.
  EXPECT_EQ(store.blocks(2), (std::vector<int>{1, 3, 4, 5}));
  EXPECT_EQ(column(store, "de_clase"), "7, 7, 7, 8, 16");
  EXPECT_EQ(column(store, "de_cuenta"), "3, 3, 4, 8, 16");
  // Given the number 1, the running sum starts again with each block of that group: 1, 3, 7 and
  // then 8.
  EXPECT_EQ(column(store, "corrido"), "1, 3, 7, 8, 16");
  // With row 4 in class A all five rows are one block, and the sum is 1 + 2 + 4 + 8 + 16 = 31.
  store.set(4, "clase", "A");
  EXPECT_EQ(column(store, "de_clase"), "31, 31, 31, 31, 31");
}

// The balances of rows, accounts and the whole report stay the same, however the user sorts and filters.
TEST(Groups, balances_count_every_row_in_the_reports_own_order) {
  DataStore store;
  store.set_definition(sample(R"(report
balances
sort     cuenta, numero
group 1  cuenta
columns
  cuenta  text 5
  numero  decimal 0
  valor   decimal 0
detail 60
  compute  saldo      0 0 9  = cumulativesum(valor for group 1)
  compute  total      0 0 9  = sum(valor for group 1)
group 1 trailer 60
  compute  al_cerrar  0 0 9  = cumulativesum(valor for all)
)"));
  const struct {
    const char* account;
    int number, amount;
  } rows[] = {{"A", 1, 100}, {"A", 2, -30}, {"A", 3, 5}, {"B", 1, 7}, {"B", 2, 1}, {"C", 1, 0}};
  for (const auto& [account, number, amount] : rows) {
    const int row = store.insert();
    store.set(row, "cuenta", account);
    store.set(row, "numero", number);
    store.set(row, "valor", amount);
    // The first row of each account is marked. If the filter leaves another row of the account,
    // this one stays in view with it.
    if (number == 1) store.mark_section_start(row);
  }
  // Under "valor < 0" only A's second row fits, but A's first comes along, and the balances 100
  // and 70 are those of the full report. "saldo = 8" finds B's second row and keeps its first.
  // `al_cerrar` is the running sum at the end of the account: 75 after A, 83 after B and still 83
  // after C, which adds 0.
  const struct {
    const char *filter, *sort, *numbers, *balances, *totals, *closing;
  } cases[] = {
      {"", "", "1, 2, 3, 1, 2, 1", "100, 70, 75, 7, 8, 0", "75, 75, 75, 8, 8, 0", "75, 75, 75, 83, 83, 83"},
      {"", "valor", "2, 1, 2, 3, 1, 1", "70, 0, 8, 75, 7, 100", "75, 0, 8, 75, 8, 75",
       "75, 83, 83, 75, 83, 75"},
      {"valor < 0", "", "1, 2", "100, 70", "75, 75", "75, 75"},
      {"saldo = 8", "numero D", "2, 1", "8, 7", "8, 8", "83, 83"},
      {"valor > 500", "", "", "", "", ""},
  };
  for (const auto& [filter, sort, numbers, balances, totals, closing] : cases) {
    // Both are set in every case, also when empty, so nothing remains of the case before.
    ASSERT_TRUE(store.set_filter(filter) && store.set_sort(sort));
    store.filter();
    store.sort();
    EXPECT_EQ(column(store, "numero"), numbers) << filter << '/' << sort;
    EXPECT_EQ(column(store, "saldo"), balances);
    EXPECT_EQ(column(store, "total"), totals);
    EXPECT_EQ(column(store, "al_cerrar"), closing);
  }
}

TEST(Groups, a_computed_field_groups_too) {
  DataStore store;
  store.set_definition(sample(R"(report
columns
  valor  decimal 2
group 1  signo
detail 60
  compute  signo  0 0 9  = if(valor < 0, -1, 1)
  compute  suma   0 0 9  = signo * sum(valor for group 1)
)"));
  // The rows 1 and 2 form a block with the sum 3. The -4 is a block alone, and multiplied by its
  // sign it gives 4. The 8 has the sign of the first block but isn't next to it, so it stands
  // alone too.
  for (const int amount : {1, 2, -4, 8}) store.set(store.insert(), "valor", amount);
  EXPECT_EQ(column(store, "suma"), "3, 3, 4, 8");
}

TEST_F(Chart, a_value_is_found_in_the_first_row_that_holds_it_through_all_changes) {
  // Every code from 0 to 49 occurs four times, 50 rows apart: "7" is in the rows 8, 58, 108 and
  // 158.
  for (int i = 0; i < 200; ++i) add(qPrintable(QString::number(i % 50)), "", i % 50);
  // Compares `find` with a plain walk through the rows. The starting rows lie before, on and just
  // after the first "7", at the last row and beyond it. A start at 0 counts as 1, and 0 is also
  // the answer when nothing is found.
  const auto expect_same_as_looking = [&](const char* when) {
    for (const Value& sought : {Value("7"), Value("49"), Value("nuevo"), Value("50"), Value(7)}) {
      for (const int from : {0, 1, 8, 9, 150, 200, 201}) {
        int row = std::max(from, 1);
        while (row <= store.row_count() && !(store.get(row, "cuenta") == sought)) ++row;
        EXPECT_EQ(store.find("cuenta", sought, from), row > store.row_count() ? 0 : row)
            << when << " from " << from;
      }
    }
  };
  expect_same_as_looking("at first");
  // "nuevo" is set in row 100 first and then in row 50, so the first row that holds it moves
  // forwards. Both rows held "49" before, whose first place thereby moves to 150. In row 8 the
  // null takes away the first "7".
  store.set(100, "cuenta", "nuevo");
  store.set(50, "cuenta", "nuevo");
  store.set(8, "cuenta", null);
  expect_same_as_looking("after changes");
  for (int i = 0; i < 2000; ++i) add("50", "", i);
  expect_same_as_looking("after appended rows");
  // Takes out the first "nuevo", and the new row 3 shifts the rows below it. Any remembered row
  // numbers are wrong after that.
  store.remove(50);
  store.insert(3);
  expect_same_as_looking("after rows in between");
  store.set_sort("cuenta D");
  store.sort();
  expect_same_as_looking("after a sort");

  EXPECT_EQ(store.find("saldo", number("7.001")), 0);
  // A text that is no number can't be in a number column. The answer is "not found", not a fault.
  EXPECT_EQ(store.find("saldo", "siete"), 0);
  EXPECT_EQ(store.find("cuenta", null), 0) << "nothing equals null";
  // A computed field can be searched as well: `doble` is 14 in exactly the rows where `saldo` is
  // 7.
  EXPECT_EQ(store.find("doble", 14), store.find("saldo", 7));
  // The last argument ends the search, and neither of the first two rows holds "7". In the next
  // call the end lies far beyond the last row, which is allowed.
  EXPECT_EQ(store.find("cuenta", "7", 1, 2), 0);
  EXPECT_EQ(store.find_where("cuenta = '7' and saldo > 6", 1, 99999), store.find("cuenta", "7"));
  // A negative result means that the condition can't be understood, which keeps it apart from 0
  // for no match.
  EXPECT_LT(store.find_where("cuenta = "), 0);
  EXPECT_EQ(store.find_all("cuenta", "nuevo").size(), 1u);
}

TEST_F(Chart, copied_rows_are_new_and_stand_before_the_row_asked_for) {
  add("1", "uno", 1), add("2", "dos", 2);
  store.clear_flags();
  // The store is its own target here. The copy is put before row 1 and pushes the original to row
  // 2, which is why the stored row is the second one below.
  EXPECT_EQ(store.copy_rows(1, 1, store, 1), 1);
  // Both limits may exceed the number of rows: the range 3 to 99 ends at the last row, so one row
  // is copied, and a target of 99 means the end.
  EXPECT_EQ(store.copy_rows(3, 99, store, 99), 1);
  EXPECT_EQ(column(store, "nombre"), "uno, uno, dos, dos");
  EXPECT_EQ(store.status(1), RowStatus::NewModified);
  EXPECT_EQ(store.status(2), RowStatus::Stored);

  DataStore other;
  other.set_definition(sample(accounts));
  EXPECT_EQ(store.copy_rows(1, 4, other, 1), 4);
  EXPECT_EQ(column(other, "saldo"), "1, 1, 2, 2");
}

TEST_F(Chart, properties_changed_at_run_time_belong_to_one_store) {
  DataStore other;
  const auto shared = sample(accounts);
  store.set_definition(shared);
  // Both stores are given the very same definition. The changes made through `store` below must
  // not appear in `other`.
  other.set_definition(shared);
  add("101001", "Caja", 5);
  store.column("nombre").set_colour("if(saldo > 1, 255, 0)").set_mask("##-##");
  // The `saldo` of this row is 5, so the rule yields 255.
  EXPECT_EQ(store.evaluate(store.column("nombre")->colour.rule, 1), 255);
  EXPECT_EQ(store.column("nombre")->visible.fixed, 1);
  // Each # takes one character of the text, and the hyphen is put in between: "Caja" becomes
  // "Ca-ja".
  EXPECT_EQ(store.shown_text(1, *store.column("nombre").operator->()), "Ca-ja");
  EXPECT_EQ(other.column("nombre")->edit.kind, EditStyle::Kind::Plain);
  // Asking for a name that doesn't exist gives an object that says so, and is no fault.
  EXPECT_FALSE(store.column("t_firmador").exists());

  DrawingObject mark;
  mark.name = "rr_marcador";
  mark.kind = DrawingObject::Kind::RoundRectangle;
  // The rule is worked out for one row at a time. It gives 1 for row 1 because that row is
  // selected below.
  mark.visible = "if(isselected(),1,0)";
  store.add_object(mark);
  store.select(1, true);
  EXPECT_EQ(store.evaluate(store.object("rr_marcador")->visible.rule, 1), 1);
  store.remove_object("rr_marcador");
  EXPECT_FALSE(store.object("rr_marcador").exists());
  // `nombre` stands before `saldo`, from which `doble` is computed. The expression must still
  // reach `saldo` once a column before it is gone.
  store.remove_object("nombre");
  EXPECT_EQ(store.get(1, "doble"), 10) << "computed fields find their places";

  store.set_definition(shared);
  EXPECT_TRUE(store.column("nombre").exists()) << "assigned again, all is as designed";
}

}  // namespace
