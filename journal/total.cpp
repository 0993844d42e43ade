// The total in the header of the journal editor: what is typed there, and what the user is asked about it.
#include <QScopedValueRollback>
#include <map>

#include "common/codigos_de_documentos.h"
#include "journal/w_documentos_contables.h"
#include "journal/w_iva_de_documento.h"
#include "runtime/values/functions.h"
#include "ui/dialogs/w_mas_o_menos.h"

bool w_documentos_contables::wf_aceptar_valor(const Value& valor) {
  if (ib_distribuyendo) return true;
  if (!total.conocer()) return false;
  dw_1.set(1, "valor", valor);
  if (tipo.get(1, "forma_que_afecta_iva") != forma::SinIva) wf_elegir_columna();
  wf_contabilizar_total();
  return true;
}

// Whoever divides a total that he has just typed isn't asked for one column first, only when he gives up. It
// is booked once he has answered: an export would keep the line of a tax that it never had. Whether it is
// goods or services changes nothing there, nor a tax that he knows better.
void w_documentos_contables::wf_distribuir_valor() {
  const bool es_otro_valor = dw_1.is_typing();
  const QScopedValueRollback distribuyendo(ib_distribuyendo, true);
  const Number neto = neto_de(dw_1);
  if (!total.conocer() || dw_1.accept() < 0) return;
  // Purchases have no exports, only exempt parts.
  const int forma = forma::es_de_compras(tipo.get(1, "forma_que_afecta_iva")) ? -1 : 1;
  const bool lo_distribuyo =
      open_window("w_iva_de_documento", structdef_parametros_iva{&dw_1, dw_1.get(1, "nit"), forma}).text ==
      "1";
  if (!lo_distribuyo && es_otro_valor) wf_elegir_columna();
  if (es_otro_valor || neto_de(dw_1) != neto) wf_contabilizar_total();
}

bool w_documentos_contables::wf_se_puede_retener(const Value& retencion) const {
  const Text objecion = total.objecion_a_retener(retencion);
  if (objecion != "") messagebox("Restricción del sistema", objecion);
  return objecion == "";
}

bool w_documentos_contables::wf_aceptar_retencion(const Value& retencion) {
  if (!wf_se_puede_retener(retencion) || !total.conocer()) return false;
  total.retener(retencion);
  return true;
}

// One column of the VAT books gets all that carries VAT; F2 divides it. The one is proposed where most of the
// document stands, else the last one of its type.
void w_documentos_contables::wf_elegir_columna() {
  static std::map<QString, int> anteriores;  // in all editors
  int& elegida = anteriores.try_emplace(is_documento.text(), 1).first->second;
  if (const int columna = total.columna()) elegida = columna;
  if (!dw_1.get(1, "valor").is_null())
    elegida = Number(
        open_window<w_mas_o_menos>(structdef_parametros_mas_menos{.titulo = "Reportar el total en la columna",
                                                                  .opcion1 = "Bienes",
                                                                  .opcion2 = "Servicios",
                                                                  .opcion3 = "Combustibles",
                                                                  .predeterminado = elegida})
            .text);
  total.llevar_a(elegida);
}

// The withheld tax may have come or gone.
void w_documentos_contables::wf_contabilizar_total() {
  total.calcular();
  wf_acomodar();
}

// The VAT books and the balances of parties and banks follow the total, the ledger its lines.
bool w_documentos_contables::wf_concuerda_con_el_total() {
  if (!wf_se_puede_cambiar() || diferencia(dw_2) != 0) return true;
  const Text otro = total.discrepancia();
  if (otro == "" || lo_quiere_asi("Confirmación",
                                  "El asiento lleva " + otro +
                                      ", al que siguen los libros de IVA y los saldos. ¿Desea salvarlo así?"))
    return true;
  dw_2.take_focus();
  wf_seguir();
  return false;
}
