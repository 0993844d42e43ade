// Restores a backup of this version or of the first one.
#include "archive/w_backup_v2_restaurar.h"

#include <set>

#include "app/conexiones.h"
#include "app/contrasenas.h"
#include "app/globales.h"
#include "app/llaves.h"
#include "archive/por_revisar.h"
#include "archive/version_1.h"
#include "common/cierres.h"
#include "common/messagebox.h"
#include "common/salvar.h"
#include "common/tablas.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/progress.h"
#include "start/basededatos.h"

namespace {

using Clase = ArchivoDeTablas::Clase;

bool preguntar(const Text& titulo, const Text& texto) {
  return messagebox(titulo, texto, icon::Question, button::SiNo, 2) == 1;
}

// Locks all tables, and refuses if another workstation is connected: whatever others save from now on would
// be lost without notice. Those who connect later can't save until the restored books are stored.
Fault quedarse_a_solas() {
  Connection& bd = conexionbd.of_bd();
  const Fault fallo = bd.reserve(gs_tablasbackup_v2);
  if (fallo && !bd.was_locked()) return fallo;
  const Text otros = bd.others_than(conexionalternabd.of_bd());
  if (otros == "") return fallo ? fallo : bd.fault();
  return "Otra estación de trabajo está usando los libros. Cierre el programa en las demás estaciones y "
         "restaure el backup de nuevo.\r\n\r\nLos usa " +
         otros + ".";
}

// Reads the whole archive once, to find errors before anything is deleted.
Fault revisar(ArchivoDeTablas& archivo, const Text& nombre) {
  Progress progreso("Revisando " + nombre, int(archivo.tablas().size()));
  return archivo.revisar(progreso);
}

// In the first version, two companies could have the same id, apart from trailing blanks. All but the first
// get a new id. `nuevos` maps each old id, with its blanks, to the new one, so that seguir_a_su_empresa() can
// give these companies their years and accounts.
Fault separar_empresas_repetidas(const ArchivoDeTablas& archivo, DataStore& empresas,
                                 std::map<Text, Text>& nuevos) {
  std::vector<Text> escritos;
  const int campo = empresas.definition().column_index("id_empresa");
  if (Fault fallo = archivo.leer_a_la_letra("empresas", campo, escritos)) return fallo;
  std::set<Text> conocidos;
  for (int fila = 1; fila <= empresas.row_count(); ++fila) {
    if (conocidos.insert(empresas.get(fila, "id_empresa")).second) continue;
    const Text nuevo = f_llave_aleatoria();
    nuevos.emplace(escritos.at(std::size_t(fila - 1)), nuevo);
    empresas.set(fila, "id_empresa", nuevo);
  }
  return {};
}

Fault seguir_a_su_empresa(const ArchivoDeTablas& archivo, const Text& tabla, DataStore& filas,
                          const std::map<Text, Text>& nuevos) {
  const Name llave = descripcion(tabla).llave;
  std::vector<Text> llaves, escritos;
  Fault fallo = archivo.leer_a_la_letra(tabla, filas.definition().column_index(llave), llaves);
  if (!fallo)
    fallo = archivo.leer_a_la_letra(tabla, filas.definition().column_index("idf_empresa"), escritos);
  if (fallo) return fallo;
  // The new company id of each row, by the row's key. Row numbers can't be used, because `filas` may lack
  // rows of the file.
  std::map<Text, Text> nuevo_de;
  for (std::size_t i = 0; i < llaves.size(); ++i)
    if (const auto nuevo = nuevos.find(escritos[i]); nuevo != nuevos.end())
      nuevo_de.emplace(righttrim(llaves[i]), nuevo->second);
  for (int fila = 1; fila <= filas.row_count(); ++fila)
    if (const auto nuevo = nuevo_de.find(filas.get(fila, llave)); nuevo != nuevo_de.end())
      filas.set(fila, "idf_empresa", nuevo->second);
  return {};
}

// Doesn't restore users who are still in the database. This is only "admin", who keeps his present password,
// because nobody may remember the one in the backup.
Fault quitar_a_quien_se_queda(DataStore& usuarios) {
  Text id;
  for (auto quedan = conexionbd.of_bd().cursor("SELECT id_usuario FROM usuarios"); quedan.fetch(id);)
    while (const int fila = usuarios.find("id_usuario", id)) usuarios.remove(fila);
  return conexionbd.of_bd().fault();
}

// Removes or changes rows that the database would refuse because they repeat a key. `nuevos` holds the new
// ids of companies, by their old ones.
Fault resolver_llaves_repetidas(const ArchivoDeTablas& archivo, const Text& tabla, DataStore& filas,
                                std::map<Text, Text>& nuevos) {
  static const std::set<Text> siguen{"periodos_anuales", "origenes_de_los_documentos", "cuentas_contables"};
  if (tabla == "clientes_y_proveedores") quitar_clientes_repetidos(filas);
  if (tabla == "usuarios") return quitar_a_quien_se_queda(filas);
  if (tabla == "empresas" && archivo.es_de_version_1())
    return separar_empresas_repetidas(archivo, filas, nuevos);
  if (!nuevos.empty() && siguen.contains(tabla)) return seguir_a_su_empresa(archivo, tabla, filas, nuevos);
  return {};
}

// Returns a text that asks the user to change passwords which anybody with a backup could read, or "".
Text contrasenas_por_cambiar() {
  QStringList usuarios;
  Text usuario, guardada;
  for (auto c = conexionbd.of_bd().cursor("SELECT id_usuario, password FROM usuarios "
                                          "ORDER BY CASE id_usuario WHEN 'admin' THEN 0 ELSE 1 END, 1");
       c.fetch(usuario, guardada);)
    if (es_contrasena_descifrable(guardada)) usuarios += usuario.text();
  if (const Fault fallo = conexionbd.of_bd().fault()) messagebox("Error", fallo.text(), icon::StopSign);
  if (usuarios.isEmpty()) return "";
  return "\r\n\r\nCambie en Configuración > Usuarios la contraseña de " + usuarios.join(", ") +
         ". Es de una versión anterior, y quien tenga un backup puede averiguarla.";
}

}  // namespace

void w_backup_v2_restaurar::restaurar() {
  if (!preguntar("Alerta para bases de datos con más de 30 empresas",
                 "La restauración de un backup en bases de datos grandes  puede ser LENTA. \r\n\r\n"
                 "Asegúrese de no tener prisa y disponer del tiempo necesario "
                 "Tenga paciencia y NO ABORTE el proceso. \r\n\r\n¿Desea continuar?"))
    return;
  const Text ruta = choose_file_to_open("Restaurar un backup completo",
                                        "Backups Zerozez Uvirurur (*.K1B;*.K2B),*K1B;*.K2B");
  if (ruta == "") return;
  const Value nombre = upper(ruta), extension = right(nombre, 4);
  if (::pos(nombre, ".K2B") == 0 && ::pos(nombre, ".K1B") == 0)
    messagebox("Alerta", "No encuentro ni la extension .K1B ni la extensión .K2B", icon::Exclamation);
  else if (extension == ".K2B")
    restaurar(ruta, Clase::BackupCompleto);
  else if (extension == ".K1B" && preguntar("Migración de datos de versión 1",
                                            "¿Está seguro que desea continuar?\r\n\r\n" + file_name(ruta)))
    restaurar(ruta, Clase::BackupDeVersion1);
}

void w_backup_v2_restaurar::restaurar(const Text& ruta, Clase clase) {
  const int respuesta = wf_importar_datos(ruta, clase);
  if (respuesta == 0) {
    messagebox("Mensaje", "No se restauró el backup. Los datos están como antes.");
  } else if (respuesta == 1) {
    if (const Fault fallo = reparar_datos()) messagebox("Error", fallo.text(), icon::StopSign);
    f_estadisticas_bdd(gs_dbvendor);
    Text hecho = "Información restaurada completamente";
    if (clase == Clase::BackupCompleto)  // backups of version 1 contain no passwords
      hecho +=
          "\r\n\r\nLos usuarios y sus accesos son los del backup, también los de quien ya no estaba. "
          "Cada uno entra con la contraseña de entonces. Solo \"admin\" conserva la que tenía antes de "
          "restaurar.";
    messagebox("Éxito",
               hecho + contrasenas_por_cambiar() + por_revisar("") +
                   (clase == Clase::BackupDeVersion1 ? tipos_por_marcar("") : cierres_con_ajustes("")));
  } else if (clase == Clase::BackupDeVersion1) {
    messagebox("Error", "No pude restaurar la información de un backup de versión 1", icon::StopSign);
  } else {
    messagebox("Error", "No pude restaurar la información");
  }
}

int w_backup_v2_restaurar::wf_importar_datos(const Text& ruta, Clase clase) {
  ArchivoDeTablas archivo(clase);
  if (!archivo.abrir(ruta)) return -1;
  Fault fallo = quedarse_a_solas();
  if (!fallo) fallo = revisar(archivo, file_name(ruta));
  Number empresas;
  if (!fallo && !conexionbd.of_bd().select("SELECT COUNT(*) FROM empresas").into(empresas))
    fallo = conexionbd.of_bd().fault();
  if (fallo) {
    conexionbd.of_bd().rollback();
    messagebox("Error", fallo.text(), icon::StopSign);
    return -1;
  }
  if (const Text faltan = archivo.empresas_que_faltan(); faltan != "")
    messagebox("Alerta", faltan, icon::Exclamation);
  if (messagebox({.titulo = "Ultima advertencia antes de borrar y restaurar",
                  .mensaje = "Se van a borrar todos los datos actuales. Empresas que se borran: " +
                             Text(empresas) + ".\r\n\r\nEn su lugar quedarán los de " + file_name(ruta) +
                             ".\r\n\r\n¿Desea continuar?",
                  .simbolo = icon::Exclamation,
                  .botones = button::SiNo,
                  .predeterminado = 2,
                  .es_previsible = false}) != 1) {
    conexionbd.of_bd().rollback();
    return 0;
  }

  fallo = wf_borrar_datos_v2();
  if (!fallo) fallo = wf_asegurar_datos(archivo);
  if (!fallo && archivo.es_de_version_1()) fallo = poner_pais("");
  if (!fallo && archivo.es_de_version_1()) fallo = escribir_nits_como_el_registro();
  if (!fallo) return salvar_listas({});
  conexionbd.of_bd().rollback();  // first, so that no table stays locked while the user reads the message
  messagebox("Alerta", fallo.text());
  if (filas_.row_count() == 0) return -1;
  if (archivo.es_de_version_1() &&
      !preguntar("Confirme", "Guardar los datos ha fallado. ¿Desea escribir una copia para revisar?"))
    return -1;
  if (const Fault al_copiar = save_as(filas_, filas_.definition().update_table))
    messagebox("Error", al_copiar.text(), icon::StopSign);
  return -1;
}

int w_backup_v2_restaurar::wf_correcciones_v1(DataStore& clientes, DataStore& documentos) {
  quitar_clientes_repetidos(clientes);  // leaves at most one party with an empty NIT
  const int sin_nit = clientes.find("nit", "");
  if (sin_nit == 0) return 1;
  const char* const marca = "(@^!%|+)";
  clientes.set(sin_nit, "nit", marca);
  for (const int fila : documentos.find_all("idf_nit", "")) documentos.set(fila, "idf_nit", marca);
  return 1;
}

Fault w_backup_v2_restaurar::wf_borrar_datos_v2() {
  Connection& bd = conexionbd.of_bd();
  Progress progreso("Borrando los datos anteriores", int(gs_tablasbackup_v2.size()));
  for (auto tabla = gs_tablasbackup_v2.rbegin(); tabla != gs_tablasbackup_v2.rend(); ++tabla) {
    progreso.step("Borrando " + Text(descripcion(*tabla).titulo));
    const char* const salvo = *tabla == "usuarios" ? " WHERE id_usuario <> 'admin'" : "";
    if (bd.execute("DELETE FROM " + tabla->text() + salvo) < 0) return bd.sqlerrtext();
  }
  return {};
}

Fault w_backup_v2_restaurar::wf_asegurar_datos(ArchivoDeTablas& archivo) {
  std::map<Text, Text> nuevos;
  constexpr int de_guardar = 3;  // for the progress: storing takes 3 times as long as reading
  Progress progreso("Restaurando", archivo.tamano() * (1 + de_guardar));
  for (const Text& tabla : archivo.tablas()) {
    progreso.step("Leyendo " + Text(descripcion(tabla).titulo), archivo.tamano(tabla));
    Fault fallo = archivo.leer(tabla, filas_, progreso);
    if (!fallo) fallo = resolver_llaves_repetidas(archivo, tabla, filas_, nuevos);
    progreso.step("Guardando " + Text(descripcion(tabla).titulo), archivo.tamano(tabla) * de_guardar);
    if (!fallo) fallo = filas_.insert_all([&](qint64 hecho, qint64 todo) { progreso.reach(hecho, todo); });
    if (fallo) return "Fallando al salvar la tabla " + tabla + "\r\n\r\n" + fallo.text();
  }
  return {};
}
