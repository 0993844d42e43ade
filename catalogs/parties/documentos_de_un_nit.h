// The documents that name a NIT, in the books of all companies: they follow it when it gives way to another
// one, and when it gets another name.
#pragma once

#include <QStringList>

#include "runtime/values/fault.h"

bool tiene_documentos(const Text& nit);
// These add to what the last argument holds.
Fault contar_documentos(const Text& nit, int& documentos);
// Those that another NIT has as well, each in a line.
Fault buscar_repetidos(const Text& de, const Text& en, QStringList& repetidos);
// The purchases for which the VAT books would show another VAT: only one of the two is a small taxpayer.
Fault contar_compras_con_otro_iva(const Text& de, const Text& a, Number& compras);

// Lock their months, and the second one them as well, until the transaction of the main connection ends. With
// a name, only of those that carry it.
Fault bloquear_meses(const Text& nit, const Text& nombre = null);
Fault bloquear_documentos(const Text& nit, const Text& nombre = null);

// Gives them to another NIT, in closed months too. A name that one took over from the register goes with it,
// one that was typed stays. A template goes along where the other has none.
Fault trasladar_documentos(const Text& de, const Text& a);

// In closed months: sales that show the register's name, which was `nombre`, and purchases.
Fault contar_en_meses_cerrados(const Text& nit, const Text& nombre, int& ventas, int& compras);
// Those that took the former name from the register take the new one.
Fault cambiar_nombre(const Text& nit, const Text& anterior, const Text& nuevo,
                     bool tambien_en_meses_cerrados);
