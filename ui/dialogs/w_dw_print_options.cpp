// Shows the print properties of a report and writes the user's choices into them.
#include "ui/dialogs/w_dw_print_options.h"

#include "common/messagebox.h"
#include "runtime/datawindow/pages.h"
#include "runtime/datawindow/printer.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/services.h"

using Orientation = PrintProperties::Orientation;

w_dw_print_options::w_dw_print_options() : Window(Kind::Response, "Opciones de impresión", 1865, 1520) {
  cb_ok.set_default();
  cb_cancel.set_cancel();
  st_4.set_field(ddlb_range);
  st_print_file.set_lowered_border();
  gb_1.set_font(8, true);
  gb_2.set_font(8, true);
  for (QWidget* solo_para_leer : {&sle_printer, &sle_1}) solo_para_leer->setEnabled(false);
}

void w_dw_print_options::on_open() {
  const auto* reporte = message().as<DataWindow*>();
  if (!reporte) return void(close_window());
  idw_dw = *reporte;
  PrintProperties impresion = idw_dw->print_properties();
  impresion.scale = 100;
  idw_dw->set_print_properties(impresion);

  mostrar_impresora();
  rb_orientaciondefault.set_checked(impresion.orientation == Orientation::Printer);
  rb_orientacionpaisaje.set_checked(impresion.orientation == Orientation::Landscape);
  rb_orientacionretrato.set_checked(impresion.orientation == Orientation::Upright);
  ddlb_range.select(int(impresion.include) + 1);
  (impresion.range == "" ? rb_all : rb_pages).set_checked(true);
  sle_page_range.set_text(impresion.range);
  em_copies.set_value(impresion.copies);
  cbx_print_to_file.set_checked(impresion.file != "");
  wf_mostrar_archivo();
  st_print_file.set_text(impresion.file);
  em_copies.take_focus();  // in this field, Enter prints, even if the user has changed the number
}

// ---- printer and paper

void w_dw_print_options::cb_printer_clicked() {
  PrintProperties impresion = idw_dw->print_properties();
  if (choose_printer(impresion.printer)) idw_dw->set_print_properties(impresion);
  mostrar_impresora();
  wf_aplicar();
}

void w_dw_print_options::mostrar_impresora() {
  const Text elegida = idw_dw->print_properties().printer;
  const Text impresora = elegida == "" ? default_printer() : elegida;
  sle_printer.set_text(impresora == "" ? "No hay ninguna instalada" : impresora);
  sle_1_ue_recarga_papel();
}

// Shows the size of the paper. The user chooses only its orientation: the rest follows from the report's
// width.
void w_dw_print_options::sle_1_ue_recarga_papel() {
  const Pages paginas(*idw_dw, idw_dw->print_properties());
  const auto pulgadas = [](int unidades, int por_cien_pulgadas) {
    return string(round(Value(unidades) * 100 / por_cien_pulgadas, 1));
  };
  const Text papel = "Papel de " + pulgadas(paginas.sheet().width(), 43886) + " × " +
                     pulgadas(paginas.sheet().height(), 38400) + " pulgadas";
  const Text hojas = paginas.sheets() == 1 ? "" : ", " + Text(paginas.sheets()) + " hojas a lo ancho";
  sle_1.set_text(papel + hojas);
}

// ---- pages

// If the user chooses pages, moves the focus to the field for their numbers, but only after this event: if he
// has chosen the option with an arrow key, Qt is about to focus the option itself.
void w_dw_print_options::wf_page_range() {
  if (!rb_pages.is_checked()) return sle_page_range.set_text("");
  post(*this, [this] {
    sle_page_range.take_focus();
    sle_page_range.selectAll();
  });
}

// ---- PDF file

void w_dw_print_options::wf_mostrar_archivo() {
  const bool a_un_archivo = cbx_print_to_file.is_checked();
  st_pf.setVisible(a_un_archivo);
  st_print_file.setVisible(a_un_archivo);
  cb_file.setVisible(a_un_archivo);
  st_print_file.set_text("");
}

void w_dw_print_options::cb_file_clicked() {
  const Text archivo = choose_report_file("Print To File", idw_dw->print_properties().document_name,
                                          "PDF (*.PDF),*.pdf,Print (*.PRN),*.prn");
  if (archivo != "") st_print_file.set_text(archivo);
}

// ---- applying

bool w_dw_print_options::aplicar(int fila_de_la_pagina) {
  PrintProperties impresion = idw_dw->print_properties();
  const bool aceptado = leer_opciones(impresion, fila_de_la_pagina);
  idw_dw->set_print_properties(impresion);  // if a choice was refused, stores only those before it
  sle_1_ue_recarga_papel();
  return aceptado;
}

bool w_dw_print_options::leer_opciones(PrintProperties& impresion, int fila_de_la_pagina) {
  impresion.orientation = rb_orientaciondefault.is_checked()   ? Orientation::Printer
                          : rb_orientacionpaisaje.is_checked() ? Orientation::Landscape
                                                               : Orientation::Upright;
  impresion.include = PrintProperties::Include(ddlb_range.selected() - 1);

  const Pages paginas(*idw_dw, impresion);
  const int primera = paginas.first_sheet(paginas.page_of(fila_de_la_pagina));
  const Text actual =
      paginas.sheets() == 1 ? Text(primera) : Text(primera) + "-" + Text(primera + paginas.sheets() - 1);
  const Text rango = rb_current_page.is_checked() ? actual : sle_page_range.text();
  if (rb_pages.is_checked() && trim(rango) == "") {
    messagebox("Restricción del sistema", "Escriba las páginas que quiere imprimir, por ejemplo 1-3,5.");
    wf_page_range();
    return false;
  }
  PrintProperties con_rango = impresion;
  con_rango.range = rango;
  const auto elegidas = chosen_pages(con_rango, paginas.sheet_count());
  if (!elegidas) {
    messagebox("Error modificando la ventana",
               "Error = El rango de páginas no es válido\r\n"
               "Command =  datawindow.print.page.range = '" +
                   rango + "'");
    wf_page_range();
    return false;
  }
  if (elegidas->empty()) {
    messagebox("Restricción del sistema", no_chosen_page);
    wf_page_range();
    return false;
  }

  // Asks for the file before the range is stored. If the user cancels, the next print doesn't begin with this
  // range.
  if (cbx_print_to_file.is_checked() && st_print_file.text() == "") cb_file_clicked();
  if (cbx_print_to_file.is_checked() && st_print_file.text() == "") return false;
  impresion.range = rango;
  impresion.copies = em_copies.value();
  impresion.file = st_print_file.text();
  return true;
}

void w_dw_print_options::cb_ok_clicked() {
  if (aplicar(std::max(1, idw_dw->first_row_on_page()))) close_with(1);
}
