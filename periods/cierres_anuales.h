// Tells whether a fiscal year still needs a closing entry, and what its closing entries have distributed.
//
// A year's closing entries are in its last month or in its closing month. Closing entries in earlier months
// belong to the year before. Annulled or reversed entries don't count.
#pragma once

#include "runtime/values/fault.h"

// Whether income, costs or expenses have a balance at the end of a month.
Fault leer_si_hay_resultados(const Text& id_periodo_mensual, bool& hay);
// Whether income, costs or expenses have a balance although the month contains the entry that closes its
// year. Unless the year is closed again, that balance counts as the next year's profit.
Fault leer_si_falta_repetir_el_cierre_anual(const Text& id_periodo_mensual, bool& falta);
// Whether the result of an earlier fiscal year hasn't been distributed yet. Amounts booked after that year's
// closing entry don't count: by closing the month, the user has accepted them as profit of the next year.
Fault leer_si_falta_cerrar_otro_ano(const Text& id_periodo_mensual, bool& falta);

// Lists the closing entries of later months, one per line; "" if there are none. As long as they exist, this
// month can't get a closing entry.
Fault leer_cierres_anuales_posteriores(const Text& id_periodo_mensual, Text& cuales);
// How much of the fiscal year's result its closing entries have distributed, up to the given month.
Fault leer_resultado_repartido(const Text& id_periodo_mensual, Number& repartido);
