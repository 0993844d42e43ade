// The only file that contains the path of the sources: a file with this path is compiled again in every copy
// of the program.
#include "tests/support/sources.h"

QString source_path(const QString& name) { return QString(SOURCES "/") + name; }
