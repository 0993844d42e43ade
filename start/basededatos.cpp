// Connects, and adds or repairs the data that every database must have. Data that are in order are only read.
#include "start/basededatos.h"

#include <QSet>
#include <array>
#include <memory>

#include "app/conexiones.h"
#include "app/contrasenas.h"
#include "app/globales.h"
#include "common/messagebox.h"
#include "common/tablas.h"
#include "runtime/database/retry.h"
#include "runtime/datawindow/definition.h"
#include "runtime/files/settings.h"
#include "runtime/values/functions.h"
#include "runtime/window/progress.h"
#include "start/columnas.h"
#include "start/perfiles.h"
#include "start/reparaciones.h"

namespace {

// The account types that every database must have. Their ids are "0001", "0002" and so on, in this order.
constexpr struct {
  const char* nombre;
  int clasificacion;
} tipos_de_cuenta[] = {{"Cuentas por pagar", 2},
                       {"Cuentas por cobrar", 1},
                       {"Depreciación acumulada", 2},
                       {"Caja", 1},
                       {"Costo de ventas", 5},
                       {"Utilidades del período", 3},
                       {"Utilidades", 3},
                       {"Utilidades retenidas", 3},
                       {"Gastos", 6},
                       {"Activos fijos", 1},
                       {"Ingresos", 4},
                       {"Inventario", 1},
                       {"Deudas a largo plazo", 2},
                       {"Otros activos", 1},
                       {"Otros activos corrientes", 1},
                       {"Deudas a corto plazo", 2},
                       {"Otras deudores corrientes", 2},
                       {"Patrimonio", 3}};

Fault conectar(n_administrador_de_conexiones& conexion, const char* nombre, const Text& connectstring) {
  if (conexion.of_conectar(connectstring) == 1) return {};
  return QString("Error de conexión a la base de datos (%1)\r\n\r\n").arg(nombre) +
         conexion.of_error().text();
}

Fault f_inicializar_tabla_parametros(Connection& bd) {
  gs_sitio_remoto = coalesce(bd.select("SELECT sitio_remoto FROM parametros").value_or(""), "");
  if (gs_sitio_remoto != "") return bd.commit();
  gs_sitio_remoto = "1";
  if (Fault fallo = bd.fault()) return fallo;
  // Adds the row only if the table is empty: an existing row without a site code stays as it is.
  return bd.execute_and_commit(
      "INSERT INTO parametros (id, sitio_remoto, ultima_llave) "
      "SELECT 1, '1', 'AAAAAAAAA' FROM rdb$database WHERE NOT EXISTS (SELECT 1 FROM parametros)");
}

// Creates the user "admin" only if he is missing, so that his own password stays.
Fault crear_administrador(Connection& bd) {
  if (bd.select("SELECT COUNT(*) FROM usuarios WHERE id_usuario = 'admin'").value_or(1) > 0)
    return bd.fault();
  const Text inicial = installation_value("ContrasenaInicialAdmin").value_or("");
  const Text guardada = inicial == "" ? null : contrasena_para_guardar(inicial);
  if (guardada.is_null())
    return QString(
               "No existe el usuario \"admin\", y no se pudo crear porque falta su contraseña "
               "inicial. Escríbala en el archivo %1, en una línea que comience con "
               "\"ContrasenaInicialAdmin=\", y abra de nuevo el programa.")
        .arg(installation_file().text());
  return f_crear_usuario("admin", guardada, "Administrador del sistema");
}

constexpr std::array<Fault (*)(Connection&), 4> reparaciones = {
    f_inicializar_tabla_parametros, f_correcciones_datos_bd,
    [](Connection&) { return f_crear_tipos_de_cuentas(); }, crear_administrador};

Fault reparar_datos(Progress& progreso) {
  Fault primero;
  for (const auto reparar : reparaciones) {
    progreso.step("Revisando los datos");
    Connection& bd = conexionbd.of_bd();
    Fault fallo = reparar(bd);
    // Another workstation, starting at the same moment, has added the same rows. The second attempt finds
    // them.
    if (fallo && bd.violation().rule == Violation::Rule::Duplicate) fallo = reparar(bd);
    if (fallo && !primero) primero = fallo;
  }
  return primero;
}

const Fault solo_el_dueno = {
    "Restricción del sistema",
    "Solo el dueño de la base de datos, que suele ser SYSDBA, puede revisar sus índices. Elija \"Mejora de "
    "rendimiento\" con un perfil que tenga ese usuario."};

// Measures all indexes at once, and counts those that it couldn't measure.
const char* const medicion = R"(
    EXECUTE BLOCK RETURNS (fallas INTEGER, primero VARCHAR(63)) AS
      DECLARE indice VARCHAR(63);
    BEGIN
      fallas = 0;
      FOR %1 INTO indice DO
      BEGIN
        EXECUTE STATEMENT 'SET STATISTICS INDEX "' || TRIM(indice) || '"';
        WHEN ANY DO
        BEGIN
          fallas = fallas + 1;
          primero = COALESCE(primero, TRIM(indice));
        END
      END
      SUSPEND;
    END)";

// Uses the second connection, because windows may have unfinished work on the first.
Fault medir_indices(Connection& bd) {
  // A query runs in a read-only transaction first, and again in another one if the database refuses to write.
  // `medicion` would catch this refusal, like all errors, so it gets a transaction that can write.
  if (Fault fallo = bd.reserve({})) return fallo;
  Number fallas;
  Text primero;
  bd.select(QString(medicion).arg(Definition::named("d_bdd_firebird_indices")->select)).into(fallas, primero);
  if (const Fault fallo = bd.fault() ? bd.fault() : bd.commit()) {
    bd.rollback();
    return fallo;
  }
  conexionbd.of_bd().forget_plans();
  if (fallas == 0) return {};
  // `medicion` only counts the failures. Measuring the first of these indexes again, alone, tells the reason.
  // If another workstation is measuring this index at the moment, that isn't an error.
  const bool medido = bd.execute("SET STATISTICS INDEX \"" + primero.text() + '"') >= 0 || bd.was_locked();
  const Fault motivo = bd.was_refused() ? solo_el_dueno : medido ? bd.commit() : bd.fault();
  if (motivo) bd.rollback();
  if (!motivo || fallas == 1 || motivo.title() != "") return motivo;
  return motivo.text() + (fallas == 2 ? QString("\r\n\r\n(y otro índice)")
                                      : QString("\r\n\r\n(y otros %1 índices)").arg(int(fallas) - 1));
}

// Measures all indexes if a table has doubled since the last time. The statistics of its key's first column
// still hold the old number of documents, or of months with balances, as a fraction: 0.001 for 1000. Counting
// them in the table is slow, so `estimados` calculates them from the list of months first.
//
// Ignores the errors of the measurement: a user who may not measure indexes has slower reports, but needn't
// read a message before each of them.
void medir_si_crecio(const char* tabla, const char* estimados, const char* contados) {
  if (gs_dbvendor != "QUARTZEN") return;
  const QString crecio = QString(R"(
      SELECT COUNT(*)
        FROM rdb$indices i
        JOIN rdb$index_segments s ON s.rdb$index_name = i.rdb$index_name AND s.rdb$field_position = 0
       WHERE i.rdb$relation_name = '%1' AND i.rdb$unique_flag = 1
         AND (SELECT %2 FROM periodos_mensuales) * COALESCE(NULLIF(s.rdb$statistics, 0), 1) >= 2
         AND (SELECT %3 FROM %1) * COALESCE(NULLIF(s.rdb$statistics, 0), 1) >= 2)")
                             .arg(tabla, estimados, contados);
  if (conexionbd.of_bd().select(crecio).value_or(0) > 0) (void)medir_indices(conexionalternabd.of_bd());
}

Fault conectar(const Text& connectstring, Progress& progreso) {
  progreso.step("Buscando la base de datos");
  if (Fault fallo = conectar(conexionbd, "Conexion Principal", connectstring)) return fallo;
  progreso.step("Conectando con la base de datos");
  return conectar(conexionalternabd, "Conexion Alterna", connectstring);
}

Fault revisar(Progress& progreso) {
  Connection& bd = conexionbd.of_bd();
  bd.sweep_when_asked_only();
  progreso.step("Revisando las tablas");
  const Fault de_otra_version = completar_tablas(bd);
  const Fault al_reparar = reparar_datos(progreso);
  // If a table is missing, the repairs fail as well. Then the user is told only about the table.
  return de_otra_version ? de_otra_version : al_reparar;
}

}  // namespace

int f_basededatos_conectar() {
  for (;;) {
    const auto datos = f_perfiles_conexion(gs_archivo_ini);
    if (!datos) return -1;
    gs_perfil = datos->perfil;
    gs_dbvendor = datos->fabricante;
    auto progreso = std::make_unique<Progress>("Abriendo los libros", 3 + reparaciones.size());
    const Fault al_conectar = conectar(datos->connectstring, *progreso);
    const Fault fallo = al_conectar ? al_conectar : revisar(*progreso);
    progreso.reset();  // the message box would get no keys while the progress is shown
    if (fallo) messagebox("Error", fallo.text());
    if (!al_conectar) return 1;
    // Without profiles the user has no other database to try.
    if (!hay_perfiles(gs_archivo_ini)) return -1;
  }
}

Fault reparar_datos() {
  Progress progreso("Revisando los datos", reparaciones.size());
  return reparar_datos(progreso);
}

Fault f_crear_tipos_de_cuentas() {
  Connection& bd = conexionbd.of_bd();
  QSet<QString> presentes;
  Text id;
  for (auto fila = bd.cursor("SELECT id_tipo_de_cuenta FROM tipos_de_cuenta"); fila.fetch(id);)
    presentes.insert(id.text());
  if (Fault fallo = bd.fault()) return fallo;
  int numero = 0;
  for (const auto& [nombre, clasificacion] : tipos_de_cuenta) {
    const QString id = QString::number(++numero).rightJustified(4, '0');
    if (presentes.contains(id)) continue;
    if (bd.execute("INSERT INTO tipos_de_cuenta (id_tipo_de_cuenta, nombre, clasificacion) "
                   "VALUES (:id, :nombre, :clasificacion)",
                   id, nombre, clasificacion) < 0) {
      const Fault fallo = bd.fault();
      bd.rollback();
      return fallo;
    }
  }
  // Liabilities, equity and the type "Ingresos" (0011) have credit balances, so their sign is always -1.
  // Other types keep the sign that the office has given them.
  return bd.execute_and_commit(R"(
      UPDATE tipos_de_cuenta
         SET signo = IIF(clasificacion IN (2, 3) OR id_tipo_de_cuenta = '0011', -1, 1)
       WHERE signo IS NULL
          OR ((clasificacion IN (2, 3) OR id_tipo_de_cuenta = '0011') AND signo <> -1))");
}

Fault f_crear_usuario(const Text& as_usuario, const Text& as_password, const Text& as_descripcion) {
  return conexionbd.of_bd().execute_and_commit(
      "MERGE INTO usuarios USING rdb$database ON id_usuario = :usuario "
      "WHEN NOT MATCHED THEN INSERT (id_usuario, nombre, password) VALUES (:usuario, :nombre, :password)",
      lower(as_usuario), as_descripcion, as_password);
}

void limpiar_tablas() {
  if (gs_dbvendor != "QUARTZEN") return;
  Connection& bd = conexionalternabd.of_bd();
  Progress progreso("Mejora de rendimiento", int(tablas.size()) + 1);
  // The database cleans a table while it reads the rows. So the final sweep, which can't show its progress,
  // finds little to do.
  for (const Tabla& tabla : tablas) {
    progreso.step("Limpiando " + Text(tabla.titulo));
    bd.select(QString("SELECT COUNT(*) FROM ") + tabla.nombre);
    (void)bd.fault();  // older books may lack a table: the others are cleaned all the same
  }
  progreso.step("Terminando la limpieza");
  Fault fallo = bd.commit();
  if (!fallo) fallo = bd.sweep();
  if (fallo) messagebox("Error Firebird", fallo.text());
}

void f_estadisticas_bdd(const Text& as_vendedor) {
  if (as_vendedor != "QUARTZEN") return;
  if (const Fault fallo = medir_indices(conexionalternabd.of_bd()))
    messagebox(fallo.title() != "" ? fallo.title() : Text("Error Firebird"), fallo.text());
}

void estadisticas_despues_de_un_cierre() {
  medir_si_crecio("SALDOS_MENSUALES", "COUNT(NULLIF(periodo_abierto, 'S'))",
                  "COUNT(DISTINCT idf_periodo_mensual)");
  estadisticas_antes_de_un_reporte();
}

void estadisticas_antes_de_un_reporte() {
  medir_si_crecio("DOCUMENTOS_CONTABLES", "SUM(sq_doctos_en_periodo)", "COUNT(*)");
}

int f_bloquear_bdd(bool ab_esbloqueo, Connection& atr_bd) {
  if (ab_esbloqueo) {
    retry_while_locked(atr_bd, [&] {
      (void)atr_bd.execute("UPDATE parametros SET sitio_remoto = sitio_remoto WHERE id = 1");
    });
    return atr_bd.sqlcode() >= 0 ? 1 : -1;
  }
  if (!atr_bd.commit()) return 1;
  atr_bd.rollback();  // releases the lock; a lost connection has already released it
  return -1;
}
