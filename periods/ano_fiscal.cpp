// Writes a year and its months.
#include "periods/ano_fiscal.h"

#include <vector>

#include "app/conexiones.h"
#include "app/contadores.h"
#include "app/llaves.h"
#include "app/paciencia.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

namespace {

constexpr int mes_de_cierre = 13;

// How the company divides its years.
struct Division {
  int periodos = 0;
  int mes_inicial = 1;
};

Fault leer(const Text& id_empresa, Division& division) {
  Connection& bd = conexionbd.of_bd();
  division.periodos = f_periodos_empresa(id_empresa);
  if (Fault fallo = bd.fault()) return fallo;
  division.mes_inicial = coalesce(f_mes_fiscal_inicial_empresa(id_empresa), 1);
  if (Fault fallo = bd.fault()) return fallo;
  if (division.periodos >= 1) return {};
  return "Falta elegir en cuántos meses se contabiliza el año de esta empresa. Se hace en Configuración > "
         "Empresas.";
}

// A counter's answer.
Fault revisar(int numero) {
  if (numero < 0) return conexionalternabd.of_bd().sqlerrtext();
  return numero == 0 ? Fault("La empresa ya no existe.") : Fault();
}

// The first year that may follow.
Fault reservar(const Text& id_empresa, Number& ano) {
  if (Fault fallo = bloquear_anos(id_empresa)) return fallo;
  Connection& bd = conexionbd.of_bd();
  const Value ultimo =
      bd.select("SELECT MAX(ano_fiscal_legal) FROM periodos_anuales WHERE idf_empresa = :empresa", id_empresa)
          .value_or(null);
  if (Fault fallo = bd.fault()) return fallo;
  if (ano <= ultimo) ano = ultimo + 1;
  return {};
}

Fault escribir_meses(const Text& id_ano, const Number& ano, const Division& division, int secuencia) {
  std::vector<Value> meses;
  for (int correlativo = 1; correlativo <= division.periodos; ++correlativo, ++secuencia) {
    const bool es_de_cierre = correlativo == mes_de_cierre;
    const int mes = (std::min(correlativo, 12) + division.mes_inicial - 2) % 12 + 1;
    const int del_ano = ano + (mes < division.mes_inicial ? 1 : 0);  // the months after December
    const Date primero = date(del_ano, mes, 1);
    const Text nombre = wordcap(f_nombre_mes(es_de_cierre ? mes_de_cierre : mes));
    meses.insert(meses.end(), {f_crea_llave(), id_ano, nombre, nombre + " de " + Text(del_ano), correlativo,
                               es_de_cierre ? f_ultimo_del_mes(primero) : primero, secuencia});
  }
  Connection& bd = conexionbd.of_bd();
  const int filas = bd.execute_all(
      "INSERT INTO periodos_mensuales (id_periodo_mensual, idf_periodo_anual, nombre_corto, nombre, "
      "correlativo, mes, "
      "periodo_abierto, secuencia, idps, idpr, idpd, idpo) "
      "VALUES (:llave, :ano, :corto, :nombre, :correlativo, :mes, 'S', :secuencia, 4.70, 4.60, 1.30, 0.50)",
      meses);
  return filas == division.periodos ? Fault() : Fault(bd.sqlerrtext());
}

}  // namespace

Fault bloquear_anos(const Text& id_empresa) {
  Connection& bd = conexionbd.of_bd();
  con_paciencia(bd, [&] {
    bd.select("SELECT id_empresa FROM empresas WHERE id_empresa = :empresa WITH LOCK", id_empresa);
  });
  return bd.fault();
}

Fault crear_ano_fiscal(const Text& id_empresa, const Number& propuesto) {
  Division division;
  if (Fault fallo = leer(id_empresa, division)) return fallo;

  // All numbers come before the lock.
  const int lugar = f_sq_anos_fiscales(id_empresa);
  if (Fault fallo = revisar(lugar)) return fallo;
  const int ultimo_mes = f_sq_periodos_mensuales(id_empresa, division.periodos);
  if (Fault fallo = revisar(ultimo_mes)) return fallo;

  Number ano = propuesto;
  if (Fault fallo = reservar(id_empresa, ano)) return fallo;
  Connection& bd = conexionbd.of_bd();
  const Text id_ano = f_crea_llave();
  const int filas = bd.execute(
      "INSERT INTO periodos_anuales (id_periodo_anual, idf_empresa, ano, nombre_corto, nombre, "
      "ano_fiscal_legal, "
      "tasa_de_iva) VALUES (:llave, :empresa, :lugar, :corto, :nombre, :ano, 12)",
      id_ano, id_empresa, string(lugar, "0000"), Text(ano), "Año fiscal " + Text(ano), ano);
  if (filas != 1) return bd.sqlerrtext();
  return escribir_meses(id_ano, ano, division, ultimo_mes - division.periodos + 1);
}
