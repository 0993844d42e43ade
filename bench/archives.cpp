// Benchmark for large archives. Writing is compared with a bare fetch and compression of the same bytes, and
// reading with bare inserts.
#include <zlib.h>

#include <QFile>
#include <QTemporaryDir>

#include "app/conexiones.h"
#include "archive/archivo_de_tablas.h"
#include "archive/empresa_importada.h"
#include "archive/n_ziplib.h"
#include "archive/tablas.h"
#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "common/tablas.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/progress.h"

namespace {

// Measures the time and peak memory of three jobs: writing the journal lines into a backup,
// restoring 300,000 of them, and moving a company through an archive to another id. The first two
// are set against bare loops that handle the same data without the program's own classes. Jobs
// that change rows work on a copy of the database. Archives go to a temporary folder that vanishes
// at the end.
const Text table = "detalles_de_diario";
// These go into SELECT FIRST, which needs a number, so "all" is a count far above the rows of
// these books.
const Text restored_lines = "300000", all = "2000000000";

// Measures by how much the process's memory grows at its peak.
class PeakMemory {
 public:
  // Writing 5 to clear_refs sets the kernel's peak for this process back to its present size, and
  // only then is the starting point read. The file is unbuffered because it stays open until the
  // constructor ends: a buffered write would arrive after that reading.
  PeakMemory() {
    QFile reset("/proc/self/clear_refs");
    if (reset.open(QFile::WriteOnly | QFile::Unbuffered)) reset.write("5");
    before_ = now();
  }
  int megabytes() const { return (now() - before_) / 1024; }
  void print(const char* name) const { std::printf("%s: %d MB at most\n", name, megabytes()); }

 private:
  // Returns the peak in kilobytes. A line such as "VmHWM:   20480 kB" is split at its spaces, and
  // the second part is the number. Without a readable status file the result is 0.
  static int now() {
    QFile status("/proc/self/status");
    if (!status.open(QFile::ReadOnly)) return 0;
    for (const QByteArray& line : status.readAll().split('\n'))
      if (line.startsWith("VmHWM:")) return line.simplified().split(' ').value(1).toInt();
    return 0;
  }
  int before_ = 0;
};

// Writes a backup with `lines` journal lines, and `others` rows of each other table.
void write(const QString& archive, const Text& lines, const Text& others) {
  // For 300,000 lines the query is "SELECT FIRST 300000 * FROM detalles_de_diario". With "0" for
  // the others, their files hold no rows and the time is that of the journal lines.
  ArchivoDeTablas written(ArchivoDeTablas::Clase::BackupCompleto);
  if (const Fault fault = written.escribir(archive, [&](const Text& each) {
        return "SELECT FIRST " + (each == table ? lines : others) + " * FROM " + each;
      }))
    qFatal("%s", qUtf8Printable(fault.text().text()));
}

// Returns the unpacked file of journal lines, so that the bare compression gets the very bytes the
// program had to compress.
QByteArray table_file(const QString& archive) {
  n_ziplib zip;
  const unsigned number = zip.of_unzopen(archive);
  Text name = table + ".csv";
  QByteArray bytes;
  zip.of_extractblob(number, name, bytes);
  zip.of_unzclose(number);
  return bytes;
}

void measure_writing(const QString& database, const QString& archive) {
  const OpenBooks books(database);
  const Text query = f_query_backup_version2(table);
  const PeakMemory memory;
  const double ours = milliseconds([&] { write(archive, all, "0"); }, 2);
  memory.print("memory to write them");
  const QByteArray bytes = table_file(archive);
  BareFetch bare(database);
  const double fetched = milliseconds([&] { bare.fetch(query.text().toUtf8()); }, 2);
  QByteArray packed;
  const double compressed = milliseconds([&] { n_ziplib().of_compress(bytes, packed); }, 2);
  print_ratio("all journal lines into an archive", ours, fetched + compressed, 1.5);
}

// Restores the lines with the program's classes and then with one prepared insert. Both start from
// an empty table of lines, or the keys would collide.
void measure_reading(const QString& database, const QString& archive) {
  const OpenBooks books(database, OpenBooks::As::Copy);
  Connection& bd = conexionbd.of_bd();
  write(archive, restored_lines, all);
  // The archive has been written by now, so the lines can go. The deletion is committed, and
  // therefore the rollbacks below return to an empty table.
  if (bd.execute_and_commit("DELETE FROM " + table.text())) qFatal("The lines can't be deleted");

  DataStore rows;
  Progress progress("");
  ArchivoDeTablas read(ArchivoDeTablas::Clase::BackupCompleto);
  if (!read.abrir(archive)) qFatal("The archive can't be opened");
  // Reads the tables that come before the journal lines, outside the measured time. The journal
  // lines must be in the list, since finding them is what ends the loop.
  for (auto named = read.tablas().begin(); *named != table; ++named)
    if (read.leer(*named, rows, progress)) qFatal("The archive can't be read");
  const PeakMemory memory;
  const double ours = milliseconds(
      [&] {
        // The lines are read twice, as the printed name says: once to check them and once to
        // restore them.
        if (read.leer(table, rows, progress) || read.leer(table, rows, progress) || rows.insert_all())
          qFatal("The archive can't be read");
      },
      1);
  memory.print("memory to restore 300,000 lines");
  // Takes the restored lines out again, so that the bare inserts can use the same keys.
  bd.rollback();

  // The values are copied out beforehand, so that the bare time holds nothing but the inserts.
  std::vector<std::vector<Value>> values;
  for (int row = 1; row <= rows.row_count(); ++row) {
    values.emplace_back();
    for (const auto& column : rows.definition().columns) values.back().push_back(rows.get(row, column.name));
  }
  const double bare = milliseconds(
      [&] {
        // The seven values are matched by position, so the columns of the definition must have the
        // order of the table.
        Query insert(bd, "INSERT INTO detalles_de_diario VALUES (:a, :b, :c, :d, :e, :f, :g)");
        for (const auto& row : values)
          if (insert.execute(row) != 1) qFatal("A line can't be inserted");
      },
      1);
  bd.rollback();
  print_ratio("300,000 lines checked and restored", ours, bare, 1.5);
}

// Exports the company, and imports it under another id.
void measure_a_company(const QString& database, const QString& archive) {
  const OpenBooks books(database, OpenBooks::As::Copy);
  Connection& bd = conexionbd.of_bd();
  const Text company = bd.select("SELECT FIRST 1 idf_empresa FROM periodos_anuales").value_or("");
  const PeakMemory writing;
  const double written = milliseconds(
      [&] {
        const auto of_the_company = [&](const Text& table) {
          return f_query_exportacion_version_2(company, table);
        };
        if (ArchivoDeTablas(ArchivoDeTablas::Clase::Empresa).escribir(archive, of_the_company))
          qFatal("The company can't be written");
      },
      1);
  std::printf("exporting a company: %.0f s, %d MB at most\n", written / 1000, writing.megabytes());

  // Declared outside the measured function, because its rows are counted afterwards and must still
  // be in memory at the peak.
  EmpresaImportada imported;
  const PeakMemory reading;
  const double read = milliseconds(
      [&] {
        ArchivoDeTablas tables(ArchivoDeTablas::Clase::Empresa);
        if (!tables.abrir(archive) || imported.leer(tables)) qFatal("The company can't be read");
        // The original company is still in this database, so the imported rows need keys of their
        // own.
        imported.renovar_llaves("COPY", [](int, const Text&) {});
        if (imported.seguir_al_registro() || imported.insertar("COPY") || bd.commit())
          qFatal("The company can't be stored");
      },
      1);
  const int lines = imported.tabla(table).row_count();
  // The shift turns megabytes into bytes: 300 MB for 300,000 lines are 1048 bytes a line. It is
  // done in 64 bits because 2048 MB would already overflow an int.
  std::printf("importing it with its %d lines: %.0f s, %d MB at most, %lld bytes a line\n", lines,
              read / 1000, reading.megabytes(), (qint64(reading.megabytes()) << 20) / lines);
}

}  // namespace

void measure_archives(const QString& database) {
  const QTemporaryDir folder;
  measure_writing(database, folder.filePath("all.K2B"));
  measure_reading(database, folder.filePath("some.K2B"));
  measure_a_company(database, folder.filePath("company.KC2"));
}
