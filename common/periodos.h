// Fiscal years, their months, and the calendar.
//
// The months of a company have one order over all its years; month 13 is the closing month.
#pragma once

#include <vector>

#include "runtime/values/reading.h"
#include "runtime/values/value.h"

// ---- the calendar
Text f_nombre_mes(const Number& ai_mes);         // "enero"; "Cierre" for any other number, "mesnull" for null
Date f_ultimo_del_mes(const Date& adate_fecha);  // given the first of the month

// ---- months
// For queries: the place of a month in that order, "000105", by which the books are added up and closed. For
// reports, also of several companies, comun.dw has its numeric key, 202405.
inline QString lugar_del_mes(const QString& ano = "a", const QString& mes = "m") {
  return ano + ".ano || LPAD(" + mes + ".correlativo, 2, '0')";
}

// The month before, also across years; "" or null for the first one and for a month of another company than
// the current one.
Text f_mes_anterior(const Text& as_id_mes);
Text f_id_mes_anterior(const Text& as_id_mes);
Text f_id_mes_siguiente(const Text& as_id_mes);  // the month after, in the same way; null for the last one

// The current company's month of the same date as that of another one; "" when it has none.
Text f_mes_en_la_empresa(const Text& as_id_mes);

// Without such a month these give the value beside them.
Text f_nombre_periodo_mensual(const Text& as_periodo);                       // ""
Date f_inicio_periodo_mensual(const Text& as_periodo);                       // 01/01/1900
Date f_fin_periodo_mensual(const Text& as_periodo);                          // its last day; 31/01/1900
Number f_clave_numerica_periodo_mensual(const Text& as_id_periodo_mensual);  // 0
Number f_tasa_iva_periodo(const Text& as_id_periodo);                        // 0

Number f_conteo_documentos_periodo_mensual(const Text& as_id_periodo_mensual);
// The highest sequence number in the month; null without documents.
Number f_max_documento_periodo_mensual(const Text& as_id_periodo_mensual);

// What somebody means who looks back at a company's books and leaves out the year.
DatesMeant f_fechas_pasadas(const Text& as_id_empresa);

struct MesFiscal {
  Text id_periodo_mensual;
  Text idf_empresa;
  Text ano;    // its year as stored
  Text lugar;  // its lugar_del_mes()
  bool cerrado = false;
  Number documentos;  // as many as its counter has numbered
};
// The months of a company in their order, up to the one asked for or behind it; none when that doesn't exist.
// After an error the main connection's sqlcode is negative.
std::vector<MesFiscal> meses_hasta(const Text& id_periodo_mensual);
std::vector<MesFiscal> meses_despues_de(const Text& id_periodo_mensual);

// ---- years; without such a year or company these give the value beside them
Text f_nombre_periodo_anual(const Text& as_periodo);             // ""
Date f_inicio_ano_fiscal(const Text& as_id_mes);                 // of the month's year; today
Text f_primer_mes_ano_fiscal(const Text& as_id_ano_fiscal);      // ""
Number f_periodos_empresa(const Text& as_id_empresa);            // months in a year, 12 or 13; 0
Number f_mes_fiscal_inicial_empresa(const Text& as_id_empresa);  // 1 to 12; 1
