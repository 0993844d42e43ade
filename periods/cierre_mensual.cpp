// Adds balances up and stores them, month after month, while nobody else closes, opens or writes there.
#include "periods/cierre_mensual.h"

#include <algorithm>
#include <map>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/codigos_de_documentos.h"
#include "common/periodos.h"
#include "common/saldos.h"
#include "common/salvar.h"
#include "runtime/datawindow/definition.h"
#include "runtime/window/progress.h"

namespace {

Fault ultimo_fallo() {
  const Connection& bd = conexionbd.of_bd();
  return bd.fault();
}

template <class... A>
Fault ejecutar(const char* sql, const A&... argumentos) {
  return conexionbd.of_bd().execute(sql, argumentos...) < 0 ? ultimo_fallo() : Fault();
}

Fault ejecutar_en_todas(const char* sql, const std::vector<Value>& filas) {
  return conexionbd.of_bd().execute_all(sql, filas) < 0 ? ultimo_fallo() : Fault();
}

Fault poner_estado(const Text& id_mes, const char* abierto) {
  if (Fault fallo = bloquear_mes(id_mes)) return fallo;
  return ejecutar("UPDATE periodos_mensuales SET periodo_abierto = :abierto WHERE id_periodo_mensual = :mes",
                  abierto, id_mes);
}

Fault borrar_saldos(const Text& id_mes) {
  return ejecutar("DELETE FROM saldos_mensuales WHERE idf_periodo_mensual = :mes", id_mes);
}

// What the accounts hold, from one month to the next.
class SaldosQueSiguen {
 public:
  void sumar(const std::vector<SaldoDeCuenta>& cuentas) {
    for (const SaldoDeCuenta& s : cuentas) saldos_[s.id_cuenta_contable.text()] += s.saldo;
  }

  Fault guardar(const Text& id_mes) const {
    if (Fault fallo = borrar_saldos(id_mes)) return fallo;
    std::vector<Value> filas;
    for (const auto& [cuenta, saldo] : saldos_) filas.insert(filas.end(), {id_mes, cuenta, saldo});
    return ejecutar_en_todas(
        "INSERT INTO saldos_mensuales (idf_periodo_mensual, idf_cuenta_contable, saldo) "
        "VALUES (:mes, :cuenta, :saldo)",
        filas);
  }

 private:
  std::map<QString, Number> saldos_;
};

// The last one of these months may be closed once the one before it in its year is.
Fault revisar_que_le_toque(const std::vector<MesFiscal>& meses) {
  if (meses.size() < 2) return {};
  const MesFiscal &anterior = meses[meses.size() - 2], &este = meses.back();
  if (anterior.cerrado || anterior.ano != este.ano) return {};
  const auto primero =
      std::ranges::find_if(meses, [&](const MesFiscal& mes) { return mes.ano == este.ano && !mes.cerrado; });
  return {"Problema...", "No puedo cerrar un período que tiene períodos abiertos antes. Cierre primero " +
                             f_nombre_periodo_mensual(primero->id_periodo_mensual) + "."};
}

// Months of later years that are closed keep their balances, with what has changed before them.
Fault cerrar(const Text& id_mes) {
  Progress progreso("Cerrando el período", 4);
  progreso.step("Buscando los períodos");
  if (Fault fallo = esperar_turno(id_mes)) return fallo;
  if (Fault fallo = bloquear_mes_abierto(id_mes)) return fallo;
  const std::vector<MesFiscal> meses = meses_hasta(id_mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  if (Fault fallo = revisar_que_le_toque(meses)) return fallo;
  const Text ano = meses.back().ano;
  std::vector<MesFiscal> siguientes = meses_despues_de(id_mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  while (!siguientes.empty() && !siguientes.back().cerrado) siguientes.pop_back();

  progreso.step("Sumando los saldos de las cuentas");
  SaldosQueSiguen saldos;
  std::vector<SaldoDeCuenta> cuentas;
  if (Fault fallo = leer_saldos_al_fin_del_mes(id_mes, cuentas)) return fallo;
  saldos.sumar(cuentas);
  progreso.step("Guardando los saldos de las cuentas");
  if (Fault fallo = saldos.guardar(id_mes)) return fallo;
  if (Fault fallo = poner_estado(id_mes, "N")) return fallo;

  progreso.step("Poniendo al día los meses posteriores");
  int puestos = 0;
  for (const MesFiscal& mes : siguientes) {
    progreso.reach(puestos++, qint64(siguientes.size()));
    if (Fault fallo = leer_movimiento_del_mes(mes.id_periodo_mensual, cuentas)) return fallo;
    saldos.sumar(cuentas);
    if (!mes.cerrado) continue;
    if (Fault fallo = mes.ano == ano ? poner_estado(mes.id_periodo_mensual, "S")
                                     : saldos.guardar(mes.id_periodo_mensual))
      return fallo;
  }
  return {};
}

Fault abrir(const Text& id_mes) {
  Progress progreso("Abriendo los períodos", 3);
  progreso.step("Buscando los períodos");
  if (Fault fallo = esperar_turno(id_mes)) return fallo;
  std::vector<MesFiscal> meses = meses_hasta(id_mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  meses.erase(meses.begin(), meses.end() - 1);
  for (const MesFiscal& mes : meses_despues_de(id_mes))
    if (mes.ano == meses.front().ano) meses.push_back(mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  progreso.step("Esperando a quien trabaja en ellos");
  std::vector<Value> ids;
  for (const MesFiscal& mes : meses) {
    progreso.reach(qint64(ids.size()), qint64(meses.size()));
    if (Fault fallo = bloquear_mes(mes.id_periodo_mensual)) return fallo;
    ids.push_back(mes.id_periodo_mensual);
  }
  progreso.step("Abriendo los períodos");
  if (Fault fallo = ejecutar_en_todas(
          "UPDATE periodos_mensuales SET periodo_abierto = 'S' WHERE id_periodo_mensual = :mes", ids))
    return fallo;
  return ejecutar_en_todas("DELETE FROM saldos_mensuales WHERE idf_periodo_mensual = :mes", ids);
}

// Whether the month holds an entry that closes its year. Those of earlier months have closed the one before.
Fault leer_si_hay_cierre_anual(const Text& id_mes, bool& hay) {
  hay = conexionbd.of_bd()
            .select(QString(R"(
      SELECT FIRST 1 1
        FROM documentos_contables d
        JOIN documentos td        ON td.id_documento = d.idf_documento AND td.solo_cierre_y_apertura = 'C'
        JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_mensual AND m.correlativo >= 12
       WHERE d.idf_periodo_mensual = :mes AND %1)")
                        .arg(condicion::sigue_vigente),
                    id_mes)
            .value_or(0) == 1;
  return ultimo_fallo();
}

// Whether an entry of the month's year, before its end, has closed the year before.
Fault leer_si_se_cerro_despues(const Text& id_mes, bool& se_cerro) {
  se_cerro = conexionbd.of_bd()
                 .select(QString(R"(
      SELECT FIRST 1 1
        FROM periodos_mensuales este
        JOIN periodos_anuales a     ON a.id_periodo_anual = este.idf_periodo_anual
        JOIN documentos td          ON td.idf_empresa = a.idf_empresa AND td.solo_cierre_y_apertura = 'C'
        JOIN documentos_contables d ON d.idf_documento = td.id_documento
        JOIN periodos_mensuales m   ON m.id_periodo_mensual = d.idf_periodo_mensual
                                   AND m.idf_periodo_anual || '' = a.id_periodo_anual AND m.correlativo < 12
       WHERE este.id_periodo_mensual = :mes AND %1)")
                             .arg(condicion::sigue_vigente),
                         id_mes)
                 .value_or(0) == 1;
  return ultimo_fallo();
}

std::vector<MesFiscal> meses_de_anos_anteriores(const Text& id_mes) {
  std::vector<MesFiscal> meses = meses_hasta(id_mes);
  const Text ano = meses.empty() ? Text("") : meses.back().ano;
  while (!meses.empty() && meses.back().ano == ano) meses.pop_back();
  return meses;
}

// Whether income, costs or expenses hold a balance at the end of the month.
Fault leer_si_hay_resultados(const Text& id_mes, bool& hay) {
  std::vector<SaldoDeCuenta> saldos;
  const Fault fallo = leer_saldos_al_fin_del_mes(id_mes, saldos);
  hay = std::ranges::any_of(saldos,
                            [](const SaldoDeCuenta& s) { return s.clasificacion >= 4 && s.saldo != 0; });
  return fallo;
}

}  // namespace

Fault esperar_turno(const Text& id_periodo_mensual) {
  const std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (Fault fallo = ultimo_fallo()) return fallo;
  if (!meses.empty()) return bloquear_mes(meses.front().id_periodo_mensual);
  if (Fault fallo = bloquear_mes(id_periodo_mensual)) return fallo;  // somebody may have deleted it
  return {"Problema...",
          "El período no tiene número, porque le falta su fecha. Escríbala en \"Períodos contables anuales y "
          "mensuales\" y abra de nuevo el programa."};
}

Fault revisar_que_le_toque_cerrarse(const Text& id_periodo_mensual) {
  const std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (Fault fallo = ultimo_fallo()) return fallo;
  return revisar_que_le_toque(meses);
}

Fault leer_si_falta_repetir_el_cierre_anual(const Text& id_periodo_mensual, bool& falta) {
  const Fault fallo = leer_si_hay_cierre_anual(id_periodo_mensual, falta);
  return fallo || !falta ? fallo : leer_si_hay_resultados(id_periodo_mensual, falta);
}

Fault leer_si_falta_cerrar_otro_ano(const Text& id_periodo_mensual, bool& falta) {
  falta = false;
  const std::vector<MesFiscal> meses = meses_de_anos_anteriores(id_periodo_mensual);
  if (Fault fallo = ultimo_fallo(); fallo || meses.empty()) return fallo;
  const MesFiscal& ultimo = meses.back();
  bool se_cerro = false;
  if (ultimo.cerrado)
    if (Fault fallo = leer_si_hay_cierre_anual(ultimo.id_periodo_mensual, se_cerro)) return fallo;
  if (!se_cerro)
    if (Fault fallo = leer_si_se_cerro_despues(id_periodo_mensual, se_cerro)) return fallo;
  return se_cerro ? Fault() : leer_si_hay_resultados(ultimo.id_periodo_mensual, falta);
}

Fault leer_cierres_anuales_posteriores(const Text& id_periodo_mensual, Text& cuales) {
  const QString consulta =
      QString(R"(
      SELECT COALESCE(m.nombre, ''), COALESCE(td.nombre, ''), COALESCE(d.secuencia_mes_fiscal, d.numero, '')
        FROM periodos_mensuales este
        JOIN periodos_anuales su_ano ON su_ano.id_periodo_anual = este.idf_periodo_anual
        JOIN documentos td           ON td.idf_empresa = su_ano.idf_empresa AND td.solo_cierre_y_apertura = 'C'
        JOIN documentos_contables d  ON d.idf_documento = td.id_documento
        JOIN periodos_mensuales m    ON m.id_periodo_mensual = d.idf_periodo_mensual
        JOIN periodos_anuales a      ON a.id_periodo_anual = m.idf_periodo_anual
       WHERE este.id_periodo_mensual = :mes
         AND %1 > %2 AND %3
       ORDER BY %1, d.secuencia_mes_fiscal)")
          .arg(lugar_del_mes(), lugar_del_mes("su_ano", "este"), condicion::sigue_vigente);
  cuales = "";
  Text mes, tipo, numero;
  for (auto cierres = conexionbd.of_bd().cursor(consulta, id_periodo_mensual);
       cierres.fetch(mes, tipo, numero);)
    cuales += "\r\n" + mes + ": asiento " + numero + ", \"" + tipo + "\"";
  return ultimo_fallo();
}

Fault leer_resultado_repartido(const Text& id_periodo_mensual, Number& repartido) {
  repartido = conexionbd.of_bd()
                  .select(QString(R"(
      SELECT COALESCE(SUM(l.cantidad), 0)
        FROM periodos_mensuales este
        JOIN periodos_anuales a      ON a.id_periodo_anual = este.idf_periodo_anual
        JOIN documentos td           ON td.idf_empresa = a.idf_empresa AND td.solo_cierre_y_apertura = 'C'
        JOIN documentos_contables d  ON d.idf_documento = td.id_documento
        JOIN periodos_mensuales m    ON m.id_periodo_mensual = d.idf_periodo_mensual
                                    AND m.idf_periodo_anual || '' = a.id_periodo_anual
                                    AND m.correlativo BETWEEN 12 AND este.correlativo
        JOIN detalles_de_diario l    ON l.idf_documento_contable = d.id_documento_contable
        JOIN cuentas_contables c     ON c.id_cuenta_contable = l.idf_cuenta_contable || ''
        LEFT JOIN tipos_de_cuenta tc ON tc.id_tipo_de_cuenta = c.idf_tipo_de_cuenta
       WHERE este.id_periodo_mensual = :mes AND %1 AND %2 > 3)")
                              .arg(condicion::sigue_vigente, Definition::piece("clase_de_cuenta c tc")),
                          id_periodo_mensual)
                  .value_or(0);
  return ultimo_fallo();
}

int cerrar_mes(const Text& id_periodo_mensual) {
  return salvar_listas({}, [&] { return cerrar(id_periodo_mensual); });
}

int abrir_mes(const Text& id_periodo_mensual) {
  return salvar_listas({}, [&] { return abrir(id_periodo_mensual); });
}
