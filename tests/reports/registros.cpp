// Ledgers, VAT books and the accounts of customers and suppliers agree with each other and with the journal.
#include "app/conexiones.h"
#include "reports/analysis/estadisticas.h"
#include "reports/analysis/movimiento_de_cuentas.h"
#include "reports/books/wr_libro_diario.h"
#include "reports/books/wr_libro_mayor.h"
#include "reports/lists/listados_de_documentos.h"
#include "reports/lists/listados_varios.h"
#include "reports/parties/saldos_y_matrices.h"
#include "reports/parties/wr_estado_de_cuenta.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/statements/wr_flujos.h"
#include "reports/tax/libros_de_iva.h"
#include "runtime/values/functions.h"
#include "tests/reports/reportes.h"
#include "tests/support/failing_statement.h"

namespace {

// Base of the tests below. They write their documents through oficina.otra_estacion() and commit
// before they ask for the reports, then compare one report with another, with the journal or with
// a figure worked out by hand. Since commit() is checked with ASSERT_FALSE, a true result means an
// error.
class Registros : public Reportes {
 protected:
  // Gives the month with two digits, so 3 becomes "2024-03". The same text is the answer to the
  // report's dialog and the key of the period in movimiento(). The closing month is number 13.
  static Field mes(int numero) { return {"periodo_inicio", "2024-" + string(Value(numero), "00")}; }
  // Adds nothing up: it reads the column in the last row. For a total that the report calculates,
  // this is the final figure, and for a running balance the closing one. The report needs at least
  // one row.
  static Value suma(const DataWindow& reporte, const char* campo) {
    return reporte.get(reporte.row_count(), campo);
  }
  // Adds a branch to the company 0000000001 and commits it, so the caller needn't. The documents
  // that exist already stay without a branch.
  void abrir_sucursal() {
    Connection& bd = oficina.otra_estacion();
    insert(bd, "sucursales",
           {{"id_sucursal", "Z4"}, {"idf_empresa", "0000000001"}, {"nombre", "Zona 4"}, {"activa", "S"}});
    ASSERT_FALSE(bd.commit());
  }
  // Sum of an account's journal lines in a month, with debits positive and credits negative. The
  // month is the period of the document, whatever its date says. Without matching lines, SQL gives
  // NULL, not 0.
  Value movimiento(const char* cuenta, const Field& mes) {
    return oficina.valor(
        "SELECT SUM(d.cantidad) FROM detalles_de_diario d JOIN documentos_contables dc "
        "ON dc.id_documento_contable = d.idf_documento_contable "
        "WHERE dc.idf_periodo_mensual = :mes AND d.idf_cuenta_contable = :cuenta",
        mes.value, cuenta);
  }
  // Writes a document of "CF" in May, without lines.
  void facturar(const char* tipo, const char* numero, const std::vector<Field>& montos) {
    // The number appears in the books with the series, as "X-9". As there are no lines, the
    // document changes the VAT books but not what movimiento() returns. The caller must commit.
    std::vector<Field> encabezado{{"idf_nit", "CF"}, {"serie", "X"}};
    encabezado.insert(encabezado.end(), montos.begin(), montos.end());
    write_entry(oficina.otra_estacion(), tipo, numero, {2024, 5, 7}, {}, encabezado);
  }
  // Checks that the columns of each row are whole cents and add up to the row's total, and that the sums
  // below the rows and the summary agree with the rows.
  static void sumar_columnas(const DataWindow& libro, const std::vector<const char*>& montos,
                             const Value& iva, const char* iva_del_resumen) {
    Value total = 0;
    for (int fila = 1; fila <= libro.row_count(); ++fila) {
      // Within the loop, this variable hides the method of the same name. Below the loop, suma()
      // is the method again.
      Value suma = 0;
      for (const char* monto : montos) {
        // Compares the value itself with its rounded value, because a fraction of a cent would be
        // invisible in a printed amount but would still upset the sums.
        EXPECT_EQ(libro.get(fila, monto), round(libro.get(fila, monto), 2)) << monto;
        suma += libro.get(fila, monto);
      }
      EXPECT_EQ(suma, libro.get(fila, "valor"));
      total += suma;
    }
    EXPECT_EQ(suma(libro, "suma_total"), total);
    // The expected VAT comes from the caller, who works it out per document. Columns that agree
    // with each other but share a wrong VAT would otherwise pass.
    EXPECT_EQ(suma(libro, "suma_iva"), iva);
    EXPECT_EQ(suma(libro, iva_del_resumen), iva);
    EXPECT_EQ(suma(libro, "compute_7"), total);
  }
};

}  // namespace

TEST_F(Registros, los_mayores_terminan_donde_termina_el_balance_de_saldos) {
  for (const int numero : {1, 6, 12}) {
    const DataWindow& balance = pedir<wr_balance_de_saldos>({mes(numero)});
    // The ledgers are used through pointers after later calls of pedir(), so the reports must stay
    // open until the end of the round.
    const std::vector<const DataWindow*> mayores{&pedir<wr_libro_mayor>({mes(numero)}),
                                                 &pedir<wr_libro_mayor_orden_fechas>({mes(numero)}),
                                                 &pedir<wr_libro_mayor_resumido>({mes(numero)})};
    for (int fila = 1; fila <= balance.row_count(); ++fila) {
      // Compares the accounts of level 3 that have a balance. An account with a balance of 0 is
      // left out, so the test doesn't require a ledger to list it.
      if (balance.get(fila, "nivel_de_la_cuenta") != 3 || balance.get(fila, "saldo") == 0) continue;
      for (const DataWindow* mayor : mayores)
        EXPECT_EQ(mayor->get(mayor->find("cuenta", balance.get(fila, "cuenta")), "saldo_de_la_cuenta"),
                  balance.get(fila, "saldo"));
    }
    // The journal is compared by its total of debits, which must be the one of the trial balance
    // for the same month.
    const DataWindow& diario = pedir<wr_libro_diario_resumido>({mes(numero)});
    EXPECT_EQ(suma(diario, "compute_2"), suma(balance, "suma_debe"));
  }
}

TEST_F(Registros, las_fechas_del_mayor_son_fechas_tambien_en_una_hoja_electronica) {
  const DataWindow& mayor = pedir<wr_libro_mayor_orden_fechas>({mes(5)});
  const int fila = mayor.find("correlativo_en_el_mes", 1);
  // Checks the kind of the value, not its look: a text that reads like a date would fail here. In
  // wr_libro_mayor, the column of this name holds a text instead.
  EXPECT_EQ(mayor.get(fila, "documento_operado").kind(), Value::Kind::Date);
  EXPECT_EQ(mayor.get(fila, "compute_10"), 1);
}

TEST_F(Registros, los_libros_de_iva_concuerdan_con_las_cuentas_de_iva) {
  for (const int numero : {1, 3, 12}) {
    // The VAT on purchases is a debit in 101004, so both figures have the same sign. The VAT on
    // sales is a credit in 201002, which is why the movement is negated below.
    EXPECT_EQ(suma(pedir<wr_iva_credito_v3>({mes(numero)}), "suma_iva"), movimiento("101004", mes(numero)));
    const DataWindow& ventas = pedir<wr_iva_debito_v2>({mes(numero)});
    EXPECT_EQ(suma(ventas, "suma_iva"), -movimiento("201002", mes(numero)));
    // The book by day joins documents in one row, but this must not change the total.
    EXPECT_EQ(suma(pedir<wr_iva_debito_v2_por_dia>({mes(numero)}), "suma_total"), suma(ventas, "suma_total"));
  }
}

TEST_F(Registros, una_reversion_devuelve_el_iva_del_ano_de_su_documento) {
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2025);
  // With a rate of 0 in 2025, a book that took the rate from the year of the reversal would show
  // no VAT, while the account shows 120.00. The difference makes a wrong choice of year visible.
  bd.execute("UPDATE periodos_anuales SET tasa_de_iva = 0 WHERE ano_fiscal_legal = 2025");
  const Field enero{"periodo_inicio", "2025-01"};
  // The amount is that of the journal line, so it is positive for the debit of a purchase and
  // negative for the credit of a sale. 1120.00 with 12 % VAT is 1000.00 + 120.00.
  const struct {
    const char *tipo, *cuenta;
    int iva;
  } casos[] = {{"COM", "101004", 120}, {"VEN", "201002", -120}};
  for (const auto& [tipo, cuenta, iva] : casos) {
    // write_entry() returns the key of the new document, which the reversal needs in
    // idf_documento_anulacion. Through this reference, the book can find the year 2024 and its
    // rate.
    const QString original =
        write_entry(bd, tipo, "R1", {2024, 12, 30}, {{cuenta, iva}}, {{"idf_nit", "CF"}, {"bienes", 1120}});
    // Everything has the opposite sign of the original. In January of 2025 the purchase book must
    // therefore show -120.00, and so must the sales book, where the debit of 120 in 201002 is
    // negated.
    write_entry(bd, tipo, "R2", {2025, 1, 2}, {{cuenta, -iva}},
                {{"idf_nit", "CF"},
                 {"valor", -1120},
                 {"bienes", -1120},
                 {"estado_del_documento", "3"},
                 {"idf_documento_anulacion", original}});
  }
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(suma(pedir<wr_iva_credito_v3>({enero}), "suma_iva"), movimiento("101004", enero));
  EXPECT_EQ(suma(pedir<wr_iva_debito_v2>({enero}), "suma_iva"), -movimiento("201002", enero));
}

// 25.00 without its VAT isn't a whole number of cents, but the rounded columns must add up.
TEST_F(Registros, las_columnas_del_libro_de_ventas_suman_su_total) {
  // 25.00 × 12 / 112 is 2.678…, so the row must show 22.32 + 2.68. Three equal documents make an
  // error of rounding add up in the sums.
  for (const char* numero : {"1", "2", "3"}) facturar("VEN", numero, {{"valor", 25}, {"bienes", 25}});
  facturar("VEN", "4", {{"valor", "20.10"}, {"bienes", "10.05"}, {"servicios", "10.05"}});
  // State 3 is a reversal. It stays in the book with negative amounts and cancels one of the three
  // documents of 25.00, so two of them count in the expected VAT.
  facturar("VEN", "5", {{"valor", -25}, {"bienes", -25}, {"estado_del_documento", "3"}});
  facturar("VEN", "6", {{"valor", 40}});  // without a VAT column, like older documents, but with VAT
  // The whole amount is an export, so this document adds 60.00 to the total and nothing to the
  // VAT, even though importacion_o_exportacion is empty.
  facturar("VEN", "7", {{"valor", 60}, {"exportaciones", 60}, {"importacion_o_exportacion", ""}});
  // In older documents, a column may contain the exempt part, too. There is VAT only on the other 112.00.
  facturar("VEN", "8",
           {{"valor", 200}, {"bienes", 200}, {"exportaciones", 88}, {"importacion_o_exportacion", "E"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());

  // The VAT is calculated on the whole document: 2.68 on 25.00, 2.15 on 20.10 and 4.29 on 40.00. On the two
  // halves of 20.10, it would be 2 × 1.08 = 2.16.
  const Value iva = Decimal::scaled(2 * 268 + 215 + 429 + 1200, 2) - movimiento("201002", mes(5));
  // One expected VAT serves the three books. In the book by day the rounded amounts are added up
  // in its rows, so rounding the sum of a day instead could give another result.
  for (const DataWindow* libro : {&pedir<wr_iva_debito_v2>({mes(5)}), &pedir<wr_iva_debito>({mes(5)}),
                                  &pedir<wr_iva_debito_v2_por_dia>({mes(5)})})
    sumar_columnas(*libro, {"bienes", "servicios", "exportaciones", "iva", "otros_impuestos", "exento"}, iva,
                   "compute_2");
}

TEST_F(Registros, las_columnas_del_libro_de_compras_suman_su_total) {
  Connection& bd = oficina.otra_estacion();
  // Without the former purchases, the expected VAT below comes from the documents of this test
  // alone and needs no movement of the account.
  bd.execute("DELETE FROM documentos_contables WHERE idf_documento = 'COM'");
  // The same part goes into four columns, and the other taxes are 1.00 in each document: 4 × 10.05
  // + 1.00 = 41.20. In the reversal the 1.00 stays positive, so its total is -40.20 + 1.00 =
  // -39.20.
  const auto comprar = [&](const char* numero, const char* parte, const char* total, const char* estado) {
    std::vector<Field> montos{{"valor", total}, {"otros_impuestos", 1}, {"estado_del_documento", estado}};
    for (const char* base : {"bienes", "combustibles", "servicios", "importaciones"})
      montos.push_back({base, parte});
    facturar("COM", numero, montos);
  };
  for (const char* numero : {"1", "2", "3"}) comprar(numero, "10.05", "41.20", "1");
  comprar("4", "-10.05", "-39.20", "3");
  comprar("5", "10.05", "41.20", "2");  // annulled, so in no book
  // In older documents, a column may contain the exempt part, too. There is VAT only on the other 828.00.
  facturar("COM", "6", {{"valor", 940}, {"combustibles", 940}, {"otros_impuestos", 112}});
  ASSERT_FALSE(bd.commit());

  // The VAT on the whole 40.20 is 4.31. Calculated on its four parts, it would be 4 × 1.08 = 4.32.
  const Value iva = Decimal::scaled(2 * 431 + 8871, 2);
  for (const DataWindow* libro : {&pedir<wr_iva_credito_v3>({mes(5)}), &pedir<wr_iva_credito_v2>({mes(5)}),
                                  &pedir<wr_iva_credito>({mes(5)})})
    sumar_columnas(*libro, {"bienes", "combustibles", "servicios", "importaciones", "iva", "exento"}, iva,
                   "credito_fiscal");
}

TEST_F(Registros, el_libro_de_una_sucursal_dice_que_documentos_no_tienen) {
  Connection& bd = oficina.otra_estacion();
  abrir_sucursal();
  // A book without documents still has one row, which says so. Here the branch is new, so no
  // purchase belongs to it yet.
  EXPECT_EQ(pedir<wr_iva_credito_v3_sucursal>({mes(3)}).get(1, "razon_social"), "SIN MOVIMIENTO");
  EXPECT_EQ(oficina.mensaje(),
            "Documentos del mes sin sucursal: 4. No están en este libro, sino en el consolidado: Reportes > "
            "IVA compras y ventas (otros reportes).\r\n\r\nCOM A-301, COM A-302, COM A-303, NCC A-304");

  // Gives the branch to every document, so the four purchases that the message listed must now be
  // the rows of the book.
  bd.execute("UPDATE documentos_contables SET idf_sucursal = 'Z4'");
  ASSERT_FALSE(bd.commit());
  // All documents have a branch now, so there is no message.
  EXPECT_EQ(pedir<wr_iva_credito_v3_sucursal>({mes(3)}).row_count(), 4);
}

TEST_F(Registros, los_libros_de_iva_ordenan_los_numeros_como_numeros) {
  // The 10 is written before the 9, and as text "X-10" also comes before "X-9". Neither the order
  // of writing nor that of the letters gives the expected result.
  for (const char* tipo : {"COM", "VEN"})
    for (const char* numero : {"10", "9"}) facturar(tipo, numero, {{"valor", 112}, {"bienes", 112}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The two rows must be neighbours, with the 9 directly above the 10.
  for (const DataWindow* libro : {&pedir<wr_iva_credito_v3>({mes(5)}), &pedir<wr_iva_debito_v2>({mes(5)})})
    EXPECT_EQ(libro->find("serie_y_numero", "X-9") + 1, libro->find("serie_y_numero", "X-10"));
}

TEST_F(Registros, los_libros_de_compras_anteriores_dicen_que_cuentan_el_iva_de_los_pequenos) {
  // Without a WHERE, this makes every supplier a small taxpayer, so the message must count the
  // four purchase documents of March.
  oficina.otra_estacion().execute("UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'S'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const char* const dicho =
      "Documentos del mes de pequeños contribuyentes: 4. Este libro cuenta su IVA como crédito fiscal; el de "
      "Reportes > IVA compras, no.";
  pedir<wr_iva_credito_v2>({mes(3)});
  EXPECT_EQ(oficina.mensaje(), dicho);
  pedir<wr_iva_credito>({mes(3)});
  EXPECT_EQ(oficina.mensaje(), dicho);
  // No message appears: one book leaves out the VAT of small taxpayers, the other one has no purchases.
  pedir<wr_iva_credito_v3>({mes(3)});
  pedir<wr_iva_debito>({mes(3)});
}

TEST_F(Registros, los_libros_de_iva_dicen_cuantos_documentos_no_tienen_por_su_nit) {
  Connection& bd = oficina.otra_estacion();
  // The two sales lack their place in the book for different reasons: the first has no NIT, the
  // second has one that isn't among the customers and suppliers. The message counts them together.
  write_entry(bd, "VEN", "900", {2024, 3, 7}, {}, {{"valor", 112}, {"bienes", 112}});
  write_entry(bd, "VEN", "901", {2024, 3, 7}, {}, {{"idf_nit", "9-9"}, {"valor", 112}, {"bienes", 112}});
  ASSERT_FALSE(bd.commit());
  const char* const dicho =
      "Documentos del mes que no están en los libros de IVA, porque les falta el NIT o no está en "
      "Configuración > Clientes y proveedores: 2.";
  pedir<wr_iva_debito_v2>({mes(3)});
  EXPECT_EQ(oficina.mensaje(), dicho);
  pedir<wr_iva_debito_v2_por_dia>({mes(3)});
  EXPECT_EQ(oficina.mensaje(), dicho);
  pedir<wr_iva_credito_v3>({mes(3)});  // the purchase book lacks no document, so it shows no message
}

// If a company has branches, the menu opens the VAT book of a branch, otherwise that of the company. An open
// book changes in the same way when the user chooses another company.
TEST_F(Registros, tras_un_cambio_de_empresa_el_libro_de_iva_es_el_que_le_toca) {
  Connection& bd = oficina.otra_estacion();
  for (const char* empresa : {"CENTRO", "NORTE"}) {
    // Each new company gets its months as well as a branch, since the dialog has to offer March of
    // 2024 for it.
    insert(bd, "empresas", {{"id_empresa", empresa}, {"nombre", empresa}, {"mascara_de_cuenta", "#-##-###"}});
    write_months(bd, 2024, empresa);
    insert(bd, "sucursales",
           {{"id_sucursal", empresa}, {"idf_empresa", empresa}, {"nombre", "Zona 1"}, {"activa", "S"}});
  }
  ASSERT_FALSE(bd.commit());
  // Chooses a company and retrieves the open book twice. The first dialog is closed without an
  // answer and must change nothing. The second must ask for a branch only if de_sucursal is true,
  // and then the title and the layout must be those of the matching book.
  const auto recuperar = [this](Ventana& libro, const char* empresa, bool de_sucursal, const char* titulo) {
    oficina.elegir_empresa(empresa);
    oficina.en_el_dialogo([](Ventana& dialogo) { dialogo.cerrar(); });
    const QString antes = libro.titulo();
    trigger(*libro.operator->(), "ue_recuperar");
    EXPECT_EQ(libro.titulo(), antes);  // the dialog was cancelled, so the former company stays
    // The action has to be set before the event is triggered, because the dialog opens while the
    // event runs.
    oficina.en_el_dialogo([=](Ventana& dialogo) {
      EXPECT_EQ(dialogo.pide("sucursal"), de_sucursal) << empresa;
      EXPECT_EQ(dialogo.celda("periodo_inicio"), "Marzo de 2024");
      // The month is kept when the company changes, but the folio starts at 1 again, although 55
      // or 101 was entered before. The 101 typed here lets the next call check this.
      EXPECT_EQ(dialogo.celda("folio"), "1");
      dialogo.escribir("folio", "101").pulsar("Ejecutar el reporte");
    });
    trigger(*libro.operator->(), "ue_recuperar");
    EXPECT_EQ(libro.titulo(), titulo);
    // The title alone could change without the report, so this looks for the branch's name among
    // the objects of the layout.
    EXPECT_EQ(hoja(libro).definition().object_index("sucursales_nombre") >= 0, de_sucursal) << empresa;
  };
  contestar({{"periodo_inicio", "marzo 2024"}, {"folio", "55"}});
  Ventana libro = oficina.abrir<wr_iva_debito_v2_por_dia>();
  recuperar(libro, "CENTRO", true, "IVA Ventas de Sucursal");
  // This company has no branch here, so the same window must turn from the book of a branch into
  // that of the company, and back again for the next one.
  recuperar(libro, "0000000001", false, "IVA Ventas");
  recuperar(libro, "NORTE", true, "IVA Ventas de Sucursal");

  contestar({{"periodo_inicio", "marzo 2024"}});
  // This is the book of the whole company. It stays so even for CENTRO, which has a branch.
  Ventana consolidado = oficina.abrir<wr_iva_credito_v3>();
  recuperar(consolidado, "0000000001", false, "IVA compras");
  recuperar(consolidado, "CENTRO", false, "IVA compras");

  // Here the first dialog is closed, so the window opens without ever having had an answer. It
  // must still offer March and become the book that suits the company.
  oficina.en_el_dialogo([](Ventana& dialogo) { dialogo.cerrar(); });
  Ventana sin_contestar = oficina.abrir<wr_iva_credito_v3_sucursal>();
  recuperar(sin_contestar, "0000000001", false, "IVA compras");
}

TEST_F(Registros, tras_un_error_el_libro_de_una_sucursal_conserva_su_nombre) {
  abrir_sucursal();
  int libros_con_error = 0;
  // Makes the first statement of the report fail, then the second and so on. The loop ends when n
  // is greater than the number of statements, because then nothing has failed.
  for (int n = 1, fallo = true; fallo; ++n) {
    FailingStatement falla(conexionbd.of_bd(), n);
    const DataWindow& libro = pedir<wr_iva_credito_v3_sucursal>({mes(3), {"sucursal", "Z4"}});
    fallo = falla.has_failed();
    bool hubo_error = false;
    // Each call hands out the next message, and an empty text means that there are no more.
    // Reading them all keeps those of one round out of the next.
    for (Mensaje mensaje; (mensaje = oficina.mensaje()).texto != "";)
      hubo_error = hubo_error || mensaje.titulo == "Error de base de datos";
    // Leaves out the rounds without an error message, such as the last one, and those where the
    // failure left no rows to look at.
    if (!hubo_error || libro.row_count() == 0) continue;
    ++libros_con_error;
    EXPECT_EQ(libro.get(1, "sucursales_nombre"), "Zona 4");
  }
  // Without this check, the test would also pass if every round had been left out.
  EXPECT_GT(libros_con_error, 0);
}

TEST_F(Registros, sin_el_nombre_de_su_sucursal_el_libro_no_se_imprime) {
  abrir_sucursal();
  DataWindow& libro = pedir<wr_iva_credito_v3_sucursal>({mes(3)});
  // Takes away the message about documents without a branch, which isn't the subject here.
  oficina.mensaje();
  const QTemporaryDir carpeta;
  PrintProperties impresion = libro.print_properties();
  impresion.file = carpeta.filePath("libro.pdf");
  libro.set_print_properties(impresion);
  {
    // Set after the report was retrieved, so the statement that fails is the first one that
    // printing runs. The block ends the failure before the second attempt.
    const FailingStatement falla(conexionbd.of_bd(), 1);
    // True means that printing failed. In that case no file may be left behind, not even an
    // incomplete one.
    EXPECT_TRUE(libro.print_report());
  }
  EXPECT_FALSE(QFile::exists(impresion.file.text()));
  // The name must be in the book after the failed attempt, so that the next one, without a
  // failure, can print it.
  EXPECT_EQ(libro.get(1, "sucursales_nombre"), "Zona 4");
  EXPECT_FALSE(libro.print_report());
  EXPECT_TRUE(QFile::exists(impresion.file.text()));
}

TEST_F(Registros, las_ventas_de_un_dia_se_juntan_por_serie) {
  Connection& bd = oficina.otra_estacion();
  // "B" and "b" count as one series. The number 99 comes second and is greater than "100" as text,
  // so the range "99 al 101" comes out right only if the numbers are compared as numbers.
  for (const auto& [serie, numero] : {std::pair{"B", "100"}, {"b", "99"}, {"B", "101"}, {"C", "7"}})
    write_entry(bd, "VEN", numero, {2024, 5, 3}, {},
                {{"serie", serie}, {"idf_nit", "CF"}, {"valor", 112}, {"bienes", 112}});
  ASSERT_FALSE(bd.commit());
  const DataWindow& libro = pedir<wr_iva_debito_v2_por_dia>({mes(5)});
  const int fila = libro.find("serie_y_numero", "B-99 al 101");
  // Three sales of 112.00 are 336.00, and without the 36.00 of VAT they are 300.00.
  EXPECT_EQ(libro.get(fila, "bienes"), 300);
  EXPECT_EQ(libro.get(fila, "razon_social"), "VARIOS");
  EXPECT_GT(libro.find("serie_y_numero", "C-7 al 7"), 0);
  EXPECT_EQ(suma(libro, "numero_de_documentos"), 6);  // counts the documents, not the four lines of the book
}

TEST_F(Registros, un_estado_de_cuenta_termina_en_el_saldo_de_la_lista) {
  const Field final{"fecha_final", QDate(2024, 8, 9)}, inicio{"fecha_inicio", QDate(2024, 3, 15)};
  // The credit note is older than fecha_inicio, so it can reach the statement only through the
  // opening balance. The list has no first date and counts it anyway.
  write_entry(oficina.otra_estacion(), "NCC", "9", {2024, 1, 5}, {},
              {{"idf_nit", "3482157-6"}, {"valor", 5000}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  for (const char* nit : {"576937-K", "3482157-6"}) {
    const DataWindow& cuenta = pedir<wr_estado_de_cuenta_de_proveedor>({{"nit", nit}, inicio, final});
    const DataWindow& lista = pedir<wr_saldos_a_proveedores>({final});
    EXPECT_EQ(cuenta.get(1, "descripcion_del_documento"), "Saldo anterior");
    EXPECT_GT(cuenta.row_count(), 1);
    // The balance in the last row of the statement is the closing one, and it must be what the
    // list shows for the same NIT on the same day.
    EXPECT_EQ(suma(cuenta, "saldo"), lista.get(lista.find("nit", nit), "saldo"));
  }
}

TEST_F(Registros, un_mes_sin_documentos_tiene_su_libro) {
  oficina.otra_estacion().execute("DELETE FROM documentos_contables");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  for (const DataWindow* libro :
       {&pedir<wr_libro_diario>({mes(2)}), &pedir<wr_libro_diario_resumido>({mes(2)}),
        &pedir<wr_libro_mayor>({mes(2)}), &pedir<wr_libro_mayor_resumido>({mes(2)})}) {
    // The ledgers and journals have no rows at all, so the company, its NIT and the month in the
    // heading can't come from the rows.
    EXPECT_EQ(libro->row_count(), 0);
    for (const char* texto : {"Comercial El Roble, Sociedad Anónima", "NIT: 1234567-9", "Febrero de 2024"})
      EXPECT_TRUE(pagina(*libro).contains(texto)) << texto << qPrintable(pagina(*libro));
  }
  for (DataWindow* libro :
       {&pedir<wr_iva_credito_v3>({mes(2)}), &pedir<wr_iva_debito_v2_por_dia>({mes(2)})}) {
    // The VAT books do have a row when they are empty. It must survive a filter, or the page would
    // lose the company's name, and it must not count as a document.
    libro->set_filter("valor > 1");
    libro->filter();
    EXPECT_EQ(libro->get(1, "razon_social"), "SIN MOVIMIENTO");
    EXPECT_EQ(libro->get(1, "empresas_nombre_largo"), "Comercial El Roble, Sociedad Anónima");
    EXPECT_EQ(suma(*libro, "numero_de_documentos"), 0);
  }
}

TEST_F(Registros, un_libro_de_iva_no_propone_el_cierre_y_lo_nombra) {
  Connection& bd = oficina.otra_estacion();
  write_closing_month(bd);
  ASSERT_FALSE(bd.commit());
  // Makes the closing month the last one used. The dialog of a VAT book must then offer December
  // instead of the 13th month.
  pedir<wr_libro_diario>({mes(13)});
  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("periodo_inicio"), "Diciembre de 2024");
    dialogo.pulsar("Ejecutar el reporte");
  });
  EXPECT_TRUE(pagina(hoja(oficina.abrir<wr_iva_credito_v3>())).contains("12/2024"));
  // The user can still choose the closing month, and then the page must name it instead of showing
  // a month and year.
  EXPECT_TRUE(pagina(pedir<wr_iva_debito_v2>({mes(13)})).contains("Cierre de 2024"));

  // The date of a period may be the last day of its month instead of the first. The book must
  // print the same month for both.
  bd.execute("UPDATE periodos_mensuales SET mes = '2024-05-31' WHERE id_periodo_mensual = '2024-05'");
  ASSERT_FALSE(bd.commit());
  EXPECT_TRUE(pagina(pedir<wr_iva_debito_v2>({mes(5)})).contains("05/2024"));
}

TEST_F(Registros, una_lista_vacia_dice_de_que_es) {
  const Field inicio{"fecha_inicio", QDate(2020, 1, 1)}, final{"fecha_final", QDate(2020, 12, 31)};
  // With no rows, the name of the document type must come from the type that was asked for.
  const QString tipo = pagina(pedir<wr_listado_de_documentos_un_tipo>({inicio, final, {"documento", "COM"}}));
  EXPECT_TRUE(tipo.contains("Listado de Factura de compra con IVA")) << qPrintable(tipo);
  EXPECT_EQ(oficina.mensaje(), "Entre el 01/01/2020 y el 31/12/2020 no hay nada que mostrar.");
  const QString estadisticas = pagina(pedir<wr_estadisticas_empresa>({inicio, final}));
  oficina.mensaje();
  for (const char* texto : {"Comercial El Roble, Sociedad Anónima", "NIT: 1234567-9"})
    EXPECT_TRUE(estadisticas.contains(texto)) << qPrintable(estadisticas);
}

// Without a message, an unknown NIT would look like a customer who owes nothing.
TEST_F(Registros, lo_que_nadie_conoce_se_dice) {
  EXPECT_EQ(pedir<wr_estado_de_cuenta_de_cliente>({{"nit", "nadie"}}).row_count(), 0);
  EXPECT_EQ(oficina.mensaje(), "No encuentro ese NIT entre los clientes y proveedores.");
  // The NIT "CF" is known but owes nothing, so its only row is the opening balance.
  EXPECT_EQ(pedir<wr_estado_de_cuenta_de_cliente>({{"nit", "CF"}}).row_count(), 1);

  // With equal limits the message speaks of one account, otherwise of a range, and the numbers are
  // shown with the mask of the company. A title account exists, so its message explains instead
  // where to look.
  const struct {
    const char *inicial, *final, *mensaje;
  } casos[] = {
      {"199999", "199999", "No encuentro la cuenta 1-99-999."},
      {"198000", "199999", "No encuentro cuentas entre la 1-98-000 y la 1-99-999."},
      {"101000", "101000",
       "Las cuentas título no tienen movimientos propios: están en las cuentas de operación que suman en "
       "ellas."},
  };
  for (const auto& [inicial, final, mensaje] : casos) {
    pedir<wr_movimiento_de_una_cuenta>({{"cuenta_inicial", inicial}, {"cuenta_final", final}, mes(5)});
    EXPECT_EQ(oficina.mensaje(), mensaje);
  }
  // Old data may have entries in a title account. Then the explanation would be untrue, so it must
  // not appear, even for May, when the entry is in June.
  write_entry(oficina.otra_estacion(), "PDA", "98", {2024, 6, 3}, {{"101000", 5}, {"401001", -5}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  pedir<wr_movimiento_de_una_cuenta>({{"cuenta_inicial", "101000"}, {"cuenta_final", "101000"}, mes(5)});
  EXPECT_EQ(oficina.mensaje(), "") << "a title with entries in another month";
}

TEST_F(Registros, el_mayor_sigue_el_orden_de_las_lineas_y_nombra_la_cuenta_en_cada_pagina) {
  Connection& bd = oficina.otra_estacion();
  std::vector<Line> lineas;
  // The amount of each line is its number, so the amounts show the order of the rows.
  for (int linea = 1; linea <= 99; ++linea) lineas.push_back({"601001", linea, "Línea " + Value(linea)});
  write_entry(bd, "PDA", "99", {2024, 5, 3}, lineas, {{"secuencia_mes_fiscal", 40}});
  // Gives the lines new keys, in the opposite order of the rows on the disk. The ledger must follow the keys.
  bd.execute(
      "UPDATE detalles_de_diario SET cantidad = 100 - cantidad, descripcion = 'Línea ' || (100 - cantidad), "
      "id_detalle_de_diario = 'Z' || (1100 - cantidad) WHERE idf_documento_contable = 'PDA-99'");
  ASSERT_FALSE(bd.commit());
  const DataWindow& mayor = pedir<wr_libro_mayor>({mes(5)});
  const int primera = mayor.find("correlativo_en_el_mes", 40);
  for (int linea = 1; linea <= 99; ++linea) EXPECT_EQ(mayor.get(primera + linea - 1, "debe"), linea);
  // This row lies deep within the 99 lines, on a page where the account goes on from the one
  // before. The first page continues nothing and must not say so.
  const int pagina = Pages(mayor).page_of(primera + 60);
  EXPECT_TRUE(page_as_text(mayor, pagina).contains("Continúa: 6-01-001 "));
  EXPECT_FALSE(page_as_text(mayor, 1).contains("Continúa"));
}

TEST_F(Registros, la_segunda_pagina_de_una_lista_dice_en_que_grupo_sigue) {
  Connection& bd = oficina.otra_estacion();
  // One loop fills three reports beyond their first page: 80 companies for the list, 80 accounts
  // for the chart and 80 entries for the cash flow.
  for (int numero = 101; numero <= 180; ++numero) {
    const QByteArray clave = "101" + QByteArray::number(numero);
    insert(bd, "empresas", {{"id_empresa", clave.data()}, {"empresa_activa", "S"}});
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", clave.data()},
            {"idf_empresa", gs_id_empresa},
            {"cuenta", clave.data()},
            {"uso_de_la_cuenta", "O"},
            {"es_cuenta_de_isr", "O"}});
    write_entry(bd, "PDA", clave, {2024, 5, 3}, {{clave.data(), 1}, {"101001", -1}});
  }
  ASSERT_FALSE(bd.commit());
  const auto sigue = [](const DataWindow& reporte, const char* grupo) {
    EXPECT_TRUE(page_as_text(reporte, 2).contains(QString("**Continúa: %1**").arg(grupo))) << grupo;
  };
  sigue(hoja(oficina.abrir<wr_listado_empresas>()), "Activas");
  sigue(hoja(oficina.abrir<wr_nomenclatura_fde>()), "Operación");
  sigue(pedir<wr_estado_de_flujo_de_efectivo>({mes(5)}), "Operación");
}

TEST_F(Registros, lo_que_falta_en_un_documento_no_borra_lo_demas) {
  // In SQL, joining a text with NULL gives NULL, so one missing part could empty the whole cell.
  // Here the series is empty and the date is missing, and the number must still appear, without a
  // dash before it.
  write_entry(oficina.otra_estacion(), "PDA", "99", {2024, 5, 3}, {{"101001", 5}, {"401001", -5}},
              {{"serie", ""}, {"fecha", null}, {"secuencia_mes_fiscal", 40}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const DataWindow& mayor = pedir<wr_libro_mayor>({mes(5)});
  EXPECT_EQ(mayor.get(mayor.find("correlativo_en_el_mes", 40), "serie_y_numero_del_documento"), "99");
  const DataWindow& diario = pedir<wr_libro_diario>({mes(5)});
  EXPECT_EQ(diario.get(diario.row_count(), "correlativo"), "#40  (PDA)");

  // Now the abbreviation of the type is missing, too. What remains is the number in the month, and
  // the brackets go with their content.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE documentos SET abreviatura = NULL"));
  const DataWindow& mayor_sin_tipos = pedir<wr_libro_mayor>({mes(5)});
  EXPECT_EQ(mayor_sin_tipos.get(mayor_sin_tipos.find("correlativo_en_el_mes", 40), "documento_operado"),
            "40");
  const DataWindow& diario_sin_tipos = pedir<wr_libro_diario>({mes(5)});
  EXPECT_EQ(diario_sin_tipos.get(diario_sin_tipos.row_count(), "correlativo"), "#40");
}

TEST_F(Registros, se_imprimen_para_archivarlos) {
  const Field folio{"folio", 7};
  // 2024 is a leap year, so the 29th is the last day of February.
  const Field enero{"fecha_inicio", QDate(2024, 1, 1)}, febrero{"fecha_final", QDate(2024, 2, 29)};
  EXPECT_PAGE(pagina(pedir<wr_libro_mayor>({mes(2), folio})), "libro_mayor.txt");
  EXPECT_PAGE(pagina(pedir<wr_libro_mayor_resumido>({mes(2)})), "libro_mayor_resumido.txt");
  EXPECT_PAGE(pagina(pedir<wr_libro_diario_resumido>({mes(2)})), "libro_diario_resumido.txt");
  EXPECT_PAGE(pagina(pedir<wr_iva_credito_v3>({mes(3), folio})), "iva_compras.txt");
  EXPECT_PAGE(pagina(pedir<wr_iva_debito_v2>({mes(3), folio})), "iva_ventas.txt");
  EXPECT_PAGE(pagina(pedir<wr_listado_de_documentos>({enero, febrero})), "listado_de_documentos.txt");
  EXPECT_PAGE(pagina(pedir<wr_estado_de_cuenta_de_proveedor>({{"nit", "576937-K"}, enero, febrero})),
              "estado_de_cuenta.txt");
}

TEST_F(Registros, dos_tipos_de_la_misma_abreviatura_no_se_suman) {
  // When every type has the same abbreviation, a list that grouped by it would join purchases and
  // sales. It must group by id_documento.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE documentos SET abreviatura = 'FAC'"));
  const DataWindow& listado = pedir<wr_listado_de_documentos>(
      {{"fecha_inicio", QDate(2024, 1, 1)}, {"fecha_final", QDate(2024, 12, 31)}});
  for (const char* tipo : {"COM", "VEN"})
    EXPECT_EQ(listado.get(listado.find("id_documento", tipo), "suma_valor"),
              oficina.valor("SELECT SUM(valor) FROM documentos_contables WHERE idf_documento = :tipo", tipo));
}

// Older versions left the wrong side in types without an account for the total, and documents without amounts
// of goods and services.
TEST_F(Registros, las_matrices_siguen_a_los_libros_de_iva) {
  Connection& bd = oficina.otra_estacion();
  // Gives all types the same sign, so a matrix that relied on signo_contable would get the side of
  // some documents wrong.
  bd.execute("UPDATE documentos SET signo_contable = -1");
  // In the documents of the 9th and the 22nd, goods are NULL and services 0. A matrix that added
  // up these two columns would lose their amounts.
  bd.execute(
      "UPDATE documentos_contables SET bienes = NULL, servicios = 0 WHERE EXTRACT(DAY FROM fecha) IN (9, "
      "22)");
  ASSERT_FALSE(bd.commit());
  const std::vector<Field> marzo{{"fecha_inicio", QDate(2024, 3, 1)}, {"fecha_final", QDate(2024, 3, 31)}};
  const DataWindow &compras = pedir<wr_iva_credito_v3>({mes(3)}), &ventas = pedir<wr_iva_debito_v2>({mes(3)});
  // The purchase matrix is compared with the book's total without the other taxes, the sales
  // matrix with the full total.
  EXPECT_EQ(suma(pedir<wrc_compras_x_proveedor_mes>(marzo), "compute_6"),
            suma(compras, "suma_total") - suma(compras, "suma_impuestos"));
  EXPECT_EQ(suma(pedir<wrc_ventas_x_cliente_mes>(marzo), "compute_6"), suma(ventas, "suma_total"));
}
