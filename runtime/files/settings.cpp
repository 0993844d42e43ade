// Reads profile files, and stores user values and installation values in a file each.
#include "runtime/files/settings.h"

#include <QDir>
#include <QLockFile>
#include <QRegularExpression>
#include <QStandardPaths>

#include "runtime/files/files.h"
#include "runtime/values/ansi.h"
#include "runtime/values/name.h"

namespace {

// Accepts any encoding and line ending, because people use any editor.
QStringList lines_of(const QByteArray& content) {
  QStringList lines = ansi::decode_any(content).split(u'\n');
  for (QString& line : lines)
    if (line.endsWith(u'\r')) line.chop(1);
  return lines;
}

// Reads the files of earlier versions, which grouped names in sections and wrote unusual characters as codes.
namespace earlier {

bool wrote(const QStringList& lines) { return !lines.isEmpty() && lines.first().startsWith(u'['); }

// Replaces codes such as %41 by their characters. The first group of the regular expression `code` matches a
// character's number, the second group an escaped character, such as the quote in `\"`.
QString decoded(QString text, const QRegularExpression& code) {
  qsizetype from = 0;
  for (QRegularExpressionMatch found; (found = code.match(text, from)).hasMatch(); ++from) {
    from = found.capturedStart();
    const QString sign = found.captured(2);
    text.replace(from, found.capturedLength(),
                 sign.isEmpty() ? QChar(found.captured(1).toUShort(nullptr, 16)) : sign.front());
  }
  return text;
}

QString name(const QString& text) {
  static const QRegularExpression code("%(?|U([0-9A-F]{4})|([0-9A-F]{2}))");
  return decoded(text.trimmed(), code);
}

QString value(const QString& text) {
  static const QRegularExpression code(R"(\\(?:x([0-9a-f]{1,4})|(["\\])))");
  QString value = text.trimmed();
  if (value.size() > 1 && value.startsWith(u'"') && value.endsWith(u'"')) value = value.mid(1).chopped(1);
  return decoded(value.startsWith("@@") ? value.mid(1) : value, code);
}

QStringList as_today(const QStringList& lines) {
  QStringList today;
  QString section;
  for (const QString& line : lines) {
    const qsizetype mark = line.indexOf(u'=');
    if (line.startsWith(u'['))
      section = line.startsWith("[General]") ? "" : name(line.section(u']', 0, 0).mid(1)) + u'\\';
    else if (mark > 0)
      today << section + name(line.left(mark)) + u'=' + value(line.mid(mark + 1));
  }
  return today;
}

}  // namespace earlier

// A file with one line for each value: `name=text up to the end of the line`. Upper and lower case are the
// same in names, which may also contain "=": lines are searched for the whole name.
class Values {
 public:
  Values(const Text& path, Readers readers) : path_(path.text()), readers_(readers) {}

  Fault read() {
    if (!QFile::exists(path_)) return {};
    QByteArray content;
    if (Fault fault = read_file(path_, content)) return fault;
    lines_ = lines_of(content);
    lines_.removeAll("");
    if (earlier::wrote(lines_)) lines_ = earlier::as_today(lines_);
    return {};
  }

  std::optional<Text> value(const QString& name) const {
    for (const QString& line : lines_)
      if (const qsizetype start = value_start(line, name)) return Text(line.mid(start));
    return std::nullopt;
  }

  QStringList keys(const QString& above) const {
    QStringList keys;
    for (const QString& line : lines_)
      if (const qsizetype end = line.indexOf(u'\\', above.size() + 1);
          end > 0 && line.startsWith(above + u'\\', Qt::CaseInsensitive))
        keys << line.sliced(above.size() + 1, end - above.size() - 1);
    return keys;
  }

  // Never replaces a file that can't be read, because its other values would be lost.
  Fault set(const QString& name, const QString& value) {
    if (value.contains(u'\n') || value.contains(u'\r')) return "Este valor no cabe en una línea: " + name;
    // Another program may be changing another value. Without this lock, one of the two changes would be lost.
    QLockFile turn(path_ + ".lock");
    if (!turn.lock()) return "No se pudo escribir el archivo " + path_;
    if (Fault fault = read()) return fault;
    lines_.removeIf([&](const QString& line) { return value_start(line, name) > 0; });
    lines_ << name + u'=' + value;
    return write_file(path_, (lines_.join(u'\n') + u'\n').toUtf8(), readers_);
  }

 private:
  // Returns where the value begins in the line, or 0 if the line contains the value of another name.
  static qsizetype value_start(const QString& line, const QString& name) {
    if (!line.startsWith(name, Qt::CaseInsensitive)) return 0;
    const qsizetype mark = line.indexOf(u'=', name.size());
    return mark > 0 && line.mid(name.size(), mark - name.size()).trimmed().isEmpty() ? mark + 1 : 0;
  }

  const QString path_;
  const Readers readers_;
  QStringList lines_;
};

std::optional<Text> value_in(Values values, const QString& name) {
  if (values.read()) return std::nullopt;  // the program's start has already shown this error
  return values.value(name);
}

Values user_values() { return {data_folder() + "/usuario.ini", Readers::OwnerWherePossible}; }
Values installation_values() { return {installation_file(), Readers::OwnerOnly}; }  // it holds passwords

QString path_of(const Text& key, const Text& name) { return key.text() + u'\\' + name.text(); }

}  // namespace

Text profile_value(const Text& file, const Text& section, const Text& key, const Text& missing) {
  QByteArray content;
  if (read_file(file, content)) return missing;
  bool inside = false;
  for (const QString& line : lines_of(content)) {
    const QString trimmed = line.trimmed();
    if (trimmed.startsWith(u'[') && trimmed.endsWith(u']')) {
      inside = Name(trimmed.mid(1, trimmed.size() - 2).trimmed()) == Name(section.text().trimmed());
      continue;
    }
    const qsizetype mark = line.indexOf(u'=');
    if (inside && mark > 0 && Name(line.left(mark).trimmed()) == Name(key))
      return line.mid(mark + 1).trimmed();
  }
  return missing;
}

std::optional<Text> user_value(const Text& key, const Text& name) {
  return value_in(user_values(), path_of(key, name));
}

QStringList user_keys(const Text& key) {
  Values values = user_values();
  return values.read() ? QStringList() : values.keys(key.text());
}

Fault set_user_value(const Text& key, const Text& name, const Text& value) {
  return user_values().set(path_of(key, name), value.text());
}

Fault check_user_values() { return user_values().read(); }

Text data_folder() {
  const QString folder = QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
  if (!QDir(folder).exists() && QDir().mkpath(QFileInfo(folder).path()))
    QDir().mkdir(folder, QFileDevice::ReadOwner | QFileDevice::WriteOwner | QFileDevice::ExeOwner);
  return folder;
}

std::optional<Text> installation_value(const Text& name) {
  return value_in(installation_values(), name.text());
}

Fault set_installation_value(const Text& name, const Text& value) {
  return installation_values().set(name.text(), value.text());
}

Fault check_installation_values() { return installation_values().read(); }

Text installation_file() { return data_folder() + "/instalacion.ini"; }
