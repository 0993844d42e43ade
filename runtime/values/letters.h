// Removes accents for searches: "lopez" and "compania" also find "López" and "Compañía".
#pragma once

#include <QString>
#include <algorithm>

inline QChar without_accent(QChar letter) {
  return letter.decompositionTag() == QChar::Canonical ? letter.decomposition().front() : letter;
}

inline QString without_accents(QString text) {
  const auto is_plain = [](QChar letter) { return letter.unicode() < 0x80; };
  if (!std::ranges::all_of(std::as_const(text), is_plain))
    std::ranges::transform(std::as_const(text), text.begin(), without_accent);
  return text;
}
