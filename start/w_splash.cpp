// Counts the seconds of the program's picture.
#include "start/w_splash.h"

void w_splash::on_timer() {
  raise();
  if (++il_tiempo >= 6) close_window();
}
