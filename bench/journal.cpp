// Benchmark for the journal editor among 500,000 documents: what the user waits for.
#include <QApplication>
#include <QKeyEvent>

#include "app/conexiones.h"
#include "app/contadores.h"
#include "app/llaves.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "common/empresa_actual.h"
#include "common/messagebox.h"
#include "runtime/database/query.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/unattended.h"

namespace {

// The number must stay even, because the amounts alternate between 100 and -100 and only pairs add
// up to zero.
constexpr int many_lines = 1'000;
// This text is itself the document's key: write_long_document() inserts it, and answer() returns
// it as the user's choice.
const Text long_document = "a document of many lines";

// Plays the user of the journal window: it triggers the window's events, sends keys and answers
// the dialogs that come up. Call open() before any other public method, since they all work on
// window_. Failures end the program, so that no time is reported for work that wasn't done.
class Editor {
 public:
  // The keys are looked up first because write_long_document() stores them in its rows. The
  // handler set at the end captures `this`, so the object must stay where it is until the
  // destructor removes the handler.
  Editor(Connection& bd) : bd_(bd) {
    month_ = bd.select("SELECT id_periodo_mensual FROM periodos_mensuales WHERE mes = DATE '2024-05-01'")
                 .value_or("");
    type_ = bd.select("SELECT id_documento FROM documentos WHERE abreviatura = 'COM'").value_or("");
    account_ = bd.select("SELECT MAX(id_cuenta_contable) FROM cuentas_contables").value_or("");
    if (write_long_document()) qFatal("%s", qUtf8Printable(bd.sqlerrtext().text()));
    unattended().at_window = [this](Window& dialog) { return answer(dialog); };
  }
  ~Editor() { unattended() = {}; }

  void open() {
    window_.reset(Windows::prepare("w_documentos_contables"));
    window_->show();
    window_->activateWindow();
    QApplication::processEvents();
  }
  // Returns the time from the choice of the document until it is drawn.
  double open_long_document() {
    // The event brings up the dialog for choosing a document, and answer() starts the clock when
    // it replies. The time before the choice therefore doesn't count.
    trigger(*window_, "ue_abrir");
    QApplication::processEvents();
    if (lines().row_count() != many_lines) qFatal("The document of many lines isn't there");
    return double(since_answer_.nsecsElapsed()) / 1e6;
  }

  void begin() {
    trigger(*window_, "ue_nuevo");
    QApplication::processEvents();
  }
  // Types the text and Enter into a field of the header. Returns the time that the slowest key took.
  double type(const char* field, const QString& text) {
    // Keys go to the application's focus widget, so the window must be active and the field
    // current. The events this causes are processed before the first key is timed.
    window_->activateWindow();
    header().take_focus();
    header().set_column(field);
    QApplication::processEvents();
    double worst = 0;
    // The final Enter is timed like any other key, so the work of accepting the entry counts too:
    // "CF" gives three times, and the longest is returned.
    for (const QChar letter : text + "\r") {
      QKeyEvent key(QEvent::KeyPress, letter == '\r' ? Qt::Key_Return : 0, Qt::NoModifier, letter);
      const auto press = [&] {
        QApplication::sendEvent(QApplication::focusWidget(), &key);
        QApplication::processEvents();
      };
      worst = std::max(worst, milliseconds(press, 1));
    }
    if (header().get(1, field).is_null()) qFatal("Nothing was typed into %s", field);
    return worst;
  }

  // Prepares an unsaved document for save() and save_plainly(). The line count should be even: 10
  // lines give five times 100 and five times -100, which agrees with the total of 0 in the header.
  void fill(int line_count) {
    begin();
    header().set(1, "nit", "CF");
    header().set(1, "numero", ++number_);
    header().set(1, "valor", 0);  // with another total, the editor would ask why the lines contain no VAT
    for (int line = 1; line <= line_count; ++line) {
      const int row = lines().insert();
      lines().set(row, "id_detalle_de_diario", f_crea_llave());
      lines().set(row, "idf_documento_contable", header().get(1, "id_documento_contable"));
      lines().set(row, "cuenta_contable", account_);
      lines().set(row, "descripcion", "Compra de mercaderías");
      lines().set(row, "cantidad", line % 2 ? 100 : -100);
    }
  }
  void save() {
    trigger(*window_, "ue_salvar");
    // The check relies on a successful save leaving no modified rows in the header or the lines.
    if (header().modified_count() + lines().modified_count() > 0) qFatal("The document wasn't saved");
  }
  // Executes only the statements that a save sends, with the current document's values and new keys.
  double save_plainly() {
    // Statements and values are prepared before the clock starts, so only the database work is
    // timed. The header is the first of the rows and uses inserts[0]; the rest are lines and use
    // inserts[1]. New keys are needed because the editor saves the same document into the same
    // tables, and the copy goes without the editor's number.
    const QString inserts[] = {insertion(header()), insertion(lines())};
    const Text id = f_crea_llave();
    std::vector<std::vector<Value>> rows = {
        values(header(), 1, {{"id_documento_contable", id}, {"numero", {}}})};
    for (int row = 1; row <= lines().row_count(); ++row)
      rows.push_back(
          values(lines(), row, {{"id_detalle_de_diario", f_crea_llave()}, {"idf_documento_contable", id}}));
    return milliseconds(
        [&] {
          bool done = f_sq_documentos_en_periodo(month_, bd_) > 0;
          for (std::size_t row = 0; row < rows.size(); ++row)
            done = done && bd_.execute_with(inserts[row > 0], rows[row]) == 1;
          bd_.select_after_writers("SELECT nit FROM clientes_y_proveedores WHERE nit = :nit", "CF");
          if (!done || bd_.commit()) qFatal("%s", qUtf8Printable(bd_.sqlerrtext().text()));
        },
        1);
  }

 private:
  DataWindow& header() { return *window_->findChild<DataWindow*>("dw_1"); }
  DataWindow& lines() { return *window_->findChild<DataWindow*>("dw_2"); }

  // Inserts the header, then its lines, and commits them together. The result is the first error,
  // if there is one.
  Fault write_long_document() {
    if (bd_.execute("INSERT INTO documentos_contables (id_documento_contable, idf_documento, "
                    "idf_periodo_mensual, secuencia_mes_fiscal, estado_del_documento) "
                    "VALUES (:id, :type, :month, 0, '1')",
                    long_document, type_, month_) < 0)
      return bd_.sqlerrtext();
    for (int line = 0; line < many_lines; ++line)
      if (bd_.execute("INSERT INTO detalles_de_diario (id_detalle_de_diario, idf_documento_contable, "
                      "idf_cuenta_contable, cantidad) VALUES (:line, :id, :account, :amount)",
                      f_crea_llave(), long_document, account_, line % 2 ? 100 : -100) < 0)
        return bd_.sqlerrtext();
    return bd_.commit();
  }

  bool answer(Window& dialog) {
    // A box with only an Ok button offers no choice, so it is taken as an error and its text ends
    // the program. Any other box is answered with yes.
    if (const auto* box = dialog.message().as<str_parametros_mb>()) {
      if (box->botones == button::Ok) qFatal("%s", qUtf8Printable(box->mensaje.text()));
      trigger(dialog, "cb_si_clicked");
      return true;
    }
    // Every dialog that isn't a message box restarts the clock, so open_long_document() measures
    // from the latest choice.
    since_answer_.start();
    const Name chosen = dialog.class_name();
    if (chosen == "ws_periodos_mensuales") return dialog.close_with(month_);
    // Any dialog other than those for months and documents gets the document type, so a new kind
    // of dialog needs its own case here.
    return dialog.close_with(chosen == "ws_documentos_contables" ? long_document : type_);
  }

  // Columns without a database field are left out. Fields a and b give "(a, b) VALUES (:a, :b)";
  // the first colon comes from the text before the join.
  static QString insertion(const DataStore& store) {
    QStringList fields;
    for (const Definition::Column& column : store.definition().columns)
      if (!column.field.isEmpty()) fields += column.field;
    return "INSERT INTO " + store.definition().update_table + " (" + fields.join(", ") +
           ") VALUES (:" + fields.join(", :") + ")";
  }
  // Skips the same columns as insertion() and keeps their order, so that each value meets its
  // placeholder. An entry in `keys` replaces the store's value; its name must be in lower case,
  // because the field is lowered before the search.
  static std::vector<Value> values(const DataStore& store, int row, const std::map<QString, Value>& keys) {
    std::vector<Value> values;
    for (const Definition::Column& column : store.definition().columns) {
      if (column.field.isEmpty()) continue;
      const auto key = keys.find(column.field.toLower());
      values.push_back(key == keys.end() ? store.get(row, column.name) : key->second);
    }
    return values;
  }

  Connection& bd_;
  Text month_, type_, account_;
  int number_ = 1'000'000;  // the last new document's number, above all numbers in the books
  QElapsedTimer since_answer_;
  std::unique_ptr<Window> window_;
};

}  // namespace

void measure_journal(const QString& database) {
  // The benchmark adds documents, so it works on a copy and leaves the shared books as they were.
  const OpenBooks books(database, OpenBooks::As::Copy);
  Connection& bd = conexionbd.of_bd();
  if (abrir_empresa(bd.select("SELECT id_empresa FROM empresas").value_or(""))) return;
  Editor editor(bd);
  print_time("opening the journal editor", milliseconds([&] { editor.open(); }), 250);
  double opening = 1e9;
  for (int run = 0; run < 5; ++run) opening = std::min(opening, editor.open_long_document());
  print_time("opening a document of 1,000 lines", opening, 50);

  // The keys are typed into a new document, not into the long one just opened.
  editor.begin();
  constexpr struct {
    const char *field, *text;
  } typed[] = {{"fecha", "03052024"}, {"nit", "CF"}, {"serie", "A"}, {"numero", "15"}, {"valor", "1120"}};
  for (const auto& [field, text] : typed)
    print_time(qPrintable(QString("a key in the editor's field ") + field), editor.type(field, text), 16);

  // Each run adds up 100 documents for each way, and the lowest total of each is kept, possibly
  // from different runs. The five runs use the numbers 1,000,001 to 1,000,500.
  double ours = 1e9, bare = 1e9;
  for (int run = 0; run < 5; ++run) {
    double saved = 0, sent = 0;
    for (int document = 0; document < 100; ++document) {
      // Filling isn't timed. It must come before either way of saving, because both take their
      // values from the window.
      editor.fill(10);
      // Both ways of saving take turns at being first, because the second one finds the rows in the
      // processor's caches.
      if (document % 2 == 0) sent += editor.save_plainly();
      saved += milliseconds([&] { editor.save(); }, 1);
      if (document % 2 == 1) sent += editor.save_plainly();
    }
    ours = std::min(ours, saved);
    bare = std::min(bare, sent);
  }
  print_ratio("saving 100 documents of 10 lines", ours, bare, 2);
}
