// The description of a document's lines, which is composed of the texts in its header.
//
// `documento` is the header, with the definition dw_documentos_contables.
#pragma once

#include "runtime/datawindow/store.h"

// For example "[1234567-8] (A15) Compra de papel" or, for a cheque, its payee and text: "Ana Paz. Compra de
// papel". Empty texts leave no gaps.
Text componer_descripcion(const DataStore& documento);

// Whether the description contains this field of the header. Then a new text must be written with
// `poner_texto()`, which also updates the lines. False for the NIT, because `wf_aceptar_nit()` has already
// done so.
bool es_parte_de_la_descripcion(const Text& campo);

// The descriptions that a document gives its lines: the composed one, and the one that the user typed into
// the header. Lines from old archives have the composed one as older programs wrote it.
struct Descripciones {
  explicit Descripciones(const DataStore& documento);
  // Returns the new description of a line. If the old one is among those in `de_antes`, it is replaced. Any
  // other text was typed for this line, and stays. `de_antes` are the descriptions before the header changed
  // or, for a copied line, those of the copied document.
  Text de_la_linea(const Text& descripcion, const Descripciones& de_antes) const;

  Text compuesta, como_antes, del_documento;
};

// Changes a text of the header, and updates the lines whose description comes from the header.
void poner_texto(DataStore& documento, DataStore& lineas, const Name& campo, const Value& texto);
