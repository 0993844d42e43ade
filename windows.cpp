// The one file that knows every window.
#include "windows.h"

#include "common/messagebox.h"
#include "runtime/database/faults.h"
#include "runtime/drawing/fonts.h"
#include "runtime/window/keys.h"
#include "runtime/window/window.h"
#include "ui/dialogs/w_mb_padre.h"

void prepare_windows() {
  load_fonts();
  watch_keys();
  set_fault_reporter([](const Text& title, const Text& message) { messagebox(title, message); });

  Windows::add<w_mb_padre>();
}
