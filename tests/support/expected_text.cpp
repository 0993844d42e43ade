// Compares texts line by line.
#include "tests/support/expected_text.h"

#include <QFile>

#include "tests/support/sources.h"

// Splits texts into lines for the comparison below, which reads or rewrites the expected file. An
// end-of-line at the end gives a last empty line, so its absence shows too.
static std::vector<std::string> lines_of(const QString& text) {
  std::vector<std::string> lines;
  for (const QString& line : text.split(u'\n')) lines.push_back(line.toStdString());
  return lines;
}

void expect_text(const QString& text, const QString& name) {
  QFile file(source_path(name));
  if (qEnvironmentVariableIsSet("WRITE_PAGES")) {
    ASSERT_TRUE(file.open(QFile::WriteOnly)) << qPrintable(name);
    file.write(text.toUtf8());
    return;
  }
  // A missing file fails the test and leaves the function here.
  ASSERT_TRUE(file.open(QFile::ReadOnly)) << qPrintable(name);
  const QString expected = QString::fromUtf8(file.readAll());
  if (text != expected)
    ADD_FAILURE() << "Lines with - are missing, those with + are new:\n"
                  << testing::internal::edit_distance::CreateUnifiedDiff(lines_of(expected), lines_of(text));
}
