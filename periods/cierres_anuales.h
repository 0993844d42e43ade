// What the entries that close a year have left.
//
// They stand in its last month, or in the closing month. Those of earlier months have closed the year before.
// What was annulled or reversed doesn't count.
#pragma once

#include "runtime/values/fault.h"

// Whether income, costs or expenses hold a balance at the end of a month.
Fault leer_si_hay_resultados(const Text& id_periodo_mensual, bool& hay);
// The same where the month holds an entry that closes its year: what they have taken in since counts as the
// next year's profit.
Fault leer_si_falta_repetir_el_cierre_anual(const Text& id_periodo_mensual, bool& falta);
// Whether they still hold what an earlier fiscal year has made. What came behind its closing entry was left
// to the next year by whoever closed the month.
Fault leer_si_falta_cerrar_otro_ano(const Text& id_periodo_mensual, bool& falta);

// Such entries of later months, each on a line of its own; "" for none. While they are there, this month gets
// none.
Fault leer_cierres_anuales_posteriores(const Text& id_periodo_mensual, Text& cuales);
// What they have taken from income, costs and expenses at the end of the month's fiscal year, up to that
// month.
Fault leer_resultado_repartido(const Text& id_periodo_mensual, Number& repartido);
