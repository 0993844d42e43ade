// Entries in the books: a document with its lines, in a month that is open and stays so until all is stored.
#pragma once

#include <functional>

#include "runtime/values/fault.h"

class DataStore;

// Tells when lines were entered: "2612181432051.123". Those of one piece of work carry the same.
Text marca_de_tiempo();

// From now on until the transaction of the main connection ends, no other workstation writes into the month,
// numbers its documents, closes it or opens it. Whoever does one of these begins with it.
Fault bloquear_mes(const Text& id_periodo_mensual);
Fault bloquear_mes_abierto(const Text& id_periodo_mensual);  // also refuses one that is closed

// Refuses, with a message, lines that don't balance. The save does so, too: this is for whoever asks first.
bool exigir_que_cuadre(const DataStore& detalles);

// Stores a document and its lines, which name it in `idf_documento_contable`. `documento` is a list or form
// after dw_documentos_contables with one row; `detalles`, after dw_detalle_de_diario, has the amounts in
// `cantidad`. A document without a number in `secuencia` gets the month's next one; one that was renumbered
// meanwhile shows its new one. Refuses when another workstation has changed the document's state, link,
// amounts or accounts since they were read. 1, or -1 after a message: then nothing was stored, and both lists
// are as they were. It is stored only if `se_acepta`, which is asked when no other workstation can write into
// the month any more; otherwise the answer is 0, without a message.
int salvar_asiento(DataStore& documento, DataStore& detalles, const Text& id_periodo_mensual,
                   const std::function<bool()>& se_acepta = {});
// Deletes a stored document with its lines, whatever was typed into them; the one that it reverses loses its
// link. Refuses, answers and leaves the lists as the save does.
int eliminar_asiento(const DataStore& documento, const DataStore& detalles, const Text& id_periodo_mensual);

// Why a document in that state and with that link can't be reversed; no fault when it can.
Fault por_que_no_se_revierte(const Text& estado, const Text& vinculo);
// Books the opposite of a document in an open month, and links both. `reversion`, after
// dw_documentos_contables, then holds the header that was stored. 1, or -1 after a message: then nothing was
// stored.
int revertir_documento(DataStore& reversion, const Text& id_documento_contable,
                       const Text& id_periodo_mensual, const Date& fecha);
