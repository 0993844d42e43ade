// The program's pictures, by file name or stock name ("Retrieve!"), in upper or lower case.
#pragma once

#include <QIcon>

#include "runtime/values/name.h"

// Ignores a path before the name. Returns a null icon if there is no such picture.
QIcon picture_named(const Name& name);
bool has_picture(const Name& name);
