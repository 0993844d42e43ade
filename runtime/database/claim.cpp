// Finds out who has a database file open: on this computer the system knows it.
#include "runtime/database/claim.h"

#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QDir>
#include <QMultiHash>
#include <QStorageInfo>
#include <QSysInfo>
#include <cerrno>
#include <csignal>

#include "runtime/database/client.h"

using client::Error;

namespace {

QFileInfo process(const QByteArray& id) { return QFileInfo("/proc/" + id + '/'); }

// Some systems hide the processes of others.
bool is_of_another_user(const QByteArray& id) {
  if (process(id).exists()) return process(id).ownerId() != process("self").ownerId();
  return ::kill(id.toInt(), 0) != 0 && errno == EPERM;
}

bool has_ended(const QString& id) { return ::kill(id.toInt(), 0) != 0 && errno == ESRCH; }

// Their devices are called "server:/folder", "//server/folder" or "https://server".
bool is_remote(const QStorageInfo& disk) {
  return disk.device().contains(':') || disk.device().startsWith("//") ||
         disk.fileSystemType().contains("gvfs");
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
    : Claim(database, is_remote(QStorageInfo(QFileInfo(database).path()))) {}

Claim::Claim(const QString& database, bool is_on_the_network) : file_(database) {
  if (!file_.open(QFile::ReadOnly)) return;  // on a server, or the engine will say what is wrong with it
  refuse_other_users();
  if (is_on_the_network) refuse_other_computers();
}

// Engines of all versions lock the file that they work with, and so do database tools. Here it is done before
// looking: of two who come at the same moment, none overlooks the other.
void Claim::refuse_other_users() const {
  struct stat about;
  if (::flock(file_.handle(), LOCK_SH | LOCK_NB) != 0 || ::fstat(file_.handle(), &about) != 0) return;
  QFile locks("/proc/locks");
  if (!locks.open(QFile::ReadOnly)) return;
  // "2: FLOCK  ADVISORY  READ 13868 fe:00:5359637 0 EOF": a process, and a file by its disk and number. Some
  // disks have two names, so the own line tells which one stands here.
  const QByteArray number = ':' + QByteArray::number(quint64(about.st_ino));
  QMultiHash<QByteArray, QByteArray> users;
  QByteArray file;
  for (const QByteArray& line : locks.readAll().split('\n')) {
    const QList<QByteArray> words = line.simplified().split(' ');
    if (words.size() < 6 || words[1] != "FLOCK" || !words[5].endsWith(number)) continue;
    users.insert(words[5], words[4]);
    if (words[4].toInt() == ::getpid()) file = words[5];
  }
  for (const QByteArray& user : users.values(file))
    if (is_of_another_user(user)) throw Error(in_use(process(user).owner(), "esta computadora"));
}

// Many such disks know only the locks of their own computer, so each program puts a file there, whose name
// says who it is. What a crash has left goes with the next start on the same computer: nobody else can tell
// whether that one still works.
void Claim::refuse_other_computers() {
  enum Who { User, Computer, Installation, Start, Process };  // the computer's name may be another one's, too
  const QStringList self = {process("self").owner(), QSysInfo::machineHostName(),
                            QSysInfo::machineUniqueId().left(8), QSysInfo::bootUniqueId().left(8),
                            QString::number(::getpid())};
  const QFileInfo database(QFileInfo(file_).canonicalFilePath());
  const QDir folder = database.dir();
  const QString mark = database.fileName() + ".abierto-por-";
  mark_.setFileTemplate(folder.filePath(mark + self.join('~') + "~XXXXXX"));
  if (!mark_.open() || mark_.fileName().isEmpty())
    throw Error("Los libros están en una carpeta de la red en la que usted no puede escribir: " +
                folder.path());
  for (const QString& name : folder.entryList(QDir::Files)) {
    if (!name.startsWith(mark)) continue;
    const QStringList who = name.mid(mark.size()).split('~');
    if (who.size() <= Process) continue;
    const bool is_here = who[Computer] == self[Computer] && who[Installation] == self[Installation];
    if (is_here && (who[Start] != self[Start] || has_ended(who[Process])))
      QFile::remove(folder.filePath(name));
    else if (is_here && who[User] != self[User])
      throw Error(in_use(who[User], "esta computadora"));
    else if (!is_here)
      throw Error(
          in_use(who[User], "la computadora \"" + who[Computer] + '"') +
          QString("\n\nSi esa computadora se apagó sin cerrarlo, abra y cierre ahí el programa. Si ya "
                  "no se puede, borre de la carpeta %1 los archivos cuyo nombre comienza con %2")
              .arg(folder.path(), mark + who[User] + '~' + who[Computer]));
  }
}
