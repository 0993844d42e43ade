// Adds up the balances of months and stores them, while no other workstation can close, open or change these
// months.
#include "periods/cierre_mensual.h"

#include <algorithm>
#include <map>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/periodos.h"
#include "common/saldos.h"
#include "common/salvar.h"
#include "runtime/window/progress.h"

namespace {

// Asks the shared main connection for its last fault. meses_hasta() and meses_despues_de() return
// plain lists, so their callers ask here afterwards; otherwise a failed read would look like a
// short or empty list.
Fault ultimo_fallo() {
  const Connection& bd = conexionbd.of_bd();
  return bd.fault();
}

template <class... A>
Fault ejecutar(const char* sql, const A&... argumentos) {
  // Only a negative result is a fault. 0 rows is a success, so the balances of a month that has
  // none can be deleted, too.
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

// The balances of the accounts, updated month by month.
class SaldosQueSiguen {
 public:
  // Adds to the sums already held, and an account seen for the first time starts at 0. So the
  // first call takes the balances at the end of a month, and each further call only what was
  // booked in the next month.
  void sumar(const std::vector<SaldoDeCuenta>& cuentas) {
    for (const SaldoDeCuenta& s : cuentas) saldos_[s.id_cuenta_contable.text()] += s.saldo;
  }

  Fault guardar(const Text& id_mes) const {
    // Removes the stored rows first, so that a month closed earlier gets its balances replaced
    // instead of doubled.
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

// Returns a fault if the last month in `meses` can't be closed yet, because the month before it is still open
// and belongs to the same year.
Fault revisar_que_le_toque(const std::vector<MesFiscal>& meses) {
  if (meses.size() < 2) return {};
  const MesFiscal &anterior = meses[meses.size() - 2], &este = meses.back();
  // Only the month just before matters, and only within the year: the first month of 2025 can be
  // closed while the last month of 2024 is still open.
  if (anterior.cerrado || anterior.ano != este.ano) return {};
  // Names the earliest open month, because that one has to be closed first: for April, with
  // February and March open, it names February. The search finds at least `anterior`, so its
  // result can be dereferenced without a check.
  const auto primero =
      std::ranges::find_if(meses, [&](const MesFiscal& mes) { return mes.ano == este.ano && !mes.cerrado; });
  return {"Problema...", "No puedo cerrar un período que tiene períodos abiertos antes. Cierre primero " +
                             f_nombre_periodo_mensual(primero->id_periodo_mensual) + "."};
}

// Closed months of later years get new balances, because earlier amounts may have changed.
Fault cerrar(const Text& id_mes) {
  Progress progreso("Cerrando el período", 4);
  progreso.step("Buscando los períodos");
  // Must come before the lists of months are read, because another closing could change them. It
  // also returns a fault if meses_hasta() finds nothing, so `meses.back()` below has a month.
  if (Fault fallo = bloquear_cierres(id_mes)) return fallo;
  if (Fault fallo = bloquear_mes_abierto(id_mes)) return fallo;
  const std::vector<MesFiscal> meses = meses_hasta(id_mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  if (Fault fallo = revisar_que_le_toque(meses)) return fallo;
  const Text ano = meses.back().ano;
  // Open months after the last closed one are dropped, because nothing is stored for them. Open
  // months before a closed one stay: their amounts are part of its balance.
  std::vector<MesFiscal> siguientes = meses_despues_de(id_mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  while (!siguientes.empty() && !siguientes.back().cerrado) siguientes.pop_back();

  progreso.step("Sumando los saldos de las cuentas");
  SaldosQueSiguen saldos;
  std::vector<SaldoDeCuenta> cuentas;
  // These balances are the starting point for all later months, so they are read once, and the
  // loop below adds only movements.
  if (Fault fallo = leer_saldos_al_fin_del_mes(id_mes, cuentas)) return fallo;
  saldos.sumar(cuentas);
  progreso.step("Guardando los saldos de las cuentas");
  if (Fault fallo = saldos.guardar(id_mes)) return fallo;
  if (Fault fallo = poner_estado(id_mes, "N")) return fallo;

  progreso.step("Poniendo al día los meses posteriores");
  int puestos = 0;
  // Needs the months in order without gaps, because each sum builds on the one before. For
  // example, an account has 100 at the end of the closed month, then movements of 20 and 5. If the
  // second of these months is a closed one of a later year, 125 is stored for it.
  for (const MesFiscal& mes : siguientes) {
    progreso.reach(puestos++, qint64(siguientes.size()));
    if (Fault fallo = leer_movimiento_del_mes(mes.id_periodo_mensual, cuentas)) return fallo;
    saldos.sumar(cuentas);
    // An open month only passes its movement on to the months after it.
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
  if (Fault fallo = bloquear_cierres(id_mes)) return fallo;
  std::vector<MesFiscal> meses = meses_hasta(id_mes);
  if (Fault fallo = ultimo_fallo()) return fallo;
  // Keeps only the month itself, the last in the list. `end() - 1` needs a list that isn't empty,
  // which bloquear_cierres() has ensured.
  meses.erase(meses.begin(), meses.end() - 1);
  for (const MesFiscal& mes : meses_despues_de(id_mes))
    if (mes.ano == meses.front().ano) meses.push_back(mes);
  // A failed read of the later months is noticed here, before anything is written.
  if (Fault fallo = ultimo_fallo()) return fallo;
  progreso.step("Esperando a quien trabaja en ellos");
  std::vector<Value> ids;
  for (const MesFiscal& mes : meses) ids.push_back(mes.id_periodo_mensual);
  // Locks the whole group before the first change, so that nobody is still booking in one of these
  // months while its state and balances change.
  if (Fault fallo = bloquear_meses(ids)) return fallo;
  progreso.step("Abriendo los períodos");
  if (Fault fallo = ejecutar_en_todas(
          "UPDATE periodos_mensuales SET periodo_abierto = 'S' WHERE id_periodo_mensual = :mes", ids))
    return fallo;
  return ejecutar_en_todas("DELETE FROM saldos_mensuales WHERE idf_periodo_mensual = :mes", ids);
}

}  // namespace

Fault bloquear_cierres(const Text& id_periodo_mensual) {
  const std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (Fault fallo = ultimo_fallo()) return fallo;
  // The first month is the same whichever month is given. So closing March and opening May compete
  // for the same lock, and the second has to wait.
  if (!meses.empty()) return bloquear_mes(meses.front().id_periodo_mensual);
  if (Fault fallo = bloquear_mes(id_periodo_mensual)) return fallo;  // fails if the month has been deleted
  return {"Problema...",
          "El período no tiene número, porque le falta su fecha. Escríbala en \"Períodos contables anuales y "
          "mensuales\" y abra de nuevo el programa."};
}

Fault revisar_que_le_toque_cerrarse(const Text& id_periodo_mensual) {
  const std::vector<MesFiscal> meses = meses_hasta(id_periodo_mensual);
  if (Fault fallo = ultimo_fallo()) return fallo;
  return revisar_que_le_toque(meses);
}

// There are no lists to store, hence the empty braces. The callback does all the work, and its
// fault becomes the -1 that the caller gets.
int cerrar_mes(const Text& id_periodo_mensual) {
  return salvar_listas({}, [&] { return cerrar(id_periodo_mensual); });
}

int abrir_mes(const Text& id_periodo_mensual) {
  return salvar_listas({}, [&] { return abrir(id_periodo_mensual); });
}
