// Formats of numbers: "##,###,##0.00\ ;(##,###,##0.00);\ ". Used through Format.
#pragma once

#include <QString>
#include <optional>
#include <vector>

#include "runtime/values/decimal.h"
#include "runtime/values/digits.h"

class NumberFormat {
 public:
  explicit NumberFormat(QStringView format);

  QString apply(const Decimal& number) const;
  QString apply_to_null() const;
  std::optional<quint32> colour(const Decimal& number) const;

 private:
  // A part between semicolons: the first for positive numbers, then negative ones, zero and null.
  struct Section {
    QString before, behind;
    DigitStyle style{.least_digits = 0};
    int places = 0;
    bool shows_number = false, percent = false;
    std::optional<quint32> colour;

    explicit Section(QStringView format);
    bool read_word(QStringView word);
    QString apply(const Decimal& number) const;
  };
  struct Choice {
    const Section& section;
    bool minus;
  };
  Choice choose(const Decimal& number) const;

  std::vector<Section> sections_;
  int places_ = 0;  // the most decimals that any section shows
};
