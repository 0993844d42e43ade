// Adds up the sales of a day.
#include "reports/tax/ventas_por_dia.h"

#include <QRegularExpression>
#include <algorithm>

#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

struct Documento {
  Date fecha;
  Text serie, numero;
  int fila;
};

// Without leading zeros; empty for a number that isn't made of digits alone.
QString cifras(const Text& numero) {
  static const QRegularExpression solo_cifras("^0*([0-9]+)$");
  return solo_cifras.match(numero.text()).captured(1);
}

// By day and series, whatever its letters' case. Numbers made of digits follow each other as numbers do.
std::vector<Documento> en_orden(DataStore& documentos) {
  documentos.set_sort("fecha, upper(serie), numero");
  documentos.sort();
  std::vector<Documento> todos;
  std::vector<QString> numeros;
  for (int fila = 1; fila <= documentos.row_count(); ++fila) {
    todos.push_back({documentos.get(fila, "fecha"), upper(documentos.get(fila, "serie")),
                     documentos.get(fila, "numero"), fila});
    numeros.push_back(cifras(todos.back().numero));
  }
  std::ranges::stable_sort(todos, [&](const Documento& uno, const Documento& otro) {
    if (!uno.fecha.same_as(otro.fecha)) return uno.fecha.date() < otro.fecha.date();
    if (uno.serie != otro.serie) return uno.fila < otro.fila;
    const QString &a = numeros[std::size_t(uno.fila - 1)], &b = numeros[std::size_t(otro.fila - 1)];
    if (a.isEmpty() || b.isEmpty()) return !a.isEmpty() && b.isEmpty();
    return a.size() != b.size() ? a.size() < b.size() : a < b;
  });
  return todos;
}

}  // namespace

void reunir_ventas_por_dia(DataStore& documentos, DataStore& libro) {
  const Documento* anterior = nullptr;
  const auto terminar_linea = [&] {
    if (!anterior) return;
    const int ultima = libro.row_count();
    libro.set(ultima, "serie_y_numero",
              libro.get(ultima, "serie_y_numero") + " al " + Value(anterior->numero));
  };
  const std::vector<Documento> todos = en_orden(documentos);
  for (const Documento& documento : todos) {
    const bool sigue =
        anterior && anterior->fecha.same_as(documento.fecha) && anterior->serie == documento.serie;
    if (!sigue) {
      terminar_linea();
      documentos.copy_rows(documento.fila, documento.fila, libro, libro.row_count() + 1);
      const int linea = libro.row_count();
      libro.set(linea, "razon_social", "VARIOS");
      libro.set(linea, "nit", "VARIOS");
      libro.set(linea, "serie_y_numero", documento.serie + "-" + Value(documento.numero));
    } else {
      for (const char* suma : {"valor", "otros_impuestos", "servicios", "bienes", "exportaciones", "exento",
                               "iva_servicios", "iva_bienes", "documentos"})
        libro.set(libro.row_count(), suma,
                  libro.get(libro.row_count(), suma) + documentos.get(documento.fila, suma));
    }
    anterior = &documento;
  }
  terminar_linea();
}
