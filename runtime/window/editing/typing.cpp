// The rules of typing, one class for each kind of field.
#include "runtime/window/editing/typing.h"

#include <QRegularExpression>
#include <algorithm>

#include "runtime/values/ansi.h"

namespace {

// Turns each typed, erased or pasted piece of text into a new line with its cursor, by rules that
// typing_for() picks for the column. TypedLine calls type(), erase() and ordered() as the user
// edits. Then plain() takes the marks out again, and typed_value() makes a value of the result or
// explains in Spanish why it can't. Only the rules for numbers remember something from one key to
// the next.
bool is_digit(QChar c) { return c >= u'0' && c <= u'9'; }

// Whether a character separates the groups of a code, or day and month. The user may type any of these,
// whichever the field shows.
bool is_parting(QChar c) { return c == u'/' || c == u'-' || c == u'.' || c == u' '; }

// Also the way out for characters that break a rule: they stay visible in the text.
Typing::Line inserted(const Typing::Line& line, QChar c) {
  return {QString(line.text).insert(line.cursor, c), line.cursor + 1};
}

// The rules for texts without a mask.
class FreeTyping : public Typing {
 public:
  explicit FreeTyping(const EditStyle& edit) : is_criterion_(edit.criterion), is_typed_anew_(edit.figure) {}

  Line type(const Line& line, QChar c) override { return inserted(line, c); }
  Line ordered(const Line& pasted) override { return pasted; }
  bool has_point() const override { return is_criterion_; }
  bool is_typed_anew() const override { return is_typed_anew_; }

 private:
  bool is_criterion_, is_typed_anew_;
};

// Texts with a mask. A typed character is inserted if there is room, else it replaces the one at the cursor.
class MaskedTyping : public Typing {
 public:
  explicit MaskedTyping(TextMask mask) : mask_(std::move(mask)) {}

  // Works on the stored code without marks, then shows it again, so that the marks fall into
  // place. A text that the mask already refuses gets the character as it is.
  Line type(const Line& line, QChar c) override {
    const QString code = plain(line.text);
    const int at = place_of(line.text, line.cursor), room = mask_.capacity();
    if (!mask_.takes(code)) return inserted(line, c);
    // Tests the character behind the part before the cursor. The limit `room - 1` lets a character
    // typed behind a full code be tested in the last place. A refused separator changes nothing;
    // another refused character is kept.
    if (!mask_.takes(code.left(std::min(at, room - 1)) + c)) return is_parting(c) ? line : inserted(line, c);
    // In a full code of four digits, typing 9 behind the 1 of 1234 gives 1934, since 19234 has no
    // room. At the end, 9 is added as a surplus character.
    const QString longer = QString(code).insert(at, c);
    const bool has_room = at >= room || (longer.size() <= room && mask_.takes(longer));
    const QString next = has_room ? longer : QString(code).replace(at, 1, c);
    // The cursor goes to the end of what the code would show up to the typed character, and so
    // passes a mark inserted before it.
    return {shown(next), int(shown(next.left(at + 1)).size())};
  }

  // Types the remaining characters again, because the marks must move when a character before them
  // disappears.
  Line erase(const QString& text, int from, int to) override {
    return ordered(Typing::erase(text, from, to));
  }

  // A mark adds nothing to the stored code, so the count of stored characters is the same before
  // and behind it.
  bool is_mark(const QString& text, int at) const override {
    return place_of(text, at) == place_of(text, at + 1);
  }
  bool is_typed_anew() const override { return true; }
  bool is_code() const override { return true; }
  QString plain(const QString& shown) const override { return mask_.stored(shown); }
  // Characters beyond the capacity are appended to the shown code, so that the user sees what is
  // too much.
  QString shown(const QString& plain) const override {
    return mask_.takes(plain) ? mask_.shown(plain) + plain.mid(mask_.capacity()) : plain;
  }

 private:
  // How many stored characters stand before a place in the text.
  int place_of(const QString& text, int at) const { return int(plain(text.left(at)).size()); }

  TextMask mask_;
};

int whole_digits(const Decimal& number) { return int(write_number(number.truncated()).remove(u'-').size()); }

// Numbers. Thousands separators are inserted and moved while the user types digits, but not once he has typed
// one himself: if he writes 7,7325 for 7.7325, he must not get 77,325.
class NumberTyping : public Typing {
 public:
  explicit NumberTyping(bool grouped) : grouped_(grouped) {}

  // The result is grouped anew after each key: 5 typed behind 1,234 first gives 1,2345 and then
  // 12,345. A text that can't be a number, such as one with a letter, is left ungrouped.
  Line type(const Line& line, QChar c) override {
    // Without any comma in the text, the user's own separators are gone, and the field may group
    // again.
    if (!line.text.contains(u',')) marks_typed_ = false;
    const auto point = line.text.indexOf(u'.');
    // A point typed before or just behind the existing point only moves the cursor behind the existing one.
    const bool is_passed = c == u'.' && point >= 0 && line.cursor <= point + 1;
    if (is_passed) return {line.text, int(point) + 1};
    // When the user types a separator, the field removes those that it has inserted itself. Otherwise the
    // mistake 1250,000 would become 1,250,000.
    if (c == u',' && !std::exchange(marks_typed_, true))
      return inserted({without_marks(line.text), int(without_marks(line.text.left(line.cursor)).size())}, c);

    const Line next = inserted(line, c);
    return marks_typed_ || !is_number_so_far(without_marks(next.text)) ? next : marked(next);
  }

  // Erasing the 2 of 1,234 leaves 1,34, which becomes 134.
  Line erase(const QString& text, int from, int to) override {
    const Line line = Typing::erase(text, from, to);
    return marks_typed_ || !is_number_so_far(without_marks(line.text)) ? line : marked(line);
  }

  // A readable amount loses its currency sign and is grouped by the field, even if it came with
  // separators. In an unreadable one, commas count as the user's own and stay. The cursor keeps
  // its place only if plain() changed nothing.
  Line ordered(const Line& pasted) override {
    const QString amount = plain(pasted.text);
    marks_typed_ = amount.contains(u',');
    if (!read_number(amount)) return pasted;
    return marked({amount, amount == pasted.text ? pasted.cursor : int(amount.size())});
  }

  bool is_text() const override { return false; }
  // `at` must lie inside the text. TypedLine::erase() checks this before it asks.
  bool is_mark(const QString& text, int at) const override { return !marks_typed_ && text[at] == u','; }
  // Amounts come as "Q 1,234.56" from spreadsheets and as "Q.150.00" from letters.
  QString plain(const QString& shown) const override {
    // Keeps a minus sign before the currency: "-Q.150.00" becomes "-150.00".
    static const QRegularExpression currency("^\\s*(-?)\\s*Q\\.?\\s*");
    const QString amount = QString(shown).replace(currency, "\\1").trimmed();
    return read_number(amount) ? without_marks(amount) : shown;
  }
  QString shown(const QString& plain) const override {
    return is_number_so_far(plain) ? marked({plain, 0}).text : plain;
  }

 private:
  static QString without_marks(QString text) { return text.remove(u','); }

  // Also accepts unfinished numbers, such as an empty text, "-" or "12.", because it is asked
  // after each key.
  static bool is_number_so_far(QStringView text) {
    if (text.startsWith(u'-')) text = text.mid(1);
    return text.count(u'.') <= 1 &&
           std::all_of(text.begin(), text.end(), [](QChar c) { return is_digit(c) || c == u'.'; });
  }

  // Counts the characters before the cursor without separators and puts the cursor behind the same
  // character in the new text. At the start it stays 0.
  Line marked(const Line& line) const {
    if (!grouped_) return line;
    const QString digits = without_marks(line.text);
    const int before = int(without_marks(line.text.left(line.cursor)).size());
    const int end = int(digits.contains(u'.') ? digits.indexOf(u'.') : digits.size());
    Line result;
    for (int i = 0; i < digits.size(); ++i) {
      // Counts from the end of the whole part: in 1234567 separators come before indexes 1 and 4,
      // giving 1,234,567. The test of the character before keeps -123 from becoming -,123.
      // Decimals are never grouped, since `i < end` fails there.
      const bool starts_thousand = i > 0 && i < end && (end - i) % 3 == 0 && is_digit(digits[i - 1]);
      if (starts_thousand) result.text += u',';
      result.text += digits[i];
      if (i + 1 == before) result.cursor = int(result.text.size());
    }
    return result;
  }

  bool grouped_;
  // True while the separators in the text are the user's own. Then the field neither moves them
  // nor lets Backspace skip them.
  bool marks_typed_ = false;
};

// Dates as dd/mm/yyyy. The user may type only the digits (030524), or only the first part of a date.
class DateTyping : public Typing {
 public:
  explicit DateTyping(const DatesMeant& meant) : meant_(meant) {}

  // Typing 030524 gives 03, then 03/0, and finally 03/05/24: a slash is inserted only when a digit
  // finds its part full. plain() completes the year later.
  Line type(const Line& line, QChar c) override {
    const auto is_of_date = [](QChar c) { return is_digit(c) || c == u'/'; };
    if (!std::ranges::all_of(line.text, is_of_date)) return inserted(line, c);
    if (is_parting(c)) return part(line);
    if (!is_digit(c)) return inserted(line, c);

    // Finds the part around the cursor and counts its digits. At the start, lastIndexOf() would
    // get -1, which means the last character, so that case is handled apart.
    const auto slash_before = line.cursor == 0 ? -1 : line.text.lastIndexOf(u'/', line.cursor - 1);
    const auto slash_behind = line.text.indexOf(u'/', line.cursor);
    const int number = int(line.text.left(line.cursor).count(u'/'));
    const auto digits = (slash_behind < 0 ? line.text.size() : slash_behind) - slash_before - 1;
    // Day and month have room for two digits, the year for four.
    if (digits < (number < 2 ? 2 : 4)) return inserted(line, c);

    if (line.cursor == line.text.size()) {
      // One digit too many is kept, so that the date is refused: 030520245 isn't a day of 2024.
      if (number == 2) return inserted(line, c);
      return {line.text + u'/' + c, line.cursor + 2};
    }
    // In a full part a digit replaces the next one, also across a slash: 1 typed behind the 03 of
    // 03/05 gives 03/15.
    if (line.text[line.cursor] == u'/') return type({line.text, line.cursor + 1}, c);
    return {QString(line.text).replace(line.cursor, 1, c), line.cursor + 1};
  }

  // A pasted text that is no date stays as it is.
  Line ordered(const Line& pasted) override {
    return read_date(pasted.text, meant_) ? Typing::ordered(pasted) : pasted;
  }

  bool is_text() const override { return false; }
  // A text that is no date is returned as it stands, so that typed_value() can refuse it and quote
  // it.
  QString plain(const QString& shown) const override {
    const std::optional<QDate> date = read_date(shown, meant_);
    return date ? date->toString(u"dd/MM/yyyy") : shown;
  }

 private:
  // Steps over a slash that is already there, and adds none at the start or behind another slash,
  // so no part stays empty. An unchanged line makes TypedLine count the key as a mark.
  static Line part(const Line& line) {
    if (line.cursor < line.text.size() && line.text[line.cursor] == u'/') return {line.text, line.cursor + 1};
    if (line.cursor == 0 || line.text[line.cursor - 1] == u'/') return line;
    // Inserts even a third slash. So the typed text 2012-03-05 becomes 20/12/03/05, which is refused. Without
    // the third slash it would become 20/12/0305, a valid date.
    return inserted(line, u'/');
  }

  DatesMeant meant_;
};

struct Room {
  int whole, places;
};

// The pattern #,##0.00 gives 4 whole digits and 2 places. Without a point there are 0 places.
Room room_in(const QString& pattern) {
  const auto is_place = [](QChar c) { return c == u'#' || c == u'0'; };
  const QString whole = pattern.section(u'.', 0, 0), places = pattern.section(u'.', 1);
  return {int(std::count_if(whole.begin(), whole.end(), is_place)),
          int(std::count_if(places.begin(), places.end(), is_place))};
}

QString quoted(const QString& text) { return u'"' + text + u'"'; }

QString why_not_a_text(const QString& text, const EditStyle& edit, const ColumnType& type) {
  if (!edit.mask.takes(text)) return quoted(text) + " no es un código: aquí solo caben cifras.";
  // The mask's capacity goes before the limit of the edit style, and that before the length of the
  // column. A result of 0 sets no limit.
  const int room = !edit.mask.is_empty() ? edit.mask.capacity() : edit.limit > 0 ? edit.limit : type.length;
  if (room > 0 && text.size() > room)
    return QStringLiteral("El texto tiene %1 caracteres y en este campo caben %2.")
        .arg(text.size())
        .arg(room);
  QString lost;
  ansi::encode(text, &lost);
  return lost.isNull() ? QString() : QStringLiteral("El carácter %1 no se puede guardar.").arg(quoted(lost));
}

// Checks the size first, then the decimals, then the range, and returns the first fault. Negative
// `type.places` set no limit.
QString why_not_in_limits(const Decimal& number, const EditStyle& edit, const ColumnType& type) {
  std::int64_t units = 0;
  const bool is_masked = !edit.pattern.isEmpty();
  const Room room = room_in(edit.pattern);
  const bool has_room = (type.places < 0 || number.to_scale(type.places, units)) &&
                        (!is_masked || whole_digits(number) <= room.whole);
  if (!has_room) return QStringLiteral("La cantidad es demasiado grande para este campo.");
  // A pattern decides over the type: with #,##0.00, 12.345 is refused even if the column holds
  // four places.
  const int places = is_masked ? room.places : type.places;
  if (places >= 0 && number.trimmed().places() > places)
    return places == 0 ? QStringLiteral("En este campo no caben decimales.")
                       : QStringLiteral("En este campo solo caben %1 decimales.").arg(places);
  // Equal bounds mean that there is no range. Otherwise both bounds are allowed values.
  if (edit.spin_from == edit.spin_to ||
      (number >= Decimal(edit.spin_from) && number <= Decimal(edit.spin_to)))
    return {};
  return QStringLiteral("El valor debe estar entre %1 y %2.").arg(edit.spin_from).arg(edit.spin_to);
}

}  // namespace

QString as_typed(const QString& text) {
  static const QRegularExpression unseen("\\p{Cf}"), blank("\\p{Zs}");
  return text.normalized(QString::NormalizationForm_C).remove(unseen).replace(blank, " ");
}

// Breaks at the end go first, or they would leave a blank there: "a\r\nb\n" becomes "a b".
QString in_one_line(const QString& text) {
  static const QRegularExpression last("[\\r\\n\\t]+$"), others("[\\r\\n\\t]+");
  return as_typed(text).remove(last).replace(others, " ");
}

// Cleans the parts before and behind the cursor separately, so that the length of the first is the
// new place of the cursor.
Typing::Line in_one_line(const Typing::Line& pasted) {
  const QString before = in_one_line(pasted.text.left(pasted.cursor));
  return {before + in_one_line(pasted.text.mid(pasted.cursor)), int(before.size())};
}

Typing::Line Typing::erase(const QString& text, int from, int to) {
  return {QString(text).remove(from, to - from), from};
}

// Starts with an empty line and passes each character to the type() of the derived class, which
// inserts the marks. The cursor is the one reached after the last character that stood before it
// in the pasted text.
Typing::Line Typing::ordered(const Line& pasted) {
  const QString text = pasted.text.trimmed();
  Line line;
  int cursor = 0;
  for (int i = 0; i < text.size(); ++i) {
    line = type(line, text[i]);
    if (i < pasted.cursor) cursor = line.cursor;
  }
  return {line.text, cursor};
}

// The pattern of the edit style, if there is one, decides about thousands instead of the format.
// Times, moments and texts without a mask share the free rules.
std::unique_ptr<Typing> typing_for(const EditStyle& edit, const ColumnType& type, const Format& format,
                                   const DatesMeant& meant) {
  switch (type.kind) {
    case Value::Kind::Number:
      return std::make_unique<NumberTyping>(
          (edit.pattern.isEmpty() ? format.source() : edit.pattern).contains(u','));
    case Value::Kind::Date: return std::make_unique<DateTyping>(meant);
    case Value::Kind::Text:
      if (!edit.mask.is_empty()) return std::make_unique<MaskedTyping>(edit.mask);
      [[fallthrough]];
    default: return std::make_unique<FreeTyping>(edit);
  }
}

// `fault` must point to an empty string, because the end of the function takes any text in it as a
// refusal.
std::optional<Value> typed_value(const QString& plain, const EditStyle& edit, const ColumnType& type,
                                 QString* fault) {
  // Blanks count as empty, because the database drops them at the end of a text.
  if (plain.trimmed().isEmpty()) return Value();
  Value value;
  switch (type.kind) {
    case Value::Kind::Number:
      // The limits are checked on the number as typed, before it is rounded to the places of the
      // column.
      if (const auto number = read_number(plain)) {
        *fault = why_not_in_limits(*number, edit, type);
        value = type.places < 0 ? *number : number->rounded(type.places);
      } else {
        *fault = quoted(plain) + " no es un número.";
      }
      break;
    // Reads without `meant`, so a partial date must already have been completed by
    // DateTyping::plain().
    case Value::Kind::Date:
      if (const auto date = read_date(plain))
        value = *date;
      else
        *fault = quoted(plain) + " no es una fecha.";
      break;
    case Value::Kind::Time:
      if (const auto time = read_time(plain))
        value = *time;
      else
        *fault = quoted(plain) + " no es una hora.";
      break;
    case Value::Kind::DateTime:
      if (const auto moment = read_moment(plain))
        value = *moment;
      else
        *fault = quoted(plain) + " no es una fecha.";
      break;
    // The value is set even if the text has a fault; the return statement then drops it.
    default: value = plain; *fault = why_not_a_text(plain, edit, type);
  }
  return fault->isEmpty() ? std::optional(value) : std::nullopt;
}
