// The only file with the path of the sources, because ccache can't reuse it in another folder.
#include "tests/support/sources.h"

QString source_path(const QString& name) { return QString(SOURCES "/") + name; }
