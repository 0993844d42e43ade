// The small dialogs: options, colours, the calculator, the button bar, and what there is to read about the
// program.
#include <QCoreApplication>

#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"
#include "ui/dialogs/w_a_ruzavoz_about.h"
#include "ui/dialogs/w_a_ruzavoz_toolbars.h"
#include "ui/dialogs/w_ayuda_rapida_teclas.h"
#include "ui/dialogs/w_calculadora_facturas_especiales.h"
#include "ui/dialogs/w_colour_picker.h"
#include "ui/dialogs/w_mas_o_menos.h"
#include "ui/dialogs/w_mensaje_por_lineas.h"

// ---- options

TEST(Opciones, se_eligen_con_el_teclado_numerico_y_con_espacio) {
  const char* const textos[] = {"Bienes", "Servicios", "Combustibles", "Otros"};
  // Each case gives the number of options, the one selected at first, the keys, and then the large
  // text and the answer. Minus, plus, times and divide select options 1 to 4, and a sign without
  // an option is ignored: with two options, times and divide leave the first one selected. Space
  // goes on to the next and from the last to the first. A default of 0 or 5 becomes 1, but 3 of 2
  // stays, without a text, until a key is pressed.
  const struct {
    int opciones, predeterminada;
    std::vector<int> teclas;
    const char *grande, *respuesta;
  } casos[] = {
      {2, 2, {}, "Servicios", "2"},
      {2, 0, {}, "Bienes", "1"},
      {2, 5, {}, "Bienes", "1"},
      {2, 3, {}, "", "3"},
      {2, 3, {Key::Space}, "Bienes", "1"},
      {2, 2, {Key::Space}, "Bienes", "1"},
      {2, 1, {Key::Multiply, Key::Divide}, "Bienes", "1"},
      {2, 2, {Key::Subtract}, "Bienes", "1"},
      {3, 1, {Key::Multiply, Key::Divide}, "Combustibles", "3"},
      {3, 1, {Key::Space}, "Servicios", "2"},
      {3, 3, {Key::Space}, "Bienes", "1"},
      {4, 1, {Key::Add, Key::Divide}, "Otros", "4"},
      {4, 4, {Key::Space, Key::Add}, "Servicios", "2"},
      {4, 2, {'1', '3', Key::Esc}, "Servicios", "2"},
  };
  Oficina oficina;
  for (const auto& [opciones, predeterminada, teclas, grande, respuesta] : casos) {
    // Numbers beyond the count get an empty text, which is how the dialog learns that there are
    // fewer options. The count is copied into `n`, because before C++20 a lambda can't capture a
    // structured binding.
    const auto opcion = [&, n = opciones](int numero) { return numero <= n ? textos[numero - 1] : ""; };
    auto dialogo = oficina.abrir_con<w_mas_o_menos>(structdef_parametros_mas_menos{
        "Reportar el total en la columna", opcion(1), opcion(2), opcion(3), opcion(4), predeterminada});
    for (const int tecla : teclas) dialogo.tecla(tecla);
    // The large text follows each key at once. Enter, below, only confirms what is already shown.
    EXPECT_EQ(dialogo.celda("texto_visible"), grande);
    dialogo.tecla(Key::Enter);
    EXPECT_EQ(dialogo.respuesta().text, respuesta) << opciones << " options, at first " << predeterminada;
  }

  // The signs of the main keyboard do the same as those of the keypad.
  auto dialogo = oficina.abrir_con<w_mas_o_menos>(structdef_parametros_mas_menos{
      "Reportar el total en la columna", textos[0], textos[1], textos[2], "", 1});
  EXPECT_EQ(dialogo.teclear("+").celda("texto_visible"), "Servicios");
  EXPECT_EQ(dialogo.teclear("*").celda("texto_visible"), "Combustibles");
  EXPECT_EQ(dialogo.teclear("-").celda("texto_visible"), "Bienes");
  // Option 1 was selected by the minus before, so the space leads to option 2.
  EXPECT_EQ(dialogo.teclear(" ").celda("texto_visible"), "Servicios");
}

TEST(Opciones, un_clic_contesta) {
  Oficina oficina;
  for (const char* objeto : {"tecla3", "texto3"}) {
    auto dialogo = oficina.abrir_con<w_mas_o_menos>(structdef_parametros_mas_menos{
        "Reportar el total en la columna", "Bienes", "Servicios", "Combustibles"});
    // The title and the large text are no answers, so the dialog survives both clicks. A click on
    // the key or the text of an option closes it without Enter, which is why each pass opens a new
    // one.
    EXPECT_TRUE(dialogo.clic("titulo").clic("texto_visible").abierta());
    EXPECT_EQ(dialogo.clic(objeto).respuesta().text, "3") << objeto;
  }
}

// The Enter that ended the last field is still pressed when the question appears.
TEST(Opciones, un_enter_que_sigue_apretado_no_contesta) {
  Oficina oficina;
  auto dialogo = oficina.abrir_con<w_mas_o_menos>(
      structdef_parametros_mas_menos{"El documento ya existe", "Ingresarlo", "Cancelar", "", "", 2});
  // The last argument marks the event as a repetition of a key held down. The Enter sent by
  // tecla() further below is a fresh one, and it does answer.
  QKeyEvent sigue(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
  QCoreApplication::sendEvent(dialogo->focusWidget(), &sigue);
  EXPECT_TRUE(dialogo.abierta());
  dialogo.tecla(Key::Enter);
  EXPECT_FALSE(dialogo.abierta());
}

TEST(Opciones, no_contesta_quien_sigue_con_el_documento) {
  Oficina oficina;
  auto dialogo = oficina.abrir_con<w_mas_o_menos>(
      structdef_parametros_mas_menos{"El documento ya existe", "Ingresarlo", "Cancelar", "", "", 2});
  // Whatever the typed text does to the dialog, Esc has to bring back this height.
  const int alto = dialogo->height();
  // This Enter belongs to the text of someone who hasn't noticed the question. It must not choose
  // the default. After Esc, Enter answers again.
  dialogo.teclear("Venta").tecla(Key::Enter);
  ASSERT_TRUE(dialogo.abierta());
  dialogo.tecla(Key::Esc);
  EXPECT_EQ(dialogo->height(), alto);
  dialogo.tecla(Key::Enter);
  EXPECT_FALSE(dialogo.abierta());
}

// ---- colours

TEST(Colores, el_que_llega_se_devuelve_igual_y_un_clic_toma_otro) {
  // A colour is one number, red + 256 * green + 65536 * blue: 160 + 256 * 255 + 65536 * 255 is
  // 16777120. Leading zeros vanish, and a text that is no number counts as 0. Numbers outside this
  // range, such as 67108864 for the button face, must come back unchanged.
  const struct {
    const char *inicial, *celda, *respuesta;
  } casos[] = {
      {"00255", nullptr, "255"},          {"12345678", nullptr, "12345678"},
      {"ninguno", nullptr, "0"},          {"67108864", nullptr, "67108864"},
      {"0", "st_4", "16711935"},          {"0", "t_1", "10526880"},
      {"0", "t_16", "16777120"},  // RGB 160, 255, 255
      {"0", "t_65", "2105376"},           {"0", "t_128", "8421504"},
      {"0", "st_buttonface", "67108864"}, {"0", "st_desktopbackground", "-2147483648"},
  };
  Oficina oficina;
  for (const auto& [inicial, celda, respuesta] : casos) {
    auto dialogo = oficina.abrir_con<w_colour_picker>(inicial);
    // Without a cell, Enter alone has to return the colour that came in.
    if (celda) dialogo.clic(celda);
    dialogo.tecla(Key::Enter);
    // The null pointer is replaced because it must not be written to a stream.
    EXPECT_EQ(dialogo.respuesta().text, respuesta) << inicial << ' ' << (celda ? celda : "");
  }
}

TEST(Colores, uno_propio_se_mezcla_con_numeros_y_barras) {
  Oficina oficina;
  auto dialogo = oficina.abrir_con<w_colour_picker>("16777215");
  // Each Tab leads to the next part: red 78, green 97, and blue 999, which is refused.
  dialogo.tecla(Key::Tab).teclear("78").tecla(Key::Tab).teclear("97").tecla(Key::Tab).teclear("999");
  EXPECT_EQ(oficina.mensaje(), "Aquí va un número de 0 a 255.");
  // The new digits replace the refused number. The bar for blue, checked below, stands at 99.
  dialogo.teclear("99");
  // The three bars share one name, so they are told apart by their order: red, green, blue.
  const QList<ScrollBar*> barras = dialogo->findChildren<ScrollBar*>("hsb");
  EXPECT_EQ(barras[0]->position(), 78);
  EXPECT_EQ(barras[2]->position(), 99);
  // From 78 the steps would lead past 255, and the bar stops there. One small step back takes blue
  // from 99 to 98.
  for (int i = 0; i < 11; ++i) barras[0]->triggerAction(QAbstractSlider::SliderPageStepAdd);
  barras[2]->triggerAction(QAbstractSlider::SliderSingleStepSub);
  // This is a drag with the mouse: the slider is held down, moved to 40 and released.
  barras[1]->setSliderDown(true);
  barras[1]->setSliderPosition(40);
  barras[1]->setSliderDown(false);
  dialogo.tecla(Key::Enter);
  EXPECT_EQ(dialogo.respuesta().text, Text(rgb(255, 40, 98)));
}

// The arrows start at the first cell, which is black, and Right leads to white. At the edges Left
// and Up stay within the palette.
TEST(Colores, las_flechas_recorren_la_paleta) {
  const struct {
    std::vector<int> teclas;
    const char* respuesta;
  } casos[] = {{{Key::Right}, "16777215"},
               {{Key::Left}, "0"},
               {{Key::Right, Key::Down}, "12624032"},  // RGB 160, 160, 192
               {{Key::Down, Key::Up, Key::Up}, "0"}};
  Oficina oficina;
  for (const auto& [teclas, respuesta] : casos) {
    // None of the cells reached has the colour 5, so an answer of 0 shows that the arrow took the
    // first cell, and not that nothing happened.
    auto dialogo = oficina.abrir_con<w_colour_picker>("5");
    for (const int tecla : teclas) dialogo.tecla(tecla);
    dialogo.tecla(Key::Enter);
    EXPECT_EQ(dialogo.respuesta().text, respuesta);
  }
}

TEST(Colores, doble_clic_acepta_y_esc_deja_todo_igual) {
  Oficina oficina;
  auto aceptado = oficina.abrir_con<w_colour_picker>("0");
  // The double click closes the dialog with the cell's colour, without Enter. In the second dialog
  // the same cell is clicked, but Esc gives the choice up.
  aceptado.clic("st_3").doble_clic("st_3");
  EXPECT_EQ(aceptado.respuesta().text, "255");
  auto cancelado = oficina.abrir_con<w_colour_picker>("0");
  cancelado.clic("st_3").tecla(Key::Esc);
  EXPECT_FALSE(cancelado.abierta());
  EXPECT_EQ(cancelado.respuesta().text, "");
}

// ---- the calculator

TEST(CalculadoraFE, calcula_mientras_se_escribe) {
  // The net value is the total divided by 1 - isr * renta. In the second case that is 2000 / (1 -
  // 0.06 * 0.20) = 2024.29, with 242.91 of VAT. The invoice adds the rounded amounts, 2267.20,
  // where the exact product would round to 2267.21. In the last two cases the divisor is 0 and -1,
  // and the results stay blank.
  const struct {
    const char *total, *isr, *renta, *iva;
    const char *neto, *retener_isr, *retener_iva, *factura, *factor, *concepto;
  } casos[] = {
      {"1000", "6", "100", "12", "1,063.83", "63.83", "127.66", "1,191.49", "1.19148936", "(Desconocido)"},
      {"2000", "6", "20", "12", "2,024.29", "24.29", "242.91", "2,267.20", "1.13360324",
       "(Concepto asociado a servicios)"},
      {"500", "0", "10", "12", "500.00", "0.00", "60.00", "560.00", "1.12", "(Concepto asociado a bienes)"},
      {"1000", "100", "100", "12", "", "", "", "", "", ""},
      {"1000", "100", "200", "12", "", "", "", "", "", ""},
  };
  Oficina oficina;
  auto ventana = oficina.abrir<w_calculadora_facturas_especiales>();
  EXPECT_EQ(ventana.celda("valor_factura"), "0.00");
  for (const auto& caso : casos) {
    // The rates come before the total, so that the loop below sees the results while the total is
    // still being typed.
    ventana.escribir("isr", caso.isr).escribir("renta_presunta", caso.renta).escribir("iva", caso.iva);
    ventana.escribir("total_sin_isr", caso.total);  // the cursor stays in this field
    const std::pair<const char*, const char*> resultados[] = {
        {"valor_neto", caso.neto},       {"retener_isr", caso.retener_isr}, {"compute_2", caso.retener_iva},
        {"valor_factura", caso.factura}, {"factor", caso.factor},           {"compute_1", caso.concepto}};
    for (const auto& [campo, esperado] : resultados)
      EXPECT_EQ(ventana.celda(campo), esperado) << campo << " of " << caso.total << " at " << caso.renta;
  }
  // Enter accepts a typed amount, and the next one replaces it. Enter alone leads to the tax rates.
  ventana.llenar({"", "250", "500", "", "6", "100", "12", "750"});
  EXPECT_EQ(ventana.celda("isr") + " " + ventana.celda("total_sin_isr"), "6 750.00");
  ventana.teclear("1250000");
  EXPECT_EQ(ventana.celda("valor_factura"), "") << "more than the field holds";
  // The first Esc only takes back the amount that is too long, and the results return. The second
  // one closes the window.
  EXPECT_NE(ventana.tecla(Key::Esc).celda("valor_factura"), "");
  EXPECT_FALSE(ventana.tecla(Key::Esc).abierta());
}

// ---- the button bar

TEST(BarraDeBotones, cada_eleccion_vale_enseguida) {
  Oficina oficina;
  Frame marco("Contabilidad", 4000, 2400, {});
  marco.show();
  // The dialog works on the frame that this global points to, so it is set before the dialog
  // opens. The frame is local to the test, and the pointer has to be cleared at the end, or it
  // would outlive the frame.
  gw_ventanaprincipal = &marco;
  auto dialogo = oficina.abrir<w_a_ruzavoz_toolbars>();

  dialogo.pulsar("Izquierda");
  EXPECT_EQ(marco.bar_place(), Frame::BarPlace::Left);
  dialogo.pulsar("Esconder");
  EXPECT_FALSE(marco.is_bar_shown());
  // Enter presses the same button again, which shows the bar that it has just hidden. Its text
  // then offers to hide it once more.
  dialogo.tecla(Key::Enter);
  EXPECT_TRUE(marco.is_bar_shown());
  EXPECT_EQ(dialogo.texto("cb_visible"), "Esconder");
  dialogo.pulsar("Mostrar Texto");
  EXPECT_FALSE(ButtonBar::shows_texts());
  EXPECT_FALSE(dialogo.tecla(Key::Esc).abierta());

  auto otra_vez = oficina.abrir<w_a_ruzavoz_toolbars>();
  // The button switches the texts on again. The setting belongs to all bars and not to the frame,
  // so it would otherwise carry over into later tests.
  otra_vez.pulsar("Mostrar Texto").pulsar("Terminar");
  EXPECT_TRUE(ButtonBar::shows_texts());
  EXPECT_EQ(marco.bar_place(), Frame::BarPlace::Left);

  // The place is changed behind the dialog's back, and the next dialog has to start from it: Down
  // leads from right to bottom.
  marco.set_bar_place(Frame::BarPlace::Right);
  oficina.abrir<w_a_ruzavoz_toolbars>().tecla(Key::Down);  // selects the next place for the buttons
  EXPECT_EQ(marco.bar_place(), Frame::BarPlace::Bottom);
  gw_ventanaprincipal = nullptr;
}

// ---- about the program

TEST(AcercaDe, dice_la_version_y_se_cierra_con_cualquier_tecla_de_cerrar) {
  Oficina oficina;
  // Either key closes the window, so each one gets a new window.
  for (const int tecla : {Key::Enter, Key::Esc}) {
    auto acerca = oficina.abrir<w_a_ruzavoz_about>();
    EXPECT_EQ(acerca.texto("st_version"), "Versión 2.13.0119");
    EXPECT_EQ(Text(acerca.texto("st_compilado")), "Compilado " + gs_compilacion);
    EXPECT_FALSE(acerca.tecla(tecla).abierta());
  }
}

TEST(AcercaDe, el_historial_empieza_por_la_version_mas_nueva) {
  Oficina oficina;
  auto historial = oficina.abrir<w_historia_de_versiones>();
  // The checks below read up to row 7, so the test stops here if the count is wrong.
  ASSERT_EQ(historial.filas(), 7);
  EXPECT_EQ(historial.celda("descripcion", 1),
            "Permitir eliminar detalles contables aunque no sean de la misma sesión");
  // The last two rows show the order at the old end of the list: 10.02.02a stands before
  // 10.01.31a.
  EXPECT_EQ(historial.celda("version", 6), "10.02.02a");
  EXPECT_EQ(historial.celda("version", 7), "10.01.31a");
}

TEST(AcercaDe, la_consulta_de_teclas_se_abre_una_sola_vez) {
  Oficina oficina;
  // The second pass opens the list after it has been closed. It must have 9 rows again, and not 18
  // from being filled twice.
  for (int i = 0; i < 2; ++i) {
    auto teclas = oficina.abrir<w_ayuda_rapida_teclas>();
    EXPECT_EQ(teclas.filas(), 9);
    EXPECT_EQ(teclas.celda("tecla", 5), "Shift-F7");
    EXPECT_FALSE(teclas.tecla(Key::Esc).abierta());
  }
}
