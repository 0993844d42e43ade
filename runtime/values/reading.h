// Reads numbers, dates and times from text in the program's fixed forms, whatever the system's settings.
#pragma once

#include <QDateTime>
#include <QStringView>
#include <optional>
#include <vector>

#include "runtime/values/decimal.h"

std::optional<Decimal> read_number(QStringView text);  // 1,234.50 or 1234.5; commas only for thousands
std::optional<QDate> read_date(QStringView text);      // d/m/yyyy, or d/m/yy from 1950 to 2049

inline QDate first_of_month(QDate date) { return {date.year(), date.month(), 1}; }
// How many months one date is after another, whatever their days: 1 from 31/01 to 01/02.
int months_between(QDate from, QDate to);

// Tells which date is meant if the user leaves out the year, or also the month.
struct DatesMeant {
  // For a user who looks back: "31/12" is the latest such date up to the end of `month`.
  static DatesMeant up_to(QDate month);
  // For a user who enters documents of a month: invoices may come many months late, but aren't dated more
  // than a month ahead. So in October, "15/3" is last March, and in December, "2/1" is next January.
  static DatesMeant near(QDate month) { return {month, up_to(month.addMonths(1)).last}; }
  // For the end of a range: "31/12" is the first such date from `beginning` on.
  static DatesMeant since(QDate beginning) { return {beginning, beginning.addYears(1).addDays(-1)}; }

  // Replaces the year of a date by the one that is meant if the user leaves it out.
  QDate in_its_year(QDate date) const {
    return date.addYears(year_of(date.month(), date.day()) - date.year());
  }
  int year_of(int month_of_year, int day) const;
  // A text that is typed into a list of months may fit several of them. Returns the index of the one that is
  // meant. "enero" fits all Januaries, so it is the latest one up to `last`. "2026" fits the months of a
  // single year, so it is the one nearest to `month`.
  std::size_t choose(const std::vector<QDate>& months) const;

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
