// The documents with a certain NIT (the tax number of a party), in the books of all companies. These
// functions change the documents when another NIT takes them over, and when the NIT gets another name.
#pragma once

#include <QStringList>
#include <vector>

#include "runtime/values/fault.h"

bool tiene_documentos(const Text& nit);
// This and the next two functions add their result to the last argument, to add up several NITs.
Fault contar_documentos(const Text& nit, int& documentos);
// Finds documents of the NIT `de` that were also entered under the NIT `en`, and describes each in a line.
Fault buscar_repetidos(const Text& de, const Text& en, QStringList& repetidos);
// Counts the purchases whose VAT in the VAT books would change with the new NIT, because only one of the two
// NITs is a small taxpayer.
Fault contar_compras_con_otro_iva(const Text& de, const Text& a, Number& compras);

// The documents of a NIT or, if a name is given, only those with this name.
struct DocumentosDeUnNit {
  Text nit, nombre = null;
};
// Locks the months of these documents until the main connection's transaction ends. Lock all months of a save
// with a single call: it locks them in the order of their dates, as closing and reconciling do. Otherwise two
// workstations could wait for each other.
Fault bloquear_sus_meses(const std::vector<DocumentosDeUnNit>& documentos);

// Moves all documents of the NIT `de` to the NIT `a`, also in closed months. If a document shows the party's
// registered name, it gets the new party's name; a typed name stays. The new party also gets the template of
// the old one, if it has none.
Fault trasladar_documentos(const Text& de, const Text& a);

// Counts the NIT's documents in closed months: purchases, and sales that show `nombre`, the NIT's former name
// in the register.
Fault contar_en_meses_cerrados(const Text& nit, const Text& nombre, int& ventas, int& compras);
// Gives the new name to the documents that took the former one from the register.
Fault cambiar_nombre(const Text& nit, const Text& anterior, const Text& nuevo,
                     bool tambien_en_meses_cerrados);
