// Asks where to save an archive, and writes it.
#include "archive/exportar.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "archive/archivo_de_tablas.h"
#include "archive/tablas.h"
#include "common/empresas.h"
#include "common/messagebox.h"
#include "common/tablas.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/progress.h"
#include "start/basededatos.h"
#include "start/columnas.h"
#include "ui/select/ws_empresas.h"

namespace {

// Proposes a file name that ends with the date and the time: "ab_12_240305_1407".
Text nombre_propuesto(const Text& principio) {
  // With the year first, files with the same beginning sort by age.
  return principio + "_" + string(today(), "yymmdd") + "_" + string(now(), "hhmm");
}

// Replaces each other character, accented letters included, by one underscore: "ab/12" becomes
// "ab_12". Different IDs can give the same name, which is acceptable because the user can change
// the proposal.
Text solo_letras_y_cifras(const Text& id) {
  QString nombre = id.text();
  for (QChar& c : nombre)
    if (c.unicode() > 127 || !c.isLetterOrNumber()) c = u'_';
  return nombre;
}

// An empty or null path, as after a cancelled dialog, returns false without a question. For an
// existing file the user must answer yes, and the second button, no, is preselected. The callers
// pass Overwriting::AskedByCaller to the dialog, so the question is left to this function.
bool se_puede_escribir(const Text& ruta, const Text& pregunta) {
  return coalesce(trim(ruta), "") != "" &&
         (!file_exists(ruta) ||
          messagebox("Sobreescribir archivo", pregunta, icon::Question, button::SiNo, 2) == 1);
}

int fracasar(const Fault& fallo) {
  messagebox("Error", fallo.text(), icon::StopSign);
  return -1;
}

// Returns 1 after writing the archive, and -1 if the user cancels or something fails. Only a
// failure shows an error message.
int exportar(const Text& id, const Text& titulo, const Text& propuesto, const Text& titulo_de_exito) {
  if (!f_existe_id_empresa(id)) {
    // The search also finds nothing when the query fails, so a database fault takes precedence
    // over saying that the ID doesn't exist.
    const Fault fallo = conexionbd.of_bd().fault();
    return fracasar(fallo ? fallo : Fault("No existe una empresa con el ID " + id + "."));
  }
  const Text ruta = choose_file_to_save(titulo, propuesto, "Datos de Zerozez Uvirurur 2 (*.KC2),*.KC2",
                                        Overwriting::AskedByCaller);
  if (!se_puede_escribir(
          ruta, "El archivo \r\n'" + ruta + "'\r\n ya existe. \r\n¿Está seguro que desea sobre-escribirlo?"))
    return -1;
  ArchivoDeTablas archivo(ArchivoDeTablas::Clase::Empresa);
  if (const Fault fallo =
          archivo.escribir(ruta, [&](const Text& tabla) { return f_query_exportacion_version_2(id, tabla); }))
    return fracasar(fallo);
  messagebox(titulo_de_exito,
             "El sistema ha generado el archivo \r\n" + ruta + "\r\n con la información de [" + id + "]");
  return 1;
}

// Checks whether the new backup could be restored, while the user can still correct the books. Older programs
// may have left references empty that a restore needs, such as the month of a document.
Fault revisar_backup(const Text& ruta) {
  // One condition for each column that a restore needs filled. They are joined with OR in a single
  // query, so the database is asked only once.
  QStringList vacios;
  for (const Text& tabla : gs_tablasbackup_v2)
    for (const auto& [columna, otra, vinculo] : descripcion(tabla).referencias)
      if (vinculo == Tabla::Necesario)
        vacios += "EXISTS (SELECT 1 FROM " + tabla.text() + " WHERE " + columna + " IS NULL)";
  Connection& bd = conexionbd.of_bd();
  // rdb$database is Firebird's system table with a single row, so the count is 1 if any of the
  // conditions holds and 0 otherwise.
  const bool los_hay =
      bd.select("SELECT COUNT(*) FROM rdb$database WHERE " + vacios.join(" OR ")).value_or(0) > 0;
  // A failed query counts as 0 too, so fault() is returned here: it is empty if the books simply
  // have no such gaps. Then the slow reading of the whole archive is skipped.
  if (!los_hay) return bd.fault();
  ArchivoDeTablas archivo(ArchivoDeTablas::Clase::BackupCompleto);
  if (!archivo.abrir(ruta)) return "No se pudo leer el archivo " + ruta;
  Progress progreso("Revisando " + file_name(ruta), int(archivo.tablas().size()));
  // An empty reference alone isn't reported as a fault, because reading the tables may correct it.
  // revisar() reads the archive and decides.
  return archivo.revisar(progreso);
}

}  // namespace

int f_backup_v2() {
  const Text ruta =
      choose_file_to_save("Backup completo de Zerozez Uvirurur", nombre_propuesto("RuzavozC2BK"),
                          "Backups completos de Ruzavoz(*.K2B),*.K2B", Overwriting::AskedByCaller);
  if (!se_puede_escribir(ruta,
                         "El archivo '" + ruta + "' ya existe. ¿Está seguro que desea sobre-escribirlo?") ||
      messagebox("Mensaje",
                 "Si está trabajando en un ambiente multiusuario es probable que los usuarios sientan que el "
                 "programa "
                 "está lento. ¿Desea continuar?",
                 icon::Question, button::SiNo) != 1)
    return -1;

  // The lock is held on a second connection, apart from the main one that the checks below use.
  Connection& otra = conexionalternabd.of_bd();
  if (f_bloquear_bdd(true, otra) < 0) {
    // The text is copied before the rollback, which is another operation on the same connection
    // and could replace it.
    const Fault fallo = otra.sqlerrtext();
    otra.rollback();
    return fracasar(fallo);
  }
  ArchivoDeTablas archivo(ArchivoDeTablas::Clase::BackupCompleto);
  // The lock is released in the `leido` callback, as soon as the database has been read, so other
  // users needn't wait until the archive is finished.
  if (const Fault fallo =
          archivo.escribir(ruta, f_query_backup_version2, [&] { f_bloquear_bdd(false, otra); }))
    return fracasar(fallo);
  Text hecho = "El sistema ha generado el archivo " + ruta + " con un backup completo de la base de datos";
  // From here on the archive exists, and nothing makes the function fail. What the checks find is
  // added to the final message, and the result is 1 even if the backup couldn't be restored in
  // this state.
  const Fault al_revisar = revisar_backup(ruta);
  QStringList avisos;
  if (al_revisar) avisos += "Así como está no se podría restaurar.\r\n\r\n" + al_revisar.text().text();
  if (const QStringList ajenas = columnas_ajenas(conexionbd.of_bd()); !ajenas.isEmpty())
    avisos += "No lleva las columnas que esta oficina agregó a sus tablas: " + ajenas.join(", ") + ".";
  if (others_can_read(ruta))
    avisos += "En esa carpeta otras personas podrían leerlo: cuide quién tiene acceso a ella.";
  if (!avisos.isEmpty()) hecho += ".\r\n\r\n" + Value(avisos.join("\r\n\r\n"));
  messagebox("Mensaje", hecho, al_revisar ? icon::Exclamation : icon::Information);
  return 1;
}

int f_exportar_datos_empresa() {
  const Text id = open_window<ws_empresas>("ESCAPE").text;
  // An empty ID means that no company was chosen.
  if (id == "") return -1;
  return exportar(id, "Exportar los datos de " + upper(id) + " en el archivo",
                  nombre_propuesto(lower(solo_letras_y_cifras(id))), "Éxito");
}

int f_exportar_backup_completo(const Text& as_id_empresa) {
  return exportar(as_id_empresa, "Nombre del archivo", nombre_propuesto(solo_letras_y_cifras(gs_id_empresa)),
                  "Mensaje");
}
