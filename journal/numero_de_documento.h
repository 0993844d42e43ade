// The number of the document that is being entered: which one is next, and whether others have it already.
//
// Each type has its own numbers. Only those with the same relation to the VAT, such as sales for cash and on
// credit, share theirs. One that another document has is asked about: in what the company numbers, its sales
// and what leaves its banks, whoever the other party is, and elsewhere if it is the same.
//
// Types that write cheques on one bank account may do so from one chequebook, and are asked about each
// other's numbers, too. Where the two numbers before stand in several of them already, as those of cheques
// and transfers do, each type is numbered apart.
//
// Where the main connection reports a fault afterwards, nothing is known.
#pragma once

#include <map>

#include "journal/documento_contable.h"

class NumeroDeDocumento {
 public:
  explicit NumeroDeDocumento(const DocumentoContable& documento) : documento_(documento) {}

  // What * gives: the first free one from the last that was stored here in its type and series, at first from
  // their highest. So it is the same again until it is stored, and when it was deleted. Null when there is
  // none to go on from.
  Text siguiente();
  bool fue_dado(const Text& numero) const;  // to this document
  void seguir_a(const Text& numero);        // which was stored

  static bool es_ninguno(const Text& numero);  // "S/N" and 0 are none, either
  // Whether others have that number, and nobody has allowed this document to have it, too.
  bool se_repite(const Text& numero);
  // The same of the one that it has got, while it is being saved: until the transaction ends no other
  // workstation stores one of the types that are numbered with it, or may write from its chequebook.
  bool esta_tomado();
  // Of those that were found last:
  Text cuales() const;  // what questions call them
  void permitir() { permitidos_ = encontrados_; }

 private:
  bool es_el_guardado() const;
  bool lo_da_la_empresa() const;
  Text en_su_serie(const Text& numero) const;  // as it is compared
  Text& ultimo() { return ultimos_[documento_.get("idf_documento") + " " + en_su_serie("")]; }

  const DocumentoContable& documento_;
  std::map<Text, Text> ultimos_;   // that were stored here, of each type and series
  Text dado_ = null;               // behind the document's key
  Text encontrados_, permitidos_;  // the document's key, and those of the others
};
