// What is wrong with a document that is about to be stored, or so unusual that its user is asked about it.
#include <algorithm>
#include <map>
#include <optional>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "common/mascaras.h"
#include "common/saldos.h"
#include "journal/estado_de_cuenta.h"
#include "journal/fallo_la_consulta.h"
#include "journal/w_ingreso_de_documento.h"
#include "runtime/values/functions.h"

namespace {

// The fields that are empty though the type requires them, or a VAT book that will show the document, which
// is known there by its number. What is locked, or was stored so, may stay.
std::vector<Name> lo_que_falta(const DataWindow& encabezado, const DocumentoContable& documento) {
  const bool ira_al_libro =
      documento.en_libros_de_iva() && !documento.get("nit").is_null() && documento.cantidad("valor") != 0;
  std::vector<Name> faltan;
  for (const DrawingObject& campo : encabezado.definition().objects) {
    const Name requiere = "requiere_" + campo.name;
    const bool hace_falta =
        (campo.name == "numero" && ira_al_libro) ||
        (documento.tipo.definition().column_index(requiere) >= 0 && documento.del_tipo(requiere) == "S");
    if (hace_falta && !encabezado.is_protected(1, campo.name) && documento.get(campo.name).text().isEmpty() &&
        (!documento.esta_guardado() || !documento.original(campo.name).text().isEmpty()))
      faltan.push_back(campo.name);
  }
  return faltan;
}

// The VAT books need the party and the total. Whatever else is missing may not exist: it stands in `faltan`.
bool tiene_lo_indispensable(DataWindow& encabezado, const DocumentoContable& documento,
                            std::vector<Name>& faltan) {
  if (lo_que_falta(encabezado, documento).empty()) return true;
  DataStore tipo("d_tipo_de_documento");  // it may have been corrected since the document was opened
  if (!leer_tipo(tipo, documento.get("idf_documento"))) return false;
  const DocumentoContable de_ahora{encabezado, tipo};
  faltan = lo_que_falta(encabezado, de_ahora);
  const bool lleva_iva = de_ahora.lleva_iva();
  const auto sin_falta = std::ranges::find_if(
      faltan, [&](const Name& campo) { return lleva_iva && (campo == "nit" || campo == "valor"); });
  if (sin_falta == faltan.end()) return true;
  encabezado.take_focus();
  encabezado.set_column(*sin_falta);
  messagebox("Restricción del sistema", "Falta \"" + encabezado.definition().title_of(*sin_falta) +
                                            "\". Este tipo de documento lo requiere.");
  return false;
}

bool puede_faltar(DataWindow& encabezado, const std::vector<Name>& faltan) {
  if (faltan.empty()) return true;
  QStringList titulos;
  for (const Name& campo : faltan) titulos << encabezado.definition().title_of(campo);
  QStringList consejos;
  if (std::ranges::find(faltan, Name("numero")) != faltan.end())
    consejos << "El libro de IVA lo mostraría sin número.";
  if (titulos.size() > consejos.size())
    consejos << "Lo que requiere cada tipo se elige en Configuración > Tipos de documentos.";
  if (lo_quiere_asi("Confirmación",
                    "Este tipo de documento requiere lo que aquí falta: " + Text(titulos.join(", ")) +
                        ". ¿Desea salvarlo así?\r\n\r\n" + consejos.join(" ")))
    return true;
  encabezado.take_focus();
  encabezado.set_column(faltan.front());
  return false;
}

// An amount without an account would be seen by nobody.
bool tienen_cuenta(DataWindow& lineas) {
  const int fila = lineas.find_where("isnull(cuenta_contable) and cantidad <> 0");
  if (fila == 0) return true;
  lineas.take_focus();
  lineas.go_to(fila, "cuenta");
  messagebox("Restricción del sistema", "Falta la cuenta contable de una línea");
  return false;
}

// An account that was typed without an amount may have been meant for another line, such as that of the
// complement.
bool sobra(DataWindow& lineas, int fila, const Text& mascara) {
  const Text cuenta = lineas.get(fila, "cuenta");
  if (cuenta.is_null() || !is_new(lineas.status(fila)) || !lineas.get(fila, "cantidad").is_null() ||
      lo_quiere_asi("Confirmación", "La cuenta " + f_cuenta_con_guiones(cuenta, mascara) +
                                        " no tiene cantidad. ¿Desea salvar el asiento sin ella?"))
    return true;
  lineas.take_focus();
  lineas.go_to(fila, "debe");
  return false;
}

// Lines that nobody filled go, and those without an amount, too: the journal would print them with neither
// debit nor credit. An entry may be all zeros, but not all accounts without amounts.
bool dejar_las_completas(DataWindow& lineas, const Text& mascara) {
  const bool hay_cantidades = lineas.find_where("cantidad <> 0") > 0;
  for (int fila = lineas.row_count(); fila > 0; --fila) {
    const bool tiene_cuenta = !lineas.get(fila, "cuenta_contable").is_null();
    const Value cantidad = lineas.get(fila, "cantidad");
    const bool es_texto = !tiene_cuenta && coalesce(cantidad, 0) == 0 && !is_new(lineas.status(fila));
    if (es_texto) continue;  // older programs have such lines
    if (espera_cuenta(lineas, fila)) {
      lineas.set_status(fila, RowStatus::New);  // whatever its description says, it isn't written
    } else if (coalesce(cantidad, 0) == 0 && (!tiene_cuenta || hay_cantidades || cantidad.is_null())) {
      if (!sobra(lineas, fila, mascara)) return false;
      lineas.remove(fila);
    }
  }
  return true;
}

// F11 came too early, or with one Enter too few or too many the total was typed into another field.
bool hay_asiento(DataWindow& encabezado, const DataStore& lineas, const DocumentoContable& documento) {
  if (documento.esta_guardado() || (documento.en_libros_de_iva() && !documento.get("valor").is_null()) ||
      lineas.find_where("not isnull(cuenta_contable)") > 0 ||
      lo_quiere_asi("Confirmación", "El documento no tiene asiento. ¿Desea salvarlo así?"))
    return true;
  if (documento.lleva_iva()) {
    encabezado.take_focus();
    encabezado.set_column("valor");
  }
  return false;
}

bool esta_sin_contabilizar(const DocumentoContable& documento, const DataStore& lineas) {
  return !documento.esta_guardado() && documento.en_libros_de_iva() && documento.cantidad("valor") != 0 &&
         lineas.find_where("not isnull(cuenta_contable)") == 0;
}

// The VAT books show a document by its total alone, the ledger doesn't. Whoever books there in another way,
// such as once for the whole month, is asked only the first time. One without a NIT is in neither, which was
// asked before.
bool esta_en_la_contabilidad(const DocumentoContable& documento, const DataStore& lineas) {
  if (!esta_sin_contabilizar(documento, lineas) || documento.get("nit").is_null()) return true;
  const bool hay_otros = documento.hay_otro(
      "NOT EXISTS (SELECT 1 FROM detalles_de_diario l WHERE l.idf_documento_contable = "
      "d.id_documento_contable)");
  if (fallo_la_consulta()) return false;
  return hay_otros ||
         lo_quiere_asi("Confirmación",
                       "Este documento no tiene asiento: estará en el libro de IVA, pero no en la "
                       "contabilidad. ¿Desea salvarlo así?\r\n\r\n"
                       "Las cuentas de cada tipo se eligen en Configuración > Tipos de documentos.");
}

// What the accounts hold for an opening entry of that month. Some offices close all of them first, be it in
// the same month, and whoever corrects an opening entry may have reversed it there. What was both entered and
// reversed in the month left nothing.
std::optional<std::map<Text, Number>> saldos_por_abrir(const Text& mes) {
  const Saldos anteriores = saldos_al_inicio_del_mes(mes);
  if (!anteriores) return std::nullopt;
  std::map<Text, Number> saldos;
  for (const SaldoDeCuenta& s : *anteriores) saldos[s.id_cuenta_contable] = s.saldo;
  Text cuenta;
  Number cantidad;
  for (auto c = conexionbd.of_bd().cursor(R"(
           SELECT l.idf_cuenta_contable, COALESCE(l.cantidad, 0)
             FROM documentos_contables d
             JOIN documentos t         ON t.id_documento = d.idf_documento || ''
             JOIN detalles_de_diario l ON l.idf_documento_contable = d.id_documento_contable
            WHERE d.idf_periodo_mensual = :mes
              AND (t.solo_cierre_y_apertura = 'C'
                   OR (d.estado_del_documento = :reversion
                       AND NOT EXISTS (SELECT 1 FROM documentos_contables r
                                        WHERE r.id_documento_contable = d.idf_documento_anulacion
                                          AND r.idf_periodo_mensual = d.idf_periodo_mensual))))",
                                          mes, estado::Reversion);
       c.fetch(cuenta, cantidad);)
    saldos[cuenta] += cantidad;
  if (fallo_la_consulta()) return std::nullopt;
  return saldos;
}

// Balances pass on by themselves: an opening entry that is typed again each year would double them. One that
// only adds what was forgotten meets a balance on one side at most.
bool abre_cuentas_sin_saldo(const DocumentoContable& documento, const DataStore& lineas) {
  if (documento.esta_guardado() || documento.del_tipo("solo_cierre_y_apertura") != "A") return true;
  const auto saldos = saldos_por_abrir(documento.get("idf_periodo_mensual"));
  if (!saldos) return false;
  bool duplica_el_debe = false, duplica_el_haber = false;
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const auto saldo = saldos->find(lineas.get(fila, "cuenta_contable"));
    if (saldo == saldos->end()) continue;
    const Value cantidad = coalesce(lineas.get(fila, "cantidad"), 0);
    duplica_el_debe |= cantidad > 0 && saldo->second > 0;
    duplica_el_haber |= cantidad < 0 && saldo->second < 0;
  }
  return !duplica_el_debe || !duplica_el_haber ||
         lo_quiere_asi("Confirmación",
                       "Las cuentas de este asiento de apertura ya tienen saldo, al que se sumaría. ¿Desea "
                       "salvarlo así?\r\n\r\n"
                       "Los saldos pasan solos al mes y al año siguientes: la apertura se ingresa una sola "
                       "vez, al empezar los libros.");
}

// The total is the entry's sum, stands in one of its lines, or is what the others add up to, as in a payroll
// that was paid in two ways; with or without what is withheld. Where no book follows it, a stored one only
// names what was entered.
bool figura_el_total(const DocumentoContable& documento, const DataStore& lineas) {
  if (documento.esta_guardado() && !documento.lleva_iva() && documento.sigue_igual("valor")) return true;
  const Number total = documento.cantidad("valor"), neto = lo_que_lleva_el_total(documento);
  const auto es_el_total = [&](const Number& cantidad) {
    return abs(abs(cantidad) - abs(total)) * 100 <= 5 ||
           (neto != 0 && abs(abs(cantidad) - abs(neto)) * 100 <= 5);
  };
  const Number suma = coalesce(lineas.get(1, "suma_debe"), 0);
  bool figura = total == 0 || es_el_total(suma);
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Number cantidad = coalesce(lineas.get(fila, "cantidad"), 0);
    figura |= es_el_total(cantidad) || es_el_total(suma - abs(cantidad));
  }
  return figura;
}

// The VAT books and the balances of parties and banks follow the total, the ledger its lines.
Text pregunta_por_el_total(const DocumentoContable& documento, const DataStore& lineas,
                           TotalDeDocumento& total) {
  if (const Text otro = total.discrepancia(); otro != "")
    return "El asiento lleva " + otro +
           ", al que siguen los libros de IVA y los saldos. ¿Desea salvarlo así?" +
           como_se_ingresa_el_pago(documento, lineas);
  if (const Text pregunta = pregunta_por_el_estado_de_cuenta(documento, lineas); pregunta != "")
    return pregunta;
  if (lineas.find_where("cantidad <> 0") == 0 || figura_el_total(documento, lineas)) return "";
  return "El asiento suma " + string(lineas.get(1, "suma_debe"), "#,##0.00") +
         " y el valor del documento es " + string(documento.get("valor"), "#,##0.00") +
         ". ¿Desea salvarlo así?";
}

bool concuerda(const DocumentoContable& documento, const DataStore& lineas, TotalDeDocumento& total) {
  if (!total.hay_cambios()) return true;
  const Text pregunta = pregunta_por_el_total(documento, lineas, total);
  const bool es_fijo = documento.esta_guardado() && documento.encabezado.is_protected(1, "valor");
  return pregunta == "" || lo_quiere_asi("Confirmación", pregunta + (es_fijo ? como_se_corrige : ""));
}

// Whether that question was about the NIT, which one types next: among the lines it would be an account.
bool le_falta_a_quien(const DocumentoContable& documento, const DataStore& lineas, TotalDeDocumento& total) {
  return documento.get("nit").is_null() && !documento.encabezado.is_protected(1, "nit") &&
         total.discrepancia() == "" && pregunta_por_el_estado_de_cuenta(documento, lineas) != "";
}

// Old documents have no withheld tax where those of today have 0.00.
bool lleva_otro_total(const DocumentoContable& documento) {
  const auto cambio = [&](const char* campo) {
    return documento.cantidad(campo) != coalesce(documento.original(campo), 0);
  };
  return documento.esta_guardado() && (cambio("valor") || cambio("retencion_isr"));
}

}  // namespace

// It may have been marked since it was opened.
bool w_ingreso_de_documento::wf_dejar_la_conciliacion() {
  if (!documento.esta_guardado() || documento.del_tipo("cuenta_bancaria").is_null()) return true;
  const Text id = dw_1.get(1, "id_documento_contable");
  const Text mes = conexionbd.of_bd()
                       .select(
                           "SELECT m.nombre FROM documentos_contables d "
                           "JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_conciliacion "
                           "WHERE d.id_documento_contable = :documento",
                           id)
                       .value_or("");
  if (fallo_la_consulta()) return false;
  return mes == "" ||
         lo_quiere_asi("Confirmación", "Este documento ya está conciliado en " + mes +
                                           ", que cuadra con lo que tiene ahora.\r\n\r\n"
                                           "¿Desea cambiarlo o eliminarlo de todas formas?\r\n\r\n" +
                                           documento_en_palabras(id));
}

// The ledger would owe or claim a VAT that no book shows, and of a spoiled invoice none would tell.
bool w_ingreso_de_documento::wf_tiene_a_quien() {
  const bool estaba_asi = documento.esta_guardado() && documento.original("nit").is_null();
  const char* ni_en =
      esta_sin_contabilizar(documento, dw_2) ? ", y sin asiento tampoco en la contabilidad" : "";
  if (!documento.en_libros_de_iva() || estaba_asi || !documento.get("nit").is_null() ||
      lo_quiere_asi("Confirmación", Text("Sin NIT, el documento no estará en los libros de IVA") + ni_en +
                                        ". ¿Desea salvarlo así?\r\n\r\n"
                                        "Al consumidor final se le vende con el NIT CF."))
    return true;
  dw_1.take_focus();
  dw_1.set_column("nit");
  return false;
}

// Nobody answers questions about what is refused all the same.
bool w_ingreso_de_documento::wf_esta_completo() {
  std::vector<Name> faltan;
  if (!tiene_lo_indispensable(dw_1, documento, faltan) || !campos_del_total.revisar() || !tienen_cuenta(dw_2))
    return false;
  if (!exigir_que_cuadre(dw_2)) {
    wf_a_las_lineas();
    if (const int fila = dw_2.find_where("not isnull(cuenta_contable) and isnull(cantidad)"); fila > 0)
      dw_2.go_to(fila, "debe");
    return false;
  }
  if (!puede_faltar(dw_1, faltan) || !dejar_las_completas(dw_2, empresa.mascara())) return false;
  if (!documento.se_puede_cambiar()) return true;
  if (!hay_asiento(dw_1, dw_2, documento) || !wf_tiene_a_quien()) return false;
  if (!esta_en_la_contabilidad(documento, dw_2) || !abre_cuentas_sin_saldo(documento, dw_2))
    return wf_a_las_lineas(), false;
  if (!concuerda(documento, dw_2, total)) {
    if (!le_falta_a_quien(documento, dw_2, total)) return wf_a_las_lineas(), false;
    dw_1.take_focus();
    dw_1.set_column("nit");
    return false;
  }
  // It may be marked while the questions before are read.
  return !lleva_otro_total(documento) || wf_dejar_la_conciliacion();
}
