// Compares the account statements of customers and suppliers, which are calculated from the totals of
// documents, with the lines of an entry.
#include "journal/estado_de_cuenta.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/globales.h"
#include "journal/lineas.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

namespace {

// Customers or suppliers. `crece_en` is 1 if debits increase their balance, -1 if credits do. `pago` is the
// sign, "<" or ">", by which `es_un_pago` in datawindows/comun.dw recognises their payments.
struct Terceros {
  QString abreviatura, pago;
  const char *quienes, *reportes;
  int crece_en;
};
const Terceros clientes{"cxc", "<", "clientes", "CxC", 1}, proveedores{"cxp", ">", "proveedores", "CxP", -1};

Number suma_en(const std::vector<Text>& cuentas, const DataStore& lineas) {
  Number suma;
  for (const Text& cuenta : cuentas)
    for (const int fila : lineas.find_all("cuenta_contable", cuenta))
      suma += coalesce(lineas.get(fila, "cantidad"), 0);
  return suma;
}

// An SQL condition: whether any document type keeps the balances of these customers or suppliers on the
// account `c`.
QString se_mueven_ahi(const Terceros& suyos) {
  const QString signo = "signo_" + suyos.abreviatura;
  return "EXISTS (SELECT 1 FROM documentos t WHERE t.idf_empresa = c.idf_empresa AND t." + signo +
         " <> 0 AND c.id_cuenta_contable = " +
         Definition::piece("cuenta_propia t " + signo + " " + suyos.pago) + ")";
}

// The accounts with the balances of `suyos` (the customers or the suppliers): those that document types name
// for them, and the chart's other receivables and payables, such as an account for advances. Accounts that
// belong only to `otros` are left out. So are those that this document's type uses for something else, such
// as VAT.
std::vector<Text> cuentas_de(const DocumentoContable& documento, const Terceros& suyos,
                             const Terceros& otros) {
  std::vector<Text> cuentas;
  Text cuenta;
  for (auto c = conexionbd.of_bd().cursor(
           "SELECT c.id_cuenta_contable FROM cuentas_contables c WHERE c.idf_empresa = :empresa AND (" +
               se_mueven_ahi(suyos) + " OR (c.idf_tipo_de_cuenta IN (:por_cobrar, :por_pagar) AND NOT " +
               se_mueven_ahi(otros) + "))",
           gs_id_empresa, gs_clasificacion_cuentas_por_cobrar, gs_clasificacion_cuentas_por_pagar);
       c.fetch(cuenta);)
    cuentas.push_back(cuenta);
  // The type's account for these customers or suppliers. If a type for payments names no account for the
  // total, because the user chooses cash or a bank, this is its account for the complement.
  const Text propia =
      coalesce(documento.del_tipo("cuenta_" + suyos.abreviatura), documento.del_tipo("cuenta_complemento"));
  for (const char* del_tipo : {"docto", "iva", "isr", "isr_credito", "complemento"})
    if (const Text otra = documento.del_tipo(QString("cuenta_") + del_tipo); !otra.same_as(propia))
      std::erase(cuentas, otra);
  return cuentas;
}

Text pregunta(const DocumentoContable& documento, const DataStore& lineas, const Terceros& suyos,
              const Terceros& otros) {
  const Number lado = documento.del_tipo("signo_" + suyos.abreviatura) * suyos.crece_en;
  if (lado == 0) return "";
  const Number en_el_estado =
      documento.cantidad("valor") - documento.cantidad("retencion_isr") *
                                        documento.del_tipo("veces_que_se_resta_el_isr_" + suyos.abreviatura);
  const auto concuerda_en = [&](const std::vector<Text>& cuentas) {
    return concuerdan(suma_en(cuentas, lineas) * lado, en_el_estado);
  };
  if (concuerda_en({documento.del_tipo("cuenta_" + suyos.abreviatura)})) return "";
  const std::vector<Text> cuentas = cuentas_de(documento, suyos, otros);
  if (cuentas.empty() || concuerda_en(cuentas)) return "";
  return "El asiento lleva " + string(suma_en(cuentas, lineas) * lado, "#,##0.00") + " en cuentas de " +
         suyos.quienes + ", y el estado de cuenta de [" + documento.get("nit") + "] llevará " +
         string(en_el_estado, "#,##0.00") + ". ¿Desea salvarlo así?\r\n\r\n" +
         QString(
             "Ese estado de cuenta sigue el valor del documento. Lo que no va a cuentas de %1 se ingresa "
             "aparte: un gasto, con un tipo que no aparezca en reportes de %2; un pago o un descuento, con "
             "uno que sí. El ISR retenido va en este documento, en \"ISR\".")
             .arg(suyos.quienes, suyos.reportes);
}

}  // namespace

// Without a NIT the document is in nobody's statement.
Text pregunta_por_el_estado_de_cuenta(const DocumentoContable& documento, const DataStore& lineas) {
  if (documento.get("nit").is_null()) return "";
  const Text otra = pregunta(documento, lineas, clientes, proveedores);
  return otra != "" ? otra : pregunta(documento, lineas, proveedores, clientes);
}
