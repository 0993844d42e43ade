// What the books know about documents, their types and the groups of types. Without a row the texts are "".
#pragma once

#include "runtime/values/value.h"

// The columns of dw_documentos_contables that an annulment empties and a reversal turns round.
inline constexpr const char* importes_de_documento[] = {"valor",           "retencion_isr", "bienes",
                                                        "servicios",       "importaciones", "exportaciones",
                                                        "otros_impuestos", "combustibles"};

Text f_nombre_documento(const Text& as_id_documento);  // of a document type
Text f_nombre_grupo(const Text& as_grupo);             // of an origin of documents

// The highest number of a type, in one series or in all, of those made only of digits; null without any.
Number f_ultimo_numero_documento(const Text& as_documento, const Text& as_serie = null);

// What questions and messages call a document: "Factura A 15 del 03/05/2024, Librería El Lápiz, 1,120.00".
// What is empty leaves no trace.
struct DatosDeDocumento {
  Value tipo, serie;
  Value numero, asiento;  // the first of these that it has, "#4" for an entry
  Value fecha;
  Value nombre, razon_social, librado, descripcion;  // the same: its party, else its own text
  Value valor, debe;                                 // and its total, else that of its debits
  Value estado;                                      // told where it was annulled
};
Text documento_en_palabras(const DatosDeDocumento& documento);
Text documento_en_palabras(const Text& id_documento_contable);  // as it is stored; "" when it isn't there

// Tells in which month, and under which number there, a document was entered.
int f_mostrar_datos_documento(const Text& as_documento);
