// The NITs (tax numbers) that the next save of the register deletes. A NIT with documents can only be deleted
// if another one takes them over.
//
//   Text destino;
//   if (borrados.elegir_destino(nit, destino)) borrados.agregar(nit, destino);
#pragma once

#include <map>
#include <vector>

#include "catalogs/parties/documentos_de_un_nit.h"

class NitsBorrados {
 public:
  // Asks which NIT takes over the documents; `destino` stays "" if there are none. Returns false if the NIT
  // can't be deleted.
  bool elegir_destino(const Text& nit, Text& destino) const;
  void agregar(const Text& nit, const Text& destino);
  bool contiene(const Text& nit) const { return destinos_.contains(nit.text()); }
  void olvidar() { *this = {}; }

  // Locks what a save changes: first the months of all documents, then the documents in `renombrados`, then
  // the deleted NITs. Call this before the register's rows are written.
  Fault bloquear(const std::vector<DocumentosDeUnNit>& renombrados) const;
  // Call this just before the NIT's row is deleted.
  Fault trasladar_sus_documentos(const Text& nit);

 private:
  // Returns this NIT, and the deleted ones whose documents it takes over.
  std::vector<Text> con_los_que_recibe(const Text& nit) const;
  bool confirmar_repetidos(const Text& de, const Text& a) const;
  bool confirmar_traslado(const Text& de, const Text& a) const;

  std::map<QString, Text> destinos_;    // for each deleted NIT, the one that takes over its documents
  std::map<QString, Fault> se_quedan_;  // the NITs that a save couldn't delete, and why
};
