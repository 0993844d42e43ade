// The message box, and the user who answers it.
#include <QClipboard>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QScrollBar>
#include <QTest>

#include "common/messagebox.h"
#include "runtime/window/unread.h"
#include "tests/driver/oficina.h"
#include "ui/dialogs/w_mb_padre.h"

TEST(Mensajes, uno_se_lee_y_se_acepta) {
  Oficina oficina;
  EXPECT_EQ(messagebox("Error", "No hay conexión"), 1);
  const Mensaje mensaje = oficina.mensaje();
  EXPECT_EQ(mensaje.titulo, "Error");
  EXPECT_EQ(mensaje, "No hay conexión");
}

TEST(Mensajes, cada_boton_da_su_respuesta) {
  struct {
    button botones;
    const char* boton;
    // The number belongs to the button's meaning, not its position: "Cancelar" gives 3 even beside
    // "Ok" alone.
    int respuesta;
  } const casos[] = {
      {button::Ok, "Ok", 1},   {button::OkCancelar, "Ok", 1}, {button::OkCancelar, "Cancelar", 3},
      {button::SiNo, "Si", 1}, {button::SiNo, "No", 2},       {button::SiNoCancelar, "Cancelar", 3}};
  for (const auto& [botones, boton, respuesta] : casos) {
    Oficina oficina;
    // A box with only "Ok" needs no prepared answer and is recorded as a message. The others are
    // recorded as questions.
    if (botones != button::Ok) oficina.elegir(boton);
    EXPECT_EQ(messagebox("Por favor confirme", "¿Seguimos?", icon::Question, botones), respuesta) << boton;
    EXPECT_EQ(botones == button::Ok ? oficina.mensaje() : oficina.pregunta(), "¿Seguimos?");
  }
}

TEST(Mensajes, solo_los_botones_lo_cierran) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(
      str_parametros_mb{"Por favor confirme", "¿Borrar el asiento?", icon::Question, button::SiNo, 2});
  // Without a "Cancelar" button, closing the box has no answer to give, so it stays open. The last
  // argument, 2, makes "No" the button that Enter presses.
  EXPECT_TRUE(caja.cerrar().abierta());
  caja.tecla(Key::Enter);
  EXPECT_FALSE(caja.abierta());
  EXPECT_EQ(caja.respuesta().text, "2");
}

TEST(Mensajes, cerrarlo_es_cancelar) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(
      str_parametros_mb{"Por favor confirme", "¿Grabar el asiento?", icon::Question, button::SiNoCancelar});
  caja.cerrar();
  // Lets pending events run before the answer is read.
  esperar();
  EXPECT_EQ(caja.respuesta().text, "3");
}

TEST(Mensajes, tab_va_de_un_boton_al_otro) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(
      str_parametros_mb{"Por favor confirme", "¿Borrar el asiento?", icon::Question, button::SiNo, 2});
  // Tab goes from the second button round to the first, so Enter answers 1 instead of the proposed
  // 2.
  caja.tecla(Key::Tab).tecla(Key::Enter);
  EXPECT_EQ(caja.respuesta().text, "1");
}

TEST(Mensajes, una_letra_y_enter_contestan) {
  const struct {
    const char *tecleado, *respuesta;
  } casos[] = {{"n", "2"}, {"no", "2"}, {"nnn", "2"}, {"si", "1"}, {"c", "3"}};  // "nnn": a key held down
  Oficina oficina;
  for (const auto& [tecleado, respuesta] : casos) {
    auto caja = oficina.abrir_con<w_mb_padre>(
        str_parametros_mb{"Por favor confirme", "¿Grabar el asiento?", icon::Question, button::SiNoCancelar});
    // Letters only select a button, and Enter gives the answer. A new box for each case keeps one
    // selection from affecting the next.
    EXPECT_EQ(caja.teclear(tecleado).tecla(Key::Enter).respuesta().text, respuesta) << tecleado;
  }
}

// A user who types a text for a field isn't looking at the question that has opened. Neither the text nor the
// Enter after it may answer the question.
TEST(Mensajes, un_texto_que_era_para_un_campo_no_contesta_nada) {
  Oficina oficina;
  // Apart from the first, these texts begin with the letter of a button, such as the n of "nota".
  // The rest of the text, even the single space in "s ", shows that no answer was meant.
  for (const char* tecleado : {"12 avenida", "nota", "Si paga", "caja", "s "})
    for (const button botones : {button::Ok, button::SiNo}) {
      auto caja =
          oficina.abrir_con<w_mb_padre>(str_parametros_mb{"Aviso", "¿Seguimos?", icon::None, botones});
      // The box grows when it shows the notice that it ignores the keys, so the height before
      // typing is kept for comparison.
      const int alto = caja->height();
      EXPECT_TRUE(caja.teclear(tecleado).tecla(Key::Enter).teclear("s").tecla(Key::Enter).abierta())
          << tecleado;
      EXPECT_GT(caja->height(), alto) << "it says so";
      // With two buttons the first Esc only ends the ignoring, and the next one answers. With "Ok"
      // alone the first Esc already closes the box.
      EXPECT_EQ(caja.tecla(Key::Esc).abierta(), botones == button::SiNo);
      if (caja.abierta()) caja.tecla(Key::Esc);
    }
}

// Without Num Lock, a digit on the keypad arrives as an arrow key, which would select the other button.
TEST(Mensajes, una_cifra_sin_bloq_num_no_cambia_la_respuesta) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(
      str_parametros_mb{"Por favor confirme", "¿Borrar el asiento?", icon::Question, button::SiNo, 2});
  // Sent directly, because the keypad modifier is what tells this key from the ordinary arrow. Had
  // it counted, the answer at the end would be 1 and not 2.
  QTest::keyClick(caja->windowHandle(), Qt::Key_Left, Qt::KeypadModifier);
  EXPECT_TRUE(caja.tecla(Key::Enter).abierta());
  EXPECT_EQ(caja.tecla(Key::Esc).tecla(Key::Enter).respuesta().text, "2");
}

// While a question is open, the user presses Tab and types a text, both meant for a field. The question then
// ignores all keys until he presses Esc. This Esc answers nothing, and the question proposes its first button
// again.
TEST(Mensajes, un_texto_deja_la_pregunta_como_estaba) {
  Oficina oficina;
  // An empty text checks that Enter gives 1, although Tab had moved to "No". The n checks that
  // letters select again after Esc.
  for (const auto& [tecleado, respuesta] : {std::pair("", "1"), {"n", "2"}}) {
    auto caja = oficina.abrir_con<w_mb_padre>(
        str_parametros_mb{"Por favor confirme", "¿Desea salvar los cambios?", icon::Question, button::SiNo});
    const int alto = caja->height();
    caja.tecla(Key::Tab).teclear("nota").tecla(Key::Esc);
    EXPECT_EQ(caja->height(), alto);
    EXPECT_EQ(caja.teclear(tecleado).tecla(Key::Enter).respuesta().text, respuesta);
  }
}

TEST(Mensajes, una_letra_perdida_deja_la_respuesta_que_ya_estaba_elegida) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(
      str_parametros_mb{"Por favor confirme", "¿Borrar el asiento?", icon::Question, button::SiNo});
  caja.teclear("n");
  // The pause separates the x from the n before it. The n has already selected "No", so Esc takes
  // back only the stray x, and Enter answers 2.
  QTest::qWait(600);
  EXPECT_EQ(caja.teclear("x").tecla(Key::Esc).tecla(Key::Enter).respuesta().text, "2");
}

// The user couldn't foresee this question. The arrow keys that he presses right after it appears, and the
// Enter after them, were meant for something else, so they must not answer it.
TEST(Mensajes, quien_sigue_tecleando_no_contesta_una_pregunta_imprevista) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(
      str_parametros_mb{"Por favor confirme", "¿Desea agregarlo?", icon::Question, button::SiNo});
  caja->unread()->surprise();
  QElapsedTimer reloj;
  // Presses Right about every 50 ms for 600 ms, so there is no pause in the typing. An Enter
  // directly after it is ignored.
  for (reloj.start(); reloj.elapsed() < 600; caja.tecla(Key::Right)) QTest::qWait(50);
  EXPECT_TRUE(caja.tecla(Key::Enter).abierta());
  // After this pause Enter counts again. It answers 1, so the arrows haven't moved the selection.
  QTest::qWait(350);
  EXPECT_EQ(caja.tecla(Key::Enter).respuesta().text, "1");
}

TEST(Mensajes, esc_no_confirma_nada) {
  const struct {
    button botones;
    // With 0, Esc gives "Cancelar" if there is one, otherwise "No", otherwise "Ok". Another number
    // names the answer itself: 2 gives "No" although "Cancelar" exists.
    int de_escape;
    const char* respuesta;
  } casos[] = {{button::Ok, 0, "1"},
               {button::OkCancelar, 0, "3"},
               {button::SiNo, 0, "2"},
               {button::SiNoCancelar, 0, "3"},
               {button::SiNoCancelar, 2, "2"}};
  Oficina oficina;
  for (const auto& [botones, de_escape, respuesta] : casos) {
    auto caja = oficina.abrir_con<w_mb_padre>(
        str_parametros_mb{"Por favor confirme", "¿Seguimos?", icon::Question, botones, 1, de_escape});
    EXPECT_FALSE(caja.tecla(Key::Esc).abierta());
    EXPECT_EQ(caja.respuesta().text, respuesta);
  }
}

TEST(Mensajes, uno_largo_muestra_todas_sus_lineas) {
  Oficina oficina;
  const QString linea =
      "Una línea que es bastante más larga de lo que cabe a lo ancho de la caja de mensajes, de modo "
      "que continúa debajo.\r\n";
  auto corta = oficina.abrir_con<w_mb_padre>(str_parametros_mb{"Aviso", "Hecho"});
  auto larga = oficina.abrir_con<w_mb_padre>(str_parametros_mb{"Aviso", linea.repeated(12)});
  EXPECT_GT(larga->height(), corta->height());
  // The long box was opened over the short one, so it is closed first.
  larga.pulsar("Ok");
  corta.pulsar("Ok");
}

TEST(Mensajes, uno_mas_alto_que_la_pantalla_se_lee_sin_el_raton) {
  Oficina oficina;
  auto caja =
      oficina.abrir_con<w_mb_padre>(str_parametros_mb{"Nota", QString("Una línea\r\n").repeated(200)});
  const QScrollBar* barra = caja->findChild<DataWindow*>("dw_1")->verticalScrollBar();
  ASSERT_GT(barra->maximum(), 20);
  const struct {
    // `lugar` is the scroll position after the key. The keys build on each other: 1, 2, back to 1,
    // the end, then 0, where PageDown starts.
    int tecla, lugar;
  } casos[] = {{Key::Down, 1}, {Key::Down, 2}, {Key::Up, 1}, {Key::End, barra->maximum()}, {Key::Home, 0}};
  for (const auto& [tecla, lugar] : casos) {
    caja.tecla(tecla);
    EXPECT_EQ(barra->value(), lugar) << tecla;
  }
  caja.tecla(Key::PageDown);
  EXPECT_GT(barra->value(), 5);
  EXPECT_FALSE(caja.tecla(Key::Enter).abierta());
}

TEST(Mensajes, un_clic_selecciona_el_texto_con_sus_lineas) {
  Oficina oficina;
  auto caja = oficina.abrir_con<w_mb_padre>(str_parametros_mb{"Error", "Falta algo.\r\n\r\nLlame a soporte"});
  const int antes = caja->height();
  caja.clic("mensaje");
  caja->findChild<DataWindow*>("dw_1")->copy_to_clipboard();
  // The line breaks reach the clipboard as single newlines, and the empty line between the two
  // texts is kept.
  EXPECT_EQ(QGuiApplication::clipboard()->text(), "Falta algo.\n\nLlame a soporte");
  // Selecting text mustn't bring up the notice about ignored keys, which would make the box
  // higher.
  EXPECT_EQ(caja->height(), antes);
  caja.pulsar("Ok");
}
