// The description of a document's lines, which is composed of the texts in its header.
//
// `documento` is the header, with the definition dw_documentos_contables.
#pragma once

#include "runtime/datawindow/store.h"

// For example "[1234567-8] (A15) Compra de papel" or, for a cheque, its payee and text: "Ana Paz. Compra de
// papel". Empty texts leave no gaps.
Text componer_descripcion(const DataStore& documento);

// Whether the description contains this field of the header, so that a new text must be written with
// `poner_texto()`. False for the NIT, because `wf_aceptar_nit()` has already called `poner_texto()` for it.
bool es_parte_de_la_descripcion(const Text& campo);

// The two descriptions that a document gives its lines: the composed one, and the one that the user typed
// into the header.
struct Descripciones {
  explicit Descripciones(const DataStore& documento);
  // Returns the new description of a line. `de_antes` are the composed and the typed description before the
  // header changed, or those of the document from which the line was copied. A line with one of these two
  // gets the corresponding new one. Any other text was typed for this line, and stays.
  Text de_la_linea(const Text& descripcion, const Descripciones& de_antes) const;

  Text compuesta, del_documento;
};

// Changes a text of the header, and updates the lines whose description comes from the header.
void poner_texto(DataStore& documento, DataStore& lineas, const Name& campo, const Value& texto);
