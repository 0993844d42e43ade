// All measures. Each takes the file with the large books and prints its lines.
#pragma once

#include <QString>

void measure_store(const QString& database);
void measure_pages(const QString& database);
void measure_windows(const QString& database);
