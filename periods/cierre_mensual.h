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

// Two closings at one moment, of months or of years, would each miss what the other one changes. So whoever
// closes or opens something keeps the company's first month until the transaction ends.
Fault esperar_turno(const Text& id_periodo_mensual);
