// Compares a database with schema/schema.sql, which is built into the program.
#include "start/columnas.h"

#include <QRegularExpression>
#include <QSet>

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

}  // namespace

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

Fault revisar_columnas(Connection& bd) {
  QByteArray esquema;
  if (Fault fallo = read_file(":/schema/schema.sql", esquema)) return fallo;
  const QSet<QString> presentes = presentes_en(bd);
  if (Fault fallo = bd.fault()) return fallo;

  QStringList faltan;
  QString tabla;  // whose columns follow, a line for each; empty behind them, and for one that is missing
  for (const QString& linea : QString::fromUtf8(esquema).split(u'\n')) {
    const QString palabra = linea.section(u' ', 0, 0, QString::SectionSkipEmpty);
    if (linea.startsWith("CREATE TABLE ")) {
      tabla = linea.section(u' ', 2, 2);
      if (presentes.contains(tabla)) continue;
      faltan << tabla;
      tabla.clear();
    } else if (!linea.startsWith(u' ')) {
      tabla.clear();
    } else if (!tabla.isEmpty() && !presentes.contains(tabla + u'.' + palabra)) {
      faltan << tabla + u'.' + palabra;
    }
  }
  if (faltan.isEmpty()) return {};
  return "La base de datos es de otra versión del programa. Le falta: " + faltan.join(", ") + ".";
}
