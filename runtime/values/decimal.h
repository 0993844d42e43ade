// Exact decimal numbers: 96 bits of digits with 0 to 28 places. Money never touches floating point.
#pragma once

#include <compare>
#include <concepts>
#include <cstdint>

class Decimal {
 public:
  using Wide = __int128;
  static constexpr int max_places = 28;

  constexpr Decimal() = default;
  template <std::integral T>
  constexpr Decimal(T whole) : Decimal(Wide(whole), 0) {}

  // units / 10^places, rounded to what fits; undefined when even the whole part is too large.
  static Decimal scaled(Wide units, int places);
  // The result of a division by zero or an overflow. A Value made of it is null.
  static constexpr Decimal undefined() { return Decimal(Wide(0), -1); }

  constexpr bool is_defined() const { return places_ >= 0; }
  constexpr bool is_zero() const { return low_ == 0 && high_ == 0; }
  constexpr bool is_negative() const { return negative_; }
  constexpr int places() const { return places_; }
  constexpr Wide units() const {
    const Wide digits = Wide((static_cast<unsigned __int128>(high_) << 64) | low_);
    return negative_ ? -digits : digits;
  }

  Decimal rounded(int places) const;  // halves are rounded away from zero: -2.5 becomes -3
  Decimal truncated() const;          // rounded toward zero: -2.5 becomes -2
  Decimal trimmed() const;            // without trailing zeros
  std::int64_t whole() const;         // without its decimals; the nearest limit if it doesn't fit in 64 bits
  // Converts to an integer in units of 10^-places, rounded. Returns false if it doesn't fit in 64 bits.
  bool to_scale(int places, std::int64_t& units) const;
  double approximate() const;  // only for drawings, and for spreadsheets, which have no exact numbers

  Decimal operator-() const;
  friend Decimal operator+(const Decimal& a, const Decimal& b);
  friend Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
  friend Decimal operator*(const Decimal& a, const Decimal& b);
  friend Decimal operator/(const Decimal& a, const Decimal& b);
  friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b);
  friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

 private:
  constexpr Decimal(Wide units, int places)
      : low_(static_cast<std::uint64_t>(units < 0 ? -units : units)),
        high_(static_cast<std::uint32_t>((units < 0 ? -units : units) >> 64)),
        places_(static_cast<std::int8_t>(places)),
        negative_(units < 0) {}

  std::uint64_t low_ = 0;
  std::uint32_t high_ = 0;
  std::int8_t places_ = 0;
  bool negative_ = false;
};

// 10^n for n from 0 to 38.
Decimal::Wide power_of_ten(int n);
