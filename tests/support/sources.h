// Where the program's sources stand, for tests that read them.
#pragma once

#include <QString>

QString source_path(const QString& name);  // "tests/menus/menu.txt"
