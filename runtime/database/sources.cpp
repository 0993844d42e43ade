// Reads the connect text by position, since a password may hold any character, and looks the source up.
#include "runtime/database/sources.h"

#include <odbcinst.h>

#include <array>

namespace {

struct OwnDatabase {
  QString source_name, path;
};
OwnDatabase& own_database() {
  static OwnDatabase own;
  return own;
}

QString entry(const QString& source, const char* key) {
  std::array<char, 1024> value{};
  SQLGetPrivateProfileString(source.toUtf8().constData(), key, "", value.data(), int(value.size()),
                             "odbc.ini");
  return QString::fromUtf8(value.data()).trimmed();
}

}  // namespace

void set_own_database(const QString& source_name, const QString& path) {
  own_database() = {source_name, path};
}

DataSource read_connect_text(const QString& connect_text) {
  static const QString user_mark = ";USER=", password_mark = ";PASSWORD=";
  QString text = connect_text;
  if (const qsizetype quote = text.indexOf('\''); quote >= 0)
    text = text.mid(quote + 1, text.lastIndexOf('\'') - quote - 1);

  DataSource source;
  const qsizetype user = text.indexOf(user_mark);
  const qsizetype password = text.indexOf(password_mark, user < 0 ? 0 : user);
  if (user >= 0) source.user = text.mid(user + user_mark.size(), password - user - user_mark.size());
  if (password >= 0) source.password = text.mid(password + password_mark.size());
  source.text = text.left(user);

  // An empty name isn't looked up, because the look-up would find the first source in odbc.ini.
  const QString name = source.text.section(';', 0, 0).section('=', 1).trimmed();
  if (name.isEmpty()) return source;
  // The source's entry "Charset" isn't read, because the server converts all texts to the connection's
  // character set.
  source.database = name == own_database().source_name ? own_database().path : entry(name, "Dbname");
  if (source.database.isEmpty()) source.database = entry(name, "Database");
  return source;
}
