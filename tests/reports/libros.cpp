// The journal book and the other legal books, as they are filed.
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "reports/books/wr_libro_diario.h"
#include "runtime/files/files.h"
#include "tests/reports/reportes.h"
#include "tests/support/file.h"
#include "tests/support/page_text.h"

namespace {

class Libros : public Reportes {
 protected:
  // Opens the book W for one month, with folio as the number of its first page. Both answers must
  // be set before the window opens.
  template <class W>
  Ventana de(const char* mes, const char* folio) {
    contestar({{"periodo_inicio", mes}, {"folio", folio}});
    return oficina.abrir<W>();
  }
};

}  // namespace

TEST_F(Libros, cada_uno_imprime_su_pagina) {
  EXPECT_PAGE(page_as_text(hoja(de<wr_libro_diario>("Diciembre", "25"))), "libro_diario.txt");
  EXPECT_PAGE(page_as_text(hoja(de<wr_libro_diario_landscape>("Diciembre", "25"))),
              "libro_diario_con_nombres.txt");
  EXPECT_PAGE(page_as_text(hoja(de<wr_libro_diario_landscape_orden_doctos>("Diciembre", "25"))),
              "libro_diario_por_fecha.txt");
}

TEST_F(Libros, dos_documentos_con_un_numero_son_dos_asientos) {
  // All documents get the same number, so a journal that grouped its rows by number alone would
  // merge them.
  EXPECT_GT(oficina.otra_estacion().execute("UPDATE documentos_contables SET secuencia_mes_fiscal = 1"), 0);
  // commit() returns an error, so false means success. The report reads through another connection
  // and sees the change only after it.
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const DataWindow& diario = hoja(de<wr_libro_diario>("Mayo", "1"));
  // Each block at level 1 is one entry, and there must be one per document of May 2024.
  EXPECT_EQ(diario.blocks(1).size(),
            oficina.filas("documentos_contables WHERE idf_periodo_mensual = '2024-05'"));
}

TEST_F(Libros, el_diario_trae_completas_las_descripciones) {
  // The text has 236 characters: 9 + 10 * 22 + 7. Its first and last words show whether it was
  // cut.
  const QString larga = "Comienza " + QString("una descripción larga ").repeated(10) + "termina";
  oficina.otra_estacion().execute("UPDATE documentos_contables SET descripcion = :larga", larga);
  oficina.otra_estacion().execute("UPDATE detalles_de_diario SET descripcion = :larga", larga);
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const QString pagina = page_as_text(hoja(de<wr_libro_diario>("Mayo", "1")));
  // Without this check, a page with no descriptions would pass the next one with 0 = 0.
  EXPECT_GT(pagina.count("Comienza"), 0);
  EXPECT_EQ(pagina.count("termina"), pagina.count("Comienza"));
}

TEST_F(Libros, los_folios_y_el_total_siguen_hasta_la_ultima_pagina) {
  auto libro = de<wr_libro_diario>("Diciembre", "25");
  const int paginas = Pages(hoja(libro)).count();
  // With a single page, the last page would prove nothing about what is carried over.
  ASSERT_GT(paginas, 1);
  EXPECT_PAGE(page_as_text(hoja(libro), paginas), "libro_diario_final.txt");
}

TEST_F(Libros, libreoffice_abre_la_hoja_de_calculo_con_numeros_y_fechas) {
  const QString libreoffice = QStandardPaths::findExecutable("soffice");
  if (libreoffice.isEmpty()) GTEST_SKIP() << "LibreOffice is not installed";
  const QTemporaryDir carpeta;
  auto libro = de<wr_libro_diario>("Diciembre", "25");
  oficina.elegir(carpeta.filePath("libro.xlsx"));
  trigger(*libro.operator->(), "ue_excel");

  // A profile of its own keeps the conversion apart from the user's LibreOffice. The fods format
  // is plain XML, so its cells can be searched as text.
  QProcess::execute(libreoffice,
                    {"-env:UserInstallation=file://" + carpeta.filePath("perfil"), "--headless",
                     "--convert-to", "fods", "--outdir", carpeta.path(), carpeta.filePath("libro.xlsx")});
  const auto contenido = content_of(carpeta.filePath("libro.fods"));
  // A date or an amount written as text would lack these typed attributes.
  EXPECT_TRUE(contenido.contains("office:date-value=\"2024-12-02\""));
  EXPECT_TRUE(contenido.contains("office:value-type=\"float\" office:value=\"1029.86\""));
}
