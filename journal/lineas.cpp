// Adds lines, and puts amounts into them.
#include "journal/lineas.h"

#include "app/llaves.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

bool espera_cuenta(const DataStore& lineas, int fila) {
  // linea_libre passes row_count(), which is 0 in an empty list; `fila > 0` then makes the answer
  // false.
  return fila > 0 && fila == lineas.row_count() && is_new(lineas.status(fila)) &&
         lineas.get(fila, "cuenta_contable").is_null() && coalesce(lineas.get(fila, "cantidad"), 0) == 0;
}

Text llave_al_final(const DataStore& lineas) {
  return f_crea_llave(lineas.get(lineas.row_count(), "id_detalle_de_diario"));
}

int linea_libre(DataStore& lineas, const LineaNueva& nueva) {
  if (espera_cuenta(lineas, lineas.row_count())) return lineas.row_count();
  // Must come before the insertion: the key is derived from that of the last row, and the new row
  // has none yet.
  const Text llave = llave_al_final(lineas);
  const int fila = lineas.insert();
  lineas.set(fila, "id_detalle_de_diario", llave);
  lineas.set(fila, "idf_documento_contable", nueva.idf_documento_contable);
  lineas.set(fila, "descripcion", nueva.descripcion);
  lineas.set(fila, "marca_de_tiempo", nueva.marca_de_tiempo);
  lineas.set_status(fila, RowStatus::New);
  return fila;
}

Text pasar_al_final(DataStore& lineas, int fila) {
  const Text llave = llave_al_final(lineas);
  // The copy carries the old key until it gets the new one. Removing the original moves the rows
  // below it up, so callers must look up row numbers again.
  lineas.copy_rows(fila, fila, lineas, 0);
  lineas.set(lineas.row_count(), "id_detalle_de_diario", llave);
  lineas.remove(fila);
  return llave;
}

void poner_cuenta(DataStore& lineas, int fila, const Cuenta& cuenta) {
  lineas.set(fila, "cuenta_contable", cuenta.id);
  lineas.set(fila, "cuenta", cuenta.codigo);
  lineas.set(fila, "nombre_de_cuenta", cuenta.nombre);
}

void poner_cantidad(DataStore& lineas, int fila, const Number& cantidad) {
  const Value redondeada = round(cantidad, 2);
  lineas.set(fila, "cantidad", redondeada);
  // The side depends on the rounded amount: 0.004 becomes 0 and is shown as a credit of 0.00, and
  // -25 as a credit of 25.
  lineas.set(fila, "debe", redondeada > 0 ? redondeada : null);
  lineas.set(fila, "haber", redondeada <= 0 ? -redondeada : null);
}

// A difference of 0.05 still agrees, 0.06 doesn't.
bool concuerdan(const Number& una, const Number& otra) { return abs(una - otra) * 100 <= 5; }

Number diferencia(const DataStore& lineas) {
  // An empty list also gives 0, so 0 alone doesn't prove that anything is booked.
  return lineas.row_count() > 0 ? lineas.get(1, "por_aplicar_cargos") : Value(0);
}
