// The NITs that go with the next save of their register. One that has documents only goes when another one
// takes them over.
//
//   const Text destino = borrados.elegir_destino(nit);
//   if (!destino.is_null()) borrados.agregar(nit, destino);
#pragma once

#include <map>
#include <vector>

#include "runtime/values/fault.h"

class NitsBorrados {
 public:
  // Asks to which one its documents shall pass: "" when it has none, null when it has to stay.
  Text elegir_destino(const Text& nit) const;
  void agregar(const Text& nit, const Text& destino);
  bool contiene(const Text& nit) const { return destinos_.contains(nit.text()); }
  void olvidar() { *this = {}; }

  // Before the register's rows are written: the months of their documents, then they themselves.
  Fault bloquear() const;
  // Just before its row is deleted.
  Fault trasladar_sus_documentos(const Text& nit);

 private:
  // A NIT and those whose documents it takes over.
  std::vector<Text> con_los_que_recibe(const Text& nit) const;
  bool confirmar_repetidos(const Text& de, const Text& a) const;
  bool confirmar_traslado(const Text& de, const Text& a) const;

  std::map<QString, Text> destinos_;    // by the NIT that goes
  std::map<QString, Fault> se_quedan_;  // those that a save couldn't delete, and why
};
