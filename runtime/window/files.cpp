// Files and folders of the system.
#include "runtime/window/files.h"

#include <QDir>
#include <QFileInfo>

#include "runtime/datawindow/files/exported.h"

namespace {

QString slashes(const Text& path) { return path.text().replace(u'\\', u'/'); }

// Returns an empty T, which is nullopt for read_file(), and puts the path and the system's reason
// into `fault` unless that is null.
template <class T>
T failed(Text* fault, const QString& path, const QFileDevice& file) {
  if (fault) *fault = QDir::toNativeSeparators(path) + ": " + file.errorString();
  return T();
}

}  // namespace

// An exact name wins. Otherwise only the last part is compared without letter case:
// "datos\INFORME.txt" finds "datos/informe.txt". Without a match the path comes back as written,
// with "/".
Text real_path(const Text& path) {
  const QString wanted = slashes(path);
  if (!QFileInfo::exists(wanted)) {
    const QFileInfo file(wanted);
    for (const QString& name : file.dir().entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot))
      if (name.compare(file.fileName(), Qt::CaseInsensitive) == 0) return file.dir().filePath(name);
  }
  return wanted;
}

// A path that ends with a separator gives an empty name.
Text file_name(const Text& path) { return slashes(path).section(u'/', -1); }

bool file_exists(const Text& path) { return QFileInfo(real_path(path).text()).isFile(); }
bool folder_exists(const Text& path) { return QFileInfo(real_path(path).text()).isDir(); }
// Also creates the missing folders above it, and succeeds if the folder already exists.
bool create_folder(const Text& path) { return QDir().mkpath(slashes(path)); }
bool remove_folder(const Text& path) { return QDir().rmdir(real_path(path).text()); }
bool remove_file(const Text& path) { return QFile::remove(real_path(path).text()); }
Text current_folder() { return QDir::currentPath(); }
bool set_current_folder(const Text& path) { return QDir::setCurrent(real_path(path).text()); }

std::optional<QByteArray> read_file(const Text& path, Text* fault) {
  QFile file(real_path(path).text());
  if (!file.open(QIODevice::ReadOnly)) return failed<std::optional<QByteArray>>(fault, file.fileName(), file);
  QByteArray content = file.readAll();
  // A read that breaks off still returns the bytes so far, so the error must be checked
  // afterwards. An empty file is no failure and gives empty content.
  if (file.error() != QFileDevice::NoError)
    return failed<std::optional<QByteArray>>(fault, file.fileName(), file);
  return content;
}

bool write_file(const Text& path, const QByteArray& content, Text* fault) {
  // An empty reason means success, and `fault` then keeps its former text.
  const QString reason = write_file(slashes(path), [&](const Output& output) {
    output(content);
    return QString();
  });
  if (fault && !reason.isEmpty()) *fault = reason;
  return reason.isEmpty();
}

// Qt replaces the six X with random characters. If the folder can't be created, is_valid() is
// false.
TemporaryFolder::TemporaryFolder()
    : folder_(QDir(slashes(qEnvironmentVariable("TEMP"))).filePath("conta-XXXXXX")) {}

Text TemporaryFolder::path() const { return folder_.path(); }
