// Formats of dates and times: "dd/mm/yyyy hh:mm". Used through Format.
#pragma once

#include <QString>
#include <vector>

#include "runtime/values/value.h"

class MomentFormat {
 public:
  explicit MomentFormat(QStringView format);

  QString apply(const Value& moment) const;

 private:
  enum class Part : quint8 { Literal, Day, Month, Year, Hour, Minute, Second, Fraction, HalfOfDay };
  struct Piece {
    Part part;
    int digits;     // how many digits to write at least
    QChar literal;  // the character that a Literal writes
  };
  bool follows_hour() const;

  std::vector<Piece> pieces_;
  bool twelve_hours_ = false;
};
