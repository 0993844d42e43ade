// Compares texts for sorting. Letter case and accents count only if the texts are equal without them; ñ comes
// after n.
#pragma once

#include <QString>
#include <compare>
#include <cstdint>
#include <string_view>

namespace collation {

std::strong_ordering compare(std::string_view ansi_a, std::string_view ansi_b);
std::strong_ordering compare(const QString& a, const QString& b);
// Returns a number that orders texts by their first eight characters.
std::uint64_t rank(std::string_view ansi);
std::uint64_t rank(const QString& text);

}  // namespace collation
