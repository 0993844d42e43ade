// Benchmark for the store: retrieving, finding, searching, and the memory that rows take.
#include "runtime/datawindow/store.h"

#include <malloc.h>

#include <unordered_map>

#include "bench/bare_fetch.h"
#include "bench/measure.h"
#include "bench/measures.h"

namespace {

// Times a DataStore and compares it with plain counterparts or fixed limits. One connection serves
// all the measurements, but each of them fills a store of its own, so rows left by one can't help
// the next. Retrieval is set beside BareFetch and finding beside a std::unordered_map, both as
// ratios, while searching and access by name are held to milliseconds.
const char* const journal_lines =
    "SELECT dd.id_detalle_de_diario, dd.idf_cuenta_contable, dd.idf_documento_contable, dd.descripcion, "
    "dd.cantidad, "
    "dd.marca_de_tiempo, dc.fecha, dc.numero, dc.valor, dc.secuencia_mes_fiscal "
    "FROM detalles_de_diario dd JOIN documentos_contables dc ON dc.id_documento_contable = "
    "dd.idf_documento_contable";

// glibc counts large blocks that it maps directly in hblkhd, not in uordblks. Without the sum, big
// row buffers would be missing from the result.
std::size_t memory_in_use() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

// The store comes back with a definition and a connection but no rows, so that callers can choose
// whether their retrieve() is part of the measured time.
std::unique_ptr<DataStore> store_of(Connection& bd, const QString& sql) {
  QString fault;
  auto store = std::make_unique<DataStore>();
  store->set_definition(Definition::from_query(bd, sql, &fault));
  store->set_transaction(bd);
  return store;
}

void measure_retrieval(Connection& bd, const QString& database) {
  BareFetch bare(database);
  const auto store = store_of(bd, journal_lines);
  // Starting at 1e9 lets the first run replace the value. Keeping the fastest of three runs
  // filters out disturbances by other processes.
  double ours = 1e9, beside = 1e9;
  std::size_t held = 0, taken = 0;
  for (int run = 0; run < 3; ++run) {
    beside = std::min(beside, milliseconds(
                                  [&] {
                                    held = 0;
                                    for (const auto& column : bare.fetch(journal_lines)) {
                                      // Only the values count here: 8 bytes for a number and the
                                      // bare length for a text, without the overhead of vectors
                                      // and strings.
                                      held += column.numbers.size() * sizeof(qint64);
                                      for (const std::string& text : column.texts) held += text.size();
                                    }
                                  },
                                  1));
    // Rows of the previous run must go before the memory is read. Otherwise they would count in
    // `before`, and `taken` would come out too small.
    store->reset();
    const std::size_t before = memory_in_use();
    ours = std::min(ours, milliseconds([&] { return store->retrieve(); }, 1));
    taken = memory_in_use() - before;
  }
  std::printf("%d lines\n", store->row_count());
  print_ratio("retrieve 1,000,000 journal lines of 10 columns", ours, beside, 1.3);
  std::printf("memory of these lines: %.2fx (at most 2.00x; %zu MB for %zu MB of values)\n",
              double(taken) / double(held), taken >> 20, held >> 20);
  hold("memory of these lines", double(taken) / double(held), 2);
}

void measure_finds(Connection& bd) {
  const auto store =
      store_of(bd, "SELECT FIRST 100000 id_detalle_de_diario, cantidad FROM detalles_de_diario");
  if (store->retrieve() < 0) std::exit(1);
  std::vector<Value> sought;
  std::vector<std::string> keys;
  for (int row = 1; row <= store->row_count(); ++row) {
    // Scatters the keys over the rows: with 100,000 rows, row 1 takes the key of row 7,920 and row
    // 2 that of row 15,839. As 7,919 and 100,000 share no factor, no row is taken twice.
    sought.push_back(store->get((row * 7919LL) % store->row_count() + 1, "id_detalle_de_diario"));
    keys.push_back(sought.back().text().toStdString());
  }
  std::size_t found = 0;
  // Building the map is part of the time, because the store's side also has to build its index.
  const double bare = milliseconds([&] {
    std::unordered_map<std::string, int> rows;
    for (std::size_t i = 0; i < keys.size(); ++i) rows.emplace(keys[i], int(i));
    for (const std::string& key : keys) found += std::size_t(rows.find(key)->second);
  });
  const double ours = milliseconds([&] {
    store->sort();  // so that the next find builds its index anew
    for (const Value& key : sought) found += std::size_t(store->find("id_detalle_de_diario", key));
  });
  // Using the sum keeps the compiler from dropping the lookups as work without effect.
  if (found == 0) std::puts("nothing found");
  print_ratio("100,000 finds by value in 100,000 rows", ours, bare, 5);

  const double by_name = milliseconds([&] {
    for (int row = 1; row <= store->row_count(); ++row)
      store->set(row, "cantidad", store->get(row, "cantidad") + 1);
  });
  print_time("get and set one column by name in 100,000 rows", by_name, 50);
}

void measure_search(Connection& bd) {
  const auto store =
      store_of(bd, "SELECT nit, razon_social, nombre_comercial FROM clientes_y_proveedores ORDER BY nit");
  if (store->retrieve() < 0) std::exit(1);
  const std::vector<Name> columns = {"razon_social", "nombre_comercial", "nit"};
  print_time("the first key in a search box over 50,000 customers",
             milliseconds([&] { store->search(columns, "d"); }, 1), 16);
  // The limit applies to the slowest text, not to the average. Most texts extend the one before,
  // whereas "x" starts a different search.
  double worst = 0;
  for (const char* typed : {"di", "dis", "distribuidora", "distribuidora lop", "distribuidora lópez 9", "x"})
    worst = std::max(worst, milliseconds([&] { store->search(columns, typed); }));
  print_time("one key in a search box over 50,000 customers", worst, 16);
}

}  // namespace

void measure_store(const QString& database) {
  Connection bd;
  if (!bd.open(database, "sysdba", "")) return;
  measure_retrieval(bd, database);
  measure_finds(bd);
  measure_search(bd);
}
