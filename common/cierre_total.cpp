// Finds the entries after which the company has no assets any more.
#include "common/cierre_total.h"

#include <map>
#include <ranges>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/values/functions.h"

namespace {

using Cantidades = std::map<Text, Number>;  // by account

struct Asiento {
  Text id_documento_contable;
  bool cierra;  // as its type says; the others open
  Cantidades cantidades;
  Number en_activo, en_pasivo_y_capital;
};

Number suma(const Cantidades& saldos) {
  Number suma;
  for (const auto& [cuenta, saldo] : saldos) suma += abs(saldo);
  return suma;
}

// Those of a month in their order; none where no closing entry touches an asset, as in most months. One that
// was reversed in the same month has left nothing.
std::vector<Asiento> asientos_de_cierre_y_apertura(const Text& id_mes) {
  std::vector<Asiento> asientos;
  bool toca_el_activo = false;
  Text documento, uso, cuenta;
  Number clase, cantidad;
  for (auto c = conexionbd.of_bd().cursor(R"(
           SELECT d.id_documento_contable, td.solo_cierre_y_apertura, l.idf_cuenta_contable,
                  COALESCE(tc.clasificacion, 1), l.cantidad
             FROM documentos td
             JOIN documentos_contables d  ON d.idf_documento = td.id_documento
             JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
             JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable || ''
             LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
            WHERE td.idf_empresa = :empresa AND td.solo_cierre_y_apertura IN ('A', 'C')
              AND d.idf_periodo_mensual || '' = :mes
              AND NOT EXISTS (SELECT 1 FROM documentos_contables r
                               WHERE r.id_documento_contable = d.idf_documento_anulacion
                                 AND r.idf_periodo_mensual = d.idf_periodo_mensual)
            ORDER BY d.secuencia_mes_fiscal, d.id_documento_contable)",
                                          gs_id_empresa, id_mes);
       c.fetch(documento, uso, cuenta, clase, cantidad);) {
    if (asientos.empty() || asientos.back().id_documento_contable != documento)
      asientos.push_back({documento, uso == "C", {}, {}, {}});
    asientos.back().cantidades[cuenta] += cantidad;
    if (clase == 1) asientos.back().en_activo += cantidad;
    if (clase == 2 || clase == 3) asientos.back().en_pasivo_y_capital += cantidad;
    toca_el_activo |= uso == "C" && clase == 1;
  }
  if (!toca_el_activo) asientos.clear();
  return asientos;
}

// What was corrected behind such an entry is still there: it takes nearly all. One that takes the inventory
// to the costs may do so, too, but not against the capital.
std::vector<Asiento> cierre_total(const Text& id_mes) {
  std::vector<Asiento> asientos = asientos_de_cierre_y_apertura(id_mes);
  if (asientos.empty()) return {};
  const Saldos saldos = saldos_al_fin_del_mes(id_mes);
  if (!saldos) return {};
  Cantidades activo;
  for (const SaldoDeCuenta& s : *saldos)
    if (s.clasificacion == 1) activo[s.id_cuenta_contable] = s.saldo;

  std::vector<Asiento> del_cierre;  // the last one first
  std::vector<Asiento> aperturas;
  for (Asiento& asiento : std::views::reverse(asientos)) {
    const Number despues = suma(activo);
    for (const auto& [cuenta, cantidad] : asiento.cantidades)
      if (const auto saldo = activo.find(cuenta); saldo != activo.end()) saldo->second -= cantidad;
    if (!asiento.cierra) {
      aperturas.push_back(std::move(asiento));
    } else if (asiento.en_activo * asiento.en_pasivo_y_capital < 0 && despues * 10 < suma(activo)) {
      del_cierre.push_back(std::move(asiento));
      std::ranges::move(aperturas, std::back_inserter(del_cierre));
      aperturas.clear();
    }
  }
  return del_cierre;
}

}  // namespace

Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual) {
  Saldos movimiento = movimiento_del_mes(id_periodo_mensual);
  if (!movimiento) return movimiento;
  Cantidades cerrado;
  for (const Asiento& asiento : cierre_total(id_periodo_mensual))
    for (const auto& [cuenta, cantidad] : asiento.cantidades) cerrado[cuenta] += cantidad;
  for (SaldoDeCuenta& s : *movimiento)
    if (const auto suyo = cerrado.find(s.id_cuenta_contable); suyo != cerrado.end()) s.saldo -= suyo->second;
  return movimiento;
}

Text cierres_totales(const Text& id_periodo_mensual) {
  Text cuales;
  for (const Asiento& asiento : cierre_total(id_periodo_mensual))
    if (asiento.cierra) cuales += "," + asiento.id_documento_contable + ",";
  return cuales;
}
