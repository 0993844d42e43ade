// The button bars of all windows, and how buttons look.
#include <QTest>

#include "common/messagebox.h"
#include "tests/driver/oficina.h"
#include "ui/base/vo_botones.h"

// A button triggers an event by name. If its window lacked that event, the button would do nothing.
TEST(Barras, cada_boton_tiene_su_evento) {
  Oficina oficina;
  int botones = 0;
  for (const auto& [clase, crear] : Windows::known().asKeyValueRange()) {
    const std::unique_ptr<Window> ventana(crear());
    for (vo_botones* barra : ventana->findChildren<vo_botones*>()) {
      trigger(*ventana, barra->objectName() + "_constructor");
      for (int i = 1; i <= 16; ++i) {
        if (barra->boton(i).isHidden()) continue;
        ++botones;
        EXPECT_TRUE(events::exists(*ventana, barra->evento(i)))
            << clase.folded().toStdString() << ": " << barra->evento(i).text().toStdString();
      }
    }
  }
  EXPECT_GT(botones, 50);
}

TEST(Barras, los_botones_sin_borde_lo_tienen_de_nuevo_al_activarse) {
  Oficina oficina;
  Window ventana(Window::Kind::Main, "Barra", 3100, 400);
  vo_botones barra(ventana, "uo_1", {0, 0, 3031, 168});
  barra.of_flatstyle(true);
  barra.of_activar_boton(3, "Help.png", "", "ue_ayuda", "Ayuda");
  EXPECT_TRUE(barra.boton(2).isFlat());
  EXPECT_FALSE(barra.boton(3).isFlat());
  barra.of_flatstyle(true);
  EXPECT_TRUE(barra.boton(3).isFlat());
}

// Only the button that Enter presses looks selected: the one with the focus, else the default one.
TEST(Botones, uno_solo_se_ve_elegido) {
  Oficina oficina;
  oficina.en_el_dialogo([](Ventana& pregunta) {
    const auto elegidos = [&] {
      QStringList textos;
      for (const auto* boton : pregunta->findChildren<QPushButton*>())
        if (boton->isVisible() && boton->isDefault()) textos << boton->text();
      return textos.join(' ');
    };
    pregunta->findChild<QPushButton*>("cb_si")->setFocus();
    EXPECT_EQ(elegidos(), "&Si");
    pregunta->findChild<QPushButton*>("cb_no")->setFocus();
    EXPECT_EQ(elegidos(), "&No");
    pregunta->findChild<QPushButton*>("cb_no")->clearFocus();
    EXPECT_EQ(elegidos(), "&Si");
    pregunta.pulsar("Si");
  });
  messagebox("Pregunta", "¿Seguro?", icon::Question, button::SiNo, 1);
}

// Alt+S answers at once, so text typed after it no longer goes to the question.
TEST(Botones, la_letra_de_acceso_contesta_de_inmediato) {
  Oficina oficina;
  oficina.en_el_dialogo([](Ventana& pregunta) {
    QTest::keyClick(pregunta->findChild<QPushButton*>("cb_no"), Qt::Key_S, Qt::AltModifier);
    EXPECT_FALSE(pregunta.abierta());
  });
  EXPECT_EQ(messagebox("Pregunta", "¿Seguro?", icon::Question, button::SiNo, 2), 1);
}

// Letters without Alt select the button that begins with them, and Enter presses it.
TEST(Botones, una_pregunta_entiende_lo_que_se_teclea_sin_mirar) {
  Oficina oficina;
  const struct {
    const char* tecleado;
    int propuesta, respuesta;
  } casos[] = {{"n", 1, 2}, {"s", 2, 1}, {"no", 1, 2}};
  for (const auto& [tecleado, propuesta, respuesta] : casos) {
    oficina.en_el_dialogo([&](Ventana& pregunta) { pregunta.teclear(tecleado).tecla(Key::Enter); });
    EXPECT_EQ(messagebox("Pregunta", "¿Seguro?", icon::Question, button::SiNo, propuesta), respuesta)
        << tecleado;
  }
}
