// Asks for the total's column in the VAT books, or for its distribution, and has the total booked.
#include "journal/campos_del_total.h"

#include <QScopedValueRollback>
#include <map>

#include "common/messagebox.h"
#include "journal/w_iva_de_documento.h"
#include "runtime/values/functions.h"
#include "ui/dialogs/w_mas_o_menos.h"

bool CamposDelTotal::aceptar_valor(const Value& valor) {
  const Text objecion = objecion_al_signo(documento_, valor);
  if (objecion != "") {
    messagebox("Restricción del sistema", objecion);
    return false;
  }
  if (se_distribuye_) return documento_.set("valor", valor), true;
  return total_.cambiar([&] {
    const std::vector<Name> partes = total_.partes_sin_iva();
    const Value anterior = documento_.get("valor");
    documento_.set("valor", valor);
    return repartir(partes) || (documento_.set("valor", anterior), false);
  });
}

// A credit note already subtracts: with a minus sign it would add to the VAT.
Text objecion_al_signo(const DocumentoContable& documento, const Value& valor) {
  return documento.es_nota_de_credito() && coalesce(valor, 0) < 0
             ? "Una nota de crédito ya resta: su valor se escribe sin el signo menos."
             : "";
}

// Lets the user divide the total in a dialog, and then books it. If it were booked before, an export would
// get a VAT line, which would stay with 0.00.
//
// If the user has just typed the total and cancels the dialog, he chooses a single column instead. If he has
// only moved amounts, for example from goods to services, nothing is booked: the lines wouldn't change, but
// he would be asked about a withheld tax that he has typed.
bool CamposDelTotal::distribuir() {
  const QScopedValueRollback distribuyendo(se_distribuye_, true);
  bool sigue = false;
  total_.cambiar([&] {
    const bool es_otro_valor = encabezado_.is_typing();
    const Number neto = neto_de(documento_);
    const std::vector<Name> partes = total_.partes_sin_iva();
    const Value anterior = documento_.get("valor");
    if (encabezado_.accept() < 0) return false;
    const bool esta_distribuido = distribuir_en_dialogo();
    if (!esta_distribuido && es_otro_valor && (partes.size() > 1 || !repartir(partes)))
      return documento_.set("valor", anterior), false;
    sigue = esta_distribuido || es_otro_valor;
    return es_otro_valor || !documento_.get("valor").same_as(anterior) || neto_de(documento_) != neto;
  });
  return sigue;
}

bool CamposDelTotal::distribuir_en_dialogo() {
  // -1 tells the dialog that "exports" are exempt amounts, because purchases have no exports.
  const int lado = documento_.es_de_compras() ? -1 : 1;
  return open_window("w_iva_de_documento",
                     structdef_parametros_iva{&encabezado_, documento_.get("nit"), lado})
             .text == "1";
}

// Puts a new total into the columns of the VAT books. If the former total was only an import, an export or
// another tax, the new one is, too. If it had several such parts (`partes`), the user divides the new total
// in a dialog. Otherwise he chooses a column. Returns false if he cancels the dialog.
//
// A total that is smaller than its imports, exports and other taxes can't be saved. So it isn't divided, and
// these amounts stay until the user has corrected it.
bool CamposDelTotal::repartir(const std::vector<Name>& partes) {
  const Value valor = documento_.get("valor");
  if (!documento_.lleva_iva()) return true;
  if (partes.empty() || coalesce(valor, 0) == 0) {
    if (total_.cubre_sus_partes()) elegir_columna();
    return true;
  }
  if (partes.size() > 1) return distribuir_en_dialogo();
  documento_.set(partes.front(), valor);
  return true;
}

bool CamposDelTotal::aceptar_retencion(const Value& retencion) {
  const Text objecion = total_.objecion_a_retener(retencion);
  if (objecion != "") messagebox("Restricción del sistema", objecion);
  return objecion == "" && total_.retener(retencion);
}

// Asks for the column of the VAT books that gets the total, less imports, exports and other taxes. For a new
// customer or supplier, the column of the last document of this type is proposed. But fuel isn't, because few
// new suppliers are petrol stations.
void CamposDelTotal::elegir_columna() {
  constexpr int combustibles = 3;
  static std::map<QString, int> anteriores;  // the column last chosen for each type, in any sheet
  int& del_tipo = anteriores.try_emplace(documento_.get("idf_documento").text(), 1).first->second;
  int columna = total_.columna();
  if (columna == 0) columna = del_tipo;
  const bool se_aparta =
      hay_impuesto_de_combustibles() && coalesce(documento_.get("otros_impuestos"), 0) == 0;
  if (!documento_.get("valor").is_null())
    columna = Number(
        open_window<w_mas_o_menos>(
            structdef_parametros_mas_menos{
                .titulo = "Reportar el total en la columna",
                .opcion1 = "Bienes",
                .opcion2 = "Servicios",
                .opcion3 = "Combustibles",
                .predeterminado = columna,
                .nota = se_aparta ? "El impuesto de los combustibles se aparta con F2, en \"Valor\"" : ""})
            .text);
  if (columna != combustibles) del_tipo = columna;
  total_.llevar_a(columna);
}
