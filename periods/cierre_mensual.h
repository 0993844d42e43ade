// Closing a month stores the balances on which all statements rest; opening it again takes them away.
//
// The months of a fiscal year are closed in their order, and whichever changes opens the later ones of its
// year. Those of later years stay closed, with balances that follow every closing before them.
#pragma once

#include "runtime/values/fault.h"

// Each does everything or nothing: 1, or -1 after a message.
int cerrar_mes(const Text& id_periodo_mensual);
int abrir_mes(const Text& id_periodo_mensual);

// Why a month can't be closed yet, for whoever is about to ask whether it shall be: the closing itself finds
// out again.
Fault revisar_que_le_toque_cerrarse(const Text& id_periodo_mensual);

// What the result accounts have taken in since the entry that closes the year counts as the next one's
// profit. Whether the month holds such an entry, and they a balance at its end.
Fault leer_si_falta_repetir_el_cierre_anual(const Text& id_periodo_mensual, bool& falta);
// Whether they still hold what an earlier fiscal year has made. What came behind its closing entry was left
// to the next year by whoever closed the month.
Fault leer_si_falta_cerrar_otro_ano(const Text& id_periodo_mensual, bool& falta);
// Such entries of later months, each on a line of its own; "" for none. While they are there, this month gets
// none. What was annulled or reversed doesn't count.
Fault leer_cierres_anuales_posteriores(const Text& id_periodo_mensual, Text& cuales);
// What such entries have taken from income, costs and expenses at the end of the month's fiscal year, up to
// that month. Those of its earlier months have closed the year before.
Fault leer_resultado_repartido(const Text& id_periodo_mensual, Number& repartido);

// Two closings at one moment, of months or of years, would each miss what the other one changes. So whoever
// closes or opens something keeps the company's first month until the transaction ends.
Fault esperar_turno(const Text& id_periodo_mensual);
