// What the user chooses in the print dialog reaches the report.
#include <QTemporaryDir>

#include "runtime/datawindow/printer.h"
#include "runtime/files/files.h"
#include "runtime/window/services.h"
#include "tests/driver/oficina.h"
#include "tests/support/file.h"
#include "tests/support/printer.h"
#include "ui/dialogs/w_dw_print_options.h"

namespace {

using Include = PrintProperties::Include;
using Orientation = PrintProperties::Orientation;

// The window that owns the report. Its DataWindow takes `*this` as parent, which works in the
// member's initializer because the Window base is built before it.
class w_libro : public Window {
  Q_OBJECT

 public:
  w_libro() : Window(Kind::Main, "Libro Diario", 4000, 2600) {}
  DataWindow dw_1{*this, "dw_1", "dwr_libro_diario", {0, 0, 3900, 2400}};
};

class Impresion : public testing::Test {
 protected:
  // Each call opens a new dialog on the same report, so what one dialog stores is what the next
  // one starts with.
  Ventana dialogo() { return oficina.abrir_con<w_dw_print_options>(&reporte); }
  const PrintProperties& elegido() const { return reporte.print_properties(); }

  // Members are built from top to bottom: the office exists before the window and outlives it, and
  // `reporte` can bind to `libro.dw_1` because `libro` comes first.
  Oficina oficina;
  w_libro libro;
  DataWindow& reporte = libro.dw_1;
};

}  // namespace

TEST_F(Impresion, enter_imprime_y_esc_no) {
  auto impreso = dialogo();
  // The typed 3 replaces the 1 in the field instead of being added to it, so the result isn't 13.
  impreso.teclear("3").tecla(Key::Enter);
  EXPECT_EQ(impreso.respuesta().number, 1);
  EXPECT_EQ(elegido().copies, 3);

  auto cancelado = dialogo();
  EXPECT_EQ(cancelado.texto("em_copies"), "3");
  cancelado.teclear("5").tecla(Key::Esc);
  EXPECT_EQ(cancelado.respuesta().number, -1);
  EXPECT_EQ(elegido().copies, 3);
  EXPECT_EQ(dialogo().cerrar().respuesta().number, 0);
}

TEST_F(Impresion, las_paginas_no_son_copias) {
  auto ventana = dialogo();
  // Three of these texts look like the start of a page range, and 1000 is one above the limit. The
  // field returns to 1 after each, so the next text starts from the same state.
  for (const char* paginas : {"2-", "2,", "2 ", "1000"}) {
    ventana.teclear(paginas);
    EXPECT_EQ(oficina.mensaje(), "Aquí va un número de 1 a 999.") << paginas;
    EXPECT_EQ(ventana.texto("em_copies"), "1");
  }
}

TEST_F(Impresion, sin_numero_quedan_las_copias_que_habia) {
  dialogo().teclear("3").tecla(Key::Enter);
  for (const char* sin_numero : {"", "0"}) {
    // Backspace leaves the field empty. Neither that nor 0 is a number of copies, so Enter keeps
    // the 3 stored before.
    dialogo().teclear("5").tecla(Key::Backspace).teclear(sin_numero).tecla(Key::Enter);
    EXPECT_EQ(elegido().copies, 3) << sin_numero;
  }
  dialogo().teclear("5").tecla(Key::Backspace).teclear("p", Qt::AltModifier);  // "Aplicar"
  EXPECT_EQ(elegido().copies, 3);
}

TEST_F(Impresion, lo_aplicado_vale_aunque_despues_se_cancele) {
  auto ventana = dialogo();
  ventana.pulsar("Paisaje").pulsar("Solo las siguientes:").escribir("sle_page_range", "1-3,5");
  // "Aplicar" writes the choices to the report at once, so "Cancelar" has nothing left to discard.
  ventana.pulsar("Aplicar").pulsar("Cancelar");
  EXPECT_EQ(elegido().orientation, Orientation::Landscape);
  EXPECT_EQ(elegido().range, "1-3,5");

  auto otra_vez = dialogo();
  EXPECT_EQ(otra_vez.texto("sle_page_range"), "1-3,5");
  EXPECT_TRUE(otra_vez->findChild<QWidget*>("sle_page_range")->isEnabled());
  otra_vez.pulsar("Actual");
  EXPECT_EQ(otra_vez.texto("sle_page_range"), "");
  otra_vez.pulsar("Imprimir");
  EXPECT_EQ(elegido().range, "1");
}

TEST_F(Impresion, la_pagina_actual_trae_todas_sus_hojas) {
  // At 7000 the object lies beyond the width of one sheet, so the current page takes two sheets
  // and its range becomes "1-2".
  reporte.object("t_5").set_x(7000);
  dialogo().pulsar("Actual").pulsar("Imprimir");
  EXPECT_EQ(elegido().range, "1-2");
}

TEST_F(Impresion, las_paginas_se_escriben_sin_buscar_su_campo) {
  auto ventana = dialogo();
  ventana.pulsar("Solo las siguientes:").pulsar("Imprimir");
  EXPECT_EQ(oficina.mensaje(), "Escriba las páginas que quiere imprimir, por ejemplo 1-3,5.");
  // After the message, typed text goes to the page range and not to the copies. "2,5-7" names no
  // page of this report, while "1,5-7" is accepted because page 1 exists.
  ventana.teclear("2,5-7").tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(), "El reporte no tiene páginas en el rango que se pidió.");
  ventana.teclear("1,5-7").tecla(Key::Enter);
  EXPECT_EQ(ventana.respuesta().number, 1);
  EXPECT_EQ(elegido().range, "1,5-7");
}

TEST_F(Impresion, un_clic_o_las_flechas_llevan_al_campo_de_las_paginas) {
  dialogo().escribir("sle_page_range", "1-1").tecla(Key::Enter);
  EXPECT_EQ(elegido().range, "1-1");
  EXPECT_EQ(elegido().copies, 1);

  dialogo().pulsar("Todas").tecla(Key::Down).tecla(Key::Down).teclear("1").tecla(Key::Enter);
  EXPECT_EQ(elegido().range, "1");
}

TEST_F(Impresion, empieza_con_la_impresora_de_la_configuracion) {
  const TestPrinter impresora;
  ASSERT_FALSE(set_default_printer("Oficina"));
  auto ventana = dialogo();
  EXPECT_EQ(ventana.texto("sle_printer"), "Oficina");
  ventana.pulsar("Imprimir");
  EXPECT_FALSE(reporte.print_report());
  EXPECT_TRUE(impresora.pdf.startsWith("%PDF"));
  // An empty name clears the setting, which could otherwise reach the tests that follow.
  EXPECT_FALSE(set_default_printer(""));
}

// Qt reports no errors when it prints a picture of a window, so the program must.
TEST_F(Impresion, de_una_ventana_que_la_impresora_no_acepta_se_sabe) {
  TestPrinter impresora;
  ASSERT_FALSE(set_default_printer("Oficina"));
  Window ventana(Window::Kind::Main, "", 400, 400);
  // The accepted picture comes first and leaves the PDF. The refused one comes second and leaves
  // the message.
  for (const bool no_acepta : {false, true}) {
    impresora.refuses = no_acepta;
    oficina.elegir("Oficina");
    print_picture(ventana);
  }
  EXPECT_TRUE(impresora.pdf.startsWith("%PDF"));
  EXPECT_EQ(oficina.mensaje(),
            "La impresora Oficina no aceptó el documento:\r\nserver-error-not-accepting-jobs");
  EXPECT_FALSE(set_default_printer(""));
}

TEST_F(Impresion, un_rango_que_no_se_entiende_se_corrige_en_el_dialogo) {
  auto ventana = dialogo();
  ventana.pulsar("Solo las siguientes:").escribir("sle_page_range", "3-1").pulsar("Imprimir");
  const Mensaje mensaje = oficina.mensaje();
  EXPECT_EQ(mensaje.titulo, "Error modificando la ventana");
  EXPECT_EQ(mensaje,
            "Error = El rango de páginas no es válido\r\n"
            "Command =  datawindow.print.page.range = '3-1'");
  // The steps below need an open dialog, so the test stops here if the bad range has closed it.
  ASSERT_TRUE(ventana.abierta());
  ventana.escribir("sle_page_range", "1").pulsar("Imprimir");
  EXPECT_EQ(ventana.respuesta().number, 1);
}

TEST_F(Impresion, en_archivo_escribe_un_pdf_con_el_nombre_elegido) {
  const QTemporaryDir carpeta;
  // The spaces and apostrophes must survive, although the dialog sets properties through commands
  // that put values in apostrophes.
  const QString archivo = carpeta.filePath("Libro 'de' mayo.pdf");
  auto ventana = dialogo();
  ventana.teclear("3").pulsar("Solo las siguientes:").escribir("sle_page_range", "1");
  // An empty name stands for a user who leaves the file dialog without choosing.
  oficina.elegir("");
  ventana.pulsar("En archivo").pulsar("Imprimir");
  EXPECT_TRUE(ventana.abierta());  // without a file name nothing is printed
  EXPECT_EQ(elegido().range, "");  // the page range isn't set yet, because the user may still cancel

  oficina.elegir(archivo);
  ventana.pulsar("Imprimir");
  EXPECT_EQ(ventana.respuesta().number, 1);
  EXPECT_FALSE(reporte.print_report());
  EXPECT_TRUE(content_of(archivo).startsWith("%PDF"));

  // Nothing of this job is kept: the next dialog shows 1 copy, and printing from it leaves neither
  // a file name nor a range.
  auto otra_vez = dialogo();
  EXPECT_EQ(otra_vez.texto("em_copies"), "1");
  otra_vez.pulsar("Imprimir");
  EXPECT_EQ(elegido().file + elegido().range, "");
}

#include "dialogos_de_impresion.moc"
