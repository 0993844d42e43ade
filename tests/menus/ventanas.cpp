// Every window that the program knows.
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"

// One that lacks what it should have been opened with closes itself.
TEST(Ventanas, se_abren_tambien_sin_mensaje) {
  for (const Name& clase : Windows::known().keys()) {
    SCOPED_TRACE(clase.folded().toStdString());
    Oficina oficina;
    unattended().at_window = [](Window&) { return false; };  // nobody answers
    oficina.abrir(clase.folded().toUtf8());
  }
}
