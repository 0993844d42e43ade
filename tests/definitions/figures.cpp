// The amounts and texts that definitions compute from the rows of their queries.
#include <gtest/gtest.h>

#include "app/conexiones.h"
#include "common/funciones_de_expresiones.h"
#include "runtime/datawindow/store.h"
#include "tests/support/books.h"
#include "tests/support/database.h"

namespace {

const char* const roble = "0000000001";

// Each test gets a new database but works on the connection that conexionbd holds, so that code
// which uses that connection sees the same rows.
class Figures : public testing::Test {
 protected:
  // ASSERT_TRUE can't be used here, because it returns from the function, which a constructor
  // doesn't allow.
  Figures() {
    registrar_funciones_de_expresiones();
    EXPECT_TRUE(bd.open(base.path(), "SYSDBA", ""));
  }
  // The connection isn't a member of the test and outlives it. This body runs before the members
  // are destroyed, so the connection is closed while its database still exists.
  ~Figures() override { bd.disconnect(); }

  // Returns the texts that these objects show in the last row.
  static std::string shown(const DataStore& store, const QStringList& names) {
    QStringList texts;
    for (const QString& name : names) {
      // An unknown name gives "?" and the name in the result, so the comparison shows which object
      // is missing and no index below 0 is used.
      const int object = store.definition().object_index(name);
      texts << (object < 0
                    ? "?" + name
                    : store.shown_text(store.row_count(), store.definition().objects[std::size_t(object)]));
    }
    return texts.join("|").toStdString();
  }

  TestDatabase base;
  Connection& bd = conexionbd.of_bd();
};

TEST_F(Figures, the_purchase_book_adds_up) {
  write_year_of_business(bd);
  // With 12.5 % the net amount is the price divided by 1.125: goods 11,550 / 1.125 = 10,266.67,
  // and fuel (865 - 112) / 1.125 = 669.33.
  bd.execute("UPDATE periodos_anuales SET tasa_de_iva = 12.50");
  DataStore book("dwr_iva_credito_v3");
  book.set_transaction(bd);

  // January: goods for 11,550 and fuel for 865 (112 exempt), both with 12.5 % VAT, and 475 from a small
  // taxpayer.
  ASSERT_EQ(book.retrieve(roble, "", "2024-01", 7, 3), 3);
  // The total is the sum of the three purchases: 11,550 + 865 + 475 = 12,890. The spaces after the
  // numbers belong to their format.
  EXPECT_EQ(shown(book, {"suma_bienes", "suma_combustibles", "suma_servicios", "suma_iva", "suma_impuestos",
                         "suma_total"}),
            "10,266.67 |669.33 |475.00 |1,367.00 |112.00 |12,890.00 ");
  EXPECT_EQ(shown(book, {"tbienes", "tcombustibles", "tservicios", "subtotal_bcsi"}),
            "10,266.67 |669.33 |0.00 |10,936.00 ");
  // The tax on each net amount: 10,266.67 x 0.125 = 1,283.33 and 669.33 x 0.125 = 83.67, together
  // 1,367.00.
  EXPECT_EQ(shown(book, {"credito_bienes", "credito_combustibles", "credito_fiscal"}),
            "1,283.33 |83.67 |1,367.00 ");
  // The exempt 112 and the small taxpayer's 475 give no credit: 112 + 475 = 587.
  EXPECT_EQ(shown(book, {"impuestos", "compute_3", "sin_credito_fiscal"}), "112.00 |475.00 |587.00 ");
  // Here the prices include the tax, and the fuel is without its exempt part: 11,550 + 753 + 0 +
  // 112 + 475 = 12,890.
  EXPECT_EQ(shown(book, {"compute_1", "compute_9", "compute_4", "compute_11", "compute_2", "compute_7"}),
            "11,550.00 |753.00 |0.00 |112.00 |475.00 |12,890.00 ");
  EXPECT_EQ(shown(book, {"compute_8"}),
            "Totales de 3 documentos de los cuales 1 son de pequeño contribuyente");

  // A credit note reduces the total. A month without purchases has one line, which doesn't count as a
  // document.
  ASSERT_EQ(book.retrieve(roble, "", "2024-03", 7, 3), 4);
  EXPECT_EQ(book.get(4, "valor"), -1120);
  // The credit note is the last row, which is the one that shown() reads. Its tax is 1,120 - 1,120
  // / 1.125 = 124.44, and the parentheses mark it as negative.
  EXPECT_EQ(shown(book, {"tipo_de_documento", "iva"}), "NC|(124.44)");
  bd.execute("DELETE FROM documentos_contables");
  ASSERT_EQ(book.retrieve(roble, "", "2024-03", 7, 3), 0);
  // The query finds nothing now, so this inserted line is the only row, and the summary must still
  // count 0 documents.
  book.insert();
  EXPECT_EQ(shown(book, {"texto_resumen", "compute_7"}),
            "Resumen de 0 documentos de los cuales 0 son de pequeño contribuyente|0.00 ");
}

TEST_F(Figures, the_journal_names_each_document) {
  // A blank series or an empty reference counts like a missing one, so " " and "15" give "15"
  // without a dash. A series without a number keeps its dash, "A-", and the state "2" adds the
  // note about the annulment.
  struct {
    Value serie, numero, referencia;
    const char *estado, *texto;
  } const cases[] = {
      {"A", "15", null, "1", "Docto: A-15"},
      {" ", "15", "", "1", "Docto: 15"},
      {null, null, null, "3", "Docto: "},
      {"A", null, "OC-7", "2", "Docto: A- Referencia [OC-7]  (Anulado por reducción a cero)"},
  };
  int number = 0;
  for (const auto& [serie, numero, referencia, estado, texto] : cases) {
    ++number;
    // The number is also the day and the sequence in the month, so the third case becomes PDA-3 of
    // May 3 with sequence 3. The rows then come in the order of the cases, on which cases[row - 1]
    // relies.
    write_entry(bd, "PDA", QByteArray::number(number), QDate(2024, 5, number), {},
                {{"secuencia_mes_fiscal", number},
                 {"serie", serie},
                 {"numero", numero},
                 {"referencia", referencia},
                 {"estado_del_documento", estado}});
  }
  DataStore book("dwr_libro_diario");
  book.set_transaction(bd);
  ASSERT_EQ(book.retrieve("2024-05", 1), int(std::size(cases))) << "also documents without lines";
  for (int row = 1; row <= book.row_count(); ++row)
    EXPECT_EQ(book.get(row, "datos_del_documento").text().toStdString(), cases[row - 1].texto);
}

TEST_F(Figures, a_certificate_writes_its_date_in_words) {
  const Expression date = Expression::parse("f_fecha_en_letras( date(\"15/03/2024\") )");
  DataStore store("d_titulo_mb");
  // An expression is evaluated for a row, so the store needs one, though this expression reads
  // none of its columns.
  store.insert();
  EXPECT_EQ(store.evaluate(date, 1).text(), "quince del mes de marzo del año dos mil veinticuatro");
}

TEST_F(Figures, journal_lines_tell_what_is_missing) {
  // Positive amounts are debits and negative ones credits: 100 + 40 = 140 against 145, so 5.00 is
  // missing among the debits and the field for credits stays blank.
  write_entry(bd, "PDA", "1", QDate(2024, 5, 3), {{"101001", 100}, {"101002", 40}, {"401001", -145}});
  DataStore lines("dw_detalle_de_diario");
  lines.set_transaction(bd);
  ASSERT_EQ(lines.retrieve("PDA-1"), 3);
  EXPECT_EQ(shown(lines, {"suma_debe", "suma_haber", "por_aplicar_cargos", "por_aplicar_abonos"}),
            "140.00|145.00|5.00| ");
  // Now the debits are 5 more, 140 - 135, and the missing amount changes sides. The sums follow a
  // change in the store without another retrieve().
  lines.set(3, "haber", 135);
  EXPECT_EQ(shown(lines, {"por_aplicar_cargos", "por_aplicar_abonos"}), " |5.00");
  // With 140 on both sides nothing is missing, and both fields are blank instead of showing 0.00.
  lines.set(3, "haber", 140);
  EXPECT_EQ(shown(lines, {"por_aplicar_cargos", "por_aplicar_abonos"}), " | ");
}

}  // namespace
