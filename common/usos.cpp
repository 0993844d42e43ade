// Finds the document types and bank accounts that refer to a row. common/tablas.cpp lists the columns that
// can refer to it.
#include "common/usos.h"

#include <map>

#include "app/conexiones.h"
#include "common/tablas.h"

namespace {

// Builds its SQL from the references in `tablas`, so a new reference column of these two tables is
// covered without a change here. One path guards deletions: revisar_que_nadie_lo_use() returns a
// fault that names the users. The other replaces a chart of accounts: leer_usos_de_cuentas()
// collects the fields, the caller fills in `nueva`, and pasar_a_las_nuevas() writes them. Nothing
// here commits, so that is up to the caller.
constexpr const char* usuarias[] = {"documentos", "cuentasbancarias"};

QStringList columnas_que_nombran(const Text& tabla, const Tabla& usuaria) {
  QStringList columnas;
  for (const Tabla::Referencia& referencia : usuaria.referencias)
    if (tabla == referencia.tabla) columnas << referencia.columna;
  return columnas;
}

}  // namespace

// The row's table needs a column `nombre` and a key column, and `documentos` or `cuentasbancarias`
// must refer to it. Otherwise the combined query has no inner part.
Fault revisar_que_nadie_lo_use(const Text& tabla, const Value& llave) {
  const Tabla& suya = descripcion(tabla);
  QStringList usos;
  // Each table gives at most one line. HAVING drops the row that an aggregate returns even without
  // matches, and IN names a document type once, even if several of its columns hold the key.
  for (const char* usuaria : usuarias)
    if (const QStringList columnas = columnas_que_nombran(tabla, descripcion(usuaria)); !columnas.isEmpty())
      usos << QString(
                  "SELECT '%1: ' || LIST('\"' || COALESCE(u.nombre, '') || '\"', ', ') FROM esta JOIN %2 u "
                  "ON esta.llave IN (u.%3) HAVING COUNT(*) > 0")
                  .arg(descripcion(usuaria).titulo, usuaria, columnas.join(", u."));
  Connection& bd = conexionbd.of_bd();
  Text nombre, uso;
  QStringList todos;
  for (auto c = bd.cursor(
           QString("WITH esta AS (SELECT %1 llave, COALESCE(nombre, '') nombre FROM %2 WHERE %1 = :llave) "
                   "SELECT (SELECT nombre FROM esta), uso FROM (%3) (uso)")
               .arg(suya.llave, suya.nombre, usos.join(" UNION ALL ")),
           llave);
       c.fetch(nombre, uso);)
    todos << uso.text();
  // Must come before the test for an empty list: a failed query gives no rows either, and the row
  // would seem unused.
  if (Fault fallo = bd.fault()) return fallo;
  if (todos.isEmpty()) return {};
  return "\"" + nombre + "\" no se puede eliminar, porque está en uso:\r\n\r\n" + Text(todos.join("\r\n"));
}

// `columna` is compared as a pointer, not as text, which suits uses whose pointers come from
// `tablas`.
bool UsoDeCuenta::es_el_mismo_que(const UsoDeCuenta& otro) const {
  return columna == otro.columna && id == otro.id && cuenta == otro.cuenta;
}

Fault leer_usos_de_cuentas(const Text& id_empresa, std::vector<UsoDeCuenta>& usos) {
  usos.clear();
  Connection& bd = conexionbd.of_bd();
  for (const char* usuaria : usuarias) {
    const Tabla& tabla = descripcion(usuaria);
    for (const Tabla::Referencia& referencia : tabla.referencias) {
      if (Text("cuentas_contables") != referencia.tabla) continue;
      UsoDeCuenta uso{tabla.nombre, referencia.columna, tabla.llave, {}, {}, {}, {}};
      for (auto c = bd.cursor(QString("SELECT u.%1, COALESCE(u.nombre, ''), COALESCE(c.cuenta, ''), "
                                      "COALESCE(c.nombre, '') FROM %2 u JOIN cuentas_contables c "
                                      "ON c.id_cuenta_contable = u.%3 WHERE u.idf_empresa = :empresa "
                                      "ORDER BY u.%1")
                                  .arg(uso.llave, uso.tabla, uso.columna),
                              id_empresa);
           c.fetch(uso.id, uso.nombre, uso.cuenta, uso.nombre_de_cuenta);)
        usos.push_back(uso);
      // After a fault, `usos` keeps what was read so far, so the caller must not use it.
      if (Fault fallo = bd.fault()) return fallo;
    }
  }
  return {};
}

Fault pasar_a_las_nuevas(const std::vector<UsoDeCuenta>& usos) {
  std::map<QString, std::vector<Value>> cambios;
  for (const UsoDeCuenta& uso : usos) {
    std::vector<Value>& suyos =
        cambios[QString("UPDATE %1 SET %2 = :cuenta WHERE %3 = :id").arg(uso.tabla, uso.columna, uso.llave)];
    // The values must follow the order of the placeholders, first `:cuenta`, then `:id`. Two
    // fields of one column share a statement with four values.
    suyos.insert(suyos.end(), {uso.nueva, uso.id});
  }
  Connection& bd = conexionbd.of_bd();
  for (const auto& [sql, valores] : cambios)
    if (bd.execute_all(sql, valores) < 0) return bd.fault();
  return {};
}
