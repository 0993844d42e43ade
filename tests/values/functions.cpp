// The functions that code and expressions share, with patterns, masks and the database's character set.
#include "runtime/values/functions.h"

#include <gtest/gtest.h>

#include "runtime/values/ansi.h"
#include "runtime/values/mask.h"

namespace {

// Returns the text of a value, or "null". Equal values have the same text.
std::string shown(const Value& value) { return value.is_null() ? "null" : value.text().toStdString(); }

}  // namespace

// Positions count from 1, and pos gives 0 when nothing is found. Lengths and starts out of range
// give an empty text, not an error. A null argument makes the result null, except for the format
// of string, where null means no format.
TEST(Functions, change_texts) {
  const std::vector<std::pair<Value, const char*>> cases = {
      {upper("año nuevo, ñu"), "AÑO NUEVO, ÑU"},
      {lower("ÁRBOL"), "árbol"},
      {wordcap("COMERCIAL ÉXITO, s.a. 3ª o'neil"), "Comercial Éxito, S.A. 3ª O'Neil"},
      {left("cuenta", 3), "cue"},
      {left("cuenta", -1), ""},
      {right("cuenta", 2), "ta"},
      {mid("cuenta", 3), "enta"},
      {mid("cuenta", 3, 2), "en"},
      {mid("cuenta", 9), ""},
      {trim("  a b "), "a b"},
      {righttrim("  a b "), "  a b"},
      {fill("ab", 5), "ababa"},
      {fill(" ", 0), ""},
      {fill("", 5), ""},
      {space(-1), ""},
      {replace("1-01-001", "-", ""), "101001"},
      {replace("abc", "", "x"), "abc"},
      {pos("a b", " "), "2"},
      {pos("ab", " "), "0"},
      {len("ñandú"), "5"},
      {string(Value("4.00").number()), "4"},
      {string(5, null), "5"},
      {string("101001", "@-@@-@@@"), "1-01-001"},
      {upper(null), "null"},
      {left("a", null), "null"},
      {fill(null, 3), "null"},
      {string(null, "0.00"), "null"},
  };
  for (const auto& [result, expected] : cases) EXPECT_EQ(shown(result), expected);
}

// Rounding takes halves away from zero and accepts negative places, so 1250 to -2 places is 1300.
// mod keeps the sign of the dividend and is null for a divisor of zero. rgb limits each part to
// 255: 128 + 255 * 256 + 1 * 65536 = 130944. An impossible date becomes 01/01/1900, whereas null
// stays null.
TEST(Functions, calculate) {
  const auto number = [](const char* text) { return Value(text).as(Value::Kind::Number); };
  const std::vector<std::pair<Value, const char*>> cases = {
      {abs(number("-2.50")), "2.5"},
      {round(number("2.345"), 2), "2.35"},
      {round(number("-2.345"), 2), "-2.35"},
      {round(1250, -2), "1300"},
      {mod(7, 2), "1"},
      {mod(-7, 2), "-1"},
      {mod(number("7.5"), 2), "1.5"},
      {mod(7, 0), "null"},
      {integer(number("-2.9")), "-2"},
      {rgb(128, 256, 1), "130944"},
      {year(date("5/3/24")), "2024"},
      {month("05/03/2024"), "3"},
      {date("no es fecha"), "01/01/1900"},
      {date(2024, 2, 30), "01/01/1900"},
      {time("08:30"), "08:30:00"},
      {abs(null), "null"},
      {round(5, null), "null"},
      {day(null), "null"},
  };
  for (const auto& [result, expected] : cases) EXPECT_EQ(shown(result), expected);
}

// Case matters, but accents don't. A dot also matches a line break, and ^ holds the start of the
// text even behind ".*". Parentheses, bars and braces are ordinary characters, as are an unclosed
// bracket, a leading asterisk and a final backslash. A ] that comes first in a set belongs to the
// set.
TEST(Functions, match_finds_patterns_anywhere) {
  const struct {
    const char *text, *pattern;
    bool found;
  } cases[] = {
      {"BANCO CAJA GENERAL", ".*CAJA.*GEN", true},
      {"GENERAL DE CAJA", ".*CAJA.*GEN", false},
      {"Caja", "CAJA", false},
      {"", "", true},
      {"anything", "", true},
      {"COMERCIAL S.A.", ".*S.A.", true},
      {"a\nb", "a.b", true},
      {"acb", "^a.b$", true},
      {"xacb", "^a", false},
      {"CAJA CHICA", ".*^CAJA", true},
      {"LA CAJA CHICA", ".*^CAJA", false},
      {"acbd", "b$", false},
      {"ct", "ca*t", true},
      {"caaat", "ca+t", true},
      {"ct", "ca+t", false},
      {"ct", "ca?t", true},
      {"caat", "ca?t", false},
      {"NIT 1234-K", "[0-9]+-[0-9K]$", true},
      {"NIT 1234-L", "[0-9]+-[0-9K]$", false},
      {"abc", "[^a-c]", false},
      {"a]b", "a[]x]b", true},
      {"a-b", "a[x-]b", true},
      {"a]", "[\\]]$", true},
      {"1[2", "1[2", true},
      {"1*2", "1\\*2", true},
      {"1*2", "\\*$", false},
      {"*", "*", true},
      {"a(b|c){2}", "a(b|c){2}$", true},
      {"ab", "(a|b)", false},
      {"aXbYaZc", "a.b.*a.c", true},
      {"a\\", "a\\", true},
      {"LÓPEZ Y COMPAÑÍA", "LOPEZ.*COMPANIA", true},
      {"LOPEZ", "LÓPEZ", true},
  };
  for (const auto& [text, pattern, found] : cases)
    EXPECT_EQ(shown(match(text, pattern)), found ? "1" : "0") << text << " ~ " << pattern;
  // The empty pattern is found in every text, but null isn't a text, so the answer is neither yes
  // nor no.
  EXPECT_TRUE(match(null, "").is_null());
}

// There is no b, so a matcher that goes back over its choices would try countless ways to share
// 2000 letters among 40 stars before it gave up. Such a matcher would show as a test that doesn't
// end, not as a wrong result.
TEST(Functions, match_stays_quick_on_patterns_with_many_stars) {
  const QString text(2000, u'a');
  EXPECT_EQ(match(text, QString(".*a").repeated(40) + ".*b"), 0);
}

TEST(Masks, hide_their_fixed_characters) {
  const TextMask account("#-##-###");
  EXPECT_EQ(account.capacity(), 6);
  const struct {
    const char *stored, *shown;
  } both_ways[] = {{"101001", "1-01-001"}, {"10", "1-0"}, {"1", "1"}, {"", ""}};
  // Partial texts work both ways: a dash appears only once a character follows it, so "1" stays
  // "1" and "10" becomes "1-0".
  for (const auto& [stored, shown] : both_ways) {
    EXPECT_EQ(account.shown(stored), shown);
    EXPECT_EQ(account.stored(shown), stored);
  }
  EXPECT_EQ(account.stored("101001"), "101001");
  // The surplus digit is kept, not cut off at the capacity of 6. takes accepts such a text too,
  // because it judges the characters and not the length.
  EXPECT_EQ(account.stored("1-01-0019"), "1010019");
  // The x doesn't fit a # place, so the text comes back whole, with its dash.
  EXPECT_EQ(account.stored("1-0x"), "1-0x");
  EXPECT_TRUE(account.takes("1010019"));
  EXPECT_FALSE(account.takes("10x"));
  EXPECT_TRUE(TextMask("XX").takes("1ñ"));
}

TEST(Ansi, carries_every_byte_and_names_what_it_lacks) {
  std::string bytes(256, ' ');
  for (int i = 0; i < 256; ++i) bytes[i] = char(i);
  const QString text = ansi::decode(bytes);
  EXPECT_EQ(text[0x80], u'€');
  // This byte decodes to the code point of the same number, which lets encode restore it. Without
  // that the round trip of the 256 bytes would lose it.
  EXPECT_EQ(text[0x81], QChar(0x81));
  EXPECT_EQ(ansi::encode(text).toStdString(), bytes);

  QString lost;
  EXPECT_EQ(ansi::encode(u"año → ł", &lost).toStdString(), "a\xF1o ? ?");
  // Both unknown characters become question marks, but only the first is reported.
  EXPECT_EQ(lost, u"→");
  ansi::encode(u"Café 😀", &lost);
  // This character takes two UTF-16 units and must be reported as a whole. The earlier content of
  // lost is replaced.
  EXPECT_EQ(lost, u"😀");
}
