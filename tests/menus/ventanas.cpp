// Opens every window of the program.
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"

// A window that needs a message, but gets none, closes itself.
TEST(Ventanas, se_abren_tambien_sin_mensaje) {
  for (const Name& clase : Windows::known().keys()) {
    SCOPED_TRACE(clase.folded().toStdString());
    Oficina oficina;
    unattended().at_window = [](Window&) { return false; };  // closes dialogs without an answer
    oficina.abrir(clase.folded().toUtf8());
  }
}
