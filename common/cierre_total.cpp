// Finds the entries after which the company has no assets any more.
#include "common/cierre_total.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

namespace {

using Cantidades = std::map<Text, Number>;  // by account

struct Asiento {
  Text mes, id_documento_contable;
  Text uso;  // "A" opens, "C" closes, "N" does neither
  Cantidades cantidades = {};
  std::set<Text> activo = {}, lo_demas = {};  // its accounts
  Cantidades queda = {};                      // behind it, in those of the balance sheet
  bool es_del_cierre_total = false;

  bool cierra_activo() const { return uso == "C" && !activo.empty(); }
  bool cierra_o_abre() const { return uso == "A" || cierra_activo(); }
};

// Those of a month in their order; none where no closing entry touches an asset, as in most months. One that
// was reversed in the same month has left nothing. Where all accounts were closed before the closing month,
// and it opens none, they are those of the last one. DISTINCT has the database look once at what each is for,
// not once for each line.
std::vector<Asiento> asientos_de_cierre_y_apertura(const Text& id_mes) {
  std::vector<Asiento> asientos;
  Text mes, documento, uso, cuenta;
  Number clase, cantidad;
  for (auto c = conexionbd.of_bd().cursor(
           QString(R"(
           SELECT d.mes, d.id_documento_contable, d.uso, l.idf_cuenta_contable, %3, l.cantidad
             FROM (SELECT DISTINCT m.id_periodo_mensual mes, d.id_documento_contable, d.secuencia_mes_fiscal,
                          IIF(%1, 'A', IIF(d.estado_del_documento IS DISTINCT FROM '3' AND %2, 'C', 'N')) uso
                     FROM documentos td
                     JOIN documentos_contables d ON d.idf_documento = td.id_documento
                     JOIN periodos_mensuales m   ON m.id_periodo_mensual = d.idf_periodo_mensual || ''
                     JOIN periodos_mensuales fin ON fin.id_periodo_mensual = :mes
                    WHERE td.idf_empresa = :empresa AND td.solo_cierre_y_apertura IN ('A', 'C')
                      AND m.idf_periodo_anual = fin.idf_periodo_anual
                      AND m.correlativo BETWEEN MINVALUE(fin.correlativo, 12) AND fin.correlativo
                      AND NOT EXISTS (SELECT 1 FROM documentos_contables r
                                       WHERE r.id_documento_contable = d.idf_documento_anulacion
                                         AND r.idf_periodo_mensual = d.idf_periodo_mensual)) d
             JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
             JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable || ''
             LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
            WHERE l.cantidad <> 0
            ORDER BY d.secuencia_mes_fiscal, d.id_documento_contable)")
               .arg(Definition::piece("es_de_apertura d td"), Definition::piece("es_de_cierre d td"),
                    Definition::piece("clase_de_cuenta c tc")),
           id_mes, gs_id_empresa);
       c.fetch(mes, documento, uso, cuenta, clase, cantidad);) {
    if (asientos.empty() || asientos.back().id_documento_contable != documento)
      asientos.push_back({mes, documento, uso});
    Asiento& asiento = asientos.back();
    asiento.cantidades[cuenta] += cantidad;
    (clase == 1 ? asiento.activo : asiento.lo_demas).insert(cuenta);
  }
  const auto de_este_mes = [&](const Asiento& asiento) { return asiento.mes == id_mes; };
  const bool tiene_los_suyos = std::ranges::any_of(
      asientos, [&](const Asiento& asiento) { return de_este_mes(asiento) && asiento.cierra_o_abre(); });
  std::erase_if(asientos, [&](const Asiento& asiento) { return de_este_mes(asiento) != tiene_los_suyos; });
  if (std::ranges::none_of(asientos, &Asiento::cierra_activo)) asientos.clear();
  return asientos;
}

// Whether it turns to zero most accounts that it takes against another one. What was corrected behind it is
// still in some, little beside what it took from an asset; whoever distributes the profit leaves it in the
// capital.
bool deja_en_cero(const Asiento& asiento, const std::set<Text>& contra) {
  int en_cero = 0;
  for (const auto& [cuenta, saldo] : asiento.queda) {
    if (contra.contains(cuenta)) continue;
    const bool queda_poco =
        asiento.activo.contains(cuenta) && abs(saldo) * 2 < abs(asiento.cantidades.at(cuenta));
    en_cero += saldo == 0 || queda_poco ? 1 : -1;
  }
  return en_cero > 0;
}

// Who closes all accounts in several entries does so against one account, which takes the place of the others
// until the last one. An entry that has several accounts on either side stands for itself, or beside others
// of its kind.
std::vector<Asiento*> con_los_que_lo_completan(Asiento& asiento, std::vector<Asiento>& asientos) {
  std::vector<Asiento*> juntos{&asiento};
  const std::set<Text>& lado = asiento.lo_demas.size() == 1 ? asiento.lo_demas : asiento.activo;
  if (lado.size() > 1 && !asiento.lo_demas.empty()) {
    for (Asiento& otro : asientos)
      if (&otro != &asiento && otro.cierra_activo() && deja_en_cero(otro, {})) juntos.push_back(&otro);
    return juntos;
  }
  if (!deja_en_cero(asiento, lado)) return {};
  for (Asiento& otro : asientos)
    if (&otro != &asiento && otro.uso != "A" && deja_en_cero(otro, lado) &&
        std::ranges::any_of(lado, [&](const Text& cuenta) { return otro.cantidades.contains(cuenta); }))
      juntos.push_back(&otro);
  return juntos;
}

// Whether they take nearly all assets. An account of which they take little has only paid something.
bool toman_el_activo(const std::vector<Asiento*>& asientos, const Cantidades& activo) {
  Number tomado, queda;
  for (const auto& [cuenta, saldo] : activo) {
    Number suyo;
    for (const Asiento* asiento : asientos)
      if (asiento->cantidades.contains(cuenta)) suyo += abs(asiento->cantidades.at(cuenta));
    tomado += suyo;
    if (suyo * 10 < abs(saldo)) queda += abs(saldo);
  }
  return queda * 10 < tomado;
}

void quitar(const Asiento& asiento, Cantidades& saldos) {
  for (const auto& [cuenta, cantidad] : asiento.cantidades)
    if (const auto saldo = saldos.find(cuenta); saldo != saldos.end()) saldo->second -= cantidad;
}

// Only what closes counts: the inventory on its way to the costs may be nearly all assets, too.
std::vector<Asiento> cierre_total(const Text& id_mes) {
  std::vector<Asiento> asientos = asientos_de_cierre_y_apertura(id_mes);
  if (asientos.empty()) return {};
  const Saldos saldos = saldos_al_fin_del_mes(asientos.front().mes);
  if (!saldos) return {};
  Cantidades activo, balance;
  for (const SaldoDeCuenta& s : *saldos) {
    if (s.clasificacion == 1) activo[s.id_cuenta_contable] = s.saldo;
    if (s.clasificacion <= 3) balance[s.id_cuenta_contable] = s.saldo;
  }
  for (Asiento& asiento : std::views::reverse(asientos)) {
    for (const auto& [cuenta, saldo] : balance)
      if (asiento.cantidades.contains(cuenta)) asiento.queda[cuenta] = saldo;
    quitar(asiento, balance);
  }

  std::vector<Asiento*> aperturas;  // behind the entry
  for (Asiento& asiento : std::views::reverse(asientos)) {
    if (asiento.uso == "A") aperturas.push_back(&asiento);
    if (asiento.uso == "C") {
      const std::vector<Asiento*> juntos = con_los_que_lo_completan(asiento, asientos);
      if (std::ranges::any_of(juntos, &Asiento::cierra_activo) && toman_el_activo(juntos, activo)) {
        for (Asiento* suyo : juntos) suyo->es_del_cierre_total = true;
        for (Asiento* apertura : std::exchange(aperturas, {})) apertura->es_del_cierre_total = true;
      }
    }
    quitar(asiento, activo);
  }
  std::erase_if(asientos, [](const Asiento& asiento) { return !asiento.es_del_cierre_total; });
  return asientos;
}

}  // namespace

Saldos movimiento_sin_el_cierre_total(const Text& id_periodo_mensual) {
  const std::vector<Asiento> cierre = cierre_total(id_periodo_mensual);
  const Saldos movimiento = movimiento_del_mes(id_periodo_mensual);
  if (!movimiento || cierre.empty()) return movimiento;
  Cantidades sin_cerrar;
  for (const SaldoDeCuenta& s : *movimiento) sin_cerrar[s.id_cuenta_contable] = s.saldo;
  for (const Asiento& asiento : cierre)
    for (const auto& [cuenta, cantidad] : asiento.cantidades) sin_cerrar[cuenta] -= cantidad;
  Saldos cuentas = saldos_al_fin_del_mes(id_periodo_mensual);  // the month may have no entry on some of them
  if (cuentas)
    for (SaldoDeCuenta& s : *cuentas) s.saldo = sin_cerrar[s.id_cuenta_contable];
  return cuentas;
}

Text cierres_totales(const Text& id_periodo_mensual) {
  Text cuales;
  for (const Asiento& asiento : cierre_total(id_periodo_mensual))
    if (asiento.uso != "A") cuales += "," + asiento.id_documento_contable + ",";
  return cuales;
}
