// The checks before a document is saved. Each is a function that changes nothing and returns what it has
// found. Below them are two lists: `objeciones` refuse the save, and then `preguntas` ask the user about what
// is unusual.
#include <algorithm>
#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/asientos.h"
#include "common/cierres.h"
#include "common/cuentas_bancarias.h"
#include "common/documentos.h"
#include "common/mascaras.h"
#include "common/periodos.h"
#include "common/saldos.h"
#include "journal/estado_de_cuenta.h"
#include "journal/w_ingreso_de_documento.h"
#include "runtime/values/functions.h"

struct Hallazgo {
  Text texto = "";  // the message; "" if the user has already seen one
  // Where the cursor goes: a field of the header or, if `fila` isn't 0, of this journal line. "" leaves the
  // cursor where it is.
  Name campo = "";
  int fila = 0;
};

namespace {

using Hallazgos = std::vector<Hallazgo>;
using Revision = Hallazgos(const DocumentoContable& documento, const DataStore& lineas,
                           TotalDeDocumento& total);
// A value for `Hallazgo::campo`: the cursor goes to where the next account is typed.
const Name siguiente_cuenta = "cuenta";

// Whether the document has a journal entry. In a new document with a total, lines of 0.00 don't count as an
// entry, because they may come from a template without amounts.
bool tiene_asiento(const DocumentoContable& documento, const DataStore& lineas) {
  const bool bastan_ceros = documento.esta_guardado() || documento.cantidad("valor") == 0;
  return lineas.find_where(bastan_ceros ? "not isnull(cuenta_contable) and not isnull(cantidad)"
                                        : "not isnull(cuenta_contable) and cantidad <> 0") > 0;
}

// The empty fields that should be filled: those that the type requires and, if the document will be in a VAT
// book, its number. Fields that are locked, or were stored empty, may stay empty.
std::vector<Name> campos_vacios(const DocumentoContable& documento) {
  const DataStore& encabezado = documento.encabezado;
  const bool ira_al_libro =
      documento.en_libros_de_iva() && !documento.get("nit").is_null() && documento.cantidad("valor") != 0;
  std::vector<Name> vacios;
  for (const DrawingObject& campo : encabezado.definition().objects) {
    const Name requiere = "requiere_" + campo.name;
    const bool hace_falta =
        (campo.name == "numero" && ira_al_libro) ||
        (documento.tipo.definition().column_index(requiere) >= 0 && documento.del_tipo(requiere) == "S");
    if (hace_falta && !encabezado.is_protected(1, campo.name) && documento.get(campo.name).text().isEmpty() &&
        (!documento.esta_guardado() || !documento.original(campo.name).text().isEmpty()))
      vacios.push_back(campo.name);
  }
  return vacios;
}

// ---- what is refused

// Refuses a document with VAT if its type requires a NIT or a total that is missing, because the VAT books
// need both. Without the total, the lines that the program writes for it may be missing, too.
Hallazgos falta_el_nit_o_el_total(const DocumentoContable& documento, const DataStore&, TotalDeDocumento&) {
  if (!documento.lleva_iva()) return {};
  for (const Name& campo : campos_vacios(documento))
    if (campo == "nit" || campo == "valor")
      return {{.texto = "Falta \"" + documento.encabezado.definition().title_of(campo) +
                        "\". Este tipo de documento lo requiere.",
               .campo = campo}};
  return {};
}

// Doesn't check a total that is locked, as in some stored documents, because the user couldn't correct it.
Hallazgos el_total_no_puede_ser(const DocumentoContable& documento, const DataStore&,
                                TotalDeDocumento& total) {
  if (documento.encabezado.is_protected(1, "valor")) return {};
  const Text al_signo =
      documento.sigue_igual("valor") ? Text("") : objecion_al_signo(documento, documento.get("valor"));
  if (al_signo != "") return {{.texto = al_signo, .campo = "valor"}};
  if (!total.cubre_sus_partes())
    return {{.texto = "El total no alcanza para lo que tiene de exento, importaciones y otros impuestos. F2 "
                      "lo distribuye de nuevo.",
             .campo = "valor"}};
  const Text a_retener = total.objecion_a_retener(documento.get("retencion_isr"));
  if (a_retener == "") return {};
  return {{.texto = a_retener, .campo = se_retiene(documento) ? "valor" : "retencion_isr"}};
}

// Refuses an amount without an account, because the balances of the accounts would leave it out.
Hallazgos una_cantidad_no_tiene_cuenta(const DocumentoContable&, const DataStore& lineas, TotalDeDocumento&) {
  const int fila = lineas.find_where("isnull(cuenta_contable) and cantidad <> 0");
  if (fila == 0) return {};
  return {{.texto = "Falta la cuenta contable de una línea", .campo = "cuenta", .fila = fila}};
}

Hallazgos el_asiento_no_cuadra(const DocumentoContable&, const DataStore& lineas, TotalDeDocumento&) {
  if (exigir_que_cuadre(lineas)) return {};
  const int fila = lineas.find_where("not isnull(cuenta_contable) and isnull(cantidad)");
  return {{.campo = fila > 0 ? "debe" : siguiente_cuenta, .fila = fila}};
}

constexpr Revision* objeciones[] = {
    falta_el_nit_o_el_total,
    el_total_no_puede_ser,
    una_cantidad_no_tiene_cuenta,
    el_asiento_no_cuadra,
};

// ---- what is asked

// Asks about required fields that are empty. Doesn't refuse the save, because the invoice on paper may lack
// the number or the series, too.
Hallazgos falta_lo_que_el_tipo_requiere(const DocumentoContable& documento, const DataStore&,
                                        TotalDeDocumento&) {
  const std::vector<Name> faltan = campos_vacios(documento);
  if (faltan.empty()) return {};
  QStringList titulos, consejos;
  for (const Name& campo : faltan) titulos << documento.encabezado.definition().title_of(campo);
  if (std::ranges::find(faltan, "numero") != faltan.end())
    consejos << "El libro de IVA lo mostraría sin número.";
  if (titulos.size() > consejos.size())
    consejos << "Lo que requiere cada tipo se elige en Configuración > Tipos de documentos.";
  return {{.texto = "Este tipo de documento requiere lo que aquí falta: " + Text(titulos.join(", ")) +
                    ". ¿Desea salvarlo así?\r\n\r\n" + consejos.join(" "),
           .campo = faltan.front()}};
}

// Asks about new lines with an account but no amount. The user may have wanted to replace the account of
// another line, such as the expense line that the program has written, but typed it into a new line.
Hallazgos una_cuenta_no_tiene_cantidad(const DocumentoContable&, const DataStore& lineas, TotalDeDocumento&) {
  Hallazgos hallazgos;
  for (int fila = 1; fila <= lineas.row_count(); ++fila)
    if (const Text cuenta = lineas.get(fila, "cuenta");
        !cuenta.is_null() && is_new(lineas.status(fila)) && lineas.get(fila, "cantidad").is_null())
      hallazgos.push_back({.texto = "La cuenta " + f_cuenta_con_guiones(cuenta, gs_mascara_empresa) +
                                    " no tiene cantidad. ¿Desea salvar el asiento sin ella?",
                           .campo = "debe",
                           .fila = fila});
  return hallazgos;
}

// Whether documents of this type may lack an entry, because the office doesn't book them one by one. The
// program assumes this if the type has no account for the total, and the user has saved such a document
// without an entry in this month or the month before.
bool ya_se_quiso_sin_asiento(const DocumentoContable& documento) {
  const Text mes = documento.get("idf_periodo_mensual");
  return documento.del_tipo("cuenta_docto").is_null() &&
         conexionbd.of_bd()
                 .select(R"(
      SELECT FIRST 1 1 FROM documentos_contables d
       WHERE d.idf_periodo_mensual IN (:mes, :anterior) AND d.idf_documento || '' = :tipo AND d.valor <> 0
         AND NOT EXISTS (SELECT 1 FROM detalles_de_diario l
                          WHERE l.idf_documento_contable = d.id_documento_contable))",
                         mes, f_mes_anterior(mes), documento.get("idf_documento"))
                 .value_or(0) == 1;
}

// Asks about a document without an entry: the user may have pressed F11 too early, or typed the total into
// another field. A document with only a total would be in the VAT books, but not in the ledger. Without a NIT
// it wouldn't be in the VAT books, either: `no_hay_nit()` asks about that.
Hallazgos no_hay_asiento(const DocumentoContable& documento, const DataStore& lineas, TotalDeDocumento&) {
  const bool estaba_asi = documento.esta_guardado() && lineas.deleted_count() == 0;
  if (estaba_asi || tiene_asiento(documento, lineas)) return {};
  if (!documento.en_libros_de_iva() || documento.get("valor").is_null())
    return {{.texto = "El documento no tiene asiento. ¿Desea salvarlo así?",
             .campo = documento.lleva_iva() ? "valor" : ""}};
  if (documento.get("valor") == 0 || documento.get("nit").is_null() || ya_se_quiso_sin_asiento(documento))
    return {};
  return {{.texto = "Este documento no tiene asiento: estará en el libro de IVA, pero no en la contabilidad. "
                    "¿Desea salvarlo así?\r\n\r\n"
                    "Las cuentas de cada tipo se eligen en Configuración > Tipos de documentos.",
           .campo = siguiente_cuenta}};
}

// Asks about a missing NIT, because no VAT book would contain the document. Its VAT would be only in the
// ledger, and an annulled invoice would be in no book at all.
Hallazgos no_hay_nit(const DocumentoContable& documento, const DataStore& lineas, TotalDeDocumento&) {
  const bool estaba_asi = documento.esta_guardado() && documento.original("nit").is_null();
  if (!documento.en_libros_de_iva() || estaba_asi || !documento.get("nit").is_null()) return {};
  const bool esta_contabilizado =
      documento.esta_guardado() || documento.cantidad("valor") == 0 || tiene_asiento(documento, lineas);
  return {{.texto = Text("Sin NIT, el documento no estará en los libros de IVA") +
                    (esta_contabilizado ? "" : ", y sin asiento tampoco en la contabilidad") +
                    ". ¿Desea salvarlo así?\r\n\r\nAl consumidor final se le vende con el NIT CF.",
           .campo = "nit"}};
}

// Balances pass on to the next month and year by themselves. If the user types the opening entry again each
// year, it doubles the balances.
//
// But an office that closes all accounts at the end of a year needs a new opening entry, perhaps in the month
// of the closing. So a balance that was closed this month causes no question, even if later entries have
// filled the account again.
//
// An opening entry for one forgotten account doubles only the balance of its counter-account. So the user is
// asked only if balances in debit and in credit would be doubled. Balances of accounts that were closed last
// month don't count, because they come from late invoices.
Hallazgos la_apertura_duplica_saldos(const DocumentoContable& documento, const DataStore& lineas,
                                     TotalDeDocumento&) {
  if (documento.esta_guardado() || documento.del_tipo("solo_cierre_y_apertura") != "A") return {};
  const Text mes = documento.get("idf_periodo_mensual");
  std::set<Text> cerradas;
  for (const AsientoDeCierre& cierre : cierre_total(f_mes_anterior(mes)))
    for (const SaldoDeCuenta& linea : cierre.lineas) cerradas.insert(linea.id_cuenta_contable);
  const Saldos antes = saldos_al_inicio_del_mes(mes), ahora = antes ? saldos_al_fin_del_mes(mes) : antes,
               otros = ahora ? movimiento_del_mes(mes, AsientosDeCierre::NoCuentan) : ahora;
  if (!otros) return {Hallazgo()};
  const auto saldo_en = [](const Saldos& saldos, const Text& cuenta) {
    const auto suyo = std::ranges::find(*saldos, cuenta, &SaldoDeCuenta::id_cuenta_contable);
    return suyo == saldos->end() ? Number() : suyo->saldo;
  };
  bool duplica_el_debe = false, duplica_el_haber = false;
  for (const SaldoDeCuenta& s : *antes) {
    const Number queda = saldo_en(ahora, s.id_cuenta_contable),
                 tras_cerrar = queda - saldo_en(otros, s.id_cuenta_contable);
    if (cerradas.contains(s.id_cuenta_contable) || s.saldo * queda <= 0 || s.saldo * tras_cerrar <= 0)
      continue;
    for (const int fila : lineas.find_all("cuenta_contable", s.id_cuenta_contable)) {
      duplica_el_debe |= s.saldo > 0 && lineas.get(fila, "cantidad") > 0;
      duplica_el_haber |= s.saldo < 0 && lineas.get(fila, "cantidad") < 0;
    }
  }
  if (!duplica_el_debe || !duplica_el_haber) return {};
  return {{.texto = "Las cuentas de este asiento de apertura ya tienen saldo, al que se sumaría. ¿Desea "
                    "salvarlo así?\r\n\r\n"
                    "Los saldos pasan solos al mes y al año siguientes: la apertura se ingresa una sola "
                    "vez, al empezar los libros.",
           .campo = siguiente_cuenta}};
}

// The reports of a bank account add up the documents whose types belong to it. The entry that closes all
// accounts usually isn't one of them. So these reports still contain last year's balance, and an opening
// entry would add it again. In this case, the balance of the documents exceeds that of the bank's ledger
// account by about the total of the opening entry: by half of it or more, because the user may open the
// account with the balance of the bank's statement, on which some cheques are still missing.
Hallazgos la_apertura_duplica_el_saldo_del_banco(const DocumentoContable& documento, const DataStore&,
                                                 TotalDeDocumento&) {
  const Text banco = documento.del_tipo("cuenta_bancaria"), cuenta = documento.del_tipo("cuenta_del_banco");
  if (documento.esta_guardado() || documento.del_tipo("solo_cierre_y_apertura") != "A" || cuenta.is_null())
    return {};
  const Number mes = f_clave_numerica_periodo_mensual(documento.get("idf_periodo_mensual")),
               segun_documentos = coalesce(f_saldo_cuentabancaria_periodomensual(banco, mes), 0),
               de_mas = segun_documentos - f_saldo_cta_contable_periodo_mensual(cuenta, mes);
  const Number apertura = documento.cantidad("valor") * documento.del_tipo("signo_contable");
  if (apertura * de_mas <= 0 || abs(de_mas) * 2 < abs(apertura)) return {};
  return {{.texto =
               "La cuenta bancaria ya tiene un saldo en sus reportes, al que se sumaría el valor de esta "
               "apertura. ¿Desea salvarlo así?\r\n\r\n"
               "Las cuentas que se cerraron al terminar el año se abren revirtiendo el asiento que las "
               "cerró, en Operación > Consulta y reversión de documentos. Si ese asiento cerró también los "
               "resultados, se abren con un tipo de apertura que no sea de la cuenta bancaria.",
           .campo = siguiente_cuenta}};
}

Hallazgos el_cierre_lleva_un_ajuste(const DocumentoContable& documento, const DataStore& lineas,
                                    TotalDeDocumento&) {
  if (documento.esta_guardado() || documento.del_tipo("solo_cierre_y_apertura") != "C" ||
      !es_un_ajuste(lineas))
    return {};
  return {{.texto = "Este asiento de cierre lleva activos junto con ingresos, costos o gastos, y el "
                    "estado de resultados no lo contará. ¿Desea salvarlo así?\r\n\r\n"
                    "Lo que va del inventario o de las depreciaciones a los costos y gastos se ingresa "
                    "aparte, con un tipo que se use todos los meses.",
           .campo = siguiente_cuenta}};
}

// An entry that closes all accounts leaves no cash. If cash is left, the entry may be a payment with the
// wrong document type. The statements would miss this payment: the balance sheet leaves out entries that
// close all accounts, and the cash flow statement all closing entries.
Hallazgos el_cierre_deja_efectivo(const DocumentoContable& documento, const DataStore& lineas,
                                  TotalDeDocumento&) {
  if (documento.esta_guardado() || documento.del_tipo("solo_cierre_y_apertura") != "C") return {};
  const Saldos saldos =
      con_las_cuentas_sin_saldo(saldos_al_fin_del_mes(documento.get("idf_periodo_mensual")));
  if (!saldos) return {Hallazgo()};
  bool lleva_efectivo = false;
  Text queda = "";
  for (const SaldoDeCuenta& s : *saldos) {
    if (s.es_efectivo != "S") continue;
    Number saldo = s.saldo;
    for (const int fila : lineas.find_all("cuenta_contable", s.id_cuenta_contable))
      saldo += coalesce(lineas.get(fila, "cantidad"), 0);
    lleva_efectivo |= saldo != s.saldo;
    if (saldo != 0) queda = string(saldo, "#,##0.00") + " en \"" + s.nombre + "\"";
  }
  if (!lleva_efectivo || queda == "") return {};
  return {{.texto = "Este asiento de cierre lleva efectivo y deja " + queda +
                    ". Los estados financieros pueden no contarlo. ¿Desea salvarlo así?\r\n\r\n"
                    "El que cierra todas las cuentas lleva todo el efectivo. Los pagos, los retiros y los "
                    "faltantes de caja se ingresan con un tipo que se use todos los meses; una apertura, con "
                    "uno para asientos de apertura.",
           .campo = siguiente_cuenta}};
}

// Whether the entry contains the total, with or without the withheld tax: in one line, as the sum of the
// debits, or as this sum less one line, such as the deductions from a payroll. A stored document without VAT
// isn't checked while its total is unchanged, because no book depends on it.
bool figura_el_total(const DocumentoContable& documento, const DataStore& lineas) {
  if (documento.esta_guardado() && !documento.lleva_iva() && documento.sigue_igual("valor")) return true;
  const Number total = abs(documento.cantidad("valor")), neto = abs(lo_que_lleva_el_total(documento));
  const auto es_el_total = [&](const Number& cantidad) {
    return abs(cantidad) == total || (neto != 0 && abs(cantidad) == neto);
  };
  const Number suma = coalesce(lineas.get(1, "suma_debe"), 0);
  bool figura = total == 0 || suma == 0 || es_el_total(suma);
  for (int fila = 1; fila <= lineas.row_count(); ++fila) {
    const Number cantidad = coalesce(lineas.get(fila, "cantidad"), 0);
    figura |= es_el_total(cantidad) || es_el_total(suma - abs(cantidad));
  }
  return figura;
}

// The VAT books and the balances of parties and banks are calculated from the total, the ledger from the
// lines. So the user is asked if the total and the lines differ. He is asked only about the first difference,
// because the others may come from it.
Hallazgos el_asiento_no_sigue_al_total(const DocumentoContable& documento, const DataStore& lineas,
                                       TotalDeDocumento& total) {
  if (!total.hay_cambios() || !tiene_asiento(documento, lineas)) return {};
  Text pregunta = total.discrepancia();
  if (pregunta != "")
    pregunta = "El asiento lleva " + pregunta +
               ", al que siguen los libros de IVA y los saldos. ¿Desea salvarlo así?";
  else
    pregunta = pregunta_por_el_estado_de_cuenta(documento, lineas);
  if (pregunta == "" && !figura_el_total(documento, lineas))
    pregunta = "El asiento suma " + string(lineas.get(1, "suma_debe"), "#,##0.00") +
               " y el valor del documento es " + string(documento.get("valor"), "#,##0.00") +
               ". ¿Desea salvarlo así?";
  if (pregunta == "") return {};
  const bool es_fijo = documento.esta_guardado() && documento.encabezado.is_protected(1, "valor");
  return {{.texto = pregunta + (es_fijo ? como_se_corrige : ""), .campo = siguiente_cuenta}};
}

// Reads from the database whether the document is reconciled, because this may have happened since the
// document was opened.
Hallazgos ya_esta_conciliado(const DocumentoContable& documento, const DataStore&, TotalDeDocumento&) {
  if (!documento.esta_guardado() || documento.del_tipo("cuenta_bancaria").is_null()) return {};
  const Text id = documento.get("id_documento_contable");
  const Text mes = conexionbd.of_bd()
                       .select(
                           "SELECT m.nombre FROM documentos_contables d "
                           "JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_conciliacion "
                           "WHERE d.id_documento_contable = :documento",
                           id)
                       .value_or("");
  if (mes == "") return {};
  return {{.texto = "Este documento ya está conciliado en " + mes +
                    ", que cuadra con lo que tiene ahora.\r\n\r\n"
                    "¿Desea cambiarlo o eliminarlo de todas formas?\r\n\r\n" +
                    documento_en_palabras(id)}};
}

// Asks before the total or the withheld tax of a reconciled document changes. Without a withheld tax, this
// field is null in old documents and 0.00 in new ones: the two count as equal.
Hallazgos cambia_lo_conciliado(const DocumentoContable& documento, const DataStore& lineas,
                               TotalDeDocumento& total) {
  const auto cambia = [&](const char* campo) {
    return documento.cantidad(campo) != coalesce(documento.original(campo), 0);
  };
  return cambia("valor") || cambia("retencion_isr") ? ya_esta_conciliado(documento, lineas, total)
                                                    : Hallazgos();
}

// `cambia_lo_conciliado` comes last, because the document may be reconciled while the user answers the other
// questions.
constexpr Revision* preguntas[] = {
    falta_lo_que_el_tipo_requiere,
    una_cuenta_no_tiene_cantidad,
    no_hay_asiento,
    no_hay_nit,
    la_apertura_duplica_saldos,
    la_apertura_duplica_el_saldo_del_banco,
    el_cierre_lleva_un_ajuste,
    el_cierre_deja_efectivo,
    el_asiento_no_sigue_al_total,
    cambia_lo_conciliado,
};

}  // namespace

// Annulled and reversed documents are locked, so nothing is checked. If a required field is empty, the
// document type is read again, because it may no longer require this field.
bool w_ingreso_de_documento::wf_esta_completo() {
  if (!documento.se_puede_cambiar()) return true;
  DataStore tipo_de_ahora("d_tipo_de_documento");
  const bool falta_algo = !campos_vacios(documento).empty();
  if (falta_algo && !leer_tipo(tipo_de_ahora, documento.get("idf_documento"))) return false;
  const DocumentoContable actual{dw_1, falta_algo ? tipo_de_ahora : tipo};
  const auto pasan = [&](const auto& revisiones, bool se_puede) {
    return std::ranges::all_of(
        revisiones, [&](Revision* buscar) { return wf_pasa(buscar(actual, dw_2, total), se_puede); });
  };
  const bool es_factura_nueva = !actual.esta_guardado() && actual.en_libros_de_iva();
  return pasan(objeciones, false) && (!es_factura_nueva || mes.acepta_facturas()) && pasan(preguntas, true);
}

bool w_ingreso_de_documento::wf_confirmar_sin_nit() {
  return wf_pasa(no_hay_nit(documento, dw_2, total), true);
}

bool w_ingreso_de_documento::wf_confirmar_si_conciliado() {
  return wf_pasa(ya_esta_conciliado(documento, dw_2, total), true);
}

bool w_ingreso_de_documento::wf_pasa(const std::vector<Hallazgo>& hallazgos, bool se_puede) {
  for (const auto& [texto, campo, fila] : hallazgos) {
    if (se_puede && texto != "" && confirmar_lo_inusual("Confirmación", texto)) continue;
    if (fila > 0) {
      dw_2.take_focus();
      dw_2.go_to(fila, campo);
    } else if (campo == siguiente_cuenta) {
      wf_a_las_lineas();
    } else if (!campo.is_empty()) {
      dw_1.take_focus();
      dw_1.set_column(campo);
    }
    if (!se_puede && texto != "") messagebox("Restricción del sistema", texto);
    return false;
  }
  return true;
}
