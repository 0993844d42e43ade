// Follows the database's own rules for each reference.
#include "archive/vinculos.h"

#include <algorithm>

#include "app/conexiones.h"
#include "common/tablas.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// What happens to a row when the one is deleted that this column names: "CASCADE", "SET NULL" or a refusal.
// Other columns may name rows that are gone.
Fault leer_reglas(const Text& tabla, std::map<Text, Text>& reglas) {
  Connection& bd = conexionbd.of_bd();
  Text columna, regla;
  for (auto c = bd.cursor(R"(
           SELECT LOWER(TRIM(s.rdb$field_name)), TRIM(r.rdb$delete_rule)
             FROM rdb$relation_constraints c
             JOIN rdb$ref_constraints r  ON r.rdb$constraint_name = c.rdb$constraint_name
             JOIN rdb$index_segments s   ON s.rdb$index_name = c.rdb$index_name
            WHERE c.rdb$relation_name = :tabla)",
                          upper(tabla));
       c.fetch(columna, regla);)
    reglas.emplace(columna, regla);
  return bd.fault();
}

// An empty text names no row. Only a customer's NIT may be empty, and his documents name him all the same.
void vaciar_los_que_no_nombran(DataStore& filas, const Tabla::Referencia& referencia) {
  const auto& columnas = filas.definition().columns;
  const bool es_llave = columnas[std::size_t(filas.definition().column_index(referencia.columna))].key;
  if (es_llave || referencia.tabla == Text("clientes_y_proveedores")) return;
  for (const int fila : filas.find_all(referencia.columna, "")) filas.set(fila, referencia.columna, null);
}

std::vector<int> sin_pareja(const DataStore& filas, const Name& columna, const QSet<QString>& llaves) {
  std::vector<int> solas;
  for (int fila = 1; fila <= filas.row_count(); ++fila)
    if (const Value llave = filas.get(fila, columna); !llave.is_null() && !llaves.contains(llave.text()))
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

// By what the user knows a row; nothing of one that isn't there.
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
  std::map<Text, Text> reglas;
  if (Fault fallo = leer_reglas(tabla, reglas)) return fallo;
  for (const Tabla::Referencia& referencia : descripcion(tabla).referencias) {
    if (filas.definition().column_index(referencia.columna) < 0) continue;  // the first version hadn't got it
    vaciar_los_que_no_nombran(filas, referencia);
    const auto regla = reglas.find(referencia.columna);
    const bool sera_de_la_nueva = de_una_empresa_ && referencia.tabla == Text("empresas");
    if (regla == reglas.end() || sera_de_la_nueva) continue;
    if (Fault fallo = soltar(tabla, filas, referencia, regla->second)) return fallo;
  }
  llaves_[tabla] = llaves_de(filas, tabla);
  return {};
}

Fault Vinculos::soltar(const Text& tabla, DataStore& filas, const Tabla::Referencia& referencia,
                       const Text& regla) const {
  const auto llaves = llaves_.find(referencia.tabla);
  const bool esta = llaves != llaves_.end();
  const std::vector<int> solas =
      sin_pareja(filas, referencia.columna, esta ? llaves->second : QSet<QString>());
  if (solas.empty()) return {};
  if (!esta) return "El archivo está incompleto: le falta " + la_tabla(referencia.tabla) + ".";
  if (regla == "CASCADE") {
    filas.remove(solas);
  } else if (regla == "SET NULL") {
    for (const int fila : solas) filas.set(fila, referencia.columna, null);
  } else {
    return decir(tabla, filas, solas, referencia.tabla);
  }
  return {};
}

Fault Vinculos::decir(const Text& tabla, const DataStore& filas, const std::vector<int>& solas,
                      const Text& otra) const {
  constexpr std::size_t caben = 5;
  const std::vector<int> primeras(solas.begin(), solas.begin() + std::min(solas.size(), caben));
  QString texto = QString("Al archivo le faltan %1 que nombran sus %2:")
                      .arg(descripcion(otra).titulo, descripcion(tabla).titulo);
  std::vector<QStringList> lugares = this->lugares(tabla, filas, primeras);
  for (std::size_t i = 0; i < primeras.size(); ++i) {
    QStringList llave;
    for (const Definition::Column& columna : filas.definition().columns)
      if (columna.key) llave += filas.get(primeras[i], columna.name).text();
    lugares[i] += "registro " + llave.join(u' ');
    texto += "\r\n\r\n" + lugares[i].join(", ");
  }
  if (solas.size() == caben + 1) texto += "\r\n\r\n(y otro)";
  if (solas.size() > caben + 1) texto += QString("\r\n\r\n(y otros %1)").arg(solas.size() - caben);
  return texto;
}

// From the company down: "Comercial El Roble", "Mayo de 2024", "asiento 7", "documento 123".
std::vector<QStringList> Vinculos::lugares(const Text& tabla, const DataStore& filas,
                                           const std::vector<int>& cuales) const {
  std::vector<QStringList> lugares(cuales.size());
  const std::vector<Tabla::Referencia>& referencias = descripcion(tabla).referencias;
  DataStore duenas;
  if (!referencias.empty() && !leer_(referencias.front().tabla, duenas)) {
    const auto& [columna, otra] = referencias.front();
    std::vector<int> suyas;
    for (const int fila : cuales)
      suyas.push_back(duenas.find(descripcion(otra).llave, filas.get(fila, columna)));
    lugares = this->lugares(otra, duenas, suyas);
  }
  for (std::size_t i = 0; i < cuales.size(); ++i) lugares[i] += nombres(filas, cuales[i]);
  return lugares;
}
