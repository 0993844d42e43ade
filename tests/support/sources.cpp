// Alone in knowing the folder: whatever else knew it would have to be compiled anew in each copy of the
// program.
#include "tests/support/sources.h"

QString source_path(const QString& name) { return QString(SOURCES "/") + name; }
