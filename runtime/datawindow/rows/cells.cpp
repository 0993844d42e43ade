// Packs values into cells, and unpacks them.
#include "runtime/datawindow/rows/cells.h"

#include <cstring>
#include <stdexcept>

#include "runtime/datawindow/rows/collation.h"
#include "runtime/values/ansi.h"

namespace {

using Cell = Cells::Cell;

constexpr std::int64_t first_day = 2440588;  // 01/01/1970 as a Julian day

// A text's cell: position in `store_` (36 bits), length (26 bits), whether it is foreign (UTF-16).
constexpr int length_bits = 26;
constexpr std::size_t longest_text = (std::size_t(1) << length_bits) - 1;
constexpr Cell text_tail = (Cell(1) << (length_bits + 1)) - 1;

// The cell of a number without fixed places: units (58 bits), places (5 bits), and 0 as the last bit. If it
// has too many digits: its position in `store_`, and 1 as the last bit.
constexpr int units_shift = 6;
// This is 2^57 - 1, so that the signed units still fit after the shift by 6 bits.
constexpr Cell most_units = (Cell(1) << (63 - units_shift)) - 1;
struct LongNumber {
  Decimal::Wide units;
  int places;
};

constexpr std::size_t recent_count = 4096;  // a power of two, so that `%` is quick
constexpr std::size_t few_rows = 64;        // with fewer rows, looking for repeated texts isn't worth it

// A text in the database's character set, or in UTF-16 if that set lacks a character.
class Bytes {
 public:
  explicit Bytes(const QString& text) : text_(text) {
    QString lost;
    ansi_ = ansi::encode(text, &lost);
    is_foreign = !lost.isNull();
  }
  std::string_view view() const {
    if (!is_foreign) return {ansi_.constData(), std::size_t(ansi_.size())};
    return {reinterpret_cast<const char*>(text_.constData()), std::size_t(text_.size()) * sizeof(QChar)};
  }
  bool is_foreign;

 private:
  QString text_;
  QByteArray ansi_;
};

}  // namespace

// probe() turns such a number into null, so ask this first if the loss matters.
bool Cells::is_too_large(const Value& value) const {
  Cell units;
  return type_.kind == Value::Kind::Number && !is_free_number() && !value.is_null() &&
         !value.number().to_scale(type_.places, units);
}

// Unlike probe(), moves kept_ behind the bytes that were written, so that the next write() doesn't
// overwrite them.
Cell Cells::cell(const Value& value) {
  if (is_text() && !value.is_null()) {
    const Bytes bytes(value.text());
    return keep(bytes.view(), bytes.is_foreign);
  }
  const Cell cell = probe(value);
  kept_ = store_.size();
  return cell;
}

// Makes a cell to compare with, not to store: the bytes of a text or a long number lie behind
// kept_, and the next write() replaces them.
Cell Cells::probe(const Value& value) const {
  if (value.is_null()) return null;
  switch (type_.kind) {
    case Value::Kind::Text: {
      const Bytes bytes(value.text());
      return text_cell(bytes.view(), bytes.is_foreign);
    }
    case Value::Kind::Number: {
      if (is_free_number()) return number_cell(value.number());
      Cell units;
      return value.number().to_scale(type_.places, units) ? units : null;
    }
    case Value::Kind::Date: return value.date().toJulianDay() - first_day;
    case Value::Kind::Time: return value.time().msecsSinceStartOfDay();
    case Value::Kind::DateTime: return value.moment().toMSecsSinceEpoch();
    case Value::Kind::Null: break;
  }
  return null;
}

// Looks a text up in a table of recent ones, so that repeated texts share their bytes. If two
// texts meet in one entry, the later replaces the earlier. A text may then be stored twice, which
// same() allows for.
Cell Cells::keep(std::string_view bytes, bool foreign) {
  if (cells_.size() < few_rows) {
    const Cell cell = text_cell(bytes, foreign);
    kept_ = store_.size();
    return cell;
  }
  if (recent_.empty()) recent_.resize(recent_count);
  const std::size_t hash = qHashBits(bytes.data(), bytes.size());
  const auto mark = std::uint32_t(hash >> 32);
  Recent& recent = recent_[hash % recent_count];
  // The mark, the upper half of the hash, can reject a different text without reading its bytes.
  // The flag must match too, because the same bytes mean another text in UTF-16.
  if (recent.cell == null || recent.mark != mark || is_foreign(recent.cell) != foreign ||
      this->bytes(recent.cell) != bytes) {
    recent = {mark, text_cell(bytes, foreign)};
    kept_ = store_.size();
  }
  return recent.cell;
}

// The length counts bytes, not characters. For 3 bytes at position 10, the cell is 10 * 2^27 + 3 *
// 2 = 1342177286, and 1 more if the text is foreign.
Cell Cells::text_cell(std::string_view bytes, bool foreign) const {
  // A greater length would run into the bits of the position.
  if (bytes.size() > longest_text) throw std::length_error("A text of more than 64 MB");
  return Cell(write(bytes)) << (length_bits + 1) | Cell(bytes.size()) << 1 | Cell(foreign);
}

Cell Cells::number_cell(const Decimal& number) const {
  // Removes trailing zeros, so that 5.0 and 5 have the same cell. Numbers that are too long for a cell are
  // stored outside it, and only same() can compare them.
  const Decimal trimmed = number.trimmed();
  if (!trimmed.is_defined()) return null;
  const Decimal::Wide units = trimmed.units();
  // For 12.5, which is 125 units with 1 place, the cell is 125 * 64 + 1 * 2 = 8002.
  if (units >= -most_units && units <= most_units) return Cell(units) << units_shift | trimmed.places() << 1;
  const LongNumber digits{units, trimmed.places()};
  return Cell(write({reinterpret_cast<const char*>(&digits), sizeof digits})) << 1 | 1;
}

// Cuts off what probe() has left behind kept_, then appends. The store can move when it grows, so
// don't hold a view from bytes() across this call.
std::size_t Cells::write(std::string_view bytes) const {
  store_.resize(kept_);
  store_.insert(store_.end(), bytes.begin(), bytes.end());
  return kept_;
}

Value Cells::value(Cell cell) const {
  if (cell == null) return {};
  switch (type_.kind) {
    case Value::Kind::Text: return text(cell);
    case Value::Kind::Number: return number(cell);
    case Value::Kind::Date: return QDate::fromJulianDay(cell + first_day);
    case Value::Kind::Time: return QTime::fromMSecsSinceStartOfDay(int(cell));
    case Value::Kind::DateTime: return QDateTime::fromMSecsSinceEpoch(cell, Qt::UTC);
    case Value::Kind::Null: break;
  }
  return {};
}

QString Cells::text(Cell cell) const {
  // Null and an empty text look the same to the caller, who must check the cell to tell them
  // apart.
  if (cell == null) return QString("");
  const std::string_view held = bytes(cell);
  if (!is_foreign(cell)) return ansi::decode(held);
  QString text(qsizetype(held.size() / sizeof(QChar)), Qt::Uninitialized);
  std::memcpy(text.data(), held.data(), held.size());
  return text;
}

bool Cells::is_foreign(Cell cell) const { return cell != null && is_text() && (cell & 1); }

// Needs the cell of a text that isn't null, because it takes the position straight from the bits.
std::string_view Cells::bytes(Cell cell) const {
  return {store_.data() + (cell >> (length_bits + 1)), std::size_t(cell >> 1) & longest_text};
}

Decimal Cells::number(Cell cell) const {
  if (!is_free_number()) return Decimal::scaled(cell, type_.places);
  // The shift keeps the sign. From 8002 come 8002 >> 6 = 125 units and 4001 & 31 = 1 place.
  if (!(cell & 1)) return Decimal::scaled(cell >> units_shift, int(cell >> 1 & 31));
  LongNumber digits;
  std::memcpy(&digits, store_.data() + (cell >> 1), sizeof digits);
  return Decimal::scaled(digits.units, digits.places);
}

bool Cells::same(Cell a, Cell b) const {
  if (a == b) return true;
  if (a == null || b == null) return false;
  // Compares length and flag before it reads any bytes. Equal texts may have different positions.
  if (is_text()) return ((a ^ b) & text_tail) == 0 && bytes(a) == bytes(b);
  // Short numbers are trimmed, so different cells mean different numbers. Two long ones differ in
  // position even if they are equal, and must be unpacked.
  return is_free_number() && (a & b & 1) && number(a) == number(b);
}

// Cells that same() calls equal must have equal hashes, so this uses the contents of texts and
// long numbers, not their positions.
std::size_t Cells::hash(Cell cell) const {
  if (is_text() && cell != null) {
    const std::string_view held = bytes(cell);
    return qHashBits(held.data(), held.size());
  }
  if (is_free_number() && cell != null && (cell & 1)) return qHash(Value(number(cell)));
  return qHash(quint64(cell), 1);
}

// For texts and numbers without fixed places, neither cell may be null unless both are.
std::strong_ordering Cells::compare(Cell a, Cell b) const {
  if (a == b) return std::strong_ordering::equal;
  if (is_free_number()) return number(a) <=> number(b);
  if (!is_text()) return a <=> b;
  if (is_foreign(a) || is_foreign(b)) return collation::compare(text(a), text(b));
  return collation::compare(bytes(a), bytes(b));
}

// Returns an unsigned key for sorting, with null first. Unless is_decided_by_rank() is true, cells
// of equal rank still need compare().
std::uint64_t Cells::rank(Cell cell) const {
  if (cell == null) return 0;
  constexpr std::uint64_t middle = std::uint64_t(1) << 63;
  if (is_text()) {
    // + 1: an empty text comes after null.
    return 1 + (is_foreign(cell) ? collation::rank(text(cell)) : collation::rank(bytes(cell)));
  }
  // Adding 2^63 carries the signed order over to unsigned numbers: -1 becomes 2^63 - 1, and 0
  // becomes 2^63.
  return std::uint64_t(is_free_number() ? number(cell).whole() : cell) + middle;
}

bool Cells::is_decided_by_rank() const { return !is_text() && !is_free_number(); }
