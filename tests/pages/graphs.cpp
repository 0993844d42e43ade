// The texts with which a graph shows its amounts.
#include "runtime/datawindow/band_painter.h"
#include "tests/store/sample.h"
#include "tests/support/drawn_texts.h"

namespace {

// Returns the texts of a graph of these amounts, for the categories a, b, c ...
std::vector<DrawnText> drawn(const char* graph, const std::vector<Number>& amounts) {
  // The definition is put together as text: the raw string stops after the graph's place and size,
  // and the caller's `graph` goes on with the same line before " = valor" closes it.
  DataStore store;
  const QByteArray definition = QByteArray(R"(report
columns
  letra  text 10
  valor  decimal 2
header 1000
  graph  gr_1  0 0 3000 1000  )") +
                                graph + " = valor\ndetail 10\n";
  store.set_definition(sample(definition));
  for (const Number& amount : amounts) {
    const int row = store.insert();
    // Rows count from 1, so row 1 is "a" and row 3 is "c".
    store.set(row, "letra", QString(QChar('a' + row - 1)));
    store.set(row, "valor", amount);
  }
  DrawnTexts paper({2000, 1000});
  QPainter painter(&paper);
  BandPainter(store, BandPainter::Surface::Paper).draw(painter, {}, Scale(), Band::Header, 1);
  return paper.all();
}

// Joins what a line graph writes, the marks of its axis before its categories.
QString labels(const std::vector<Number>& amounts) {
  QStringList texts;
  for (const DrawnText& text : drawn("lines category letra label \"\"", amounts))
    if (!text.text.isEmpty()) texts += text.text;
  return texts.join(u'|');
}

}  // namespace

TEST(Graphs, marks_are_no_finer_than_the_amounts) {
  const Number cent = Decimal::scaled(1, 2);
  EXPECT_EQ(labels({1, 1}), "0|1|a|b");
  // Two decimals allow marks 0.01 apart, while the whole amounts above get no mark at 0.5.
  EXPECT_EQ(labels({cent, cent * 2}), "0.00|0.01|0.02|a|b");
  EXPECT_EQ(labels({-2, 1}), "-2|-1|0|1|a|b");
}

// A negative amount has no slice, but counts in the sum.
TEST(Graphs, the_percentages_of_a_pie_are_of_the_sum_of_all) {
  const auto percentages = [](const std::vector<Number>& amounts) {
    QStringList texts;
    for (const DrawnText& text : drawn("pie category letra label \"0%\"", amounts))
      if (text.text.endsWith(u'%')) texts << text.text;
    texts.sort();
    return texts.join(u' ');
  };
  // 75 + 30 - 5 is 100, so 75 is 75%. Without the -5 the sum would be 105, and 75 would be 71%.
  EXPECT_EQ(percentages({75, 30, -5}), "30% 75%");
  // Here the sum is zero, of which no percentage can be taken.
  EXPECT_EQ(percentages({75, 25, -100}), "");
}

TEST(Graphs, thin_slices_of_a_pie_leave_the_percentage_of_a_large_one_beside_it) {
  const auto height_of_30 = [](const std::vector<Number>& amounts) {
    const std::vector<DrawnText> texts = drawn("pie category letra label \"0%\"", amounts);
    const auto found = std::ranges::find(texts, "30%", &DrawnText::text);
    // A missing label gives -1, which the check that `alone` is above 0 catches.
    return found == texts.end() ? -1 : found->base.y();
  };
  std::vector<Number> many{60, 30};
  // Twenty slices of 0.5 replace the one of 10. The sum stays 100, so the label looked for is
  // still "30%".
  many.insert(many.end(), 20, Decimal::scaled(5, 1));
  const double alone = height_of_30({60, 30, 10});
  EXPECT_GT(alone, 0);
  EXPECT_NEAR(height_of_30(many), alone, 50);
}
