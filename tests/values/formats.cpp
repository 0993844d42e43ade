// Display formats: every one in use, and the tricky values.
#include <gtest/gtest.h>

#include "runtime/values/format.h"
#include "runtime/values/functions.h"

namespace {

// Checks Format through tables in which each Case holds a format, a value and the text it must
// give. check applies them one by one and names the format and the value in a failure, since the
// line number is the same for a whole table. Values come from plain literals or from the helpers
// amount and moment, and null is a value like the others.
struct Case {
  const char* format;
  Value value;
  const char* shown;
};

Decimal amount(const char* text) { return Value(text).number(); }
Value moment(const char* text) { return Value(text).as(Value::Kind::DateTime); }

void check(const std::vector<Case>& cases) {
  for (const auto& [format, value, shown] : cases)
    EXPECT_EQ(Format(format).apply(value).toStdString(), shown)
        << "\"" << format << "\" of " << value.text().toStdString();
}

}  // namespace

// A 0 forces a digit and a # doesn't, but a zero still shows one: "#,###" gives "0" and "###.00"
// gives "0.00". Halves round away from zero, so 7.25 becomes 7.3. A percent sign multiplies first:
// 0.4567 is 45.67, shown as 45.7%. An empty format works like [general], with at most eight
// decimals here and no trailing zeros.
TEST(Formats, show_numbers) {
  check({
      {"##0", 7, "7"},
      {"##0.0", amount("7.25"), "7.3"},
      {"##,##0.0", amount("1234.5"), "1,234.5"},
      {"##0.00", amount("1234.5"), "1234.50"},
      {"0.00", amount("-0.5"), "-0.50"},
      {"0.0%", amount("0.4567"), "45.7%"},
      {"0.00%", amount("0.6"), "60.00%"},
      {"0.00%", 1, "100.00%"},
      {"#,##0", amount("999.5"), "1,000"},
      {"#,###", 2024, "2,024"},
      {"#,###", 999, "999"},
      {"#,###", 0, "0"},
      {"###,##0.000000", amount("7.8"), "7.800000"},
      {"###.00", 0, "0.00"},
      {"###.000000", amount("0.123456789"), "0.123457"},
      {"###,###.00", amount("1234567.891"), "1,234,567.89"},
      {"##,###,##0.00000000", amount("7.12345678"), "7.12345678"},
      {"##,###,###,##0.00", amount("-9223372036854775807.99"), "-9,223,372,036,854,775,807.99"},
      {"00", 5, "05"},
      {"000", 8364, "8364"},
      {"0000000000", 42, "0000000042"},
      {"##,###,##0.00", amount("-1234.5"), "-1,234.50"},
      {"##,###,##0.00", null, ""},
      {"[general]", amount("1000.50"), "1000.5"},
      {"[GENERAL]", Decimal(2) / 3, "0.66666667"},
      {"", Decimal(-2) / 3, "-0.66666667"},
      {R"(0\)", 5, R"(5\)"},
  });
}

// Sections stand for positive, negative, zero and null. The rounded value chooses: -0.004 becomes
// 0.00 and counts as zero, while -0.005 becomes -0.01 and stays negative. With two sections zero
// takes the first. A negative section shows no sign of its own, so -5 gives "5.00" unless the
// section writes a minus or parentheses.
TEST(Formats, choose_the_section_after_rounding) {
  const char* four = R"(##,###,###,##0.00\ \ ;(##,###,###,##0.00)\ ;0.00\ \ ;\ \ )";
  const char* coloured = "[blue]##,###,##0.00;[red]##,###,##0.00;0.00";
  check({
      {"##,###,##0.00", amount("-0.004"), "0.00"},
      {"##,###,##0.00", amount("-0.005"), "-0.01"},
      {R"(###,##0;\ ;\ )", amount("0.4"), " "},
      {R"(##,###,##0.00;\ )", 0, "0.00"},
      {R"(##,###,##0.00;\ )", -1, " "},
      {R"(##,###,##0.00;\ ;\ )", 5, "5.00"},
      {R"(##,###,##0.00;\ ;\ )", 0, " "},
      {R"(##,###,##0.00;\ ;\ )", -5, " "},
      {R"(##,###,##0.00;\ ;0.00)", 0, "0.00"},
      {R"(##,###,##0.00;\ ;0.00)", -5, " "},
      {R"(##,###,##0.00;\ ;0.00)", amount("-0.001"), "0.00"},
      {R"(\ ;##,###,##0.00;\ )", 5, " "},
      {R"(\ ;##,###,##0.00;\ )", -5, "5.00"},
      {R"(\ ;##,###,##0.00;\ )", 0, " "},
      {R"(##,###,##0.00;-##,###,##0.00;\ )", -5, "-5.00"},
      {R"(##,###,##0.00\ ;(##,###,##0.00))", 5, "5.00 "},
      {R"(##,###,##0.00\ ;(##,###,##0.00))", -5, "(5.00)"},
      {R"(##,###,##0.00\ ;(##,###,##0.00))", 0, "0.00 "},
      {R"(##,###,##0.00\ ;(##,###,##0.00);\ )", 0, " "},
      {R"(##,###,##0.00\ ;(##,###,##0.00);0.00\ )", 0, "0.00 "},
      {four, 5, "5.00  "},
      {four, -5, "(5.00) "},
      {four, 0, "0.00  "},
      {four, null, "  "},
      {coloured, -5, "5.00"},
  });
  // Blue is the highest of the three bytes, 255 * 65536 = 16711680, and red is the lowest. The
  // section for zero names no colour, so there is none.
  EXPECT_EQ(Format(coloured).colour(5), 16711680u);
  EXPECT_EQ(Format(coloured).colour(-5), 255u);
  EXPECT_EQ(Format(coloured).colour(0), std::nullopt);
}

// mm is the month, but after hh it is the minutes. With AM/PM the hours run to 12, so 14:32 is
// 2:32 PM and a date without a time is 12:00 AM. A single f gives the first digit of the fraction:
// "hhmmssf.fff" puts 1 after 05 and then .123.
TEST(Formats, show_dates_and_times) {
  const Value day = date(2024, 3, 5), instant = moment("18/12/2026 14:32:05.123");
  check({
      {"dd/mm", day, "05/03"},
      {"dd/mm/yy", day, "05/03/24"},
      {"dd/mm/yyyy", day, "05/03/2024"},
      {"mm/yy", day, "03/24"},
      {"mm/yyyy", day, "03/2024"},
      {"yy-mm", day, "24-03"},
      {"yyyy", day, "2024"},
      {"yyyy/mm", day, "2024/03"},
      {"[general]", day, "05/03/2024"},
      {"dd/mm/yyyy hh:mm", instant, "18/12/2026 14:32"},
      {"hh:mm", time("8:05"), "08:05"},
      {"m/d/yy h:mm AM/PM", instant, "12/18/26 2:32 PM"},
      {"m/d/yy h:mm AM/PM", day, "3/5/24 12:00 AM"},
      {"yymmdd", instant, "261218"},
      {"hhmm", instant, "1432"},
      {"hhmmssf.fff", instant, "1432051.123"},
      {"dd/mm/yyyy", null, ""},
  });
}

// Each @ takes one character: missing ones become spaces and surplus ones are dropped. Asterisks
// follow the length of the text, not of the format. A text that is no number passes through a
// number format unchanged.
TEST(Formats, show_texts) {
  check({
      {"@-@@-@@@", "101001", "1-01-001"},
      {"@-@@-@@@", "1010", "1-01-0  "},
      {"@-@@-@@@", "1010019", "1-01-001"},
      {"@-@@-@@@", null, ""},
      {"*********", "a", "*"},
      {"*********", "twelve chars", "************"},
      {"[general]", "como está", "como está"},
      {"##,##0.00", "sin número", "sin número"},
  });
}
