// Filtering and sorting reports by what the user reads on the sheet.
#include "common/empresa_actual.h"
#include "reports/analysis/graficas.h"
#include "reports/analysis/movimiento_de_cuentas.h"
#include "reports/banks/cuentas_bancarias.h"
#include "reports/books/wr_libro_mayor.h"
#include "reports/lists/listados_de_documentos.h"
#include "reports/lists/listados_varios.h"
#include "reports/parties/wr_estado_de_cuenta.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/statements/wr_estado_de_resultados.h"
#include "runtime/values/functions.h"
#include "runtime/window/unattended.h"
#include "tests/reports/reportes.h"

namespace {

// Drives the filter and sort dialogs with the keys and clicks of a user, then checks the report by
// its rows, cell values and page text. Both helpers hand over what to do in the dialog before they
// trigger the event that opens it; in the opposite order the dialog would find no instructions.
class Filtros : public Reportes {
 protected:
  // The field is named by its title on the sheet, not by its column. Operator and value are typed
  // as text, so a test also covers how the dialog reads numbers and dates.
  void filtrar(DataWindow& reporte, const char* titulo, const char* operacion, const char* valor) {
    oficina.en_el_dialogo([=](Ventana& filtro) {
      filtro.escribir("campo", titulo).tecla(Key::Tab).teclear(operacion).tecla(Key::Tab).teclear(valor);
      filtro.pulsar("Aplicar el filtro").cerrar();
    });
    trigger(*Window::holding(&reporte), "ue_filtrar");
  }
  void ordenar(DataWindow& reporte, const char* titulo, bool descendente = false) {
    oficina.en_el_dialogo([=](Ventana& orden) {
      // The lists are told apart by position alone: first the title, then the direction. Another
      // drop-down list placed before them in the dialog would shift both indexes.
      const auto listas = orden->findChildren<DropDownList*>();
      listas[0]->setCurrentText(titulo);
      listas[1]->select(descendente ? 2 : 1);
      orden.pulsar("Ordenar");
    });
    trigger(*Window::holding(&reporte), "ue_ordenar");
  }
  // Reads a field from the row found by another column, so a check does not depend on where a sort
  // or filter has put that row. The value must be present in the report, because the result of the
  // search is used directly as a row number.
  static Value de(const DataWindow& reporte, const char* columna, const Value& valor, const char* campo) {
    return reporte.get(reporte.find(columna, valor), campo);
  }
};

// Most date ranges below use this pair, March to September 2024. The word final is reserved only
// in certain positions in C++, so it is valid as a name here.
const Field inicio{"fecha_inicio", QDate(2024, 3, 1)}, final{"fecha_final", QDate(2024, 9, 30)};

}  // namespace

TEST_F(Filtros, la_coma_del_teclado_numerico_es_el_punto) {
  DataWindow& mayor = pedir<wr_libro_mayor>({{"periodo_inicio", "2024-05"}});
  oficina.en_el_dialogo([](Ventana& filtro) {
    filtro.escribir("campo", "Haber").tecla(Key::Tab).teclear("=").tecla(Key::Tab);
    // The comma is sent apart from the digits to carry the keypad modifier, which filtrar cannot
    // do. The text must be read as 3500.00; with the comma taken as a thousands separator it would
    // be 350000.
    filtro.teclear("3500").teclear(",", Qt::KeypadModifier).teclear("00");
    filtro.pulsar("Aplicar el filtro").cerrar();
  });
  trigger(*Window::holding(&mayor), "ue_filtrar");
  EXPECT_EQ(mayor.row_count(), 1);
}

TEST_F(Filtros, los_numeros_cuentan_como_numeros_y_lo_vacio_es_distinto_de_todo) {
  Connection& bd = oficina.otra_estacion();
  // Gives one document a number that is not numeric, so the comparison below has to deal with both
  // kinds in the same column. It is committed before the report is requested, so that the report
  // can read it.
  bd.execute("UPDATE documentos_contables SET numero = 'A-7' WHERE numero = '1005'");
  ASSERT_FALSE(bd.commit());
  DataWindow& listado = pedir<wr_listado_de_documentos>({inicio, {"fecha_final", QDate(2024, 12, 31)}});
  // Counts the expected rows with a query of its own, so the report's filter is not checked
  // against itself.
  const auto filas = [&](const char* condicion) {
    return oficina.valor(qUtf8Printable(
        "SELECT COUNT(*) FROM documentos_contables d JOIN documentos ON id_documento = idf_documento "
        "WHERE idf_empresa = '0000000001' AND fecha >= '2024-03-01' AND " +
        QString(condicion)));
  };
  // Compared as text, 1006 would come before 900 and be lost. The row with A-7 is expected to
  // stay, and the query names it separately because it has no numeric value to compare.
  filtrar(listado, "Número", ">=", "900");
  EXPECT_EQ(listado.row_count(), filas("(numero = 'A-7' OR CAST(numero AS INTEGER) >= 900)"));
  // A hyphen inside the typed number must not matter: 10-06 finds 1006, both as an equal and as a
  // contained value.
  for (const char* operacion : {"=", "contiene"}) {
    filtrar(listado, "Número", operacion, "10-06");
    EXPECT_EQ(listado.row_count(), filas("numero = '1006'")) << operacion;
  }
  // Documents without a NIT also differ from the one typed. In SQL a comparison with NULL is not
  // true, so the expected count needs COALESCE to include them.
  filtrar(listado, "NIT", "<>", "576937-K");
  EXPECT_EQ(listado.row_count(), filas("COALESCE(idf_nit, '') <> '576937-K'"));
}

TEST_F(Filtros, el_orden_de_los_numeros_y_de_las_fechas_es_el_que_uno_lee) {
  DataWindow& listado = pedir<wr_listado_de_documentos_un_tipo>({inicio, final, {"documento", "COM"}});
  ordenar(listado, "Número");
  // Neighbours are compared as numbers, since as text 1000 would come before 999. Equal numbers
  // may follow each other.
  for (int fila = 2; fila <= listado.row_count(); ++fila)
    EXPECT_GE(listado.get(fila, "numero").number(), listado.get(fila - 1, "numero").number());

  // Moves the entries with sequence 1 to the last day of May, so that the order of the sequence
  // and the order of the dates no longer agree. The report must be requested after this change.
  oficina.otra_estacion().execute_and_commit(
      "UPDATE documentos_contables SET fecha = '2024-05-31' WHERE secuencia_mes_fiscal = 1");
  DataWindow& mayor = pedir<wr_libro_mayor_orden_fechas>({{"periodo_inicio", "2024-05"}});
  ordenar(mayor, "Fecha");
  // Dates have to rise only within an account. Where the account changes, the date may go back.
  for (int fila = 2; fila <= mayor.row_count(); ++fila)
    if (mayor.get(fila, "cuenta") == mayor.get(fila - 1, "cuenta")) {
      EXPECT_GE(mayor.get(fila, "fecha").date(), mayor.get(fila - 1, "fecha").date());
    }
}

// Codes are compared level by level: 1-01 comes before 2.
TEST_F(Filtros, el_orden_de_las_cuentas_es_el_de_sus_niveles) {
  // Takes the order in which the report arrives as the right one, disturbs it by sorting on the
  // name, and expects a sort on the account to restore it exactly.
  const auto por_cuenta = [&](DataWindow& reporte, const char* campo) {
    const auto cuentas = [&] {
      QStringList cuentas;
      for (int fila = 1; fila <= reporte.row_count(); ++fila) cuentas += reporte.get(fila, campo).text();
      return cuentas.join(' ');
    };
    const QString propio = cuentas();
    ordenar(reporte, "Nombre");
    // Without this check the last comparison would also pass if sorting did nothing at all.
    EXPECT_NE(cuentas(), propio);
    ordenar(reporte, "Cuenta");
    EXPECT_EQ(cuentas(), propio);
  };
  por_cuenta(pedir<wr_balance_de_saldos>({{"periodo_inicio", "2024-05"}, {"nivel", 3}}), "cuenta");
  // Here the code has no hyphens, so 101 must still come before 2, although it is the greater
  // number.
  por_cuenta(hoja(oficina.abrir<wr_nomenclatura>()), "cuenta_sin_guiones");
}

TEST_F(Filtros, una_condicion_a_medias_se_dice_y_el_filtro_queda_como_estaba) {
  DataWindow& listado = pedir<wr_listado_de_documentos>({inicio, final});
  // A working filter is set first, so there is something to preserve when the incomplete one is
  // refused.
  filtrar(listado, "Tipo de documento", "contiene", "compra");
  const int compras = listado.row_count();
  oficina.en_el_dialogo([this](Ventana& filtro) {
    // Two tabs in a row pass over the operator and leave it empty, while field and value are
    // filled in.
    filtro.escribir("campo", "Fecha").tecla(Key::Tab).tecla(Key::Tab).teclear("020324");
    filtro.pulsar("Aplicar el filtro");
    EXPECT_EQ(oficina.mensaje(), "Falta \"Operación\".");
    // The refused condition leaves the dialog open, so it has to be closed here before the trigger
    // can return.
    filtro.cerrar();
  });
  trigger(*Window::holding(&listado), "ue_filtrar");
  EXPECT_EQ(listado.row_count(), compras);
}

// A share of 76.4632 is shown as 76.5, and must be found as 76.5.
TEST_F(Filtros, un_valor_se_elige_como_se_lee_en_la_hoja) {
  DataWindow& estado = pedir<wr_estado_de_resultados>({{"periodo_final", "2024-05"}});
  const auto titulos = titled_fields(estado);
  const DrawingObject parte = *std::ranges::find(titulos, QString("% del mes"), &TitledField::title)->object;
  // Looks for the first share that differs from its own value rounded to one decimal, since only
  // such a row shows the difference between the stored and the displayed value. The data must
  // contain one: 76.4632 ends the search, 76.5 does not.
  int fila = 1;
  while (estado.get(fila, parte.name) == round(estado.get(fila, parte.name), 1)) ++fila;
  // The account identifies the row afterwards, because its row number may change once the filter
  // hides others.
  const Value cuenta = estado.get(fila, "cuenta");
  const int cuentas = estado.row_count();
  const QString leido = estado.shown_text(fila, parte).trimmed();
  oficina.en_el_dialogo([&](Ventana& filtro) {
    filtro.escribir("campo", "% del mes").tecla(Key::Tab).teclear("=").tecla(Key::Tab);
    // The value is chosen in the form the sheet shows, not as it is stored. An exact comparison of
    // 76.4632 with 76.5 would find nothing.
    oficina.elegir(leido);
    filtro.clic("b_1").pulsar("Aplicar el filtro").cerrar();
  });
  trigger(*Window::holding(&estado), "ue_filtrar");
  // The row must still be there, and the next check requires that others are gone; a filter that
  // was never applied would pass the first check alone.
  EXPECT_GT(estado.find("cuenta", cuenta), 0) << leido.toStdString();
  EXPECT_LT(estado.row_count(), cuentas);

  DataWindow& mayor = pedir<wr_libro_mayor_orden_fechas>({{"periodo_inicio", "2024-05"}});
  for (const char* operacion : {"=", "contiene"}) {
    filtrar(mayor, "Asiento", operacion, "#4");
    EXPECT_EQ(mayor.row_count(), 3) << operacion;
  }
}

TEST_F(Filtros, ninguno_cambia_un_saldo_y_tampoco_un_orden) {
  DataWindow& movimiento = pedir<wr_movimiento_de_una_cuenta>({{"cuenta_inicial", "101002"},
                                                               {"cuenta_final", "101003"},
                                                               {"periodo_inicio", "2024-04"},
                                                               {"periodo_final", "2024-06"}});
  // The typed amount has a thousands separator, as on the sheet. The opening balance stays in row
  // 1 although the condition is about credits.
  filtrar(movimiento, "Haber", ">", "5,000.00");
  EXPECT_EQ(movimiento.row_count(), 4);
  EXPECT_EQ(movimiento.get(1, "descripcion"), "Saldo anterior");
  // This is a running balance, so it must keep the amounts of the lines that the filter hides.
  EXPECT_EQ(de(movimiento, "numero", "507", "saldo"), 129750);

  DataWindow& mayor = pedir<wr_libro_mayor>({{"periodo_inicio", "2024-05"}});
  filtrar(mayor, "Haber", "=", "3,500.00");
  EXPECT_EQ(mayor.row_count(), 1);
  // The balance falls from 138000 to 126250, a change of 11750, which the one visible line of
  // 3,500.00 cannot explain. The hidden lines therefore still count.
  EXPECT_EQ(mayor.get(1, "acumulado_saldo_anterior"), 138000);
  EXPECT_EQ(mayor.get(1, "saldo_de_la_cuenta"), 126250);
  EXPECT_TRUE(
      pagina(mayor).contains("Filtro: Haber = 3,500.00 (los saldos y totales son de todas las líneas)"));

  DataWindow& proveedor = pedir<wr_estado_de_cuenta_de_proveedor>({{"nit", "576937-K"}, inicio, final});
  // Whatever the sort, the opening balance stays first and document 304 keeps the balance it had
  // in the report's own order. Adding up again in the new order would change it.
  for (const char* titulo : {"Valor", "Saldo", "Fecha"}) {
    ordenar(proveedor, titulo);
    EXPECT_EQ(proveedor.get(1, "descripcion_del_documento"), "Saldo anterior");
    EXPECT_EQ(de(proveedor, "numero", "304", "saldo"), 37250);
  }
}

TEST_F(Filtros, una_cuenta_bancaria_conserva_los_suyos_y_su_diferencia) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentasbancarias", {{"id_cuentabancaria", "BA"}, {"idf_empresa", gs_id_empresa}});
  // Puts sales and purchases in the new bank account with opposite signs, 1 for VEN and -1 for
  // COM, so the reports have movements in both directions. The commit also covers the account
  // inserted just above.
  ASSERT_FALSE(bd.execute_and_commit(
      "UPDATE documentos SET idf_cuentabancaria = 'BA', signo_contable = IIF(abreviatura = 'VEN', 1, -1) "
      "WHERE abreviatura IN ('VEN', 'COM')"));
  const Field banco{"cuentabancaria", "BA"};
  // Keeps the page text before the list of documents, which is the part with the balances.
  const auto saldos = [](const DataWindow& reporte) { return pagina(reporte).section("Listado de", 0, 0); };
  DataWindow& conciliacion = pedir<wr_reconciliacion>({{"periodo_inicio", "2024-06"}, banco});
  const QString antes = saldos(conciliacion);
  // The second amount is above all the credits, so the balances are also checked on a sheet with
  // no rows left.
  for (const char* minimo : {"10000", "9999999"}) {
    filtrar(conciliacion, "Abonos", ">", minimo);
    EXPECT_EQ(saldos(conciliacion), antes);
  }
  EXPECT_EQ(conciliacion.row_count(), 0);

  // The balance at the end of a month stays right, even if the filter hides the last document.
  DataWindow& movimiento = pedir<wr_mov_cuentabancaria_periodo>({inicio, final, banco});
  // Read before filtering, because the next filter leaves 501 and hides 505, the row that carries
  // this balance.
  const Value al_fin_de_mayo = de(movimiento, "numero", "505", "compute_5");
  filtrar(movimiento, "Numero", "=", "501");
  EXPECT_EQ(movimiento.get(1, "librado"), "Saldo Inicial");
  EXPECT_EQ(movimiento.get(2, "compute_3"), al_fin_de_mayo);
}

TEST_F(Filtros, un_titulo_es_el_de_los_campos_que_encabeza) {
  DataWindow& listado = pedir<wr_listado_de_documentos>({inicio, final});
  filtrar(listado, "Fecha", "<", "020324");
  EXPECT_EQ(listado.row_count(), 0);
  // A new condition replaces the previous one. The filter by date left no rows, so eight could not
  // appear if both applied.
  filtrar(listado, "Conta", "=", "2024/05");
  EXPECT_EQ(listado.row_count(), 8);
  // The title belongs to the name of the document type, so the word compra is searched there,
  // while the row itself holds the code COM.
  filtrar(listado, "Tipo de documento", "contiene", "compra");
  EXPECT_EQ(listado.get(1, "documento"), "COM");
  EXPECT_TRUE(pagina(listado).contains("Filtro: Tipo de documento contiene compra"));
}

TEST_F(Filtros, una_fecha_sin_su_ano_es_la_ultima_hasta_donde_llega_la_hoja) {
  // The year chosen is the latest that does not go past the last month of the sheet: 31/12 on a
  // sheet for January 2024 becomes 2023, but 1/1 on one from March to September stays in 2024,
  // even before its start. 30/9 is accepted although that sheet ends on the 28th, so the whole
  // month counts. A day alone, 5, takes the last month too.
  const struct {
    int desde, hasta;  // months of 2024
    const char *tecleado, *leido;
  } casos[] = {{1, 1, "31/12", "31/12/2023"}, {3, 9, "1/3", "01/03/2024"},   {3, 9, "30/9", "30/09/2024"},
               {3, 9, "1/1", "01/01/2024"},   {1, 12, "1/12", "01/12/2024"}, {1, 12, "5", "05/12/2024"}};
  for (const auto& [desde, hasta, tecleado, leido] : casos) {
    DataWindow& listado = pedir<wr_listado_de_documentos>(
        {{"fecha_inicio", QDate(2024, desde, 1)}, {"fecha_final", QDate(2024, hasta, 28)}});
    filtrar(listado, "Fecha", ">=", tecleado);
    EXPECT_TRUE(pagina(listado).contains(QString("Filtro: Fecha >= ") + leido)) << hasta << " " << tecleado;
  }
  // This report is requested by period and not by two dates, and the missing year must be found
  // there as well.
  DataWindow& mayor = pedir<wr_libro_mayor_orden_fechas>({{"periodo_inicio", "2024-05"}});
  filtrar(mayor, "Fecha", "<", "20/5");
  EXPECT_TRUE(pagina(mayor).contains("Filtro: Fecha < 20/05/2024"));
}

// Sorting by a group header moves whole groups, and months are sorted by date.
TEST_F(Filtros, se_ordena_tambien_por_lo_que_encabeza_a_un_grupo) {
  // Lists the groups in the order of the sheet, joining only neighbouring rows: A, A, B, A gives
  // "A, B, A". A group that has been split therefore shows up twice.
  const auto grupos = [](const DataWindow& reporte, const char* columna) {
    QStringList grupos;
    // For the first row the index is -1, and value() then returns an empty string instead of
    // failing.
    for (int fila = 1; fila <= reporte.row_count(); ++fila)
      if (const QString grupo = reporte.get(fila, columna).text(); grupos.value(grupos.size() - 1) != grupo)
        grupos << grupo;
    return grupos.join(", ");
  };
  const Field mayo{"fecha_final", QDate(2024, 5, 31)};
  DataWindow& listado = pedir<wr_listado_de_documentos>({inicio, mayo});
  ordenar(listado, "Tipo de documento");
  // The order follows the names that are displayed. By code, NCC and PDA would come before VEN.
  EXPECT_EQ(grupos(listado, "documento"), "COM, VEN, NCC, PDA");

  DataWindow& compras = pedir<wr_listado_de_documentos_un_tipo>({inicio, mayo, {"documento", "COM"}});
  ordenar(compras, "Mes", true);
  // By name in descending order, Marzo would come before Abril; this order is only right by date.
  EXPECT_EQ(grupos(compras, "periodos_mensuales_nombre"), "Mayo de 2024, Abril de 2024, Marzo de 2024");

  // Even if the user sorts by month, an opening balance comes before the entries of its month.
  DataWindow& cuenta = pedir<wr_movimiento_de_una_cuenta>({{"cuenta_inicial", "101002"},
                                                           {"cuenta_final", "101003"},
                                                           {"periodo_inicio", "2024-04"},
                                                           {"periodo_final", "2024-05"}});
  ordenar(cuenta, "Mes", true);
  // The months start again after the first two because there are two accounts, and each one is
  // sorted within itself.
  EXPECT_EQ(grupos(cuenta, "nombre_del_mes"), "Mayo de 2024, Abril de 2024, Mayo de 2024, Abril de 2024");
  const int saldo_anterior = cuenta.find("descripcion", "Saldo anterior");
  EXPECT_EQ(cuenta.get(saldo_anterior + 1, "nombre_del_mes"), "Abril de 2024");
}

TEST_F(Filtros, las_marcas_terminan_al_recuperar_y_las_demas_condiciones_siguen) {
  DataWindow& listado = pedir<wr_listado_de_documentos>({inicio, final});
  const int todas = listado.row_count();
  filtrar(listado, "Tipo de documento", "contiene", "compra");
  const int compras = listado.row_count();
  ASSERT_LT(compras, todas);
  // The first pass combines the marker with the condition on the type, the second applies the
  // marker alone. After retrieving, the first must return to the purchases and the second to all
  // the rows.
  for (const bool solo_compras : {true, false}) {
    listado.select(2, true);
    oficina.en_el_dialogo([=](Ventana& filtro) {
      if (solo_compras)
        filtro.escribir("campo", "Tipo de documento").tecla(Key::Tab).teclear("contiene").tecla(Key::Tab);
      if (solo_compras) filtro.teclear("compra");
      filtro.clic("marcador").pulsar("Aplicar el filtro").cerrar();  // ticks "only rows with a marker"
    });
    trigger(*Window::holding(&listado), "ue_filtrar");
    EXPECT_EQ(listado.row_count(), 1);
    // The answer for the retrieval is prepared before the event that asks for it.
    contestar({});
    trigger(*Window::holding(&listado), "ue_recuperar");
    EXPECT_EQ(listado.row_count(), solo_compras ? compras : todas);
    EXPECT_EQ(pagina(listado).contains("Filtro: Tipo de documento contiene compra"), solo_compras);
    EXPECT_FALSE(pagina(listado).contains("marcadas"));
  }
}

// The graph of expenses leaves out accounts without a movement, also if the user filters it.
TEST_F(Filtros, el_del_usuario_se_suma_al_del_reporte) {
  DataWindow& gastos = pedir<wr_saldos_grafica_gastos>({{"periodo_inicio", "2024-05"}, {"nivel", 3}});
  // One row less is expected, because the next step leaves the first account with equal debit and
  // credit, hence no movement. The user's condition hides none of the others, so the missing row
  // proves that the report's own condition still applies.
  const int con_movimiento = gastos.row_count() - 1;
  gastos.set(1, "haber", gastos.get(1, "debe"));
  filtrar(gastos, "Cuenta", "contiene", "6");
  EXPECT_EQ(gastos.row_count(), con_movimiento);
}

TEST_F(Filtros, el_resumen_de_un_estado_de_resultados_es_de_todas_las_cuentas_y_lo_dice) {
  DataWindow& estado = pedir<wr_estado_de_resultados>({{"periodo_final", "2024-05"}});
  // Cuts out the text between the summary and the detail, so that the rows hidden by the filter do
  // not affect the comparison.
  const auto resumen = [&] { return pagina(estado).section("Resumen", 1).section("Detalle", 0, 0); };
  const QString de_todas = resumen();
  // Makes sure that the cut really found the summary; otherwise two empty texts would count as
  // equal below.
  ASSERT_TRUE(de_todas.contains("35,800.00"));
  for (const char* minimo : {"8000", "9999999"}) {
    filtrar(estado, "Mes", ">", minimo);
    EXPECT_EQ(resumen(), de_todas);
    EXPECT_TRUE(pagina(estado).contains("(los saldos y totales son de todas las líneas)"));
  }
  EXPECT_EQ(estado.row_count(), 0);
}

// Each export proposes another file name, so none replaces an earlier file.
TEST_F(Filtros, un_archivo_lleva_el_nombre_de_todo_lo_que_se_pidio) {
  Text propuesto;
  // Only records the name that the program proposes, which is what this test checks. The variable
  // is captured by reference, so each export overwrites it.
  unattended().at_file_dialog = [&](const Text&, const Text& nombre) -> Text {
    propuesto = nombre;
    return "";
  };
  const Field abril{"periodo_inicio", "2024-04"}, junio{"periodo_final", "2024-06"};
  // The return type is written out so that the lambda returns a reference to the window; a deduced
  // type would drop the reference.
  const auto cuentas = [&](const char* inicial, const char* final) -> const DataWindow& {
    return pedir<wr_movimiento_de_una_cuenta>(
        {{"cuenta_inicial", inicial}, {"cuenta_final", final}, abril, junio});
  };
  const auto excel = [&](const DataWindow& reporte) {
    trigger(*Window::holding(&reporte), "ue_excel");
    return propuesto;
  };
  // An imported copy has the company's name, so the program shows each company's key behind the name.
  insert(oficina.otra_estacion(), "empresas", {{"id_empresa", "COPIA"}, {"nombre", gs_nombre_empresa}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The company is opened again so that its name is rebuilt now that another one shares it. The
  // expected names below are put together only after this.
  ASSERT_FALSE(abrir_empresa(gs_id_empresa));
  EXPECT_EQ(gs_nombre_empresa, "Comercial El Roble (0000000001)");
  const Text de = ", " + gs_nombre_empresa + ", ";
  // With the same account at both ends the name gives it once; a real range gives both, joined by
  // "a".
  EXPECT_EQ(excel(cuentas("101002", "101002")),
            "Movimiento de cuenta" + de + "1-01-002, Abril de 2024 a Junio de 2024");
  EXPECT_EQ(excel(cuentas("101002", "101003")),
            "Movimiento de cuenta" + de + "1-01-002 a 1-01-003, Abril de 2024 a Junio de 2024");
  EXPECT_EQ(excel(pedir<wr_estado_de_resultados>({junio, {"nivel", 3}, {"certificar", "N"}})),
            "Estado de resultados" + de + "Junio de 2024, Nivel 3, Folio inicial 1");

  const DataWindow& proveedor = pedir<wr_estado_de_cuenta_de_proveedor>({{"nit", "576937-K"}, inicio, final});
  for (const char* comando : {"ue_excel", "ue_salvar", "ue_imprimir"}) {
    // Cleared before each command, so that a name left by the previous one cannot pass the check.
    propuesto = "";
    if (Text(comando) == "ue_imprimir")
      oficina.en_el_dialogo(
          [](Ventana& opciones) { opciones.pulsar("En archivo").pulsar("Imprimir").pulsar("Cancelar"); });
    trigger(*Window::holding(&proveedor), comando);
    // The dates have hyphens here because a slash cannot be part of a file name.
    EXPECT_EQ(propuesto, "Estado de cuenta de un proveedor" + de + "576937-K, 01-03-2024 a 30-09-2024");
  }

  // Each repetition has 9 characters but 11 bytes in UTF-8, as ñ and í take two each. The name
  // alone is thus 220 bytes, more than the 180 allowed for the whole.
  gs_nombre_empresa = QString("Compañía ").repeated(20);
  const QString cortado = excel(cuentas("101002", "101003")).text();
  EXPECT_LE(cortado.toUtf8().size(), 180);
  // Only the company's name may be shortened. The accounts and months at the end must remain,
  // since they tell one export from another.
  EXPECT_TRUE(cortado.startsWith("Movimiento de cuenta, Compañía") &&
              cortado.endsWith("1-01-002 a 1-01-003, Abril de 2024 a Junio de 2024"));
}
