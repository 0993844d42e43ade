// Where the program writes files.
#include "common/archivos.h"

#include "common/messagebox.h"
#include "runtime/files/files.h"
#include "runtime/window/dialogs.h"

// Wraps the runtime's folder lookup and save dialog. The question about overwriting is asked here
// and not by the dialog, because the extension is added only after the dialog returns.
Text f_directorio_temporal_del_sistema(const Window* /*aw_ventana*/) { return temporary_folder(); }

int f_obtenernombreparasalvar(const Text& as_titulo, const Text& as_extensiones,
                              const Text& as_descripcion_extensiones, Text& as_rutacompletadelarchivo,
                              Text& as_solonombredelarchivo) {
  while (true) {
    Text ruta = choose_file_to_save(
        as_titulo, as_rutacompletadelarchivo == "" ? as_solonombredelarchivo : as_rutacompletadelarchivo,
        as_descripcion_extensiones, Overwriting::AskedByCaller);
    as_solonombredelarchivo = file_name(ruta);
    if (ruta == "") return 0;
    // The dialog adds no extension if the user has chosen "Todos los archivos".
    const Text extension = "." + as_extensiones;
    // With "xlsx", "ventas" becomes "ventas.xlsx" and "ventas.xls" becomes "ventas.xls.xlsx",
    // while "VENTAS.XLSX" stays as it is.
    if (as_extensiones != "" && !ruta.text().endsWith(extension.text(), Qt::CaseInsensitive))
      ruta = real_path(ruta + extension);
    as_solonombredelarchivo = file_name(ruta);
    // Set before the question, so that after a No the dialog opens again with the refused path as
    // its proposal.
    as_rutacompletadelarchivo = ruta;
    if (!file_exists(ruta) ||
        messagebox("Advertencia", "El archivo " + ruta + " ya existe\r\n¿Desea sobreescribirlo?",
                   icon::Question, button::SiNo, 2) == 1)
      return 1;
  }
}
