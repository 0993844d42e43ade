// Windows-1252, the character set of the database and of its archives. Its unused bytes, 81, 8D, 8F, 90 and
// 9D, become the Unicode characters with the same codes.
#pragma once

#include <QByteArray>
#include <QString>
#include <string_view>

namespace ansi {

QChar character_of(unsigned char byte);

QString decode(std::string_view bytes);
// Decodes a text of unknown encoding: the one that its first bytes tell, else UTF-8, or Windows-1252 if the
// text isn't valid UTF-8: the accented letters of Windows-1252 aren't.
QString decode_any(const QByteArray& bytes);
// `lost`, if given, receives the first character that the set lacks; it is written as "?".
QByteArray encode(QStringView text, QString* lost = nullptr);

}  // namespace ansi
