// The order of texts in sorted rows: first without case and accents, ñ after n; then exactly.
#pragma once

#include <QString>
#include <compare>
#include <cstdint>
#include <string_view>

namespace collation {

std::strong_ordering compare(std::string_view ansi_a, std::string_view ansi_b);
std::strong_ordering compare(const QString& a, const QString& b);
// The first eight characters as a number that orders like them.
std::uint64_t rank(std::string_view ansi);
std::uint64_t rank(const QString& text);

}  // namespace collation
