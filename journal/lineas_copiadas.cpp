// Copies the lines of another document below a total.
#include "journal/lineas_copiadas.h"

#include <algorithm>

#include "app/conexiones.h"
#include "journal/descripcion.h"
#include "journal/modelo.h"
#include "runtime/values/functions.h"

namespace {

// What an invoice or a receipt books in the debit stands in the credit of its credit note or of a payment.
bool son_opuestos(const DocumentoContable& uno, const DocumentoContable& otro) {
  return uno.forma() != otro.forma() ||
         (!uno.del_tipo("cuenta_docto").is_null() && !otro.del_tipo("cuenta_docto").is_null() &&
          uno.del_tipo("signo_contable") * otro.del_tipo("signo_contable") < 0);
}

// The amounts of an entry or its accounts, by which one sees whether somebody has touched them.
QString contenido(const DataStore& asiento, const char* campo) {
  QString contenido;
  for (int fila = 1; fila <= asiento.row_count(); ++fila)
    if (!asiento.get(fila, "cuenta_contable").is_null())
      contenido +=
          asiento.get(fila, "id_detalle_de_diario").text() + " " + asiento.get(fila, campo).text() + "\n";
  return contenido;
}

}  // namespace

std::vector<int> LineasCopiadas::por_reemplazar() const {
  const bool son_todas = siguen() && copia_.cuentas == contenido(lineas_, "cuenta_contable");
  std::vector<int> filas;
  for (int fila = 1; del_total_.hay() && fila <= lineas_.row_count(); ++fila)
    if (!lineas_.get(fila, "cuenta_contable").is_null() && (son_todas || del_total_.cede(fila)))
      filas.push_back(fila);
  return filas;
}

// Beside lines of the user the template says what it would say alone: he knows which of both is right.
void LineasCopiadas::aplicar_plantilla(const Modelo& modelo, const AsientoDelTotal& total) {
  const Text descripcion = del_total_.hay() ? total.nueva.descripcion : null;
  lineas_.remove(por_reemplazar());
  if (lineas_.find_where("not isnull(cuenta_contable)") == 0) return copiar(modelo, total, descripcion);
  DataStore suyas("dw_detalle_de_diario");
  suyas.set_transaction(conexionbd.of_bd());
  LineasDelTotal de_su_total(suyas);
  LineasCopiadas(documento_, suyas, de_su_total).copiar(modelo, total, descripcion);
  if (const int ultima = lineas_.row_count(); espera_cuenta(lineas_, ultima)) lineas_.remove(ultima);
  const int del_usuario = lineas_.row_count();
  std::vector<int> gastos;
  for (int suya = 1; suya <= suyas.row_count(); ++suya) {
    const Monto::Papel papel = de_su_total.papel_de(suya);
    bool esta = false;  // the total and a tax where the entry has kept its own, or the same on their account
    for (int fila = 1; fila <= del_usuario; ++fila) {
      const bool es_su_cuenta = lineas_.get(fila, "cuenta_contable") == suyas.get(suya, "cuenta_contable");
      esta |= papel == Monto::Complemento
                  ? es_su_cuenta
                  : del_total_.papel_de(fila) == papel ||
                        (es_su_cuenta && lineas_.get(fila, "cantidad") == suyas.get(suya, "cantidad"));
    }
    if (esta) continue;
    suyas.copy_rows(suya, suya, lineas_, 0);
    if (papel == Monto::Complemento) gastos.push_back(lineas_.row_count());
  }
  // A single expense gives way to what the user has typed beside it, as that of the type does.
  if (gastos.size() == 1) {
    const Value cantidad = lineas_.get(gastos.front(), "cantidad"), queda = cantidad - diferencia(lineas_);
    if (cantidad * queda > 0 && abs(queda) < abs(cantidad)) poner_cantidad(lineas_, gastos.front(), queda);
  }
  olvidar();
  del_total_.olvidar();
}

void LineasCopiadas::copiar(const Modelo& modelo, const AsientoDelTotal& total, const Text& descripcion) {
  const bool toman_su_lugar = !del_total_.hay();
  const int lado = son_opuestos(documento_, modelo.documento) ? -1 : 1;
  const Descripciones del_otro(modelo.encabezado), del_nuevo(documento_.encabezado);
  Copia copia;
  copia.valor = modelo.documento.cantidad("valor");
  copia.es_todo = lineas_.find_where("not isnull(cuenta_contable)") == 0;
  copia.cuadra = diferencia(lineas_) == 0;
  for (int fila = 1; fila <= modelo.lineas.row_count(); ++fila) {
    const int nueva = linea_libre(lineas_, total.nueva);
    const Text suya = modelo.lineas.get(fila, "descripcion");
    const Value cantidad = lado * modelo.lineas.get(fila, "cantidad");
    poner_cuenta(lineas_, nueva, modelo.cuenta_en(total.montos, fila));
    lineas_.set(nueva, "descripcion", coalesce(descripcion, del_nuevo.de_la_linea(suya, del_otro)));
    lineas_.set(nueva, "descripcion_larga", modelo.lineas.get(fila, "descripcion_larga"));
    poner_cantidad(lineas_, nueva, cantidad);
    copia.lineas[lineas_.get(nueva, "id_detalle_de_diario").text()] = cantidad;
  }
  if (toman_su_lugar) copia.montos = modelo.montos_en(total.montos);
  for (Monto& monto : copia.montos) monto.cantidad = lado * monto.cantidad;
  repartir(copia, toman_su_lugar, total);
  copia_ = copia.es_todo ? copia : Copia();
  if (copia.es_todo) recordar();
}

void LineasCopiadas::repartir(Copia& copia, bool toman_su_lugar, const AsientoDelTotal& total) {
  const Number valor = documento_.cantidad("valor");
  const bool falta_un_total = copia.valor == 0 || (valor == 0 && copia.cantidades.isEmpty());
  const auto en_proporcion = [&](const Value& cantidad) {
    return falta_un_total ? cantidad : round(cantidad * valor / copia.valor, 2);
  };
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (const auto suya = copia.lineas.find(lineas_.get(fila, "id_detalle_de_diario").text());
        suya != copia.lineas.end())
      poner_cantidad(lineas_, fila, en_proporcion(suya->second));
  if (toman_su_lugar) del_total_.olvidar();
  if (toman_su_lugar && valor != 0) {
    std::vector<Monto> montos = copia.montos;
    for (Monto& monto : montos) monto.cantidad = en_proporcion(monto.cantidad);
    del_total_.recordar(montos);
    auto complemento = copia.lineas.extract(del_total_.linea_del_complemento().text());
    del_total_.contabilizar(total.montos, total.nueva);
    if (complemento) {
      complemento.key() = del_total_.linea_del_complemento().text();
      copia.lineas.insert(std::move(complemento));
    }
  }
  // Each may lack a cent, and what the model's taxes were rounded by has grown.
  const Value centavos = int(copia.lineas.size()), crecidos = en_proporcion(centavos);
  const Number caben = crecidos > centavos ? crecidos : centavos;
  if (copia.cuadra) del_total_.redondear(caben);
  if (!copia.es_todo || diferencia(lineas_) == 0) return;
  del_total_.repartir_lo_que_sobra();
  del_total_.redondear(caben);
}

bool LineasCopiadas::siguen() const {
  return copia_.es_todo && copia_.cantidades == contenido(lineas_, "cantidad");
}

void LineasCopiadas::seguir(const AsientoDelTotal& total) {
  repartir(copia_, true, total);
  recordar();
}

// With the taxes that the model lacked.
void LineasCopiadas::recordar() {
  for (int fila = 1; fila <= lineas_.row_count(); ++fila)
    if (!lineas_.get(fila, "cuenta_contable").is_null())
      copia_.lineas.try_emplace(lineas_.get(fila, "id_detalle_de_diario").text(), 0);
  copia_.cantidades = contenido(lineas_, "cantidad");
  copia_.cuentas = contenido(lineas_, "cuenta_contable");
}
