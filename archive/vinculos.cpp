// Checks the references that common/tablas.cpp lists.
#include "archive/vinculos.h"

#include <algorithm>

#include "common/tablas.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// An empty reference refers to no row, so it becomes null. References to parties stay, because a party may
// have the NIT "".
void vaciar_los_que_no_nombran(DataStore& filas, const Tabla::Referencia& referencia) {
  const auto& columnas = filas.definition().columns;
  const bool es_llave = columnas[std::size_t(filas.definition().column_index(referencia.columna))].key;
  if (es_llave || referencia.tabla == Text("clientes_y_proveedores")) return;
  for (const int fila : filas.find_all(referencia.columna, "")) filas.set(fila, referencia.columna, null);
}

std::vector<int> sin_pareja(const DataStore& filas, const Tabla::Referencia& referencia,
                            const QSet<QString>& llaves, bool puede_faltar) {
  std::vector<int> solas;
  for (int fila = 1; fila <= filas.row_count(); ++fila)
    if (const Value llave = filas.get(fila, referencia.columna);
        llave.is_null() ? !puede_faltar : !llaves.contains(llave.text()))
      solas.push_back(fila);
  return solas;
}

QSet<QString> llaves_de(const DataStore& filas, const Text& tabla) {
  QSet<QString> llaves;
  const bool la_nombran = std::ranges::any_of(tablas, [&](const Tabla& una) {
    return std::ranges::any_of(una.referencias, [&](const auto& otra) { return tabla == otra.tabla; });
  });
  const Name llave = descripcion(tabla).llave;
  for (int fila = 1; la_nombran && fila <= filas.row_count(); ++fila)
    llaves.insert(filas.get(fila, llave).text());
  return llaves;
}

QString llave_de(const DataStore& filas, int fila) {
  QString llave;
  for (const Definition::Column& columna : filas.definition().columns)
    if (columna.key) llave += (llave.isEmpty() ? "" : " ") + filas.get(fila, columna.name).text();
  return llave;
}

// Returns the names by which the user knows a row, such as "asiento 7"; none if `fila` is 0.
QStringList nombres(const DataStore& filas, int fila) {
  QStringList nombres;
  for (const auto& [columna, antes] :
       {std::pair{"nombre", ""}, {"secuencia_mes_fiscal", "asiento "}, {"numero", "documento "}})
    if (fila > 0 && filas.definition().column_index(columna) >= 0)
      if (const QString dato = filas.get(fila, columna).text(); !dato.isEmpty()) nombres += antes + dato;
  return nombres;
}

}  // namespace

Fault Vinculos::ordenar(const Text& tabla, DataStore& filas) {
  for (const Tabla::Referencia& referencia : descripcion(tabla).referencias) {
    if (filas.definition().column_index(referencia.columna) < 0) continue;  // version 1 lacked this column
    vaciar_los_que_no_nombran(filas, referencia);
    const bool sera_de_la_nueva = de_una_empresa_ && referencia.tabla == Text("empresas");
    if (referencia.vinculo == Tabla::Suelto || sera_de_la_nueva) continue;
    if (Fault fallo = soltar(tabla, filas, referencia)) return fallo;
  }
  llaves_[tabla] = llaves_de(filas, tabla);
  return {};
}

Fault Vinculos::soltar(const Text& tabla, DataStore& filas, const Tabla::Referencia& referencia) {
  const auto llaves = llaves_.find(referencia.tabla);
  const bool esta = llaves != llaves_.end();
  const bool puede_faltar =
      referencia.vinculo == Tabla::Opcional || (referencia.vinculo == Tabla::Reparable && !de_una_empresa_);
  std::vector<int> solas =
      sin_pareja(filas, referencia, esta ? llaves->second : QSet<QString>(), puede_faltar);
  // Older programs wrote explanations as lines without account and amount; these stay.
  if (tabla == "detalles_de_diario" && referencia.tabla == Text("cuentas_contables"))
    std::erase_if(solas, [&](int linea) {
      return filas.get(linea, referencia.columna).is_null() && coalesce(filas.get(linea, "cantidad"), 0) == 0;
    });
  if (solas.empty()) return {};
  if (!esta) return "El archivo está incompleto: le falta " + la_tabla(referencia.tabla) + ".";
  if (referencia.vinculo == Tabla::Opcional) {
    for (const int fila : solas) filas.set(fila, referencia.columna, null);
    return {};
  }
  std::vector<int> imprescindibles;
  if (referencia.vinculo != Tabla::Parte)
    if (Fault fallo = buscar_imprescindibles(tabla, filas, solas, referencia, imprescindibles)) return fallo;
  if (!imprescindibles.empty())
    return QString("Al archivo le faltan %1 que nombran sus %2:")
               .arg(descripcion(referencia.tabla).titulo, descripcion(tabla).titulo) +
           decir(tabla, filas, imprescindibles, referencia.columna);
  for (const int fila : solas) idas_[tabla].insert(llave_de(filas, fila));
  filas.remove(solas);
  return {};
}

// Finds the rows that can't be removed without losing data. Three kinds of rows can be removed: leftovers of
// a deleted company, lines without an amount, and months of a deleted year that have no documents.
Fault Vinculos::buscar_imprescindibles(const Text& tabla, const DataStore& filas,
                                       const std::vector<int>& solas, const Tabla::Referencia& referencia,
                                       std::vector<int>& imprescindibles) {
  const bool le_pertenecen = &referencia == &descripcion(tabla).referencias.front();
  QSet<QString>& idas = idas_[referencia.tabla];
  for (const int fila : solas) {
    const QString duena = filas.get(fila, referencia.columna).text();
    if (le_pertenecen && referencia.tabla == Text("empresas")) idas.insert(duena);
    // Documents without a month count as leftovers of a deleted company, too: no window shows them, so nobody
    // could correct them.
    if (le_pertenecen && tabla == "documentos_contables" && duena.isEmpty() && !de_una_empresa_) {
      idas.insert(duena);
      idas_["empresas"].insert(duena);
    }
    if (!le_pertenecen || !idas.contains(duena)) imprescindibles.push_back(fila);
  }
  if (tabla == "detalles_de_diario")
    std::erase_if(imprescindibles, [&](int linea) { return coalesce(filas.get(linea, "cantidad"), 0) == 0; });
  if (imprescindibles.empty() || tabla != "periodos_mensuales") return {};
  DataStore documentos;
  if (Fault fallo = leer_("documentos_contables", documentos)) return fallo;
  std::erase_if(imprescindibles, [&](int mes) {
    return documentos.find("idf_periodo_mensual", filas.get(mes, "id_periodo_mensual")) == 0;
  });
  return {};
}

Text Vinculos::empresas_que_faltan() const {
  const auto empresas = idas_.find("empresas"), documentos = idas_.find("documentos_contables");
  if (empresas == idas_.end() || empresas->second.isEmpty()) return "";
  QStringList ids = empresas->second.values();
  ids.sort();
  if (ids.first().isEmpty()) ids.first() = "(sin empresa)";
  return QString(
             "El archivo tiene restos de empresas que ya no existen, y no se van a restaurar: %1.\r\n\r\n"
             "Documentos contables entre ellos: %2")
      .arg(ids.join(", "))
      .arg(documentos == idas_.end() ? 0 : documentos->second.size());
}

Fault Vinculos::revisar_repetidas(const Text& tabla, const DataStore& filas) const {
  std::vector<int> repetidas;
  QSet<QString> vistas;
  for (int fila = 1; fila <= filas.row_count(); ++fila) {
    vistas.insert(llave_de(filas, fila));
    if (vistas.size() + qsizetype(repetidas.size()) < fila) repetidas.push_back(fila);
  }
  if (repetidas.empty()) return {};
  return "El archivo tiene más de una vez los mismos registros en " + la_tabla(tabla) + ":" +
         decir(tabla, filas, repetidas);
}

// Lists the rows, what each one lacks, and what the user can do.
Text Vinculos::decir(const Text& tabla, const DataStore& filas, const std::vector<int>& cuales,
                     const char* columna) const {
  constexpr std::size_t caben = 5;
  const std::vector<int> primeras(cuales.begin(), cuales.begin() + std::min(cuales.size(), caben));
  QString texto;
  std::vector<QStringList> lugares = this->lugares(tabla, filas, primeras);
  for (std::size_t i = 0; i < primeras.size(); ++i) {
    lugares[i] += "registro " + llave_de(filas, primeras[i]);
    if (*columna) {
      const QString falta = filas.get(primeras[i], columna).text();
      lugares[i] += falta.isEmpty() ? "no dice cuál" : "falta " + falta;
    }
    texto += "\r\n\r\n" + lugares[i].join(", ");
  }
  if (cuales.size() == caben + 1) texto += "\r\n\r\n(y otro)";
  if (cuales.size() > caben + 1) texto += QString("\r\n\r\n(y otros %1)").arg(cuales.size() - caben);
  return texto +
         "\r\n\r\nCorríjalo en los libros de donde salió el archivo y hágalo de nuevo, o use uno anterior.";
}

// Describes each row by the rows to which it belongs: "Comercial El Roble", "Mayo de 2024", "asiento 7",
// "documento 123".
std::vector<QStringList> Vinculos::lugares(const Text& tabla, const DataStore& filas,
                                           const std::vector<int>& cuales) const {
  std::vector<QStringList> lugares(cuales.size());
  const std::vector<Tabla::Referencia>& referencias = descripcion(tabla).referencias;
  DataStore duenas;
  if (!referencias.empty() && !leer_(referencias.front().tabla, duenas)) {
    const auto& [columna, otra, vinculo] = referencias.front();
    std::vector<int> suyas;
    for (const int fila : cuales)
      suyas.push_back(duenas.find(descripcion(otra).llave, filas.get(fila, columna)));
    lugares = this->lugares(otra, duenas, suyas);
  }
  for (std::size_t i = 0; i < cuales.size(); ++i) lugares[i] += nombres(filas, cuales[i]);
  return lugares;
}
