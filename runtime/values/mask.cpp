// Applies edit masks to texts.
#include "runtime/values/mask.h"

#include <algorithm>

namespace {

// Converts texts between their stored and shown forms by walking along the mask and the text
// together. shown() inserts the fixed characters; stored() drops them and keeps the result only if
// takes() accepts it.
bool is_place(QChar c) { return c == u'#' || c == u'X'; }
bool fits(QChar place, QChar c) { return place == u'X' ? c.isPrint() : c >= u'0' && c <= u'9'; }

}  // namespace

int TextMask::capacity() const { return int(std::count_if(mask_.begin(), mask_.end(), is_place)); }

QString TextMask::shown(const QString& stored) const {
  if (is_empty()) return stored;
  QString text;
  qsizetype next = 0;
  for (QChar c : mask_) {
    // Ends with the text, so 101 in "#-##-###" gives 1-01 without another dash.
    if (next == stored.size()) break;
    text += is_place(c) ? stored[next++] : c;
  }
  return text;
}

QString TextMask::stored(const QString& shown) const {
  QString text;
  qsizetype at = 0;
  for (QChar c : shown) {
    // Skips the mask's fixed characters that the text lacks, as a pasted text may.
    while (at < mask_.size() && !is_place(mask_[at]) && mask_[at] != c) ++at;
    // The loop above stops at a fixed character only if it equals `c`.
    const bool is_fixed = at < mask_.size() && !is_place(mask_[at]);
    if (!is_fixed) text += c;
    ++at;
  }
  return takes(text) ? text : shown;
}

bool TextMask::takes(const QString& stored) const {
  qsizetype next = 0;
  // Places beyond the end of the text aren't checked, so half-typed input passes.
  for (QChar c : mask_)
    if (is_place(c) && next < stored.size() && !fits(c, stored[next++])) return false;
  return true;
}
