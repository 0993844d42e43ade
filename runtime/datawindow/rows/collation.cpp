// Compares texts by a weight for every character.
#include "runtime/datawindow/rows/collation.h"

#include <algorithm>
#include <array>
#include <vector>

#include "runtime/values/ansi.h"
#include "runtime/values/letters.h"

namespace {

// Case and accent don't change the weight of a letter, except that ñ comes after n.
std::uint32_t weight_of(QChar character) {
  const QChar letter = character.toUpper();
  if (letter == u'Ñ') return u'N' * 2 + 1;
  return without_accent(letter).unicode() * 2u;
}

// Numbers the weights of the characters of Windows-1252 from 1, so that each fits in a byte. 0 stands for the
// end of a text, which comes before all characters.
struct Weights {
  std::vector<std::uint32_t> distinct;
  std::array<std::uint8_t, 256> of_byte;

  Weights() {
    for (int byte = 0; byte < 256; ++byte) distinct.push_back(weight_of(ansi::character_of(byte)));
    std::sort(distinct.begin(), distinct.end());
    distinct.erase(std::unique(distinct.begin(), distinct.end()), distinct.end());
    for (int byte = 0; byte < 256; ++byte) of_byte[byte] = number(weight_of(ansi::character_of(byte)));
  }
  std::uint8_t number(std::uint32_t weight) const {
    return std::uint8_t(std::upper_bound(distinct.begin(), distinct.end(), weight) - distinct.begin());
  }
};

const Weights& weights() {
  static const Weights weights;
  return weights;
}

template <class Text, class Weigh, class Code>
std::strong_ordering compare_texts(const Text& a, const Text& b, Weigh weigh, Code code) {
  const auto shorter = std::min(a.size(), b.size());
  for (decltype(a.size()) i = 0; i < shorter; ++i)
    if (const auto order = weigh(a[i]) <=> weigh(b[i]); order != 0) return order;
  if (a.size() != b.size()) return a.size() <=> b.size();
  for (decltype(a.size()) i = 0; i < shorter; ++i)
    if (const auto order = code(a[i]) <=> code(b[i]); order != 0) return order;
  return std::strong_ordering::equal;
}

template <class Text, class Number>
std::uint64_t rank_of(const Text& text, Number number) {
  std::uint64_t rank = 0;
  for (int i = 0; i < 8; ++i) rank = rank << 8 | (i < int(text.size()) ? number(text[i]) : 0);
  return rank;
}

}  // namespace

namespace collation {

std::strong_ordering compare(std::string_view a, std::string_view b) {
  const auto& number = weights().of_byte;
  return compare_texts(
      a, b, [&](char c) { return number[std::uint8_t(c)]; },
      [](char c) { return ansi::character_of(std::uint8_t(c)).unicode(); });
}

std::strong_ordering compare(const QString& a, const QString& b) {
  return compare_texts(a, b, weight_of, [](QChar c) { return c.unicode(); });
}

std::uint64_t rank(std::string_view text) {
  const auto& number = weights().of_byte;
  return rank_of(text, [&](char c) { return number[std::uint8_t(c)]; });
}

std::uint64_t rank(const QString& text) {
  return rank_of(text, [](QChar c) { return weights().number(weight_of(c)); });
}

}  // namespace collation
