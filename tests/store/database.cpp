// Rows against the database: retrieved with criteria and events, written back by their keys.
#include "tests/support/database.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QTimer>

#include "runtime/database/faults.h"
#include "tests/store/sample.h"
#include "tests/support/books.h"
#include "tests/support/failing_statement.h"

namespace {

const char* const entries = R"(list
arguments  ARG_MES text
sort       numero D
update     documentos_contables  key id_documento_contable
select
    SELECT dc.id_documento_contable, dc.numero, dc.fecha, dc.valor, dc.descripcion, dc.idf_documento,
           dc.idf_periodo_mensual, d.nombre tipo
      FROM documentos_contables dc JOIN documentos d ON d.id_documento = dc.idf_documento
     WHERE dc.idf_periodo_mensual = :ARG_MES
columns
  descripcion  initial "Nuevo"
)";

// Each test gets a database of its own, a connection to it and a store whose messages land in
// `fault`. The three entries are written out of order, as 1, 3, 2, so a result in the definition's
// order can't be mere order of insertion.
class Entries : public testing::Test {
 protected:
  Entries() {
    EXPECT_TRUE(bd.open(file.path(), "sysdba", ""));
    for (const char* number : {"1", "3", "2"})
      write_entry(bd, "FAC", number, QDate(2024, 5, 3), {{"101001", 100}, {"401001", -100}});
    bd.commit();
    // The latest message replaces the one before, so a test that expects silence must clear
    // `fault` first. The reporter holds `this`, which is why the destructor takes it away before
    // the members are destroyed.
    set_fault_reporter([this](const Text&, const Text& message) { fault = message.text(); });
    store.set_definition(sample(entries));
    store.set_transaction(bd);
  }
  ~Entries() override { set_fault_reporter({}); }

  // Reads through the same connection that the store writes with, so it also sees what isn't
  // committed yet. A column's name can't be a bound parameter and is therefore put into the text,
  // while the key is bound as :id.
  Text stored(const char* key, const char* column) {
    Text value = "gone";
    bd.select(
          qPrintable(
              QString("SELECT %1 FROM documentos_contables WHERE id_documento_contable = :id").arg(column)),
          key)
        .into(value);
    return value;
  }

  TestDatabase file;
  Connection bd;
  DataStore store;
  // A message about a failed statement can wait for the event loop, so pending events run before
  // it is read. Tests read `fault` directly where the message comes at once, or to show that it
  // hasn't come yet.
  const QString& told() {
    QCoreApplication::processEvents();
    return fault;
  }

  QString fault;
};

TEST_F(Entries, a_retrieval_brings_typed_values_in_the_definitions_order) {
  // The definition declares one argument, so the second value here is ignored.
  EXPECT_EQ(store.retrieve("2024-05", "surplus"), 3);
  EXPECT_EQ(column(store, "numero"), "3, 2, 1");
  EXPECT_EQ(store.get(1, "fecha").date(), QDate(2024, 5, 3));
  EXPECT_EQ(store.get(1, "valor"), 100);
  EXPECT_EQ(store.get(1, "tipo").text(), "Factura");
  EXPECT_EQ(store.row(), 1);
  EXPECT_EQ(store.modified_count(), 0);
  // In SQL nothing equals NULL, so a null month finds no rows. That counts as a retrieval of 0
  // rows, not as the failure -1, and the current row becomes 0.
  EXPECT_EQ(store.retrieve(null), 0);
  EXPECT_EQ(store.row(), 0);
}

// A failed read of a month doesn't mean "no month": neither a list of its entries nor a save may rely on the
// result.
TEST_F(Entries, nothing_rests_on_what_could_not_be_read) {
  // The failure ends with the lambda, before its result is used. Whatever is refused afterwards is
  // refused because the connection remembers the failed read, not because its own statement fails.
  const auto month = [&] {
    const FailingStatement failing(bd, 1);
    return bd.select("SELECT id_periodo_mensual FROM periodos_mensuales WHERE nombre_corto = 'Mayo'")
        .value_or("none");
  };
  EXPECT_EQ(store.retrieve(month()), -1);
  EXPECT_EQ(fault, "El disco está lleno.");
  EXPECT_EQ(bd.commit().text(), "El disco está lleno.") << "whoever goes on although it was told";

  // The statement itself may run with the doubtful value. The commit is what refuses, and the
  // rollback then discards the new name.
  EXPECT_GE(bd.execute("UPDATE empresas SET nombre = :name", month()), 0);
  EXPECT_EQ(bd.commit().text(), "El disco está lleno.");
  bd.rollback();

  // Two nested event loops act out a window opened from a handler. The read fails in the outer
  // event, the commit in the inner event succeeds, and once the inner loop returns, the outer
  // commit is still refused. A fault thus belongs to the event in which it happened, not to the
  // connection as a whole.
  QEventLoop program, window;
  QTimer::singleShot(0, &program, [&] {
    month();
    QTimer::singleShot(0, &window, [&] {
      EXPECT_FALSE(bd.commit()) << "what is saved in a window that was opened since";
      window.quit();
    });
    window.exec();
    EXPECT_TRUE(bd.commit());
    program.quit();
  });
  program.exec();

  month();
  EXPECT_TRUE(bd.fault());  // this caller has checked the error, so the next read isn't refused
  EXPECT_EQ(store.retrieve("2024-05"), 3);
  month();
  // Events that run meanwhile, as when a progress bar is drawn, don't end the current event: the error still
  // counts.
  QCoreApplication::processEvents();
  EXPECT_EQ(store.retrieve("2024-05"), -1);
  month();
  // Ends the event, after which the fault is forgotten.
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  EXPECT_EQ(store.retrieve("2024-05"), 3);
}

TEST_F(Entries, nobody_waits_for_a_locked_row_while_its_user_reads_why) {
  // This change isn't committed, so its rows stay locked while the retrieval fails.
  EXPECT_GT(bd.execute("UPDATE documentos_contables SET valor = valor"), 0);
  const FailingStatement failing(bd, 1);
  EXPECT_EQ(store.retrieve("2024-05"), -1);
  // The retrieval has already returned -1, but its message is held back. It arrives only after the
  // rollback has released the rows and the event loop has run, so no lock lasts as long as
  // somebody reads it.
  EXPECT_EQ(fault, "");
  bd.rollback();
  EXPECT_EQ(told(), "El disco está lleno.");
}

TEST_F(Entries, a_handler_sets_values_while_the_rows_arrive) {
  // Rows 1, 2 and 3 get 10, 20 and 30 as they arrive. The expected order 30, 20, 10 shows that
  // sorting comes after the handler, and the count of 0 that values set here belong to the
  // retrieval and aren't changes to be saved.
  store.on_row_retrieved = [&](int row) { store.set(row, "valor", row * 10); };
  store.set_sort("valor D");
  EXPECT_GE(store.retrieve("2024-05"), 0);
  EXPECT_EQ(column(store, "valor"), "30, 20, 10");
  EXPECT_EQ(store.modified_count(), 0);
}

TEST_F(Entries, a_report_reads_one_moment_of_the_books) {
  // Another workstation saves while the first row arrives.
  Connection other;
  ASSERT_TRUE(other.open(file.path(), "sysdba", ""));
  store.on_row_retrieved = [&](int row) {
    // The other connection saves once, at the first row. Later rows of the same retrieval would
    // show 0 if they were read outside the snapshot.
    if (row > 1) return;
    other.execute("UPDATE documentos_contables SET valor = 0");
    other.commit();
  };
  store.set_snapshot(true);
  EXPECT_GE(store.retrieve("2024-05"), 0);
  EXPECT_EQ(column(store, "valor"), "100, 100, 100");
  store.on_row_retrieved = {};
  // The snapshot lasts for one retrieval: this one starts anew and sees the zeros that the other
  // connection committed.
  EXPECT_GE(store.retrieve("2024-05"), 0);
  EXPECT_EQ(column(store, "valor"), "0, 0, 0");
  store.set(1, "valor", 1);
  // Writing works after a snapshot too, even to a row that another connection has changed in the
  // meantime.
  EXPECT_EQ(store.update(), 1) << qPrintable(fault);
}

TEST_F(Entries, a_name_that_does_not_exist_is_told) {
  EXPECT_GE(store.retrieve("2024-05"), 0);
  // Each call uses the misspelt `valro` where the column `valor` is meant. The second `get` asks
  // for row 0, so the name is checked even when there is no row to read.
  const struct {
    const char* call;
    std::function<void()> run;
  } slips[] = {
      {"get", [&] { store.get(1, "valro"); }},
      {"get without rows", [&] { store.get(0, "valro"); }},
      {"set", [&] { store.set(1, "valro", 5); }},
      {"original", [&] { store.original(1, "valro"); }},
      {"find", [&] { store.find("valro", 5); }},
      {"find_all", [&] { store.find_all("valro", 5); }},
      {"search", [&] { store.search({"valro"}, "5"); }},
      {"argument", [&] { store.set_argument("valro", 5); }},
      {"initial value", [&] { store.column("valro").set_initial(5); }},
      {"property", [&] { store.object("valro").set_colour(5); }},
      {"drop-down list", [&] { store.child("valro"); }},
  };
  for (const auto& [call, run] : slips) {
    // A wrong name is told once for each definition that is set. Setting it again makes the store
    // forget what it has told, so every case starts afresh. It also needs its transaction again.
    store.set_definition(sample(entries));
    store.set_transaction(bd);
    EXPECT_GE(store.retrieve("2024-05"), 0);
    fault.clear();
    run();
    EXPECT_EQ(fault, "ejemplo no tiene \"valro\"") << call;
    fault.clear();
    run();
    EXPECT_EQ(fault, "") << call << " in a loop would tell it for every row";
  }
  EXPECT_FALSE(store.column("valro").exists());
  // The column `valor` exists, although the layout doesn't draw it, so this is no error.
  store.column("valor").set_protect(1);
  EXPECT_EQ(fault, "");
  store.set_definition(sample("form\ncolumns\n  nit text 32\ndetail 60\n  column nit 0 0 300\n"));
  // A condition with an unknown column is refused when it is set, not when a row is drawn, and the
  // column stays visible as before.
  store.column("nit").set_visible("valro = 1");
  EXPECT_EQ(fault, "ejemplo no entiende \"valro = 1\"");
  EXPECT_EQ(store.column("nit")->visible.fixed, 1) << "the former setting stays";
  store.set_definition(sample(entries));
  store.set_transaction(bd);
  // A missing argument is an error, unlike the null argument above, which finds no rows. The
  // message has the argument's name in lower case, though the definition writes it in capitals.
  EXPECT_EQ(store.retrieve(), -1);
  EXPECT_EQ(fault, "ejemplo no se puede leer sin su argumento arg_mes");
}

TEST_F(Entries, a_failed_retrieval_is_told_and_leaves_no_rows) {
  store.set_definition(sample(R"(data
arguments  ARG_TEXTO text
select
    SELECT CAST(:ARG_TEXTO AS INTEGER) numero FROM rdb$database
)"));
  store.set_transaction(bd);
  EXPECT_EQ(store.retrieve("5"), 1);
  // The database can't turn this text into a number. The row of the successful retrieval before it
  // must not remain, or it would pass for the result of this one.
  EXPECT_EQ(store.retrieve("cinco"), -1);
  EXPECT_EQ(store.row_count(), 0);
  EXPECT_NE(fault, "");
}

TEST_F(Entries, query_mode_joins_what_was_typed_to_the_querys_condition) {
  // This entry also has the number 1 and the type's amounts differ, but it belongs to June. It
  // must turn up in no case below, since the query's own condition on the month stays in force
  // beside the criteria.
  write_entry(bd, "PDA", "1", QDate(2024, 6, 3), {{"101001", 5}, {"401001", -5}});
  bd.execute("UPDATE documentos_contables SET descripcion = :texto WHERE numero = '2'",
             "Pedro López, Compañía");
  bd.execute("UPDATE documentos_contables SET descripcion = '00-7' WHERE numero = '1'");
  // Capitals and accents don't count, so `%COMPANIA` finds "Compañía". Without `%` the whole value
  // must match: `fact` doesn't find "Factura". Dashes and leading zeros don't count in numbers, so
  // 7, %007 and 0-07 all find "00-7". A month covers all its days, and a quote is just part of the
  // value sought.
  const struct {
    const char *column, *typed, *found;
  } cases[] = {
      {"numero", ">=2", "3, 2"},
      {"tipo", "fac%", "3, 2, 1"},
      {"tipo", "factura", "3, 2, 1"},
      {"tipo", "fact", ""},
      {"valor", "100", "3, 2, 1"},
      {"valor", "<>100", ""},
      {"fecha", "03/05/2024", "3, 2, 1"},
      {"fecha", "> 03/05/2024", ""},
      {"fecha", "05/2024", "3, 2, 1"},
      {"fecha", "<5/2024", ""},
      {"numero", "2' OR 1=1 --", ""},
      {"fecha", "03052024", "3, 2, 1"},
      {"fecha", "< 3-5-24", ""},
      {"descripcion", "%lopez%", "2"},
      {"descripcion", "%COMPANIA", "2"},
      {"descripcion", "pedro lopez, compania", "2"},
      {"descripcion", "<>%lopez%", "3, 1"},  // an empty field differs from every value
      {"descripcion", "7", "1"},
      {"descripcion", "%007", "1"},
      {"descripcion", "0-07", "1"},
      {"descripcion", "%0-07", "1"},
  };
  for (const auto& [name, typed, found] : cases) {
    // Entering query mode drops the former criteria and gives one row to type in. If they stayed,
    // `fact` would still exclude every row in the next case. Retrieving or updating in this mode
    // returns 1 and leaves the form as it is. The criteria take effect at the first retrieval
    // after the mode is left.
    store.set_query_mode(true);
    EXPECT_EQ(store.row_count(), 1);
    EXPECT_EQ(store.retrieve("2024-05"), 1) << "the form stays";
    store.set(1, name, typed);
    EXPECT_EQ(store.update(), 1);
    store.set_query_mode(false);
    EXPECT_GE(store.retrieve("2024-05"), 0);
    EXPECT_EQ(column(store, "numero"), found) << name << " " << typed;
  }
  // A criterion is checked without running it: a number must be readable, and a day must exist in
  // its month. The year may be left out, and a number may have commas between its thousands.
  EXPECT_FALSE(store.is_criterion("valor", "> mucho"));
  EXPECT_FALSE(store.is_criterion("fecha", "31/02"));
  EXPECT_TRUE(store.is_criterion("fecha", "5/1"));
  EXPECT_TRUE(store.is_criterion("valor", "> 1,000.00"));
  EXPECT_EQ(fault, "");
}

TEST_F(Entries, a_criterion_without_its_year_is_one_of_the_dates_that_are_meant) {
  // The range is the single day 1 January 2025. The nearest 31 December is the day before it, in
  // 2024, rather than the one almost a year later, so a missing year isn't simply taken from the
  // range.
  store.set_dates_meant({QDate(2025, 1, 1), QDate(2025, 1, 1)});
  store.set_query_mode(true);
  store.set(1, "fecha", "<= 31/12");
  store.set_query_mode(false);
  EXPECT_EQ(store.criteria(), "fecha <= 31/12/2024");
}

TEST_F(Entries, an_update_writes_deletions_then_changed_columns_then_new_rows) {
  // No detail line may refer to the entries whose keys change below. This is committed so that the
  // rollback further down doesn't bring the lines back.
  bd.execute("DELETE FROM detalles_de_diario");
  bd.commit();
  EXPECT_GE(store.retrieve("2024-05"), 0);
  // Stands for a save by somebody else after the retrieval: the store still holds the former 100.
  bd.execute("UPDATE documentos_contables SET serie = 'B', valor = 7 WHERE id_documento_contable = 'FAC-2'");
  store.remove(store.find("numero", "3"));
  // The keys form a chain: FAC-3 is deleted, FAC-2 becomes FAC-3, and a new row takes FAC-2. Only
  // deletions first, then changes, then new rows avoid a key that is still in use.
  const int changed = store.find("numero", "2");
  store.set(changed, "descripcion", "Otra");
  store.set(changed, "id_documento_contable", "FAC-3");  // the key of the row deleted above
  store.set(changed, "tipo", "joined columns are never written");
  const int added = store.insert();
  store.set(added, "id_documento_contable", "FAC-2");  // the former key of the row changed above
  store.set(added, "idf_documento", "FAC");
  store.set(added, "idf_periodo_mensual", "2024-05");
  store.insert();  // has only initial values, so it isn't written

  ASSERT_EQ(store.update(), 1) << qPrintable(fault);
  EXPECT_EQ(stored("FAC-3", "descripcion").text(), "Otra");
  EXPECT_EQ(stored("FAC-3", "valor").text(), "7") << "what wasn't changed here stays as others saved it";
  EXPECT_EQ(stored("FAC-2", "descripcion").text(), "Nuevo");
  EXPECT_TRUE(stored("FAC-2", "valor").is_null());
  Number rows;
  bd.select("SELECT COUNT(*) FROM documentos_contables").into(rows);
  // Three entries less the deleted one plus the new one. The second inserted row would make it
  // four.
  EXPECT_EQ(rows, 3);

  // Rows stay marked as changed until clear_flags(), so that update() writes them again after a rollback.
  EXPECT_EQ(store.deleted_count(), 1);
  // The changed row and the added one. The inserted row that was left alone isn't counted.
  EXPECT_EQ(store.modified_count(), 2);
  bd.rollback();
  ASSERT_EQ(store.update(), 1) << qPrintable(fault);
  bd.commit();
  // From here on the key that was written counts as the row's original key. The next update
  // therefore looks for FAC-3, where it would otherwise look for FAC-2, which is now another row.
  store.clear_flags();
  EXPECT_EQ(store.deleted_count() + store.modified_count(), 0);
  store.set(changed, "descripcion", "Por su llave nueva");
  EXPECT_EQ(store.update(), 1) << qPrintable(fault);
  EXPECT_EQ(stored("FAC-3", "descripcion").text(), "Por su llave nueva");
}

TEST_F(Entries, what_an_outer_join_lacks_is_written_as_new) {
  store.set_definition(sample(R"(list
update     empresas_cyp  key idf_empresa, idf_nit
select
    SELECT c.nit, e.idf_empresa, e.idf_nit, e.idf_documento_contable
      FROM clientes_y_proveedores c LEFT JOIN empresas_cyp e ON e.idf_nit = c.nit
)"));
  store.set_transaction(bd);
  ASSERT_GT(store.retrieve(), 0);
  for (const char* entry : {"FAC-1", "FAC-2"}) {  // the first round inserts the row, the second changes it
    // The join found no partner, so the key columns were retrieved as null. That, and not the
    // status of a newly inserted row, makes the first update insert.
    store.set(1, "idf_empresa", "1");
    store.set(1, "idf_nit", store.get(1, "nit"));
    store.set(1, "idf_documento_contable", entry);
    ASSERT_EQ(store.update(), 1) << qPrintable(told());
    // Makes the key just written the original one. Without it the second round would try to insert
    // the same row again.
    store.clear_flags();
    Text written;
    bd.select("SELECT idf_documento_contable FROM empresas_cyp").into(written);
    EXPECT_EQ(written.text(), entry);
  }
}

TEST_F(Entries, what_cannot_be_written_is_told) {
  const struct {
    const char* column;
    QString value;
    const char* part;
  } cases[] = {
      {"descripcion", "flecha → aquí", "→"},
      {"descripcion", QString(241, u'x'), "241 caracteres"},
      {"idf_documento", "NADA", ""},  // only the database refuses this type
  };
  for (const auto& [name, value, part] : cases) {
    EXPECT_GE(store.retrieve("2024-05"), 0);
    store.set(1, name, value);
    fault.clear();
    EXPECT_EQ(store.update(), -1);
    // Every text contains the empty one, so the last case only requires that something is told.
    // The other two must name the character or the length that can't be stored.
    EXPECT_TRUE(!told().isEmpty() && fault.contains(part)) << qPrintable(fault);
    // The refused change stays marked, so it can be corrected and saved again.
    EXPECT_EQ(store.modified_count(), 1);
    bd.rollback();
  }
  // Somebody else has deleted two rows. Deleting the first again is no error. Changing the second is one,
  // because the change would be lost.
  EXPECT_GE(store.retrieve("2024-05"), 0);
  // The store still holds both rows. Its deletion then finds no row to delete and succeeds, while
  // its change finds no row to change and fails.
  bd.execute("DELETE FROM documentos_contables WHERE numero IN ('1', '2')");
  store.remove(store.find("numero", "1"));
  EXPECT_EQ(store.update(), 1);
  store.set(store.find("numero", "2"), "valor", 1);
  EXPECT_EQ(store.update(), -1);
  EXPECT_TRUE(told().contains("ya no existe")) << qPrintable(fault);
}

const char* const types = R"(list
update  documentos  key id_documento
select
    SELECT id_documento, nombre FROM documentos WHERE id_documento IN ('FAC', 'PDA', 'T1', 'T2') ORDER BY 1
)";

// FAC and PDA have entries, T1 and T2 none.
class Deletions : public Entries {
 protected:
  // The base class has already written the FAC entries. The query's order gives the row numbers
  // that the tests rely on: FAC 1, PDA 2, T1 3, T2 4.
  Deletions() {
    write_entry(bd, "PDA", "1", QDate(2024, 6, 3), {{"101001", 5}, {"401001", -5}});
    for (const char* key : {"T1", "T2"}) insert(bd, "documentos", {{"id_documento", key}});
    bd.commit();
    store.set_definition(sample(types));
    store.set_transaction(bd);
    EXPECT_EQ(store.retrieve(), 4);
  }
  // Saves as a window would: the flags are cleared only once the commit is done, so a failed save
  // can be repeated. The rollback runs in both cases. After a failure it releases the locks, and
  // after a commit it has nothing to undo.
  int save() {
    const int result = store.update();
    if (result == 1) bd.commit();
    if (result == 1) store.clear_flags();
    bd.rollback();
    return result;
  }
};

TEST_F(Deletions, a_refused_one_returns_and_the_next_save_stores_the_rest) {
  store.set(2, "nombre", "Partida corregida");
  // Each removal moves the rows below up by one, so these three calls remove FAC, PDA and T1. T2
  // is then row 1.
  store.remove(1);
  store.remove(1);
  store.remove(1);
  store.set(1, "nombre", "Otro");
  store.set(store.insert(), "id_documento", "T3");
  EXPECT_EQ(column(store, "id_documento"), "T2, T3");

  EXPECT_EQ(save(), -1);
  EXPECT_EQ(fault, "") << "nothing is told while rows are locked";
  EXPECT_TRUE(told().startsWith("Otros datos usan este registro")) << qPrintable(fault);
  // FAC and PDA both return to their former places, so the save doesn't stop at the first refusal.
  // T1 could be deleted and stays removed, waiting for the next save.
  EXPECT_EQ(column(store, "id_documento"), "FAC, PDA, T2, T3");
  EXPECT_EQ(store.row(), 1);
  EXPECT_EQ(store.deleted_count(), 1);
  // PDA comes back with its changed name, so it counts beside T2 and T3.
  EXPECT_EQ(store.modified_count(), 3);

  fault.clear();
  EXPECT_EQ(save(), 1);
  EXPECT_EQ(told(), "");
  EXPECT_GE(store.retrieve(), 0);
  // T3 was stored too, but the query asks for four fixed keys and doesn't list it.
  EXPECT_EQ(column(store, "nombre"), "Factura, Partida corregida, Otro");
}

TEST_F(Deletions, a_lost_connection_brings_nothing_back) {
  store.remove(1);
  bd.disconnect();
  // Here the deletion fails for want of a connection, not because the database refuses it. The row
  // stays marked as deleted for a later try.
  EXPECT_EQ(store.update(), -1);
  EXPECT_NE(told(), "");
  EXPECT_EQ(column(store, "id_documento"), "PDA, T1, T2");
  EXPECT_EQ(store.deleted_count(), 1);
}

TEST_F(Deletions, the_program_may_refuse_one_and_delete_what_goes_with_it) {
  // Runs for each key before its row is deleted, and a fault that it returns refuses that
  // deletion. What it deletes itself belongs to the same transaction, so the entries of FAC are
  // undone together with a failed save.
  store.before_deletion = [&](const Value& key) -> Fault {
    if (key == "T1") return "Todavía hace falta";
    return bd.execute("DELETE FROM documentos_contables WHERE idf_documento = :tipo", key) < 0
               ? Fault(bd.sqlerrtext())
               : Fault();
  };
  // Row 3 is T1 and row 1 is FAC. T1 comes back between PDA and T2 as row 2, the current one. The
  // second save no longer tries to delete it, only FAC.
  store.remove(3);
  store.remove(1);
  EXPECT_EQ(save(), -1);
  EXPECT_EQ(told(), "Todavía hace falta");
  EXPECT_EQ(column(store, "id_documento"), "PDA, T1, T2");
  EXPECT_EQ(store.row(), 2);
  EXPECT_EQ(save(), 1);
  EXPECT_EQ(store.retrieve(), 3);
}

TEST_F(Entries, of_many_new_ones_the_one_that_is_refused_is_named) {
  for (int row = 1; row <= 60; ++row) {
    store.insert();
    store.set(row, "id_documento_contable", "N" + Text(row));
    store.set(row, "idf_documento", row == 41 ? "NADA" : "FAC");
  }
  // The message ends with the key of the refused row, N41, although 60 rows were sent.
  EXPECT_TRUE(store.insert_all().text().text().endsWith("Registro: N41"));
  EXPECT_EQ(store.update(), -1);
  EXPECT_NE(told(), "");
  // Had rows of the failed insert_all() remained, N1 would be refused as a duplicate and row 1
  // would be the current one. So a failure leaves none of them behind.
  EXPECT_EQ(store.row(), 41);
}

// If two workstations import the same company, the second one finds that its rows already exist.
TEST_F(Entries, from_outside_may_be_there_already) {
  store.insert();
  store.set(1, "id_documento_contable", "N1");
  EXPECT_FALSE(store.insert_all());
  // insert_all() doesn't clear the flags, so the second call sends the same row again, as another
  // workstation would.
  EXPECT_TRUE(store.insert_all().text().text().startsWith("Ya existe un registro con ese identificador."));
}

TEST_F(Entries, with_nothing_to_send_the_connection_is_left_alone) {
  EXPECT_GE(store.retrieve("2024-05"), 0);
  // This row has only its initial values, so there is nothing to write. The update succeeds
  // without opening the connection again.
  store.insert();
  bd.disconnect();
  EXPECT_EQ(store.update(), 1);
  EXPECT_FALSE(bd.is_connected());
}

TEST_F(Entries, without_their_database_take_no_new_row_until_it_is_back) {
  bd.disconnect();
  store.set_definition(sample(entries));
  // Setting a definition detaches the store from its transaction, so this insert fails for lack of
  // one. The next has a transaction whose connection is closed. Both return 0 instead of a row
  // number.
  EXPECT_EQ(store.insert(), 0);
  store.set_transaction(bd);
  EXPECT_EQ(store.insert(), 0);
  EXPECT_NE(told(), "");
  ASSERT_TRUE(bd.open(file.path(), "sysdba", ""));
  EXPECT_EQ(store.insert(), 1);
  EXPECT_EQ(store.get(1, "descripcion"), "Nuevo");
}

TEST_F(Entries, a_row_forced_to_new_is_inserted_whole) {
  EXPECT_GE(store.retrieve("2024-05"), 0);
  store.set(1, "id_documento_contable", "COPIA");
  // Row 1 was retrieved as FAC-3. With this status it is inserted under its new key with every
  // column, also `valor`, which nobody changed, and FAC-3 itself stays in the database.
  store.set_status(1, RowStatus::NewModified);
  ASSERT_EQ(store.update(), 1) << qPrintable(fault);
  EXPECT_EQ(stored("COPIA", "valor").text(), "100");
  EXPECT_EQ(stored("FAC-3", "valor").text(), "100");
}

TEST_F(Entries, a_crosstab_shows_a_matrix_that_keeps_its_properties_and_criteria) {
  // An entry in June gives the matrix a second month beside May.
  write_entry(bd, "FAC", "4", QDate(2024, 6, 3), {{"101001", 50}, {"401001", -50}});
  store.set_definition(sample(R"(
arguments  ARG_CUENTA text
select
    SELECT cc.cuenta, cc.nombre, dc.fecha, dd.cantidad
      FROM detalles_de_diario dd
      JOIN cuentas_contables cc ON cc.id_cuenta_contable = dd.idf_cuenta_contable
      JOIN documentos_contables dc ON dc.id_documento_contable = dd.idf_documento_contable
     WHERE cc.cuenta >= :ARG_CUENTA
crosstab  rows cuenta, nombre
          columns = string(fecha,"yyyy/mm")
header 60
  text     t_mes     500 0 200  "@col" repeated
detail 60
  column   cuenta      0 0 200
  column   nombre    200 0 300
  compute  suma      500 0 200  repeated = sum(cantidad for crosstab)
  compute  total     700 0 200  behind   = crosstabsum(1)
)"));
  store.set_transaction(bd);
  store.column("cuenta").set_mask("#-##-###");
  // The result counts rows of the matrix, one for each account, not the eight detail lines they
  // are made of.
  EXPECT_EQ(store.retrieve("1"), 2);
  ASSERT_TRUE(store.set_sort("cuenta D"));
  EXPECT_EQ(store.retrieve("1"), 2);
  EXPECT_EQ(column(store, "cuenta"), "401001, 101001");
  // Account 101001 has three times 100 in May and 50 in June, 350 in all. Account 401001 has the
  // same amounts with a minus sign.
  EXPECT_EQ(column(store, "total"), "-350, 350");
  // The mask was set before two retrievals and still applies, although each builds the matrix
  // anew.
  EXPECT_EQ(store.shown_text(1, *store.column("cuenta").operator->()), "4-01-001");
  store.set_filter("total > 0");
  store.filter();
  EXPECT_EQ(store.row_count(), 1);
  EXPECT_EQ(store.retrieve("9"), 0);
  EXPECT_EQ(store.row_count(), 0);
}

TEST_F(Entries, a_drop_down_lists_rows_of_its_own_and_lends_their_names) {
  store.set_definition(sample(R"(form
columns
  idf_documento  text 32
detail 60
  column  idf_documento  0 0 200  dropdown dddw_documentos id_documento nombre
)"));
  store.set_transaction(bd);
  // Set before the list is filled, so that the list is seen to take its colour from the field.
  store.column("idf_documento").set_background(255);
  const int types = store.fill_list("idf_documento", "0000000001");
  ASSERT_GT(types, 0) << qPrintable(fault);
  EXPECT_EQ(store.child("idf_documento").row_count(), types);
  EXPECT_EQ(store.child("idf_documento").colour(), 255);
  // The result counts only the rows read from the database. The empty choice comes on top as row
  // 1, which is why the list has one row more.
  EXPECT_EQ(store.fill_optional_list("idf_documento", "0000000001"), types);
  EXPECT_EQ(store.child("idf_documento").row_count(), types + 1);
  store.child("idf_documento").set(1, "nombre", "Sin documento");
  // The new row has no document yet. Its null matches the empty choice and so shows the name given
  // to it above.
  store.insert();
  const auto shown = [&] { return store.shown_text(1, *store.column("idf_documento").operator->()); };
  EXPECT_EQ(shown(), "Sin documento");
  store.set(1, "idf_documento", "FAC");
  EXPECT_EQ(shown(), "Factura");
  store.set(1, "idf_documento", "OTRO");
  EXPECT_EQ(shown(), "OTRO") << "a value that the list lacks stays";
}

TEST_F(Entries, fields_with_the_same_list_read_it_once) {
  store.set_definition(sample(R"(form
columns
  idf_documento  text 32
  otro           text 32
detail 60
  column  idf_documento  0 0 200    dropdown dddw_documentos id_documento nombre
  column  otro           200 0 200  dropdown dddw_documentos id_documento nombre
)"));
  store.set_transaction(bd);
  int questions = 0;
  // The hook runs for each statement and counts it, then returns an empty fault so that the
  // statement goes ahead. It refers to a local variable and is removed right after the call.
  bd.disturb([&] { return ++questions, Fault(); });
  const int types = store.fill_optional_lists({"idf_documento", "otro"}, "0000000001");
  bd.disturb({});
  EXPECT_EQ(questions, 1);
  EXPECT_GT(types, 0);
  for (const char* field : {"idf_documento", "otro"}) {
    // Though read once, the rows are there for each field, with the empty choice first and Factura
    // somewhere after it.
    EXPECT_EQ(store.child(field).row_count(), types + 1);
    EXPECT_TRUE(store.child(field).get(1, "id_documento").is_null());
    EXPECT_GT(store.child(field).find("nombre", "Factura"), 1);
  }
}

}  // namespace
