// Values, their conversions, and exact numbers.
#include <gtest/gtest.h>

#include <map>

#include "runtime/values/fault.h"
#include "runtime/values/reading.h"
#include "runtime/values/value.h"

namespace {

// Checks how values compare, convert and read text, and how exact the decimals are. Tables pair an
// input with the text of its result, where "none" stands for a refusal. number reads its text with
// read_number and takes the result unchecked, so it may only be given texts that are numbers; the
// refusals are tested on read_number itself. Complete moments go through read_moment, and dates as
// people type them through read_date, with a DatesMeant that supplies what was left out.
Decimal number(const char* text) { return *read_number(QString(text)); }

}  // namespace

// Both == and != are false as soon as one side is null, even against another null, so one can't be
// replaced by the negation of the other. same_as is the comparison that always answers: it finds
// two nulls the same and keeps null apart from an empty text.
TEST(Values, compare_as_neither_with_null) {
  const Value five = 5;
  for (const Value& other : {Value(5), Value(), Value("x")}) {
    EXPECT_FALSE(null == other);
    EXPECT_FALSE(null != other);
    EXPECT_FALSE(other < null);
    EXPECT_FALSE(other >= null);
    EXPECT_TRUE((null + other).is_null());
    EXPECT_TRUE((other * null).is_null());
  }
  EXPECT_TRUE(five != 6 && five == 5 && 4 < five);
  // Against a number, a text counts by its numeric value, so "5.00" equals 5. Two texts compare by
  // their characters, with case.
  EXPECT_TRUE(Value("5.00") == five);
  EXPECT_TRUE(Value("a") != Value("A"));
  EXPECT_TRUE(null.same_as(Value()));
  EXPECT_FALSE(Value("").same_as(null));
}

// A map needs an order among its keys, which the comparison operators can't give for null. Here
// null and the empty text must be two keys: had they shared one, the 4 would have replaced the 3,
// and the sum below would be 5.
TEST(Values, null_is_a_key_of_its_own) {
  std::map<Text, int> places{{"101001", 1}, {"101002", 2}};
  EXPECT_EQ(places.find(null), places.end());
  places[null] = 3;
  places[""] = 4;
  EXPECT_EQ(places.size(), 4u);
  EXPECT_EQ(places[null] + places["101001"], 4);
}

TEST(Values, a_fault_without_its_reason_is_one_all_the_same) {
  EXPECT_FALSE(Fault() || Fault("") || Fault(QString()));
  // Joining null to a text gives null. A fault made from that must still count as one and have
  // some text to show, or the failure would pass for success.
  const Fault fault = "In use by " + null;
  EXPECT_TRUE(fault && fault.text() != "");
  EXPECT_TRUE(Fault("Title", null));
}

TEST(Values, keep_their_kind_in_typed_variables) {
  Text text;
  Number amount;
  Date day;
  EXPECT_EQ(text, "");
  EXPECT_EQ(amount, 0);
  EXPECT_EQ(day.text(), "01/01/1900");
  // Each assignment converts to the kind of the variable: the number turns into text without its
  // trailing zero, and "1,000.50" is read with its thousands comma.
  text = number("1000.50");
  amount = "1,000.50";
  // The day comes first. The year 49 means 2049, while 50 means 1950, as the moments further down
  // show.
  day = "5/3/49";
  EXPECT_EQ(text.text(), "1000.5");
  EXPECT_EQ(amount.text(), "1000.5");
  EXPECT_EQ(day.text(), "05/03/2049");
  // A typed variable can hold null, although it starts as zero, an empty text or 01/01/1900.
  amount = null;
  EXPECT_TRUE(amount.is_null());
  EXPECT_EQ(int(Value(number("-2.99"))), -2);
}

// Commas must form proper thousands: one to three digits first, not a lone 0, then groups of
// exactly three. So "1,234.50" is read, but "12,34", "1234,567" and "0,500" are refused instead of
// guessed at. Spaces may surround the number but not divide it.
TEST(Values, read_numbers_dates_and_times) {
  const std::pair<const char*, const char*> numbers[] = {
      {"1,234.50", "1234.5"}, {" -20450 ", "-20450"}, {"+.5", "0.5"},       {"5.", "5"},
      {"12,34", "none"},      {"1,2345", "none"},     {"1234,567", "none"}, {"0,500", "none"},
      {"1.5,000", "none"},    {",500", "none"},       {"", "none"},         {".", "none"},
      {"-", "none"},          {"1e5", "none"},        {"1 000", "none"},    {"--5", "none"},
  };
  for (const auto& [text, expected] : numbers) {
    const auto read = read_number(QString(text));
    EXPECT_EQ(read ? write_number(*read).toStdString() : "none", expected) << text;
  }
  const std::pair<const char*, const char*> moments[] = {
      {"5/3/2024", "05/03/2024 00:00:00"},
      {"31/12/50", "31/12/1950 00:00:00"},
      {"05/03/2024 8:05", "05/03/2024 08:05:00"},
      {"05/03/2024 14:32:05.5", "05/03/2024 14:32:05"},
      {"30/02/2024", "none"},
      {"2024/03/05", "none"},
      {"05/03/2024 25:00", "none"},
      {"05/03", "none"},
  };
  for (const auto& [text, expected] : moments) {
    const auto read = read_moment(QString(text));
    EXPECT_EQ(read ? Value(*read).text().toStdString() : "none", expected) << text;
  }
}

// Parts left out come from 20/05/2023: "5/1" gets the year 2023, and "5" gets the month as well.
// Without separators the digits go in pairs, so "3002" means 30 February and is refused. A time is
// refused here, though read_moment accepts it.
TEST(Values, read_dates_as_people_type_them) {
  const std::pair<const char*, const char*> cases[] = {
      {"05012024", "05/01/2024"},
      {"050124", "05/01/2024"},
      {"5-1-24", "05/01/2024"},
      {"5.1.2024", "05/01/2024"},
      {"5/1", "05/01/2023"},
      {"5/1/", "05/01/2023"},
      {"0501", "05/01/2023"},
      {"5", "05/05/2023"},
      {"3002", "none"},
      {"mayo", "none"},
      {"", "none"},
      {"5/1/2024 8:00", "none"},
  };
  for (const auto& [text, expected] : cases) {
    const auto read = read_date(QString(text), DatesMeant::near(QDate(2023, 5, 20)));
    EXPECT_EQ(read ? Value(*read).text().toStdString() : "none", expected) << text;
  }
}

// up_to takes the latest fitting date that isn't past the end of the given month, so "31/1" in
// January 2025 is still 2025. since takes the first one from its day on. near isn't simply the
// closest: in October 2024 "15/3" stays in 2024, but in December "2/1" moves on to 2025. 29/2 goes
// to a leap year, and a year that was typed is kept even beyond the limit.
TEST(Values, a_date_without_its_year_is_one_that_people_mean) {
  const auto to_enter = [](int year, int month) { return DatesMeant::near(QDate(year, month, 1)); };
  const auto up_to = [](int year, int month) { return DatesMeant::up_to(QDate(year, month, 1)); };
  // With the same day at both ends the limit is that day and not the end of its month: 20/1 stays
  // in 2025, and 21/1 falls back to 2024.
  const DatesMeant up_to_a_day{QDate(2025, 1, 20), QDate(2025, 1, 20)};
  const struct {
    DatesMeant meant;
    const char *typed, *date;
  } cases[] = {{to_enter(2025, 1), "31/12", "31/12/2024"},
               {to_enter(2024, 10), "15/3", "15/03/2024"},
               {to_enter(2024, 12), "2/1", "02/01/2025"},
               {to_enter(2024, 12), "1/2", "01/02/2024"},
               {up_to(2025, 1), "31/12", "31/12/2024"},
               {up_to(2025, 1), "31/1", "31/01/2025"},
               {up_to(2025, 6), "1/2", "01/02/2025"},
               {up_to(2025, 2), "29/2", "29/02/2024"},
               {up_to(2025, 1), "1/2/2025", "01/02/2025"},
               {up_to(2024, 12), "1/1", "01/01/2024"},
               {up_to(2024, 12), "15/12", "15/12/2024"},
               {up_to(2022, 5), "1/6", "01/06/2021"},
               {up_to(2022, 5), "3", "03/05/2022"},
               {up_to_a_day, "20/1", "20/01/2025"},
               {up_to_a_day, "21/1", "21/01/2024"},
               {DatesMeant::since(QDate(2025, 1, 1)), "31/12", "31/12/2025"},
               {DatesMeant::since(QDate(2024, 7, 1)), "30/6", "30/06/2025"},
               {DatesMeant::since(QDate(2024, 12, 1)), "31/12", "31/12/2024"},
               {DatesMeant::since(QDate(2024, 5, 15)), "15/5", "15/05/2024"},
               {DatesMeant::since(QDate(2024, 5, 15)), "14/5", "14/05/2025"},
               {DatesMeant::since(QDate(2023, 3, 1)), "29/2", "29/02/2024"}};
  // value_or turns a refusal into a failed comparison that names the typed text, where reading an
  // empty optional would be undefined.
  for (const auto& [meant, typed, date] : cases)
    EXPECT_EQ(Value(read_date(QString(typed), meant).value_or(QDate())).text(), date) << typed;
}

// Results keep 28 significant digits. The square of 99999999999999.99 ends in .0001, which would
// need 32 digits, so that fraction is dropped. Two thirds times 300 needs the rounding to come
// back to 200.
TEST(Decimals, are_exact) {
  const std::pair<Decimal, const char*> cases[] = {
      {number("0.1") + number("0.2"), "0.3"},
      {number("1.10") - number("1.1"), "0"},
      {number("112.00") / number("1.12"), "100"},
      {Decimal(1) / 3, "0.3333333333333333333333333333"},
      {(Decimal(2) / 3 * 300).rounded(2), "200"},
      {number("99999999999999.99") * number("99999999999999.99"), "9999999999999998000000000000"},
      {number("2.345").rounded(2), "2.35"},
      {number("-2.345").rounded(2), "-2.35"},
      {Decimal::scaled(123456, 2), "1234.56"},
  };
  for (const auto& [result, expected] : cases) EXPECT_EQ(write_number(result).toStdString(), expected);

  // Division by zero and overflow give an undefined decimal, which turns into null as a Value, so
  // callers meet a null and not an exception.
  EXPECT_FALSE((Decimal(1) / 0).is_defined());
  const Decimal huge = number("9999999999999999999999999999");
  EXPECT_FALSE((huge * huge).is_defined());
  EXPECT_TRUE(Value(huge * huge).is_null());
  // Brought to one scale, these two would need 56 digits, so the comparison must work without
  // that.
  EXPECT_LT(number("0.0000000000000000000000000001"), huge);

  std::int64_t units = 0;
  // The result counts units of the last place: 1234.565 is 123456.5 hundredths and rounds to
  // 123457. If the units don't fit into 64 bits, the answer is false.
  EXPECT_TRUE(number("1234.565").to_scale(2, units));
  EXPECT_EQ(units, 123457);
  EXPECT_FALSE(huge.to_scale(2, units));
}
