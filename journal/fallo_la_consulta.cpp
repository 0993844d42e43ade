// Asks the main connection how its last look-up ended.
#include "journal/fallo_la_consulta.h"

#include "app/conexiones.h"
#include "runtime/database/faults.h"

bool fallo_la_consulta() {
  const Fault fallo = conexionbd.of_bd().fault();
  if (fallo) report_fault("Error de base de datos", fallo.text());
  return bool(fallo);
}
