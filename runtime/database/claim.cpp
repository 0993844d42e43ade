// Finds out who has a database file open. The system lists the file locks of this computer's users. For other
// computers, each program puts a mark beside the database: an empty file whose name says who has it open.
#include "runtime/database/claim.h"

#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QDateTime>
#include <QDir>
#include <QMultiHash>
#include <QRegularExpression>
#include <QStorageInfo>
#include <QSysInfo>
#include <QUrl>
#include <algorithm>
#include <cerrno>
#include <csignal>

#include "runtime/database/client.h"

using client::Error;

namespace {

QFileInfo process(const QByteArray& id) { return QFileInfo("/proc/" + id + '/'); }

// Some systems hide the processes of other users in /proc. Such a process is recognised because kill() isn't
// permitted for it.
bool is_of_another_user(const QByteArray& id) {
  if (process(id).exists()) return process(id).ownerId() != process("self").ownerId();
  return ::kill(id.toInt(), 0) != 0 && errno == EPERM;
}

bool has_ended(const QString& id) { return ::kill(id.toInt(), 0) != 0 && errno == ESRCH; }

// Network disks have devices like "server:/folder", "//server/folder" or "https://server", whereas
// "/dev/sda:/dev/sdb" is a local disk. Folders that a virtual machine shares with its host may have any
// device name, so they are recognised by their file system.
bool is_remote(const QStorageInfo& disk) {
  static const QRegularExpression server("^(//|[^/]*:)"), shared("gvfs|9p|virtiofs|vboxsf|vmhgfs");
  return QString(disk.device()).contains(server) || QString(disk.fileSystemType()).contains(shared);
}

// The parts of a mark's name. `Installation` identifies the computer, because two may have the same name;
// `Start` changes whenever it is restarted.
enum Who { User, Computer, Installation, Start, Process, Disk };
constexpr const char *own_disk = "local", *network_disk = "red";

bool are_same(const QStringList& one, const QStringList& other, std::initializer_list<Who> words) {
  return std::ranges::all_of(words, [&](Who word) { return one[word] == other[word]; });
}

// Encodes the parts with characters that every disk accepts in a file name: a user may be called OFFICE\ana.
QString in_words(const QStringList& who) {
  QString words;
  for (const QString& word : who) words += QUrl::toPercentEncoding(word, {}, "~") + '~';
  return words;
}

// Returns the parts of a mark's name, or an empty list if the name isn't that of a mark.
QStringList read_mark(const QString& words) {
  QStringList who = words.split('~');
  if (who.size() <= Disk) return {};
  // The marks of earlier versions lack the part `Disk`, because these versions wrote marks only on network
  // disks.
  if (who.size() == Disk + 1) who[Disk] = network_disk;
  for (QString& word : who) word = QUrl::fromPercentEncoding(word.toUtf8());
  return who;
}

// Whether a mark was copied here together with the books. Copying keeps the time of the last write, and
// nobody writes into a mark again, so a copy was created after its last write. Some disks, such as encrypted
// home folders, don't record when a file was created. There the last change of the metadata is used instead,
// except on network disks: new permissions of the shared folder would make valid marks look like copies.
bool is_copy(const QFileInfo& mark, bool is_on_the_network) {
  // In seconds. Even an original mark may seem to be written before it was created, because some disks store
  // times in steps of two seconds, and a network may be slow.
  constexpr int slack = 60;
  QDateTime came = mark.birthTime();
  if (!came.isValid() && !is_on_the_network) came = mark.metadataChangeTime();
  return came.isValid() && mark.lastModified().secsTo(came) > slack;
}

QString in_use(const QString& user, const QString& computer) {
  return QString(
             "Los libros están abiertos: los usa \"%1\" en %2. Si los abrieran dos a la vez, se "
             "perdería lo que salvan. Cierre ahí el programa e inténtelo de nuevo. Para trabajar al mismo "
             "tiempo, páselos a un servidor, como dice README.md.")
      .arg(user.isEmpty() ? "otro usuario" : user, computer);
}

}  // namespace

Claim::Claim(const QString& database)
    : Claim(database, is_remote(QStorageInfo(QFileInfo(database).canonicalPath()))) {}

Claim::Claim(const QString& database, bool is_on_the_network) : file_(database) {
  // If the file can't be opened, the database is on a server and needs no claim, or the engine will report
  // the reason.
  if (!file_.open(QFile::ReadOnly)) return;
  refuse_other_users();
  refuse_other_computers(is_on_the_network);
}

// Returns the numbers of the processes that have the database open: every version of the engine, and database
// tools, lock the file that they work with.
QList<QByteArray> Claim::users() const {
  struct stat about;
  QFile locks("/proc/locks");
  if (::fstat(file_.handle(), &about) != 0 || !locks.open(QFile::ReadOnly)) return {};
  // The line "2: FLOCK  ADVISORY  READ 13868 fe:00:5359637 0 EOF" says that process 13868 has locked file
  // 5359637 on disk fe:00. fstat() may return another number for the disk. So the line of this process, which
  // has locked the database, tells how this list names the database.
  const QByteArray number = ':' + QByteArray::number(quint64(about.st_ino));
  QMultiHash<QByteArray, QByteArray> users;
  QByteArray file;
  for (const QByteArray& line : locks.readAll().split('\n')) {
    const QList<QByteArray> words = line.simplified().split(' ');
    if (words.size() < 6 || words[1] != "FLOCK" || !words[5].endsWith(number)) continue;
    users.insert(words[5], words[4]);
    if (words[4].toInt() == ::getpid()) file = words[5];
  }
  return users.values(file);
}

bool Claim::is_shared() const {
  return std::ranges::any_of(users(), [](const QByteArray& user) { return user.toInt() != ::getpid(); });
}

// Locks the file before looking for other locks: if two programs start at the same moment, at least one sees
// the other.
void Claim::refuse_other_users() const {
  if (::flock(file_.handle(), LOCK_SH | LOCK_NB) != 0) return;
  for (const QByteArray& user : users())
    if (is_of_another_user(user)) throw Error(in_use(process(user).owner(), "esta computadora"));
}

// Puts a mark beside the database: a file whose name says who has the database open. On many network disks a
// computer sees only its own locks. Programs on the computer that owns the disk put a mark there, too,
// because others may reach the folder over the network.
//
// If there is a mark of another computer, nobody can tell whether that computer still uses the file, so the
// database isn't opened. But a mark is deleted if it came with a copy of the books, or with a disk that was
// moved here from another computer. The mark of a program that crashed is deleted at the next start on the
// same computer.
void Claim::refuse_other_computers(bool is_on_the_network) {
  const QStringList self = {process("self").owner(),
                            QSysInfo::machineHostName(),
                            QSysInfo::machineUniqueId().left(8),
                            QSysInfo::bootUniqueId().left(8),
                            QString::number(::getpid()),
                            is_on_the_network ? network_disk : own_disk};
  const QFileInfo database(QFileInfo(file_).canonicalFilePath());
  const QDir folder = database.dir();
  const QString mark = database.fileName() + ".abierto-por-";
  mark_.setFileTemplate(folder.filePath(mark + in_words(self) + "XXXXXX"));
  if ((!mark_.open() || mark_.fileName().isEmpty()) && is_on_the_network)
    throw Error("Los libros están en una carpeta de la red en la que usted no puede escribir: " +
                folder.path());
  for (const QString& name : folder.entryList(QDir::Files)) {
    const QStringList who = name.startsWith(mark) ? read_mark(name.mid(mark.size())) : QStringList();
    if (who.isEmpty()) continue;
    const bool is_here = are_same(who, self, {Installation, Computer}) ||
                         // Recognises this computer even if the network has renamed it.
                         are_same(who, self, {Installation, Start});
    const bool is_on_own_disk = who[Disk] == own_disk && self[Disk] == own_disk;
    const bool is_left = who[Start] == self[Start] ? is_here && has_ended(who[Process])
                                                   : is_here || is_on_own_disk ||
                                                         is_copy(QFileInfo(folder, name), is_on_the_network);
    if (is_left)
      QFile::remove(folder.filePath(name));
    else if (is_on_own_disk || (is_here && are_same(who, self, {User, Disk})))
      // The program that wrote this mark has the same user as this one, so both may have the database open:
      // they share their locks. On this computer's own disk, refuse_other_users() has already checked the
      // user.
      continue;
    else if (is_here)
      throw Error(in_use(who[User], "esta computadora"));
    else
      throw Error(
          in_use(who[User], "la computadora \"" + who[Computer] + '"') +
          QString("\n\nSi esa computadora se apagó sin cerrarlo, abra y cierre ahí el programa. Si ya "
                  "no se puede, o si estos libros son una copia, borre de la carpeta %1 los archivos cuyo "
                  "nombre comienza con %2")
              .arg(folder.path(), mark + name.mid(mark.size()).section('~', 0, 1)));
  }
}
