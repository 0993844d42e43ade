// One day at an accounting office, as its people type it. In the evening the books agree with each other and
// with totals calculated by hand.
#include "journal/w_consulta_documentos.h"
#include "reports/books/wr_libro_diario.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/tax/libros_de_iva.h"
#include "tests/journal/editor.h"

namespace {

class UnDia : public Editor {
 protected:
  UnDia() {
    tipo("NCC", "Nota de crédito de compra", "7", 1,
         {{"idf_cuenta_contable_docto", "201001"},
          {"idf_cuenta_contable_complemento", "101005"},
          {"idf_cuenta_contable_iva", "101004"},
          {"usa_librado", "0"},
          {"usa_isr", "0"}});
    tipo("CHE", "Cheque", "0", -1, {{"usa_librado", "1"}, {"usa_isr", "1"}});
  }

  void tipo(const char* codigo, const char* nombre, const char* iva, int signo, std::vector<Field> mas) {
    std::vector<Field> campos{{"id_documento", codigo},
                              {"idf_empresa", "0000000001"},
                              {"abreviatura", codigo},
                              {"nombre", nombre},
                              {"activo", "S"},
                              {"color_rgb", 32768},
                              {"forma_que_afecta_iva", iva},
                              {"signo_contable", signo},
                              {"solo_cierre_y_apertura", "N"}};
    for (const char* campo : {"usa_referencia", "usa_comentario", "usa_nombre", "usa_tasa_de_cambio"})
      campos.push_back({campo, "0"});
    for (const char* campo : {"usa_valor", "usa_nit", "usa_serie", "usa_descripcion"})
      campos.push_back({campo, "1"});
    campos.insert(campos.end(), mas.begin(), mas.end());
    insert(oficina.otra_estacion(), "documentos", campos);
    EXPECT_FALSE(oficina.otra_estacion().commit());
  }

  void cambiar_a(Ventana& hoja, const char* tipo) {
    oficina.elegir(tipo);
    hoja.tecla(Key::F9);
  }
  void guardar(Ventana& hoja, const char* asiento) {
    hoja.tecla(Key::F11);
    EXPECT_EQ(hoja.celda("secuencia"), asiento);
  }
  void abrir_documento(Ventana& hoja, const char* descripcion) {
    oficina.elegir(descripcion);
    hoja.pulsar("Recuperar");
  }

  static int fila_de(const Ventana& consulta, const char* numero) {
    return consulta->findChild<DataWindow*>("dw_1")->find("numero", numero);
  }
  template <class W>
  DataWindow& reporte(const char* mes) {
    oficina.en_el_dialogo([mes](Ventana& dialogo) {
      dialogo.escribir("periodo_inicio", mes).tecla(Key::Tab).pulsar("Ejecutar el reporte");
    });
    return *oficina.abrir<W>()->template findChild<DataWindow*>("dw_1");
  }
};

}  // namespace

TEST_F(UnDia, al_final_los_libros_concuerdan) {
  // Two invoices: the second takes the next number and the same date.
  Ventana hoja = abrir("VEN");
  hoja.tecla(Key::F4);
  responder(Key::Enter);  // puts the total into the column for goods
  teclear(hoja, {"06/05/2024", "CF", "F", "101", "", "Venta de contado", "1120"});
  guardar(hoja, "1");
  hoja.tecla(Key::F4).tecla(Key::Enter);
  responder(Key::Enter);
  teclear(hoja, {"576937-K", "F"}).tecla(Key::Multiply).tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("numero"), "102");
  teclear(hoja, {"", "Venta al crédito", "2240"});
  guardar(hoja, "2");

  // A purchase of merchandise, and one of ten gallons of fuel. The tax on fuel carries no VAT.
  cambiar_a(hoja, "COM");
  hoja.tecla(Key::F4);
  responder(Key::Enter);
  teclear(hoja, {"06/05/2024", "576937-K", "A", "15", "", "Mercaderías", "5600"});
  guardar(hoja, "3");
  hoja.tecla(Key::F4);
  responder(Key::Enter);
  teclear(hoja, {"06/05/2024", "576937-K", "B", "88", "", "Gasolina", "383"});
  oficina.en_el_dialogo([](Ventana& iva) {
    iva.escribir("galoness", "10").escribir("bienes", "0").escribir("combustibles", "336").tecla(Key::Divide);
  });
  hoja.clic("valor").tecla(Key::F2);
  EXPECT_EQ(hoja.celda("otros_impuestos"), "47.00");
  EXPECT_EQ(lineas(hoja), QStringList({"201001 -383.00", "101004 36.00", "101005 347.00"}));
  guardar(hoja, "4");

  // A part of the merchandise goes back.
  cambiar_a(hoja, "NCC");
  hoja.tecla(Key::F4);
  responder(Key::Enter);
  teclear(hoja, {"06/05/2024", "576937-K", "N", "3", "Devolución", "560"});
  EXPECT_EQ(lineas(hoja), QStringList({"201001 560.00", "101004 -60.00", "101005 -500.00"}));
  guardar(hoja, "5");

  // A cheque for the rent, less the withheld income tax. The user looks up the account for this tax.
  cambiar_a(hoja, "CHE");
  hoja.tecla(Key::F4);
  teclear(hoja, {"06/05/2024", "3482157-6", "", "501", "María Pérez", "Alquiler", "950", "50"});
  hoja.linea("601002").debe("1000");
  oficina.elegir("ISR retenido por pagar");
  hoja.tecla(Key::F2).tecla(Key::Enter).tecla(Key::Enter).tecla(Key::Enter).teclear("50").tecla(Key::Enter);
  hoja.teclear("101002").tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F5);
  EXPECT_EQ(lineas(hoja), QStringList({"601002 1000.00", "201003 -50.00", "101002 -950.00"}));
  guardar(hoja, "6");

  // Corrects the fuel, which was booked as merchandise.
  cambiar_a(hoja, "COM");
  abrir_documento(hoja, "Gasolina");
  oficina.elegir("Si");
  hoja.clic("debe", 3).pulsar("Eliminar detalle contable");
  hoja.linea("601003").debe("347");
  guardar(hoja, "4");

  // One invoice was never handed out: it is annulled. The other is reversed in June.
  cambiar_a(hoja, "VEN");
  abrir_documento(hoja, "Venta de contado");
  oficina.elegir("Si");
  hoja.pulsar("Anulación por reducción cero").tecla(Key::F11);
  EXPECT_EQ(hoja.celda("compute_estado"), "ANULADO   Reducción a cero");
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  consulta.clic("numero", fila_de(consulta, "102"));
  oficina.elegir("Si").elegir("Junio de 2024").en_el_dialogo([](Ventana& fecha) { fecha.tecla(Key::Enter); });
  consulta.pulsar("Revertir el documento");

  // Compares the balances at the end of May and of June.
  const DataWindow& balance = reporte<wr_balance_de_saldos>("Junio");
  QStringList saldos;
  for (const int fila : balance.find_all("nivel_de_la_cuenta", 3))
    if (const Number mayo = balance.get(fila, "saldo_anterior"); mayo != 0)
      saldos << (balance.get(fila, "cuenta") + " " + string(mayo, "0.00") + " " +
                 string(balance.get(fila, "saldo"), "0.00"))
                    .text();
  EXPECT_EQ(saldos, QStringList({"101002 -950.00 -950.00", "101003 2240.00 0.00", "101004 576.00 576.00",
                                 "101005 4500.00 4500.00", "201001 -5423.00 -5423.00", "201002 -240.00 0.00",
                                 "201003 -50.00 -50.00", "401001 -2000.00 0.00", "601002 1000.00 1000.00",
                                 "601003 347.00 347.00"}));

  const DataWindow& diario = reporte<wr_libro_diario>("Mayo");
  EXPECT_EQ(diario.get(1, "compute_2"), 9783);
  EXPECT_EQ(diario.get(1, "compute_1"), 9783);

  const DataWindow& compras = reporte<wr_iva_credito_v3>("Mayo de 2024");
  EXPECT_EQ(compras.row_count(), 3);
  EXPECT_EQ(compras.get(1, "suma_iva"), 576) << "as on its account";
  EXPECT_EQ(compras.get(1, "suma_total"), 5423) << "as owed to the suppliers";
}
