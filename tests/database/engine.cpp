// The folder from which the engine runs.
#include "runtime/database/engine.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#include <clocale>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

// If an update overwrote a library in place, it would crash a program that is saving at this moment.
TEST(Engine, An_update_leaves_running_programs_the_file_they_work_with) {
  const QByteArray home = qgetenv("FIREBIRD"), locks = qgetenv("FIREBIRD_LOCK");
  const QTemporaryDir folder;
  ASSERT_EQ(set_up_engine(folder.path()), "");
  const fs::path used = qgetenv("FIREBIRD").toStdString() + "/intl/libfbintl.so",
                 in_use = used.string() + ".used";
  fs::create_hard_link(used, in_use);
  fs::last_write_time(used, {});

  EXPECT_EQ(set_up_engine(folder.path()), "");
  EXPECT_FALSE(fs::equivalent(used, in_use));
  EXPECT_EQ(fs::file_size(used), fs::file_size(in_use));
  EXPECT_NE(fs::last_write_time(used), fs::last_write_time(in_use));
  qputenv("FIREBIRD", home);
  qputenv("FIREBIRD_LOCK", locks);
}

// If the folder `firebird` was copied from a zip file, it contains folders in place of links. The home folder
// may be a link to a disk from which no library can be loaded.
TEST(Engine, Works_wherever_the_data_are) {
  const QTemporaryDir folder;
  const fs::path home = folder.filePath("disk/firebird").toStdString(), library = home / "intl/libfbintl.so";
  fs::create_directories(home / "plugins/left");
  fs::create_directories(library.parent_path());
  std::ofstream(library) << "can't be loaded";
  fs::last_write_time(library, fs::last_write_time(qgetenv("FIREBIRD").toStdString() + "/intl/libfbintl.so"));
  fs::create_directory_symlink("disk", folder.filePath("home").toStdString());

  QProcess program;
  program.start(QCoreApplication::applicationDirPath() + "/make_ready", {folder.filePath("home/books.fdb")});
  EXPECT_TRUE(program.waitForFinished());
  EXPECT_EQ(program.exitCode(), 0) << program.readAllStandardError().constData();
  EXPECT_TRUE(fs::is_symlink(home / "plugins"));
}

TEST(Engine, Tells_of_a_full_disk) {
  const QTemporaryDir disk;
  QProcess program;
  program.start("unshare",
                {"-rm", "sh", "-c", "mount -t tmpfs -o size=600k none \"$1\" && exec \"$0\" \"$1/books.fdb\"",
                 QCoreApplication::applicationDirPath() + "/make_ready", disk.path()});
  ASSERT_TRUE(program.waitForFinished());
  const QString told = QString::fromUtf8(program.readAllStandardError());
  if (told.startsWith("unshare") || told.startsWith("mount")) GTEST_SKIP() << qPrintable(told);
  EXPECT_TRUE(told.contains("El disco está lleno")) << qPrintable(told);
}

// Qt applies the regional settings of the desktop, with which a library would write 12.5 as 12,5.
TEST(Engine, Leaves_numbers_their_point_on_every_desktop) {
  std::setlocale(LC_ALL, "C.UTF-8");
  EXPECT_EQ(set_up_engine(QFileInfo(qgetenv("FIREBIRD")).path()), "");
  EXPECT_STREQ(std::setlocale(LC_NUMERIC, nullptr), "C");
}
