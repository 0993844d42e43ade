// Adds up the sales of a day.
#include "reports/tax/ventas_por_dia.h"

#include <optional>

#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

// Expects the documents in the order of the book: by day and series, ignoring case.
void reunir_ventas_por_dia(DataStore& documentos, DataStore& libro) {
  struct Documento {
    Date fecha;
    Text serie, numero;
  };
  // Holds the document of the previous row, whose number will end the range. It's empty before the
  // first row, so an empty input adds no line.
  std::optional<Documento> anterior;
  // Completes the last line of `libro`. A single document 99 of series A gives "A-99 al 99".
  const auto terminar_linea = [&] {
    if (!anterior) return;
    const int ultima = libro.row_count();
    libro.set(ultima, "serie_y_numero",
              libro.get(ultima, "serie_y_numero") + " al " + Value(anterior->numero));
  };
  for (int fila = 1; fila <= documentos.row_count(); ++fila) {
    const Documento documento{documentos.get(fila, "fecha"), upper(documentos.get(fila, "serie")),
                              documentos.get(fila, "numero")};
    // Compares only with the previous row, so documents out of order would split a day into
    // several lines.
    const bool sigue =
        anterior && anterior->fecha.same_as(documento.fecha) && anterior->serie == documento.serie;
    if (!sigue) {
      // Must come before the copy below, because it writes into the last row.
      terminar_linea();
      // The copy brings the first document's amounts, so only later documents are added.
      documentos.copy_rows(fila, fila, libro, libro.row_count() + 1);
      const int linea = libro.row_count();
      libro.set(linea, "razon_social", "VARIOS");
      libro.set(linea, "nit", "VARIOS");
      libro.set(linea, "serie_y_numero", documento.serie + "-" + Value(documento.numero));
    } else {
      for (const char* suma : {"valor", "otros_impuestos", "servicios", "bienes", "exportaciones", "exento",
                               "iva_servicios", "iva_bienes", "documentos"})
        libro.set(libro.row_count(), suma, libro.get(libro.row_count(), suma) + documentos.get(fila, suma));
    }
    anterior = documento;
  }
  // No further document follows to close the final line.
  terminar_linea();
}
