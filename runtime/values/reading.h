// Reads numbers, dates and times from text in the program's fixed forms, whatever the system's settings.
#pragma once

#include <QDateTime>
#include <QStringView>
#include <optional>

#include "runtime/values/decimal.h"

std::optional<Decimal> read_number(QStringView text);  // 1,234.50 or 1234.5; commas only for thousands
std::optional<QDate> read_date(QStringView text);      // d/m/yyyy, or d/m/yy from 1950 to 2049

// Tells which date is meant if the user leaves out the year, or also the month.
struct DatesMeant {
  // For a user who looks back: "31/12" is the latest such date up to the end of `month`.
  static DatesMeant up_to(QDate month);
  // For a user who enters data: the date nearest to his month; of two equally near ones, the earlier. So in
  // January, "31/12" is in the past.
  static DatesMeant near(QDate month) { return {month, up_to(month.addMonths(5)).last}; }
  // For a field that already shows a date. If the user types only a day, he means the month shown. If he
  // types a day and a month, he means the latest such date up to `last`. But if the date shown is a year or
  // more before `last`, he means the year shown.
  DatesMeant beside(QDate shown) const;
  // For the end of a range: "31/12" is the first such date from `beginning` on.
  static DatesMeant since(QDate beginning) { return {beginning, beginning.addYears(1).addDays(-1)}; }

  QDate month;  // if the user types only a day, he means this month
  // "31/12" is the latest such date up to `last`.
  QDate last;
};
// Reads a date as people type it: 05012024, 050124, 5/1/2024, 5-1-24, 5/1 or 5.
std::optional<QDate> read_date(QStringView text, const DatesMeant& meant);
std::optional<QTime> read_time(QStringView text);        // h:mm[:ss[.f]]
std::optional<QDateTime> read_moment(QStringView text);  // a date, then perhaps a time

// Plain: without thousands separators and trailing zeros.
QString write_number(const Decimal& number);

// The value of a date that isn't set, and of a text that is no date.
inline constexpr QDate empty_date = QDate::fromJulianDay(2415021);  // 01/01/1900
