// Builds a folder that the engine takes for its installation. This folder contains the program's own
// settings, because with the system's settings several processes couldn't open one database. It also contains
// copies of the character sets, and links to everything else in the system's installation.
#include "runtime/database/engine.h"

#include <QCoreApplication>
#include <QDir>
#include <QLibrary>
#include <clocale>
#include <filesystem>
#include <functional>
#include <system_error>
#include <vector>

#include "runtime/files/files.h"

#ifdef Q_OS_LINUX
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#endif

namespace fs = std::filesystem;

namespace {

constexpr const char* settings = R"(# Written by the program at its start.
# Several processes may open the database.
ServerMode = Classic
# Seconds after which one that waits finds out that another was killed.
DeadlockTimeout = 1
# A file of this machine is never looked for on a server.
Providers = Remote, Engine12
# Pages of 16 KB for each connection.
DefaultDbCachePages = 4096
# Sorts stay in memory up to this size.
TempCacheLimit = 512M
# A megabyte for each connection. Where this table grows on a full disk, the program ends.
LockMemSize = 8M
UdfAccess = None
)";

// Returns the folder in which the system has installed Firebird 3, or "" if it hasn't.
fs::path installation() {
  std::error_code ignored;
  std::vector<fs::path> candidates;
  for (const char* libraries : {"/usr/lib", "/usr/lib64"}) {
    candidates.push_back(fs::path(libraries) / "firebird/3.0");
    candidates.push_back(fs::path(libraries) / "firebird");
    for (const auto& folder : fs::directory_iterator(libraries, ignored))
      candidates.push_back(folder.path() / "firebird/3.0");
  }
  candidates.push_back("/opt/firebird");
  for (const fs::path& candidate : candidates)
    if (fs::exists(candidate / "plugins", ignored) && fs::exists(candidate / "intl", ignored))
      return candidate;
  return {};
}

void write(const fs::path& path, const QByteArray& content) {
  const QString name = QString::fromStdString(path.string());
  QByteArray present;
  if (!read_file(name, present) && present == content) return;
  if (write_file(name, content))
    throw fs::filesystem_error("write", path, std::make_error_code(std::errc::io_error));
}

// Makes a file under a temporary name and then renames it, because programs that are running must keep the
// old file that they have open. The temporary name contains the process number, because another program that
// starts now may be making the same file.
void replace(const fs::path& path, const std::function<void(const fs::path&)>& make) {
  const fs::path unfinished = path.string() + "." + std::to_string(QCoreApplication::applicationPid());
  fs::remove(unfinished);
  try {
    make(unfinished);
    fs::rename(unfinished, path);
  } catch (const fs::filesystem_error&) {
    std::error_code ignored;
    fs::remove(unfinished, ignored);  // or each failed start would leave an unfinished file
    throw;
  }
}

void link(const fs::path& target, const fs::path& link) {
  std::error_code ignored;
  if (fs::read_symlink(link, ignored) == target) return;
  // In copies of the data folder, such as one from a zip, the links may have become folders, which rename()
  // can't replace.
  if (fs::is_directory(fs::symlink_status(link, ignored))) fs::remove_all(link);
  replace(link, [&](const fs::path& unfinished) { fs::create_symlink(target, unfinished); });
}

// The character sets are copied because other database tools don't find them through links.
void copy_files(const fs::path& from, const fs::path& to) {
  fs::create_directories(to);
  for (const auto& file : fs::directory_iterator(from)) {
    const fs::path copy = to / file.path().filename();
    std::error_code missing;
    if (fs::last_write_time(copy, missing) == fs::last_write_time(file) && !missing) continue;
    replace(copy, [&](const fs::path& unfinished) {
      fs::copy_file(file, unfinished);
      fs::last_write_time(unfinished, fs::last_write_time(file));
    });
  }
}

bool load(const fs::path& library) {
  QLibrary file(QString::fromStdString(fs::canonical(library).string()));
  file.setLoadHints(QLibrary::PreventUnloadHint);
  return file.load();
}

// Loads the library with the character sets, because the engine can't load it itself if the path of the data
// folder contains a link. The data folder has a copy of this library, but some disks don't allow loading
// libraries. Then a link to the system's library replaces the copy.
bool load_character_sets(const fs::path& installed, const fs::path& home) {
  const fs::path library = "intl/libfbintl.so";
  if (load(home / library)) return true;
  link(installed / library, home / library);
  return load(home / library);
}

// The engine needs some disk space to start, and reports no error if there is none. So `set_up_engine()`
// checks the free space itself.
constexpr std::uintmax_t least_space = 8 << 20;
bool is_full(const fs::path& disk) {
  std::error_code unknown;
  const fs::space_info space = fs::space(disk, unknown);
  return !unknown && space.available < least_space;
}

// In bytes: more than a single statement adds to a database file.
constexpr off_t room_to_grow = 16 << 20;

// Reserves disk space for a part of a file, which may lie behind its end. Returns false if the disk is full.
bool reserve(const fs::path& file, std::uintmax_t from, std::uintmax_t length) {
#ifdef Q_OS_LINUX
  const int handle = ::open(file.c_str(), O_RDWR | O_CLOEXEC);
  if (handle < 0) return true;
  const int error = ::fallocate(handle, FALLOC_FL_KEEP_SIZE, off_t(from), off_t(length)) == 0 ? 0 : errno;
  ::close(handle);
  return error != ENOSPC && error != EDQUOT && error != EFBIG;
#else
  return true;
#endif
}

}  // namespace

QString set_up_engine(const QString& folder) {
  const fs::path installed = installation();
  if (installed.empty())
    return "En esta computadora falta el motor de base de datos Firebird 3 (en Debian, el paquete "
           "firebird3.0-server-core).";
  const fs::path disk = QDir(folder).absolutePath().toStdString(), home = disk / "firebird";
  const QString when_full =
      "El disco está lleno. Libere espacio para la carpeta de datos del programa: " + folder;
  try {
    fs::create_directories(home / "lock");
    for (const auto& part : fs::directory_iterator(installed)) {
      const fs::path name = part.path().filename();
      if (name == "intl")
        copy_files(part, home / name);
      else if (name != "firebird.conf")
        link(part, home / name);
    }
    if (is_full(disk)) return when_full;
    write(home / "firebird.conf", settings);
    if (!load_character_sets(installed, home))
      return "El motor de base de datos Firebird 3 está dañado. Instálelo de nuevo (en Debian, el paquete "
             "firebird3.0-server-core).";
  } catch (const fs::filesystem_error& error) {
    // Copying to a full disk may fail with an error that suggests a broken disk.
    if (is_full(disk)) return when_full;
    return "No se puede preparar la carpeta de datos del programa.\n\n" +
           QString::fromStdString(error.path1().string()) + ": " + qt_error_string(error.code().value());
  }
  // Qt writes file names in UTF-8 whatever the desktop's settings, so the engine must read them as UTF-8,
  // too.
  std::setlocale(LC_CTYPE, "C.UTF-8");
  // Otherwise libraries would write 12,5 instead of 12.5 into files, and read 12.5 as 12.
  std::setlocale(LC_NUMERIC, "C");
  qputenv("FIREBIRD", QByteArray::fromStdString(home.string()));
  qputenv("FIREBIRD_LOCK", QByteArray::fromStdString((home / "lock").string()));
  return {};
}

bool reserve_shared_space() {
  std::error_code ignored;
  for (const auto& file : fs::directory_iterator(qgetenv("FIREBIRD_LOCK").toStdString(), ignored))
    if (!reserve(file, 0, file.file_size(ignored))) return false;
  return true;
}

bool RoomToGrow::reserve() {
#ifdef Q_OS_LINUX
  struct stat file;
  // If the database is on a server, there is no such file here, and the server reserves its own space.
  if (::stat(file_.c_str(), &file) != 0 || file.st_size == size_) return true;
  // Reserves more only when half of the last reserve is used up. A needless call might fail, because some
  // systems want free space for the whole reserve, even if the file already has a part of it.
  const bool has_half = off_t(file.st_blocks) * 512 >= file.st_size + room_to_grow / 2;
  if (!has_half && !::reserve(file_, file.st_size, room_to_grow)) return false;
  size_ = file.st_size;
#endif
  return true;
}
