// Names, numbers and descriptions of documents and their types. Texts are "" if there is no such row.
#pragma once

#include "runtime/values/value.h"

// The amounts in a document's header, dw_documentos_contables. An annulment empties them, a reversal negates
// them.
inline constexpr const char* importes_de_documento[] = {"valor",           "retencion_isr", "bienes",
                                                        "servicios",       "importaciones", "exportaciones",
                                                        "otros_impuestos", "combustibles"};

Text f_nombre_documento(const Text& as_id_documento);  // the name of a document type
Text f_nombre_grupo(const Text& as_grupo);             // the name of a group of document types

// The highest document number of a type, in one series or in all. Only numbers that consist of digits count;
// null if there are none.
Number f_ultimo_numero_documento(const Text& as_documento, const Text& as_serie = null);

// The data with which questions and messages describe a document: "Factura A 15 del 03/05/2024, Librería El
// Lápiz, 1,120.00". Empty data are left out.
struct DatosDeDocumento {
  Value tipo, serie;
  Value numero, asiento;  // `asiento` ("#4") is shown only if there is no number
  Value fecha;
  Value nombre, razon_social, librado, descripcion;  // only the first of these that isn't empty is shown
  Value valor, debe;  // `debe`, the sum of the debits, is shown if `valor` is 0
  Value estado;       // the description of an annulled document ends with "anulado"
};
Text documento_en_palabras(const DatosDeDocumento& documento);
// Reads the document from the database; "" if there is no such document.
Text documento_en_palabras(const Text& id_documento_contable);

// Shows a message with the month in which a document was entered, and the number of its entry in that month.
int f_mostrar_datos_documento(const Text& as_documento);
