// What the books know about documents, their types and the groups of types. Without a row the texts are "".
#pragma once

#include "runtime/values/value.h"

// The columns of dw_documentos_contables that an annulment empties and a reversal turns round.
inline constexpr const char* importes_de_documento[] = {"valor",           "retencion_isr", "bienes",
                                                        "servicios",       "importaciones", "exportaciones",
                                                        "otros_impuestos", "combustibles"};

Text f_nombre_documento(const Text& as_id_documento);  // of a document type

// The highest number of a type in all its series and years, of those made only of digits; null without any.
Number f_ultimo_numero_documento(const Text& as_documento);

// Tells in which month, and under which number there, a document was entered.
int f_mostrar_datos_documento(const Text& as_documento);
