// Finds out who has a database file open: the system knows it of this computer, and a mark tells the others.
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

// Some systems hide the processes of others.
bool is_of_another_user(const QByteArray& id) {
  if (process(id).exists()) return process(id).ownerId() != process("self").ownerId();
  return ::kill(id.toInt(), 0) != 0 && errno == EPERM;
}

bool has_ended(const QString& id) { return ::kill(id.toInt(), 0) != 0 && errno == ESRCH; }

// Their devices are called "server:/folder", "//server/folder" or "https://server", but "/dev/sda:/dev/sdb"
// is an own one. What a virtual machine sees of its host has any name.
bool is_remote(const QStorageInfo& disk) {
  static const QRegularExpression server("^(//|[^/]*:)"), shared("gvfs|9p|virtiofs|vboxsf|vmhgfs");
  return QString(disk.device()).contains(server) || QString(disk.fileSystemType()).contains(shared);
}

// What the name of a mark says. Two computers may have one name.
enum Who { User, Computer, Installation, Start, Process, Disk };
constexpr const char *own_disk = "local", *network_disk = "red";

bool are_same(const QStringList& one, const QStringList& other, std::initializer_list<Who> words) {
  return std::ranges::all_of(words, [&](Who word) { return one[word] == other[word]; });
}

// Of signs that every disk takes: there are users like OFFICE\ana.
QString in_words(const QStringList& who) {
  QString words;
  for (const QString& word : who) words += QUrl::toPercentEncoding(word, {}, "~") + '~';
  return words;
}

// Empty when it is none.
QStringList read_mark(const QString& words) {
  QStringList who = words.split('~');
  if (who.size() <= Disk) return {};
  if (who.size() == Disk + 1) who[Disk] = network_disk;  // earlier versions left one only there
  for (QString& word : who) word = QUrl::fromPercentEncoding(word.toUtf8());
  return who;
}

// A mark is never written again, and a copy keeps the time of that. Encrypted homes don't tell when a file
// came. Whoever gives a shared folder other permissions changes their marks, too: only an own disk goes by
// it.
bool is_copy(const QFileInfo& mark, bool is_on_the_network) {
  constexpr int slack = 60;  // seconds: some disks count by two, and a network may be slow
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
  if (!file_.open(QFile::ReadOnly)) return;  // on a server, or the engine will say what is wrong with it
  refuse_other_users();
  refuse_other_computers(is_on_the_network);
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

// Many disks of the network know only the locks of their own computer, so each program puts a file there,
// whose name says who it is. Who sees the folder as his own does so, too: he can't know who else reaches it.
//
// What a crash has left goes with the next start on the same computer. Another one's goes where that can't be
// at work here: it came in a copy, or with this disk, which had been its own. Else nobody can tell.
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
                         are_same(who, self, {Installation, Start});  // some networks rename who joins them
    const bool is_on_own_disk = who[Disk] == own_disk && self[Disk] == own_disk;
    const bool is_left = who[Start] == self[Start] ? is_here && has_ended(who[Process])
                                                   : is_here || is_on_own_disk ||
                                                         is_copy(QFileInfo(folder, name), is_on_the_network);
    if (is_left)
      QFile::remove(folder.filePath(name));
    else if (is_on_own_disk || (is_here && are_same(who, self, {User, Disk})))
      continue;  // the system has told of others, or they share their locks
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
