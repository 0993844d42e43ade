// Rows in files: the exact text that is written, and what is read from files made elsewhere.
#include "runtime/files/files.h"

#include <minizip/unzip.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <csignal>

#include "runtime/datawindow/files/table_file.h"
#include "runtime/datawindow/titles.h"
#include "tests/store/sample.h"

namespace {

// The `fsync` below replaces this list each time a folder is synced. A name that shows up here was
// therefore in the folder before that sync, not merely at the end of the test.
QStringList names_on_disk;  // the files that a folder contained when it was last written to the disk
// While this is false, the `fchmod` below refuses every call. It is shared by the whole program,
// so a test that clears it must set it again.
bool keeps_permissions = true;

}  // namespace

// A function with this name in the program itself takes the place of the C library's, so the calls
// of the tested code arrive here. The work is still done through `syscall`; calling `fsync` by
// name would call this function again without end.
extern "C" int fsync(int file) {
  // A descriptor carries no name, but its link under /proc leads to the path that was opened.
  const QFileInfo written(QFileInfo(QString("/proc/self/fd/%1").arg(file)).symLinkTarget());
  // Syncing an ordinary file leaves the list alone, because that doesn't put the file's name on
  // the disk. Only a sync of the folder does.
  if (written.isDir()) names_on_disk = QDir(written.filePath()).entryList(QDir::Files);
  return int(::syscall(SYS_fsync, file));
}

// Replaces the C library's function in the same way. A refusal looks like the system's own: -1
// with `errno` set to EPERM.
extern "C" int fchmod(int file, mode_t mode) noexcept {
  if (keeps_permissions) return int(::syscall(SYS_fchmod, file, mode));
  errno = EPERM;
  return -1;
}

namespace {

// `t_2` stands at the same place, 200, as the column `valor`, which is how "Total " becomes that
// column's heading in the files for users. `t_1` spans the whole width and heads no column. The
// other columns of the table aren't drawn at all, yet they are saved too.
const char* const documents = R"(list
columns
  llave    text 10
  texto    text 40
  valor    decimal 2
  factor   decimal 8
  numero   int
  fecha    date
  hora     datetime
header 60
  text  t_1  0 0 900     "Documentos de mayo"
  text  t_2  200 40 100  "Total "
detail 60
  column   texto   0 0 180
  column   valor   200 0 100  format "##,###,##0.00;\ "
  compute  doble   400 0 100  = valor * 2
)";

// GoogleTest builds a new object for each test, so every test begins with an empty folder and a
// store without rows. A test that needs another layout calls `set_definition` again.
class Files : public testing::Test {
 protected:
  Files() { store.set_definition(sample(documents)); }

  QString path(const char* name) const { return folder.filePath(name); }
  // A file that can't be opened reads as "missing", so that a comparison with "" proves that the
  // file exists and is empty.
  QByteArray content(const char* name) const {
    QFile file(path(name));
    return file.open(QFile::ReadOnly) ? file.readAll() : "missing";
  }
  // A failed assertion leaves only this function, not the test that called it. The file is closed
  // on return, so its bytes can be read at once.
  void write(const char* name, const QByteArray& bytes) const {
    QFile file(path(name));
    ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(bytes) == bytes.size());
  }
  // Shows null as "-" and an empty text as nothing, so that a comparison of two rows notices when
  // one has turned into the other.
  QString row(int number) const {
    QStringList values;
    for (const auto& column : store.definition().columns) {
      const Value value = store.get(number, column.name);
      values += value.is_null() ? "-" : value.text();
    }
    return values.join("|");
  }
  // Each text is a case that a file format may spoil: a comma, a line break, an empty text, null,
  // a leading space, quotes, and letters beyond ASCII. Only row 1 gets values in the other
  // columns; in rows 2 to 7 they stay null.
  void fill() {
    const Value texts[] = {"Compra, fact. 15", "dos\r\nlíneas", "",        null,
                           " blanco",          "dice \"sí\"",   "Ñandú; €"};
    for (const Value& text : texts) {
      const int row = store.insert();
      store.set(row, "llave", QString("K%1").arg(row));
      store.set(row, "texto", text);
    }
    store.set(1, "valor", 1000);
    // The number is made from a text, so it is exactly -0.5 and never passes through a
    // floating-point value.
    store.set(1, "factor", Value("-0.5").as(Value::Kind::Number));
    store.set(1, "numero", 7);
    store.set(1, "fecha", QDate(2024, 5, 31));
    store.set(1, "hora", QDateTime(QDate(2024, 5, 31), QTime(14, 32, 5), Qt::UTC));
  }

  // The argument is evaluated first, so the count is that of the store after the file was saved or
  // read. A fault is reported with its text, and the test goes on.
  int rows(const Fault& fault) {
    EXPECT_FALSE(fault) << qPrintable(fault.text().text());
    return store.row_count();
  }

  QTemporaryDir folder;
  DataStore store;
};

// One byte stands for each letter, as in Windows-1252: ED is í, D1 is Ñ, FA is ú and 80 is €. Null
// is written as nothing and an empty text as two quotes, which is what lets them be told apart
// again. The literal of K7 is split after \xD1, since the "a" that follows would otherwise be
// taken for another hexadecimal digit.
const char* const as_table =
    "K1,\"Compra, fact. 15\",1000.00,-0.50000000,7,2024-05-31,2024-05-31 14:32:05\r\n"
    "K2,\"dos\r\nl\xEDneas\",,,,,\r\n"
    "K3,\"\",,,,,\r\n"
    "K4,,,,,,\r\n"
    "K5,\" blanco\",,,,,\r\n"
    "K6,\"dice \"\"s\xED\"\"\",,,,,\r\n"
    "K7,\xD1"
    "and\xFA; \x80,,,,,\r\n";

TEST_F(Files, a_table_file_is_written_to_the_letter_and_read_back) {
  fill();
  EXPECT_EQ(rows(store.save_csv(path("a.csv"), false)), 7);
  EXPECT_EQ(content("a.csv"), as_table);

  // The rows are remembered as texts because `reset` empties the store. The comparison then shows
  // that reading undoes writing, including null, the empty text and the line break within quotes.
  std::vector<QString> before;
  for (int i = 1; i <= 7; ++i) before.push_back(row(i));
  store.reset();
  EXPECT_EQ(rows(store.import_csv(path("a.csv"), {})), 7);
  for (int i = 1; i <= 7; ++i) EXPECT_EQ(row(i), before[std::size_t(i - 1)]);
  EXPECT_EQ(store.status(1), RowStatus::NewModified);

  store.reset();
  EXPECT_EQ(rows(store.save_csv(path("b.csv"), false)), 0);
  // Without rows and without headings not one byte is written, and such a file is read back as no
  // rows rather than as a fault.
  EXPECT_EQ(content("b.csv"), "");
  EXPECT_EQ(rows(store.import_csv(path("b.csv"), {})), 0);

  // In the database's character set, the bytes that mark a UTF-8 file are a text like any other.
  store.set(store.insert(), "llave", "ï»¿ñ");
  // The text is written as the bytes EF BB BF F1. A lone F1 can't occur in UTF-8, so the first
  // three bytes alone must not decide how a file is read; the next test has a file where the same
  // three do introduce UTF-8.
  EXPECT_EQ(rows(store.save_csv(path("c.csv"), false)), 1);
  store.reset();
  EXPECT_EQ(rows(store.import_csv(path("c.csv"), {})), 1);
  EXPECT_EQ(store.get(1, "llave"), "ï»¿ñ");
}

TEST_F(Files, table_files_made_elsewhere_are_read) {
  // `read` is the row in the notation of `row`. The cases show that missing fields at the end
  // become null, an eighth field is ignored, empty lines make no row, and a quoted empty field in
  // a number column is null. Years of two digits are completed, 24 to 2024 and 99 to 1999.
  // Fractions of a second are dropped, and 12 AM is hour 0.
  const struct {
    const char *line, *read;
    DateOrder dates = DateOrder::DayFirst;
  } cases[] = {
      {"K,simple,5\n", "K|simple|5|-|-|-|-"},
      {"K,\"con, coma\",\"1,000.50\",0.5,1,31/12/24,31/12/2024 2:05 PM,de más\r\n",
       "K|con, coma|1000.5|0.5|1|31/12/2024|31/12/2024 14:05:00"},
      {"K,x,1,1,1,,31/12/2024 09:30 a. m.", "K|x|1|1|1|-|31/12/2024 09:30:00"},
      {"K,x,1,1,1,,31/12/2024 9:30:05 p.\xA0m.", "K|x|1|1|1|-|31/12/2024 21:30:05"},
      {"K,x,1,1,1,12-31-2024,12.31.99 12:00:01.5 AM", "K|x|1|1|1|31/12/2024|31/12/1999 00:00:01",
       DateOrder::MonthFirst},
      {"\xEF\xBB\xBFK,\xC3\xB1  ,,,\"\",\r\n", "K|ñ|-|-|-|-|-"},
      // Fields may be padded with spaces, even beyond the column's length. A field that contains only spaces
      // is an empty text, not null.
      {"\r\nK            ,\" a, b \"  ,1 \r\n\r\n", "K| a, b|1|-|-|-|-"},
      {"K,  ,,,,,\r\n", "K||-|-|-|-|-"},
      // A mistyped year stays as it is, because nobody knows which one was meant.
      {"K,x,1,1,1,0024-05-03,03/05/0024\n", "K|x|1|1|1|03/05/0024|03/05/0024 00:00:00"},
  };
  for (const auto& [line, read, dates] : cases) {
    store.reset();
    write("c.csv", line);
    // Stops at the first case without exactly one row, since `row(1)` would have nothing
    // meaningful to show.
    ASSERT_EQ(rows(store.import_csv(path("c.csv"), {.dates = dates})), 1) << line;
    EXPECT_EQ(row(1), read);
  }
  // Lines may have one more field, which is skipped.
  store.reset();
  // The first line has 7 fields and the second has 8. Both lengths are allowed, and in the longer
  // line field 2, "saltado", is left out, so both lines give the same row.
  write("c.csv", "K,x,5,0,1,,\r\nK,saltado,x,5,0,1,,\r\n");
  ASSERT_EQ(rows(store.import_csv(path("c.csv"), {.lengths = {7, 8}, .skipped = 2})), 2);
  EXPECT_EQ(row(2), row(1));
  // 1/5 and 1/6 could be read either way, but 31/12 can only begin with the day, so one line
  // decides for all.
  EXPECT_EQ(date_order("a,1/5/2024\nb,1/6/2024\nc,31/12/2024\n", 1), DateOrder::DayFirst);
  // No number is above 12 here. The dates are taken as 1 May and 1 June, not as 5 and 6 January.
  EXPECT_EQ(date_order("a,5/1/24 0:00\nb,6/1/24 0:00\n", 1), DateOrder::MonthFirst);
}

// The row inserted beforehand must be the only one after each attempt. In the first case the line
// "K,x,1" is good and the next one isn't, so a line that was already read has to go as well.
TEST_F(Files, an_import_that_stops_says_where_and_leaves_no_row) {
  store.insert();
  const struct {
    const char *content, *told;
    std::vector<int> lengths = {};
  } cases[] = {
      {"K,x,1\nK,x,mucho\n", "Línea 2 de ejemplo, campo valor"},
      {"K,\"dos\nlíneas\",1\ndemasiado largo,x\n",
       "Línea 3 de ejemplo, campo llave: \"demasiado largo\" tiene 15 caracteres y solo caben 10"},
      {"K,x,\"1,50\"\n", "\"1,50\" no es un valor"},  // it may mean 1.50 or 150
      {"K,x,1.505\n", "campo valor"},
      {"K,x,1,1,1,31/31/2024\n", "fecha"},
      {"K,\"abierto\n", "comillas"},
      {"K,x,1,1,1,,\nK,x\n", "Línea 2 de ejemplo: tiene 2 campos y debe tener 7 o 8", {7, 8}},
      {"K;x;1;1;1;;\n", "Línea 1 de ejemplo: tiene un campo y debe tener 7", {7}},
  };
  for (const auto& [content, told, lengths] : cases) {
    write("d.csv", content);
    const Fault fault = store.import_csv(path("d.csv"), {lengths});
    EXPECT_TRUE(fault.text().text().contains(told)) << qPrintable(fault.text().text());
    EXPECT_EQ(store.row_count(), 1);
  }
  EXPECT_TRUE(store.import_csv(path("no hay.csv"), {}));
}

// Only row 1 has a `valor`, so the filter leaves that row alone, and the files contain just this
// one. For users, a heading line comes first and the computed field `doble` last. Its 2000 has no
// decimals, unlike the column's 1000.00.
TEST_F(Files, users_get_headings_computed_fields_and_the_rows_in_view) {
  fill();
  store.set_filter("valor > 0");
  store.filter();
  EXPECT_EQ(rows(store.save_csv(path("e.csv"), true)), 1);
  EXPECT_EQ(content("e.csv"),
            "llave,texto,Total,factor,numero,fecha,hora,doble\r\n"
            "K1,\"Compra, fact. 15\",1000.00,-0.50000000,7,2024-05-31,2024-05-31 14:32:05,2000\r\n");
  EXPECT_EQ(rows(store.save_text(path("e.txt"))), 1);
  EXPECT_TRUE(content("e.txt").startsWith("llave\ttexto\tTotal\t"));

  // A spreadsheet would compute a text that looks like a formula, and may begin a new cell at a ";".
  for (const auto& [text, written] :
       {std::pair("=1+2", "K1\t'=1+2\t"), {"-5", "K1\t-5\t"}, {"-", "K1\t-\t"}, {"a;b", "K1\t\"a;b\"\t"}}) {
    // Changes the one row in view and saves over the same file each time. "=1+2" gets an
    // apostrophe before it, while "-5" and "-" stay as they are, although they begin with a sign.
    // Quotes keep "a;b" in one cell.
    store.set(1, "texto", text);
    EXPECT_EQ(rows(store.save_text(path("e.txt"))), 1);
    EXPECT_TRUE(content("e.txt").contains(written)) << text;
  }
}

TEST_F(Files, tab_separated_text_fills_rows) {
  // The second line ends after two fields and without a line break; its other columns become null.
  // The comma in 1,234.50 only separates thousands.
  EXPECT_EQ(rows(store.import_text("K1\tuno\t1,234.50\t\t\t31/12/2024\t31/12/2024 14:32:05\r\nK2\tdos")), 2);
  EXPECT_EQ(row(1), "K1|uno|1234.5|-|-|31/12/2024|31/12/2024 14:32:05");
  EXPECT_EQ(row(2), "K2|dos|-|-|-|-|-");
}

TEST_F(Files, xml_is_read_back_by_names) {
  fill();
  // These characters have a meaning in XML and must be escaped. The arrow can't be written to a
  // table file, as a later test shows, but XML holds it.
  store.set(7, "texto", "a < b & \"c\" → fin");
  std::vector<QString> before;
  for (int i = 1; i <= 7; ++i) before.push_back(row(i));
  EXPECT_EQ(rows(store.save_xml(path("f.xml"))), 7);
  store.reset();
  EXPECT_EQ(rows(store.import_xml(path("f.xml"))), 7);
  for (int i = 1; i <= 7; ++i) EXPECT_EQ(row(i), before[std::size_t(i - 1)]);
  // An empty file, plain text, a root without rows, unknown names, and a document that breaks off
  // before its end. Each must give a fault and leave the seven rows as they were.
  for (const char* other :
       {"", "no es XML", "<datos/>", "<a><b><c>1</c></b></a>", "<datos><fila><valor>1</valor>"}) {
    write("g.xml", other);
    EXPECT_TRUE(store.import_xml(path("g.xml"))) << other;
    EXPECT_EQ(store.row_count(), 7);
  }
}

// Returns the unpacked bytes of one entry, found by its exact name, including upper and lower
// case. An entry that isn't there gives an empty result, and an archive that can't be opened gives
// "no archive", so a comparison fails with a hint.
QByteArray unzipped(const QString& archive, const char* entry) {
  QByteArray content;
  unzFile file = unzOpen(qUtf8Printable(archive));
  if (!file) return "no archive";
  char part[4096];
  if (unzLocateFile(file, entry, 1) == UNZ_OK && unzOpenCurrentFile(file) == UNZ_OK)
    for (int read; (read = unzReadCurrentFile(file, part, sizeof part)) > 0;) content.append(part, read);
  unzClose(file);
  return content;
}

// Collects the contents of the `t` and `v` elements in the order in which the sheet has them.
// Attributes are allowed only after a space, so longer element names that begin with these letters
// don't match. Cells without a value leave no trace in the result.
QString cells(const QString& spreadsheet) {
  static const QRegularExpression cell("<(?:t|v)(?: [^>]*)?>([^<]*)<");
  const QString sheet = QString::fromUtf8(unzipped(spreadsheet, "xl/worksheets/sheet1.xml"));
  QStringList texts;
  for (const QRegularExpressionMatch& match : cell.globalMatch(sheet)) texts << match.captured(1);
  return texts.join(u'|');
}

TEST_F(Files, a_spreadsheet_holds_real_numbers_and_dates) {
  fill();
  ASSERT_EQ(rows(store.save_spreadsheet(path("h.xls"))), 7);
  const QByteArray sheet = unzipped(path("h.xls"), "xl/worksheets/sheet1.xml");
  EXPECT_TRUE(sheet.contains("<v>1000</v>")) << sheet.left(2000).toStdString();
  // A spreadsheet counts days: 1 January 2024 is 45292, and 31 May comes 151 days later, which
  // makes 45443.
  EXPECT_TRUE(sheet.contains("<v>45443</v>")) << "31/05/2024";
  EXPECT_TRUE(unzipped(path("h.xls"), "xl/styles.xml").contains("##,###,##0.00;\\ "));
}

// The expected cells follow the places on the paper: "Debe" at 200 comes before "Haber" at 400,
// though it is defined after it. Hidden columns appear if they are `called` something, so `codigo`
// with its "E" doesn't. The note stands between the header and the titles.
TEST_F(Files, a_reports_spreadsheet_shows_what_the_report_shows) {
  store.set_definition(sample(R"(report
group 1  cuenta
columns
  llave    text 10
  cuenta   text 10
  haber    decimal 2
  debe     decimal 2
  empresa  text 10
  grupo    text 10
  codigo   text 10
header 60
  column   empresa  0 0 90
  text     -        410 0 90  "Segunda hoja"
  titles   8
group 1 header 60
  compute  titulo   0 0 900  = "Cuenta " + cuenta + llave
detail 60
  column   haber    400 0 100  "Haber"
    visible = if(haber = 0, 0, 1)
  column   debe     200 0 100  "Debe"
  column   llave    0 0 100  hidden called "Clave"
  column   grupo    0 0 100  hidden called "Grupo"
  column   codigo   0 0 100  hidden
)"));
  const int row = store.insert();
  // With 0 the column's `visible` rule gives 0, so the title "Haber" has no number below it.
  // `cuenta` and `llave` are left null, which leaves "Clave" and "Cuenta" without a value too.
  store.set(row, "haber", 0);
  store.set(row, "debe", Decimal::scaled(78425, 2));
  store.set(row, "empresa", "El Roble");
  store.set(row, "grupo", "Caja");
  store.set(row, "codigo", "E");
  store.set_note("Filtro: Debe = 5");
  ASSERT_EQ(rows(store.save_spreadsheet(path("r.xlsx"))), 1);
  EXPECT_EQ(cells(path("r.xlsx")),
            "El Roble|Segunda hoja|Filtro: Debe = 5|Debe|Haber|Clave|Cuenta|Grupo|784.25|Caja");

  // Each paragraph becomes a cell of its own, without the tab and the tags.
  store.set_definition(sample(R"(richtext
columns
  x  text 10
detail 900
  richtext  pasos  0 0 900 900  "<p>\t<b>1. Defina una empresa</b></p><p>Su NIT</p>"
)"));
  store.insert();
  ASSERT_EQ(rows(store.save_spreadsheet(path("p.xlsx"))), 1);
  EXPECT_EQ(cells(path("p.xlsx")), "1. Defina una empresa|Su NIT");
}

// The connection was lost before the report was opened, so nobody knows the columns of its query.
TEST_F(Files, a_report_without_a_connection_is_no_spreadsheet) {
  store.set_definition(sample(R"(report
select
    SELECT nombre, nit FROM empresas
detail 60
  column  nombre  0 0 100
  column  nit     0 0 100  hidden called "NIT"
)"));
  EXPECT_TRUE(store.save_spreadsheet(path("n.xlsx")).text().text().startsWith("No hay conexión"));
  EXPECT_FALSE(QFile::exists(path("n.xlsx")));
}

// The filter hides the row that carries the 40 with which account A began. The sum must still
// count it, and it is shown once, beside the first row of A that is in view. The second row of A
// repeats the account but not the balance.
TEST_F(Files, a_spreadsheet_keeps_what_an_account_began_with_while_its_first_line_is_hidden) {
  store.set_definition(sample(R"(report
balances
group 1  cuenta
columns
  cuenta  text 10
  saldo   decimal 2
  valor   decimal 2
header 60
  titles   8
group 1 header 60
  column   cuenta    0 0 300  called "Cuenta"
  compute  anterior  400 0 100  called "Saldo ant." = sum(saldo for group 1)
detail 60
  column   valor   0 0 100  "Valor"
)"));
  for (const auto& [cuenta, saldo, valor] : {std::tuple("A", 40, 1), {"A", 0, 2}, {"A", 0, 3}, {"B", 5, 9}}) {
    const int row = store.insert();
    store.set(row, "cuenta", cuenta);
    store.set(row, "saldo", saldo);
    store.set(row, "valor", valor);
  }
  store.set_filter("valor > 1");
  store.filter();
  ASSERT_EQ(rows(store.save_spreadsheet(path("s.xlsx"))), 3);
  EXPECT_EQ(cells(path("s.xlsx")), "Valor|Cuenta|Saldo ant.|2|A|40|3|A|9|B|5");
}

// The same file is saved after every added row. With one account the sheet shows its total between
// the two texts, 5 and then 10. The third row belongs to account 2, and from then on these cells
// must be absent.
TEST_F(Files, a_spreadsheet_begins_with_the_balances_of_the_one_account) {
  store.set_definition(sample(R"(report
balances
group 1  cuenta
columns
  cuenta  text 10
  valor   decimal 2
header 60
  text     -       0 0 900  "Conciliación"
  titles   8
group 1 header 60
  text     -       0 0 300  "Diferencia"
  compute  total   400 0 100  format "#,##0.00" = sum(valor for all)
  text     -       600 0 100  "Falta"
detail 60
  column   valor   0 0 100  "Valor"
)"));
  for (const char* cuenta : {"1", "1", "2"}) {
    const int row = store.insert();
    store.set(row, "cuenta", cuenta);
    store.set(row, "valor", 5);
    ASSERT_EQ(rows(store.save_spreadsheet(path("c.xlsx"))), row);
    EXPECT_EQ(cells(path("c.xlsx")).contains("|Diferencia|" + QString::number(5 * row) + "|Falta|"), row < 3);
  }
}

// `oculto` is hidden and has no name for the reader, so it isn't offered. A sum without a title is
// called after the column that it adds up: "Suma de Total". `ultimo_saldo`, which repeats the
// expression of `saldo`, isn't listed a second time.
TEST_F(Files, fields_are_called_by_what_one_reads) {
  store.set_definition(sample(R"(report
columns
  oculto  decimal 2
  valor   decimal 2
header 60
  titles   8
detail 60
  column   oculto        0 0 100  hidden
  column   valor         0 0 100  "Total"
  compute  saldo         200 0 100  "Saldo" = cumulativesum(valor for all)
summary 60
  compute  suma_valor    0 0 100  = sum(valor for all)
  compute  ultimo_saldo  200 0 100  = cumulativesum(valor for all)
)"));
  QStringList titles;
  for (const TitledField& field : titled_fields(store)) titles << field.title;
  EXPECT_EQ(titles.join(u'|'), "Total|Saldo|Suma de Total");
}

// Each written row moves the progress that the program shows for a long file.
TEST_F(Files, each_row_that_is_written_is_told) {
  fill();
  int told = 0;
  // The callback belongs to the class, not to one store, and it refers to the local `told`. It
  // must be taken away before the test returns.
  DataStore::on_passing = [&](DataStore::Passing what) { told += what == DataStore::Passing::RowWritten; };
  for (const Fault& fault : {store.save_csv(path("t.csv"), true), store.save_text(path("t.txt")),
                             store.save_xml(path("t.xml")), store.save_spreadsheet(path("t.xlsx"))})
    EXPECT_FALSE(fault);
  DataStore::on_passing = {};
  // Seven rows in four formats make 28. Heading lines aren't counted.
  EXPECT_EQ(told, 4 * store.row_count());
}

// Two kinds of failure: a folder that doesn't exist, and content that the format can't hold. The
// arrow has no place in the character set of table files, and XML forbids the character with the
// code 1. The second kind must not harm the file that already bears the name.
TEST_F(Files, a_file_that_cannot_be_finished_never_appears) {
  fill();
  const QString nowhere = folder.filePath("no existe/x");
  EXPECT_TRUE(store.save_csv(nowhere, false).text().text().contains(nowhere));
  EXPECT_TRUE(store.save_xml(nowhere));
  EXPECT_TRUE(store.save_spreadsheet(nowhere));

  write("i.csv", "lo que había");
  store.set(1, "texto", "flecha →");
  EXPECT_TRUE(store.save_csv(path("i.csv"), false));
  store.set(1, "texto", QString(QChar(1)));
  EXPECT_TRUE(store.save_xml(path("i.csv")));
  EXPECT_EQ(content("i.csv"), "lo que había");
}

// A user who reads that his backup is ready may pull out the memory stick at once.
TEST_F(Files, a_finished_file_has_its_name_on_the_disk) {
  EXPECT_FALSE(write_file(path("backup"), "datos"));
  // The list dates from the last sync of the folder. It matches only if the file had its final
  // name by then and no visible temporary file stood beside it.
  EXPECT_EQ(names_on_disk, QStringList("backup"));
}

// Many network folders refuse to change permissions.
TEST_F(Files, where_permissions_cannot_be_changed_files_are_written_all_the_same) {
  keeps_permissions = false;
  // The first round creates the files and the second replaces them.
  for (const char* bytes : {"nuevo", "otra vez"})
    for (const auto& [name, readers] : {std::pair("reporte", Readers::Everybody),
                                        {"backup", Readers::OwnerWherePossible},
                                        {"ajustes", Readers::OwnerOnly}}) {
      const Fault fault = write_file(path(name), bytes, readers);
      EXPECT_FALSE(fault) << qPrintable(fault.text().text());
      EXPECT_EQ(content(name), bytes);
      // As every `fchmod` fails here, the narrow permissions of the last two files must come about
      // in another way.
      EXPECT_TRUE(readers == Readers::Everybody || !others_can_read(path(name))) << name;
    }
  keeps_permissions = true;
}

namespace {

// Behaves like a disk that fills up: the write that reaches the limit is cut short, the next one fails.
class SmallDisk {
 public:
  // The limit holds for each file that this process writes, not for their sum. Only the soft limit
  // is lowered; the hard one stays, so that the destructor is allowed to raise the soft one again.
  explicit SmallDisk(rlim_t longest_file) {
    getrlimit(RLIMIT_FSIZE, &former_);
    const rlimit small{longest_file, former_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
  }
  ~SmallDisk() {
    setrlimit(RLIMIT_FSIZE, &former_);
    std::signal(SIGXFSZ, former_handler_);
  }

 private:
  rlimit former_;
  // Initialised before the constructor's body runs, so the signal is already ignored when the
  // limit takes effect. By default SIGXFSZ ends the process; ignored, it lets the write fail with
  // EFBIG.
  void (*former_handler_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

}  // namespace

TEST_F(Files, a_disk_that_fills_up_is_told) {
  for (int row = 1; row <= 20'000; ++row) store.set(store.insert(), "texto", "un texto que se repite");
  // Hands over 101 pieces of 1000 bytes, 1000 more than the disk takes, and reports no fault
  // itself. The fault must therefore come from `write_file`, which has to notice the failed write.
  const auto in_pieces = [](const Output& output) {
    for (int piece = 0; piece < 101; ++piece) output(QByteArray(1000, 'x'));
    return Fault();
  };
  std::vector<Fault> results;
  {
    // The block ends the limit before the results are examined.
    const SmallDisk disk(100'000);
    results = {store.save_csv(path("j"), false), store.save_xml(path("j")), store.save_spreadsheet(path("j")),
               write_file(path("j"), in_pieces)};
  }
  for (const Fault& result : results) EXPECT_TRUE(result);
  EXPECT_TRUE(results[3].text().text().endsWith(qt_error_string(EFBIG)))
      << qPrintable(results[3].text().text());
  EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).join(" "), "");
}

// The disk has room for the temporary file that contains the rows, but not for the sheet into which they are
// copied.
TEST_F(Files, a_sheet_that_lacks_its_last_byte_is_told) {
  for (int row = 1; row <= 2000; ++row) store.set(store.insert(), "texto", "un texto que se repite");
  ASSERT_EQ(rows(store.save_spreadsheet(path("l"))), 2000);
  // The sheet is first saved without a limit to learn its unpacked size. One byte less is then
  // allowed, so only the very end of the sheet is lost, where a fault is most easily overlooked.
  const SmallDisk disk(rlim_t(unzipped(path("l"), "xl/worksheets/sheet1.xml").size() - 1));
  EXPECT_TRUE(store.save_spreadsheet(path("l")));
}

TEST_F(Files, what_a_killed_program_left_goes_at_the_next_start) {
  const QByteArray former = qgetenv("TEMP");
  // The cleaning looks for folders where temporary files go. Pointing TEMP to the test's own
  // folder keeps it away from everything else on the computer.
  qputenv("TEMP", folder.path().toLocal8Bit());
  // Created after TEMP was changed, so it lies among the folders to be examined. Its owner is this
  // running process, and so it has to stay.
  const TemporaryFolder used;
  // Names that come close to those of the program's own folders: without the leading dot, with
  // something after the last part, or without a number. No running process has the number
  // 2147483647, so only the form of the name can spare them.
  const char* const users_own[] = {"conta-2147483647-ventas", "contabilidad-2147483647-ventas",
                                   ".contabilidad-2147483647-ventas-2024", ".contabilidad-old"};
  // Puts a file into each folder, so that the removal has to cope with a folder that isn't empty.
  const auto make = [&](const QString& name) {
    QDir(folder.path()).mkpath(name);
    write((name + "/usuarios.csv").toUtf8().constData(), "admin");
  };
  make(".contabilidad-2147483647-kiLLed");
  for (const char* name : users_own) make(name);
  remove_abandoned_folders();
  EXPECT_FALSE(folder_exists(path(".contabilidad-2147483647-kiLLed")));
  EXPECT_TRUE(folder_exists(used.path()));
  for (const char* name : users_own) EXPECT_TRUE(file_exists(path(name) + "/usuarios.csv")) << name;
  qputenv("TEMP", former);
}

}  // namespace
