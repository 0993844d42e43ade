// Lines after those of another document: of one that the user chooses, or of the template of the NIT.
#include "app/conexiones.h"
#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_documentos_contables.h"

namespace {

// By how much its amounts grow or shrink. A document without a total gives and takes them as they are.
Value factor(const Number& total, const Number& del_modelo) {
  return coalesce(total, 0) == 0 || coalesce(del_modelo, 0) == 0 ? Value(1) : total / del_modelo;
}

// Reads a NIT's template, null when it has none; false after a message when nobody knows.
bool leer_plantilla(const Text& id_empresa, const Text& nit, Text& plantilla) {
  Connection& bd = conexionbd.of_bd();
  plantilla = null;
  bd.select("SELECT idf_documento_contable FROM empresas_cyp WHERE idf_empresa = :empresa AND idf_nit = :nit",
            id_empresa, nit)
      .into(plantilla);
  if (bd.sqlcode() >= 0) return true;
  messagebox("Error", bd.sqlerrtext());
  return false;
}

}  // namespace

// Shares of a total may leave some cents over: where the document balanced before, the last line takes them.
void w_documentos_contables::wf_copiar_lineas(const DataStore& modelo, Repetidas repetidas) {
  const Value por = factor(dw_1.get(1, "valor"), modelo.get(1, "valor"));
  const bool cuadraba = diferencia(dw_2) == 0;
  int agregadas = 0, ultima = 0;
  for (int fila = 1; fila <= modelo.row_count(); ++fila) {
    const Text cuenta = modelo.get(fila, "idf_cuenta_contable");
    ultima = 0;
    if (repetidas == Repetidas::Omitir && dw_2.find("cuenta_contable", cuenta) > 0) continue;
    ultima = agregar_linea(dw_2, wf_linea_nueva());
    ++agregadas;
    poner_cuenta(dw_2, ultima, cuenta, modelo.get(fila, "cuenta"));
    for (const char* texto : {"descripcion", "descripcion_larga"})
      dw_2.set(ultima, texto, modelo.get(fila, texto));
    poner_cantidad(dw_2, ultima, modelo.get(fila, "cantidad") * por);
  }
  if (ultima == 0) return;
  const Number sobra = diferencia(dw_2);
  if (cuadraba && sobra != 0 && abs(sobra) * 100 <= agregadas)
    poner_cantidad(dw_2, ultima, dw_2.get(ultima, "cantidad") - sobra);
  dw_2.set_row(ultima);
  dw_2.scroll_to_row(ultima);
}

void w_documentos_contables::ue_copiar() {
  if (dw_1.row_count() == 0 || !wf_aceptar() || !wf_exigir_que_se_pueda_cambiar()) return;
  const Text elegido = open_window<ws_documentos_contables_1tipo>(is_documento).text;
  if (elegido == "") return;
  DataStore modelo("d_copia_de_detalles_contables");
  modelo.set_transaction(conexionbd.of_bd());
  if (modelo.retrieve(elegido) > 0) wf_copiar_lineas(modelo, Repetidas::Agregar);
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
  if (filas > 0 && messagebox("Confirmación", "Sobre aplicar la plantilla. ¿Está seguro que desea hacerlo?",
                              icon::Question, button::SiNo, 2) == 1)
    wf_copiar_lineas(modelo, Repetidas::Omitir);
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
