// The button bars of all windows.
#include "tests/driver/oficina.h"
#include "ui/base/vo_botones.h"

// A button names its event; one that its window lacks would do nothing when it is pressed.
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
