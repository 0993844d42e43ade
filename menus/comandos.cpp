// The commands of the menu that do more than open a window.
#include "menus/comandos.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/empresas.h"
#include "common/messagebox.h"
#include "common/ventanas.h"
#include "runtime/files/settings.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/events.h"
#include "runtime/window/help.h"
#include "runtime/window/keys.h"
#include "runtime/window/used.h"
#include "runtime/window/window.h"
#include "start/basededatos.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// The sheet also gets the menu item's text, because some reports have the same title, and only this text
// tells them apart.
void abrir_hoja(const char* clase, const Text& opcion) {
  trigger(*gw_ventanaprincipal, "ue_new", Text(clase), opcion);
}

// The functions below build their menu items through this one. `opens` stays "" for a command that
// names no window class.
MenuItem con(MenuItem opcion, std::function<void()> comando, const char* clase = "") {
  opcion.command = std::move(comando);
  opcion.opens = clase;
  return opcion;
}

// The number of active branches; no value after an error, which the user has been told.
std::optional<int> sucursales() {
  const int cuantas = f_conteo_sucursales(gs_id_empresa);
  // The fault is checked before the count is used, so callers can tell an error (no value) from a
  // company with 0 branches.
  if (!conexionbd.of_bd().fault()) return cuantas;
  messagebox("Error", conexionbd.of_bd().sqlerrtext(), icon::StopSign);
  return std::nullopt;
}

}  // namespace

// The command keeps only the pointer `clase`, so the text behind it must live as long as the menu
// item, as a string literal does.
MenuItem abre(const char* clase, MenuItem opcion) {
  return con(
      std::move(opcion), [clase] { open_window(clase); }, clase);
}

MenuItem hoja(const char* clase, MenuItem opcion) {
  // Copied first, because `opcion` is moved away in the call that also creates the command.
  const Text texto = opcion.text;
  return con(
      std::move(opcion), [=] { abrir_hoja(clase, texto); }, clase);
}

MenuItem avisa(const char* evento, MenuItem opcion) {
  // Checked while the menu is built, so a misspelled event ends the program then and not when a
  // user picks the item. The added "()" means that only slots without parameters are found.
  if (w_ruzavoz_frame::staticMetaObject.indexOfSlot(QByteArray(evento) + "()") < 0)
    qFatal("The frame has no event %s", evento);
  return con(std::move(opcion), [evento] { post(*gw_ventanaprincipal, evento); });
}

MenuItem pagina(const char* sitio, const Text& direccion, MenuItem opcion) {
  // Read once, when the item is built. Without this setting the item is disabled. Nothing is put
  // between the two parts of the address, so one of them must bring the separator.
  const Text base = installation_value(sitio).value_or("");
  opcion.enabled = base != "";
  return con(std::move(opcion), [pagina = Text(base + direccion)] { f_abrir_pagina_de_internet(pagina); });
}

MenuItem libro_de_iva(const char* clase, const char* clase_por_sucursal, MenuItem opcion) {
  const Text texto = opcion.text;
  return con(
      std::move(opcion),
      [=] {
        // Counted again at each choice, because the current company may have changed. With 0
        // branches `clase` opens, with 3 `clase_por_sucursal`, and after an error neither. The
        // item's `opens` names `clase` in all cases.
        if (const auto cuantas = sucursales()) abrir_hoja(*cuantas == 0 ? clase : clase_por_sucursal, texto);
      },
      clase);
}

MenuItem libro_de_iva_consolidado(const char* clase, MenuItem opcion) {
  const Text texto = opcion.text;
  return con(
      std::move(opcion),
      [=] {
        const auto cuantas = sucursales();
        // Tests for an error, not for zero branches; the user has already seen the message.
        if (!cuantas) return;
        if (*cuantas != 0) return abrir_hoja(clase, texto);
        messagebox(
            "Mensaje del sistema",
            "Por no tener sucursales este reporte es el mismo que se presenta bajo la opción de reportes "
            "del menú principal y en el acceso directo de la barra de botones");
      },
      clase);
}

// For a dialog without a help page, F1 shows the page of the window that has opened the dialog.
void mostrar_ayuda() {
  // If the help is chosen without F1 being held down, the search is skipped and the general help
  // appears.
  if (is_key_down(Key::F1))
    for (QWidget* usada : used_windows()) {
      auto* ventana = qobject_cast<Window*>(usada);
      if (!ventana || ventana->is_closed()) continue;
      if (events::exists(*ventana, "ue_ayuda")) return void(trigger(*ventana, "ue_ayuda"));
      // The search passes through dialogs only. A dialog without `ue_ayuda` leads on to the next
      // window, but the first window of another kind ends the loop, so the help of an unrelated
      // sheet isn't shown.
      if (ventana->kind() != Window::Kind::Response) break;
    }
  show_help(0);
}

void mejorar_rendimiento() {
  const int respuesta =
      messagebox("Mensaje",
                 "La mejora de rendimiento revisa los índices de la base de datos\r\n"
                 "para tratar de crear un mejor plan de ejecución.\r\n\r\n"
                 "Si lo anterior le suena a idioma chino, es probable que no la necesite\r\n"
                 "¿Desea ejecutarla?",
                 icon::Question, button::SiNo, 2);
  if (respuesta == 2) return;
  limpiar_tablas();
  f_estadisticas_bdd(gs_dbvendor);
}

void importar_una_empresa() {
  const Text ruta =
      choose_file_to_open("Nombre del archivo", "Archivos Zerozez Uvirurur  (*.kcz;*.kc2),*.kcz;*kc2");
  if (ruta == "") {
    messagebox("Error de archivo", "No puedo abrir el archivo " + ruta);
    return;
  }
  const Value nombre = upper(ruta);
  // pos() gives 0 if the text isn't found. The path is in capitals by now, so "uno.kc2" becomes
  // "UNO.KC2": ".KCZ" gives 0, ".KC2" gives 4, and version 2 is chosen. If both give 0, the
  // pointer stays null and nothing is opened.
  const char* importador = pos(nombre, ".KCZ") > 0   ? "w_importar_una_empresa_version_1"
                           : pos(nombre, ".KC2") > 0 ? "w_importar_una_empresa_version_2"
                                                     : nullptr;
  if (!importador) {
    messagebox("Error", "No pude identificar el formato del archivo");
    return;
  }
  open_window(importador, ruta);
  f_estadisticas_bdd(gs_dbvendor);
}

void restaurar_backup() {
  // The frame itself is the one window that may be open.
  if (gs_usuario != "admin" || Windows::all().size() > 1) {
    messagebox("Restricción del sistema",
               "Solo el usuario \"admin\" puede restaurar un backup, y sin ninguna otra ventana abierta.");
    return;
  }
  const Text titulo = "Alerta. Operación extremadamente delicada";
  if (messagebox(titulo,
                 "Este proceso es irreversible y puede llevarle a perder la información actual\r\n\r\n"
                 "¿Está seguro que desea continuar?",
                 icon::StopSign, button::SiNo, 2) == 2)
    return;
  // Asked the other way round: here "Sí" stops, and it is the preselected button. To go on, the
  // user must answer "Sí" to the first question and "No" to this one, so pressing the same button
  // twice never gets through.
  if (messagebox(titulo,
                 "Este es un proceso irreversible que puede llevarle a perder la información actual\r\n\r\n"
                 "¿Desea detenerse en este punto?",
                 icon::StopSign, button::SiNo, 1, 1) == 1)
    return;
  if (gs_id_empresa == "") open_window("w_backup_v2_restaurar");
}
