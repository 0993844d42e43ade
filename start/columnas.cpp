// Compares a database with the schema that is built into the program.
#include "start/columnas.h"

#include <QSet>
#include <algorithm>

#include "common/tablas.h"
#include "runtime/database/retry.h"
#include "runtime/database/schema.h"

namespace {

// The names of all tables, columns and indexes in the database: "empresas", "empresas.nombre", "índice
// documentos_por_nit".
QSet<QString> presentes_en(Connection& bd) {
  QSet<QString> nombres;
  Text tabla, columna;
  for (auto c = bd.cursor("SELECT LOWER(TRIM(rdb$relation_name)), LOWER(TRIM(rdb$field_name)) "
                          "FROM rdb$relation_fields WHERE rdb$system_flag = 0 "
                          "UNION ALL SELECT 'índice ' || LOWER(TRIM(rdb$index_name)), '' FROM rdb$indices");
       c.fetch(tabla, columna);)
    nombres << tabla.text() << tabla.text() + u'.' + columna.text();
  return nombres;
}

// The statements that create a table with its key and references.
QStringList sentencias_de(const QString& tabla) {
  return schema_statements().filter(" TABLE " + tabla + u' ');
}

// The columns of a table: "nombre_largo VARCHAR(255)".
QStringList definiciones_de(const QString& tabla) {
  QStringList definiciones = sentencias_de(tabla).first().section("(\n", 1).chopped(2).split(",\n");
  for (QString& una : definiciones) una = una.simplified();
  return definiciones;
}

QString nombre_de(const QString& definicion) { return definicion.section(u' ', 0, 0); }

// Grants a new table to everybody who may delete journal lines: these users work with the other tables, too.
const char* const permisos = R"(
    EXECUTE BLOCK AS
      DECLARE permiso VARCHAR(200);
    BEGIN
      FOR SELECT 'GRANT ALL ON %1 TO "' || REPLACE(TRIM(rdb$user), '"', '""') || '"'
            FROM rdb$user_privileges
           WHERE rdb$relation_name = 'DETALLES_DE_DIARIO' AND rdb$privilege = 'D'
            INTO permiso
      DO EXECUTE STATEMENT permiso;
    END)";

// A missing table, column or index, and the statements that add it.
struct Faltante {
  QString nombre;
  QStringList sentencias;
  bool es_indice = false;

  // Runs all statements or none. The engine can't change tables for two workstations at once. So each
  // workstation first changes the comment of the table `parametros`, which disturbs nobody: there the second
  // one waits until the first has committed.
  //
  // An index would wait for a transaction that is writing, and all other workstations for the index. So it is
  // left to the next start then.
  Fault agregar(Connection& bd) const {
    if (es_indice && bd.others_write()) return {};
    retry_while_locked(bd, [&] { (void)bd.execute("COMMENT ON TABLE parametros IS NULL"); });
    Fault fallo = bd.fault();
    for (const QString& una : sentencias)
      if (!fallo && bd.execute(una) < 0) fallo = bd.fault();
    if (!fallo) fallo = bd.commit();
    if (!fallo) return {};
    if (bd.was_refused())
      fallo =
          "Solo el dueño de la base de datos, que suele ser SYSDBA, puede agregarlo. Abra el programa una "
          "vez con un perfil que tenga ese usuario.";
    bd.rollback();
    return presentes_en(bd).contains(nombre) ? Fault() : fallo;
  }
};

// Tables first, since columns may refer to them, and indexes last.
std::vector<Faltante> faltantes(const QSet<QString>& presentes) {
  std::vector<Faltante> tablas, columnas;
  for (const QString& creacion : schema_statements().filter("CREATE TABLE ")) {
    const QString tabla = creacion.section(u' ', 2, 2);
    if (!presentes.contains(tabla)) {
      tablas.push_back({tabla, sentencias_de(tabla) << QString(permisos).arg(tabla)});
      continue;
    }
    for (const QString& definicion : definiciones_de(tabla)) {
      const QString columna = nombre_de(definicion);
      if (presentes.contains(tabla + u'.' + columna)) continue;
      QString cambio = "ALTER TABLE " + tabla + " ADD " + definicion;
      for (const QString& llave : sentencias_de(tabla).filter("FOREIGN KEY (" + columna + u')'))
        cambio += ", ADD " + llave.section(" ADD ", 1);
      columnas.push_back({tabla + u'.' + columna, {cambio}});
    }
  }
  std::ranges::move(columnas, std::back_inserter(tablas));
  for (const QString& creacion : schema_statements().filter(" INDEX ")) {
    const QString indice = "índice " + creacion.section(" INDEX ", 1).section(u' ', 0, 0);
    if (!presentes.contains(indice)) tablas.push_back({indice, {creacion}, true});
  }
  return tablas;
}

// Whether the database lacks one of the program's basic tables. Then it belongs to another program, or to
// this program's first version, which had no table of users, and isn't changed.
bool son_libros_ajenos(const QSet<QString>& presentes) {
  return !presentes.contains("usuarios") || std::ranges::any_of(gs_tablasbackup_v1, [&](const Text& tabla) {
    return !presentes.contains(tabla.text());
  });
}

}  // namespace

QStringList columnas_de(const Text& tabla) {
  QStringList columnas = definiciones_de(tabla.text());
  for (QString& una : columnas) una = nombre_de(una);
  return columnas;
}

QStringList columnas_ajenas(Connection& bd) {
  QStringList ajenas;
  for (const QString& nombre : presentes_en(bd)) {
    const Text tabla = nombre.section(u'.', 0, 0);
    if (buscar_tabla(tabla) && nombre.contains(u'.') && !columnas_de(tabla).contains(nombre.section(u'.', 1)))
      ajenas += nombre;
  }
  ajenas.sort();
  return ajenas;
}

Fault completar_tablas(Connection& bd) {
  const QSet<QString> presentes = presentes_en(bd);
  if (Fault fallo = bd.fault()) return fallo;
  const bool son_ajenos = son_libros_ajenos(presentes);
  QStringList faltan;
  Fault motivo;
  for (const Faltante& uno : faltantes(presentes)) {
    const Fault fallo = son_ajenos ? Fault() : uno.agregar(bd);
    if (son_ajenos || fallo) faltan << uno.nombre;
    if (!motivo) motivo = fallo;
  }
  if (faltan.isEmpty()) return {};
  return "La base de datos es de otra versión del programa. Le falta: " + faltan.join(", ") + "." +
         (motivo ? "\r\n\r\n" + motivo.text() : Text(""));
}
