// The descriptions of the tables, and the lists that are made from them.
#include "common/tablas.h"

#include <algorithm>

namespace {

// Describes the tables in one constant list and derives the rest from it: the tables of each
// archive, the owners of rows, the titles in messages and the SQL that finds a company's rows. The
// three archive lists are filled from `tablas` when the program starts, so they must stay below it
// in this file. es_de(), queda() and de_la_empresa() follow only the first reference of a table,
// so the order of `referencias` matters. Lookups hand out pointers and references into `tablas`,
// which stay valid because the list is constant.
constexpr auto SoloBackups = Tabla::SoloBackups, Ninguno = Tabla::Ninguno;
// `Necesario` needs no short name here, because a reference written without a third value gets it,
// such as the one from `sucursales` to `empresas`.
constexpr auto Reparable = Tabla::Reparable, Parte = Tabla::Parte;
constexpr auto Opcional = Tabla::Opcional, Suelto = Tabla::Suelto;

// Keeps the order of `tablas`. So in each archive list a table follows those to which it refers,
// and a reader meets owners before the rows that belong to them.
std::vector<Text> las_que(bool (*cumplen)(const Tabla&)) {
  std::vector<Text> nombres;
  for (const Tabla& tabla : tablas)
    if (cumplen(tabla)) nombres.emplace_back(tabla.nombre);
  return nombres;
}

}  // namespace

// clang-format off
const std::vector<Tabla> tablas{
  {.nombre = "parametros", .llave = "id", .titulo = "parámetros",
   .columnas = {3}, .columnas_de_version_1 = 3, .archivos = SoloBackups},
  {.nombre = "tipos_de_cuenta", .llave = "id_tipo_de_cuenta", .titulo = "tipos de cuenta",
   .columnas = {6}, .columnas_de_version_1 = 6, .archivos = SoloBackups},
  {.nombre = "clientes_y_proveedores", .llave = "nit", .titulo = "clientes y proveedores",
   .columnas = {6}, .columnas_de_version_1 = 5},
  {.nombre = "empresas", .llave = "id_empresa", .titulo = "empresas",
   .columnas = {24}, .columnas_de_version_1 = 14},

  {.nombre = "sucursales", .llave = "id_sucursal", .titulo = "sucursales",
   .columnas = {5},
   .referencias = {{"idf_empresa", "empresas"}},
   .avance = {"Sucursales", "Sucursal "}},
  {.nombre = "periodos_anuales", .llave = "id_periodo_anual", .titulo = "períodos anuales",
   .columnas = {8}, .columnas_de_version_1 = 8,
   .referencias = {{"idf_empresa", "empresas"}},
   .avance = {"Periodos anuales", "Periodo "}},
  {.nombre = "periodos_mensuales", .llave = "id_periodo_mensual", .titulo = "períodos mensuales",
   .columnas = {15}, .columnas_de_version_1 = 10,
   .referencias = {{"idf_periodo_anual", "periodos_anuales"}},
   .avance = {"Periodos mensuales", "Periodo mensual "}},
  {.nombre = "cuentas_contables", .llave = "id_cuenta_contable", .titulo = "cuentas contables",
   .columnas = {12}, .columnas_de_version_1 = 11,
   .referencias = {{"idf_empresa",        "empresas",        Reparable},
                   {"idf_tipo_de_cuenta", "tipos_de_cuenta", Suelto},
                   {"idf_sucursal",       "sucursales",      Opcional}},
   .avance = {"Cuentas Contables", "Cuenta "}},
  {.nombre = "cuentasbancarias", .llave = "id_cuentabancaria", .titulo = "cuentas bancarias",
   .columnas = {5},
   .referencias = {{"idf_empresa",         "empresas"},
                   {"idf_cuenta_contable", "cuentas_contables", Opcional}},
   .avance = {"Cuentas bancarias", "Cuenta "}},
  {.nombre = "saldos_mensuales", .titulo = "saldos mensuales",
   .columnas = {3}, .columnas_de_version_1 = 3,
   .referencias = {{"idf_periodo_mensual", "periodos_mensuales"},
                   {"idf_cuenta_contable", "cuentas_contables"}}},

  {.nombre = "origenes_de_los_documentos", .llave = "id_origen_de_documento", .titulo = "grupos de documentos",
   .columnas = {8}, .columnas_de_version_1 = 8,
   .referencias = {{"idf_empresa", "empresas", Suelto}},
   .archivos = SoloBackups},
  {.nombre = "documentos", .llave = "id_documento", .titulo = "tipos de documentos",
   .columnas = {56}, .columnas_de_version_1 = 50,
   .referencias = {{"idf_empresa",                     "empresas",                   Reparable},
                   {"idf_grupo1",                      "origenes_de_los_documentos", Suelto},
                   {"idf_grupo2",                      "origenes_de_los_documentos", Suelto},
                   {"idf_cuenta_contable_docto",       "cuentas_contables",          Opcional},
                   {"idf_cuenta_contable_iva",         "cuentas_contables",          Opcional},
                   {"idf_cuenta_contable_isr",         "cuentas_contables",          Opcional},
                   {"idf_cuenta_contable_complemento", "cuentas_contables",          Opcional},
                   {"idf_cuenta_contable_isr_credito", "cuentas_contables",          Opcional},
                   {"idf_cuentabancaria",              "cuentasbancarias",           Suelto}},
   .avance = {"Tipos de documentos", "Tipo de documento "}},
  {.nombre = "documentos_contables", .llave = "id_documento_contable", .titulo = "documentos contables",
   .columnas = {38}, .columnas_de_version_1 = 26,
   .referencias = {{"idf_periodo_mensual",      "periodos_mensuales"},
                   {"idf_documento",            "documentos",             Reparable},
                   {"idf_nit",                  "clientes_y_proveedores", Suelto},
                   {"idf_sucursal",             "sucursales",             Opcional},
                   {"idf_periodo_conciliacion", "periodos_mensuales",     Suelto},
                   {"idf_documento_anulacion",  "documentos_contables",   Suelto}},
   .avance = {"Documentos contables", "Documento "}},
  {.nombre = "detalles_de_diario", .llave = "id_detalle_de_diario", .titulo = "detalles de diario",
   .columnas = {7}, .columnas_de_version_1 = 7,
   .referencias = {{"idf_documento_contable", "documentos_contables", Parte},
                   {"idf_cuenta_contable",    "cuentas_contables",    Reparable}},
   .avance = {"Detalles de diario", "Detalle "}},

  {.nombre = "usuarios", .llave = "id_usuario", .titulo = "usuarios",
   .columnas = {4}, .archivos = SoloBackups},
  {.nombre = "usuarios_empresas", .titulo = "permisos de usuarios",
   .columnas = {3},
   .referencias = {{"idf_empresa", "empresas", Suelto},
                   {"idf_usuario", "usuarios", Parte}},
   .archivos = SoloBackups},
  {.nombre = "empresas_cyp", .titulo = "plantillas de clientes y proveedores",
   .columnas = {3},
   .referencias = {{"idf_empresa",            "empresas",               Suelto},
                   {"idf_nit",                "clientes_y_proveedores", Suelto},
                   {"idf_documento_contable", "documentos_contables",   Suelto}}},
  {.nombre = "notas", .llave = "id_nota", .titulo = "notas",
   .columnas = {5},
   .referencias = {{"idf_empresa", "empresas", Suelto}},
   .avance = {"notas", "Nota  "}},

  {.nombre = "grupos_de_empresas", .llave = "id_grupo_de_empresas", .titulo = "grupos de empresas",
   .columnas = {13}, .archivos = Ninguno},
  {.nombre = "miembros_grupo_empresas", .titulo = "miembros de grupos de empresas",
   .columnas = {3},
   .referencias = {{"idf_empresa",           "empresas",           Suelto},
                   {"idf_grupo_de_empresas", "grupos_de_empresas", Suelto}},
   .archivos = Ninguno},
};
// clang-format on

const std::vector<Text> gs_tablasexportables =
    las_que([](const Tabla& tabla) { return tabla.archivos == Tabla::Todos; });
// Everything but `grupos_de_empresas` and `miembros_grupo_empresas`, which are marked `Ninguno`.
const std::vector<Text> gs_tablasbackup_v2 =
    las_que([](const Tabla& tabla) { return tabla.archivos != Ninguno; });
// Here `archivos` plays no part. `parametros` is in the list because it has 3 columns of version
// 1; `sucursales` isn't, because its number stays at the default 0.
const std::vector<Text> gs_tablasbackup_v1 =
    las_que([](const Tabla& tabla) { return tabla.columnas_de_version_1 > 0; });

// For names that may be unknown, since the caller can test the result for null. The pointer leads
// into `tablas`, so nobody has to delete it.
const Tabla* buscar_tabla(const Text& nombre) {
  const auto suya = std::ranges::find_if(tablas, [&](const Tabla& tabla) { return nombre == tabla.nombre; });
  return suya == tablas.end() ? nullptr : &*suya;
}

// Only for names that must exist: qFatal() ends the program for any other. So callers use the
// reference without a check, and a mistyped name in the code shows up at its first use.
const Tabla& descripcion(const Text& tabla) {
  const Tabla* const suya = buscar_tabla(tabla);
  if (!suya) qFatal("There is no table \"%s\"", qUtf8Printable(tabla.text()));
  return *suya;
}

// Climbs from owner to owner. `detalles_de_diario` leads to `documentos_contables`,
// `periodos_mensuales`, `periodos_anuales` and `empresas`, so it belongs to each of these, but not
// to `cuentas_contables`, its second reference. A table doesn't belong to itself. The climb ends
// at a table without references; if a table had itself as its first reference, it might never end.
bool Tabla::es_de(const Text& otra) const {
  return !referencias.empty() &&
         (otra == referencias.front().tabla || descripcion(referencias.front().tabla).es_de(otra));
}

// Only the link to the owner counts. `notas` stays, because its first reference is `Suelto`;
// `cuentas_contables` doesn't, though its second one is. A table without references gives false.
bool Tabla::queda() const { return !referencias.empty() && referencias.front().vinculo == Suelto; }

// An unknown name ends the program in descripcion(), so check a name from outside with
// buscar_tabla() before.
Text la_tabla(const Text& nombre) { return "la tabla de " + Text(descripcion(nombre).titulo); }

// The map is sorted by name, so don't use it where the order of `tablas` matters.
std::map<QString, QString> nombres_de_tablas() {
  std::map<QString, QString> titulos;
  for (const Tabla& tabla : tablas) titulos.emplace(tabla.nombre, tabla.titulo);
  return titulos;
}

// For `periodos_mensuales` and the id ":empresa", the result is "empresas, periodos_anuales,
// periodos_mensuales WHERE empresas.id_empresa = :empresa AND periodos_anuales.idf_empresa =
// empresas.id_empresa AND periodos_mensuales.idf_periodo_anual =
// periodos_anuales.id_periodo_anual". The first references must lead to `empresas`: for
// `usuarios`, which has none, the condition would name a table that isn't in the query.
QString de_la_empresa(const Text& tabla, const QString& id) {
  QStringList nombres{tabla.text()}, uniones;
  // For `empresas` itself the loop doesn't run, and the condition on its key is enough.
  for (const Tabla* una = &descripcion(tabla); !una->referencias.empty();) {
    // The names are bound by position. If `columna` and `tabla` changed places in `Referencia`,
    // this would still compile, because both are of the same type, but the join would be wrong.
    const auto& [columna, duena, vinculo] = una->referencias.front();
    const Tabla& otra = descripcion(duena);
    // The owner needs a key column of its own. So a table with an empty `llave`, such as
    // `saldos_mensuales`, can't be the first reference of another.
    uniones.prepend(QString(" AND %1.%2 = %3.%4").arg(una->nombre, columna, otra.nombre, otra.llave));
    nombres.prepend(otra.nombre);
    una = &otra;
  }
  return nombres.join(", ") + " WHERE empresas.id_empresa = " + id + uniones.join("");
}
