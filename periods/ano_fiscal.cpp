// Stores a year and its months.
#include "periods/ano_fiscal.h"

#include <vector>

#include "app/conexiones.h"
#include "app/contadores.h"
#include "app/llaves.h"
#include "common/codigos_de_documentos.h"
#include "common/empresas.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"

namespace {

constexpr int mes_de_cierre = 13;

// The length of a year, and its first calendar month.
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

// Checks the result of a counter function: -1 means an error, 0 that the company is gone.
Fault revisar(int numero) {
  if (numero < 0) return conexionalternabd.of_bd().sqlerrtext();
  return numero == 0 ? Fault("La empresa ya no existe.") : Fault();
}

// Locks the company, and reads the VAT rate of its last year. If another workstation has added a year
// meanwhile, raises `ano` and `lugar`, by which years are sorted, so that the new year is still the last one.
Fault reservar(const Text& id_empresa, Number& ano, int& lugar, Value& tasa_de_iva) {
  if (Fault fallo = bloquear_empresa(id_empresa)) return fallo;
  Connection& bd = conexionbd.of_bd();
  Value ultimo;
  Text su_lugar = "";
  bd.select(
        "SELECT FIRST 1 ano_fiscal_legal, ano, tasa_de_iva FROM periodos_anuales WHERE idf_empresa = "
        ":empresa "
        "ORDER BY ano_fiscal_legal DESC",
        id_empresa)
      .into(ultimo, su_lugar, tasa_de_iva);
  if (Fault fallo = bd.fault()) return fallo;
  if (ano <= ultimo) ano = ultimo + 1;
  lugar = std::max<int>(lugar, Number(su_lugar) + 1);
  return {};
}

// Returns the date on which a month begins: for the closing month, the 13th, this is the year's last day.
Date inicio_del_mes(const Number& ano, int mes_inicial, int correlativo) {
  const int mes = (std::min(correlativo, 12) + mes_inicial - 2) % 12 + 1;
  // If the fiscal year begins in July, its January is in the next calendar year.
  const Date primero = date(ano + (mes < mes_inicial ? 1 : 0), mes, 1);
  return correlativo == mes_de_cierre ? f_ultimo_del_mes(primero) : primero;
}

Fault escribir_meses(const Text& id_ano, const Number& ano, const Division& division, int secuencia) {
  std::vector<Value> meses;
  for (int correlativo = 1; correlativo <= division.periodos; ++correlativo, ++secuencia) {
    const Date inicio = inicio_del_mes(ano, division.mes_inicial, correlativo);
    const Text nombre =
        wordcap(f_nombre_mes(correlativo == mes_de_cierre ? mes_de_cierre : int(month(inicio))));
    meses.insert(meses.end(), {f_crea_llave(), id_ano, nombre, nombre + " de " + Text(year(inicio)),
                               correlativo, inicio, secuencia});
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

Fault revisar_inicio_del_mes(const Text& id_periodo_mensual) {
  Text nombre, de_otro;
  Date inicio;
  Number ano, mes_inicial, correlativo, documentos;
  Connection& bd = conexionbd.of_bd();
  bd.select(R"(
      SELECT COALESCE(m.nombre, ''), m.mes, a.ano_fiscal_legal, COALESCE(e.mes_fiscal_inicial, 1), m.correlativo,
             (SELECT FIRST 1 COALESCE(otro.nombre, '')
                FROM periodos_anuales su_ano
                JOIN periodos_mensuales otro ON otro.idf_periodo_anual = su_ano.id_periodo_anual
               WHERE su_ano.idf_empresa = e.id_empresa AND otro.mes = m.mes
                 AND otro.id_periodo_mensual <> m.id_periodo_mensual),
             (SELECT FIRST 1 1 FROM documentos_contables WHERE idf_periodo_mensual = m.id_periodo_mensual)
        FROM periodos_mensuales m
        JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual
        JOIN empresas e         ON e.id_empresa = a.idf_empresa
       WHERE m.id_periodo_mensual = :mes)",
            id_periodo_mensual)
      .into(nombre, inicio, ano, mes_inicial, correlativo, de_otro, documentos);
  if (Fault fallo = bd.fault()) return fallo;
  // A month from an old archive may have no number. It gets one at the next start, by the date typed here.
  const bool sin_numero = coalesce(correlativo, 0) == 0;
  const Date suyo = inicio_del_mes(ano, mes_inicial, correlativo);
  if (inicio == suyo || (de_otro.is_null() && (documentos.is_null() || sin_numero))) return {};
  const Text rechazo =
      "\"" + nombre + "\" no puede iniciar el " + string(inicio, "dd/mm/yyyy") + ": " +
      (de_otro.is_null() ? Text("ya tiene documentos") : "ese día inicia \"" + de_otro + "\"") + ".";
  if (sin_numero) return rechazo;
  return rechazo + "\r\n\r\nPor su lugar en el año le corresponde el " + string(suyo, "dd/mm/yyyy") + ".";
}

Fault revisar_cuentas_de_iva(const Text& id_empresa) {
  Connection& bd = conexionbd.of_bd();
  QStringList sin_cuenta;
  Value nombre, forma, cuenta_de_iva;
  for (auto tipos = bd.cursor("SELECT nombre, forma_que_afecta_iva, idf_cuenta_contable_iva FROM documentos "
                              "WHERE idf_empresa = :empresa AND activo = 'S'",
                              id_empresa);
       tipos.fetch(nombre, forma, cuenta_de_iva);)
    if (forma::le_falta_la_cuenta_de_iva(forma, cuenta_de_iva)) sin_cuenta << "\"" + nombre.text() + "\"";
  if (Fault fallo = bd.fault()) return fallo;
  if (sin_cuenta.isEmpty()) return {};
  return "Con una tasa de IVA, a estos tipos de documentos les falta la cuenta de IVA: " +
         Text(sin_cuenta.join(", ")) + ".\r\n\r\nSe elige en Configuración > Tipos de documentos.";
}

Fault crear_ano_fiscal(const Text& id_empresa, const Number& propuesto) {
  Division division;
  if (Fault fallo = leer(id_empresa, division)) return fallo;

  // Take these numbers from the counters before reservar() locks the company's row. The counters are in that
  // row, and the second connection, which raises them, would wait for the lock.
  int lugar = f_sq_anos_fiscales(id_empresa);
  if (Fault fallo = revisar(lugar)) return fallo;
  const int ultimo_mes = f_sq_periodos_mensuales(id_empresa, division.periodos);
  if (Fault fallo = revisar(ultimo_mes)) return fallo;

  Number ano = propuesto;
  Value tasa_de_iva = 12;
  if (Fault fallo = reservar(id_empresa, ano, lugar, tasa_de_iva)) return fallo;
  Connection& bd = conexionbd.of_bd();
  const Text id_ano = f_crea_llave();
  const int filas = bd.execute(
      "INSERT INTO periodos_anuales (id_periodo_anual, idf_empresa, ano, nombre_corto, nombre, "
      "ano_fiscal_legal, "
      "tasa_de_iva) VALUES (:llave, :empresa, :lugar, :corto, :nombre, :ano, :tasa_de_iva)",
      id_ano, id_empresa, string(lugar, "0000"), Text(ano), "Año fiscal " + Text(ano), ano, tasa_de_iva);
  if (filas != 1) return bd.sqlerrtext();
  return escribir_meses(id_ano, ano, division, ultimo_mes - division.periodos + 1);
}
