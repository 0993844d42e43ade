// Patterns that find texts: ".*CAJA.*GEN". Compiled once, tried on many rows.
//
// Special characters are `.` (any character), `*` `+` `?` (how often what comes before them may occur),
// `[...]` with ranges and a leading `^` (for all others), `^` and `$` (beginning and end of the text) and
// `\`, which makes the next character literal. Everything else means itself, and letter case counts. The
// match may be anywhere in the text.
#pragma once

#include <QString>
#include <vector>

class Pattern {
 public:
  Pattern() : Pattern(QString()) {}  // found in every text
  explicit Pattern(const QString& pattern);

  bool found_in(QStringView text) const;

 private:
  struct Step {
    enum class Kind : quint8 { Once, AtMostOnce, AnyTimes, Start, End };
    Kind kind = Kind::Once;
    bool negated = false;
    QString ranges;  // the first and last character of each range

    bool takes(QChar character) const;
    bool is_any_text() const { return kind == Kind::AnyTimes && negated && ranges.isEmpty(); }
  };
  class Search;

  void add_set(QStringView members);
  void repeat_last(QChar how);

  std::vector<Step> steps_;
};
