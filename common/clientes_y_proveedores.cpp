// Customers and suppliers, read from the main connection.
#include "common/clientes_y_proveedores.h"

#include "app/conexiones.h"
#include "runtime/values/functions.h"

bool f_existe_cliente_y_proveedor(Text& as_nit) {
  // The whole register is read only for one that isn't found at once.
  return conexionbd.of_bd()
      .select(
          "SELECT FIRST 1 nit FROM ("
          "SELECT nit FROM clientes_y_proveedores WHERE nit = :nit UNION ALL "
          "SELECT nit FROM clientes_y_proveedores WHERE UPPER(nit) = :en_mayusculas)",
          as_nit, upper(as_nit))
      .into(as_nit);
}

Fault revisar_nit(const Text& as_nit) {
  Connection& bd = conexionbd.of_bd();
  bd.select("SELECT nit FROM clientes_y_proveedores WHERE nit = :nit", as_nit);
  if (Fault fallo = bd.fault()) return fallo;
  return bd.sqlcode() == 100 ? Fault("El NIT [" + as_nit + "] ya no está registrado.") : Fault();
}

// Nobody is sought without a NIT: many documents have none.
static Value dato(const char* columna, const Text& nit, const Value& si_falta) {
  if (nit.is_null()) return si_falta;
  return conexionbd.of_bd()
      .select(QString("SELECT %1 FROM clientes_y_proveedores WHERE nit = :nit").arg(columna), nit)
      .value_or(si_falta);
}

Text f_razon_social_proveedor(const Text& as_nit) { return dato("razon_social", as_nit, ""); }
Text f_nombre_comercial_proveedor(const Text& as_nit) { return dato("nombre_comercial", as_nit, ""); }
Number f_porcentaje_retencion_proveedor(const Text& as_nit) {
  return dato("porcentaje_retencion", as_nit, 0);
}
Text f_es_pequeno_contribuyente(const Text& as_nit) {
  return dato("COALESCE(pequeno_contribuyente, 'N')", as_nit, "");
}
