// Fiscal years, their months, and the calendar.
//
// All months of a company form one sequence, which goes on from year to year. A year may have a 13th month,
// its closing month.
#pragma once

#include <vector>

#include "runtime/values/reading.h"
#include "runtime/values/value.h"

class DataStore;

// ---- the calendar
Text f_nombre_mes(const Number& ai_mes);         // "enero"; "Cierre" for any other number, "mesnull" for null
Date f_ultimo_del_mes(const Date& adate_fecha);  // the last day of the month that begins on this date

// ---- months
// An SQL expression for a month's position among all months of its company, such as "000105". Balances are
// added up and months are closed in this order. Reports, which may show several companies, use the numeric
// key of comun.dw, 202405.
inline QString sql_posicion_del_mes(const QString& ano = "a", const QString& mes = "m") {
  return ano + ".ano || LPAD(" + mes + ".correlativo, 2, '0')";
}

// The month before, also across years. If there is none, or if the given month isn't the current company's,
// f_mes_anterior() returns "" and f_id_mes_anterior() null.
Text f_mes_anterior(const Text& as_id_mes);
Text f_id_mes_anterior(const Text& as_id_mes);
// The month after, also across years. Null for the last month, and for a month of another company than the
// current one.
Text f_id_mes_siguiente(const Text& as_id_mes);

// The current company's month with the same date as a month of another company; "" if there is none.
Text f_mes_en_la_empresa(const Text& as_id_mes);

Text f_nombre_periodo_mensual(const Text& as_periodo);                       // "" if there is no such month
Date f_inicio_periodo_mensual(const Text& as_periodo);                       // 01/01/1900 if unknown
Date f_fin_periodo_mensual(const Text& as_periodo);                          // 31/01/1900 if unknown
Number f_clave_numerica_periodo_mensual(const Text& as_id_periodo_mensual);  // 0 if there is no such month
Number f_tasa_iva_periodo(const Text& as_id_periodo);                        // 0 if there is no such month

Number f_conteo_documentos_periodo_mensual(const Text& as_id_periodo_mensual);
// The highest sequence number in the month; null without documents.
Number f_max_documento_periodo_mensual(const Text& as_id_periodo_mensual);

// A company's latest month with documents. If the user leaves out the year of a date or month, this month
// tells which year he means.
struct UltimoMes {
  Text id;                           // "" if the company has no documents
  QDate mes = QDate::currentDate();  // the first day of the month
  QDate fin_del_ano = mes;           // the first day of the last month of its fiscal year
  QDate primer_mes = mes;            // the first day of the company's first month
  // For queries and the months of reports: he means the latest such month up to `mes_cumplido()`, but none
  // after the fiscal year of the latest documents.
  DatesMeant hacia_atras() const;
  // The last day of this month if it has documents, otherwise of last month. So in January 2027, while an
  // office is still entering the documents of 2026, "enero" is January 2026.
  QDate mes_cumplido() const;
  QDate fin_del_ano_de(const QDate& fecha) const;  // the last day of the fiscal year that contains this date
};
UltimoMes f_ultimo_mes_con_documentos(const Text& as_id_empresa);
// The same without a request to the database, from a filled list of months that has `con_documentos`.
UltimoMes f_ultimo_mes_con_documentos(const DataStore& meses);
// The month in which the user last entered a new document or, with the number 2, the last "febrero" in which
// he did. Invalid if that was more than a week ago.
QDate f_mes_ingresado(const Text& as_id_empresa, int numero = 0);
void f_ingresar_en_el_mes(const Text& as_id_empresa, const QDate& mes);
// Whether a typed month contains its year, as "ene 2027" or "1 27" does.
bool f_lleva_ano(const Text& as_mes_escrito);

struct MesFiscal {
  Text id_periodo_mensual;
  Text idf_empresa;
  Text ano;    // the position of the month's year among the company's years: "0001"
  Text lugar;  // the month's position among all months of the company: "000105"
  bool cerrado = false;
  Number documentos;  // the last number that the month's counter has given
};
// The months of a company in their order: up to the given month, or all after it. An unknown month gives
// none. After an error the main connection's sqlcode is negative.
std::vector<MesFiscal> meses_hasta(const Text& id_periodo_mensual);
std::vector<MesFiscal> meses_despues_de(const Text& id_periodo_mensual);

// ---- years
Text f_nombre_periodo_anual(const Text& as_periodo);             // "" if there is no such year
Date f_inicio_ano_fiscal(const Text& as_id_mes);                 // the year's first day; today if unknown
Text f_primer_mes_ano_fiscal(const Text& as_id_ano_fiscal);      // "" if there is no such year
Number f_periodos_empresa(const Text& as_id_empresa);            // months in a year, 12 or 13; 0 if unknown
Number f_mes_fiscal_inicial_empresa(const Text& as_id_empresa);  // 1 to 12; 1 if unknown
