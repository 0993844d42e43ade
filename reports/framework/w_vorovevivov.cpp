// The filter builder.
#include "reports/framework/w_vorovevivov.h"

#include <QScrollBar>

#include "app/globales.h"
#include "common/messagebox.h"
#include "reports/framework/condiciones.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/select/ws_campos_vorove_vivov.h"

// Turns the conditions in dw_1 and the choice about marked rows in dw_2 into one filter, and sets
// it on the report's own DataWindow while the dialog stays open. The caller must pass that
// DataWindow in the message, because the buttons' methods reach the report through idw_reporte.
// Applying, restoring and removing a filter all end in filtrar(), which also records the result in
// i_puesto. On closing, i_puesto goes back to the report, which keeps it for its heading and its
// next retrieval.
w_vorovevivov::w_vorovevivov() : Window(Kind::Response, "RadeviVizad", 2784, 2072) {
  const Value amarillo_palido = rgb(246, 245, 178);
  for (StaticText* texto : {&st_original, &st_vorovevivov}) {
    texto->set_background(amarillo_palido);
    texto->set_lowered_border();
    texto->setWordWrap(true);
  }
  dw_1.set_colour(gl_fondo);
  dw_2.set_colour(gl_fondo);
  dw_2.insert();
}

void w_vorovevivov::uo_barra_botones_constructor() {
  uo_barra_botones.of_activar_boton(1, "Right.jpg", "", "ue_aplicar_filtro", "Aplicar el filtro");
  uo_barra_botones.of_activar_boton(2, "Revertir.jpg", "", "ue_filtro_original",
                                    "Restaurar el filtro original");
  uo_barra_botones.of_activar_boton(3, "FilterDelete.jpg", "", "ue_quitar_filtro", "Quitar el filtro");
  uo_barra_botones.of_activar_boton(4, "InsertRow.jpg", "", "ue_insertar_linea", "Agregar línea de filtro");
  uo_barra_botones.of_activar_boton(5, "deleterow.jpg", "", "ue_eliminar_linea", "Eliminar línea de filtro");
  uo_barra_botones.of_activar_boton(6, "Cancel.jpg", "", "ue_cerrar", "Cerrar (Esc)");
  uo_barra_botones.boton(6).set_cancel();
}

void w_vorovevivov::on_open() {
  const auto* reporte = message().as<DataWindow*>();
  if (!reporte) {
    close_window();
    return;
  }
  idw_reporte = *reporte;
  // Read once on opening, so that ue_filtro_original() can return to it after several filters have
  // been tried.
  is_filtrooriginal = idw_reporte->filter_text();
  st_original.set_text("Filtro original:[" + is_filtrooriginal + "]");
  listar_campos();
  dw_1.insert();
  dw_1.take_focus();
}

void w_vorovevivov::listar_campos() {
  DataStore& campos = dw_1.child("campo");
  for (const TitledField& campo : titled_fields(*idw_reporte)) {
    const int fila = campos.insert();
    campos.set(fila, "nombre", campo.object->name);
    campos.set(fila, "titulo", campo.title);
  }
  campos.sort();
}

void w_vorovevivov::ue_aplicar_filtro() {
  if (dw_1.accept() == -1 || dw_2.accept() == -1) return;
  const Filtro filtro = f_unir_condiciones(dw_1, *idw_reporte);
  if (filtro.fallo) {
    messagebox("Restricción del sistema", filtro.fallo.text());
    ir_a(filtro.fila, filtro.campo);
    return;
  }
  const Text marcador = dw_2.get(1, "marcador");
  const Text marcadas = marcador == "S" ? "IsSelected()" : marcador == "N" ? "(NOT IsSelected())" : "";
  const bool ambas = marcadas != "" && filtro.expresion != "";
  // Leaves out the marks but keeps the definition's own filter. w_ruzavoz_reporte::leer() sets
  // this version before it retrieves if the active filter tests IsSelected(), because marks belong
  // to the rows that are about to be replaced.
  const Text sin_marcas = f_ambos_filtros(idw_reporte->definition().filter.source(), filtro.expresion);
  filtrar(f_ambos_filtros(marcadas, sin_marcas),
          "VoroveVivov:[" + marcadas + (ambas ? " AND " : "") + filtro.expresion + "]",
          {(marcador == "S"   ? "líneas marcadas"
            : marcador == "N" ? "líneas sin marcar"
                              : "") +
               Text(ambas ? " y (" + filtro.en_palabras + ")" : Value(filtro.en_palabras)),
           {sin_marcas, filtro.en_palabras, {}}});
}

// If the report refuses the filter, i_puesto and the text shown stay as they were.
// ue_filtro_original() passes a FiltroPuesto without words, which w_ruzavoz_reporte::ue_filtrar()
// ignores, so the report goes on with the description it had before the dialog.
void w_vorovevivov::filtrar(const Text& filtro, const Text& mostrado, const FiltroPuesto& puesto) {
  if (!idw_reporte->set_filter(filtro.text())) {
    messagebox("Error", "El reporte no entiende este filtro. Revise las expresiones.");
    return;
  }
  idw_reporte->filter();
  idw_reporte->sort();
  idw_reporte->verticalScrollBar()->setValue(0);
  i_puesto = puesto;
  st_vorovevivov.set_text(mostrado);
}

void w_vorovevivov::ue_insertar_linea() {
  // With Shift, the new line goes in at the current row; otherwise 0 is passed, which for a
  // DataWindow means the end.
  ir_a(dw_1.insert(is_key_down(Key::ShiftKey) ? dw_1.row() : 0), "campo");
}

void w_vorovevivov::ir_a(int fila, const char* campo) {
  dw_1.set_row(fila);
  dw_1.set_column(campo);
  dw_1.take_focus();
}

void w_vorovevivov::ue_eliminar_linea() {
  if (dw_1.row() > 0) dw_1.remove();
}

void w_vorovevivov::dw_1_buttonclicked(int row, Text button) {
  if (button != "b_1") return;
  dw_1.set_row(row);
  const Text valor =
      open_window<ws_campos_vorove_vivov>(str_parametros_vorovevivov_ws{idw_reporte, &dw_1}).text;
  // An empty or null answer leaves the value already in the line.
  if (valor != "" && !valor.is_null()) dw_1.set(row, "filtro", valor);
}
