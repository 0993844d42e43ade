// Holds the script that answers in the user's place.
#include "runtime/window/unattended.h"

Unattended& unattended() {
  static Unattended script;
  return script;
}
