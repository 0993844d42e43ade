// The program's own message box.
#include "common/messagebox.h"

#include "runtime/window/window.h"

int messagebox(const Text& titulo, const Text& mensaje, icon simbolo, button botones, int predeterminado,
               int de_escape) {
  return open_window("w_mb_padre",
                     str_parametros_mb{titulo, mensaje, simbolo, botones, predeterminado, de_escape})
      .text;
}
