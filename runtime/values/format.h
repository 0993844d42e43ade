// Display formats: "##,###,##0.00;\ ", "dd/mm/yyyy", "@-@@-@@@". Parsed once, applied often.
#pragma once

#include <QString>
#include <memory>
#include <optional>

#include "runtime/values/value.h"

class Format {
 public:
  Format() = default;  // the plain form, as "[general]"
  explicit Format(const QString& format);

  // The text of a value; a format for numbers shows numbers, one for dates dates, one with "@" texts.
  QString apply(const Value& value) const;
  // The same behind what `out` holds; one text that is used again and again costs no memory.
  void append(QString& out, const Value& value) const;
  // The same for a number held as units / 10^places, without a Value in between.
  void append_number(QString& out, qint64 units, int places) const;
  // The colour that "[red]" or "[blue]" asks for, by the sign of the number; none otherwise.
  std::optional<quint32> colour(const Value& value) const;
  const QString& source() const { return source_; }
  bool is_plain() const { return source_.isEmpty(); }

  // The format's kind, its sections and its pieces are the business of format.cpp.
  struct Sections;

 private:
  QString source_;
  std::shared_ptr<const Sections> sections_;
};
