// Finds the entries that have closed all accounts.
#include "common/cierre_total.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/values/functions.h"

// The closing entries, the last one first, back to where accounts were opened again; without those that were
// reversed since. Where the year has a closing month, all accounts may have been closed before it.
static std::vector<AsientoDeCierre> asientos_de_cierre(const Text& id_mes) {
  std::vector<AsientoDeCierre> asientos;
  Text uso, documento, cuenta;
  Number cantidad;
  for (auto c = conexionbd.of_bd().cursor(R"(
           SELECT td.solo_cierre_y_apertura, d.id_documento_contable, l.idf_cuenta_contable, l.cantidad
             FROM documentos td
             JOIN documentos_contables d ON d.idf_documento = td.id_documento
             JOIN periodos_mensuales m   ON m.id_periodo_mensual = d.idf_periodo_mensual || ''
             JOIN periodos_mensuales fin ON fin.id_periodo_mensual = :mes
                                        AND fin.idf_periodo_anual = m.idf_periodo_anual
             JOIN detalles_de_diario l   ON l.idf_documento_contable = d.id_documento_contable
            WHERE td.idf_empresa = :empresa AND td.solo_cierre_y_apertura IN ('A', 'C')
              AND m.correlativo BETWEEN MINVALUE(fin.correlativo, 12) AND fin.correlativo
              AND d.estado_del_documento IS DISTINCT FROM '3' AND l.cantidad <> 0
              AND NOT EXISTS (SELECT 1 FROM documentos_contables r
                                JOIN periodos_mensuales suyo ON suyo.id_periodo_mensual = r.idf_periodo_mensual
                               WHERE r.id_documento_contable = d.idf_documento_anulacion
                                 AND suyo.idf_periodo_anual = fin.idf_periodo_anual
                                 AND suyo.correlativo <= fin.correlativo)
            ORDER BY m.correlativo DESC, d.secuencia_mes_fiscal DESC, d.id_documento_contable DESC)",
                                          id_mes, gs_id_empresa);
       c.fetch(uso, documento, cuenta, cantidad) && uso != "A";) {
    if (asientos.empty() || asientos.back().id_documento_contable != documento)
      asientos.push_back({documento, {}});
    asientos.back().cantidades[cuenta] += cantidad;
  }
  return asientos;
}

// They begin where most accounts of the balance sheet held something, and have left less than half of it:
// something may have been corrected behind them. One that opened more accounts than it closed has distributed
// the profit.
std::vector<AsientoDeCierre> cierre_total(const Text& id_periodo_mensual) {
  const std::vector<AsientoDeCierre> asientos = asientos_de_cierre(id_periodo_mensual);
  const Saldos al_fin = asientos.empty() ? Saldos() : saldos_al_fin_del_mes(id_periodo_mensual);
  if (!al_fin) return {};
  std::map<Text, Number> saldos;
  Number suma;
  int abiertas = 0;
  const auto contar = [&](const Number& saldo, int veces) {
    suma += abs(saldo) * veces;
    if (saldo != 0) abiertas += veces;
  };
  for (const SaldoDeCuenta& s : *al_fin)
    if (s.clasificacion <= 3) contar(saldos[s.id_cuenta_contable] = s.saldo, 1);

  std::vector<AsientoDeCierre> cierre;
  std::size_t suyos = 0;
  const Number queda = suma;
  Number habia = suma;
  int mas_abiertas = abiertas;
  for (const AsientoDeCierre& asiento : asientos) {
    const int dejo = abiertas;
    for (const auto& [cuenta, cantidad] : asiento.cantidades)
      if (const auto saldo = saldos.find(cuenta); saldo != saldos.end()) {
        contar(saldo->second, -1);
        contar(saldo->second -= cantidad, 1);
      }
    if (abiertas >= dejo) cierre.push_back(asiento);
    if (abiertas <= mas_abiertas) continue;
    mas_abiertas = abiertas;
    habia = suma;
    suyos = cierre.size();
  }
  cierre.resize(queda * 2 < habia ? suyos : 0);
  return cierre;
}

Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual) {
  Saldos movimiento = movimiento_del_mes(id_periodo_mensual);
  const std::vector<AsientoDeCierre> cierre = cierre_total(id_periodo_mensual);
  if (!movimiento || cierre.empty()) return movimiento;
  const Saldos cuentas = saldos_al_fin_del_mes(id_periodo_mensual);
  if (!cuentas) return cuentas;
  for (SaldoDeCuenta s : *cuentas)
    for (const AsientoDeCierre& asiento : cierre)
      if (const auto suya = asiento.cantidades.find(s.id_cuenta_contable); suya != asiento.cantidades.end()) {
        s.saldo = -suya->second;
        movimiento->push_back(s);
      }
  return movimiento;
}
