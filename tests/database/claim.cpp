// Who may open a database file that lies on a disk of the network.
#include "runtime/database/claim.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>
#include <optional>

#include "runtime/database/client.h"

namespace {

// Empty when the file may be opened.
QString refusal(const QString& database) {
  try {
    const Claim claim(database, true);
    return {};
  } catch (const client::Error& error) {
    return error.message();
  }
}

void put(const QString& path) { EXPECT_TRUE(QFile(path).open(QFile::WriteOnly)) << qPrintable(path); }

}  // namespace

TEST(Claims, on_a_network_disk_hold_against_other_computers_and_end_with_a_crash) {
  const QTemporaryDir temporary;
  const QDir folder(temporary.path());
  const QString database = folder.filePath("libros.fdb");
  put(database);
  std::optional<Claim> claim(std::in_place, database, true);
  EXPECT_EQ(refusal(database), "");  // another program of the same user
  QStringList marks = folder.entryList({"libros.fdb.*"});
  ASSERT_EQ(marks.size(), 1);
  claim.reset();
  EXPECT_EQ(folder.entryList(QDir::Files), QStringList("libros.fdb"));

  enum { User, Computer, Installation, Start, Process };
  const struct {
    int part;
    const char *value, *told;
  } cases[] = {{User, "libros.fdb.abierto-por-ana", "los usa \"ana\" en esta computadora"},
               {Computer, "caja", "en la computadora \"caja\""},
               {Installation, "another of the same name", "en la computadora"},
               {Start, "before the power failed", ""},
               {Process, "999999999", ""}};
  for (const auto& [part, value, told] : cases) {
    QStringList who = marks[0].split('~');
    who[part] = value;
    const QString mark = folder.filePath(who.join('~'));
    put(mark);
    const QString message = refusal(database);
    EXPECT_TRUE(message.contains(told)) << value << ": " << qPrintable(message);
    EXPECT_EQ(message.isEmpty(), *told == '\0') << value << ": " << qPrintable(message);
    EXPECT_EQ(QFile::exists(mark), *told != '\0') << value;
    QFile::remove(mark);
  }
}
