// Reads the archive when the window opens, and stores the company on request.
#include "archive/w_importar_una_empresa.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "archive/por_revisar.h"
#include "archive/version_1.h"
#include "common/cierres.h"
#include "common/empresas.h"
#include "common/messagebox.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "start/basededatos.h"

// Shows the content of a company archive in the single row of dw_1 and stores it under the id
// typed there. Opening the window passes the message text, the archive's path, to wf_importar,
// which loads the tables into empresa_ and marks the row valid only after all of it has been read.
// The button or F11 then leads to wf_insertar_en_base_de_datos, which checks that mark and the id,
// renews the keys in memory, and only then inserts. The class of archive given to the constructor
// decides which steps are added for version 1.
w_importar_una_empresa::w_importar_una_empresa(const Text& titulo, const char* formulario,
                                               ArchivoDeTablas::Clase clase)
    : Window(Kind::Response, titulo, 3191, 1860),
      clase_(clase),
      dw_1(*this, "dw_1", formulario, {18, 188, 3131, 1440}) {
  pb_cerrar.set_cancel();
  for (StaticText* mensaje : {&st_mensaje1, &st_mensaje2}) {
    mensaje->set_lowered_border();
    mensaje->set_text_colour(rgb(255, 0, 0));
  }
}

void w_importar_una_empresa::dw_1_constructor() {
  dw_1.set_colour(gl_fondo);
  dw_1.insert();
}

int w_importar_una_empresa::on_key(int key, int) {
  if (key != Key::F11) return 0;
  post(*this, "pb_1_clicked");
  return 1;
}

// Enter moves to the next field. Other keys go on to on_key, so that F11 also works while the
// focus is in dw_1.
int w_importar_una_empresa::dw_1_ue_tecla(int key) {
  if (key != Key::Enter) return on_key(key, 0);
  dw_1.next_field();
  return 1;
}

void w_importar_una_empresa::on_open() {
  dw_1.set(1, "archivo", message().text);
  wf_importar(message().text);
  dw_1.take_focus();
  dw_1.set_column("id_nuevo");
}

// Each early return leaves archivo_valido without its "S", and that is what later stops the import
// of a half-read archive.
void w_importar_una_empresa::wf_importar(const Text& as_rutaalarchivozip) {
  ArchivoDeTablas archivo(clase_);
  if (!archivo.abrir(as_rutaalarchivozip)) return;
  if (const Fault fallo = empresa_.leer(archivo)) {
    messagebox("Error", fallo.text(), icon::StopSign);
    return;
  }
  const DataStore& empresas = empresa_.tabla("empresas");
  const Text id = empresas.get(1, "id_empresa");
  dw_1.set(1, "id_empresa", id);
  dw_1.set(1, "nombre_de_la_empresa", empresas.get(1, "nombre"));
  // The form needs a column for each table of the archive except empresas, named after it:
  // documentos is counted in registros_documentos.
  for (const Text& tabla : archivo.tablas())
    if (tabla != "empresas") dw_1.set(1, "registros_" + tabla, empresa_.tabla(tabla).row_count());
  dw_1.set(1, "archivo_valido", "S");
  // An id that is already in use is replaced by NUEVOID, which the user is meant to overwrite.
  dw_1.set(1, "id_nuevo", f_existe_id_empresa(id) ? Text("NUEVOID") : id);
}

void w_importar_una_empresa::pb_1_clicked() {
  if (messagebox(
          "Confirmación de proceso lento",
          "Este proceso puede demorar varios minutos. \r\n\r\n"
          "Sobre importar la empresa del archivo en la base de datos.\r\n\r\n¿Está seguro que desea hacerlo?",
          icon::Question, button::SiNo, 2) == 1 &&
      wf_insertar_en_base_de_datos() == 1)
    close_window();
}

int w_importar_una_empresa::wf_insertar_en_base_de_datos() {
  // Takes over the text still being edited; without this the id read on the next line could be the
  // previous one.
  if (dw_1.accept() < 0) return -1;
  const Text id = trim(dw_1.get(1, "id_nuevo"));
  if (dw_1.get(1, "archivo_valido") != "S") {
    messagebox("Restricción del sistema", "El archivo no se pudo leer completo. No hay nada que importar.");
    return -1;
  }
  // A null id counts as an empty one.
  if (coalesce(id, "") == "") {
    messagebox("Restricción del sistema", "Falta el nuevo ID de la empresa.");
    return -1;
  }
  // The proposed id isn't used at once: the user sees it in the field and has to start the import
  // again.
  if (f_existe_id_empresa(id)) {
    proponer_otro_id(id);
    return -2;
  }
  if (deshacer_si_fallo(conexionbd.of_bd().fault())) return -1;
  empresa_.renovar_llaves(id, [this](int posicion, const Text& texto) { wf_mensaje(posicion, texto); });
  if (deshacer_si_fallo(empresa_.seguir_al_registro())) return -1;
  if (deshacer_si_fallo(empresa_.quitar_tipos_desconocidos())) return -1;
  ofrecer_copias();
  const bool es_de_version_1 = clase_ == ArchivoDeTablas::Clase::EmpresaDeVersion1;
  // Version 2 returns the result of the insertion as it is. Version 1 goes on to poner_pais, but
  // only if the insertion had no fault.
  const auto guardar = [&] {
    const Fault fallo = empresa_.insertar(id);
    return fallo || !es_de_version_1 ? fallo : poner_pais(id);
  };
  if (salvar_listas({}, guardar) < 0) return -1;
  // A fault here is only shown: the method goes on to the final message and still returns 1, so
  // the window closes.
  if (const Fault al_reparar = reparar_datos()) messagebox("Error", al_reparar.text(), icon::StopSign);
  avisar_de_la_empresa(id);
  const Text aviso = aviso_de_falta_de_acceso();
  messagebox("Mensaje de éxito", "He terminado de insertar los datos que han quedado bajo el ID " + id +
                                     (aviso == "" ? Text("") : ".\r\n\r\n" + aviso) + por_revisar(id) +
                                     empresa_.cuentas_sin_tipo() + empresa_.cambios_en_los_libros_de_iva(id) +
                                     (es_de_version_1 ? tipos_por_marcar(id) : cierres_con_ajustes(id)));
  return 1;
}

// Tries the ids 0000000000 to 0000005000 in order and proposes the first free one. If the first
// two are taken, that is 0000000002. If all are taken, the field stays as it was.
void w_importar_una_empresa::proponer_otro_id(const Text& ocupado) {
  messagebox("Alerta", "No puedo usar " + ocupado + " pues ya existe una definición con ese identificador");
  for (int i = 0; i <= 5000; ++i) {
    const Text id = string(Value(i), "0000000000");
    if (f_existe_id_empresa(id)) continue;
    dw_1.set(1, "id_nuevo", id);
    return;
  }
}

// Position 1 or 2 sets one of the two labels, and position 0 clears both, whatever the text.
int w_importar_una_empresa::wf_mensaje(int ai_posicion, const Text& as_texto) {
  if (ai_posicion == 0 || ai_posicion == 1) st_mensaje1.set_text(ai_posicion == 0 ? "" : as_texto);
  if (ai_posicion == 0 || ai_posicion == 2) st_mensaje2.set_text(ai_posicion == 0 ? "" : as_texto);
  repaint();  // draws the text now, because no events are handled during the import
  return 1;
}

void w_importar_una_empresa_version_1::ofrecer_copias() {
  if (messagebox(
          "Copias para revisar",
          "¿Desea guardar también una copia de lo que trae el archivo, para revisarlo? Son ocho tablas, y de "
          "cada una se pide dónde guardarla.",
          icon::Question, button::SiNo, 2) != 1)
    return;
  // A table that can't be saved is reported, and the loop goes on with the next one.
  for (const char* tabla :
       {"clientes_y_proveedores", "periodos_anuales", "periodos_mensuales", "cuentas_contables", "documentos",
        "saldos_mensuales", "documentos_contables", "detalles_de_diario"})
    if (const Fault fallo = save_as(empresa_.tabla(tabla), tabla))
      messagebox("Error", fallo.text(), icon::StopSign);
}
