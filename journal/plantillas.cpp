// Copies the lines of another document: of one that the user chooses, or of the template of the document's
// NIT.
#include <algorithm>

#include "app/conexiones.h"
#include "common/documentos.h"
#include "journal/w_documentos_contables.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_documentos_contables.h"

namespace {

// Reads the key of the document that is a NIT's template, null if there is none. Returns false, after a
// message, if it can't be read.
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

// If the model has its total on another account than the document's type names, asks whether the copy keeps
// this account: a user may have chosen it, or the type may have named it then. If the entry already has a
// line on one of the two accounts, the total goes there without a question.
void elegir_la_cuenta_del_total(Modelo& modelo, const char* que_se_copia, const DocumentoContable& documento,
                                const DataStore& lineas) {
  const int fila = modelo.total_en_otra_cuenta(documento);
  const auto hay = [&](const Text& cuenta) { return lineas.find("cuenta_contable", cuenta) > 0; };
  if (fila == 0 || hay(modelo.lineas.get(fila, "cuenta_contable"))) return;
  const Text otra = "\"" + modelo.lineas.get(fila, "nombre_de_cuenta") + "\"";
  modelo.conserva_la_cuenta_del_total =
      !hay(documento.del_tipo("cuenta_docto")) &&
      messagebox({.titulo = "Confirmación",
                  .mensaje = que_se_copia + (" lleva su total en " + otra) +
                             ", y este tipo de documento en \"" + documento.del_tipo("nombre_docto") +
                             "\". ¿Desea que quede en " + otra + "?",
                  .simbolo = icon::Question,
                  .botones = button::SiNo,
                  .de_escape = 1,
                  .es_previsible = false}) == 1;
}

void avisar_de_la_retencion(const Modelo& modelo) {
  if (!modelo.retuvo_de_otra_manera()) return;
  messagebox(
      {.titulo = "Mensaje",
       .mensaje = "El documento copiado tiene " + string(modelo.documento.get("retencion_isr"), "#,##0.00") +
                  " de ISR retenido, que su tipo de documento ya no contabiliza de la misma manera. "
                  "Revise las líneas copiadas: ese impuesto puede estar entre ellas, o restado del total.",
       .es_previsible = false});
}

}  // namespace

void w_documentos_contables::ue_copiar() {
  if (!wf_exigir_documento() || !wf_aceptar() || !wf_exigir_que_se_pueda_cambiar()) return;
  const Text elegido = open_window<ws_documentos_contables_1tipo>(is_documento).text;
  const auto modelo = std::make_shared<Modelo>();
  if (elegido == "" || !total.leer(elegido, *modelo)) return;
  if (modelo->lineas.row_count() == 0)
    return void(messagebox("Mensaje", "El documento elegido no tiene líneas que copiar."));
  const int respuesta =
      total.hay_otras_lineas()
          ? messagebox("Confirmación",
                       "El asiento ya tiene líneas. ¿Desea que las copiadas tomen su lugar?\r\n\r\n"
                       "Se copian de: " +
                           documento_en_palabras(elegido),
                       icon::Question, button::SiNoCancelar)
          : 1;
  if (respuesta != 1 && respuesta != 2) return;
  while (respuesta == 1 && dw_2.row_count() > 0) dw_2.remove(1);
  elegir_la_cuenta_del_total(*modelo, "El documento copiado", documento, dw_2);
  total.copiar(modelo);
  avisar_de_la_retencion(*modelo);
  wf_seguir();
}

void w_documentos_contables::ue_plantilla_aplicar() {
  if (!wf_exigir_documento() || !wf_aceptar() || !wf_exigir_que_se_pueda_cambiar()) return;
  const Text nit = coalesce(dw_1.get(1, "nit"), "");
  if (nit == "")
    return void(messagebox(
        "Alerta",
        "No puedo aplicar plantilla para documentos cuando no se ha ingresado el NIT. Escríbalo antes."));
  Text plantilla;
  if (!leer_plantilla(empresa.id(), nit, plantilla)) return;
  if (plantilla.is_null())
    return void(messagebox("Mensaje", "No encuentro plantilla para el NIT [" + nit +
                                          "]. Shift+F7 guarda como plantilla un documento suyo ya salvado."));
  const auto modelo = std::make_shared<Modelo>();
  if (!total.leer(plantilla, *modelo, true)) return;
  if (!modelo->documento.existe())
    return void(messagebox("Mensaje", "El documento que era la plantilla del NIT [" + nit +
                                          "] fue eliminado. Shift+F7 toma otro en su lugar."));
  // A template for another kind of document isn't applied: with that of an invoice, for example, a receipt
  // would book the sale again.
  if (!modelo->sirve_para(documento))
    return void(messagebox("Restricción del sistema", "La plantilla del NIT [" + nit +
                                                          "] es para documentos de otra clase: \"" +
                                                          modelo->documento.del_tipo("nombre") + "\"."));
  if (modelo->lineas.row_count() == 0)
    return void(messagebox("Alerta", "El documento plantilla no tiene detalles"));
  if (total.tiene_las_cuentas_de(*modelo))
    return void(messagebox("Mensaje", "El asiento ya tiene todas las cuentas de la plantilla."));
  const std::vector<int> reemplazables = total.filas_reemplazables(*modelo);
  if (!std::ranges::all_of(reemplazables, [this](int fila) { return total.la_escribio_ahora(fila); }) &&
      messagebox("Confirmación",
                 "Sobre aplicar la plantilla. ¿Está seguro que desea hacerlo?\r\n\r\n" +
                     documento_en_palabras(plantilla),
                 icon::Question, button::SiNo, 2) != 1)
    return;
  dw_2.remove(reemplazables);
  if (!total.lleva_su_total()) elegir_la_cuenta_del_total(*modelo, "La plantilla", documento, dw_2);
  total.copiar(modelo);
  avisar_de_la_retencion(*modelo);
  wf_seguir();
}

// Commits the template at once, through the second connection, because it has nothing to do with a later
// save, which may fail.
void w_documentos_contables::ue_plantilla_guardar() {
  if (!wf_exigir_documento() || !wf_aceptar() || !empresa.exigir_que_sea_la_actual()) return;
  const Text nit = coalesce(dw_1.get(1, "nit"), "");
  if (!documento.esta_guardado())
    return void(
        messagebox("Mensaje",
                   "No puedo guardar este documento como plantilla porque no ha sido grabado aún. F11 lo "
                   "salva."));
  if (nit == "")
    return void(messagebox("Mensaje", "No puedo guardar este documento como plantilla porque no tiene NIT"));
  Text anterior;
  if (!leer_plantilla(empresa.id(), nit, anterior)) return;
  if (anterior == dw_1.get(1, "id_documento_contable"))
    return void(messagebox("Mensaje", "Este documento ya es la plantilla del NIT [" + nit + "]."));
  const Text la_de_ahora = documento_en_palabras(anterior);  // "" if the old template was deleted
  const bool ya_tiene = la_de_ahora != "";
  if (ya_tiene &&
      messagebox("Alerta",
                 "Ha solicitado mantener este documento como plantilla, pero ya tiene otro definido. ¿Está "
                 "seguro que este documento se convertirá en la plantilla de [" +
                     nit + "]?\r\n\r\nLa de ahora es " + la_de_ahora,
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
