// Display formats: "##,###,##0.00;\ ", "dd/mm/yyyy", "@-@@-@@@". Parsed once, applied often.
#pragma once

#include <QString>
#include <memory>
#include <optional>

#include "runtime/values/value.h"

class NumberFormat;

class Format {
 public:
  Format() = default;  // shows values as they are: 1234.5
  explicit Format(const QString& format);

  // Returns the value as text. Formats for numbers apply only to numbers, those for dates to dates and times;
  // other values are shown plain. "@" takes the text of any value.
  QString apply(const Value& value) const;
  // The colour that "[red]" or "[blue]" asks for, by the sign of the number; none otherwise.
  std::optional<quint32> colour(const Value& value) const;
  const QString& source() const { return source_; }
  bool is_plain() const { return !form_; }

 private:
  struct Form;
  const NumberFormat* numbers() const;  // null if the format isn't for numbers

  QString source_;
  std::shared_ptr<const Form> form_;
};
