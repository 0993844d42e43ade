// Years and months, read from the main connection.
#include "common/periodos.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/opciones.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

// ---- the calendar

Text f_nombre_mes(const Number& ai_mes) {
  static const std::array<Text, 12> nombres{"enero",      "febrero", "marzo",     "abril",
                                            "mayo",       "junio",   "julio",     "agosto",
                                            "septiembre", "octubre", "noviembre", "diciembre"};
  if (ai_mes.is_null()) return "mesnull";
  // Every number outside 1 to 12 counts as the closing month, not just 13.
  return ai_mes >= 1 && ai_mes <= 12 ? nombres[int(ai_mes) - 1] : "Cierre";
}

Date f_ultimo_del_mes(const Date& adate_fecha) {
  // The date must lie near the start of its month, so that 35 days later is in the next month. 1
  // February 2024 becomes 7 March, and 7 days less is 29 February. From the end of January the sum
  // could already fall in March.
  const Value mes_siguiente = adate_fecha + 35;
  return mes_siguiente - day(mes_siguiente);
}

// ---- months

static std::vector<MesFiscal> meses_de_la_empresa(const char* comparados, const Text& id_periodo_mensual) {
  // Finds the company through the given month, so the list covers all its years and doesn't depend
  // on the company that is open. `comparados` becomes part of the SQL text and must be an operator
  // from this code. ORDER BY 4 means the position of the month: keep that column in fourth place.
  const QString consulta =
      QString(R"(
      SELECT m.id_periodo_mensual, a.idf_empresa, a.ano, %1, m.periodo_abierto,
             COALESCE(m.sq_doctos_en_periodo, 0)
        FROM periodos_mensuales este
        JOIN periodos_anuales su_ano ON su_ano.id_periodo_anual = este.idf_periodo_anual
        JOIN periodos_anuales a      ON a.idf_empresa = su_ano.idf_empresa
        JOIN periodos_mensuales m    ON m.idf_periodo_anual = a.id_periodo_anual
       WHERE este.id_periodo_mensual = :mes AND %1 %2 %3
       ORDER BY 4)")
          .arg(sql_posicion_del_mes(), comparados, sql_posicion_del_mes("su_ano", "este"));
  std::vector<MesFiscal> meses;
  MesFiscal mes;
  Text abierto;
  for (auto c = conexionbd.of_bd().cursor(consulta, id_periodo_mensual);
       c.fetch(mes.id_periodo_mensual, mes.idf_empresa, mes.ano, mes.lugar, abierto, mes.documentos);) {
    // Any value other than "N" leaves the month open.
    mes.cerrado = abierto == "N";
    meses.push_back(mes);
  }
  return meses;
}

std::vector<MesFiscal> meses_hasta(const Text& id_periodo_mensual) {
  // "<=" includes the given month, which is therefore the last element. mes_anterior() relies on
  // this.
  return meses_de_la_empresa("<=", id_periodo_mensual);
}
std::vector<MesFiscal> meses_despues_de(const Text& id_periodo_mensual) {
  return meses_de_la_empresa(">", id_periodo_mensual);
}

static Text mes_anterior(const Text& id_mes, const Text& ninguno) {
  const std::vector<MesFiscal> meses = meses_hasta(id_mes);
  // The list needs two elements: the month itself and the one before it. The size is checked first
  // because an unknown month gives an empty list, on which back() must not be called. A month of
  // another company counts as having no predecessor.
  if (meses.size() < 2 || meses.back().idf_empresa != gs_id_empresa) return ninguno;
  return meses[meses.size() - 2].id_periodo_mensual;
}

// These two differ only in what they return when there is no earlier month: "" here, null in the
// next one.
Text f_mes_anterior(const Text& as_id_mes) { return mes_anterior(as_id_mes, ""); }
Text f_id_mes_anterior(const Text& as_id_mes) { return mes_anterior(as_id_mes, null); }

Text f_id_mes_siguiente(const Text& as_id_mes) {
  const std::vector<MesFiscal> meses = meses_despues_de(as_id_mes);
  // The list is sorted by position, so its front is the nearest later month.
  if (meses.empty() || meses.front().idf_empresa != gs_id_empresa) return null;
  return meses.front().id_periodo_mensual;
}

// For a closing month, returns the current company's closing month. If the company has none, returns
// the ordinary month, such as December.
Text f_mes_en_la_empresa(const Text& as_id_mes) {
  // An ordinary month and a closing month in the same calendar month both meet the condition of
  // the join. The distance in days then puts the one of the same kind first.
  return conexionbd.of_bd()
      .select(R"(
      SELECT FIRST 1 m.id_periodo_mensual
        FROM periodos_mensuales este
        JOIN periodos_anuales a   ON a.idf_empresa = :empresa
        JOIN periodos_mensuales m ON m.idf_periodo_anual = a.id_periodo_anual
                                 AND DATEDIFF(MONTH, m.mes, este.mes) = 0
       WHERE este.id_periodo_mensual = :mes
       ORDER BY ABS(DATEDIFF(DAY, m.mes, este.mes)))",
              gs_id_empresa, as_id_mes)
      .value_or("");
}

UltimoMes f_ultimo_mes_con_documentos(const Text& as_id_empresa) {
  DataStore meses("dddw_periodos_mensuales_version2");
  meses.set_transaction(conexionbd.of_bd());
  return meses.retrieve(as_id_empresa) > 0 ? f_ultimo_mes_con_documentos(meses) : UltimoMes();
}

UltimoMes f_ultimo_mes_con_documentos(const DataStore& meses) {
  // Searches from the end, so the rows must be in order of time. Without any month with documents,
  // fila ends at 0.
  int fila = meses.row_count();
  while (fila > 0 && meses.get(fila, "con_documentos") != "S") --fila;
  // Moves on to the last row of the same year, starting at row 1 if no month has documents. Beyond
  // the last row, get() must give something that doesn't equal the year, or the loop wouldn't end.
  int fin_del_ano = std::max(fila, 1);
  while (meses.get(fin_del_ano + 1, "ano") == meses.get(fin_del_ano, "ano")) ++fin_del_ano;
  // Months from old archives may lack their date.
  const auto inicio = [&](int mes) {
    return first_of_month(coalesce(meses.get(mes, "mes"), today()).date());
  };
  return {coalesce(meses.get(fila, "id_periodo_mensual"), ""), inicio(fila), inicio(fin_del_ano),
          meses.get(1, "mes").date()};
}

QDate UltimoMes::fin_del_ano_de(const QDate& fecha) const {
  return DatesMeant::up_to(DatesMeant::since(first_of_month(fecha)).in_its_year(fin_del_ano)).last;
}

QDate UltimoMes::mes_cumplido() const {
  const QDate hoy = today().date();
  // On 10 May, if the latest documents are from April or earlier, this starts from 10 April; if
  // there are some in May, from 10 May. addMonths() shortens the day where needed, so 31 March
  // leads to the end of February.
  return DatesMeant::up_to(mes < first_of_month(hoy) ? hoy.addMonths(-1) : hoy).last;
}

// If the user types only a day, he means the latest month with documents.
DatesMeant UltimoMes::hacia_atras() const {
  // The last date is the earlier of two limits. The first date is held to it as well: if the
  // latest documents are in a future month, the range would otherwise begin after its end.
  const QDate ultima = std::min(mes_cumplido(), fin_del_ano_de(mes));
  return {std::min(mes, ultima), ultima};
}

// Makes the name under which a month is remembered: 0 gives "Ingreso de documentos", and 3 gives
// "Ingreso de documentos de marzo".
static Text ingreso(int numero) {
  return "Ingreso de documentos" + (numero > 0 ? " de " + f_nombre_mes(numero) : Text(""));
}

QDate f_mes_ingresado(const Text& as_id_empresa, int numero) {
  // The month kept in memory is used if no month number was asked for or if it has that number.
  // Otherwise the remembered text decides; if that is no ISO date, the result is an invalid QDate,
  // which the caller must expect.
  const QDate ahora = gd_mes_ingresado.value(as_id_empresa.text());
  if (ahora.isValid() && (numero == 0 || numero == ahora.month())) return ahora;
  return QDate::fromString(f_mes_en_curso(ingreso(numero), as_id_empresa).text(), Qt::ISODate);
}

void f_ingresar_en_el_mes(const Text& as_id_empresa, const QDate& mes) {
  gd_mes_ingresado[as_id_empresa.text()] = mes;
  // Remembers the month twice: as the latest of all, and as the latest with its number. After work
  // in March 2024 and then in May 2024, asking for 3 still finds March 2024.
  for (const int numero : {0, mes.month()})
    f_seguir_en_el_mes(ingreso(numero), as_id_empresa, mes.toString(Qt::ISODate));
}

bool f_lleva_ano(const Text& as_mes_escrito) {
  // The pattern may match anywhere in the text: "5/27" and "052024" have a year, "5" and "12" have
  // none.
  static const QRegularExpression un_ano("\\d{3}|[2-9]\\d|1[4-9]");  // 2027 or 27; up to 13 it is a month
  return un_ano.match(as_mes_escrito.text()).hasMatch();
}

// If the user has given the month no name, returns "05/2024".
Text f_nombre_periodo_mensual(const Text& as_periodo) {
  // NULLIF turns an empty name into null, so that COALESCE goes on to the date. A month with
  // neither gives ''.
  return conexionbd.of_bd()
      .select(R"(
      SELECT COALESCE(NULLIF(nombre, ''),
                      LPAD(EXTRACT(MONTH FROM mes), 2, '0') || '/' || EXTRACT(YEAR FROM mes), '')
        FROM periodos_mensuales
       WHERE id_periodo_mensual = :mes)",
              as_periodo)
      .value_or("");
}

Date f_inicio_periodo_mensual(const Text& as_periodo) {
  return conexionbd.of_bd()
      .select("SELECT " + Definition::piece("inicio_del_mes m") +
                  " FROM periodos_mensuales m WHERE id_periodo_mensual = :mes",
              as_periodo)
      .value_or(Date());
}

Date f_fin_periodo_mensual(const Text& as_periodo) {
  Date mes;
  Number correlativo;
  conexionbd.of_bd()
      .select("SELECT " + Definition::piece("inicio_del_mes m") +
                  ", correlativo FROM periodos_mensuales m WHERE id_periodo_mensual = :mes",
              as_periodo)
      .into(mes, correlativo);
  // f_ultimo_del_mes() gets the first day of the month here, as its step of 35 days requires.
  return correlativo == 13 ? mes : f_ultimo_del_mes(mes);  // the closing month has only one day
}

Number f_clave_numerica_periodo_mensual(const Text& as_id_periodo_mensual) {
  // The letters a and m in the piece's argument are the aliases of this query, so they must be
  // changed together.
  return conexionbd.of_bd()
      .select(QString("SELECT %1 FROM periodos_mensuales m "
                      "JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual "
                      "WHERE m.id_periodo_mensual = :mes")
                  .arg(Definition::piece("clave_del_mes a m")),
              as_id_periodo_mensual)
      .value_or(0);
}

Number f_tasa_iva_periodo(const Text& as_id_periodo) {
  // The rate is stored with the year, so all months of a year share it.
  return conexionbd.of_bd()
      .select(
          "SELECT a.tasa_de_iva FROM periodos_mensuales m "
          "JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual "
          "WHERE m.id_periodo_mensual = :mes",
          as_id_periodo)
      .value_or(0);
}

Number f_conteo_documentos_periodo_mensual(const Text& as_id_periodo_mensual) {
  return conexionbd.of_bd()
      .select("SELECT COUNT(*) FROM documentos_contables WHERE idf_periodo_mensual = :mes",
              as_id_periodo_mensual)
      .value_or(0);
}

Number f_max_documento_periodo_mensual(const Text& as_id_periodo_mensual) {
  // For a month without documents, MAX gives one row with null, which becomes 0. After deletions
  // the highest number can exceed the count of documents.
  return conexionbd.of_bd()
      .select("SELECT MAX(secuencia_mes_fiscal) FROM documentos_contables WHERE idf_periodo_mensual = :mes",
              as_id_periodo_mensual)
      .value_or(0);
}

// ---- years

Text f_nombre_periodo_anual(const Text& as_periodo) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM periodos_anuales WHERE id_periodo_anual = :ano", as_periodo)
      .value_or("");
}

Date f_inicio_ano_fiscal(const Text& as_id_mes) {
  // The join goes from the month to all months of its year, and the lowest secuencia is the first
  // of them. If nothing is found, the result is today, not an empty date.
  return conexionbd.of_bd()
      .select("SELECT FIRST 1 " + Definition::piece("inicio_del_mes primero") +
                  " FROM periodos_mensuales m "
                  "JOIN periodos_mensuales primero ON primero.idf_periodo_anual = m.idf_periodo_anual "
                  "WHERE m.id_periodo_mensual = :mes ORDER BY primero.secuencia",
              as_id_mes)
      .value_or(today());
}

Text f_primer_mes_ano_fiscal(const Text& as_id_ano_fiscal) {
  return conexionbd.of_bd()
      .select(
          "SELECT FIRST 1 id_periodo_mensual FROM periodos_mensuales "
          "WHERE idf_periodo_anual = :ano ORDER BY secuencia",
          as_id_ano_fiscal)
      .value_or("");
}

Number f_periodos_empresa(const Text& as_id_empresa) {
  return conexionbd.of_bd()
      .select("SELECT periodos_por_ano FROM empresas WHERE id_empresa = :empresa", as_id_empresa)
      .value_or(0);
}

Number f_mes_fiscal_inicial_empresa(const Text& as_id_empresa) {
  // Without a value, the fiscal year counts as starting in January.
  return conexionbd.of_bd()
      .select("SELECT mes_fiscal_inicial FROM empresas WHERE id_empresa = :empresa", as_id_empresa)
      .value_or(1);
}
