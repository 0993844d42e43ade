// Display formats: "##,###,##0.00;\ ", "dd/mm/yyyy", "@-@@-@@@". Parsed once, applied often.
#pragma once

#include <QString>
#include <memory>
#include <optional>

#include "runtime/values/value.h"

class NumberFormat;

class Format {
 public:
  Format() = default;  // the plain form, as "[general]"
  explicit Format(const QString& format);

  // The text of a value. A format for numbers shows numbers, one for dates dates and times, one with "@"
  // texts; whatever else meets it is shown plain.
  QString apply(const Value& value) const;
  // The colour that "[red]" or "[blue]" asks for, by the sign of the number; none otherwise.
  std::optional<quint32> colour(const Value& value) const;
  const QString& source() const { return source_; }
  bool is_plain() const { return !form_; }

 private:
  struct Form;
  const NumberFormat* numbers() const;  // none when it is a format for something else

  QString source_;
  std::shared_ptr<const Form> form_;
};
