// Customers and suppliers, read from the main connection.
#include "common/clientes_y_proveedores.h"

#include "app/conexiones.h"
#include "common/textos.h"
#include "runtime/database/retry.h"
#include "runtime/expression/expression.h"
#include "runtime/values/functions.h"

// Finds a NIT that is written without its dash, as on invoices. The schema has an index on this expression.
static const QString escrito_de_otro_modo = "UPPER(REPLACE(REPLACE(nit, '-', ''), ' ', '')) = :sin_guiones";

Text sin_guiones(const Text& nit) { return upper(f_eliminar_caracter(f_eliminar_caracter(nit, "-"), " ")); }

bool f_existe_cliente_y_proveedor(Text& as_nit) {
  Text nombre, es_pequeno;
  // The second half of the UNION finds other spellings of the NIT. Because of FIRST 1, the database runs it
  // only if the first half hasn't found the NIT as it was typed.
  const bool existe = conexionbd.of_bd()
                          .select(R"(
              SELECT FIRST 1 nit, razon_social, COALESCE(pequeno_contribuyente, 'N')
                FROM (SELECT nit, razon_social, pequeno_contribuyente
                        FROM clientes_y_proveedores WHERE nit = :nit
                       UNION ALL
                      SELECT * FROM (SELECT nit, razon_social, pequeno_contribuyente
                                       FROM clientes_y_proveedores WHERE )" +
                                      escrito_de_otro_modo + R"(
                                      ORDER BY IIF(UPPER(nit) = :en_mayusculas, 0, 1), nit)))",
                                  as_nit, sin_guiones(as_nit), upper(as_nit))
                          .into(as_nit, nombre, es_pequeno);
  if (!existe) return false;
  // Keeps the party's name, and whether it is a small taxpayer: windows show both beside the NIT, and would
  // read them again.
  keep_database_result("f_razon_social_proveedor", as_nit, coalesce(nombre, ""));
  keep_database_result("f_es_pequeno_contribuyente", as_nit, es_pequeno);
  return true;
}

Fault revisar_nit(const Text& as_nit) {
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    const QString registrado = "SELECT nit FROM clientes_y_proveedores WHERE nit = :nit";
    bd.select_after_writers(registrado, as_nit);
    if (!bd.was_locked()) return;
    // Another workstation is changing or deleting the NIT. Only a deletion also locks a row of
    // `empresas_cyp`, in `bloquear_nits_por_borrar()`, and only then does this save wait.
    bd.select_after_writers("SELECT idf_nit FROM empresas_cyp WHERE idf_empresa = '' AND idf_nit = :nit",
                            as_nit);
    if (!bd.was_locked()) bd.select(registrado, as_nit);
  });
  if (Fault fallo = bd.fault()) return fallo;
  return bd.sqlcode() == 100 ? Fault("El NIT [" + as_nit + "] ya no está registrado.") : Fault();
}

Fault revisar_que_nadie_lo_registre(const Text& as_nit) {
  Connection& bd = conexionbd.of_bd();
  bd.select_after_writers("SELECT COUNT(*) FROM clientes_y_proveedores WHERE " + escrito_de_otro_modo,
                          sin_guiones(as_nit));
  if (!bd.was_locked()) return bd.fault();
  return "Otra estación de trabajo está registrando el NIT [" + as_nit +
         "], tal vez con una empresa que importa. Podrá usarlo cuando termine.\r\n\r\n" + bd.sqlerrtext();
}

Fault bloquear_nits_por_borrar(const std::vector<Text>& nits) {
  Connection& bd = conexionbd.of_bd();
  for (const Text& nit : nits) {
    // Tells `revisar_nit()` on other workstations about the deletion: until this transaction ends, they find
    // this row locked. The table's other rows all have a company, so none of them has the same key.
    const bool anunciado =
        bd.execute("INSERT INTO empresas_cyp (idf_empresa, idf_nit) VALUES ('', :nit)", nit) >= 0 &&
        bd.execute("DELETE FROM empresas_cyp WHERE idf_empresa = '' AND idf_nit = :nit", nit) >= 0;
    if (anunciado) bd.select("SELECT nit FROM clientes_y_proveedores WHERE nit = :nit WITH LOCK", nit);
    if (!bd.fault())
      bd.select_after_writers("SELECT COUNT(*) FROM documentos_contables WHERE idf_nit = :nit", nit);
    if (bd.was_locked())
      return "El NIT [" + nit + "] no se puede borrar mientras otra estación de trabajo lo usa.\r\n\r\n" +
             bd.sqlerrtext();
    if (Fault fallo = bd.fault()) return fallo;
  }
  return {};
}

// Many documents have no NIT: then nothing is read.
static Value dato(const char* columna, const Text& nit, const Value& si_falta) {
  if (nit.is_null()) return si_falta;
  return conexionbd.of_bd()
      .select(QString("SELECT %1 FROM clientes_y_proveedores WHERE nit = :nit").arg(columna), nit)
      .value_or(si_falta);
}

Text f_razon_social_proveedor(const Text& as_nit) { return dato("COALESCE(razon_social, '')", as_nit, ""); }
Text f_nombre_comercial_proveedor(const Text& as_nit) { return dato("nombre_comercial", as_nit, ""); }
Number f_porcentaje_retencion_proveedor(const Text& as_nit) {
  return dato("porcentaje_retencion", as_nit, 0);
}
Text f_es_pequeno_contribuyente(const Text& as_nit) {
  return dato("COALESCE(pequeno_contribuyente, 'N')", as_nit, "");
}
