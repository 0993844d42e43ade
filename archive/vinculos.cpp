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

bool la_nombran(const Text& tabla) {
  return std::ranges::any_of(tablas, [&](const Tabla& una) {
    return std::ranges::any_of(
        una.referencias, [&](const Tabla::Referencia& referencia) { return tabla == referencia.tabla; });
  });
}

std::vector<int> sin_pareja(const DataStore& filas, const Name& columna, const QSet<QString>& llaves) {
  std::vector<int> solas;
  for (int fila = 1; fila <= filas.row_count(); ++fila)
    if (const Value llave = filas.get(fila, columna); !llave.is_null() && !llaves.contains(llave.text()))
      solas.push_back(fila);
  return solas;
}

// By what the user knows a row; none of a row that isn't there.
QString nombre(const DataStore& filas, int fila) {
  QStringList nombre;
  for (const auto& [columna, antes] :
       {std::pair{"nombre", ""}, {"secuencia_mes_fiscal", "documento "}, {"serie", ""}, {"numero", ""}})
    if (fila > 0 && filas.definition().column_index(columna) >= 0)
      if (const QString dato = filas.get(fila, columna).text(); !dato.isEmpty()) nombre += antes + dato;
  return nombre.join(u' ');
}

}  // namespace

Fault Vinculos::ordenar(const Text& tabla, DataStore& filas) {
  std::map<Text, Text> reglas;
  if (Fault fallo = leer_reglas(tabla, reglas)) return fallo;
  for (const auto& [columna, nombrada] : descripcion(tabla).referencias) {
    const Text otra = nombrada;
    const int indice = filas.definition().column_index(columna);
    if (indice < 0) continue;  // the first version hadn't got it
    // An empty text names no row. Only a customer's NIT may be empty, and his documents name him all the
    // same.
    if (!filas.definition().columns[std::size_t(indice)].key && otra != "clientes_y_proveedores")
      for (const int fila : filas.find_all(columna, "")) filas.set(fila, columna, null);
    const auto regla = reglas.find(columna);
    if (regla == reglas.end() || (de_una_empresa_ && otra == "empresas"))
      continue;  // all becomes the new one's

    const std::vector<int> solas =
        sin_pareja(filas, columna, llaves_.contains(otra) ? llaves_.at(otra) : QSet<QString>());
    if (!solas.empty() && !llaves_.contains(otra))
      return "El archivo está incompleto: le falta la tabla " + otra;
    if (regla->second == "SET NULL")
      for (const int fila : solas) filas.set(fila, columna, null);
    else if (regla->second == "CASCADE")
      filas.remove(solas);
    else if (!solas.empty())
      return decir(tabla, filas, solas, otra);
  }
  QSet<QString>& llaves = llaves_[tabla];
  llaves.clear();
  if (la_nombran(tabla))
    for (int fila = 1; fila <= filas.row_count(); ++fila)
      llaves.insert(filas.get(fila, descripcion(tabla).llave).text());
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
  if (solas.size() > caben) texto += QString("\r\n\r\n(y otros %1)").arg(solas.size() - caben);
  return texto;
}

// From the company down: "Comercial El Roble", "Mayo de 2024", "documento 7 A 123".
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
  for (std::size_t i = 0; i < cuales.size(); ++i)
    if (const QString suyo = nombre(filas, cuales[i]); !suyo.isEmpty()) lugares[i] += suyo;
  return lugares;
}
