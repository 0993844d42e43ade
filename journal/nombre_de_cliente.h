// The customer's name in a sale. It comes from the register of customers and suppliers. If the user types
// another name, that one stays.
#pragma once

#include "journal/documento_contable.h"

class NombreDeCliente {
 public:
  explicit NombreDeCliente(DocumentoContable& documento) : documento_(documento) {}

  // If the customer's name can't be read, the document stays as it is.
  bool seguir_a(const Text& nit);  // fills in the registered name of a NIT, or returns false after a message
  Fault poner_al_dia();            // fills in the name as it is registered now
  void leer_guardado();            // reads the stored name and NIT, which a save of the register has changed
  void olvidar() { registrado_ = null; }

 private:
  Fault tomar(const Text& nit);

  DocumentoContable& documento_;
  Text registrado_ = null;  // the name that the register had for this NIT
};
