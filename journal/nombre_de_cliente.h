// The name that a sale takes from the register with its customer's NIT. Where its user types another one,
// that one stays.
#pragma once

#include "journal/documento_contable.h"

class NombreDeCliente {
 public:
  explicit NombreDeCliente(DocumentoContable& documento) : documento_(documento) {}

  // Where it can't be read nothing changes, and false is told after a message.
  bool seguir_a(const Text& nit);  // that is about to be entered
  bool poner_al_dia();             // as the register has it by now
  void leer_guardado();            // the register's save has reached the stored document
  void olvidar() { registrado_ = null; }

 private:
  bool tomar(const Text& nit);

  DocumentoContable& documento_;
  Text registrado_ = null;  // that came with the NIT
};
