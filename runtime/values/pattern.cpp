// Compiles patterns into steps, and matches texts against them.
#include "runtime/values/pattern.h"

#include <QVarLengthArray>
#include <algorithm>

namespace {

// Returns the position of the "]" that closes the set. A "]" right after the beginning of the set is one of
// its members. Returns -1 if no "]" closes the set; then "[" is an ordinary character.
qsizetype end_of_set(QStringView pattern, qsizetype start) {
  const qsizetype first = start + (pattern.mid(start + 1).startsWith(u'^') ? 2 : 1);
  for (qsizetype i = first; i < pattern.size(); ++i) {
    if (pattern[i] == u']' && i > first) return i;
    if (pattern[i] == u'\\') ++i;
  }
  return -1;
}

}  // namespace

Pattern::Pattern(const QString& pattern) {
  // The match may be anywhere in the text, so the first step accepts any characters before it.
  steps_.push_back({Step::Kind::AnyTimes, true, {}});
  const auto add = [this](QChar literal) {
    steps_.push_back({Step::Kind::Once, false, QString(2, literal)});
  };

  for (qsizetype i = 0; i < pattern.size(); ++i) {
    const QChar c = pattern[i];
    const bool repeatable = steps_.size() > 1 && steps_.back().kind < Step::Kind::Start;
    if (c == u'.') {
      steps_.push_back({Step::Kind::Once, true, {}});
    } else if (c == u'^') {
      steps_.push_back({Step::Kind::Start, false, {}});
    } else if (c == u'$') {
      steps_.push_back({Step::Kind::End, false, {}});
    } else if ((c == u'*' || c == u'+' || c == u'?') && repeatable) {
      repeat_last(c);
    } else if (c == u'\\' && i + 1 < pattern.size()) {
      add(pattern[++i]);
    } else if (c == u'[') {
      if (const qsizetype end = end_of_set(pattern, i); end > 0) {
        add_set(QStringView(pattern).mid(i + 1, end - i - 1));
        i = end;
      } else {
        add(c);
      }
    } else {
      add(c);
    }
  }
}

void Pattern::add_set(QStringView members) {
  Step step;
  step.negated = members.startsWith(u'^');
  if (step.negated) members = members.mid(1);
  const auto take = [&members] {
    if (members.startsWith(u'\\') && members.size() > 1) members = members.mid(1);
    const QChar first = members.front();
    members = members.mid(1);
    return first;
  };
  while (!members.isEmpty()) {
    const QChar from = take();
    const bool range = members.size() > 1 && members.front() == u'-';
    if (range) members = members.mid(1);
    step.ranges += from;
    step.ranges += range ? take() : from;
  }
  steps_.push_back(step);
}

void Pattern::repeat_last(QChar how) {
  Step& last = steps_.back();
  if (last.kind != Step::Kind::Once) return;  // "a**" means the same as "a*"
  if (how == u'+') steps_.push_back(Step(last));
  steps_.back().kind = how == u'?' ? Step::Kind::AtMostOnce : Step::Kind::AnyTimes;
  // A ".*" right after another one adds nothing. The constructor has already added one at the beginning.
  if (steps_.back().is_any_text() && steps_[steps_.size() - 2].is_any_text()) steps_.pop_back();
}

bool Pattern::Step::takes(QChar character) const {
  for (qsizetype i = 0; i < ranges.size(); i += 2)
    if (character >= ranges[i] && character <= ranges[i + 1]) return !negated;
  return negated;
}

class Pattern::Search {
 public:
  Search(const std::vector<Step>& steps, QStringView text)
      : steps_(steps), text_(text), hopeless_(qsizetype(steps.size()), text.size() + 1) {}

  bool matches(std::size_t step, qsizetype at) {
    for (; step < steps_.size(); ++step) {
      const Step& now = steps_[step];
      switch (now.kind) {
        case Step::Kind::Once:
          if (at == text_.size() || !now.takes(text_[at])) return false;
          ++at;
          break;
        case Step::Kind::Start:
          if (at != 0) return false;
          break;
        case Step::Kind::End:
          if (at != text_.size()) return false;
          break;
        case Step::Kind::AtMostOnce:
          if (at < text_.size() && now.takes(text_[at]) && matches(step + 1, at + 1)) return true;
          break;
        case Step::Kind::AnyTimes:
          return now.is_any_text() ? matches_later(step, at) : matches_repeated(step, at);
      }
    }
    return true;
  }

 private:
  bool matches_repeated(std::size_t step, qsizetype at) {
    for (;; ++at) {
      if (matches(step + 1, at)) return true;
      if (at == text_.size() || !steps_[step].takes(text_[at])) return false;
    }
  }

  // After ".*" the rest of the pattern may match anywhere. Positions where it has failed aren't tried again,
  // so a pattern with many ".*" takes no longer than with one.
  bool matches_later(std::size_t step, qsizetype from) {
    if (step + 1 == steps_.size()) return true;
    const Step& next = steps_[step + 1];
    const bool literal = next.kind == Step::Kind::Once && !next.negated && next.ranges.size() == 2 &&
                         next.ranges[0] == next.ranges[1];
    const qsizetype end = hopeless_[qsizetype(step)];
    for (qsizetype at = from; at < end; ++at) {
      if (literal && ((at = text_.indexOf(next.ranges[0], at)) < 0 || at >= end)) break;
      if (matches(step + 1, at)) return true;
    }
    hopeless_[qsizetype(step)] = std::min(from, end);
    return false;
  }

  const std::vector<Step>& steps_;
  QStringView text_;
  // For each ".*", the position from which on the rest of the pattern can't match.
  QVarLengthArray<qsizetype, 64> hopeless_;
};

bool Pattern::found_in(QStringView text) const { return Search(steps_, text).matches(0, 0); }
