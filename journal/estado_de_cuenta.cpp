// Holds the statements of customers and suppliers, which follow the total, against the lines of the entry.
#include "journal/estado_de_cuenta.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/globales.h"
#include "journal/lineas.h"
#include "runtime/values/functions.h"

namespace {

// What customers owe grows in the debit column, what suppliers are owed in the credit column.
struct Terceros {
  QString abreviatura;
  const char *quienes, *reportes;
  Text tipo_de_cuenta;
  int crece_en;
};
const Terceros clientes{"cxc", "clientes", "CxC", gs_clasificacion_cuentas_por_cobrar, 1},
    proveedores{"cxp", "proveedores", "CxP", gs_clasificacion_cuentas_por_pagar, -1};

Number suma_en(const std::vector<Text>& cuentas, const DataStore& lineas) {
  Number suma;
  for (const Text& cuenta : cuentas)
    for (const int fila : lineas.find_all("cuenta_contable", cuenta))
      suma += coalesce(lineas.get(fila, "cantidad"), 0);
  return suma;
}

// Where they may stand besides, such as on that of advances. The type's other accounts, such as those of its
// taxes, are none, nor are those of customers for a supplier. Other debts count only while neither chart nor
// types tell where they stand.
std::vector<Text> otras_cuentas(const DocumentoContable& documento, const Terceros& suyos,
                                const Terceros& otros, const DataStore& de_terceros) {
  const Name los_mueven = "signo_" + suyos.abreviatura;
  const bool se_conocen =
      de_terceros.find(los_mueven, 1) > 0 || de_terceros.find("idf_tipo_de_cuenta", suyos.tipo_de_cuenta) > 0;
  std::vector<Text> cuentas;
  for (int fila = 1; fila <= de_terceros.row_count(); ++fila)
    if (de_terceros.get(fila, los_mueven) == 1 ||
        (de_terceros.get(fila, "signo_" + otros.abreviatura) == 0 &&
         !(se_conocen && de_terceros.get(fila, "es_otra_deuda") == 1)))
      cuentas.push_back(de_terceros.get(fila, "id_cuenta_contable"));
  for (const char* del_tipo : {"docto", "iva", "isr", "isr_credito", "complemento"})
    std::erase(cuentas, Text(documento.del_tipo(QString("cuenta_") + del_tipo)));
  return cuentas;
}

Number lado_de(const DocumentoContable& documento, const Terceros& suyos) {
  return documento.del_tipo("signo_" + suyos.abreviatura) * suyos.crece_en;
}

// What belongs on one of `suyas` stands on another account, as in his former document, which was saved so.
// The books don't tell whether his type named that account then.
bool ya_se_hizo_asi(const DocumentoContable& documento, const DataStore& lineas,
                    const std::vector<Text>& suyas, const Number& cantidad, const Number& lado) {
  const std::vector<int> filas = lineas.find_all("cantidad", cantidad);
  const auto fila = std::ranges::find_if(filas, [&](int una) {
    return std::ranges::find(suyas, Text(lineas.get(una, "cuenta_contable"))) == suyas.end();
  });
  return fila != filas.end() &&
         documento.hay_otro(R"(
      d.idf_nit || '' = :nit AND d.idf_documento_anulacion IS NULL AND EXISTS (
        SELECT 1 FROM detalles_de_diario l
         WHERE l.idf_documento_contable = d.id_documento_contable AND l.idf_cuenta_contable || '' = :cuenta
           AND l.cantidad * :lado IN (d.valor, d.valor - COALESCE(d.retencion_isr, 0))))",
                            {documento.get("nit"), lineas.get(*fila, "cuenta_contable"), lado});
}

// In a payment the total stands on the other side than the party. It has none where all lines are typed.
bool es_un_pago(const DocumentoContable& documento, const Terceros& suyos) {
  const Number del_total = documento.del_tipo("signo_contable");
  return del_total == 0 ? documento.del_tipo("signo_" + suyos.abreviatura) < 0
                        : del_total != lado_de(documento, suyos);
}

// A document moves bank and party by one value, but for a withheld tax: a discount takes a document of its
// own. What a payment carries besides its party is something else, such as a commission; in an invoice it is
// what was paid at once.
Text donde_va_la_diferencia(const DocumentoContable& documento, const Terceros& suyos, const Number& lleva,
                            const Number& valor) {
  if (lleva * valor <= 0) return "";  // the total is missing, or the line stands on the wrong side
  const bool es_pago = es_un_pago(documento, suyos), lleva_mas = abs(lleva) > abs(valor),
             incrementa = (documento.del_tipo("signo_" + suyos.abreviatura) > 0) == lleva_mas;
  const char* tipo = es_pago && !lleva_mas ? "que no aparezca"
                     : incrementa          ? "que incremente el saldo"
                                           : "que disminuya el saldo";
  const bool puede_ser_isr = es_pago && lleva_mas && documento.del_tipo("isr_aparte") == 1 &&
                             !documento.encabezado.is_protected(1, "retencion_isr");
  return " La diferencia de " + string(abs(lleva - valor), "#,##0.00") +
         " no va en este documento, sino en otro, con un tipo " + (lleva_mas ? "sin cuenta bancaria " : "") +
         tipo + " en reportes de " + suyos.reportes + "." +
         (puede_ser_isr ? " Si es ISR retenido, sí va en este: en \"ISR\", y con " +
                              string(lleva, "#,##0.00") + " de valor."
                        : Text(""));
}

Text pregunta(const DocumentoContable& documento, const DataStore& lineas, const Terceros& suyos,
              const Terceros& otros) {
  const Number lado = lado_de(documento, suyos);
  if (lado == 0) return "";
  const Text nit = coalesce(documento.get("nit"), "");
  const Number en_el_estado =
      nit == "" ? Number()
                : documento.cantidad("valor") - documento.cantidad("retencion_isr") *
                                                    documento.del_tipo("parte_del_isr_" + suyos.abreviatura);
  const Text propia = documento.del_tipo("cuenta_" + suyos.abreviatura);
  if (concuerdan(suma_en({propia}, lineas) * lado, en_el_estado)) return "";
  // Who names nobody there keeps no statements by it.
  if (nit == "" && !documento.hay_otro("d.idf_nit IS NOT NULL")) return "";

  DataStore de_terceros("d_cuentas_de_terceros");
  de_terceros.set_transaction(conexionbd.of_bd());
  if (de_terceros.retrieve(gs_id_empresa, propia) < 1 || de_terceros.find("por_saldar", 1) == 0) return "";
  std::vector<Text> suyas = otras_cuentas(documento, suyos, otros, de_terceros);
  suyas.push_back(propia);
  const Number en_el_asiento = suma_en(suyas, lineas) * lado;
  if (concuerdan(en_el_asiento, en_el_estado)) return "";
  if (en_el_asiento == 0 && ya_se_hizo_asi(documento, lineas, suyas, en_el_estado * lado, lado)) return "";

  const Text asiento =
      "El asiento lleva " + string(en_el_asiento, "#,##0.00") + " en cuentas de " + suyos.quienes + ", y ";
  if (nit == "") return asiento + "sin NIT no estará en ningún estado de cuenta. ¿Desea salvarlo así?";
  return asiento + "el estado de cuenta de [" + nit + "] llevará " + string(en_el_estado, "#,##0.00") +
         ". ¿Desea salvarlo así?\r\n\r\nEse estado de cuenta sigue el valor del documento." +
         (en_el_asiento == 0
              ? Text(" Lo que no va a cuentas de ") + suyos.quienes +
                    " se ingresa con un tipo que no aparezca en reportes de " + suyos.reportes + "."
              : donde_va_la_diferencia(documento, suyos, en_el_asiento, en_el_estado));
}

}  // namespace

Text pregunta_por_el_estado_de_cuenta(const DocumentoContable& documento, const DataStore& lineas) {
  const bool nadie_lo_espera = documento.get("nit").is_null() &&
                               (documento.en_libros_de_iva() || documento.del_tipo("usa_nit") == "0"),
             no_hay_asiento =
                 lineas.deleted_count() == 0 && lineas.find_where("not isnull(cuenta_contable)") == 0;
  if (nadie_lo_espera || no_hay_asiento) return "";
  const Text otra = pregunta(documento, lineas, clientes, proveedores);
  return otra != "" ? otra : pregunta(documento, lineas, proveedores, clientes);
}

Text como_se_ingresa_el_pago(const DocumentoContable& documento, const DataStore& lineas) {
  for (const Terceros& suyos : {clientes, proveedores}) {
    const Number lado = lado_de(documento, suyos),
                 del_banco = suma_en({documento.del_tipo("cuenta_del_banco")}, lineas) * -lado,
                 saldado = suma_en({documento.del_tipo("cuenta_" + suyos.abreviatura)}, lineas) * lado,
                 pagado = del_banco + documento.cantidad("retencion_isr") * documento.del_tipo("isr_aparte");
    if (del_banco > 0 && saldado > 0 && saldado != pagado)
      return "\r\n\r\nUn documento lleva el mismo valor al banco y al estado de cuenta." +
             donde_va_la_diferencia(documento, suyos, saldado, pagado);
  }
  return "";
}
