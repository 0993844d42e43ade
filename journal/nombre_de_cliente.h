// The name that a sale takes from the register with its customer's NIT. Where its user types another one,
// that one stays.
#pragma once

#include "runtime/datawindow/store.h"

class NombreDeCliente {
 public:
  // The header, after dw_documentos_contables, and the one row of its type, after d_tipo_de_documento.
  NombreDeCliente(DataStore& documento, const DataStore& tipo) : documento_(documento), tipo_(tipo) {}

  // Where it can't be read nothing changes, and false is told after a message.
  bool seguir_a(const Text& nit);  // that is about to be entered
  bool poner_al_dia();             // as the register has it by now
  void leer_guardado();            // the register's save has reached the stored document
  void olvidar() { registrado_ = null; }

 private:
  bool tomar(const Text& nit);

  DataStore& documento_;
  const DataStore& tipo_;
  Text registrado_ = null;  // that came with the NIT
};
