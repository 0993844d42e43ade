// Reads closing entries on the main connection.
#include "periods/cierres_anuales.h"

#include <algorithm>
#include <functional>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/periodos.h"
#include "common/saldos.h"
#include "runtime/datawindow/definition.h"

namespace {

struct Cierre {
  Text ano, lugar;  // the positions of the entry's year and month, as in MesFiscal
  // Set for month 12 and above. An entry in month 1 to 11 closes the year before, or is an
  // adjustment.
  bool termina_el_ano = false;
  Number repartido;      // the balance of income, costs and expenses that the entry closed
  Text toca_el_capital;  // "S" if the entry has a line for equity; mere adjustments have no such line
  Text cual;             // "Diciembre de 2024: asiento 11, \"Asiento de cierre\""
};

// Calls `mirar` for each closing entry of the company, in the order of the months. `este` is always the month
// `id_periodo_mensual`, for comparison.
Fault leer_cierres(const Text& id_periodo_mensual,
                   const std::function<void(const Cierre& cierre, const MesFiscal& este)>& mirar) {
  Connection& bd = conexionbd.of_bd();
  const std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  // Without months there is no company to search for. `mirar` isn't called then, so callers must
  // set their results beforehand.
  if (Fault fallo = bd.fault(); fallo || meses.empty()) return fallo;
  // One object is filled again for each row, so `mirar` must copy what it wants to keep.
  Cierre cierre;
  Text mes, numero, tipo;
  Number correlativo;
  // Reads the entries of all months, also those after the given one. Classes above 3 are income,
  // costs and expenses; class 3 is equity. The entry books the opposite of each balance, so a
  // profit comes out positive: income of -1000 and expenses of 600 are closed with 1000 and -600,
  // and `repartido` is 400.
  for (auto c = bd.cursor(QString(R"(
           SELECT a.ano, %1, m.correlativo, COALESCE(m.nombre, ''), COALESCE(d.secuencia_mes_fiscal, d.numero, ''),
                  COALESCE(td.nombre, ''),
                  COALESCE((SELECT SUM(l.cantidad)
                              FROM detalles_de_diario l
                              JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable
                              LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
                             WHERE l.idf_documento_contable = d.id_documento_contable AND %2 > 3), 0),
                  IIF(EXISTS (SELECT 1
                                FROM detalles_de_diario l
                                JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable
                                LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
                               WHERE l.idf_documento_contable = d.id_documento_contable AND %2 = 3), 'S', 'N')
             FROM documentos td
             JOIN documentos_contables d ON d.idf_documento = td.id_documento
             JOIN periodos_mensuales m   ON m.id_periodo_mensual = d.idf_periodo_mensual
             JOIN periodos_anuales a     ON a.id_periodo_anual = m.idf_periodo_anual
            WHERE td.idf_empresa = :empresa AND td.solo_cierre_y_apertura = 'C' AND %3
            ORDER BY 2, d.secuencia_mes_fiscal)")
                              .arg(sql_posicion_del_mes(), Definition::piece("clase_de_cuenta c tc"),
                                   condicion::sigue_vigente),
                          meses.back().idf_empresa);
       c.fetch(cierre.ano, cierre.lugar, correlativo, mes, numero, tipo, cierre.repartido,
               cierre.toca_el_capital);) {
    cierre.termina_el_ano = correlativo >= 12;
    cierre.cual = mes + ": asiento " + numero + ", \"" + tipo + "\"";
    mirar(cierre, meses.back());
  }
  // The loop ends after the last row but also when a fetch fails; only the fault tells these
  // apart.
  return bd.fault();
}

}  // namespace

Fault leer_si_hay_resultados(const Text& id_periodo_mensual, bool& hay) {
  std::vector<SaldoDeCuenta> saldos;
  const Fault fallo = leer_saldos_al_fin_del_mes(id_periodo_mensual, saldos);
  // Looks at each account by itself, because the total may hide open balances: income of -500 and
  // expenses of 500 add up to 0, but still have to be closed. `hay` is set even after a fault, so
  // check the fault first.
  hay = std::ranges::any_of(saldos,
                            [](const SaldoDeCuenta& s) { return s.clasificacion >= 4 && s.saldo != 0; });
  return fallo;
}

Fault leer_si_falta_repetir_el_cierre_anual(const Text& id_periodo_mensual, bool& falta) {
  falta = false;
  const Fault fallo = leer_cierres(id_periodo_mensual, [&](const Cierre& cierre, const MesFiscal& este) {
    falta |= cierre.termina_el_ano && cierre.lugar == este.lugar;
  });
  // The balances are read only if the month has an annual closing entry. The answer then replaces
  // `falta`, which so far only meant that there is such an entry.
  return fallo || !falta ? fallo : leer_si_hay_resultados(id_periodo_mensual, falta);
}

Fault leer_si_falta_cerrar_otro_ano(const Text& id_periodo_mensual, bool& falta) {
  falta = false;
  std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  const Text ano = meses.empty() ? Text("") : meses.back().ano;
  // Leaves only earlier years, so that `meses.back()` becomes the last month of the year before.
  std::erase_if(meses, [&](const MesFiscal& mes) { return mes.ano == ano; });
  // Either the read failed, which the fault tells, or the company has no earlier year; then
  // `falta` stays false.
  if (meses.empty()) return conexionbd.of_bd().fault();
  const MesFiscal& ultimo = meses.back();
  bool se_cerro = false;
  // Two kinds of entry settle the earlier year. One is an annual entry in its last month, if that
  // month is closed; while it is open, the balances decide. The other is an entry early in the
  // current year, such as month 1 of 2025 for 2024, but only if it closed a result other than 0
  // and has a line for equity.
  const Fault fallo = leer_cierres(id_periodo_mensual, [&](const Cierre& cierre, const MesFiscal&) {
    se_cerro |= cierre.termina_el_ano
                    ? ultimo.cerrado && cierre.lugar == ultimo.lugar
                    : cierre.ano == ano && cierre.repartido != 0 && cierre.toca_el_capital == "S";
  });
  return fallo || se_cerro ? fallo : leer_si_hay_resultados(ultimo.id_periodo_mensual, falta);
}

Fault leer_cierres_anuales_posteriores(const Text& id_periodo_mensual, Text& cuales) {
  cuales = "";
  return leer_cierres(id_periodo_mensual, [&](const Cierre& cierre, const MesFiscal& este) {
    // Entries of the month itself aren't listed, but those of any later month are, whether or not
    // it ends a year. Each starts with a line break, so the caller can put its own text before the
    // list.
    if (cierre.lugar > este.lugar) cuales += "\r\n" + cierre.cual;
  });
}

Fault leer_resultado_repartido(const Text& id_periodo_mensual, Number& repartido) {
  repartido = 0;
  return leer_cierres(id_periodo_mensual, [&](const Cierre& cierre, const MesFiscal& este) {
    // Entries in the year's early months are left out, because they distributed the result of the
    // year before. A year closed twice, with 400 and then a correction of -50, gives 350.
    if (cierre.termina_el_ano && cierre.ano == este.ano && cierre.lugar <= este.lugar)
      repartido += cierre.repartido;
  });
}
