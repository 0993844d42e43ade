// Windows-1252, the character set of the database and of its archives. Its unused bytes, 81, 8D, 8F, 90 and
// 9D, become the Unicode characters with the same codes.
#pragma once

#include <QByteArray>
#include <QString>
#include <string_view>

namespace ansi {

QChar character_of(unsigned char byte);

QString decode(std::string_view bytes);
// Decodes a text of unknown encoding. If its first bytes don't tell the encoding, tries UTF-8, and then
// Windows-1252, whose accented letters aren't valid UTF-8.
QString decode_any(const QByteArray& bytes);
// `lost`, if given, receives the first character that Windows-1252 lacks. Such characters are written as "?".
QByteArray encode(QStringView text, QString* lost = nullptr);

}  // namespace ansi
