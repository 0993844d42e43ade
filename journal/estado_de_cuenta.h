// Compares what a document adds to the account statement of its customer or supplier with what its lines
// book.
#pragma once

#include "journal/documento_contable.h"

// The question whether to save the document although its lines differ from the account statement; "" if they
// agree.
Text pregunta_por_el_estado_de_cuenta(const DocumentoContable& documento, const DataStore& lineas);
