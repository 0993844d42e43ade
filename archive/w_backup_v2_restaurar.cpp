// Restores a backup of this version or of the first one.
#include "archive/w_backup_v2_restaurar.h"

#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/llaves.h"
#include "common/messagebox.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/progress.h"
#include "start/basededatos.h"

namespace {

using Clase = ArchivoDeTablas::Clase;

bool preguntar(const Text& titulo, const Text& texto) {
  return messagebox(titulo, texto, icon::Question, button::SiNo, 2) == 1;
}

// Without these it is another archive, and nobody could use what it leaves.
Fault revisar_que_sea_un_backup(const ArchivoDeTablas& archivo) {
  for (const char* tabla : {"parametros", "tipos_de_cuenta", "empresas", "usuarios"})
    if (!archivo.tiene(tabla)) return Text("El archivo no es un backup completo: le falta la tabla ") + tabla;
  return {};
}

// In the first version two companies could have one id: from the second on they get another one, and what
// belonged to the id goes along.
std::map<Text, Text> separar_empresas_repetidas(DataStore& empresas) {
  std::map<Text, Text> nuevos;
  std::set<Text> conocidos;
  for (int fila = 1; fila <= empresas.row_count(); ++fila) {
    const Text id = empresas.get(fila, "id_empresa");
    if (conocidos.insert(id).second) continue;
    const Text nuevo = f_llave_aleatoria();
    nuevos.emplace(id, nuevo);
    empresas.set(fila, "id_empresa", nuevo);
  }
  return nuevos;
}

void seguir_a_su_empresa(DataStore& filas, const Text& tabla, const std::map<Text, Text>& nuevos) {
  static const std::set<Text> siguen{"periodos_anuales", "origenes_de_los_documentos", "cuentas_contables"};
  if (nuevos.empty() || !siguen.contains(tabla)) return;
  for (int fila = 1; fila <= filas.row_count(); ++fila)
    if (const auto nuevo = nuevos.find(filas.get(fila, "idf_empresa")); nuevo != nuevos.end())
      filas.set(fila, "idf_empresa", nuevo->second);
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
  else if (extension == ".K1B" &&
           preguntar("Migración de datos de versión 1", "¿Está seguro que desea continuar?"))
    restaurar(ruta, Clase::BackupDeVersion1);
}

void w_backup_v2_restaurar::restaurar(const Text& ruta, Clase clase) {
  Connection& bd = conexionbd.of_bd();
  if (wf_importar_datos(ruta, clase) == 1) {
    const Fault fallo = bd.commit();
    if (!fallo) {
      f_estadisticas_bdd(gs_dbvendor);
      messagebox("Éxito", "Información restaurada completamente");
      return;
    }
    messagebox("Error de base de datos", fallo.text(), icon::StopSign);
  }
  bd.rollback();
  if (clase == Clase::BackupDeVersion1)
    messagebox("Error", "No pude restaurar la información de un backup de versión 1", icon::StopSign);
  else
    messagebox("Error", "No pude restaurar la información");
}

int w_backup_v2_restaurar::wf_importar_datos(const Text& ruta, Clase clase) {
  ArchivoDeTablas archivo(clase);
  if (!archivo.abrir(ruta)) return -1;
  Fault fallo = clase == Clase::BackupCompleto ? revisar_que_sea_un_backup(archivo) : Fault();
  {
    Progress progreso("Revisando " + file_name(ruta), int(archivo.tablas().size()));
    for (const Text& tabla : archivo.tablas()) {
      if (fallo) break;
      progreso.step(tabla);
      DataStore filas;
      fallo = archivo.leer(tabla, filas, progreso);
    }
  }
  if (fallo) {
    messagebox("Error", fallo.text(), icon::StopSign);
    return -1;
  }
  if (messagebox("Ultima advertencia antes de borrar y restaurar",
                 "Para continuar debe oprimir el botón Cancelar", icon::Exclamation, button::SiNoCancelar, 1,
                 2) != 3)
    return -1;
  return wf_borrar_datos_v2() == 1 ? wf_asegurar_datos(archivo) : -1;
}

int w_backup_v2_restaurar::wf_borrar_datos_v2() {
  Connection& bd = conexionbd.of_bd();
  Progress progreso("Borrando los datos anteriores", int(gs_tablasbackup_v2.size()));
  for (auto tabla = gs_tablasbackup_v2.rbegin(); tabla != gs_tablasbackup_v2.rend(); ++tabla) {
    progreso.step(*tabla);
    if (bd.execute("DELETE FROM " + tabla->text()) >= 0) continue;
    messagebox("Error de base de datos", bd.sqlerrtext(), icon::StopSign);
    return -1;
  }
  return 1;
}

int w_backup_v2_restaurar::wf_asegurar_datos(const ArchivoDeTablas& archivo) {
  std::map<Text, Text> nuevos;
  Progress progreso("Restaurando", int(archivo.tablas().size()) * 2);
  for (const Text& tabla : archivo.tablas()) {
    progreso.step("Leyendo " + tabla);
    DataStore filas;
    Fault fallo = archivo.leer(tabla, filas, progreso);
    if (tabla == "empresas" && archivo.es_de_version_1()) nuevos = separar_empresas_repetidas(filas);
    seguir_a_su_empresa(filas, tabla, nuevos);
    progreso.step("Guardando " + tabla);
    if (!fallo) fallo = filas.insert_all([&](qint64 hecho, qint64 todo) { progreso.reach(hecho, todo); });
    if (!fallo) continue;

    messagebox("Alerta", "Fallando al salvar la tabla " + tabla + "\r\n\r\n" + fallo.text());
    if (const Fault al_copiar = save_as(filas, tabla)) messagebox("Error", al_copiar.text(), icon::StopSign);
    return -1;
  }
  return 1;
}
