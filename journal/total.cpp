// The total in the header of the journal editor: its columns in the VAT books, its taxes and its lines.
#include <QScopedValueRollback>
#include <map>

#include "app/conexiones.h"
#include "common/documentos.h"
#include "journal/w_documentos_contables.h"
#include "journal/w_iva_de_documento.h"
#include "runtime/values/functions.h"
#include "ui/dialogs/w_mas_o_menos.h"

Number w_documentos_contables::wf_lo_que_va_aparte() const {
  Number aparte;
  for (const char* campo : {"otros_impuestos", "importaciones", "exportaciones"})
    aparte += coalesce(dw_1.get(1, campo), 0);
  return aparte;
}

// The type as it is by now, with the rates of the month and of a party. Only what one buys depends on him.
bool w_documentos_contables::wf_leer_tipo(const Text& nit, DataStore& leido, Tasas& tasas) const {
  const Text forma = tipo.get(1, "forma_que_afecta_iva");
  // Its arguments stand in the order in which the query names them. A retrieval would ask more than once.
  const Connection::Selection fila = conexionbd.of_bd().select(
      tipo.definition().select, is_id_periodo_mensual, es_de_ventas(forma) ? Text(null) : nit, is_documento);
  if (wf_fallo_la_consulta()) return false;
  if (fila.values().empty()) {
    messagebox("Error", "El tipo de documento ya no existe.");
    return false;
  }
  leido.set_transaction(conexionbd.of_bd());
  tipo.copy_rows(1, 1, leido, 0);
  for (std::size_t i = 0; i < fila.values().size(); ++i)
    leido.set(1, tipo.definition().columns[i].name, fila.values()[i]);
  if (leido.get(1, "forma_que_afecta_iva") != "0")
    tasas = {leido.get(1, "tasa_de_iva"), leido.get(1, "tasa_de_retencion"),
             leido.get(1, "pequeno_contribuyente") == "S"};
  return true;
}

bool w_documentos_contables::wf_leer_tasas(const Text& nit, Tasas& tasas) const {
  DataStore leido("d_tipo_de_documento");
  return tipo.get(1, "forma_que_afecta_iva") == "0" || wf_leer_tipo(nit, leido, tasas);
}

bool w_documentos_contables::wf_conocer_el_total(Tasas& tasas) {
  if (!wf_leer_tasas(coalesce(dw_1.get(1, "nit"), ""), tasas)) return false;
  del_total.recordar(contabilizar(tipo, dw_1, tasas));
  return true;
}

// ---- what changes it

bool w_documentos_contables::wf_aceptar_valor(const Value& valor) {
  Tasas tasas;
  if (ib_distribuyendo) return true;
  if (!wf_conocer_el_total(tasas)) return false;
  dw_1.set(1, "valor", valor);
  if (tipo.get(1, "forma_que_afecta_iva") != "0") wf_elegir_columna();
  wf_contabilizar_total(tasas);
  return true;
}

// Whoever divides a total that he has just typed isn't asked for one column first, only when he gives up. It
// is booked once he has answered: an export would keep the line of a tax that it never had. Whether it is
// goods or services changes nothing there, nor a tax that he knows better.
void w_documentos_contables::wf_distribuir_valor() {
  const bool es_otro_valor = dw_1.is_typing();
  const QScopedValueRollback distribuyendo(ib_distribuyendo, true);
  const Number neto = neto_de(dw_1);
  Tasas tasas;
  if (!wf_conocer_el_total(tasas) || dw_1.accept() < 0) return;
  // Purchases have no exports, only exempt parts.
  const int forma = es_de_compras(tipo.get(1, "forma_que_afecta_iva")) ? -1 : 1;
  const bool lo_distribuyo =
      open_window("w_iva_de_documento", structdef_parametros_iva{&dw_1, dw_1.get(1, "nit"), forma}).text ==
      "1";
  if (!lo_distribuyo && es_otro_valor) wf_elegir_columna();
  if (es_otro_valor || neto_de(dw_1) != neto) wf_contabilizar_total(tasas);
}

// What a stored document withholds was right when it was entered.
bool w_documentos_contables::wf_se_puede_retener(const Value& retencion) const {
  const bool es_la_guardada = wf_esta_grabado() && retencion.same_as(dw_1.original(1, "retencion_isr"));
  Text motivo = "";
  if (!se_retiene(tipo) && !es_la_guardada && coalesce(retencion, 0) != 0)
    motivo =
        "Este tipo de documento no tiene cuenta para el ISR retenido. Se le pone en Configuración > Tipos de "
        "documentos, y vale para los documentos que se empiecen después.";
  else if (!alcanza(coalesce(dw_1.get(1, "valor"), 0), coalesce(retencion, 0)))
    motivo = "El ISR retenido no puede ser mayor que el total del documento.";
  if (motivo != "") messagebox("Restricción del sistema", motivo);
  return motivo == "";
}

// The user knows it better; his entry follows.
bool w_documentos_contables::wf_aceptar_retencion(const Value& retencion) {
  Tasas tasas;
  if (!wf_se_puede_retener(retencion) || !wf_conocer_el_total(tasas)) return false;
  dw_1.set(1, "retencion_isr", retencion);
  tasas_del_total = tasas;
  wf_contabilizar(tasas);
  return true;
}

// One column of the VAT books gets all that carries VAT; F2 divides it. The one is proposed where most of the
// document stands, else the last one of its type.
void w_documentos_contables::wf_elegir_columna() {
  static constexpr const char* columnas[] = {"bienes", "servicios", "combustibles"};
  static std::map<QString, int> anteriores;  // in all editors
  int& elegida = anteriores.try_emplace(is_documento.text(), 1).first->second;
  Number mayor;
  for (int i = 0; i < 3; ++i)
    if (const Number parte = abs(dw_1.get(1, columnas[i])); parte > mayor) {
      mayor = parte;
      elegida = i + 1;
    }
  const Value valor = dw_1.get(1, "valor");
  if (!valor.is_null())
    elegida = Number(
        open_window<w_mas_o_menos>(structdef_parametros_mas_menos{.titulo = "Reportar el total en la columna",
                                                                  .opcion1 = "Bienes",
                                                                  .opcion2 = "Servicios",
                                                                  .opcion3 = "Combustibles",
                                                                  .predeterminado = elegida})
            .text);
  const Number resto = lo_que_queda(coalesce(valor, 0), wf_lo_que_va_aparte());
  for (int i = 0; i < 3; ++i) dw_1.set(1, columnas[i], i + 1 == elegida ? Value(resto) : Value(0));
}

// ---- its lines

void w_documentos_contables::wf_contabilizar_total(const Tasas& tasas) {
  dw_1.set(1, "retencion_isr", retencion_de(tipo, dw_1, tasas));
  tasas_del_total = tasas;
  wf_acomodar();  // it may have come or gone
  wf_contabilizar(tasas);
}

void w_documentos_contables::wf_contabilizar(const Tasas& tasas) {
  if (dw_1.get(1, "valor").is_null()) return;  // the lines of an emptied one wait for another
  del_total.contabilizar(contabilizar(tipo, dw_1, tasas), wf_linea_del_total());
}

LineaNueva w_documentos_contables::wf_linea_del_total() const {
  LineaNueva nueva = wf_linea_nueva();
  nueva.descripcion = wf_crear_descripcion(dw_1);
  return nueva;
}

// What the entry books otherwise than the total says, "" for nothing.
Text w_documentos_contables::wf_comparar_con_el_total(const Tasas& tasas) {
  // Those of an emptied one have stayed.
  if (dw_1.get(1, "valor").is_null() && del_total.hay())
    return string(dw_2.get(1, "suma_debe"), "#,##0.00") + " y su total 0.00";
  bool hay_cambios = dw_2.deleted_count() > 0 || !dw_1.get(1, "nit").same_as(dw_1.original(1, "nit"));
  for (const char* importe : importes_de_documento)
    hay_cambios |= !dw_1.get(1, importe).same_as(dw_1.original(1, importe));
  for (int fila = 1; fila <= dw_2.row_count(); ++fila)
    hay_cambios |= dw_2.status(fila) == RowStatus::NewModified ||
                   !dw_2.get(fila, "cantidad").same_as(dw_2.original(fila, "cantidad"));
  const bool es_de_banco = !tipo.get(1, "cuenta_bancaria").is_null();
  if (!hay_cambios || (tipo.get(1, "forma_que_afecta_iva") == "0" && !es_de_banco)) return "";
  const std::vector<Monto> montos = contabilizar(tipo, dw_1, tasas);
  del_total.recordar(montos);
  return del_total.discrepancia(montos, es_de_banco);
}

// The VAT books and the balances of parties and banks follow the total, the ledger its lines.
bool w_documentos_contables::wf_concuerda_con_el_total(const Tasas& tasas) {
  if (!wf_se_puede_cambiar() || diferencia(dw_2) != 0) return true;
  const Text otro = wf_comparar_con_el_total(tasas);
  if (otro == "" || lo_quiere_asi("Confirmación",
                                  "El asiento lleva " + otro +
                                      ", al que siguen los libros de IVA y los saldos. ¿Desea salvarlo así?"))
    return true;
  dw_2.take_focus();
  wf_seguir();
  return false;
}
