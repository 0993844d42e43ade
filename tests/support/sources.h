// Finds the program's sources, for tests that read them.
#pragma once

#include <QString>

QString source_path(const QString& name);  // of a file such as "tests/menus/menu.txt"
