// Copies the lines of another document below a total.
#include "journal/modelo.h"

#include <numeric>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "journal/descripcion.h"
#include "journal/total_de_documento.h"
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

bool Modelo::leer(const Text& id) {
  for (DataStore* lista : {&encabezado, &lineas, &tipo}) lista->set_transaction(conexionbd.of_bd());
  if (encabezado.retrieve(id) < 0 || lineas.retrieve(id) < 0 ||
      tipo.retrieve(documento.get("idf_documento"), documento.get("idf_periodo_mensual"),
                    documento.get("nit"), null) < 0)
    return false;
  if (documento.get("estado_del_documento") != estado::Reversion) return true;
  for (const char* importe : importes_de_documento) documento.set(importe, -documento.get(importe));
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    lineas.set(fila, "cantidad", -lineas.get(fila, "cantidad"));
  return true;
}

bool Modelo::sirve_para(const DocumentoContable& otro) const {
  const Text factura = otro.es_de_compras() ? forma::CompraFactura : forma::VentaFactura;
  return documento.forma() == otro.forma() || (otro.es_nota_de_credito() && documento.forma() == factura);
}

std::vector<int> Modelo::las_que_faltan(const DataStore& asiento) const {
  std::vector<int> faltan;
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Text cuenta = lineas.get(fila, "idf_cuenta_contable");
    if (asiento.find("cuenta_contable", cuenta) == 0 && lineas.find("idf_cuenta_contable", cuenta) == fila)
      faltan.push_back(fila);
  }
  return faltan;
}

void TotalDeDocumento::copiar(const Modelo& modelo) {
  std::vector<int> todas(modelo.lineas.row_count());
  std::iota(todas.begin(), todas.end(), 1);
  copiar(modelo, todas, null);
}

void TotalDeDocumento::aplicar_plantilla(const Modelo& modelo) {
  if (!lineas_.hay()) return copiar(modelo, modelo.las_que_faltan(asiento_), null);
  if (es_la_copia())
    while (asiento_.row_count() > 0) asiento_.remove(1);
  else
    lineas_.quitar();
  const int del_usuario = asiento_.row_count() - espera_cuenta(asiento_, asiento_.row_count());
  const std::vector<int> filas = modelo.las_que_faltan(asiento_);
  copiar(modelo, filas, componer_descripcion(documento_.encabezado));
  if (del_usuario == 0) return;
  lineas_.repartir_lo_que_sobra(del_usuario + 1);
  lineas_.redondear(int(filas.size()));
}

// Tried on a copy: a line that only looks like one of the total's is taken for it, too.
bool TotalDeDocumento::la_plantilla_quita_lineas(const Modelo& modelo) const {
  const Text descripcion = linea_nueva().descripcion;
  DataStore despues("dw_detalle_de_diario");
  despues.set_transaction(conexionbd.of_bd());
  asiento_.copy_rows(1, asiento_.row_count(), despues, 0);
  TotalDeDocumento(*this, despues).aplicar_plantilla(modelo);
  const auto sigue = [&](int fila) {
    for (const int otra : despues.find_all("cuenta_contable", asiento_.get(fila, "cuenta_contable")))
      if (despues.get(otra, "cantidad").same_as(asiento_.get(fila, "cantidad")) &&
          despues.get(otra, "descripcion").same_as(asiento_.get(fila, "descripcion")))
        return true;
    return false;
  };
  for (int fila = 1; fila <= asiento_.row_count(); ++fila)
    if (!asiento_.get(fila, "cuenta_contable").is_null() && !lineas_.la_ha_escrito(fila, descripcion) &&
        !sigue(fila))
      return true;
  return false;
}

// They carry their own descriptions, or all the one given.
void TotalDeDocumento::copiar(const Modelo& modelo, const std::vector<int>& filas, const Text& descripcion) {
  const bool toman_su_lugar = !lineas_.hay();
  const int lado = son_opuestos(documento_, modelo.documento) ? -1 : 1;
  const Descripciones del_otro(modelo.encabezado), del_nuevo(documento_.encabezado);
  Copia copia;
  copia.valor = modelo.documento.cantidad("valor");
  copia.es_todo = asiento_.find_where("not isnull(cuenta_contable)") == 0;
  copia.cuadra = diferencia(asiento_) == 0 && filas.back() == modelo.lineas.row_count();
  for (const int fila : filas) {
    const int nueva = linea_libre(asiento_, linea_nueva());
    const Text suya = modelo.lineas.get(fila, "descripcion");
    const Value cantidad = lado * modelo.lineas.get(fila, "cantidad");
    poner_cuenta(asiento_, nueva,
                 {modelo.lineas.get(fila, "idf_cuenta_contable"), modelo.lineas.get(fila, "cuenta"),
                  modelo.lineas.get(fila, "nombre_de_cuenta")});
    asiento_.set(nueva, "descripcion", coalesce(descripcion, del_nuevo.de_la_linea(suya, del_otro)));
    asiento_.set(nueva, "descripcion_larga", modelo.lineas.get(fila, "descripcion_larga"));
    poner_cantidad(asiento_, nueva, cantidad);
    copia.lineas[asiento_.get(nueva, "id_detalle_de_diario").text()] = cantidad;
  }
  if (toman_su_lugar) {
    std::vector<Monto> montos = montos_de(modelo.documento, tasas_de(modelo.documento));
    for (Monto& monto : montos) monto.cantidad = lado * monto.cantidad;
    copia.montos = lineas_.adoptar(montos, montos_de(documento_, tasas_));
  }
  repartir(copia, toman_su_lugar);
  copia_.reset();
  if (!copia.es_todo) return;
  copia_ = std::make_shared<Copia>(std::move(copia));
  recordar_la_copia();
}

// Amounts grow as the total does. What is copied without one of the totals stays as it is.
void TotalDeDocumento::repartir(Copia& copia, bool toman_su_lugar) {
  const Number valor = documento_.cantidad("valor");
  const bool falta_un_total = copia.valor == 0 || (valor == 0 && copia.asiento.isEmpty());
  const auto en_proporcion = [&](const Value& cantidad) {
    return falta_un_total ? cantidad : round(cantidad * valor / copia.valor, 2);
  };
  for (int fila = 1; fila <= asiento_.row_count(); ++fila)
    if (const auto suya = copia.lineas.find(asiento_.get(fila, "id_detalle_de_diario").text());
        suya != copia.lineas.end())
      poner_cantidad(asiento_, fila, en_proporcion(suya->second));
  if (toman_su_lugar) lineas_.olvidar();
  if (toman_su_lugar && valor != 0) {
    std::vector<Monto> montos = copia.montos;
    for (Monto& monto : montos) monto.cantidad = en_proporcion(monto.cantidad);
    lineas_.recordar(montos);
    auto complemento = copia.lineas.extract(lineas_.linea_del_complemento().text());
    lineas_.contabilizar(montos_de(documento_, tasas_), linea_nueva());
    if (complemento) {
      complemento.key() = lineas_.linea_del_complemento().text();
      copia.lineas.insert(std::move(complemento));
    }
  }
  // Each may lack a cent, and what the model's taxes were rounded by has grown.
  const Value centavos = int(copia.lineas.size()), crecidos = en_proporcion(centavos);
  const Number caben = crecidos > centavos ? crecidos : centavos;
  if (copia.cuadra) lineas_.redondear(caben);
  if (!copia.cuadra || !copia.es_todo || diferencia(asiento_) == 0) return;
  lineas_.repartir_lo_que_sobra();
  lineas_.redondear(caben);
}

bool TotalDeDocumento::sigue_la_copia() const {
  return copia_ && copia_->asiento == contenido(asiento_, "cantidad");
}

bool TotalDeDocumento::es_la_copia() const {
  return sigue_la_copia() && copia_->cuentas == contenido(asiento_, "cuenta_contable");
}

// With the taxes that the model lacked.
void TotalDeDocumento::recordar_la_copia() {
  for (int fila = 1; fila <= asiento_.row_count(); ++fila)
    if (!asiento_.get(fila, "cuenta_contable").is_null())
      copia_->lineas.try_emplace(asiento_.get(fila, "id_detalle_de_diario").text(), 0);
  copia_->asiento = contenido(asiento_, "cantidad");
  copia_->cuentas = contenido(asiento_, "cuenta_contable");
}
