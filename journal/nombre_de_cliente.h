// The customer's name in a sale. It comes from the register of customers and suppliers. If the user types
// another name, that one stays.
#pragma once

#include "journal/documento_contable.h"

class NombreDeCliente {
 public:
  explicit NombreDeCliente(DocumentoContable& documento) : documento_(documento) {}

  // If the customer's name can't be read, the document stays as it is. `seguir_a()` and `poner_al_dia()` then
  // return false after a message.
  bool seguir_a(const Text& nit);  // fills in the registered name of a NIT that is about to be entered
  bool poner_al_dia();             // fills in the name as it is registered now
  void leer_guardado();            // reads the stored name and NIT, which a save of the register has changed
  void olvidar() { registrado_ = null; }

 private:
  bool tomar(const Text& nit);

  DocumentoContable& documento_;
  Text registrado_ = null;  // the name that the register had for this NIT
};
