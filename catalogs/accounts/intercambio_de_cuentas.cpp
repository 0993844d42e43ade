// Copies the chart of accounts of another company, and writes and reads the file that carries a chart to
// other computers.
#include <QRegularExpression>

#include "app/conexiones.h"
#include "app/llaves.h"
#include "catalogs/accounts/w_cuentas_contables.h"
#include "common/mascaras.h"
#include "common/ventanas.h"
#include "runtime/database/faults.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"

namespace {

// Fills an empty chart of accounts from another company or from a file, and exports a stored chart
// to such a file. Either import first loads a separate DataStore, compares its mask with
// is_mascara, and only then appends the rows to dw_1. The database stays unchanged until the user
// saves; ib_importadas tells the checks of that save where the rows came from. Export and file
// import share one definition, so what one writes the other can read.
const Text tipo_de_archivo = "Archivos de nomenclatura (*.k2n.xml),*.k2n.xml";

// The company's id, without characters that a file name can't contain.
Text nombre_de_archivo(const Text& id_empresa) {
  // For example, "A/B:1" becomes "A_B_1".
  static const QRegularExpression prohibidos("[\\x00-\\x1f\\\\/:*?\"<>|]");
  return id_empresa.text().replace(prohibidos, "_");
}

}  // namespace

void w_cuentas_contables::ue_importar() {
  // An import only appends rows and never merges them, so it is offered only while the list is
  // empty. With accounts in the list, the user can just export.
  if (dw_1.row_count() == 0) {
    switch (f_seleccion_opciones(
        "Importar",
        "Catálogo de cuentas de empresa definida en el sistema;Catálogo de cuentas en un archivo")) {
      case 1: return wf_importacion_bdd();
      case 2: return wf_importacion_archivo();
      default: return;
    }
  }
  if (messagebox("Confirmación",
                 "Esta empresa ya tiene cuentas contables definidas. No puedo importar.\r\n"
                 "Pero si puedo exportar el catálogo para ser compartido en otros computadores\r\n\r\n"
                 "¿Desea exportar este catálogo de cuentas?",
                 icon::Question, button::SiNo, 2) == 1)
    wf_exportacion_archivo();
}

void w_cuentas_contables::wf_importacion_bdd() {
  const Text origen = open_window("ws_empresas_para_copiar_nomenclatura", empresa.id()).text;
  if (origen == "" || origen == empresa.id()) return;
  DataStore cuentas("dw_cuentas_contables");
  cuentas.set_transaction(conexionbd.of_bd());
  const int filas_recuperadas = cuentas.retrieve(origen);
  const Text mascara = f_mascara_cuenta_empresa(origen);
  // Covers a failed retrieval (negative), a company without accounts (0), and one without a mask,
  // whose codes couldn't be formatted. The message shows the number to tell these cases apart.
  if (filas_recuperadas <= 0 || mascara == "") {
    messagebox("No puedo importar cuentas de la empresa " + origen,
               "No encuentro cuentas en esa empresa (Código de retorno='" + Text(filas_recuperadas) + "')");
    return;
  }
  if (mascara != is_mascara && messagebox("Posible problema",
                                          "El formato de la cuenta de la empresa origen es " + mascara +
                                              " mientras que la destino es " + is_mascara +
                                              ".\r\n\r\nSi continúa se modificará el formato definido en la "
                                              "ficha de empresa de \"" +
                                              empresa.nombre() + "\" y se dejará con " + mascara,
                                          icon::StopSign, button::SiNo, 2) != 1)
    return;
  // Changes the mask only in this window. is_mascara_guardada keeps the old one, and
  // wf_despues_de_salvar() stores the new mask when it sees that they differ.
  wf_usar_mascara(mascara);
  wf_agregar_cuentas(cuentas);
}

// Unlike a copy from another company, a file can't change the company's mask: a chart with a
// different one is refused.
void w_cuentas_contables::wf_importacion_archivo() {
  const Text archivo =
      choose_file_to_open("Importar desde el archivo", tipo_de_archivo, nombre_de_archivo(empresa.id()));
  if (archivo == "") return;
  DataStore cuentas("d_importacion_de_nomenclaturas");
  cuentas.set_transaction(conexionbd.of_bd());
  const auto rechazar = [](const Fault& fallo) {
    messagebox("Error", "No puedo importar datos del archivo especificado\r\n\r\n" + fallo.text());
  };
  if (const Fault fallo = cuentas.import_xml(archivo.text())) return rechazar(fallo);
  // Must come before the comparisons below, because without a mask of the company there is nothing
  // to check the codes against.
  if (const Fault fallo = wf_revisar_formato()) return rechazar(fallo);
  // The first row speaks for the whole file. A file without a mask isn't refused here, since the
  // codes themselves are checked next.
  const Text mascara = coalesce(cuentas.get(1, "mascara"), "");
  if (mascara != "" && mascara != is_mascara) {
    messagebox("Error", "La carta de cuentas importada (" + mascara +
                            ") tiene formato diferente del formato definido para esta empresa (" +
                            is_mascara + ")");
    return;
  }
  // Checks all codes before the first row is added, so a bad code in the last row still leaves
  // dw_1 as it was.
  if (const Fault fallo = wf_revisar_codigos(cuentas)) return rechazar(fallo);
  wf_agregar_cuentas(cuentas);
}

// Codes from a file must meet the same rules as typed ones.
Fault w_cuentas_contables::wf_revisar_codigos(DataStore& cuentas) const {
  for (int fila = 1; fila <= cuentas.row_count(); ++fila) {
    const Text cuenta = coalesce(cuentas.get(fila, "cuenta"), "");
    if (!f_cuenta_contable_correcta(cuenta, is_mascara))
      return "La cuenta '" + cuenta + "' (" + Text(fila) + "ª del archivo) no tiene el formato " + is_mascara;
    // Use and level are derived again from the code and replace whatever the file says about them.
    wf_uso_y_nivel(cuentas, fila, cuenta);
  }
  return {};
}

void w_cuentas_contables::wf_agregar_cuentas(const DataStore& origen) {
  for (int i = 1; i <= origen.row_count(); ++i) {
    const int fila = dw_1.insert();
    // If the type isn't in this window's list, the classification is null and the type is dropped
    // as well. As the type is mandatory, the user then has to choose one.
    const Value tipo = origen.get(i, "idf_tipo_de_cuenta"), clasificacion = wf_clasificacion(tipo);
    // Each copy gets a key of its own, so it stays independent of the account it came from.
    dw_1.set(fila, "id_cuenta_contable", f_crea_llave());
    dw_1.set(fila, "idf_empresa", empresa.id());
    dw_1.set(fila, "idf_tipo_de_cuenta", clasificacion.is_null() ? Value() : tipo);
    dw_1.set(fila, "clasificacion", clasificacion);
    for (const char* campo : {"cuenta", "nombre", "descripcion", "es_cuenta_de_iva", "uso_de_la_cuenta",
                              "es_cuenta_de_isr", "cuenta_activa", "nivel_de_la_cuenta"})
      dw_1.set(fila, campo, origen.get(i, campo));
  }
  // Lets the save skip questions meant for typed accounts, such as the one about classes that
  // differ within a title. Retrieving or saving clears it again.
  ib_importadas = true;
  ir_a(dw_1.row_count());
  dw_1.take_focus();
}

void w_cuentas_contables::wf_exportacion_archivo() {
  // Takes over the field that is still being edited, so that the count below includes it.
  if (dw_1.accept() < 0) return;
  if (dw_1.modified_count() + dw_1.deleted_count() > 0) {
    messagebox("Error",
               "No puedo exportar un catálogo de cuentas si no ha grabado la información.\r\n\r\n"
               "Por favor grabe y repita el proceso");
    return;
  }
  const Text archivo =
      choose_file_to_save("Archivo de nomenclatura", nombre_de_archivo(empresa.id()), tipo_de_archivo);
  if (archivo == "") return;
  DataStore cuentas("d_importacion_de_nomenclaturas");
  cuentas.set_transaction(conexionbd.of_bd());
  // Reads the chart from the database and not from dw_1, which is why unsaved changes were refused
  // above: they would be missing from the file.
  const int filas = cuentas.retrieve(empresa.id());
  const Fault fallo = filas < 0 ? Fault(conexionbd.of_bd().sqlerrtext()) : cuentas.save_xml(archivo.text());
  if (fallo)
    messagebox(
        "Error",
        "Se ha generado un error y no ha sido posible guardar el catálogo de cuentas\r\n\r\n" + fallo.text());
  else
    messagebox("Confirmación", "Se han guardado " + Text(filas) + " cuentas en el archivo " + archivo);
}
