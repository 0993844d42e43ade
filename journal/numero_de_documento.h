// The number of the document that is being entered: proposes the next one, and finds out whether another
// document already has it.
//
// Each document type has its own numbers. Only types with the same role in the VAT books, such as cash sales
// and credit sales, are numbered together. The user is asked about a number that another document has. But
// invoices from different suppliers may have the same number. Sales and payments from the company's banks may
// not, because the company itself numbers them.
//
// Two document types may write cheques from one chequebook, so the user is also asked if the other type has a
// cheque 42. But if both types have the numbers 40 and 41, they are numbered separately, like cheques and
// transfers, and nothing is asked.
//
// Callers must check the main connection's `fault()`: after a fault, the answers of this class mean nothing.
#pragma once

#include <map>

#include "journal/documento_contable.h"

class NumeroDeDocumento {
 public:
  explicit NumeroDeDocumento(const DocumentoContable& documento) : documento_(documento) {}

  // The number that the key * enters: the first free one, counted from the last number that this sheet stored
  // with the same type and series, or else from the highest one in the books. If that last document is
  // deleted, its number is free again. Null if there is no number to count from.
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
  Text en_su_serie(const Text& numero) const;  // the number with its series, for comparisons
  Text& ultimo() { return ultimos_[documento_.get("idf_documento") + " " + en_su_serie("")]; }

  const DocumentoContable& documento_;
  std::map<Text, Text> ultimos_;  // the last numbers that this sheet stored, by type and series
  Text dado_ = null;              // the document's key, and the number that `siguiente()` gave it
  // Each text contains the key of this document, and those of other documents with its number.
  Text encontrados_, permitidos_;
};
