// The program's pictures, by their file names or stock names ("Retrieve!"), whatever the letter case.
#pragma once

#include <QIcon>

#include "runtime/values/name.h"

// A path before the name is ignored; null when there is no such picture.
QIcon picture_named(const Name& name);
bool has_picture(const Name& name);
