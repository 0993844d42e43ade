// What a document moves in the statement of its customer or supplier, beside what its entry books.
#pragma once

#include "journal/documento_contable.h"

// Where both differ, the question whether to save it so; else "".
Text pregunta_por_el_estado_de_cuenta(const DocumentoContable& documento, const DataStore& lineas);
