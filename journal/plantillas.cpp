// Lines after those of another document: of one that the user chooses, or of the template of the NIT.
#include <algorithm>
#include <numeric>

#include "app/conexiones.h"
#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_documentos_contables.h"

namespace {

// An amount of the model grows as its total does. Without one of the totals it stays as it is.
Value en_proporcion(const Value& cantidad, const Value& total, const Value& del_modelo) {
  return coalesce(total, 0) == 0 || coalesce(del_modelo, 0) == 0 ? cantidad : cantidad * total / del_modelo;
}

Value suma(const DataStore& modelo, const std::vector<int>& filas) {
  Number suma;
  for (const int fila : filas) suma += coalesce(modelo.get(fila, "cantidad"), 0);
  return suma;
}

// The first row of every account that the document lacks. One line of it may be about to go.
std::vector<int> las_que_faltan(const DataStore& modelo, const DataStore& lineas, int menos) {
  std::vector<int> faltan;
  for (int fila = 1; fila <= modelo.row_count(); ++fila) {
    const Text cuenta = modelo.get(fila, "idf_cuenta_contable");
    const int ya_esta = lineas.find("cuenta_contable", cuenta);
    if ((ya_esta == 0 || ya_esta == menos) && modelo.find("idf_cuenta_contable", cuenta) == fila)
      faltan.push_back(fila);
  }
  return faltan;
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

// Of a line that they take the place of, they share the amount and carry the description; otherwise they keep
// their proportion to the total. Shares may leave some cents over: where the document balanced before, the
// last line takes them.
void w_documentos_contables::wf_copiar_lineas(const DataStore& modelo, const std::vector<int>& filas,
                                              int en_lugar_de) {
  if (filas.empty()) return;
  const Number antes = diferencia(dw_2);
  const bool toman_un_lugar = en_lugar_de > 0;
  const Value total = toman_un_lugar ? dw_2.get(en_lugar_de, "cantidad") : dw_1.get(1, "valor");
  const Value del_modelo = toman_un_lugar ? suma(modelo, filas) : modelo.get(1, "valor");
  for (const int fila : filas) {
    const int nueva = agregar_linea(dw_2, wf_linea_nueva());
    poner_cuenta(dw_2, nueva, modelo.get(fila, "idf_cuenta_contable"), modelo.get(fila, "cuenta"));
    dw_2.set(nueva, "descripcion",
             toman_un_lugar ? dw_2.get(en_lugar_de, "descripcion") : modelo.get(fila, "descripcion"));
    dw_2.set(nueva, "descripcion_larga", modelo.get(fila, "descripcion_larga"));
    poner_cantidad(dw_2, nueva, en_proporcion(modelo.get(fila, "cantidad"), total, del_modelo));
  }
  if (toman_un_lugar) dw_2.remove(en_lugar_de);

  const int ultima = dw_2.row_count();
  const Number sobra = diferencia(dw_2) - antes;
  const bool son_centavos = sobra != 0 && abs(sobra) * 100 <= int(filas.size());
  if (son_centavos && (toman_un_lugar || (antes == 0 && filas.back() == modelo.row_count())))
    poner_cantidad(dw_2, ultima, dw_2.get(ultima, "cantidad") - sobra);
  dw_2.set_row(ultima);
  dw_2.scroll_to_row(ultima);
  wf_seguir();  // else the next account would take the place of the last one
}

void w_documentos_contables::ue_copiar() {
  if (dw_1.row_count() == 0 || !wf_aceptar() || !wf_exigir_que_se_pueda_cambiar()) return;
  const Text elegido = open_window<ws_documentos_contables_1tipo>(is_documento).text;
  if (elegido == "") return;
  DataStore modelo("d_copia_de_detalles_contables");
  modelo.set_transaction(conexionbd.of_bd());
  std::vector<int> todas(std::max(0, modelo.retrieve(elegido)));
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
  DataStore modelo("d_copia_de_detalles_contables");
  modelo.set_transaction(conexionbd.of_bd());
  const int filas = modelo.retrieve(plantilla);
  if (filas == 0) messagebox("Alerta", "El documento plantilla no tiene detalles");
  if (filas < 1 || messagebox("Confirmación", "Sobre aplicar la plantilla. ¿Está seguro que desea hacerlo?",
                              icon::Question, button::SiNo, 2) != 1)
    return;
  // What the type books on its account for the rest, the template knows better.
  const Text complemento = tipo.get(1, "cuenta_complemento");
  int resto = complemento.is_null() ? 0 : dw_2.find("cuenta_contable", complemento);
  if (suma(modelo, las_que_faltan(modelo, dw_2, resto)) == 0) resto = 0;  // nothing takes its place
  wf_copiar_lineas(modelo, las_que_faltan(modelo, dw_2, resto), resto);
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
