// What a graph says of its amounts.
#include "runtime/datawindow/band_painter.h"
#include "tests/store/sample.h"
#include "tests/support/drawn_texts.h"

namespace {

// The texts of a line through these amounts, one for each of the categories a, b, c ...
QString labels(const std::vector<Number>& amounts) {
  DataStore store;
  store.set_definition(sample(R"(report
columns
  letra  text 10
  valor  decimal 2
header 1000
  graph  gr_1  0 0 3000 1000  lines category letra label "" = valor
detail 10
)"));
  for (const Number& amount : amounts) {
    const int row = store.insert();
    store.set(row, "letra", QString(QChar('a' + row - 1)));
    store.set(row, "valor", amount);
  }
  DrawnTexts paper({2000, 1000});
  QPainter painter(&paper);
  BandPainter(store, BandPainter::Surface::Paper).draw(painter, {}, Scale(), Band::Header, 1);
  QStringList texts;
  for (const DrawnText& text : paper.all())
    if (!text.text.isEmpty()) texts += text.text;
  return texts.join(u'|');
}

}  // namespace

TEST(Graphs, marks_are_no_finer_than_the_amounts) {
  const Number cent = Decimal::scaled(1, 2);
  EXPECT_EQ(labels({1, 1}), "0|1|a|b");
  EXPECT_EQ(labels({cent, cent * 2}), "0.00|0.01|0.02|a|b");
  EXPECT_EQ(labels({-2, 1}), "-2|-1|0|1|a|b");
}
