// Decimal arithmetic: 128-bit steps, and 192-bit products where those overflow.
#include "runtime/values/decimal.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

using Wide = Decimal::Wide;
using Digits = unsigned __int128;

// The largest number that `low_` and `high_` can hold together, about 7.9 * 10^28. The constructor
// cuts off higher bits silently, so results are compared with this limit before they reach it.
constexpr Digits digit_limit = (Digits(1) << 96) - 1;

// Ends at 10^38, the highest power of ten that fits in a signed 128-bit number.
constexpr std::array<Digits, 39> powers = [] {
  std::array<Digits, 39> table{};
  table[0] = 1;
  for (std::size_t n = 1; n < table.size(); ++n) table[n] = table[n - 1] * 10;
  return table;
}();

Digits magnitude(Wide units) { return units < 0 ? Digits(-units) : Digits(units); }

// Drops the last `count` decimal digits. Rounds half away from zero, so only the first dropped digit matters.
Digits without_digits(Digits digits, int count) {
  if (count <= 0) return digits;
  if (count > 38) return 0;
  // Keeps one digit more than needed, to round by it: 12350 without 2 digits gives 1235 here, then
  // 123 and, because of the 5, 124.
  const Digits kept = digits / powers[count - 1];
  return kept / 10 + (kept % 10 >= 5 ? 1 : 0);
}

// A product of two 96-bit numbers, as three 64-bit limbs, least significant first.
struct Product {
  std::array<std::uint64_t, 3> limbs;

  // Multiplies 64-bit halves as in written multiplication. Both factors must be below 2^96, or the
  // highest limb would overflow.
  Product(Digits a, Digits b) {
    const auto a0 = std::uint64_t(a), a1 = std::uint64_t(a >> 64);
    const auto b0 = std::uint64_t(b), b1 = std::uint64_t(b >> 64);
    const Digits low = Digits(a0) * b0;
    Digits middle = (low >> 64) + Digits(a0) * b1;
    const Digits carried = Digits(std::uint64_t(middle)) + Digits(a1) * b0;
    limbs = {std::uint64_t(low), std::uint64_t(carried),
             std::uint64_t((middle >> 64) + (carried >> 64) + Digits(a1) * b1)};
  }

  // Long division in place, from the highest limb down. `rest` stays below the divisor, so each
  // partial quotient fits in its limb. Returns the remainder, which for a divisor of 10 is the
  // dropped digit.
  unsigned divide(std::uint64_t divisor) {
    Digits rest = 0;
    for (int i = 2; i >= 0; --i) {
      const Digits part = (rest << 64) | limbs[i];
      limbs[i] = std::uint64_t(part / divisor);
      rest = part % divisor;
    }
    return unsigned(rest);
  }

  bool fits() const { return limbs[2] == 0 && (limbs[1] >> 32) == 0; }
  Digits value() const { return (Digits(limbs[1]) << 64) | limbs[0]; }
};

}  // namespace

Wide power_of_ten(int n) { return Wide(powers[n]); }

Decimal Decimal::scaled(Wide units, int places) {
  Digits digits = magnitude(units);
  if (places < 0) {
    // Zero passes with any number of places, so the next line must not look up a power for it. For
    // other numbers, the range is checked before the table is read.
    if (digits != 0 && (places < -28 || digits > digit_limit / powers[-places])) return undefined();
    digits *= digits == 0 ? 1 : powers[-places];
    places = 0;
  }
  // Searches for the fewest digits to drop, starting from the original digits each time, so that
  // the number is rounded only once. 10^30 with 5 places loses 2 digits and becomes 10^28 with 3
  // places.
  int drop = std::max(0, places - max_places);
  while (without_digits(digits, drop) > digit_limit) ++drop;
  if (drop > places) return undefined();
  digits = without_digits(digits, drop);
  return Decimal(units < 0 ? -Wide(digits) : Wide(digits), places - drop);
}

Decimal Decimal::rounded(int places) const {
  if (!is_defined() || places_ <= places) return *this;
  const int drop = places_ - places;
  const Digits digits = without_digits(magnitude(units()), drop);
  // Negative places round the whole part: 1250 to -2 places gives 13, which scaled() turns into
  // 1300. Near the upper limit this can be undefined.
  if (places < 0) return scaled(negative_ ? -Wide(digits) : Wide(digits), places);
  return Decimal(negative_ ? -Wide(digits) : Wide(digits), places);
}

Decimal Decimal::truncated() const {
  // The check must come first, because the -1 places of an undefined number are no index into the
  // table.
  return is_defined() ? Decimal(units() / Wide(powers[places_]), 0) : *this;
}

Decimal Decimal::trimmed() const {
  if (!is_defined()) return *this;
  Wide digits = units();
  int places = places_;
  for (; places > 0 && digits % 10 == 0; --places) digits /= 10;
  return Decimal(digits, places);
}

std::int64_t Decimal::whole() const {
  using Limits = std::numeric_limits<std::int64_t>;
  const Wide value = is_defined() ? units() / Wide(powers[places_]) : 0;
  // Clamps while the number is still wide; after the conversion to 64 bits an overflow could no
  // longer be seen.
  return std::int64_t(std::clamp<Wide>(value, Limits::min(), Limits::max()));
}

bool Decimal::to_scale(int places, std::int64_t& result) const {
  if (!is_defined()) return false;
  // Rounding only removes decimals, so missing ones are added by the multiplication below. To 2
  // places, 12.345 gives 1235 and 1.5 gives 150.
  const Decimal value = rounded(places);
  Wide scaled_units = value.units();
  if (__builtin_mul_overflow(scaled_units, Wide(powers[places - value.places_]), &scaled_units)) return false;
  result = std::int64_t(scaled_units);
  // A number that was cut by the conversion differs from the wide one. The lowest 64-bit number is
  // refused too.
  return result == scaled_units && result != std::numeric_limits<std::int64_t>::min();
}

double Decimal::approximate() const { return is_defined() ? double(units()) / double(powers[places_]) : 0; }

Decimal Decimal::operator-() const { return is_defined() ? Decimal(-units(), places_) : *this; }

Decimal operator+(const Decimal& a, const Decimal& b) {
  if (!a.is_defined() || !b.is_defined()) return Decimal::undefined();
  if (a.places_ == b.places_) {
    const Wide units = a.units() + b.units();
    // The sum of two 96-bit numbers can't overflow 128 bits, but may need 97. Then scaled() gives
    // up a decimal, or returns undefined if there is none.
    return magnitude(units) <= digit_limit ? Decimal(units, a.places_) : Decimal::scaled(units, a.places_);
  }
  const Decimal& fine = a.places_ > b.places_ ? a : b;
  const Decimal& coarse = a.places_ > b.places_ ? b : a;
  // Both operands need the same number of decimals. If `coarse` would overflow with as many as `fine` has,
  // `fine` is rounded.
  for (int places = fine.places_;; --places) {
    Wide units;
    // Ends at the latest when `places` reaches those of `coarse`, which is then multiplied by 1.
    // With 5 * 10^28 and a number of 12 decimals, 9 places are the first that fit.
    if (!__builtin_mul_overflow(coarse.units(), Wide(powers[places - coarse.places_]), &units) &&
        !__builtin_add_overflow(units, fine.rounded(places).units(), &units))
      return Decimal::scaled(units, places);
  }
}

Decimal operator*(const Decimal& a, const Decimal& b) {
  if (!a.is_defined() || !b.is_defined()) return Decimal::undefined();
  const int places = a.places_ + b.places_;
  // The usual case: two factors below 2^64 have an exact 128-bit product. 1.5 * 0.25 is 15 * 25 =
  // 375 with 3 places.
  if (a.high_ == 0 && b.high_ == 0) {
    const Digits digits = Digits(a.low_) * b.low_;
    if (digits <= digit_limit && places <= Decimal::max_places)
      return Decimal(a.negative_ != b.negative_ ? -Wide(digits) : Wide(digits), places);
  }
  Product product(magnitude(a.units()), magnitude(b.units()));
  unsigned dropped = 0;
  int kept = places;
  while (!product.fits() || kept > Decimal::max_places) {
    if (kept == 0) return Decimal::undefined();
    // Only the digit dropped last decides the rounding, so earlier ones are overwritten.
    dropped = product.divide(10);
    --kept;
  }
  const Digits digits = product.value() + (dropped >= 5 ? 1 : 0);
  return Decimal::scaled(a.negative_ != b.negative_ ? -Wide(digits) : Wide(digits), kept);
}

Decimal operator/(const Decimal& a, const Decimal& b) {
  if (!a.is_defined() || !b.is_defined() || b.is_zero()) return Decimal::undefined();
  const Digits divisor = magnitude(b.units());
  Digits quotient = magnitude(a.units()) / divisor;
  Digits rest = magnitude(a.units()) % divisor;
  int places = a.places_ - b.places_;
  // With negative places the loop must go on even without a rest: 6 / 0.25 starts as 6 / 25 with
  // -2 places, and two more digits make it 24.
  while (places < 0 || (rest != 0 && places < Decimal::max_places)) {
    // Nine digits at a time keep `rest` below 2^126, so it can't overflow.
    int step = std::min(9, places < 0 ? -places : Decimal::max_places - places);
    while (step > 0 && quotient >= digit_limit / powers[step]) --step;
    if (step == 0) break;
    rest *= powers[step];
    quotient = quotient * powers[step] + rest / divisor;
    rest %= divisor;
    places += step;
  }
  // The quotient is full before its whole part is complete, so the result is too large.
  if (places < 0) return Decimal::undefined();
  // True if the rest is at least half the divisor: 2 / 3 ends in 7, 1 / 3 in 3. The extra unit may
  // exceed 96 bits, which scaled() handles.
  if (rest >= divisor - rest) ++quotient;
  return Decimal::scaled(a.negative_ != b.negative_ ? -Wide(quotient) : Wide(quotient), places);
}

std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
  Wide left = a.units(), right = b.units();
  if (a.places_ == b.places_) return left <=> right;
  // With different signs or a zero, the places don't matter. An undefined number has zero units,
  // so it compares as zero and never reaches the scaling below.
  if ((left < 0) != (right < 0) || left == 0 || right == 0) return left <=> right;
  const int gap = a.places_ - b.places_;
  const bool negative = left < 0;
  // To be compared, both numbers need the same number of decimals. If a number overflows when zeros are
  // appended, it is the larger one in magnitude.
  if (gap > 0 && __builtin_mul_overflow(right, Wide(powers[gap]), &right))
    return negative ? std::strong_ordering::greater : std::strong_ordering::less;
  if (gap < 0 && __builtin_mul_overflow(left, Wide(powers[-gap]), &left))
    return negative ? std::strong_ordering::less : std::strong_ordering::greater;
  return left <=> right;
}
