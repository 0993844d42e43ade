// Writes the digits of a number from the right.
#pragma once

#include <QString>

struct DigitStyle {
  int least_places = 0;  // how many decimals are written even if they are zeros
  int least_digits = 1;  // how many digits are written before the point, if need be zeros
  bool grouped = false;  // with a comma after each thousand
};

// Appends the number digits / 10^places. There is room for at most 28 places, and for a `least_digits` of 40.
void append_digits(QString& out, unsigned __int128 digits, int places, const DigitStyle& style);
