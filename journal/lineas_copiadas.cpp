// Writes the lines that an entry gets from a model, and finds them again when the total changes.
#include "journal/lineas_copiadas.h"

#include "runtime/values/functions.h"

void LineasCopiadas::empezar(std::shared_ptr<const Modelo> modelo) {
  modelo_ = std::move(modelo);
  copiadas_.clear();
}

void LineasCopiadas::poner(const std::vector<LineaCopiada>& copia, const LineaNueva& nueva) {
  copiadas_.resize(copia.size());
  // New lines are added at the end of the entry. So the lines that follow a new one in the copy are moved to
  // the end, too, to keep the order.
  bool hay_nuevas = false;
  for (std::size_t i = 0; i < copia.size(); ++i) {
    auto& [llave, cantidad] = copiadas_[i];
    cantidad = copia[i].cantidad;
    int fila = llave.is_null() ? 0 : lineas_.find("id_detalle_de_diario", llave);
    const bool la_borro_el_usuario = fila == 0 && !llave.is_null();
    if (fila == 0 && cantidad == 0 && (!copia[i].va_sin_importe || la_borro_el_usuario)) continue;
    if (fila == 0) {
      fila = linea_libre(lineas_, nueva);
      llave = lineas_.get(fila, "id_detalle_de_diario");
      poner_cuenta(lineas_, fila, copia[i].cuenta);
      lineas_.set(fila, "descripcion", copia[i].descripcion);
      lineas_.set(fila, "descripcion_larga", copia[i].descripcion_larga);
      hay_nuevas = true;
    } else if (hay_nuevas && is_new(lineas_.status(fila))) {
      llave = pasar_al_final(lineas_, fila);
      fila = lineas_.row_count();
    }
    poner_cantidad(lineas_, fila, cantidad);
    // Clears the credit of 0.00, because Enter would skip the debit of a line with a credit.
    if (cantidad == 0 && copia[i].va_sin_importe) lineas_.set(fila, "haber", null);
  }
}

const Modelo* LineasCopiadas::modelo() const {
  int otras = 0;
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    otras += !lineas_.get(fila, "cuenta_contable").is_null();
  if (otras == 0) return nullptr;
  for (const auto& [llave, cantidad] : copiadas_) {
    const int fila = llave.is_null() ? 0 : lineas_.find("id_detalle_de_diario", llave);
    if (coalesce(lineas_.get(fila, "cantidad"), 0) != cantidad) return nullptr;
    otras -= fila > 0;
  }
  return otras == 0 ? modelo_.get() : nullptr;
}
