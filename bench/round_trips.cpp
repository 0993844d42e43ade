// Counts how often the program waits for an answer from the database server, and measures how long it waits
// if each answer takes 20 ms. Larger books may need more requests, but only in batches: one request for each
// row would take minutes.
#include <QElapsedTimer>
#include <QTemporaryDir>

#include "archive/exportar.h"
#include "bench/books.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "periods/cierre_mensual.h"
#include "runtime/files/settings.h"
#include "start/basededatos.h"
#include "tests/database/cable.h"
#include "tests/database/server.h"
#include "tests/driver/oficina.h"

namespace {

constexpr const char* password = "a';b=c";

struct Wait {
  int round_trips = 0;
  double seconds = 0;

  void print(const char* name, int at_most) const {
    std::printf("%s: %d round trips (at most %d; %.2f s)\n", name, round_trips, at_most, seconds);
    hold(name, round_trips, at_most);
  }
};

template <class Work>
Wait wait(const Cable& cable, Work&& work) {
  const int before = cable.round_trips();
  QElapsedTimer timer;
  timer.start();
  work();
  return {cable.round_trips() - before, double(timer.elapsed()) / 1000};
}

// Types a text key by key; '\r' stands for Enter. Returns how often and how long the program waited for the
// server after the key that caused the most requests.
Wait wait_for_keys(const Cable& cable, Ventana& window, const QString& typed) {
  Wait longest;
  for (const QChar key : typed) {
    const Wait one = wait(cable, [&] { key == '\r' ? window.tecla(Key::Enter) : window.teclear(key); });
    if (one.round_trips >= longest.round_trips) longest = one;
  }
  return longest;
}

// Chooses a row in the next list that opens.
void choose(Oficina& office, const QString& typed) {
  office.en_el_dialogo([typed](Ventana& list) { list.teclear(typed).tecla(Key::Enter); });
}

Text may(Connection& bd) {
  return bd.select("SELECT id_periodo_mensual FROM periodos_mensuales WHERE mes = DATE '2024-05-01'")
      .value_or("");
}

// Writes an entry with 32 lines on different accounts. Also makes the total optional for documents of its
// type: the simulated user types only their lines, and the save would ask him about a missing total.
void write_long_entry(Connection& bd) {
  constexpr const char* type = "(SELECT id_documento FROM documentos WHERE abreviatura = 'PDA')";
  const QString statements[] = {
      "UPDATE documentos SET requiere_valor = 'N' WHERE abreviatura = 'PDA'",
      QString("INSERT INTO documentos_contables (id_documento_contable, idf_documento, idf_periodo_mensual, "
              "numero, secuencia_mes_fiscal, estado_del_documento) VALUES ('long', %1, '%2', 'long', 0, '1')")
          .arg(type, may(bd).text()),
      "INSERT INTO detalles_de_diario (id_detalle_de_diario, idf_documento_contable, idf_cuenta_contable, "
      "cantidad) SELECT FIRST 32 id_cuenta_contable, 'long', id_cuenta_contable, 0 FROM cuentas_contables "
      "WHERE uso_de_la_cuenta = 'O'"};
  for (const QString& statement : statements)
    if (bd.execute(statement) < 1) qFatal("%s", qUtf8Printable(bd.sqlerrtext().text()));
  if (bd.commit()) qFatal("%s", qUtf8Printable(bd.sqlerrtext().text()));
}

Ventana start_program(Oficina& office, const Cable& cable) {
  for (const auto& [setting, value] : {std::pair("UsuarioBDPorDefecto", "SYSDBA"),
                                       {"ContrasenaBDPorDefecto", password},
                                       {"ContrasenaInicialAdmin", "secreto"}})
    if (const Fault fault = set_installation_value(setting, value))
      qFatal("%s", qUtf8Printable(fault.text().text()));
  std::optional<Ventana> frame;
  const auto enter = [&] { frame.emplace(office.entrar("Comercial La Ceiba")); };
  wait(cable, enter).print("starting the program and opening a company", 85);
  office.abrir("w_notas").cerrar();
  wait(cable, [&] { frame->tecla(Key::ShiftKey); }).print("what comes next, when nothing else is open", 1);
  return *frame;
}

// Does each step twice and counts the requests of the second time, because the first time also prepares the
// SQL statements.
void measure_documents(Oficina& office, const Cable& cable) {
  write_long_entry(office.otra_estacion());
  std::optional<Ventana> sheet;
  Wait opening, key, save;
  for (int run = 0; run < 2; ++run) {
    choose(office, "Mayo 2024");
    choose(office, "COM");
    opening = wait(cable, [&] { sheet.emplace(office.abrir("w_documentos_contables")); });
  }
  opening.print("opening the journal editor", 8);

  for (const char* number : {"1000001", "1000002"}) {
    sheet->tecla(Key::F4);
    office.en_el_dialogo([](Ventana& column) { column.tecla(Key::Enter); });
    key = wait_for_keys(cable, *sheet, QString("03052024\rCF\rA\r%1\r\r\rPapel\r1120\r").arg(number));
    save = wait(cable, [&] { sheet->tecla(Key::F11); });
  }
  key.print("a key in its header", 1);
  save.print("saving a purchase", 10);

  choose(office, "PDA");
  sheet->tecla(Key::F9);
  for (int run = 0; run < 2; ++run) {
    sheet->tecla(Key::F4);
    sheet->linea("10101001").debe("100");
    key = wait_for_keys(cable, *sheet, "10102001\r\r\r50\r10104001\r\r\r50\r");
    save = wait(cable, [&] { sheet->tecla(Key::F11); });
  }
  key.print("a key in the lines", 1);
  save.print("saving three lines", 9);

  for (int run = 0; run < 2; ++run) {
    choose(office, "long");
    opening = wait(cable, [&] { sheet->pulsar("Recuperar"); });
    if (sheet->filas("dw_2") != 32) qFatal("The long entry isn't there");
  }
  opening.print("opening an entry of 32 lines", 6);
}

void measure_lists(Oficina& office, const Cable& cable) {
  Wait letter, list;
  office.en_el_dialogo([&](Ventana& parameters) {
    letter = wait(cable, [&] { parameters.teclear("M"); });
    list = wait(cable, [&] { parameters.tecla(Key::F4); });
    parameters.tecla(Key::Esc).tecla(Key::Esc);
  });
  const Wait dialog = wait(cable, [&] { office.abrir("wr_balance_de_saldos"); });
  dialog.print("a report's dialog", 5);
  letter.print("the first letter of a month in ten years", 1);
  list.print("the list of months", 2);

  Wait search;
  office.en_el_dialogo([&](Ventana& months) {
    search = wait(cable, [&] { months.teclear("m"); });
    months.tecla(Key::Esc);
  });
  office.abrir("w_proceso_renumerar_periodo_mensual");
  search.print("a letter that brings months of all years into view", 2);
}

// Counts the requests of each window while it opens. More rows hardly cause more requests, because the server
// sends some hundreds of rows at a time.
void measure_windows(Oficina& office, const Cable& cable) {
  const struct {
    const char* window;
    int to_open, again;  // the most requests allowed to open the window, and to retrieve its rows again
  } cases[] = {{"w_cuentas_contables", 9, 5},  {"w_documentos", 7, 4},
               {"w_cierre_anual", 13, 0},      {"wr_balance_de_saldos", 13, 9},
               {"wr_balance_general", 19, 14}, {"wr_estado_de_flujo_de_efectivo", 18, 12}};
  for (const auto& [name, to_open, again] : cases) {
    const bool is_report = QString(name).startsWith("wr_");
    const auto answer = [&] {
      if (is_report) office.en_el_dialogo([](Ventana& parameters) { parameters.pulsar("pb_aceptar"); });
    };
    std::optional<Ventana> window;
    answer();
    wait(cable, [&] { window.emplace(office.abrir(name)); }).print(name, to_open);
    if (again > 0) {
      answer();
      wait(cable, [&] {
        window->pulsar(is_report ? "Recuperar. Recuperar el reporte con otros argumentos" : "Recuperar");
      }).print("   retrieved again", again);
    }
    window->cerrar();
  }
}

void measure_months(Oficina& office, const Cable& cable) {
  Connection& other = office.otra_estacion();
  if (other.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE mes < DATE '2024-05-01'") <
          0 ||
      other.commit())
    qFatal("%s", qUtf8Printable(other.sqlerrtext().text()));
  choose(office, "Mayo 2024");
  Ventana renumbering = office.abrir("w_proceso_renumerar_periodo_mensual");
  office.elegir("Si").elegir("Si");
  wait(cable, [&] { renumbering.pulsar("Cambiar el estado"); }).print("renumbering 2,000 documents", 50);

  const Text month = may(other);
  const auto succeed = [](int answer) {
    if (answer != 1) qFatal("The month can't be closed or opened");
  };
  wait(cable, [&] { succeed(cerrar_mes(month)); }).print("closing a month of 2,000 documents", 40);
  wait(cable, [] { estadisticas_despues_de_un_cierre(); }).print("the statistics behind it", 10);
  wait(cable, [&] { succeed(abrir_mes(month)); }).print("opening it again", 30);

  Ventana years = office.abrir("w_periodos_fiscales");
  wait(cable, [&] { years.tecla(Key::F4); }).print("a new fiscal year", 35);
}

// Renames the party with the most documents: they are in all months of ten years.
void measure_new_name(Oficina& office, const Cable& cable) {
  Ventana parties = office.abrir("w_clientes_y_proveedores");
  while (parties.celda("nit") != "CF") parties.pulsar("Siguiente");
  parties.escribir("razon_social", "Consumidor Final");
  office.elegir("Si");
  wait(cable, [&] {
    parties.tecla(Key::F11);
  }).print("another name for a party with documents in 120 months", 40);
  parties.cerrar();
}

void measure_backup(Oficina& office, const Cable& cable) {
  const QTemporaryDir folder;
  const QString archive = folder.filePath("copia.K2B");
  office.elegir(archive).elegir("Si");
  wait(cable, [] { f_backup_v2(); }).print("a backup of 24,000 documents", 250);
  office.mensaje();
  office.otra_estacion().disconnect();
  office.elegir("Si").elegir(archive).elegir("Si");
  wait(cable, [&] { office.abrir("w_backup_v2_restaurar"); }).print("restoring it", 3'000);
  const QString told = office.mensaje().texto;
  if (!told.startsWith("Información restaurada")) qFatal("%s", qUtf8Printable(told));
}

}  // namespace

void measure_round_trips(const QString& folder) {
  GTEST_FLAG_SET(throw_on_failure, true);  // ends the benchmark if the simulated user fails at a step
  const Server server(books_file(folder, {24'000, 2'000, 3'000, 10}));
  const Cable cable(server.port(), 20);
  Oficina office(server.address(cable.port()), password);
  const Ventana frame = start_program(office, cable);
  measure_documents(office, cable);
  measure_lists(office, cable);
  measure_windows(office, cable);
  measure_months(office, cable);
  measure_new_name(office, cable);
  measure_backup(office, cable);
}
