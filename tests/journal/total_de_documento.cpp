// The taxes and lines that a total gives, tested without the journal editor.
#include "journal/total_de_documento.h"

#include "app/conexiones.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"

namespace {

// Runs TotalDeDocumento on plain DataStores. The document reads and writes the header row and its
// type, and the total turns its value into rows of `lineas`, which asiento() gives as text.
class Totales : public testing::Test {
 protected:
  Totales() {
    // The stores need their connection before the type is read, and the header needs a row before
    // fields are set in it.
    for (DataStore* lista : {&encabezado, &lineas, &tipo}) lista->set_transaction(conexionbd.of_bd());
    EXPECT_TRUE(leer_tipo(tipo, "VEN"));
    encabezado.insert();
    documento.set("id_documento_contable", "nuevo");
    documento.set("idf_documento", "VEN");
    documento.set("idf_periodo_mensual", oficina.valor("SELECT id_periodo_mensual FROM periodos_mensuales "
                                                       "WHERE mes = '2024-05-01'"));
  }
  void ingresar(const Value& valor) {
    // The value is changed inside the function passed to cambiar(), which returns true to report
    // success. A failed ASSERT leaves only this helper, not the test.
    ASSERT_TRUE(total.cambiar([&] {
      documento.set("valor", valor);
      total.llevar_a(1);
      return true;
    }));
  }
  QString asiento() const {
    QStringList asiento;
    for (int fila = 1; fila <= lineas.row_count(); ++fila)
      asiento << (lineas.get(fila, "cuenta_contable") + " " + string(lineas.get(fila, "cantidad"), "0.00"))
                     .text();
    return asiento.join(", ");
  }

  // Members are built in this order: the office first, then the stores, then the document and the
  // total that are made from them.
  Oficina oficina;
  DataStore encabezado{"dw_documentos_contables"}, lineas{"dw_detalle_de_diario"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};
  const Text marca = "ahora";
  TotalDeDocumento total{documento, lineas, marca};
};

}  // namespace

TEST_F(Totales, uno_corregido_respeta_lo_que_puso_el_usuario) {
  ingresar(112);
  EXPECT_EQ(asiento(), "101003 112.00, 201002 -12.00, 401001 -100.00");
  EXPECT_EQ(total.discrepancia(), "");
  // The user's account must survive the new total: 224 gives 24 of tax and 200 for 401002, not
  // 401001.
  poner_cuenta(lineas, 3, {"401002", "401002", "Otras ventas"});
  ingresar(224);
  EXPECT_EQ(asiento(), "101003 224.00, 201002 -24.00, 401002 -200.00");
  // The line now says 12.00, while 224 contains 24.00 of tax.
  poner_cantidad(lineas, 2, -12);
  EXPECT_EQ(total.discrepancia(), "12.00 de IVA y su total 24.00");
}

TEST_F(Totales, uno_nuevo_sigue_a_su_tipo_y_sin_poder_leerlo_queda_como_esta) {
  ingresar(112);
  Connection& otra = oficina.otra_estacion();
  // Another station changes the type after the lines were made. poner_al_dia() must read it again:
  // 101003 becomes 101001, and the amounts stay.
  EXPECT_EQ(
      otra.execute("UPDATE documentos SET idf_cuenta_contable_docto = '101001' WHERE id_documento = 'VEN'"),
      1);
  ASSERT_FALSE(otra.commit());
  EXPECT_TRUE(total.poner_al_dia());
  EXPECT_EQ(asiento(), "101001 112.00, 201002 -12.00, 401001 -100.00");

  // No type has this code, so both calls fail with the same message and leave the lines untouched.
  documento.set("idf_documento", "borrado");
  EXPECT_FALSE(total.retener(5));
  EXPECT_EQ(oficina.mensaje(), "El tipo de documento ya no existe.");
  EXPECT_FALSE(total.poner_al_dia());
  EXPECT_EQ(oficina.mensaje(), "El tipo de documento ya no existe.");
  EXPECT_EQ(asiento(), "101001 112.00, 201002 -12.00, 401001 -100.00");
}
