// Finds, locks and changes the documents that name a NIT.
#include "catalogs/parties/documentos_de_un_nit.h"

#include <functional>
#include <map>
#include <set>

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/clientes_y_proveedores.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos_repetidos.h"
#include "runtime/database/retry.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"
#include "runtime/window/progress.h"

namespace {

// Takes two parameters in this order, the NIT and a name. A null name selects all documents of the
// NIT; any other value selects only those whose nombre_comercial equals it exactly. The CAST gives
// the parameter a type, which the database can't infer from a bare IS NULL.
const QString suyos =
    " FROM documentos_contables WHERE idf_nit = :nit "
    "AND (CAST(:nombre AS VARCHAR(120)) IS NULL OR nombre_comercial = :nombre) ";

// Expects the alias d for documentos_contables in the query around it. A document without a month
// makes EXISTS false, not null, so NOT in front of this condition counts it as being in no closed
// month.
const QString esta_en_un_mes_cerrado =
    "EXISTS (SELECT 1 FROM periodos_mensuales m "
    "WHERE m.id_periodo_mensual = d.idf_periodo_mensual AND m.periodo_abierto = 'N')";
// Needs the alias d as well, and adds t itself. As a function, it asks Definition::piece when a
// query is built, not while the program's static objects are being set up.
QString es_venta_de_un_mes_cerrado() {
  return "EXISTS (SELECT 1 FROM documentos t WHERE t.id_documento = d.idf_documento AND " +
         Definition::piece("en_libro_de_ventas t") + ") AND " + esta_en_un_mes_cerrado;
}

// Keeps others from changing the documents between the steps of trasladar_documentos. The null
// name makes it lock all documents of the NIT.
Fault bloquear_documentos(const Text& nit) {
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    Text id;
    // WITH LOCK locks rows as they are fetched, so the loop must read to the end although it does
    // nothing with the keys.
    auto filas = bd.cursor("SELECT id_documento_contable" + suyos + "WITH LOCK", nit, null);
    while (filas.fetch(id)) continue;
  });
  return bd.fault();
}

// Calls `trabajar` for a few keys at a time, and shows the progress.
Fault por_partes(const std::vector<Value>& llaves, std::size_t juntas, Progress& progreso,
                 const std::function<Fault(const std::vector<Value>&)>& trabajar) {
  for (std::size_t desde = 0; desde < llaves.size(); desde += juntas) {
    // The last part may be shorter: 1000 keys, 400 at a time, give 0-399, 400-799 and 800-999.
    // `juntas` must be at least 1, or the loop would never advance. Without keys nothing is
    // called, and the result is success.
    const std::size_t hasta = std::min(desde + juntas, llaves.size());
    // The first fault ends the work. What the earlier parts did isn't undone here.
    if (Fault fallo = trabajar({llaves.begin() + qint64(desde), llaves.begin() + qint64(hasta)}))
      return fallo;
    progreso.reach(qint64(hasta), qint64(llaves.size()));
  }
  return {};
}

// Journal lines may begin with the NIT: "[1234567-8] (A15) Papel". Writes the new NIT there, or the lines
// would name another party than their document. `|| ''` makes the database begin at the documents, so that it
// needn't read all lines.
Fault trasladar_descripciones(const Text& de, const Text& a) {
  Connection& bd = conexionbd.of_bd();
  // Only lines that begin with the bracketed NIT are touched. A longer NIT lengthens the line, so
  // LEFT cuts it to 240 characters: a line of 238 whose NIT grows by 4 loses its last 2. The
  // brackets and the blank take 3 of the 30 characters of the CAST, which leaves 27 for the NIT.
  const QString sql = QString(R"(
      MERGE INTO detalles_de_diario l
      USING (SELECT id_documento_contable %1) d ON l.idf_documento_contable = d.id_documento_contable || ''
       WHEN MATCHED AND l.descripcion STARTING WITH CAST(:anterior AS VARCHAR(30))
       THEN UPDATE SET l.descripcion = LEFT(REPLACE(l.descripcion, CAST(:anterior AS VARCHAR(30)),
                                                    CAST(:nueva AS VARCHAR(30))), 240))")
                          .arg(suyos);
  const int corregidas = bd.execute(sql, de, null, "[" + de + "] ", "[" + a + "] ");
  return corregidas < 0 ? Fault(bd.sqlerrtext()) : Fault();
}

}  // namespace

bool tiene_documentos(const Text& nit) {
  return conexionbd.of_bd()
             .select("SELECT FIRST 1 1 FROM documentos_contables WHERE idf_nit = :nit", nit)
             .value_or(0) == 1;
}

Fault contar_documentos(const Text& nit, int& documentos) {
  Connection& bd = conexionbd.of_bd();
  int suyos = 0;
  bd.select("SELECT COUNT(*) FROM documentos_contables WHERE idf_nit = :nit", nit).into(suyos);
  // Adds to the caller's count, so that several NITs can be summed. The caller must set it to 0
  // first.
  documentos += suyos;
  return bd.fault();
}

// Pairs each valid document d of `de` with the valid documents o of `en` that have the same number
// in the same company, which would collide if both had one NIT. Appends texts such as "FC A-15,
// Empresa", or "FC 15, Empresa" without a series. DISTINCT names a document once even if it
// matches several others.
Fault buscar_repetidos(const Text& de, const Text& en, QStringList& repetidos) {
  Connection& bd = conexionbd.of_bd();
  Text documento;
  auto documentos = bd.cursor(QString(R"(
      SELECT DISTINCT t.abreviatura || ' ' || IIF(d.serie <> '', d.serie || '-', '') || d.numero || ', '
                      || COALESCE(e.nombre, '')
        FROM documentos_contables d
        JOIN documentos t           ON t.id_documento = d.idf_documento || ''
        JOIN empresas e             ON e.id_empresa = t.idf_empresa || ''
        JOIN documentos_contables o ON %1
        JOIN documentos otro        ON otro.id_documento = o.idf_documento || ''
       WHERE d.idf_nit = :de AND o.idf_nit = :en AND otro.idf_empresa = t.idf_empresa
         AND %2 AND %3 AND o.estado_del_documento = '1' AND o.idf_documento_anulacion IS NULL
       ORDER BY 1)")
                                  .arg(condicion::tienen_el_mismo_numero("o", "d"),
                                       condicion::se_numeran_juntos, condicion::sigue_vigente),
                              de, en);
  while (documentos.fetch(documento)) repetidos << documento.text();
  return bd.fault();
}

Fault contar_compras_con_otro_iva(const Text& de, const Text& a, Number& compras) {
  Connection& bd = conexionbd.of_bd();
  // The arguments follow the first appearance of the parameters in the text: :nuevo comes before
  // :nit, hence `a, de`. A missing pequeno_contribuyente counts as 'N', so null and 'N' are no
  // difference. If both parties agree, or either isn't registered, nothing is added.
  compras += bd.select(QString(R"(
      SELECT COUNT(*)
        FROM clientes_y_proveedores uno
        JOIN clientes_y_proveedores otro ON otro.nit = :nuevo
        JOIN documentos_contables d      ON d.idf_nit = uno.nit
        JOIN documentos t                ON t.id_documento = d.idf_documento || ''
       WHERE uno.nit = :nit AND d.valor <> 0 AND %1
         AND COALESCE(uno.pequeno_contribuyente, 'N') <> COALESCE(otro.pequeno_contribuyente, 'N'))")
                           .arg(Definition::piece("es_de_compras t")),
                       a, de)
                 .value_or(0);
  return bd.fault();
}

Fault bloquear_sus_meses(const std::vector<DocumentosDeUnNit>& documentos) {
  Connection& bd = conexionbd.of_bd();
  // The map orders the months by date and the set by key, as w_reconciliacion does, so that two
  // workstations don't wait for each other. A month shared by several NITs is locked once.
  std::map<Value, std::set<Value>> meses;  // the months' keys, by date
  Value fecha, id;
  for (const auto& [nit, nombre] : documentos) {
    for (auto filas = bd.cursor(
             "SELECT m.mes, m.id_periodo_mensual FROM (SELECT DISTINCT idf_periodo_mensual" + suyos +
                 ") d JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_mensual || ''",
             nit, nombre);
         filas.fetch(fecha, id);)
      meses[fecha].insert(id);
    if (Fault fallo = bd.fault()) return fallo;
  }
  std::vector<Value> en_orden;
  for (const auto& [_, ids] : meses) en_orden.insert(en_orden.end(), ids.begin(), ids.end());
  Progress progreso("Reservando los períodos");
  progreso.step("Esperando a quien trabaja en ellos");
  return por_partes(en_orden, 400, progreso, bloquear_meses);
}

Fault trasladar_documentos(const Text& de, const Text& a) {
  Connection& bd = conexionbd.of_bd();
  if (Fault fallo = bloquear_documentos(de)) return fallo;
  // Must come before the UPDATE below, because it finds the lines through the documents that still
  // have the old NIT.
  if (Fault fallo = trasladar_descripciones(de, a)) return fallo;
  // Replaces the name only where it equals the registered name of the old party; a name typed
  // differently stays. Both parties must still be registered here: without the new one, the
  // subquery would give null as the name.
  const int trasladados = bd.execute(
      "UPDATE documentos_contables SET idf_nit = :nuevo, nombre_comercial = "
      "IIF(nombre_comercial = (SELECT razon_social FROM clientes_y_proveedores WHERE nit = :nit), "
      "(SELECT razon_social FROM clientes_y_proveedores WHERE nit = :nuevo), nombre_comercial) "
      "WHERE idf_nit = :nit",
      a, de);
  // A company that already has a row for the new NIT keeps its row for the old one, as it would
  // otherwise have two for the same party. If the first UPDATE failed, this one isn't tried, so
  // the error text below is that of the statement that failed.
  const bool con_sus_plantillas =
      trasladados >= 0 &&
      bd.execute(
          "UPDATE empresas_cyp p SET p.idf_nit = :nuevo WHERE p.idf_nit = :nit AND NOT EXISTS "
          "(SELECT 1 FROM empresas_cyp o WHERE o.idf_empresa = p.idf_empresa AND o.idf_nit = :nuevo)",
          a, de) >= 0;
  return con_sus_plantillas ? revisar_nit(a) : Fault(bd.sqlerrtext());
}

// Counts type by type, so that the user sees the progress: "Consumidor final" may have hundreds of thousands
// of documents. Leaves out the types without his documents: 300 companies have thousands of types.
Fault contar_en_meses_cerrados(const Text& nit, const Text& nombre, int& ventas, int& compras) {
  Connection& bd = conexionbd.of_bd();
  // Gives one row per type, with its sales and its purchases in closed months. Sales count only if
  // their name is blank or the former one: of three named "", "Sol" and "Luna", with "Sol" as the
  // former name, two count. Purchases count under any name, but not with a value of 0.
  const QString consulta =
      QString(R"(
      SELECT IIF(%1, (%3 AND COALESCE(d.nombre_comercial, '') IN ('', :anterior)), 0),
             IIF(%2, (%3 AND d.valor <> 0), 0))")
          .arg(Definition::piece("en_libro_de_ventas t"), Definition::piece("es_de_compras t"),
               "SELECT COUNT(*) FROM documentos_contables d "
               "WHERE d.idf_nit = :nit AND d.idf_documento = t.id_documento AND " +
                   esta_en_un_mes_cerrado);
  // Shared by the count and the cursor, so that the total of the progress bar matches the rows
  // that are read.
  const QString de_sus_tipos =
      " FROM documentos t WHERE EXISTS (SELECT 1 FROM documentos_contables d "
      "WHERE d.idf_nit = :nit AND d.idf_documento = t.id_documento)";
  Progress progreso("Otro nombre para el NIT [" + nit + "]");
  progreso.step("Contando sus documentos");
  int tipos = 0, contados = 0, vendidos = 0, comprados = 0;
  bd.select("SELECT COUNT(*)" + de_sus_tipos, nit).into(tipos);
  if (Fault fallo = bd.fault()) return fallo;
  for (auto filas = bd.cursor(consulta + de_sus_tipos, nit, nombre); filas.fetch(vendidos, comprados);) {
    ventas += vendidos;
    compras += comprados;
    progreso.reach(++contados, tipos);
  }
  return bd.fault();
}

// A sale without a typed name shows the party's name in the register. So if the sales of closed months are to
// keep the former name, it is first written into them.
Fault cambiar_nombre(const Text& nit, const Text& anterior, const Text& nuevo,
                     bool tambien_en_meses_cerrados) {
  Connection& bd = conexionbd.of_bd();
  // Runs before the change below, which then skips closed months, so these sales keep the name
  // just written.
  if (!tambien_en_meses_cerrados &&
      bd.execute("UPDATE documentos_contables d SET d.nombre_comercial = :anterior "
                 "WHERE d.idf_nit = :nit AND COALESCE(d.nombre_comercial, '') = '' AND " +
                     es_venta_de_un_mes_cerrado(),
                 anterior, nit) < 0)
    return bd.sqlerrtext();

  // "Consumidor final" may have hundreds of thousands of documents. They are changed type by type, so that
  // the user sees the progress, but with few requests, because the server may be far away.
  std::vector<Value> tipos;
  Value tipo;
  // A null name would make `suyos` select all documents, so it is replaced by an empty one.
  for (auto filas = bd.cursor("SELECT DISTINCT idf_documento" + suyos, nit, coalesce(anterior, ""));
       filas.fetch(tipo);)
    tipos.push_back(tipo);
  if (Fault fallo = bd.fault()) return fallo;
  // IS NOT DISTINCT FROM also finds documents without a type, whose null the list above may
  // contain.
  const QString cambio =
      "UPDATE documentos_contables d SET d.nombre_comercial = :nuevo WHERE d.idf_nit = :nit "
      "AND d.idf_documento IS NOT DISTINCT FROM :tipo AND d.nombre_comercial = :anterior" +
      (tambien_en_meses_cerrados ? QString() : " AND NOT " + esta_en_un_mes_cerrado);
  Progress progreso("Otro nombre para el NIT [" + nit + "]");
  progreso.step("Cambiando sus documentos");
  // Keeps the requests to 50 at most: 40 types go one at a time, 120 go in 40 groups of 3.
  return por_partes(tipos, 1 + tipos.size() / 50, progreso, [&](const std::vector<Value>& algunos) {
    std::vector<Value> filas;
    // Four values for each type, in the order in which the parameters appear in `cambio`.
    for (const Value& uno : algunos) filas.insert(filas.end(), {nuevo, nit, uno, anterior});
    retry_while_locked(bd, [&] { (void)bd.execute_all(cambio, filas); });
    return bd.fault();
  });
}
