// Reads numbers, dates and times from text in the program's fixed forms, whatever the system's settings.
#pragma once

#include <QDateTime>
#include <QStringView>
#include <optional>

#include "runtime/values/decimal.h"

std::optional<Decimal> read_number(QStringView text);  // 1,234.50 or 1234.5; commas only where they belong
std::optional<QDate> read_date(QStringView text);      // d/m/yyyy, or d/m/yy from 1950 to 2049

// What somebody means who leaves out the year of a date, or also its month.
struct DatesMeant {
  // Who looks back means the latest one up to the end of a month.
  static DatesMeant up_to(QDate month);
  // Who enters means the nearest one to his month, of two as far the earlier one: in January "31/12" is past.
  static DatesMeant near(QDate month) { return {month, up_to(month.addMonths(5)).last}; }
  // In a field that shows an older date than these find he means one of its year.
  DatesMeant beside(QDate shown) const;
  // Who ends a range means the first one from its beginning on.
  static DatesMeant since(QDate beginning) { return {beginning, beginning.addYears(1).addDays(-1)}; }

  QDate month;  // of a day alone
  QDate last;   // with its month a day is the latest such one up to this day
};
// As people type it: 05012024, 050124, 5/1/2024, 5-1-24, 5/1 or 5.
std::optional<QDate> read_date(QStringView text, const DatesMeant& meant);
std::optional<QTime> read_time(QStringView text);        // h:mm[:ss[.f]]
std::optional<QDateTime> read_moment(QStringView text);  // a date, then perhaps a time

// The plain form: no thousands mark, no trailing zeros.
QString write_number(const Decimal& number);

// What an unset date holds, and what a text without a date reads as.
inline constexpr QDate empty_date = QDate::fromJulianDay(2415021);  // 01/01/1900
