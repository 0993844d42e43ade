// The number of the document that is being entered: which one is next, and whether others have it already.
//
// Where the main connection reports a fault afterwards, nothing is known.
#pragma once

#include "runtime/datawindow/store.h"

class NumeroDeDocumento {
 public:
  // The header, after dw_documentos_contables, and the one row of its type, after d_tipo_de_documento.
  NumeroDeDocumento(const DataStore& documento, const DataStore& tipo) : documento_(documento), tipo_(tipo) {}

  // What * gives: the same again until one is stored. It passes over those that other workstations, or types
  // of the same VAT form, have taken. Null when the type has none to go on from.
  Text siguiente();
  bool es_el_siguiente(const Text& numero) const { return numero == siguiente_; }
  void seguir_a(const Text& numero);  // one that was typed or stored
  void liberar(const Text& numero);   // of a deleted document
  void olvidar() { siguiente_ = null; }

  // Whether others have that number, and nobody has allowed this document to have it, too.
  bool se_repite(const Text& numero);
  // The same of the one that it has got, while it is being saved: until the transaction ends no other
  // workstation stores a number of its type.
  bool esta_tomado();
  void permitir() { permitidos_ = encontrados_; }  // those that were found last

 private:
  bool es_el_guardado() const;
  bool hay_otros(const Text& numero, const char* bloqueo);
  Text buscar(const QString& sql, const Text& numero) const;

  const DataStore& documento_;
  const DataStore& tipo_;
  Text siguiente_ = null;
  Text encontrados_, permitidos_;  // the document's key, and those of the others
};
