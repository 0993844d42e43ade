// The printed journal document.
#include <QRegularExpression>

#include "app/globales.h"
#include "reports/books/wr_documento_contable.h"
#include "tests/driver/oficina.h"
#include "tests/support/page_text.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// Prints stored journal documents through the two report windows and compares the page as text. An
// entry goes in over the connection of a second station and is committed, a report is opened with
// the id that this returns, and the page is read from the sheet's `dw_1`.
class DocumentoImpreso : public testing::Test {
 protected:
  Text escribir(const char* numero, const std::vector<Line>& lineas, const std::vector<Field>& mas = {}) {
    const QString id = write_entry(oficina.otra_estacion(), "FAC", numero, {2024, 5, 3}, lineas, mas);
    EXPECT_FALSE(oficina.otra_estacion().commit());
    return id;
  }
  static const DataWindow& papel(const Window& hoja) { return *hoja.findChild<DataWindow*>("dw_1"); }
  // Returns the page without the time of printing.
  static QString pagina(const Ventana& hoja) {
    // Masks today's date when a time follows it, so that the page can equal a stored text on any
    // day. The document's own dates stay.
    static const QRegularExpression ahora(QDate::currentDate().toString("dd/MM/yyyy") + " \\d\\d:\\d\\d");
    return page_as_text(papel(*hoja.operator->())).replace(ahora, "(ahora)");
  }

  Oficina oficina;
};

// Gives exactly `letras` characters if `texto` isn't empty. "Servicio de transporte " has 23, so
// 240 are ten whole copies and "Servicio d".
QString repetido(const char* texto, int letras) { return QString(texto).repeated(letras).left(letras); }

}  // namespace

TEST_F(DocumentoImpreso, muestra_todo_en_el_orden_en_que_se_ingreso) {
  const Text id = escribir(
      "15", {{"601003", "892.86", "Papelería"}, {"101004", "107.14", "IVA"}, {"201001", -1000, "Proveedor"}},
      {{"secuencia_mes_fiscal", 7},
       {"referencia", "R-9"},
       {"serie", "A"},
       {"librado", "Librería El Estudiante"},
       {"nombre_comercial", "El Estudiante"},
       {"descripcion", "Compra de papelería"},
       {"descripcion_larga", repetido("Para la oficina central, según cotización. ", 240)},
       {"fecha_de_operacion", QDateTime({2024, 5, 4}, {9, 30})},
       {"tasa_de_cambio", 1},
       {"retencion_isr", "44.64"},
       {"bienes", 1000}});
  // Kept before the company changes: the title of the print job must name the company of the
  // document, not the selected one.
  const Text empresa = gs_nombre_empresa;
  oficina.elegir_empresa("otra");  // this company has another account format
  gs_mascara_empresa = "##-####";
  const Ventana hoja = oficina.abrir_con<wr_documento_contable>(id);
  EXPECT_PAGE(pagina(hoja), "documento.txt");
  // The 7 is `secuencia_mes_fiscal`; the document's number is 15.
  EXPECT_EQ(papel(*hoja.operator->()).print_properties().document_name,
            "Asiento Contable, " + empresa + ", Mayo de 2024 #7");
  EXPECT_PAGE(pagina(oficina.abrir_con<wr_documento_contable_formato2>(id)), "documento_para_firmar.txt");
}

TEST_F(DocumentoImpreso, uno_anulado_lo_dice_en_su_encabezado) {
  // Neither document has lines, so the heading must be printed without them. The second shows that
  // "ANULADO" depends on the state.
  const Text anulado = escribir("17", {}, {{"estado_del_documento", "2"}, {"librado", "Librería Sol"}}),
             sin_lineas = escribir("18", {}, {{"librado", "Librería Luna"}});
  const QString texto = pagina(oficina.abrir_con<wr_documento_contable>(anulado));
  EXPECT_TRUE(texto.contains("ANULADO") && texto.contains("Librería Sol")) << texto.toStdString();
  const QString otro = pagina(oficina.abrir_con<wr_documento_contable>(sin_lineas));
  EXPECT_TRUE(!otro.contains("ANULADO") && otro.contains("Librería Luna")) << otro.toStdString();
  EXPECT_TRUE(pagina(oficina.abrir_con<wr_documento_contable_formato2>(anulado)).contains("ANULADO"));
}

TEST_F(DocumentoImpreso, una_linea_larga_ocupa_lo_que_necesita) {
  const QString larga = repetido("Servicio de transporte ", 240);
  const Text id = escribir("16", {{"601003", "999999999.99", larga}, {"101001", "-999999999.99", "Caja"}});
  const QString texto = pagina(oficina.abrir_con<wr_documento_contable_formato2>(id));
  // A description that is cut off, or broken inside a word, would lower this count from ten.
  EXPECT_EQ(texto.count("transporte"), larga.count("transporte"));
  // Only two lines carry the amount, so the page must show it twice more, and each time in full.
  EXPECT_EQ(texto.count("999,999,999.99"), 4);
}

TEST_F(DocumentoImpreso, cada_hoja_conserva_su_documento) {
  const Text uno = escribir("1", {{"101001", 5}, {"401001", -5}}),
             otro = escribir("2", {{"101001", 8}, {"401001", -8}});
  w_ruzavoz_frame marco;
  marco.show();
  for (const Text& id : {uno, otro}) EXPECT_EQ(trigger(marco, "ue_new", "wr_documento_contable", id), 1);
  esperar();
  ASSERT_EQ(marco.sheets().size(), 2U);
  // Reads the first sheet again after the second was opened. It must find its own 5, not the 8 of
  // the document opened last.
  trigger(*marco.sheets()[0], "ue_recuperar");
  EXPECT_EQ(papel(*marco.sheets()[0]).get(1, "cantidad"), 5);
  EXPECT_EQ(papel(*marco.sheets()[1]).get(1, "cantidad"), 8);
}
