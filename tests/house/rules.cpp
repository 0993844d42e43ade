// Rules of this project that no compiler checks.
#include <gtest/gtest.h>

#include <QDir>
#include <QDirIterator>
#include <QRegularExpression>
#include <QSet>

#include "tests/support/sources.h"

namespace {

// Returns the folders that each floor may include, its own first, as the floor(...) lines in CMakeLists.txt
// say.
QMap<QString, QStringList> floors() {
  QFile build(source_path("CMakeLists.txt"));
  EXPECT_TRUE(build.open(QFile::ReadOnly));
  // With MultilineOption, ^ matches at the start of a line, and [^)]+ also runs over line breaks,
  // so a floor's list may span several lines.
  static const QRegularExpression floor("^floor\\((\\S+) ON ([^)]+)\\)", QRegularExpression::MultilineOption),
      space("\\s+");
  QMap<QString, QStringList> floors;
  for (const auto& found : floor.globalMatch(QString::fromUtf8(build.readAll()))) {
    QStringList seen{found.captured(1)};
    // A lower floor brings along what it stands on itself, because its entry already holds the
    // whole chain. This needs the lower floor's line to come first in CMakeLists.txt: value()
    // returns an empty list for a key that isn't there yet.
    for (const QString& lower : found.captured(2).split(space)) seen += floors.value(lower);
    floors[seen.front().section('/', -1)] = seen;
  }
  // Without this, a change in the format of CMakeLists.txt would leave the tests below nothing to
  // loop over, and they would pass.
  EXPECT_FALSE(floors.isEmpty());
  return floors;
}

struct Match {
  std::string place;  // "journal/lineas.cpp:12"
  QString text;       // what the pattern's parentheses matched
};

std::vector<Match> search(const QString& folder, const char* pattern) {
  const QRegularExpression expression(pattern);
  std::vector<Match> matches;
  QDirIterator files(source_path(folder), QDir::Files, QDirIterator::Subdirectories);
  while (files.hasNext()) {
    QFile file(files.next());
    EXPECT_TRUE(file.open(QFile::ReadOnly)) << qPrintable(file.fileName());
    const QString name = QDir(source_path("")).relativeFilePath(file.fileName());
    for (int line = 1; !file.atEnd(); ++line)
      for (const auto& found : expression.globalMatch(QString::fromUtf8(file.readLine())))
        matches.push_back({QString("%1:%2").arg(name).arg(line).toStdString(), found.captured(1)});
  }
  return matches;
}

}  // namespace

// A header passes if its path begins with one of the floor's folders and a slash. The slash keeps
// a folder "run" from covering "runtime/values/functions.h".
TEST(House, a_floor_includes_only_those_that_it_stands_on) {
  for (const QStringList& seen : floors())
    for (const auto& [place, header] : search(seen.front(), "^#include \"(.+\\.h)\""))
      if (std::none_of(seen.begin(), seen.end(),
                       [&header = header](const QString& folder) { return header.startsWith(folder + '/'); }))
        ADD_FAILURE() << place << ": " << qPrintable(seen.front()) << " doesn't stand on "
                      << qPrintable(header);
}

// A window with ii_help_topic_id = 12 needs help/12.md.
TEST(House, help_has_a_page_for_each_window_and_lists_them_all) {
  const QStringList pages = QDir(source_path("help")).entryList(QDir::Files);
  for (const QStringList& seen : floors())
    for (const auto& [place, topic] : search(seen.front(), "ii_help_topic_id = (\\d+)"))
      EXPECT_TRUE(pages.contains(topic + ".md"))
          << place << ": there is no help/" << qPrintable(topic) << ".md";

  // The index needn't list itself.
  QSet<QString> listed{"0.md"};
  for (const auto& [place, page] : search("help", "\\]\\((.*?)\\)")) {
    EXPECT_TRUE(pages.contains(page)) << place << ": there is no help/" << qPrintable(page);
    // Links in the other pages must lead to a page, too, but don't count as listing it.
    if (place.starts_with("help/0.md:")) listed << page;
  }
  for (const QString& page : pages)
    EXPECT_TRUE(listed.contains(page)) << "help/" << qPrintable(page) << ":1: help/0.md doesn't list it";
}
