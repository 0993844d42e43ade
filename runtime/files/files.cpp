// Files and folders of the system.
#include "runtime/files/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSaveFile>
#include <QStorageInfo>
#include <cerrno>
#include <csignal>
#include <cstdio>

namespace {

QString slashes(const Text& path) { return path.text().replace(u'\\', u'/'); }

Fault failed(const QString& what, const QString& path, const QString& reason) {
  return QString("%1 %2: %3").arg(what, QDir::toNativeSeparators(path), reason);
}

Fault unless(bool done, const QString& what, const QString& path) {
  return done ? Fault() : failed(what, path, qt_error_string(errno));
}

// Some file systems have no fsync(), which isn't an error.
bool is_on_disk(int file) { return ::fsync(file) == 0 || errno == EINVAL || errno == EOPNOTSUPP; }

// Writes the names in a folder to the disk. Otherwise new files on a memory stick that is pulled out could be
// missing or still have temporary names.
bool write_folder(const QString& path) {
  const int folder = ::open(QFile::encodeName(path).constData(), O_RDONLY | O_DIRECTORY);
  if (folder < 0) return true;
  const int reason = is_on_disk(folder) ? 0 : errno;
  ::close(folder);
  errno = reason;
  return reason == 0;
}

// Creates a private file with private permissions, because some folders refuse to change them later.
bool open(QSaveFile& file, Readers readers) {
  const mode_t usual = ::umask(S_IRWXG | S_IRWXO);
  if (readers == Readers::Everybody) ::umask(usual);
  const bool is_open = file.open(QIODevice::WriteOnly);
  ::umask(usual);
  if (!is_open) return false;
  if (readers != Readers::Everybody) file.setPermissions(QFileDevice::ReadOwner | QFileDevice::WriteOwner);
  // An error here doesn't matter, because write_file() checks the actual permissions.
  file.unsetError();
  return true;
}

bool is_for_others(QFileDevice::Permissions permissions) {
  return (permissions & (QFileDevice::ReadGroup | QFileDevice::ReadOther)) != 0;
}

// %1 is the process number. The name begins with ".", so that none of the user's own folders looks like it.
constexpr const char* temporary_name = ".contabilidad-%1-XXXXXX";

bool is_abandoned(const QString& folder) {
  static const QRegularExpression name("^\\.contabilidad-(\\d+)-[A-Za-z]{6}$");
  const int program = name.match(folder).captured(1).toInt();
  return program > 0 && ::kill(program, 0) != 0 && errno == ESRCH;
}

}  // namespace

Text temporary_folder() {
  return qEnvironmentVariableIsSet("TEMP") ? Text(qEnvironmentVariable("TEMP")) : Text(null);
}

void remove_abandoned_folders() {
  const auto folders = QDir(slashes(temporary_folder()))
                           .entryInfoList({".contabilidad-*"}, QDir::Dirs | QDir::Hidden | QDir::NoSymLinks);
  for (const QFileInfo& folder : folders)
    if (folder.ownerId() == ::getuid() && is_abandoned(folder.fileName()))
      QDir(folder.filePath()).removeRecursively();
}

Text real_path(const Text& path) {
  const QString wanted = slashes(path);
  if (!QFileInfo::exists(wanted)) {
    const QFileInfo file(wanted);
    for (const QString& name : file.dir().entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot))
      if (name.compare(file.fileName(), Qt::CaseInsensitive) == 0) return file.dir().filePath(name);
  }
  return wanted;
}

Text file_name(const Text& path) { return slashes(path).section(u'/', -1); }

bool file_exists(const Text& path) { return QFileInfo(real_path(path).text()).isFile(); }
bool folder_exists(const Text& path) { return QFileInfo(real_path(path).text()).isDir(); }
Text current_folder() { return QDir::currentPath(); }

Value file_time(const Text& path) {
  const QDateTime time = QFileInfo(real_path(path).text()).lastModified();
  return time.isValid() ? Value(time) : null;
}

Fault remove_file(const Text& path) {
  const QString file = real_path(path).text();
  return unless(QFile::remove(file), "No se pudo borrar el archivo", file);
}

qint64 file_size(const Text& path) { return QFileInfo(real_path(path).text()).size(); }
qint64 free_space(const Text& folder) { return QStorageInfo(slashes(folder)).bytesAvailable(); }

Fault set_current_folder(const Text& path) {
  const QString folder = real_path(path).text();
  return unless(QDir::setCurrent(folder), "No se pudo abrir la carpeta", folder);
}

Fault read_file(const Text& path, QByteArray& content) {
  QFile file(real_path(path).text());
  if (file.open(QIODevice::ReadOnly)) content = file.readAll();
  if (file.error() == QFileDevice::NoError) return {};
  return failed("No se pudo leer el archivo", file.fileName(), file.errorString());
}

Fault check_readable(const Text& path) {
  QFile file(real_path(path).text());
  if (file.open(QIODevice::ReadOnly)) return {};
  return failed("No se pudo leer el archivo", file.fileName(), file.errorString());
}

void Output::operator()(const QByteArray& bytes) const {
  // When the disk becomes full, write() stores only a part of the bytes and reports no error. The next
  // write() does, so this loop tries to write the rest.
  for (qint64 at = 0, written; at < bytes.size(); at += written)
    if ((written = device_.write(bytes.constData() + at, bytes.size() - at)) <= 0) return;
}

bool others_can_read(const Text& path) { return is_for_others(QFile::permissions(real_path(path).text())); }

Fault write_file(const Text& path, const std::function<Fault(const Output&)>& write, Readers readers) {
  constexpr const char* not_written = "No se pudo escribir el archivo";
  QSaveFile file(slashes(path));
  if (open(file, readers)) {
    if (readers == Readers::OwnerOnly && is_for_others(file.permissions()))
      return failed(not_written, file.fileName(), "en esa carpeta lo podrían leer otras personas");
    if (Fault fault = write(Output(file))) return fault;
    // commit() alone would overlook an error in the last bytes.
    if (file.error() == QFileDevice::NoError && file.flush()) {
      // Without this, the new file could be empty after a power failure.
      if (!is_on_disk(file.handle())) return unless(false, not_written, file.fileName());
      if (file.commit())
        return unless(write_folder(QFileInfo(file.fileName()).canonicalPath()), not_written, file.fileName());
    }
    // If the disk became full during the last write, only a second attempt reports this.
    if (file.isOpen()) (void)file.flush();
  }
  return failed(not_written, file.fileName(), file.errorString());
}

Fault write_file(const Text& path, const QByteArray& content, Readers readers) {
  return write_file(
      path,
      [&](const Output& output) {
        output(content);
        return Fault();
      },
      readers);
}

TemporaryFolder::TemporaryFolder(const Text& parent)
    : folder_(slashes(parent) + '/' + QString(temporary_name).arg(::getpid())) {}

Text TemporaryFolder::path() const { return folder_.path(); }
