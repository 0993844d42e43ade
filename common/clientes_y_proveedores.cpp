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

Text f_razon_social_proveedor(const Text& as_nit) {
  return conexionbd.of_bd()
      .select("SELECT razon_social FROM clientes_y_proveedores WHERE nit = :nit", as_nit)
      .value_or("");
}

Text f_nombre_comercial_proveedor(const Text& as_nit) {
  return conexionbd.of_bd()
      .select("SELECT nombre_comercial FROM clientes_y_proveedores WHERE nit = :nit", as_nit)
      .value_or("");
}

Number f_porcentaje_retencion_proveedor(const Text& as_nit) {
  return conexionbd.of_bd()
      .select("SELECT porcentaje_retencion FROM clientes_y_proveedores WHERE nit = :nit", as_nit)
      .value_or(0);
}

Text f_es_pequeno_contribuyente(const Text& as_nit) {
  return conexionbd.of_bd()
      .select("SELECT COALESCE(pequeno_contribuyente, 'N') FROM clientes_y_proveedores WHERE nit = :nit",
              as_nit)
      .value_or("");
}
