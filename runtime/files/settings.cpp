// Reads profiles; keeps the user's values and those of the installation in a file each.
#include "runtime/files/settings.h"

#include <QDir>
#include <QSettings>
#include <QStandardPaths>
#include <QStringDecoder>

#include "runtime/files/files.h"
#include "runtime/values/ansi.h"
#include "runtime/values/name.h"

namespace {

constexpr auto owner_only = QFileDevice::ReadOwner | QFileDevice::WriteOwner;

std::optional<Text> read(const QString& file, const QString& name) {
  const QSettings settings(file, QSettings::IniFormat);
  if (!settings.contains(name)) return std::nullopt;
  return Text(settings.value(name).toString());
}

Fault write(const QString& file, const QString& name, const Text& value) {
  // A file that exists keeps its permissions when it is written anew.
  if (!QFile::exists(file) && !QFile(file).open(QIODevice::NewOnly | QIODevice::WriteOnly, owner_only))
    return "No se pudo escribir el archivo " + file;
  QSettings settings(file, QSettings::IniFormat);
  settings.setValue(name, value.text());
  settings.sync();
  return settings.status() == QSettings::NoError ? Fault() : "No se pudo escribir el archivo " + file;
}

// People write profiles with any editor: in UTF-8, or in Windows-1252, whose accents are no valid UTF-8.
QString written_text(const QByteArray& bytes) {
  QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
  const QString text = utf8(bytes);
  return utf8.hasError() ? ansi::decode(bytes.toStdString()) : text;
}

QString user_file() { return data_folder().text() + "/usuario.ini"; }
QString installation_file() { return data_folder().text() + "/instalacion.ini"; }

QString path_of(const Text& key, const Text& name) {
  return Name(key.text().replace(u'\\', u'/') + u'/' + name.text()).folded();
}

}  // namespace

Text profile_value(const Text& file, const Text& section, const Text& key, const Text& missing) {
  QByteArray content;
  if (read_file(file, content)) return missing;
  const QString lines = written_text(content);
  bool inside = false;
  for (const QString& line : lines.split(u'\n')) {
    const QString text = line.endsWith(u'\r') ? line.chopped(1) : line;
    const QString trimmed = text.trimmed();
    if (trimmed.startsWith(u'[') && trimmed.endsWith(u']')) {
      inside = Name(trimmed.mid(1, trimmed.size() - 2).trimmed()) == Name(section);
      continue;
    }
    const qsizetype mark = text.indexOf(u'=');
    if (inside && mark > 0 && Name(text.left(mark).trimmed()) == Name(key)) return text.mid(mark + 1);
  }
  return missing;
}

std::optional<Text> user_value(const Text& key, const Text& name) {
  return read(user_file(), path_of(key, name));
}

Fault set_user_value(const Text& key, const Text& name, const Text& value) {
  return write(user_file(), path_of(key, name), value);
}

Text data_folder() {
  const QString folder = QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
  if (!QDir(folder).exists() && QDir().mkpath(folder))
    QFile::setPermissions(folder, owner_only | QFileDevice::ExeOwner);
  return folder;
}

std::optional<Text> installation_value(const Text& name) { return read(installation_file(), name.text()); }

Fault set_installation_value(const Text& name, const Text& value) {
  return write(installation_file(), name.text(), value);
}
