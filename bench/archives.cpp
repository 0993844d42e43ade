// Archives of many lines, written beside the bare fetch and the compression of the same bytes, and read
// beside the bare inserts.
#include <zlib.h>

#include <QFile>
#include <QTemporaryDir>

#include "app/conexiones.h"
#include "archive/archivo_de_tablas.h"
#include "archive/n_ziplib.h"
#include "archive/tablas.h"
#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/progress.h"

namespace {

const Text table = "detalles_de_diario";
constexpr int restored_lines = 300'000;

// What the process holds at most from now on.
class PeakMemory {
 public:
  PeakMemory() {
    QFile reset("/proc/self/clear_refs");
    if (reset.open(QFile::WriteOnly)) reset.write("5");
    before_ = now();
  }
  void print(const char* name) const { std::printf("%s: %d MB at most\n", name, (now() - before_) / 1024); }

 private:
  static int now() {
    QFile status("/proc/self/status");
    if (!status.open(QFile::ReadOnly)) return 0;
    return status.readAll().split('\n').filter("VmHWM:").value(0).simplified().split(' ').value(1).toInt();
  }
  int before_ = 0;
};

void write(const QString& archive, const Text& query) {
  const Text tables[] = {table};
  if (const Fault fault = escribir_tablas(archive, tables, [&](const Text&) { return query; }))
    qFatal("%s", qUtf8Printable(fault.text().text()));
}

QByteArray table_file(const QString& archive) {
  n_ziplib zip;
  const unsigned number = zip.of_unzopen(archive);
  Text name = "";
  QByteArray bytes;
  zip.of_extractblob(number, name, bytes);
  zip.of_unzclose(number);
  return bytes;
}

void measure_writing(const QString& database, const QString& archive) {
  const OpenBooks books(database);
  const Text query = f_query_backup_version2(table);
  const PeakMemory memory;
  const double ours = milliseconds([&] { write(archive, query); }, 2);
  memory.print("memory to write them");
  const QByteArray bytes = table_file(archive);
  BareFetch bare(database);
  const double fetched = milliseconds([&] { bare.fetch(query.text().toUtf8()); }, 2);
  QByteArray packed;
  const double compressed = milliseconds([&] { n_ziplib().of_compress(bytes, packed); }, 2);
  print_ratio("all journal lines into an archive", ours, fetched + compressed, 1.5);
}

void measure_reading(const QString& database, const QString& archive) {
  const OpenBooks books(database, OpenBooks::As::Copy);
  Connection& bd = conexionbd.of_bd();
  write(archive, "SELECT FIRST " + Value(restored_lines) + " * FROM " + table);
  if (bd.execute_and_commit("DELETE FROM " + table.text())) qFatal("The lines can't be deleted");

  DataStore rows;
  const PeakMemory memory;
  const double ours = milliseconds(
      [&] {
        Progress progress("");
        ArchivoDeTablas read(ArchivoDeTablas::Clase::BackupCompleto);
        if (!read.abrir(archive) || read.leer(table, rows, progress) || read.leer(table, rows, progress) ||
            rows.insert_all())
          qFatal("The archive can't be read");
      },
      1);
  memory.print("memory to restore 300,000 lines");
  bd.rollback();

  std::vector<std::vector<Value>> values;
  for (int row = 1; row <= rows.row_count(); ++row) {
    values.emplace_back();
    for (const auto& column : rows.definition().columns) values.back().push_back(rows.get(row, column.name));
  }
  const double bare = milliseconds(
      [&] {
        Query insert(bd, "INSERT INTO detalles_de_diario VALUES (:a, :b, :c, :d, :e, :f, :g)");
        for (const auto& row : values)
          if (insert.execute(row) != 1) qFatal("A line can't be inserted");
      },
      1);
  bd.rollback();
  print_ratio("300,000 lines checked and restored", ours, bare, 1.5);
}

}  // namespace

void measure_archives(const QString& database) {
  const QTemporaryDir folder;
  measure_writing(database, folder.filePath("all.K2B"));
  measure_reading(database, folder.filePath("some.K2B"));
}
