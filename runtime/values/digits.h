// Writes the digits of a number from the right.
#pragma once

#include <QString>

struct DigitStyle {
  int least_places = 0;  // zeros after these decimals are left out
  int least_digits = 1;  // before the point, filled up with zeros
  bool grouped = false;  // with a comma after each thousand
};

// Appends digits / 10^places. At most 28 places and 40 least digits.
void append_digits(QString& out, unsigned __int128 digits, int places, const DigitStyle& style);
