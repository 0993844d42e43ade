// Companies and branches, read from the main connection.
#include "common/empresas.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/tablas.h"
#include "runtime/database/retry.h"
#include "runtime/values/functions.h"

// Answers questions about companies and branches with queries on the main connection, so each
// answer includes what its open transaction has changed. The short lookups fall back to an empty
// text or 0 when a query gives no value. Two functions walk the list `tablas` and split it by
// queda(): eliminar_restos_de_empresa() clears the tables for which it is true, and tiene_datos()
// looks for rows in some of the others.
int f_datos_completos_empresa(const Text& as_id_empresa, Text& as_nit, Text& as_nombre_corto, Text& as_nombre,
                              Text& as_nombre_largo) {
  Connection& bd = conexionbd.of_bd();
  bd.select("SELECT nombre_corto, nombre, nombre_largo, nit FROM empresas WHERE id_empresa = :empresa",
            as_id_empresa)
      .into(as_nombre_corto, as_nombre, as_nombre_largo, as_nit);
  return bd.fault() ? -1 : 1;
}

Text f_nombre_empresa(const Text& as_id_empresa) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM empresas WHERE id_empresa = :empresa", as_id_empresa)
      .value_or("");
}

bool f_existe_id_empresa(const Text& as_id) {
  Text id;
  return conexionbd.of_bd().select("SELECT id_empresa FROM empresas WHERE id_empresa = :id", as_id).into(id);
}

Fault bloquear_empresa(const Text& id_empresa) {
  Connection& bd = conexionbd.of_bd();
  // The SELECT is repeated while another transaction holds the row. Its outcome is then read from
  // the connection, so no other statement may come between this call and the two checks below.
  retry_while_locked(bd, [&] {
    bd.select("SELECT id_empresa FROM empresas WHERE id_empresa = :empresa WITH LOCK", id_empresa);
  });
  if (Fault fallo = bd.fault()) return fallo;
  // 100 means that no row was found. That isn't a fault, so it needs its own check: otherwise the
  // caller would go on without holding a lock.
  if (bd.sqlcode() != 100) return {};
  return "Esta empresa ya no existe: alguien la eliminó mientras tanto.";
}

Fault eliminar_restos_de_empresa(const Text& id_empresa) {
  // Stops at the first error. What was deleted before it is undone only if the caller rolls back.
  for (const Tabla& tabla : tablas)
    if (tabla.queda() &&
        conexionbd.of_bd().execute(QString("DELETE FROM %1 WHERE idf_empresa = :empresa").arg(tabla.nombre),
                                   id_empresa) < 0)
      return conexionbd.of_bd().sqlerrtext();
  return {};
}

bool tiene_datos(const Text& id_empresa) {
  QStringList hay;
  // Takes the tables whose first reference is to empresas. In the subquery, id_empresa has no
  // prefix and means the row of the outer query, so such a table must not have a column of that
  // name.
  for (const Tabla& tabla : tablas)
    if (!tabla.queda() && !tabla.referencias.empty() && Text("empresas") == tabla.referencias.front().tabla)
      hay << QString("EXISTS (SELECT 1 FROM %1 WHERE idf_empresa = id_empresa)").arg(tabla.nombre);
  return conexionbd.of_bd()
             .select("SELECT 1 FROM empresas WHERE id_empresa = :empresa AND (" + hay.join(" OR ") + ")",
                     id_empresa)
             .value_or(0) == 1;
}

Text aviso_de_falta_de_acceso() {
  return gs_usuario == "admin" ? ""
                               : "Podrá elegirla cuando \"admin\" le dé acceso en Configuración > Usuarios.";
}

int f_conteo_sucursales(const Text& as_empresa) {
  return conexionbd.of_bd()
      .select("SELECT COUNT(*) FROM sucursales WHERE idf_empresa = :empresa AND activa = 'S'", as_empresa)
      .value_or(0);
}

Text f_existe_sucursal_activa(const Text& as_empresa, const Text& as_sucursal, Text* codigo) {
  Text id = null, suyo = null;
  // New codes have only digits. If two codes of older books differ only in letter case, the one that was
  // typed exactly is meant.
  conexionbd.of_bd()
      .select(
          "SELECT FIRST 1 id_sucursal, sucursal FROM sucursales "
          "WHERE idf_empresa = :empresa AND UPPER(TRIM(sucursal)) = :en_mayusculas AND activa = 'S' "
          "ORDER BY IIF(sucursal = :sucursal, 0, 1), sucursal",
          as_empresa, upper(trim(as_sucursal)), as_sucursal)
      .into(id, suyo);
  // Without a match both values are still null, so the caller's code is set to null too.
  if (codigo) *codigo = suyo;
  return id;
}

Text f_nombre_sucursal(const Text& as_id_sucursal) {
  return conexionbd.of_bd()
      .select("SELECT nombre FROM sucursales WHERE id_sucursal = :sucursal", as_id_sucursal)
      .value_or("");
}
