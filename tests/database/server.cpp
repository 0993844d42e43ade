// Starts the installed server from a folder of its own, so that this computer's own server isn't touched.
#include "tests/database/server.h"

#include <QElapsedTimer>
#include <QFile>
#include <QTcpServer>
#include <QThread>
#include <csignal>
#include <filesystem>

#include "runtime/database/connection.h"

namespace {

// Replaces what the file held. The text may stay in the buffer of QFile until its destructor
// closes the file, so it is complete on disk only when this function returns.
void write(const QString& path, const QString& text) {
  QFile file(path);
  if (!file.open(QFile::WriteOnly) || file.write(text.toUtf8()) < 0) qFatal("%s", qUtf8Printable(path));
}

// Listening without a port number lets the operating system choose a free one. The probe closes on
// return, so that the server can listen there.
int free_port() {
  QTcpServer probe;
  probe.listen(QHostAddress::LocalHost);
  return probe.serverPort();
}

}  // namespace

// The port is chosen first, because firebird.conf and odbc.ini both name it. The settings and the
// environment must be complete before make_user() and start() run programs that read them.
Server::Server(const QString& database) : port_(free_port()) {
  // Copies the folder of the tests' engine, with other settings and without the locks of running tests.
  const std::filesystem::path home = folder_.path().toStdString();
  for (const auto& part : std::filesystem::directory_iterator(qgetenv("FIREBIRD").toStdString()))
    if (part.path().filename() != "lock")
      std::filesystem::copy(
          part, home / part.path().filename(),
          std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
  std::filesystem::create_directory(home / "lock");
  // The copy above keeps links as links. Removing the name first makes the next line create a new
  // file here instead of writing through a link into the folder of the tests' engine.
  QFile::remove(folder_.filePath("databases.conf"));
  write(folder_.filePath("databases.conf"), "");
  write(folder_.filePath("firebird.conf"), QString("RemoteServicePort = %1\n"
                                                   "RemoteBindAddress = localhost\n"
                                                   "SecurityDatabase = %2\n"
                                                   "TcpRemoteBufferSize = 32767\n"
                                                   "UserManager = Srp\nAuthServer = Srp\nAuthClient = Srp\n")
                                               .arg(port_)
                                               .arg(folder_.filePath("users.fdb")));
  // The process keeps this environment for isql-fb and for each later start(), so both work with
  // this folder. The test program's own FIREBIRD stays as it is.
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("FIREBIRD", folder_.path());
  environment.insert("FIREBIRD_LOCK", folder_.filePath("lock"));
  process_.setProcessEnvironment(environment);

  make_user();
  // By default the path comes from a temporary TestDatabase, which lives only until the expression
  // that creates the server ends, so its file is copied here and not used in place.
  QFile::copy(database, folder_.filePath("libros.fdb"));
  // The source "vacía" leads to users.fdb, a database that can be opened but has none of the
  // program's tables.
  write(folder_.filePath("odbc.ini"), QString("[oficina]\nDriver = Firebird\nDbname = %1\nCharset = WIN1252\n"
                                              "[vacía]\nDatabase = localhost/%2:%3\n")
                                          .arg(address())
                                          .arg(port_)
                                          .arg(folder_.filePath("users.fdb")));
  // This changes the test program itself, which reads its data sources only once, so it must
  // happen before the first connection through a source.
  qputenv("ODBCINI", folder_.filePath("odbc.ini").toLocal8Bit());
  start();
}

// Creates the user before the server starts, because then no password is needed.
void Server::make_user() {
  // In SQL a doubled apostrophe stands for one, so 'a'';b=c' is the password a';b=c that start()
  // uses. Its apostrophe, semicolon and equals sign are also the marks that divide a connect text.
  process_.start("isql-fb", {"-quiet", "-user", "SYSDBA"});
  process_.write("CREATE DATABASE '" + folder_.filePath("users.fdb").toUtf8() + "';\n");
  process_.write("CREATE USER sysdba PASSWORD 'a'';b=c';\nCOMMIT;\n");
  // isql-fb ends when its input ends. If the channel stayed open, the wait below would run into
  // its time limit.
  process_.closeWriteChannel();
  if (!process_.waitForFinished() || process_.exitCode() != 0)
    qFatal("%s", process_.readAllStandardError().constData());
}

void Server::start() {
  process_.start("/usr/sbin/firebird", QStringList());
  if (!process_.waitForStarted()) qFatal("The package firebird3.0-server is missing");
  QElapsedTimer waiting;
  waiting.start();
  // A started process may not accept connections yet, so this tries every 20 ms until one
  // succeeds, and gives up with the last error after 20 seconds. The trial connection ends with
  // the loop.
  for (Connection bd; !bd.open(address(), "SYSDBA", "a';b=c"); QThread::msleep(20))
    if (waiting.elapsed() > 20'000) qFatal("%s", qUtf8Printable(bd.sqlerrtext().text()));
}

void Server::stop() {
  // The server gets no chance to say goodbye to its connections, as in a crash. Waiting for its
  // end frees the port, which start() uses again.
  process_.kill();
  process_.waitForFinished();
}

// A stopped process keeps its memory and its sockets, so after SIGCONT it goes on with the same
// connections.
void Server::stand_still(bool still) { ::kill(pid_t(process_.processId()), still ? SIGSTOP : SIGCONT); }

// The password is put in as it is, without doubling its apostrophe: the default gives
// PASSWORD=a';b=c' at the end. The reader must therefore take everything up to the last
// apostrophe.
QString Server::connect_text(const QString& password, const QString& source) const {
  return "ConnectString='DSN=" + source + ";USER=SYSDBA;PASSWORD=" + password + "'";
}
