// An office with a server: how its database is found, and what happens when the server goes away.
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <pwd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QElapsedTimer>
#include <QThread>

#include "runtime/database/connection.h"
#include "runtime/database/sources.h"
#include "tests/database/cable.h"
#include "tests/database/server.h"

namespace {

// One server for all tests, because a program reads the list of data sources only once.
struct Servers : testing::Test {
  static inline std::unique_ptr<Server> server;

  static void SetUpTestSuite() { server = std::make_unique<Server>(); }
  static void TearDownTestSuite() { server.reset(); }
};

QString sentence(const Connection& connection) { return connection.sqlerrtext().text().section('\n', 0, 0); }

Value title(Connection& bd) {
  Text title = "none";
  bd.select("SELECT titulo FROM notas").into(title);
  return title;
}

}  // namespace

TEST_F(Servers, Are_found_through_the_data_sources_of_the_machine) {
  Connection bd;
  ASSERT_TRUE(bd.connect(server->connect_text())) << qPrintable(bd.sqlerrtext().text());
  Text company;
  EXPECT_TRUE(bd.select("SELECT nombre FROM empresas").into(company));
  EXPECT_EQ(company, "Comercial El Roble");

  EXPECT_FALSE(bd.connect(server->connect_text("wrong")));
  EXPECT_EQ(sentence(bd),
            "El usuario o la contraseña de la base de datos no son correctos. Corríjalos en el perfil de "
            "conexión.");
  EXPECT_FALSE(bd.connect(server->connect_text("a';b=c", "nowhere")));
  EXPECT_TRUE(sentence(bd).startsWith("No existe el origen de datos \"DSN=nowhere\" en esta computadora."));
  EXPECT_FALSE(bd.connect(server->connect_text("a';b=c", "vacía")));
  EXPECT_EQ(sentence(bd), "La base de datos no contiene las tablas del programa.");
  EXPECT_FALSE(bd.is_connected());
}

TEST_F(Servers, May_go_away_and_come_back_without_half_a_save) {
  Connection bd;
  ASSERT_TRUE(bd.connect(server->connect_text()));
  bd.execute("INSERT INTO notas (id_nota, titulo) VALUES ('1', 'first half')");

  server->stop();
  EXPECT_EQ(bd.execute("UPDATE notas SET titulo = 'second half'"), -1);
  EXPECT_TRUE(sentence(bd).startsWith("Se perdió la conexión con la base de datos."))
      << qPrintable(bd.sqlerrtext().text());
  bd.rollback();
  EXPECT_EQ(title(bd), "none");
  EXPECT_EQ(sentence(bd),
            "No hay comunicación con el servidor de la base de datos. Compruebe que esté encendido y que la "
            "red funcione.");

  server->start();
  bd.execute("INSERT INTO notas (id_nota, titulo) VALUES ('1', 'saved again')");
  bd.commit();
  EXPECT_EQ(title(bd), "saved again") << qPrintable(bd.sqlerrtext().text());

  // Code that doesn't check for errors can't commit the rest of a save whose beginning was lost.
  bd.execute("UPDATE notas SET titulo = 'first half'");
  server->stop();
  title(bd);
  server->start();
  EXPECT_EQ(bd.execute("INSERT INTO notas (id_nota) VALUES ('2')"), -1);
  bd.commit();
  EXPECT_EQ(bd.sqlcode(), -1);
  EXPECT_EQ(title(bd), "saved again");
}

TEST_F(Servers, May_be_away_between_two_pieces_of_work) {
  Connection bd;
  ASSERT_TRUE(bd.connect(server->connect_text()));
  ASSERT_FALSE(bd.commit());
  server->stop();
  server->start();
  EXPECT_EQ(bd.execute("UPDATE empresas SET nombre = nombre"), 1) << qPrintable(bd.sqlerrtext().text());
  server->stop();
  server->start();
  // The server has already undone the update, as the rollback would, so this is no error.
  bd.rollback();
  EXPECT_EQ(bd.select("SELECT COUNT(*) FROM empresas").value_or(0), 1) << qPrintable(bd.sqlerrtext().text());
  server->stop();
  server->start();
  EXPECT_EQ(bd.select("SELECT COUNT(*) FROM empresas").value_or(0), 1) << qPrintable(bd.sqlerrtext().text());
}

// A lost connection is an error only if the program had written or locked rows. Statements that only read may
// also begin with WITH, a comment or EXECUTE BLOCK.
TEST_F(Servers, Take_no_work_with_them_where_nothing_was_written) {
  Connection bd;
  ASSERT_TRUE(bd.connect(server->connect_text()));
  const struct {
    const char* sql;
    bool is_work;
  } cases[] = {
      {"SELECT 1 FROM parametros", false},
      {"WITH p AS (SELECT 1 uno FROM parametros) SELECT uno FROM p", false},
      {"-- who\nselect 1 from parametros", false},
      {"EXECUTE BLOCK RETURNS (uno INTEGER) AS BEGIN uno = 1; SUSPEND; END", false},
      {"SELECT 1 FROM notas WHERE id_nota = 'none' WITH LOCK", false},
      {"SELECT 1 FROM parametros WITH LOCK", true},
      {"EXECUTE BLOCK RETURNS (uno INTEGER) AS BEGIN UPDATE parametros SET sitio_remoto = '1'; uno = 1; "
       "SUSPEND; END",
       true},
  };
  for (const auto& c : cases) {
    bd.select(c.sql);
    EXPECT_EQ(bd.fault().text(), "") << c.sql;
    server->stop();
    server->start();
    EXPECT_EQ(bd.select("SELECT COUNT(*) FROM empresas").value_or(0), c.is_work ? 0 : 1) << c.sql;
    bd.select("SELECT COUNT(*) FROM empresas");
    EXPECT_EQ(bool(bd.fault()), c.is_work) << c.sql;
    bd.rollback();
  }
}

// If the server is in another town, each answer takes 20 ms, so many rows need few requests.
TEST_F(Servers, Are_asked_once_for_many_rows) {
  const Cable cable(server->port());
  Connection bd;
  ASSERT_TRUE(bd.open(server->address(cable.port()), "SYSDBA", "a';b=c"));
  const auto round_trips = [&](int rows) {
    std::vector<Value> notes;
    for (int i = 0; i < rows; ++i) notes.insert(notes.end(), {i, "x"});
    const int before = cable.round_trips();
    EXPECT_EQ(bd.execute_all("UPDATE OR INSERT INTO notas (id_nota, titulo) VALUES (:id, :title)", notes),
              rows);
    return cable.round_trips() - before;
  };
  round_trips(1);
  EXPECT_EQ(round_trips(1), 1);
  EXPECT_LE(round_trips(400), 10);
  bd.rollback();
}

// If a stored save were reported as failed, the user would repeat it, and be told that it already exists.
TEST_F(Servers, May_lose_their_answer_to_a_commit) {
  Cable cable(server->port());
  Connection bd, other;
  ASSERT_TRUE(bd.open(server->address(cable.port()), "SYSDBA", "a';b=c"))
      << qPrintable(bd.sqlerrtext().text());
  ASSERT_TRUE(other.connect(server->connect_text()));
  const auto stored = [&](const char* id) {
    return other.select("SELECT COUNT(*) FROM notas WHERE id_nota = :id", id).value_or(-1) == 1;
  };
  const auto write = [&](const char* id) {
    return bd.execute("INSERT INTO notas (id_nota, titulo) VALUES (:id, 'x')", id) == 1;
  };

  ASSERT_TRUE(write("answer lost"));
  cable.cut(Cable::Answer);
  EXPECT_EQ(bd.commit().text(), "");
  EXPECT_TRUE(stored("answer lost"));

  ASSERT_TRUE(write("question lost"));
  cable.cut(Cable::Question);
  EXPECT_TRUE(bd.commit().text().text().startsWith("Se perdió la conexión con la base de datos. "));
  EXPECT_FALSE(bd.is_in_doubt());
  EXPECT_FALSE(stored("question lost"));

  ASSERT_TRUE(write("told later"));
  cable.cut(Cable::Answer, true);
  EXPECT_TRUE(bd.commit());
  EXPECT_TRUE(bd.is_in_doubt());
  EXPECT_FALSE(write("meanwhile"));
  cable.mend();
  EXPECT_EQ(bd.commit().text(), "");
  EXPECT_FALSE(bd.is_in_doubt());
  EXPECT_TRUE(stored("told later"));
}

TEST_F(Servers, May_not_know_that_a_line_was_cut) {
  Cable cable(server->port());
  Connection bd;
  ASSERT_TRUE(bd.open(server->address(cable.port()), "SYSDBA", "a';b=c"));
  const auto save = [&] { return bd.execute("INSERT INTO notas (id_nota) VALUES ('typed once')"); };
  ASSERT_EQ(save(), 1);
  cable.cut_unnoticed();
  EXPECT_TRUE(bd.commit());
  bd.rollback();
  // The old connection has written this row and still locks it, but that doesn't block the new one.
  EXPECT_EQ(save(), 1) << qPrintable(bd.sqlerrtext().text());
  EXPECT_EQ(bd.commit().text(), "");
}

// The program needs several requests to connect again. Each round of the loop cuts the line at the next
// request.
TEST_F(Servers, May_be_lost_again_while_they_are_found_again) {
  Cable cable(server->port());
  Connection bd;
  ASSERT_TRUE(bd.open(server->address(cable.port()), "SYSDBA", "a';b=c"));
  const auto save = [&] { return bd.execute("UPDATE empresas SET nombre = nombre") == 1; };
  bool is_cut = true;
  for (int question = 1; is_cut; ++question) {
    ASSERT_TRUE(save());
    cable.cut(Cable::Answer);
    EXPECT_FALSE(save());
    bd.rollback();
    cable.cut(Cable::Answer, true, question);
    save();
    is_cut = !cable.will_be_cut();
    cable.cut(Cable::Answer, false, 0);
    cable.mend();
    bd.rollback();
    while (!save()) QThread::msleep(1);
  }
}

TEST_F(Servers, Know_who_keeps_others_waiting) {
  Connection bd, other;
  ASSERT_TRUE(bd.connect(server->connect_text()));
  ASSERT_TRUE(other.connect(server->connect_text()));
  const auto lock = [](Connection& connection) {
    return connection.select("SELECT 1 FROM parametros WITH LOCK").value_or(0) == 1;
  };
  ASSERT_TRUE(lock(bd));
  EXPECT_FALSE(lock(other));
  EXPECT_EQ(other.sqlerrtext().text().section('\n', 2, 2),
            "Los usa " + QString(::getpwuid(::getuid())->pw_name) + " en la computadora " +
                QSysInfo::machineHostName() + ".");
}

TEST_F(Servers, Are_given_up_when_they_are_silent) {
  // If the line of a connection is cut, the operating system gives the connection up, because its socket has
  // a time limit.
  const auto impatient = [] {
    int lines = 0, patience = 0;
    socklen_t length = sizeof patience;
    for (int handle = 0; handle < 1024; ++handle)
      if (::getsockopt(handle, IPPROTO_TCP, TCP_USER_TIMEOUT, &patience, &length) == 0 && patience > 0) {
        EXPECT_LE(patience, 30'000);
        ++lines;
      }
    return lines;
  };
  const int before = impatient();
  QTcpServer silent;
  ASSERT_TRUE(silent.listen(QHostAddress::LocalHost));
  // The socket needs its time limit before the connection is made, because connecting may include a sweep of
  // minutes.
  std::future<int> meanwhile = std::async(std::launch::async, [&] {
    QThread::sleep(1);
    return impatient();
  });
  QElapsedTimer waiting;
  waiting.start();
  Connection bd;
  EXPECT_FALSE(bd.open(server->address(silent.serverPort()), "SYSDBA", "a';b=c"));
  EXPECT_NEAR(double(waiting.elapsed()), 10'000, 1'500);
  EXPECT_TRUE(sentence(bd).startsWith("No hay comunicación con el servidor")) << qPrintable(sentence(bd));
  EXPECT_EQ(meanwhile.get(), before + 1);

  ASSERT_TRUE(bd.connect(server->connect_text()));
  EXPECT_EQ(impatient(), before + 1);
}

// The computer of a frozen server still accepts what is sent, so the server seems to be busy.
TEST_F(Servers, Are_given_up_when_they_stand_still) {
  Connection bd;
  ASSERT_TRUE(bd.connect(server->connect_text()));
  const auto save = [&] { return bd.execute("INSERT INTO notas (id_nota) VALUES ('stands still')"); };
  ASSERT_EQ(save(), 1);
  server->stand_still();
  QElapsedTimer waiting;
  waiting.start();
  EXPECT_EQ(bd.execute("UPDATE notas SET titulo = 'x'"), -1);
  EXPECT_LT(waiting.elapsed(), 25'000);
  server->stand_still(false);
  bd.rollback();
  EXPECT_EQ(save(), 1) << qPrintable(bd.sqlerrtext().text());
}

// A frozen server must not keep the program running for half a minute without a window.
TEST_F(Servers, Keep_nobody_who_leaves) {
  Connection bd;
  ASSERT_TRUE(bd.connect(server->connect_text()));
  ASSERT_EQ(bd.execute("INSERT INTO notas (id_nota) VALUES ('left behind')"), 1);
  server->stand_still();
  QElapsedTimer waiting;
  waiting.start();
  bd.disconnect();
  EXPECT_LT(waiting.elapsed(), 4000);
  server->stand_still(false);
}

// Before an administrator copies the books, he may end all connections. The server sometimes never answers
// again on a connection that it has ended.
TEST_F(Servers, May_end_a_connection_alone) {
  Cable cable(server->port());
  Connection bd, keeper;
  ASSERT_TRUE(bd.open(server->address(cable.port()), "SYSDBA", "a';b=c"));
  ASSERT_TRUE(keeper.open(server->address(server->port()), "SYSDBA", "a';b=c"));
  const Value ended = bd.select("SELECT CURRENT_CONNECTION FROM parametros").value_or(null);
  ASSERT_FALSE(
      keeper.execute_and_commit("DELETE FROM mon$attachments WHERE mon$attachment_id = :ended", ended));
  cable.cut(Cable::Rest);
  QElapsedTimer waited;
  waited.start();
  EXPECT_EQ(bd.select("SELECT COUNT(*) FROM empresas").value_or(0), 1) << qPrintable(bd.sqlerrtext().text());
  EXPECT_LT(waited.elapsed(), 5'000);
}

TEST_F(Servers, Connect_texts_are_read_by_position) {
  const DataSource source =
      read_connect_text("ConnectString='UXX=Csbwfnjh7;Role=x;USER=a;PASSWORD=b';USER=c;PASSWORD=d''");
  EXPECT_EQ(source.text, "UXX=Csbwfnjh7;Role=x");
  EXPECT_EQ(source.user, "a");
  EXPECT_EQ(source.password, "b';USER=c;PASSWORD=d'");
  EXPECT_EQ(source.database, "");

  set_own_database("Csbwfnjh7", "/own.fdb");
  EXPECT_EQ(read_connect_text("ConnectString='UXX=Csbwfnjh7;USER=;PASSWORD='").database, "/own.fdb");
}
