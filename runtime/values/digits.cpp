// Writes the digits of a number from the right. Numbers that fit in 64 bits are divided as such, which is
// faster.
#include "runtime/values/digits.h"

namespace {

template <class Digits>
char16_t* write(char16_t* end, Digits digits, int places, const DigitStyle& style) {
  char16_t* at = end;
  const auto next = [&digits] {
    const int digit = int(digits % 10);
    digits /= 10;
    return digit;
  };
  for (int place = places; place > 0; --place) {
    const int digit = next();
    if (digit != 0 || place <= style.least_places || at != end) *--at = char16_t(u'0' + digit);
  }
  if (at != end) *--at = u'.';
  for (int count = 0; digits != 0 || count < style.least_digits; ++count) {
    if (style.grouped && count > 0 && count % 3 == 0) *--at = u',';
    *--at = char16_t(u'0' + next());
  }
  return at;
}

}  // namespace

void append_digits(QString& out, unsigned __int128 digits, int places, const DigitStyle& style) {
  char16_t space[128];
  char16_t* const end = std::end(space);
  const char16_t* start = digits <= ~quint64(0) ? write(end, quint64(digits), places, style)  //
                                                : write(end, digits, places, style);
  out.append(reinterpret_cast<const QChar*>(start), end - start);
}
