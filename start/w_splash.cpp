// Keeps the program's picture above all other windows, and closes it after six seconds.
#include "start/w_splash.h"

void w_splash::on_timer() {
  raise();
  if (++il_tiempo >= 6) close_window();
}
