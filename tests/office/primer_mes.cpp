// The first month of an accountant who doesn't know the program. She follows the help, but chooses any type
// for titles such as "Activo".
#include "runtime/files/settings.h"
#include "tests/office/contador.h"

namespace {

// Enters as the administrator on an empty machine, sets up one company with preparar, and writes
// single documents of January with anotar_uno. The order is fixed: a document needs its type and
// an open year, and a type needs its accounts.
class PrimerMes : public Contador {
 protected:
  PrimerMes() { entrar("admin", installation_value("ContrasenaInicialAdmin")->text()); }

  void preparar() {
    agregar("Empresas", {{{"ID", "SAUCE"}, {"Nombre", "Librería El Sauce"}, {"NIT", "3456789-5"}}});
    // The new company must be open before its accounts and types are added.
    cambiar_a("Librería El Sauce");
    // The titles "Pasivo", "Patrimonio", "Ingresos" and "Costos y gastos" have the type "Caja",
    // which doesn't fit them, and the reports must come out right all the same. "util" is only the
    // beginning of a type's name, and the chart of UnAno shows two that begin so: "Utilidades
    // retenidas" and "Utilidades del período". The test looks for "automática" to notice a wrong
    // match.
    agregar_cuentas({{"100000", "Activo", "Caja"},
                     {"101000", "Activo corriente", "Caja"},
                     {"101001", "Caja general", "Caja"},
                     {"101002", "Banco del Altiplano", "Caja"},
                     {"101003", "Clientes", "Cuentas por cobrar"},
                     {"101004", "IVA por cobrar", "Otros activos corrientes"},
                     {"101005", "Mercaderías", "Inventario"},
                     {"200000", "Pasivo", "Caja"},
                     {"201000", "Pasivo corriente", "Caja"},
                     {"201001", "Proveedores", "Cuentas por pagar"},
                     {"201002", "IVA por pagar", "Deudas a corto plazo"},
                     {"300000", "Patrimonio", "Caja"},
                     {"301000", "Capital y utilidades", "Caja"},
                     {"301001", "Capital", "Patrimonio"},
                     {"301002", "Utilidades de otros años", "Utilidades retenidas"},
                     {"301003", "Utilidad del año", "util"},
                     {"400000", "Ingresos", "Caja"},
                     {"401000", "Ingresos de operación", "Caja"},
                     {"401001", "Ventas", "Ingresos"},
                     {"500000", "Costos y gastos", "Caja"},
                     {"501000", "De operación", "Caja"},
                     {"501001", "Costo de mercaderías", "Costo de ventas"},
                     {"501002", "Sueldos", "Gastos"}});
    agregar("Clientes y proveedores", {{{"NIT", "576937-K"}, {"Razon Social", "Distribuidora La Ceiba"}},
                                       {{"NIT", "998877-7"}, {"Razon Social", "Papelera del Norte"}}});
    agregar("Cuentas bancarias", {{{"Cuenta", "ALTIPLANO"},
                                   {"Nombre", "Banco del Altiplano"},
                                   {"Cta contable", "Banco del Altiplano"}}});
    // The types choose the accounts and the bank account by name, so both catalogues must be
    // filled by now.
    agregar_tipos();
    abrir_primer_ano();
  }

  void agregar_tipos() {
    const std::pair<QString, QString> apertura{"Este tipo se usará", "Asientos de apertura"},
        banco{"Cuenta bancaria", "Banco del Altiplano"};  // also fills in "Cuenta para el total"
    // "signo_contable" gives the side of the total, and "Cuenta complemento" takes the other side.
    // DEP adds 4,000 to the bank and takes it off "Clientes"; CHE takes 1,500 from the bank and
    // off the debt to "Proveedores". APE and PDA have no complement, so the test types their
    // remaining lines.
    std::vector<Campos> tipos{{{"Abreviatura", "PDA"}, {"Nombre descriptivo", "Partida de diario"}},
                              {{"Abreviatura", "APE"},
                               {"Nombre descriptivo", "Apertura general"},
                               banco,
                               apertura,
                               {"signo_contable", "debe"}},
                              {{"Abreviatura", "APC"},
                               {"Nombre descriptivo", "Apertura de clientes"},
                               apertura,
                               {"Cuenta para el total", "Clientes"},
                               {"Cuenta complemento", "Capital"},
                               {"signo_contable", "debe"},
                               {"En reportes de CxC", "incrementa el saldo"}},
                              {{"Abreviatura", "APP"},
                               {"Nombre descriptivo", "Apertura de proveedores"},
                               apertura,
                               {"Cuenta para el total", "Proveedores"},
                               {"Cuenta complemento", "Capital"},
                               {"signo_contable", "haber"},
                               {"En reportes de CxP", "incrementa el saldo"}},
                              {{"Abreviatura", "VEN"},
                               {"Nombre descriptivo", "Factura de venta"},
                               {"Relación con el IVA", "VENTAS factura"},
                               {"Cuenta para el total", "Clientes"},
                               {"Cuenta complemento", "Ventas"},
                               {"Cuenta IVA", "IVA por pagar"},
                               {"En reportes de CxC", "incrementa el saldo"}},
                              {{"Abreviatura", "COM"},
                               {"Nombre descriptivo", "Factura de compra"},
                               {"Relación con el IVA", "COMPRAS factura"},
                               {"Cuenta para el total", "Proveedores"},
                               {"Cuenta complemento", "Mercaderías"},
                               {"Cuenta IVA", "IVA por cobrar"},
                               {"En reportes de CxP", "incrementa el saldo"}},
                              {{"Abreviatura", "DEP"},
                               {"Nombre descriptivo", "Depósito"},
                               banco,
                               {"Cuenta complemento", "Clientes"},
                               {"signo_contable", "debe"},
                               {"En reportes de CxC", "disminuye el saldo"}},
                              {{"Abreviatura", "CHE"},
                               {"Nombre descriptivo", "Cheque"},
                               banco,
                               {"Cuenta complemento", "Proveedores"},
                               {"signo_contable", "haber"},
                               {"En reportes de CxP", "disminuye el saldo"}}};
    // The documents of this test leave many of these fields out: none has a series, and only the
    // two invoices have a number.
    for (Campos& tipo : tipos)
      for (const char* campo : {"serie", "nit", "referencia", "comentario", "valor"})
        tipo.emplace_back(QString("requiere_") + campo, "opcional");
    agregar("Tipos de documentos", tipos);
  }

  // Writes one document in a journal window of its own, dated 5 January and described by its
  // abbreviation. `nit` is "" for a document without one; it can't be null, because its first
  // character is read. `partidas` holds the lines that the type doesn't make by itself.
  void anotar_uno(const char* tipo, const char* nit, const char* valor,
                  const std::vector<Partida>& partidas = {}) {
    Ventana diario = abrir_diario(mes(1), tipo);
    Campos campos{{"Fecha", fecha(5, 1)}, {"Descripción", tipo}, {"Valor", valor}};
    // VEN and COM are the two types with a relation to VAT, so only they need a column in the VAT
    // books. The column counts for the next total, so it is chosen before anotar types one.
    if (QString("VEN COM").contains(tipo)) {
      reportar_en(Key::Subtract);
      campos.insert(campos.begin() + 1, {"Numero", "1"});
    }
    // The NIT goes in at the same place as the number before it and so ends up in front: Fecha,
    // NIT, Numero, Descripción, Valor.
    if (*nit) campos.insert(campos.begin() + 1, {"NIT", nit});
    anotar(diario, campos, partidas);
    diario.cerrar();
  }
};

}  // namespace

TEST_F(PrimerMes, por_la_ayuda_sale_bien_al_centavo) {
  preparar();
  // The type itself puts 45,000 into the bank. With 5,000 in cash and 50,000 in goods, that makes
  // the 100,000 of capital.
  anotar_uno("APE", "", "45000", {{"101001", "5000", ""}, {"101005", "50000", ""}, {"301001", "", "100000"}});
  // This and the next document open the balances of a customer and a supplier against "Capital",
  // which becomes 100,000 + 3,000 - 2,000 = 101,000.
  anotar_uno("APC", "576937-K", "3000");
  anotar_uno("APP", "998877-7", "2000");
  // The total includes 12% VAT: 11,200 is 10,000 of sales and 1,200 of tax. Likewise the 5,600 of
  // the purchase below are 5,000 of goods and 600 of tax.
  anotar_uno("VEN", "576937-K", "11200");
  anotar_uno("COM", "998877-7", "5600");
  anotar_uno("DEP", "576937-K", "4000");
  anotar_uno("CHE", "998877-7", "1500");
  // The month's cost and wages, typed in full: 6,000 leave the goods and 1,000 the cash, together
  // the 7,000 of the total.
  anotar_uno(
      "PDA", "", "7000",
      {{"501001", "6000", ""}, {"501002", "1000", ""}, {"101005", "", "6000"}, {"101001", "", "1000"}});

  // All figures follow from the documents above. Bank: 45,000 + 4,000 - 1,500 = 47,500. Customers:
  // 3,000 + 11,200 - 4,000 = 10,200. Goods: 50,000 + 5,000 - 6,000 = 49,000. Suppliers: 2,000 +
  // 5,600 - 1,500 = 6,100. Profit: 10,000 - 6,000 - 1,000 = 3,000. Both sides of the balance sheet
  // come to 111,300. A changed document changes several of these.
  const struct {
    const char* opcion;
    QStringList cifras;
  } reportes[] = {
      {"Balance general",
       {"4,000.00", "47,500.00", "10,200.00", "600.00", "49,000.00", "6,100.00", "1,200.00", "101,000.00",
        "3,000.00", "111,300.00"}},
      {"Estados de resultados > Estado de resultados", {"10,000.00", "6,000.00", "1,000.00", "3,000.00"}},
      {"IVA ventas", {"10,000.00", "1,200.00", "11,200.00"}},
      {"IVA compras", {"5,000.00", "600.00", "5,600.00"}},
      {"CxC e informes de ventas realizadas > Saldos de CxC", {"10,200.00"}},
      {"CxP e informes de compras realizadas > Saldos de CxP", {"6,100.00"}},
  };
  for (const auto& [opcion, cifras] : reportes) {
    const QString pagina =
        reporte(QString("Reportes > ") + opcion,
                {{"Período de inicio", mes(1)}, {"Período final", mes(1)}, {"Fecha final", fecha(31, 1)}});
    for (const QString& cifra : cifras)
      EXPECT_TRUE(pagina.contains(cifra)) << cifra.toStdString() << " isn't in\n" << pagina.toStdString();
    EXPECT_FALSE(pagina.contains("automática")) << "\"util\" has found another type";
    // The title "Costos y gastos" must be on the income statement and on no other page, although
    // its type is "Caja". The page is recognized by its printed heading, whose capital R differs
    // from the menu's spelling.
    EXPECT_EQ(pagina.contains("Costos y gastos"), pagina.contains("Estado de Resultados")) << opcion;
  }
}
