// Transactions, locks and errors, as two workstations meet them.
#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QProcess>
#include <array>
#include <csignal>
#include <thread>

#include "runtime/database/client.h"
#include "runtime/database/query.h"
#include "runtime/database/schema.h"
#include "tests/support/books.h"
#include "tests/support/database.h"
#include "tests/support/sources.h"

#ifdef Q_OS_LINUX
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>
#endif

namespace {

struct Connections : testing::Test {
  TestDatabase database;
  Connection bd, other;

  Connections() {
    bd.open(database.path(), "SYSDBA", "");
    other.open(database.path(), "SYSDBA", "");
  }
  static Number count(Connection& connection, const char* table) {
    Number rows = -1;
    connection.select(("SELECT COUNT(*) FROM " + QByteArray(table)).constData()).into(rows);
    return rows;
  }
  static void add_note(Connection& connection, const char* id) {
    insert(connection, "notas", {{"id_nota", id}});
  }
};

QString sentence(const Connection& connection) { return connection.sqlerrtext().text().section('\n', 0, 0); }

}  // namespace

TEST_F(Connections, Work_is_seen_when_it_is_committed_and_gone_when_rolled_back) {
  EXPECT_EQ(count(other, "notas"), 0);  // this read leaves a transaction open, as a window does
  add_note(bd, "1");
  EXPECT_EQ(count(other, "notas"), 0);
  bd.commit();
  EXPECT_EQ(count(other, "notas"), 1);
  add_note(bd, "2");
  bd.rollback();
  EXPECT_EQ(count(bd, "notas"), 1);
  add_note(bd, "3");
  bd.disconnect();
  EXPECT_EQ(count(other, "notas"), 1);
}

TEST_F(Connections, The_program_still_ends_when_the_system_tells_it_to) {
  for (const int signal : {SIGINT, SIGTERM}) EXPECT_TRUE(std::signal(signal, SIG_DFL) == SIG_DFL);
}

TEST_F(Connections, A_failed_statement_leaves_the_work_before_it) {
  add_note(bd, "1");
  EXPECT_EQ(bd.execute("INSERT INTO notas (id_nota) VALUES ('1')"), -1);
  EXPECT_EQ(sentence(bd), "Ya existe un registro con ese identificador.");
  add_note(bd, "2");
  bd.commit();
  EXPECT_EQ(bd.sqlerrtext(), "");
  EXPECT_EQ(count(other, "notas"), 2);

  EXPECT_EQ(bd.execute("UPDATE notas SET titulo = 'x' WHERE id_nota = 'none'"), 0);
  EXPECT_EQ(bd.sqlcode(), 0);
}

TEST_F(Connections, A_report_reads_one_moment) {
  add_note(bd, "pending");  // unsaved work of a window, which a report doesn't touch
  {
    const Connection::Snapshot snapshot(bd);
    const Connection::Snapshot inner(bd);
    EXPECT_EQ(count(bd, "notas"), 0);
    add_note(other, "later");
    other.commit();
    EXPECT_EQ(count(bd, "notas later"), 0);
    int questions = 0;
    bd.disturb([&] { return ++questions, Fault(); });
    EXPECT_EQ(count(bd, "notas"), 0);
    EXPECT_EQ(questions, 0);  // the first result was remembered, so the database isn't asked again
    bd.disturb({});
    EXPECT_EQ(bd.execute("DELETE FROM usuarios"), -1);
    EXPECT_EQ(sentence(bd), "Mientras se prepara un reporte no se pueden salvar datos.");
  }
  EXPECT_EQ(count(bd, "notas"), 2);
  bd.commit();
  EXPECT_EQ(count(other, "notas"), 2);
}

TEST_F(Connections, A_commit_ends_a_loop_with_an_error_not_a_crash) {
  add_note(bd, "1");
  Query query(bd, "SELECT cuenta FROM cuentas_contables");
  ASSERT_TRUE(query.open({}) && query.fetch());
  bd.commit();
  EXPECT_FALSE(query.fetch());
  EXPECT_EQ(bd.sqlcode(), -1);
  EXPECT_TRUE(query.open({}) && query.fetch());
}

TEST_F(Connections, Who_only_reads_holds_up_nothing) {
  const auto oldest = [&] {
    Connection now;
    now.open(database.path(), "SYSDBA", "");
    return int(
        now.select("SELECT MINVALUE(mon$oldest_active, mon$oldest_snapshot) FROM mon$database").value_or(-1));
  };
  EXPECT_EQ(count(bd, "notas"), 0);  // this read leaves a transaction open, as a window does
  const int before = oldest();
  for (const char* id : {"1", "2", "3"}) {
    add_note(other, id);
    other.commit();
  }
  EXPECT_GE(oldest(), before + 3);
  EXPECT_EQ(count(bd, "notas"), 3);
}

TEST_F(Connections, A_lock_is_waited_for_ten_seconds) {
  bd.execute("UPDATE parametros SET sitio_remoto = sitio_remoto");
  Text site;
  EXPECT_TRUE(other.select("SELECT sitio_remoto FROM parametros").into(site));  // reads never wait for locks

  QElapsedTimer waiting;
  waiting.start();
  EXPECT_EQ(other.execute("UPDATE parametros SET sitio_remoto = '2'"), -1);
  EXPECT_NEAR(double(waiting.elapsed()), 10'000, 1'500);
  EXPECT_EQ(sentence(other), "Estos datos están en uso. Espere un momento e inténtelo de nuevo.");
  EXPECT_TRUE(other.was_locked());
  EXPECT_TRUE(other.sqlerrtext().text().contains("Los usa otro programa abierto en esta computadora."));

  bd.commit();
  EXPECT_EQ(other.execute("UPDATE parametros SET sitio_remoto = '2'"), 1);
  EXPECT_FALSE(other.was_locked());
}

TEST_F(Connections, Two_programs_that_count_in_one_file_lose_nothing) {
  // isql-fb inherits FIREBIRD and FIREBIRD_LOCK from this program. Without them it would use other locks, and
  // damage the database.
  constexpr int rounds = 100;
  const QByteArray count_up = "UPDATE empresas SET sq_documentos = COALESCE(sq_documentos, 0) + 1";
  QProcess tool;
  tool.start("isql-fb", {"-quiet", "-bail", "-user", "SYSDBA", database.path()});
  tool.write("COMMIT;\n");
  for (int i = 0; i < rounds; ++i)
    tool.write("SET TRANSACTION READ COMMITTED RECORD_VERSION WAIT;\n" + count_up + ";\nCOMMIT;\n");
  tool.closeWriteChannel();

  for (int i = 0; i < rounds; ++i) {
    while (bd.execute(count_up) != 1) ASSERT_TRUE(bd.was_locked()) << qPrintable(bd.sqlerrtext().text());
    bd.commit();
  }
  ASSERT_TRUE(tool.waitForFinished());
  EXPECT_EQ(tool.exitCode(), 0) << tool.readAllStandardError().constData();
  Number counted;
  bd.select("SELECT sq_documentos FROM empresas").into(counted);
  EXPECT_EQ(counted, 2 * rounds);
}

// One of the programs that the next test starts. It changes rows that the others change too, rolls back half
// of its changes, reads what the others have rolled back, and asks who the others are.
TEST(Program, Goes_on_beside_others) {
  const TestDatabase own;
  Connection bd;
  ASSERT_TRUE(bd.open(qEnvironmentVariable("BOOKS", own.path()), "SYSDBA", ""));
  for (int round = 0; round < 2000; ++round) {
    const int changed = bd.execute(round % 2 ? "UPDATE clientes_y_proveedores SET razon_social = razon_social"
                                             : "UPDATE parametros SET sitio_remoto = sitio_remoto");
    // `changed` may be 0: once in 100,000 rounds the engine overlooks a row that another program is changing.
    ASSERT_TRUE(changed >= 0 || bd.was_locked()) << qPrintable(bd.sqlerrtext().text());
    if (round % 2)
      bd.rollback();
    else
      bd.commit();
    bd.select("SELECT COUNT(razon_social) FROM clientes_y_proveedores");
    if (round % 100 == 0) bd.others_than(bd);
  }
}

// If one of them asked the engine about the others, all three could freeze for ever.
TEST_F(Connections, Three_programs_that_get_in_each_others_way_go_on) {
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("BOOKS", database.path());
  std::array<QProcess, 3> programs;
  for (QProcess& program : programs) {
    program.setProcessEnvironment(environment);
    program.start(QCoreApplication::applicationFilePath(), {"--gtest_filter=Program.*"});
  }
  for (QProcess& program : programs) {
    ASSERT_TRUE(program.waitForFinished(60'000));
    EXPECT_EQ(program.exitCode(), 0) << program.readAllStandardOutput().constData();
  }
}

TEST_F(Connections, A_killed_program_keeps_others_waiting_for_a_moment) {
  QProcess killed;
  killed.start("isql-fb", {"-quiet", "-user", "SYSDBA", database.path()});
  killed.write("UPDATE parametros SET sitio_remoto = '2';\nSELECT 'locked' FROM parametros;\n");
  QByteArray told;
  while (!told.contains("locked") && killed.waitForReadyRead()) told += killed.readAll();
  killed.kill();
  ASSERT_TRUE(killed.waitForFinished());

  QElapsedTimer waiting;
  waiting.start();
  EXPECT_EQ(bd.execute("UPDATE parametros SET sitio_remoto = '3'"), 1) << qPrintable(bd.sqlerrtext().text());
  EXPECT_LT(waiting.elapsed(), 3'000);
}

TEST_F(Connections, Who_else_is_there_and_no_longer_once_he_was_killed) {
  EXPECT_EQ(bd.others_than(other).text(), "");
  QProcess tool;
  tool.start("isql-fb", {"-quiet", "-user", "SYSDBA", database.path()});
  tool.write("SELECT 'connected' FROM parametros;\n");
  QByteArray told;
  while (!told.contains("connected") && tool.waitForReadyRead()) told += tool.readAll();
  EXPECT_EQ(bd.others_than(other).text(), "otro programa abierto en esta computadora");
  tool.kill();
  ASSERT_TRUE(tool.waitForFinished());
  EXPECT_EQ(bd.others_than(other).text(), "");
}

TEST_F(Connections, Databases_are_swept_when_asked_only) {
  const auto state = [&](const char* field) {
    Connection now;
    now.open(database.path(), "SYSDBA", "");
    return int(now.select(QString("SELECT %1 FROM mon$database").arg(field)).value_or(-1));
  };
  EXPECT_GT(state("mon$sweep_interval"), 0);
  bd.sweep_when_asked_only();
  EXPECT_EQ(bd.sqlerrtext(), "");
  EXPECT_EQ(state("mon$sweep_interval"), 0);

  add_note(bd, "given up");
  bd.rollback();
  const int stuck = state("mon$oldest_transaction");
  for (int i = 0; i < 5; ++i) {
    add_note(bd, QByteArray::number(i).constData());
    bd.commit();
  }
  EXPECT_EQ(state("mon$oldest_transaction"), stuck);
  EXPECT_EQ(bd.sweep().text(), "");
  EXPECT_GT(state("mon$oldest_transaction"), stuck + 4);
}

TEST_F(Connections, Errors_are_told_in_the_users_words) {
  const struct {
    const char* sql;
    Value argument;
    const char* told;
  } cases[] = {
      {"UPDATE notas SET texto = :x", "→ Banco",
       "La base de datos no puede guardar el carácter \"→\" de \"→ Banco\"."},
      {"UPDATE empresas SET tasa_isr = :x", "doce", "\"doce\" no es un número."},
      {"UPDATE empresas SET tasa_isr = :x", Decimal::scaled(power_of_ten(20), 0),
       "La cantidad \"100000000000000000000\" es demasiado grande."},
      {"UPDATE empresas SET regimen_isr = :x", 3'000'000'000, "Una cantidad es demasiado grande."},
      {"UPDATE empresas SET id_empresa = :x", null, "Falta un dato obligatorio."},
      {"UPDATE periodos_anuales SET idf_empresa = :x", "", "Estos datos nombran un registro que no existe."},
      {"SELECT :x FROM missing", 1, "La base de datos no contiene las tablas del programa."},
      {"SELEC :x", 1, "La base de datos no pudo hacer lo que se le pidió."},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(bd.execute(c.sql, c.argument), -1) << c.sql;
    EXPECT_EQ(sentence(bd).toStdString(), c.told) << c.sql;
  }
  // The database's own text follows, for somebody who helps the user.
  EXPECT_TRUE(bd.sqlerrtext().text().contains("Token unknown")) << qPrintable(bd.sqlerrtext().text());
}

// The database reports a write-protected file only as a missing right. The test builds this error itself,
// because write protection doesn't stop root, who may run the tests.
TEST(Errors, A_file_that_may_only_be_read) {
  const auto text = [](const char* words) { return reinterpret_cast<intptr_t>(words); };
  const intptr_t told[] = {isc_arg_gds,        isc_no_priv,         isc_arg_string,
                           text("read-write"), isc_arg_string,      text("database"),
                           isc_arg_string,     text("/libros.fdb"), isc_arg_end};
  Firebird::IStatus* const status = client::master()->getStatus();
  status->setErrors(told);
  const QString message = client::Error(*status).message();
  status->dispose();
  EXPECT_TRUE(message.startsWith("El archivo de la base de datos solo se puede leer."))
      << qPrintable(message);
}

#ifdef Q_OS_LINUX
// The engine calls kill() to see whether other programs are alive, while it holds the lock that all of them
// share. Here a program dies at that call.
TEST_F(Connections, A_program_killed_inside_the_engine_keeps_no_other_waiting) {
  bd.execute("UPDATE parametros SET sitio_remoto = '1'");
  QProcess killed;
  killed.setChildProcessModifier([] {
    sock_filter steps[] = {BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
                           BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_kill, 0, 1),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_KILL_PROCESS),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW)};
    const sock_fprog filter{std::size(steps), steps};
    prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
    prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &filter);
  });
  killed.start("isql-fb", {"-quiet", "-user", "SYSDBA", database.path()});
  killed.write("UPDATE parametros SET sitio_remoto = '2';\n");
  ASSERT_TRUE(killed.waitForFinished());
  ASSERT_EQ(killed.exitStatus(), QProcess::CrashExit) << killed.readAllStandardError().constData();

  alarm(20);  // ends the test if it waits for the dead program
  EXPECT_FALSE(bd.commit());
  EXPECT_EQ(other.execute("UPDATE parametros SET sitio_remoto = '3'"), 1);
  alarm(0);
}

// If a signal has left EINTR in `errno`, the engine would repeat its next call for ever.
TEST_F(Connections, A_signal_before_keeps_no_connection_waiting) {
  alarm(20);
  errno = EINTR;
  Connection late;
  EXPECT_TRUE(late.open(database.path(), "SYSDBA", ""));
  errno = EINTR;
  late.disconnect();
  alarm(0);
}

TEST_F(Connections, A_signal_while_one_opens_leaves_the_program_running) {
  std::signal(SIGTERM, [](int) {});
  {
    const std::jthread sender([](const std::stop_token& is_open) {
      while (!is_open.stop_requested()) std::raise(SIGTERM);
    });
    Connection late;
    EXPECT_TRUE(late.open(database.path(), "SYSDBA", ""));
  }
  std::signal(SIGTERM, SIG_DFL);
}

// Each user's engine has its own locks, so two users would damage the books.
TEST_F(Connections, Books_that_another_user_has_open_are_refused) {
  if (::geteuid() != 0) GTEST_SKIP() << "Only root can be somebody else";
  QProcess somebody;
  somebody.setStandardInputFile(database.path());
  somebody.setChildProcessModifier([] {
    if (::flock(0, LOCK_SH) != 0 || ::setuid(1) != 0) ::_exit(1);
  });
  somebody.start("sleep", {"60"});
  ASSERT_TRUE(somebody.waitForStarted());

  Connection late;
  EXPECT_FALSE(late.open(database.path(), "SYSDBA", ""));
  EXPECT_TRUE(sentence(late).contains("los usa \"daemon\" en esta computadora"))
      << qPrintable(sentence(late));
  somebody.kill();
  ASSERT_TRUE(somebody.waitForFinished());
  EXPECT_TRUE(late.open(database.path(), "SYSDBA", "")) << qPrintable(sentence(late));
}

// The calculator may stay open after the program has ended. If it had inherited the database, the next start
// would take it for another program that uses the books.
TEST_F(Connections, Programs_that_are_started_inherit_no_file_of_the_engine) {
  QProcess calculator;
  calculator.start("ls", {"-l", "/proc/self/fd"});
  ASSERT_TRUE(calculator.waitForFinished());
  const QByteArray files = calculator.readAllStandardOutput();
  EXPECT_FALSE(files.contains(QFileInfo(database.path()).path().toUtf8())) << files.constData();
}

TEST_F(Connections, What_the_engine_shares_has_its_place_on_the_disk) {
  // If no disk space were reserved for the files that the engine shares with other programs, a full disk
  // would end the program. Only files that this process uses are checked, because another one may be creating
  // its own.
  QFile mapped("/proc/self/maps");
  ASSERT_TRUE(mapped.open(QFile::ReadOnly));
  const QByteArray folder = qgetenv("FIREBIRD_LOCK");
  int shared = 0;
  for (const QByteArray& line : mapped.readAll().split('\n')) {
    const qsizetype path = line.indexOf(folder);
    if (path < 0) continue;
    struct stat about {};
    ASSERT_EQ(stat(line.mid(path).constData(), &about), 0) << line.constData();
    EXPECT_GE(about.st_blocks * 512, about.st_size) << line.constData();
    ++shared;
  }
  EXPECT_GT(shared, 0);
}

// If the disk were full when a program writes a page, other programs would go on with the old page.
TEST_F(Connections, A_database_has_its_place_on_the_disk_before_it_grows) {
  add_note(bd, "1");
  struct stat about {};
  ASSERT_EQ(stat(database.path().toLocal8Bit(), &about), 0);
  EXPECT_GE(about.st_blocks * 512, about.st_size + (8 << 20));
}

namespace {

// Simulates a full disk: no file can grow beyond the size that the database has now.
class FullDisk {
 public:
  explicit FullDisk(const TestDatabase& database) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit full{rlim_t(QFileInfo(database.path()).size()), before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, signal_);
  }

 private:
  rlimit before_;
  void (*signal_)(int) = std::signal(SIGXFSZ, SIG_IGN);  // the signal would end the program
};

}  // namespace

// The program first reserves disk space. FullDisk doesn't prevent this, but keeps the file from growing, so
// the engine itself finds the disk full.
TEST_F(Connections, A_write_that_fails_costs_the_whole_save_but_not_the_next_one) {
  const auto write = [this] {
    const QString text(5000, u'x');
    int i = 0;
    while (i < 9000 && bd.execute("INSERT INTO notas (id_nota, texto) VALUES (:i, :text)", i, text) == 1) ++i;
    return i;
  };
  {
    const FullDisk full(database);
    EXPECT_LT(write(), 9000);
    EXPECT_EQ(sentence(bd),
              "No se pudo escribir en la base de datos. Compruebe que haya espacio en el disco.");
  }
  EXPECT_EQ(write(), 0) << "the rest of the same save";
  EXPECT_TRUE(bd.commit());
  EXPECT_EQ(write(), 9000) << qPrintable(bd.sqlerrtext().text());
  EXPECT_FALSE(bd.commit());
  EXPECT_EQ(count(other, "notas"), 9000);
}
#endif

TEST_F(Connections, Files_that_are_no_database_are_refused) {
  Connection none;
  EXPECT_FALSE(none.open(database.path() + ".año", "SYSDBA", ""));
  EXPECT_EQ(sentence(none), "No se pudo abrir la base de datos.");
  EXPECT_TRUE(none.sqlerrtext().text().contains(".año")) << qPrintable(none.sqlerrtext().text());
  EXPECT_FALSE(none.open(source_path("schema/schema.sql"), "SYSDBA", ""));
  EXPECT_EQ(sentence(none), "El archivo no es una base de datos del programa, o está dañado.");
  EXPECT_FALSE(none.is_connected());

  const TestDatabase damaged;
  QFile file(damaged.path());
  ASSERT_TRUE(file.open(QFile::ReadWrite) && file.seek(file.size() / 2));
  file.write(QByteArray(int(file.size() / 2), '\xff'));
  file.close();
  const bool reads = none.open(damaged.path(), "SYSDBA", "") && count(none, "detalles_de_diario") >= 0;
  EXPECT_FALSE(reads);
  EXPECT_EQ(sentence(none), "El archivo no es una base de datos del programa, o está dañado.");
  none.disconnect();

  bd.disconnect();
  EXPECT_EQ(bd.execute("DELETE FROM notas"), -1);
  EXPECT_EQ(bd.sqlerrtext(), "No conectado");
  EXPECT_FALSE(none.disconnect());
  EXPECT_EQ(none.sqlerrtext(), "No conectado");
}

TEST_F(Connections, A_path_may_hold_accents) {
  const QString path = database.path() + " año ñandú.fdb";
  EXPECT_EQ(create_database(path), "");
  EXPECT_TRUE(other.open(path, "SYSDBA", "")) << qPrintable(other.sqlerrtext().text());
  other.disconnect();
  EXPECT_TRUE(QFile::remove(path));
}
