// Converts between Windows-1252 and Unicode, which differ only in the bytes 80 to 9F.
#include "runtime/values/ansi.h"

#include <QStringDecoder>
#include <algorithm>
#include <array>

namespace {

// The characters of the bytes 80 to 9F.
constexpr std::array<char16_t, 32> special = {
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,  //
    0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,  //
    0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,  //
    0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

// The character's byte, or -1 when the character set has none.
int byte_of(QChar character) {
  const char16_t code = character.unicode();
  // Codes outside 80 to 9F are their own bytes. The rest are looked up: "€" (20AC) stands at index
  // 0 and becomes 80, but U+0080 isn't in the table and gives -1.
  if (code < 0x80 || (code >= 0xA0 && code <= 0xFF)) return code;
  const auto found = std::find(special.begin(), special.end(), code);
  return found == special.end() ? -1 : int(0x80 + (found - special.begin()));
}

}  // namespace

namespace ansi {

QChar character_of(unsigned char byte) {
  return byte >= 0x80 && byte < 0xA0 ? QChar(special[byte - 0x80]) : QChar(char16_t(byte));
}

QString decode(std::string_view bytes) {
  QString text(qsizetype(bytes.size()), Qt::Uninitialized);
  std::transform(bytes.begin(), bytes.end(), text.begin(), [](char byte) { return character_of(byte); });
  return text;
}

QString decode_any(const QByteArray& bytes) {
  // Stateless makes a sequence that is cut off at the end an error, so a final "é" of Windows-1252
  // isn't held back as incomplete UTF-8.
  QStringDecoder decoder(QStringDecoder::encodingForData(bytes).value_or(QStringDecoder::Utf8),
                         QStringDecoder::Flag::Stateless);
  // The type must be QString: the conversion to it does the decoding, and hasError() knows the
  // outcome only afterwards.
  const QString text = decoder(bytes);
  return decoder.hasError() ? decode({bytes.constData(), std::size_t(bytes.size())}) : text;
}

QByteArray encode(QStringView text, QString* lost) {
  QByteArray bytes(text.size(), '?');
  bool all_known = true;
  for (qsizetype i = 0; i < text.size(); ++i) {
    const int byte = byte_of(text[i]);
    if (byte >= 0)
      bytes[i] = char(byte);
    else if (std::exchange(all_known, false) && lost)
      *lost = text.mid(i, text[i].isHighSurrogate() ? 2 : 1).toString();
  }
  return bytes;
}

}  // namespace ansi
