// Saves, deletes and reverses documents with their journal lines. Their month must be open, and is locked
// until everything is stored, so that nobody closes it meanwhile.
#pragma once

#include <functional>
#include <vector>

#include "runtime/values/fault.h"

class DataStore;

// The time stamp for new journal lines, such as "2612181432051.123". Lines that are entered together share
// one time stamp.
Text marca_de_tiempo();

// Locks a month until the main connection's transaction ends: no other workstation can write to it, number
// its documents, close it or reopen it. Call this before doing any of these.
Fault bloquear_mes(const Text& id_periodo_mensual);
Fault bloquear_mes_abierto(const Text& id_periodo_mensual);  // locks a month, but refuses a closed one
// Locks up to 1000 months, given by their keys, with one request to the database. Pass them in the order of
// their dates: if two workstations locked the same months in different orders, they could wait for each
// other.
Fault bloquear_meses(const std::vector<Value>& ids);

// Returns false, after a message, if the lines don't balance. `salvar_asiento()` checks this as well; call
// this function to tell the user earlier.
bool exigir_que_cuadre(const DataStore& detalles);

// Saves a document and its lines. Returns 1 if the document was saved, 0 without a message if `se_acepta`
// refused, and -1 after a message. After 0 and -1 nothing was stored, and both lists are as they were.
//
// `documento` has one row, which gets its number in the month. Its definition is dw_documentos_contables, or
// d_documento_de_cierre for a new closing entry. `detalles` has the definition dw_detalle_de_diario; its
// lines hold the document's key in `idf_documento_contable` and their amounts in `cantidad`.
//
// The save fails if another workstation has reversed the document, or changed its state, NIT, amounts or
// accounts, since it was read. `se_acepta` runs while the month is locked, so no other workstation can write
// to the month after this check.
int salvar_asiento(DataStore& documento, DataStore& detalles, const Text& id_periodo_mensual,
                   const std::function<bool()>& se_acepta = {});
// Deletes a stored document with its lines, even if the lists have unsaved changes. If the document is a
// reversal, the reversed document loses its link and counts again. Refuses if the month is closed, or if
// another workstation has changed the document since it was read. Returns 1, or -1 after a message; then
// nothing was deleted.
int eliminar_asiento(const DataStore& documento, const DataStore& detalles, const Text& id_periodo_mensual);

// Why a document can't be reversed, given its `estado_del_documento` and its `idf_documento_anulacion`; no
// fault if it can.
Fault por_que_no_se_revierte(const Text& estado, const Text& vinculo);
// Reverses a document: saves a new one with the opposite amounts in an open month, and links the two.
// `reversion` must have the definition dw_documentos_contables, and gets the header of the new document.
// Returns 1, or -1 after a message; then nothing was stored.
int revertir_documento(DataStore& reversion, const Text& id_documento_contable,
                       const Text& id_periodo_mensual, const Date& fecha);
