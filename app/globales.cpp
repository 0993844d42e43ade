// The one global that only the compiler knows.
#include "app/globales.h"

#include <QLocale>

#include "runtime/values/functions.h"

const Text gs_compilacion =
    string(QLocale::c().toDateTime(QStringLiteral(__DATE__ " " __TIME__).simplified(), "MMM d yyyy HH:mm:ss"),
           "dd/mm/yyyy hh:mm");
