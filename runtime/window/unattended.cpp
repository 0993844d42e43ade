// Holds the functions that answer in place of the user.
#include "runtime/window/unattended.h"

Unattended& unattended() {
  static Unattended script;
  return script;
}
