// Finds the program's sources, for tests that read them.
#pragma once

#include <QString>

QString source_path(const QString& name);  // `name` is a path such as "tests/menus/menu.txt"
