// Lines after those of another document: of one that the user chooses, or of the template of the NIT.
#include <numeric>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "journal/descripcion.h"
#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_documentos_contables.h"

// The document whose lines are copied, its type, and the rates of its party.
struct w_documentos_contables::Modelo {
  DataStore documento{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  Tasas tasas;
};

namespace {

// The first row of every account that the document lacks.
std::vector<int> las_que_faltan(const DataStore& modelo, const DataStore& lineas) {
  std::vector<int> faltan;
  for (int fila = 1; fila <= modelo.row_count(); ++fila) {
    const Text cuenta = modelo.get(fila, "idf_cuenta_contable");
    if (lineas.find("cuenta_contable", cuenta) == 0 && modelo.find("idf_cuenta_contable", cuenta) == fila)
      faltan.push_back(fila);
  }
  return faltan;
}

// Whether both are purchases, sales, or neither: then the lines of one serve the other.
bool son_de_lo_mismo(const DataStore& tipo, const DataStore& otro) {
  const Text forma = tipo.get(1, "forma_que_afecta_iva"), otra = otro.get(1, "forma_que_afecta_iva");
  return forma::es_de_compras(forma) == forma::es_de_compras(otra) &&
         forma::es_de_ventas(forma) == forma::es_de_ventas(otra);
}

// A credit note books on the other side what an invoice does.
bool son_opuestos(const DataStore& tipo, const DataStore& otro) {
  return son_de_lo_mismo(tipo, otro) && !tipo.get(1, "cuenta_docto").is_null() &&
         !otro.get(1, "cuenta_docto").is_null() &&
         tipo.get(1, "signo_contable") * otro.get(1, "signo_contable") < 0;
}

// Reads a NIT's template, null when it has none; false after a message when nobody knows.
bool leer_plantilla(const Text& id_empresa, const Text& nit, Text& plantilla) {
  Connection& bd = conexionbd.of_bd();
  plantilla = null;
  bd.select("SELECT idf_documento_contable FROM empresas_cyp WHERE idf_empresa = :empresa AND idf_nit = :nit",
            id_empresa, nit)
      .into(plantilla);
  if (!bd.fault()) return true;
  messagebox("Error", bd.sqlerrtext());
  return false;
}

}  // namespace

bool w_documentos_contables::wf_leer_modelo(const Text& as_id, Modelo& modelo) const {
  for (DataStore* lista : {&modelo.documento, &modelo.lineas, &modelo.tipo})
    lista->set_transaction(conexionbd.of_bd());
  return modelo.documento.retrieve(as_id) >= 0 && modelo.lineas.retrieve(as_id) >= 0 &&
         modelo.tipo.retrieve(modelo.documento.get(1, "idf_documento"), null, null) >= 0 &&
         total.leer_tasas(coalesce(modelo.documento.get(1, "nit"), ""), modelo.tasas);
}

// Amounts grow as the total does; without one of the totals they stay as they are. Where the total has no
// lines, these become its own and follow it, unless they are of another kind of business. They carry their
// own descriptions, or all the one given.
void w_documentos_contables::wf_copiar_lineas(const Modelo& modelo, const std::vector<int>& filas,
                                              const Text& descripcion) {
  const Number valor = coalesce(dw_1.get(1, "valor"), 0),
               del_modelo = coalesce(modelo.documento.get(1, "valor"), 0);
  const auto en_proporcion = [&](const Value& cantidad) {
    return valor == 0 || del_modelo == 0 ? cantidad : round(cantidad * valor / del_modelo, 2);
  };
  const Text compuesta = componer_descripcion(modelo.documento);
  const bool toman_su_lugar = !total.lineas.hay(), cuadraba = diferencia(dw_2) == 0;
  const int lado = son_opuestos(tipo, modelo.tipo) ? -1 : 1;
  for (const int fila : filas) {
    const int nueva = linea_libre(dw_2, wf_linea_nueva());
    const Text suya = modelo.lineas.get(fila, "descripcion");
    poner_cuenta(dw_2, nueva,
                 {modelo.lineas.get(fila, "idf_cuenta_contable"), modelo.lineas.get(fila, "cuenta"),
                  modelo.lineas.get(fila, "nombre_de_cuenta")});
    dw_2.set(nueva, "descripcion",
             coalesce(descripcion, suya == compuesta ? componer_descripcion(dw_1) : suya));
    dw_2.set(nueva, "descripcion_larga", modelo.lineas.get(fila, "descripcion_larga"));
    poner_cantidad(dw_2, nueva, lado * en_proporcion(modelo.lineas.get(fila, "cantidad")));
  }
  if (toman_su_lugar) total.lineas.olvidar();
  if (toman_su_lugar && valor != 0 && son_de_lo_mismo(tipo, modelo.tipo)) {
    std::vector<Monto> montos = contabilizar(tipo, modelo.documento, modelo.tasas);
    for (Monto& monto : montos) monto.cantidad = en_proporcion(monto.cantidad);
    total.lineas.recordar(montos);
    total.contabilizar();
  }
  // Each may lack a cent, and what the model's taxes were rounded by has grown.
  const Value centavos = int(filas.size()), crecidos = en_proporcion(centavos);
  if (cuadraba && filas.back() == modelo.lineas.row_count())
    total.lineas.redondear(crecidos > centavos ? crecidos : centavos);
  wf_seguir();
}

void w_documentos_contables::ue_copiar() {
  if (dw_1.row_count() == 0 || !wf_aceptar() || !wf_exigir_que_se_pueda_cambiar()) return;
  const Text elegido = open_window<ws_documentos_contables_1tipo>(is_documento).text;
  Modelo modelo;
  if (elegido == "" || !total.conocer() || !wf_leer_modelo(elegido, modelo) || modelo.lineas.row_count() == 0)
    return;
  // Beside what the total has written, all would be booked twice.
  const int respuesta =
      total.lineas.hay()
          ? messagebox("Confirmación", "El asiento ya tiene líneas. ¿Desea que las copiadas tomen su lugar?",
                       icon::Question, button::SiNoCancelar)
          : 2;
  if (respuesta == 3) return;
  while (respuesta == 1 && dw_2.row_count() > 0) dw_2.remove(1);
  std::vector<int> todas(modelo.lineas.row_count());
  std::iota(todas.begin(), todas.end(), 1);
  wf_copiar_lineas(modelo, todas);
}

void w_documentos_contables::ue_plantilla_aplicar() {
  if (dw_1.row_count() == 0 || !wf_aceptar() || !wf_exigir_que_se_pueda_cambiar()) return;
  const Text nit = coalesce(dw_1.get(1, "nit"), "");
  if (nit == "")
    return void(
        messagebox("Alerta", "No puedo aplicar plantilla para documentos cuando no se ha ingresado el NIT"));
  Text plantilla;
  if (!leer_plantilla(empresa.id(), nit, plantilla)) return;
  if (plantilla.is_null())
    return void(messagebox("Mensaje", "No encuentro plantilla para el NIT [" + nit + "]"));
  Modelo modelo;
  if (!total.conocer() || !wf_leer_modelo(plantilla, modelo)) return;
  if (modelo.lineas.row_count() == 0)
    return void(messagebox("Alerta", "El documento plantilla no tiene detalles"));
  if (las_que_faltan(modelo.lineas, dw_2).empty())
    return void(messagebox("Mensaje", "El asiento ya tiene todas las cuentas de la plantilla."));
  if (messagebox("Confirmación", "Sobre aplicar la plantilla. ¿Está seguro que desea hacerlo?",
                 icon::Question, button::SiNo, 2) != 1)
    return;
  // What the total has written, the template knows better.
  const Text descripcion = total.lineas.hay() ? componer_descripcion(dw_1) : Text(null);
  total.lineas.quitar();
  wf_copiar_lineas(modelo, las_que_faltan(modelo.lineas, dw_2), descripcion);
}

// Committed at once: a save that fails later has nothing to do with it.
void w_documentos_contables::ue_plantilla_guardar() {
  if (dw_1.row_count() == 0 || !wf_aceptar() || !empresa.exigir_que_sea_la_actual()) return;
  const Text nit = coalesce(dw_1.get(1, "nit"), "");
  if (!wf_esta_grabado())
    return void(messagebox("Mensaje",
                           "No puedo guardar este documento como plantilla porque no ha sido grabado aún"));
  if (nit == "")
    return void(messagebox("Mensaje", "No puedo guardar este documento como plantilla porque no tiene NIT"));
  Text anterior;
  if (!leer_plantilla(empresa.id(), nit, anterior)) return;
  const bool ya_tiene = !anterior.is_null();
  if (ya_tiene &&
      messagebox("Alerta",
                 "Ha solicitado mantener este documento como plantilla, pero ya tiene otro definido. ¿Está "
                 "seguro que este documento se convertirá en la plantilla de [" +
                     nit + "]",
                 icon::Question, button::SiNo, 2) != 1)
    return;
  const Fault fallo = conexionalternabd.of_bd().execute_and_commit(
      "UPDATE OR INSERT INTO empresas_cyp (idf_empresa, idf_nit, idf_documento_contable) "
      "VALUES (:empresa, :nit, :documento)",
      empresa.id(), nit, dw_1.get(1, "id_documento_contable"));
  if (fallo)
    messagebox("Alerta", "No pude cambiar la plantilla. El error es " + fallo.text());
  else if (ya_tiene)
    messagebox("Alerta", "He cambiado la plantilla para el NIT [" + nit + "]");
  else
    messagebox("Alerta", "He creado una plantilla en base a este documento para el NIT [" + nit + "] ");
}
