// The NITs (tax numbers) of customers and suppliers that the next save deletes. A NIT with documents can only
// be deleted if another NIT takes over these documents.
//
//   Text destino;
//   if (borrados.elegir_destino(nit, destino)) borrados.agregar(nit, destino);
#pragma once

#include <map>
#include <vector>

#include "catalogs/parties/documentos_de_un_nit.h"

class NitsBorrados {
 public:
  // Asks the user which NIT takes over the documents of `nit`, and stores the answer in `destino`. If `nit`
  // has no documents, doesn't ask, and `destino` stays "". Returns false if `nit` must not be deleted.
  bool elegir_destino(const Text& nit, Text& destino) const;
  void agregar(const Text& nit, const Text& destino);
  bool contiene(const Text& nit) const { return destinos_.contains(nit.text()); }
  void olvidar() { *this = {}; }

  // Locks what a save of customers and suppliers changes. `renombrados` are the documents of parties that get
  // a new name. The function first locks the months of these documents and of the deleted NITs' documents,
  // then the deleted NITs. Call it before the save writes any customer or supplier, or two saves could wait
  // for each other.
  Fault bloquear(const std::vector<DocumentosDeUnNit>& renombrados) const;
  // Moves the documents of a deleted NIT to the NIT that takes them over. Call this just before the row of
  // the deleted NIT is deleted.
  Fault trasladar_sus_documentos(const Text& nit);

 private:
  // Returns this NIT, and the deleted ones whose documents it takes over.
  std::vector<Text> con_los_que_recibe(const Text& nit) const;
  bool confirmar_repetidos(const Text& de, const Text& a) const;
  bool confirmar_traslado(const Text& de, const Text& a) const;

  std::map<QString, Text> destinos_;    // for each deleted NIT, the one that takes over its documents
  std::map<QString, Fault> se_quedan_;  // the NITs that a save couldn't delete, and why
};
