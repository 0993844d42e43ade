// Compares a database with schema/schema.sql, which is built into the program.
#include "start/columnas.h"

#include <QRegularExpression>
#include <QSet>
#include <map>

#include "common/tablas.h"
#include "runtime/database/connection.h"
#include "runtime/files/files.h"

namespace {

// "empresas" and "empresas.nombre".
QSet<QString> presentes_en(Connection& bd) {
  QSet<QString> nombres;
  Text tabla, columna;
  for (auto c = bd.cursor("SELECT LOWER(TRIM(rdb$relation_name)), LOWER(TRIM(rdb$field_name)) "
                          "FROM rdb$relation_fields WHERE rdb$system_flag = 0");
       c.fetch(tabla, columna);)
    nombres << tabla.text() << tabla.text() + u'.' + columna.text();
  return nombres;
}

// Each with the lines of its columns: "  nombre_largo  VARCHAR(255),".
using TablasDelEsquema = std::vector<std::pair<QString, QStringList>>;
TablasDelEsquema tablas_de(const QString& esquema) {
  TablasDelEsquema tablas;
  static const QRegularExpression creacion("^CREATE TABLE (\\w+) \\(\n([^;]+)\n\\)",
                                           QRegularExpression::MultilineOption);
  for (auto hallada = creacion.globalMatch(esquema); hallada.hasNext();) {
    const auto una = hallada.next();
    tablas.emplace_back(una.captured(1), una.captured(2).split(u'\n'));
  }
  return tablas;
}

struct Columna {
  Columna(const QString& de, const QString& linea)
      : tabla(de),
        definicion(linea.simplified().remove(QRegularExpression(",$"))),
        nombre(de + u'.' + definicion.section(u' ', 0, 0)) {}

  // At once with the key that it refers to. Another workstation may do so at the same moment.
  Fault agregar(Connection& bd, const QString& esquema) const {
    const QRegularExpression llaves(
        "^ALTER TABLE " + tabla + " +(ADD FOREIGN KEY \\(" + nombre.section(u'.', 1) + "\\)[^;]+)",
        QRegularExpression::MultilineOption);
    const auto llave = llaves.match(esquema);
    Fault fallo = bd.execute("ALTER TABLE " + tabla + " ADD " + definicion +
                             (llave.hasMatch() ? ", " + llave.captured(1) : "")) < 0
                      ? bd.fault()
                      : bd.commit();
    if (!fallo) return {};
    if (bd.was_refused())
      fallo =
          "Solo el dueño de la base de datos, que suele ser SYSDBA, puede agregarlo. Abra el programa una "
          "vez con un perfil que tenga ese usuario.";
    bd.rollback();
    return presentes_en(bd).contains(nombre) ? Fault() : fallo;
  }

  QString tabla, definicion, nombre;
};

}  // namespace

QStringList columnas_de(const Text& tabla) {
  static const std::map<QString, QStringList> todas = [] {
    QByteArray esquema;
    if (const Fault fallo = read_file(":/schema/schema.sql", esquema))
      qFatal("%s", qUtf8Printable(fallo.text().text()));
    std::map<QString, QStringList> todas;
    for (const auto& [tabla, lineas] : tablas_de(QString::fromUtf8(esquema)))
      for (const QString& linea : lineas) todas[tabla] += linea.simplified().section(u' ', 0, 0);
    return todas;
  }();
  return todas.at(tabla.text());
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

QStringList indices_que_faltan(Connection& bd) {
  QSet<QString> presentes;
  Text indice;
  for (auto c = bd.cursor("SELECT LOWER(TRIM(rdb$index_name)) FROM rdb$indices"); c.fetch(indice);)
    presentes << indice.text();
  QByteArray esquema;
  if (bd.fault() || read_file(":/schema/schema.sql", esquema)) return {};
  QStringList faltan;
  static const QRegularExpression creacion("^CREATE (?:DESCENDING )?INDEX (\\w+) [^;]+",
                                           QRegularExpression::MultilineOption);
  for (auto hallado = creacion.globalMatch(QString::fromUtf8(esquema)); hallado.hasNext();)
    if (const auto una = hallado.next(); !presentes.contains(una.captured(1))) faltan << una.captured();
  return faltan;
}

Fault completar_columnas(Connection& bd) {
  QByteArray esquema;
  if (Fault fallo = read_file(":/schema/schema.sql", esquema)) return fallo;
  const QSet<QString> presentes = presentes_en(bd);
  if (Fault fallo = bd.fault()) return fallo;

  QStringList tablas;
  std::vector<Columna> columnas;
  for (const auto& [tabla, lineas] : tablas_de(QString::fromUtf8(esquema))) {
    if (!presentes.contains(tabla)) {
      tablas << tabla;
      continue;
    }
    for (const QString& linea : lineas)
      if (const Columna columna(tabla, linea); !presentes.contains(columna.nombre))
        columnas.push_back(columna);
  }
  QStringList faltan = tablas;
  Fault motivo;
  for (const Columna& una : columnas) {
    const Fault fallo = tablas.isEmpty() ? una.agregar(bd, esquema) : Fault();
    if (fallo || !tablas.isEmpty()) faltan << una.nombre;
    if (!motivo) motivo = fallo;
  }
  if (faltan.isEmpty()) return {};
  return "La base de datos es de otra versión del programa. Le falta: " + faltan.join(", ") + "." +
         (motivo ? "\r\n\r\n" + motivo.text() : Text(""));
}
