// Benchmark for an office that keeps the books of 60 companies: work in one of them may hardly cost more than
// where the database contains only this company. Counts database pages, because their number doesn't depend
// on what else the computer does.
#include <QFile>
#include <QTemporaryDir>

#include "app/conexiones.h"
#include "archive/archivo_de_tablas.h"
#include "archive/empresa_importada.h"
#include "archive/exportar.h"
#include "archive/tablas.h"
#include "bench/books.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "periods/cierre_mensual.h"
#include "runtime/files/settings.h"
#include "start/basededatos.h"
#include "tests/driver/oficina.h"

namespace {

constexpr int companies = 60;

// Exports the company of these books, and imports it under 59 other ids.
void add_companies(const QString& database) {
  const OpenBooks books(database);
  const QTemporaryDir folder;
  const QString archive = folder.filePath("company.KC2");
  ArchivoDeTablas tables(ArchivoDeTablas::Clase::Empresa);
  if (tables.escribir(archive,
                      [](const Text& table) { return f_query_exportacion_version_2("0000000001", table); }) ||
      !tables.abrir(archive))
    qFatal("The company can't be exported");
  for (int number = 2; number <= companies; ++number) {
    const Text id = QString::number(number).rightJustified(10, '0');
    EmpresaImportada company;
    if (company.leer(tables)) qFatal("The company can't be read");
    company.renovar_llaves(id, [](int, const Text&) {});
    if (company.seguir_al_registro() || company.insertar(id) || conexionbd.of_bd().commit())
      qFatal("The company can't be stored");
  }
  f_estadisticas_bdd("QUARTZEN");
}

// The database pages that the program's two connections have used since they were opened, and those that they
// had to read from the file because they used them for the first time.
struct Pages {
  int used = 0, read = 0;

  explicit Pages(Oficina& office) {
    const Connection::Snapshot now(office.otra_estacion());
    office.otra_estacion()
        .select(
            "SELECT SUM(i.mon$page_fetches), SUM(i.mon$page_reads) FROM mon$attachments a "
            "JOIN mon$io_stats i ON i.mon$stat_id = a.mon$stat_id "
            "WHERE a.mon$attachment_id <> CURRENT_CONNECTION AND a.mon$system_flag = 0")
        .into(used, read);
  }
};

template <class Work>
int pages(Oficina& office, int Pages::*which, Work&& work) {
  const int before = Pages(office).*which;
  work();
  return Pages(office).*which - before;
}

struct Costs {
  int start = 0, closing = 0, exporting = 0, number = 0, model = 0, account = 0;
};

// The second start is measured, because the first one also adds the user "admin".
void start_twice() {
  for (const auto& [setting, value] :
       {std::pair("UsuarioBDPorDefecto", "SYSDBA"), {"ContrasenaInicialAdmin", "secreto"}})
    if (set_installation_value(setting, value)) qFatal("The settings can't be written");
  for (int run = 0; run < 2; ++run)
    if (f_basededatos_conectar() != 1) qFatal("The program can't start");
}

// Does each step twice and counts the pages of the second time, because the first time also prepares the SQL
// statements.
void enter_purchases(Oficina& office, Costs& costs) {
  for (const char* typed : {"Mayo 2024", "COM"})
    office.en_el_dialogo([typed](Ventana& list) { list.teclear(typed).tecla(Key::Enter); });
  Ventana sheet = office.abrir("w_documentos_contables");
  for (const char* number : {"99", "100"}) {
    sheet.tecla(Key::F4).llenar({"03052024", "CF", "2405"}).teclear(number);
    costs.number = pages(office, &Pages::used, [&] { sheet.tecla(Key::Enter); });
    office.en_el_dialogo([](Ventana& column) { column.tecla(Key::Enter); });
    sheet.llenar({"", "", "Papel", "1120"}).tecla(Key::F11);
  }
  sheet.tecla(Key::F7, Key::Shift);  // makes the last purchase the template for "CF"
  office.mensaje();
  for (int run = 0; run < 2; ++run) {
    sheet.tecla(Key::F4).escribir("nit", "CF").tecla(Key::Enter);
    costs.model = pages(office, &Pages::used, [&] { sheet.tecla(Key::F7); });
    office.elegir("No");  // doesn't save this document when the next step asks
  }
  sheet.cerrar();
}

// "CF" is a customer of all companies.
void open_account(Oficina& office, Costs& costs) {
  for (int run = 0; run < 2; ++run) {
    office.en_el_dialogo([](Ventana& questions) {
      for (const auto& [field, typed] :
           {std::pair("nit", "CF"), {"fecha_inicio", "01012024"}, {"fecha_final", "31122024"}})
        questions.escribir(field, typed).tecla(Key::Tab);
      questions.pulsar("Ejecutar el reporte");
    });
    costs.account = pages(office, &Pages::used, [&] { office.abrir("wr_estado_de_cuenta_de_cliente"); });
  }
}

// Works in the last company of these books.
Costs work(const QString& database) {
  Costs costs;
  Oficina office(database, "");
  start_twice();
  costs.start = Pages(office).read;
  const Text company = office.valor("SELECT MAX(id_empresa) FROM empresas");
  office.elegir_empresa(company);
  const Text january = office.valor(
      "SELECT id_periodo_mensual FROM periodos_mensuales JOIN periodos_anuales "
      "ON id_periodo_anual = idf_periodo_anual WHERE idf_empresa = :company AND correlativo = 1",
      company);
  costs.closing = pages(office, &Pages::read, [&] {
    if (cerrar_mes(january) != 1) qFatal("The month can't be closed");
    estadisticas_despues_de_un_cierre();
  });
  const QTemporaryDir folder;
  office.elegir(folder.filePath("company.KC2"));
  costs.exporting = pages(office, &Pages::used, [&] { f_exportar_backup_completo(company); });
  office.mensaje();
  enter_purchases(office, costs);
  open_account(office, costs);
  return costs;
}

void print(const char* name, int ours, int alone, double at_most) {
  const double ratio = double(ours) / alone;
  std::printf("%s: %.2fx (at most %.2fx; %d pages beside %d)\n", name, ratio, at_most, ours, alone);
  hold(name, ratio, at_most);
}

}  // namespace

void measure_office(const QString& folder) {
  GTEST_FLAG_SET(throw_on_failure, true);  // ends the benchmark if the simulated user fails at a step
  const QString books = books_file(folder, {1'200, 100, 1'000, 1});
  const auto work_on_copy = [&](auto&& prepare) {
    const QString copy = books + ".copy";
    QFile::remove(copy);
    if (!QFile::copy(books, copy)) qFatal("The books can't be copied");
    prepare(copy);
    const Costs costs = work(copy);
    QFile::remove(copy);
    return costs;
  };
  const Costs alone = work_on_copy([](const QString&) {}), ours = work_on_copy(add_companies);
  std::printf("work in one of %d companies, beside books that contain only this company\n", companies);
  // These three also read the list of months of all companies.
  print("starting the program", ours.start, alone.start, 3);
  print("closing a month", ours.closing, alone.closing, 2);
  print("a customer's account", ours.account, alone.account, 3);
  print("exporting the company", ours.exporting, alone.exporting, 1.5);
  print("a document's number", ours.number, alone.number, 1.5);
  print("a template for a document", ours.model, alone.model, 1.5);
}
