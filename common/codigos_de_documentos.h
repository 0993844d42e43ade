// What the codes of documents and of their types mean. The database holds them as they stand here.
#pragma once

#include "runtime/values/value.h"

// How the documents of a type enter the VAT books: its `forma_que_afecta_iva`.
namespace forma {

inline constexpr const char* SinIva = "0";  // not at all
inline constexpr const char* VentaFactura = "1";
inline constexpr const char* VentaNotaDeCredito = "2";
inline constexpr const char* VentaNotaDeDebito = "3";
inline constexpr const char* CompraFactura = "6";
inline constexpr const char* CompraNotaDeCredito = "7";
inline constexpr const char* CompraNotaDeDebito = "8";

// No window offers others, but types that were imported may have them: 4 and 5 are sales, A, B and C neither
// sales nor purchases. No VAT book shows these. For queries comun.dw has pieces of the same names.
bool es_de_compras(const Text& forma);
bool es_de_ventas(const Text& forma);
bool en_libro_de_ventas(const Text& forma);
bool en_libros_de_iva(const Text& forma);
bool lleva_el_iva_al_debe(const Text& forma);     // then the total stands in the credit column
bool tiene_el_iva_por_dentro(const Text& forma);  // a share of the price; all others add it on top

// The sales book shows VAT that the ledger would have among the sales.
bool le_falta_la_cuenta_de_iva(const Text& forma, const Value& cuenta_de_iva);

}  // namespace forma

// What has become of a document: its `estado_del_documento`. One that was reversed stays as it is, and names
// its reversal in `idf_documento_anulacion`, as that one names it.
namespace estado {

inline constexpr const char* Normal = "1";
inline constexpr const char* Anulado = "2";  // reduced to zero: no amounts, no lines
inline constexpr const char* Reversion = "3";

}  // namespace estado

// A condition for queries that call a document `d`.
namespace condicion {

// Neither annulled nor reversed, nor a reversal.
inline constexpr const char* sigue_vigente =
    "d.estado_del_documento = '1' AND d.idf_documento_anulacion IS NULL";

}  // namespace condicion
