// The number of the document that is being entered: proposes the next one, and finds out whether other
// documents have it already.
//
// Each document type has its own numbers. Only types that enter the VAT books in the same way, such as cash
// sales and credit sales, share theirs. The user is asked about a number that another document has. If the
// company itself gives the numbers, as it does for its sales and for payments from its banks, every other
// document counts. If not, only documents of the same customer or supplier count.
//
// Types that write cheques on one bank account may use the same chequebook, so the user is also asked about a
// number that a document of another such type has. But if there are, for example, both cheques and transfers
// with the numbers 40 and 41, these types are numbered separately, and nothing is asked about 42.
//
// Callers must check the main connection's `fault()`: after a fault, the answers of this class mean nothing.
#pragma once

#include <map>

#include "journal/documento_contable.h"

class NumeroDeDocumento {
 public:
  explicit NumeroDeDocumento(const DocumentoContable& documento) : documento_(documento) {}

  // The number that the key * enters: the first free one, counted from the last number that was stored here
  // with the same type and series, or at first from the highest one in the books. So * gives the same number
  // again until a document is stored with it, and also after that document was deleted. Null if there is no
  // number to count from.
  Text siguiente();
  bool fue_dado(const Text& numero) const;  // whether `siguiente()` gave this number to the document
  void seguir_a(const Text& numero);        // call this when a document was stored with this number

  static bool es_ninguno(const Text& numero);  // "", "S/N" and 0 are no numbers
  // Whether other documents have this number, and the user hasn't allowed it for this document.
  bool se_repite(const Text& numero);
  // Whether other documents have the number of this one, which is being saved. Until the transaction ends, no
  // other workstation can store a document of a type that shares its numbers, or may share its chequebook.
  bool esta_tomado();
  // Describes the documents that `se_repite()` has found, for a question.
  Text cuales() const;
  // Allows this document the number, although the documents that `se_repite()` has found have it, too.
  void permitir() { permitidos_ = encontrados_; }

 private:
  bool conserva_su_numero() const;
  bool lo_da_la_empresa() const;
  Text en_su_serie(const Text& numero) const;  // series and number, as `numero_comparable()` gives them
  Text& ultimo() { return ultimos_[documento_.get("idf_documento") + " " + en_su_serie("")]; }

  const DocumentoContable& documento_;
  std::map<Text, Text> ultimos_;  // the last numbers stored here, by type and series
  Text dado_ = null;              // the document's key, and the number that `siguiente()` gave it
  // Each holds the key of the document, and the keys of the other documents with its number.
  Text encontrados_, permitidos_;
};
