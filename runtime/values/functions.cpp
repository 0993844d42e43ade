// The functions that code and expressions share.
#include "runtime/values/functions.h"

#include <QHash>
#include <algorithm>

#include "runtime/values/format.h"
#include "runtime/values/letters.h"
#include "runtime/values/pattern.h"
#include "runtime/values/reading.h"

namespace {

// Implements the text, number, date and colour functions that work on Values. Most of them check
// for null first, directly or through changed(), and then return null. Counts and lengths are
// forced into range before they reach Qt, where a negative count means "everything". match() and
// string() with a format get their compiled pattern or format from parsed(), whose statics are the
// only state kept between calls.
constexpr qint64 longest_fill = 1'000'000;

// Caches parsed formats and patterns by their text, because a loop over rows needs the same few again and
// again. Usually it is even the same string as before, which is recognised by its address.
template <class Parsed>
const Parsed& parsed(const QString& source) {
  // Each Parsed type has its own two statics, so formats never push out patterns.
  static QHash<QString, Parsed> known;
  static std::pair<QString, Parsed> last;
  // `last` holds a copy of the string and so shares its buffer. While it does, the buffer is
  // neither freed nor changed in place, and an equal address means equal text.
  if (source.constData() == last.first.constData() && source.size() == last.first.size()) return last.second;
  if (known.size() >= 200) known.clear();
  auto found = known.find(source);
  if (found == known.end()) found = known.insert(source, Parsed(source));
  // The copy survives a later clear() of the table. The returned reference holds only until the
  // next call for the same type with another text.
  last = {source, *found};
  return last.second;
}

bool any_null(const auto&... values) { return (... || values.is_null()); }

// The result of `change` needn't be text: len() returns a number this way.
template <class Change>
Value changed(const Value& text, Change change) {
  return text.is_null() ? Value() : Value(change(text.text()));
}

}  // namespace

Value upper(const Value& text) {
  return changed(text, [](const QString& t) { return t.toUpper(); });
}

Value lower(const Value& text) {
  return changed(text, [](const QString& t) { return t.toLower(); });
}

Value wordcap(const Value& text) {
  return changed(text, [](QString t) {
    bool inside = false;
    for (QChar& c : t) {
      c = inside ? c.toLower() : c.toUpper();
      // Digits and combining marks continue a word, other characters end it: "3RD o'neil" becomes
      // "3rd O'Neil".
      inside = c.isLetterOrNumber() || c.isMark();
    }
    return t;
  });
}

Value left(const Value& text, const Value& count) {
  if (any_null(text, count)) return {};
  // QString::left() returns the whole text for a negative count, so the count is raised to 0.
  return text.text().left(std::max<qint64>(count, 0));
}

Value right(const Value& text, const Value& count) {
  if (any_null(text, count)) return {};
  return text.text().right(std::max<qint64>(count, 0));
}

Value mid(const Value& text, const Value& start) { return mid(text, start, len(text)); }

Value mid(const Value& text, const Value& start, const Value& count) {
  if (any_null(text, start, count)) return {};
  // A count of -1 would make QString::mid() return the whole rest.
  if (start < 1 || count < 1) return "";
  return text.text().mid(qint64(start) - 1, count);
}

Value trim(const Value& text) {
  // Only blanks are removed; tabs stay. A text of blanks is already empty after righttrim().
  return changed(righttrim(text), [](const QString& t) {
    const auto first = std::find_if(t.begin(), t.end(), [](QChar c) { return c != u' '; });
    return t.mid(first - t.begin());
  });
}

Value bynumber(const Value& text) {
  constexpr int longest = 40;
  return changed(text, [](const QString& t) {
    const auto digits =
        std::ranges::find_if_not(t, [](QChar c) { return c >= u'0' && c <= u'9'; }) - t.begin();
    // Equal width makes the order of texts the order of numbers: 99 gets 38 zeros and 100 gets 37,
    // so 99 comes first. Runs of more than 40 digits stay as they are.
    return digits > 0 ? t.left(digits).rightJustified(longest, u'0') + t.mid(digits) : t;
  });
}

Value plaincode(const Value& text) {
  return changed(text, [](const QString& t) {
    // Dashes go first, so that zeros behind a dash count as leading too: 0-05-K becomes 5K. The
    // loop below leaves the last character, so 000 becomes 0.
    QString code = t.toUpper().remove(u'-');
    while (code.size() > 1 && code.startsWith(u'0')) code.remove(0, 1);
    return code;
  });
}

Value righttrim(const Value& text) {
  return changed(text, [](QString t) {
    while (t.endsWith(u' ')) t.chop(1);
    return t;
  });
}

Value fill(const Value& text, const Value& length) {
  if (any_null(text, length)) return {};
  const QString piece = text.text();
  const qint64 size = std::min<qint64>(length, longest_fill);
  if (size <= 0 || piece.isEmpty()) return "";
  // One repetition more than the whole ones covers the remainder: "ab" to length 5 is repeated 5 /
  // 2 + 1 = 3 times and cut to "ababa".
  return piece.repeated(size / piece.size() + 1).left(size);
}

Value space(const Value& length) { return fill(" ", length); }

Value replace(const Value& text, const Value& from, const Value& to) {
  if (any_null(text, from, to)) return {};
  const QString sought = from.text();
  // With an empty `sought`, QString::replace() would insert `to` between all characters.
  return sought.isEmpty() ? text : Value(text.text().replace(sought, to.text()));
}

Value len(const Value& text) {
  return changed(text, [](const QString& t) { return t.size(); });
}

Value pos(const Value& text, const Value& sought) {
  if (any_null(text, sought)) return {};
  // indexOf() counts from 0 and returns -1 for no match, so adding 1 gives both the position from
  // 1 and the 0.
  return text.text().indexOf(sought.text()) + 1;
}

Value match(const Value& text, const Value& pattern) {
  if (any_null(text, pattern)) return {};
  // Both sides lose their accents, so an accented pattern finds plain text as well. The result is
  // 1 or 0.
  return int(parsed<Pattern>(without_accents(pattern.text())).found_in(without_accents(text.text())));
}

Value string(const Value& value) {
  return changed(value, [](const QString& t) { return t; });
}

Value string(const Value& value, const Value& format) {
  if (value.is_null()) return {};
  return format.is_null() ? string(value) : Value(parsed<Format>(format.text()).apply(value));
}

Value abs(const Value& number) { return number < 0 ? -number : number.as(Value::Kind::Number); }

Value round(const Value& number, const Value& places) {
  if (any_null(number, places)) return {};
  return number.number().rounded(std::clamp<qint64>(places, -Decimal::max_places, Decimal::max_places));
}

Value mod(const Value& number, const Value& divisor) {
  if (any_null(number, divisor)) return {};
  const Decimal a = number.number(), b = divisor.number();
  // Brings both numbers to the same number of decimals, so that their units can be divided as
  // integers: 5.5 mod 2 is 55 % 20 = 15, that is 1.5. The result has the sign of the dividend.
  const int places = std::max(a.places(), b.places());
  Decimal::Wide dividend, by;
  // A zero divisor gives null, as does a number that overflows when it is scaled.
  if (b.is_zero() || __builtin_mul_overflow(a.units(), power_of_ten(places - a.places()), &dividend) ||
      __builtin_mul_overflow(b.units(), power_of_ten(places - b.places()), &by))
    return {};
  return Decimal::scaled(dividend % by, places);
}

Value integer(const Value& number) { return number.is_null() ? Value() : Value(number.number().truncated()); }

bool is_number(const Value& value) {
  return value.is_number() || (value.is_text() && read_number(value.text()).has_value());
}

Value date(const Value& text) { return text.as(Value::Kind::Date); }

Value date(int year, int month, int day) {
  const QDate date(year, month, day);
  return date.isValid() ? date : empty_date;
}

Value time(const Value& text) { return text.as(Value::Kind::Time); }
Value year(const Value& date) { return date.is_null() ? Value() : Value(date.date().year()); }
Value month(const Value& date) { return date.is_null() ? Value() : Value(date.date().month()); }
Value day(const Value& date) { return date.is_null() ? Value() : Value(date.date().day()); }

bool is_date(const Value& value) {
  // A date may have a time behind it, but a time alone is no date.
  if (value.is_text()) return read_moment(value.text()).has_value();
  return value.kind() == Value::Kind::Date || value.kind() == Value::Kind::DateTime;
}

Value today() { return QDate::currentDate(); }

Value now() {
  // Reads the clock once, so that the date and the time can't come from different sides of
  // midnight.
  const QDateTime moment = QDateTime::currentDateTime();
  // The books' times have no time zone. All are marked as UTC, so that they can be compared.
  return QDateTime(moment.date(), moment.time(), Qt::UTC);
}

Value rgb(const Value& red, const Value& green, const Value& blue) {
  if (any_null(red, green, blue)) return {};
  // Without the clamp, a part above 255 would spill into the next colour.
  const auto part = [](const Value& component) { return std::clamp<qint64>(component, 0, 255); };
  return part(red) + 256 * part(green) + 65536 * part(blue);
}
