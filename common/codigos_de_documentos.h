// The codes that the database stores for the types and the states of documents.
#pragma once

#include "runtime/values/value.h"

// How the VAT books treat the documents of a type: the values of its `forma_que_afecta_iva`.
namespace forma {

inline constexpr const char* SinIva = "0";  // in no VAT book
inline constexpr const char* VentaFactura = "1";
inline constexpr const char* VentaNotaDeCredito = "2";
inline constexpr const char* VentaNotaDeDebito = "3";
inline constexpr const char* CompraFactura = "6";
inline constexpr const char* CompraNotaDeCredito = "7";
inline constexpr const char* CompraNotaDeDebito = "8";

// Imported types may have codes that no VAT book shows: 4 and 5 are sales, A, B and C neither sales nor
// purchases. The first four functions also exist as SQL conditions in comun.dw: change both.
bool es_de_compras(const Text& forma);
bool es_de_ventas(const Text& forma);
bool en_libro_de_ventas(const Text& forma);
bool en_libros_de_iva(const Text& forma);
bool lleva_el_iva_al_debe(const Text& forma);         // whether VAT is a debit, and the total a credit
bool lleva_el_iva_sobre_el_total(const Text& forma);  // at 12 %, VAT is 12/100 of the total, not 12/112

// Whether a document type of the sales book lacks its VAT account. Then the book shows VAT that the ledger
// counts as sales.
bool le_falta_la_cuenta_de_iva(const Text& forma, const Value& cuenta_de_iva);

}  // namespace forma

// The states of a document: the values of its `estado_del_documento`. A reversed document keeps its state. It
// and its reversal refer to each other in `idf_documento_anulacion`.
namespace estado {

inline constexpr const char* Normal = "1";
inline constexpr const char* Anulado = "2";  // annulled: no amounts, no lines
inline constexpr const char* Reversion = "3";

}  // namespace estado

// Conditions for SQL queries. Here `d` is the alias of documentos_contables.
namespace condicion {

// The document is neither annulled nor reversed, nor a reversal.
inline constexpr const char* sigue_vigente =
    "d.estado_del_documento = '1' AND d.idf_documento_anulacion IS NULL";

}  // namespace condicion
