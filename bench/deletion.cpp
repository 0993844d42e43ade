// Benchmark for deleting a company with all its books, compared with plain statements on another copy.
#include <QFile>

#include "app/conexiones.h"
#include "bench/measure.h"
#include "bench/measures.h"
#include "bench/open_books.h"
#include "catalogs/companies/eliminar_empresa.h"

namespace {

// The parentheses are part of the text, so it can directly follow IN. Whoever uses it must bind
// :company.
constexpr const char* months =
    "(SELECT m.id_periodo_mensual FROM periodos_mensuales m JOIN periodos_anuales a "
    "ON a.id_periodo_anual = m.idf_periodo_anual WHERE a.idf_empresa = :company)";

// Deletes the company with one statement for each table.
bool delete_plainly(Connection& bd, const Text& company) {
  const QString of_months = QString(" WHERE idf_periodo_mensual IN ") + months;
  const QString of_company = " WHERE idf_empresa = :company";
  // The order matters, because the subqueries read tables that are deleted later: lines are found
  // through their documents, documents through the months, and months through the years. If the
  // months went first, the statements for documents and balances would match nothing and leave
  // their rows behind.
  const QString statements[] = {
      "detalles_de_diario WHERE idf_documento_contable IN (SELECT id_documento_contable "
      "FROM documentos_contables" +
          of_months + ")",
      "documentos_contables" + of_months,
      "documentos" + of_company,
      "saldos_mensuales" + of_months,
      "cuentasbancarias" + of_company,
      "cuentas_contables" + of_company,
      QString("periodos_mensuales WHERE id_periodo_mensual IN ") + months,
      "periodos_anuales" + of_company,
      "sucursales" + of_company,
      "empresas WHERE id_empresa = :company",
  };
  // Only a negative result is an error; a table without rows for the company is fine.
  for (const QString& statement : statements)
    if (bd.execute("DELETE FROM " + statement, company) < 0) return false;
  return !bd.commit();
}

// Measures `work` on a temporary copy of the books.
template <class Work>
double milliseconds_on_copy(const QString& database, Work&& work) {
  const OpenBooks books(database, OpenBooks::As::Copy);
  Connection& bd = conexionbd.of_bd();
  const Text company = bd.select("SELECT id_empresa FROM empresas").value_or("");
  bool done = false;
  const double time = milliseconds([&] { done = work(bd, company); }, 1);
  // A deletion that failed early would look fast, so it ends the program instead of giving a time.
  if (!done) qFatal("%s", qUtf8Printable(bd.sqlerrtext().text()));
  return time;
}

}  // namespace

void measure_deletion(const QString& database) {
  const double bare = milliseconds_on_copy(database, delete_plainly);
  // The commit is inside the measured work, as it is in delete_plainly, so both times include it.
  // Each side gets its own copy, since the first deletion leaves nothing for a second.
  const double ours = milliseconds_on_copy(database, [](Connection& bd, const Text& company) {
    return !eliminar_datos_de_empresa(company) && !bd.commit();
  });
  print_ratio("deleting a company with 500,000 documents", ours, bare, 1);
}
