// The description that the lines of a document carry, composed of the texts in its header.
//
// `documento` holds the header, after dw_documentos_contables.
#pragma once

#include "runtime/datawindow/store.h"

// "[1234567-8] (A15) Compra de papel", or whom a cheque is made out to. What is empty leaves no trace.
Text componer_descripcion(const DataStore& documento);

// Whether it is composed of that text of the header, besides the NIT.
bool es_parte_de_la_descripcion(const Text& campo);

// The texts of a document that its lines may carry.
struct Descripciones {
  explicit Descripciones(const DataStore& documento);
  // What a line carries now that had that text beside those `de_antes`, or in the document that it is copied
  // from. One of its own stays.
  Text de_la_linea(const Text& descripcion, const Descripciones& de_antes) const;

  Text compuesta, del_documento;
};

// Changes a text of the header. Lines that carry the composed description, or the header's own, keep up.
void poner_texto(DataStore& documento, DataStore& lineas, const Name& campo, const Value& texto);
