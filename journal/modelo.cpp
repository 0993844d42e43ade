// Copies the lines of another document below a total.
#include "journal/modelo.h"

#include <numeric>

#include "app/conexiones.h"
#include "journal/descripcion.h"
#include "journal/total_de_documento.h"
#include "runtime/values/functions.h"

namespace {

// What a receipt books in the debit stands in the credit of a payment.
bool son_opuestos(const DocumentoContable& uno, const DocumentoContable& otro) {
  return !uno.del_tipo("cuenta_docto").is_null() && !otro.del_tipo("cuenta_docto").is_null() &&
         uno.del_tipo("signo_contable") * otro.del_tipo("signo_contable") < 0;
}

}  // namespace

std::vector<int> Modelo::las_que_faltan(const DataStore& asiento) const {
  std::vector<int> faltan;
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Text cuenta = lineas.get(fila, "idf_cuenta_contable");
    if (asiento.find("cuenta_contable", cuenta) == 0 && lineas.find("idf_cuenta_contable", cuenta) == fila)
      faltan.push_back(fila);
  }
  return faltan;
}

bool TotalDeDocumento::leer(const Text& id, Modelo& modelo) {
  for (DataStore* lista : {&modelo.encabezado, &modelo.lineas, &modelo.tipo})
    lista->set_transaction(conexionbd.of_bd());
  if (!conocer() || modelo.encabezado.retrieve(id) < 0 || modelo.lineas.retrieve(id) < 0 ||
      modelo.tipo.retrieve(modelo.documento.get("idf_documento"), null, null) < 0 ||
      !leer_tasas(coalesce(modelo.documento.get("nit"), ""), modelo.tasas))
    return false;
  modelo.ya_hay_otras = lineas_.hay();
  return true;
}

void TotalDeDocumento::copiar(const Modelo& modelo) {
  std::vector<int> todas(modelo.lineas.row_count());
  std::iota(todas.begin(), todas.end(), 1);
  copiar(modelo, todas, null);
}

void TotalDeDocumento::aplicar_plantilla(const Modelo& modelo) {
  const Text descripcion = modelo.ya_hay_otras ? componer_descripcion(documento_.encabezado) : Text(null);
  lineas_.quitar();
  copiar(modelo, modelo.las_que_faltan(asiento_), descripcion);
}

// They carry their own descriptions, or all the one given.
void TotalDeDocumento::copiar(const Modelo& modelo, const std::vector<int>& filas, const Text& descripcion) {
  const Number valor = documento_.cantidad("valor"), del_modelo = modelo.documento.cantidad("valor");
  const auto en_proporcion = [&](const Value& cantidad) {
    return valor == 0 || del_modelo == 0 ? cantidad : round(cantidad * valor / del_modelo, 2);
  };
  const Descripciones del_otro(modelo.encabezado), del_nuevo(documento_.encabezado);
  const bool toman_su_lugar = !lineas_.hay(), cuadraba = diferencia(asiento_) == 0;
  const int lado = son_opuestos(documento_, modelo.documento) ? -1 : 1;
  for (const int fila : filas) {
    const int nueva = linea_libre(asiento_, linea_nueva());
    const Text suya = modelo.lineas.get(fila, "descripcion");
    poner_cuenta(asiento_, nueva,
                 {modelo.lineas.get(fila, "idf_cuenta_contable"), modelo.lineas.get(fila, "cuenta"),
                  modelo.lineas.get(fila, "nombre_de_cuenta")});
    asiento_.set(nueva, "descripcion", coalesce(descripcion, del_nuevo.de_la_linea(suya, del_otro)));
    asiento_.set(nueva, "descripcion_larga", modelo.lineas.get(fila, "descripcion_larga"));
    poner_cantidad(asiento_, nueva, lado * en_proporcion(modelo.lineas.get(fila, "cantidad")));
  }
  if (toman_su_lugar) lineas_.olvidar();
  if (toman_su_lugar && valor != 0) {
    std::vector<Monto> montos = montos_de({modelo.documento.encabezado, documento_.tipo}, modelo.tasas);
    for (Monto& monto : montos) monto.cantidad = en_proporcion(monto.cantidad);
    lineas_.recordar(montos);
    contabilizar();
  }
  // Each may lack a cent, and what the model's taxes were rounded by has grown.
  const Value centavos = int(filas.size()), crecidos = en_proporcion(centavos);
  if (cuadraba && filas.back() == modelo.lineas.row_count())
    lineas_.redondear(crecidos > centavos ? crecidos : centavos);
}
