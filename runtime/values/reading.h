// Reads numbers, dates and times from text in the program's fixed forms, whatever the system's settings.
#pragma once

#include <QDateTime>
#include <QStringView>
#include <optional>

#include "runtime/values/decimal.h"

std::optional<Decimal> read_number(QStringView text);  // 1,234.50 or 1234.5; commas only where they belong
std::optional<QDate> read_date(QStringView text);      // d/m/yyyy, or d/m/yy from 1950 to 2049
// As people type it: 05012024, 050124, 5/1/2024 or 5-1-24. What is left out, as in 5/1 or 5, comes from
// `about`.
std::optional<QDate> read_date(QStringView text, QDate about);
std::optional<QTime> read_time(QStringView text);        // h:mm[:ss[.f]]
std::optional<QDateTime> read_moment(QStringView text);  // a date, then perhaps a time

// The plain form: no thousands mark, no trailing zeros.
QString write_number(const Decimal& number);

// What an unset date holds, and what a text without a date reads as.
inline constexpr QDate empty_date = QDate::fromJulianDay(2415021);  // 01/01/1900
