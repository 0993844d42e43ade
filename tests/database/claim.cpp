// Which users may open a database file that others can reach over the network.
#include "runtime/database/claim.h"

#include <gtest/gtest.h>

#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>
#include <optional>

#include "runtime/database/client.h"

namespace {

enum Way { Own, Network };  // whether the database is on the computer's own disk

// Returns the error, or "" if there is none.
QString refusal(const QString& database, Way way) {
  try {
    const Claim claim(database, way == Network);
    return {};
  } catch (const client::Error& error) {
    return error.message();
  }
}

void put(const QString& path, int days_old = 0) {
  QFile file(path);
  EXPECT_TRUE(file.open(QFile::WriteOnly)) << qPrintable(path);
  const QDateTime time = QFileInfo(path).lastModified().addDays(-days_old);
  EXPECT_TRUE(file.setFileTime(time, QFile::FileModificationTime));
}

}  // namespace

TEST(Claims, hold_against_other_computers_and_end_with_a_crash) {
  const QTemporaryDir temporary;
  const QDir folder(temporary.path());
  const QString database = folder.filePath("libros.fdb");
  put(database);
  QStringList marks;
  for (const Way way : {Own, Network}) {
    std::optional<Claim> claim(std::in_place, database, way == Network);
    EXPECT_EQ(refusal(database, way), "") << "another program of the same user";
    EXPECT_TRUE(refusal(database, way == Own ? Network : Own).contains("en esta computadora"));
    marks += folder.entryList({"libros.fdb.*"});
    ASSERT_EQ(marks.size(), way + 1);
    claim.reset();
    EXPECT_EQ(folder.entryList(QDir::Files), QStringList("libros.fdb"));
  }

  constexpr const char *before = "before the power failed", *ended = "999999999";
  const struct {
    Way left, comes;
    // The first four are parts of the name of the file that marks the database as open. Null stands for what
    // this program writes there itself. `told` is the expected message.
    const char *user, *computer, *start, *process, *told;
    int days_old = 0;
  } cases[] = {
      {Own, Network, nullptr, "caja", before, nullptr, "en la computadora \"caja\""},
      {Network, Own, nullptr, "caja", before, nullptr, "en la computadora \"caja\""},
      {Network, Network, nullptr, "caja", before, nullptr, "en la computadora \"caja\""},
      {Network, Network, "OFICINA%5Cana", nullptr, nullptr, nullptr, "usa \"OFICINA\\ana\" en esta comp"},
      // The computer was restarted, or the program crashed.
      {Own, Own, nullptr, nullptr, before, nullptr, ""},
      {Network, Network, nullptr, nullptr, before, nullptr, ""},
      {Own, Network, nullptr, nullptr, nullptr, ended, ""},
      {Network, Network, nullptr, "its name before", nullptr, ended, ""},
      // A leftover file marks the database as open: the disk was in the computer "caja" before, or the folder
      // was copied from there.
      {Own, Own, nullptr, "caja", before, nullptr, ""},
      {Network, Own, nullptr, "caja", before, nullptr, "", 1},
      {Own, Network, nullptr, "caja", before, nullptr, "", 1},
  };
  for (const auto& c : cases) {
    QStringList who = marks[c.left].split('~');
    if (c.user) who[0] = QString("libros.fdb.abierto-por-") + c.user;
    if (c.computer) who[1] = c.computer;
    if (c.start) who[3] = c.start;
    if (c.process) who[4] = c.process;
    const QString mark = folder.filePath(who.join('~'));
    put(mark, c.days_old);
    const QString message = refusal(database, c.comes);
    const auto number = &c - cases;
    EXPECT_TRUE(message.contains(c.told)) << number << ": " << qPrintable(message);
    EXPECT_EQ(message.isEmpty(), *c.told == '\0') << number << ": " << qPrintable(message);
    EXPECT_EQ(QFile::exists(mark), *c.told != '\0') << number;
    QFile::remove(mark);
  }
}
