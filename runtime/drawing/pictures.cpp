// Pictures by name.
#include "runtime/drawing/pictures.h"

QIcon picture_named(const Name&) { return {}; }
bool has_picture(const Name&) { return false; }
