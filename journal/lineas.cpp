// Adds lines, and puts amounts into them.
#include "journal/lineas.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/llaves.h"
#include "common/cuentas.h"
#include "common/messagebox.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

// The last line while it has neither account nor amount, else a new one.
int linea_libre(DataStore& lineas, const LineaNueva& nueva) {
  const int ultima = lineas.row_count();
  const bool esta_libre = ultima > 0 && is_new(lineas.status(ultima)) &&
                          lineas.get(ultima, "cuenta_contable").is_null() &&
                          coalesce(lineas.get(ultima, "cantidad"), 0) == 0;
  return esta_libre ? ultima : agregar_linea(lineas, nueva);
}

void llevar_a_su_linea(DataStore& lineas, const Monto& monto, const Text& cuenta, const LineaNueva& nueva) {
  int fila = lineas.find("cuenta_contable", monto.cuenta_contable);
  if (fila == 0) {
    if (monto.cantidad == 0 || cuenta == "") return;
    fila = linea_libre(lineas, nueva);
    poner_cuenta(lineas, fila, monto.cuenta_contable, cuenta);
    lineas.set(fila, "descripcion", nueva.descripcion);
  }
  poner_cantidad(lineas, fila, monto.cantidad);
}

}  // namespace

int agregar_linea(DataStore& lineas, const LineaNueva& nueva) {
  const int fila = lineas.insert();
  lineas.set(fila, "id_detalle_de_diario", f_crea_llave());
  lineas.set(fila, "idf_documento_contable", nueva.idf_documento_contable);
  lineas.set(fila, "descripcion", nueva.descripcion);
  lineas.set(fila, "marca_de_tiempo", nueva.marca_de_tiempo);
  lineas.set_status(fila, RowStatus::New);
  return fila;
}

void poner_cuenta(DataStore& lineas, int fila, const Text& cuenta_contable, const Text& cuenta) {
  lineas.set(fila, "cuenta_contable", cuenta_contable);
  lineas.set(fila, "cuenta", cuenta);
}

void poner_cantidad(DataStore& lineas, int fila, const Number& cantidad) {
  const Value redondeada = round(cantidad, 2);
  lineas.set(fila, "cantidad", redondeada);
  lineas.set(fila, "debe", redondeada > 0 ? redondeada : null);
  lineas.set(fila, "haber", redondeada <= 0 ? -redondeada : null);
}

Number diferencia(const DataStore& lineas) {
  return lineas.row_count() > 0 ? lineas.get(1, "por_aplicar_cargos") : Value(0);
}

bool llevar_a_sus_lineas(DataStore& lineas, const std::vector<Monto>& montos, const Text& complemento,
                         const LineaNueva& nueva) {
  // All codes come first: without one of the amounts the complement would take what isn't its own.
  std::vector<Text> cuentas;
  const auto se_lee = [&](const Text& cuenta_contable) {
    cuentas.push_back(f_cuenta(cuenta_contable));
    return !conexionbd.of_bd().fault();
  };
  if (!se_lee(complemento) ||
      !std::ranges::all_of(montos, [&](const Monto& monto) { return se_lee(monto.cuenta_contable); })) {
    messagebox("Error", conexionbd.of_bd().sqlerrtext());
    return false;
  }

  for (std::size_t i = 0; i < montos.size(); ++i) llevar_a_su_linea(lineas, montos[i], cuentas[i + 1], nueva);
  if (complemento.is_null()) return true;
  const int fila = lineas.find("cuenta_contable", complemento);
  const Number ya_tiene = fila > 0 ? coalesce(lineas.get(fila, "cantidad"), 0) : Value(0);
  llevar_a_su_linea(lineas, {complemento, ya_tiene - diferencia(lineas)}, cuentas.front(), nueva);
  return true;
}
