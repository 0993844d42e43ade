// Windows-1252, the character set of the database and of its archives. The bytes 81, 8D, 8F, 90 and 9D,
// which it leaves unused, stand for the same code.
#pragma once

#include <QByteArray>
#include <QString>
#include <string_view>

namespace ansi {

QChar character_of(unsigned char byte);

QString decode(std::string_view bytes);
// Of a text that doesn't tell how it is written: as its first bytes say, in UTF-8, or in Windows-1252, whose
// accents are no valid UTF-8.
QString decode_any(const QByteArray& bytes);
// `lost`, when given, receives the first character that the set lacks; it is written as "?".
QByteArray encode(QStringView text, QString* lost = nullptr);

}  // namespace ansi
