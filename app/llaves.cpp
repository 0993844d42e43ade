// Makes keys from UUIDs and from random characters.
#include "app/llaves.h"

#include "app/n_uuid_generador.h"
#include "runtime/window/services.h"

// Takes row keys from the shared generator, whose state keeps them in order, and builds company
// ids from random characters, one by one.
Text f_crea_llave(const Text& despues_de) { return gnvo_uuid.generar(true, true, despues_de); }

Text f_llave_aleatoria() {
  QString llave;
  while (llave.size() < 10) {
    const bool es_letra = random_number(2) == 1;
    llave += es_letra ? QChar('A' + random_number(25) - 1) : QChar('0' + random_number(10) - 1);
  }
  return llave;
}
