// What the user calls the rows of each table, where they forbid that others are deleted.
#pragma once

#include <QString>
#include <map>

std::map<QString, QString> nombres_de_tablas();
