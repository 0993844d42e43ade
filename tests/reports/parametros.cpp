// The dialog for a report's parameters.
#include <QScrollBar>
#include <QTabWidget>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/periodos.h"
#include "journal/w_consulta_documentos.h"
#include "reports/analysis/movimiento_de_cuentas.h"
#include "reports/books/wr_libro_diario.h"
#include "reports/framework/wp_basica.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/statements/wr_estado_de_resultados.h"
#include "tests/reports/reportes.h"

namespace {

// Lets a test open the parameter dialog without a report behind it. preguntar() opens it with
// chosen fields, the test types and presses keys, and respuestas() reads what the dialog handed
// back. The two share preguntas_, so respuestas() must be asked about the dialog of the latest
// preguntar(). A dialog with a different number of fields, opened in between, would change how
// many answers are read.
class Parametros : public Reportes {
 protected:
  // Each pair is a field's name and the value offered in it. Their order matters twice: the
  // answers come back in this order, and respuestas() reads them by position instead of by name.
  Ventana preguntar(const std::vector<std::pair<const char*, Value>>& campos) {
    preguntas_ = int(campos.size());
    n_parametros_de_reportes parametros("");
    parametros.of_titulo_del_reporte("Prueba");
    for (const auto& [campo, ofrecido] : campos) parametros.of_agregar_parametro(campo, ofrecido);
    return oficina.abrir_con<wp_basica>(parametros);
  }
  // Returns the answers as texts, in the order of the fields. The list is empty if the dialog
  // handed back no parameters, and that is how the tests recognise a dialog that was closed or
  // that refused its input. A null answer becomes the text "null", so it can't be confused with an
  // empty one.
  QStringList respuestas(const Ventana& dialogo) const {
    const Message respuesta = dialogo.respuesta();
    const auto* parametros = respuesta.as<n_parametros_de_reportes>();
    QStringList textos;
    // Fields are counted from 1. The pointer is part of the condition, so a message without
    // parameters ends the loop before the first read.
    for (int i = 1; parametros && i <= preguntas_; ++i) {
      const Value valor = parametros->of_valor_de_campo(i);
      textos << (valor.is_null() ? "null" : valor.text());
    }
    return textos;
  }
  // Adds the months of this year and the one before, and a document of this day.
  void trabajar_hasta(const QDate& hoy) {
    // The data is written on a second connection, so it must be committed before a dialog on the
    // first one can find it.
    Connection& bd = oficina.otra_estacion();
    for (const int ano : {hoy.year() - 1, hoy.year()}) write_months(bd, ano);
    // The two amounts, 250 and -250, add up to zero, so the entry balances.
    write_entry(bd, "PDA", "1", hoy, {{"601002", 250}, {"101001", -250}});
    ASSERT_FALSE(bd.commit());
  }
  // Lets the fiscal years end in this month of the calendar. Keys are like "OTRA 2025" and "OTRA 2025-01".
  static void terminar_los_anos_en(Connection& bd, int mes) {
    // Each date is moved forward by 12 - mes months, which puts the closing month in December.
    // With mes = 6, June 2024 becomes December 2024 and gets number 12 of 2024, while July 2024
    // becomes January 2025 and gets number 1 of 2025. Cutting 7 characters from "OTRA 2025-01"
    // leaves "OTRA ", to which the year is added. Months without a date, or whose new year has no
    // row, match nothing and stay as they are. As the result depends on mes alone, the statement
    // can be run again with another month.
    bd.execute(QString(R"(
        MERGE INTO periodos_mensuales m USING periodos_anuales
           ON id_periodo_anual = LEFT(m.id_periodo_mensual, CHAR_LENGTH(m.id_periodo_mensual) - 7)
                                 || EXTRACT(YEAR FROM DATEADD(%1 MONTH TO m.mes))
         WHEN MATCHED THEN UPDATE SET idf_periodo_anual = id_periodo_anual,
                                      correlativo = EXTRACT(MONTH FROM DATEADD(%1 MONTH TO m.mes)))")
                   .arg(12 - mes));
  }

 private:
  // Set by preguntar() and read by respuestas(). While it is 0, there are no answers to read.
  int preguntas_ = 0;
};

}  // namespace

TEST_F(Parametros, el_reporte_ofrece_lo_contestado_y_cancelar_lo_deja_como_esta) {
  // The dialog runs while the report opens, so what to do in it must be set up before abrir(). The
  // same order holds wherever a window is opened by a button or a key.
  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.titulo(), "Reporte 'Libro Diario'");
    EXPECT_EQ(dialogo.celda("periodo_inicio"), "Diciembre de 2024");  // the last month with documents
    EXPECT_EQ(dialogo.celda("folio"), "1");
    dialogo.escribir("periodo_inicio", "Mayo").tecla(Key::Tab).escribir("folio", "101").tecla(Key::Enter);
    dialogo.pulsar("Ejecutar el reporte");
  });
  auto libro = oficina.abrir<wr_libro_diario>();
  const int filas = libro.filas();
  // Without this, the later comparison of row counts would also pass for two empty reports.
  EXPECT_GT(filas, 0);

  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("periodo_inicio"), "Mayo de 2024");
    EXPECT_EQ(dialogo.celda("folio"), "101");
    // June is typed and the field is left before Esc, so the dialog has already taken the new
    // month when it is cancelled.
    dialogo.escribir("periodo_inicio", "Junio").tecla(Key::Tab).tecla(Key::Esc);
  });
  trigger(*libro.operator->(), "ue_recuperar");
  // Two months may have equally many rows, so the title is compared as well. It still names May,
  // the month that was really run.
  EXPECT_EQ(libro.filas(), filas);
  EXPECT_EQ(hoja(libro).get(1, "titulo_periodo"), "Mayo de 2024");
}

TEST_F(Parametros, vuelven_con_su_tipo_y_en_su_orden) {
  // Fields offered without a value get one from the dialog: the final period takes the initial
  // one, "2024-03", the first account becomes "100000", and "ceros" and "firmador" become "S" and
  // "PO". The others come back unchanged, with the leap day written as "29/02/2024".
  auto dialogo = preguntar({{"folio", 25},
                            {"periodo_inicio", "2024-03"},
                            {"periodo_final", null},
                            {"nivel", 2},
                            {"fecha_inicio", QDate(2024, 2, 29)},
                            {"cuenta_inicial", ""},
                            {"ceros", ""},
                            {"firmador", ""}});
  EXPECT_EQ(dialogo.titulo(), "Reporte 'Prueba'");
  dialogo.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo),
            QStringList({"25", "2024-03", "2024-03", "2", "29/02/2024", "100000", "S", "PO"}));
}

TEST_F(Parametros, un_nit_se_encuentra_en_otras_letras) {
  // The first pair names its type, and the braces after it follow that type. "no-registrado" must
  // keep its small letters, so turning what is typed into capitals wouldn't be enough: the text
  // has to be matched with one that exists.
  for (const auto& [escrito, vale] :
       {std::pair("cf", "CF"), {"CF", "CF"}, {"no-registrado", "no-registrado"}}) {
    auto dialogo = preguntar({{"nit", ""}});
    dialogo.escribir("nit", escrito).pulsar("Ejecutar el reporte");
    EXPECT_EQ(respuestas(dialogo), QStringList(vale));
  }
}

TEST_F(Parametros, un_reporte_recuperado_empieza_en_su_primera_pagina) {
  const auto contestar = [](Ventana& dialogo) { dialogo.pulsar("Ejecutar el reporte"); };
  oficina.en_el_dialogo(contestar);
  auto libro = oficina.abrir<wr_libro_diario>();
  hoja(libro).verticalScrollBar()->triggerAction(QAbstractSlider::SliderToMaximum);
  // Shows that the scrolling had an effect. If the report fitted on one page, the last check would
  // pass without proving anything.
  EXPECT_GT(hoja(libro).first_row_on_page(), 1);
  oficina.en_el_dialogo(contestar);
  libro.pulsar("Recuperar. Recuperar el reporte con otros argumentos");
  EXPECT_EQ(hoja(libro).first_row_on_page(), 1);
}

TEST_F(Parametros, un_folio_que_no_cabe_se_rechaza) {
  auto dialogo = preguntar({{"folio", 25}});
  // 2147483648 is one more than a signed 32-bit integer holds, and 99999999999 doesn't fit in 32
  // bits even without a sign. After each refusal the same dialog stays open and has handed back
  // nothing, so the largest valid number can still be typed into it afterwards.
  for (const char* folio : {"2147483648", "99999999999"}) {
    dialogo.escribir("folio", folio).pulsar("Ejecutar el reporte");
    EXPECT_EQ(oficina.mensaje(), "El folio inicial es un número entero de hasta 2,147,483,647.");
    EXPECT_TRUE(respuestas(dialogo).isEmpty());
  }
  dialogo.escribir("folio", "2147483647").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo), QStringList("2147483647"));
}

TEST_F(Parametros, solo_se_ven_y_se_escriben_los_campos_pedidos) {
  auto dialogo = preguntar({{"periodo_inicio", ""}, {"folio", ""}});
  // Fields that weren't asked for are hidden, but t_categoria keeps its fixed value of 1 although
  // categoria has 0. The name is added to the check because a failure in the loop wouldn't
  // otherwise tell which object it was.
  for (const auto& [objeto, se_ve] : {std::pair("periodo_inicio", 1),
                                      {"folio", 1},
                                      {"categoria", 0},
                                      {"t_categoria", 1},
                                      {"cuenta_inicial", 0},
                                      {"compute_2", 0}})
    EXPECT_EQ(hoja(dialogo).object(objeto)->visible.fixed, se_ve) << objeto;
  dialogo.tecla(Key::Tab);
  EXPECT_EQ(hoja(dialogo).column_name(), "folio");
  // From folio, another Tab must pass over periodo_final, which wasn't asked for. Where the focus
  // goes instead is left open.
  dialogo.tecla(Key::Tab);
  EXPECT_NE(hoja(dialogo).column_name(), "periodo_final");
  dialogo.cerrar();
  EXPECT_TRUE(respuestas(dialogo).isEmpty());
}

TEST_F(Parametros, lo_recordado_de_otra_empresa_no_se_ofrece) {
  // "AJENO" is no month of this company, and its accounts have 3 levels, so none of the three
  // offers can be kept. Both periods fall back to December 2024, the last month with documents,
  // and level 5 falls back to 3.
  auto dialogo = preguntar({{"periodo_inicio", "AJENO"}, {"periodo_final", "AJENO"}, {"nivel", 5}});
  dialogo.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo), QStringList({"2024-12", "2024-12", "3"}));
}

// An open report follows the user to another company.
TEST_F(Parametros, un_reporte_abierto_no_ofrece_cuentas_de_la_empresa_de_antes) {
  const auto contestar = [this](const char* ofrecida) {
    // The inner function runs later, when the dialog opens and contestar() has already returned.
    // That is why it copies the pointer to the offered text and doesn't refer to the parameter.
    oficina.en_el_dialogo([ofrecida](Ventana& dialogo) {
      EXPECT_EQ(dialogo.celda("cuenta_inicial"), ofrecida);
      dialogo.escribir("fecha_inicio", "01/01/2024")
          .escribir("cuenta_inicial", "101001")
          .pulsar("Ejecutar el reporte");
    });
  };
  contestar("1-00-000");
  Ventana hoja = oficina.abrir<wr_movimiento_cuenta_contable_fechas>();
  // The second dialog offers what was answered in the first: 101001, shown through the company's
  // mask as "1-01-001".
  contestar("1-01-001");
  hoja.pulsar("Recuperar. Recuperar el reporte con otros argumentos");
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas", {{"id_empresa", "NUEVA"}, {"nombre", "NUEVA"}, {"mascara_de_cuenta", "#-##-###"}});
  // This gives the new company a single account. The dialog can't offer 101001 there, and 6-01-003
  // is the one that is left to offer.
  bd.execute("UPDATE cuentas_contables SET idf_empresa = 'NUEVA' WHERE cuenta = '601003'");
  ASSERT_FALSE(bd.commit());
  oficina.elegir_empresa("NUEVA");
  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("cuenta_inicial"), "6-01-003");
    dialogo.cerrar();
  });
  // The checks for the new company are in the function set up above and run during this click.
  hoja.pulsar("Recuperar. Recuperar el reporte con otros argumentos");
}

TEST_F(Parametros, de_lo_contestado_para_otra_empresa_queda_lo_que_alla_dice_lo_mismo) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas",
         {{"id_empresa", "CINCO"}, {"nombre", "CINCO"}, {"mascara_de_cuenta", "#-##-##-##-###"}});
  // May 2024 must exist in the second company, too, or the month couldn't be carried over to it.
  write_months(bd, 2024, "CINCO");
  ASSERT_FALSE(bd.commit());
  // Within this test, this function takes the place of the fixture's preguntar(). It works on a
  // report that is already open: it checks what the dialog offers, types the new answers over it
  // and runs the report again.
  const auto preguntar = [this](Ventana& hoja, const std::vector<Respuesta>& ofrecidas,
                                const std::vector<Respuesta>& respuestas) {
    oficina.en_el_dialogo([=](Ventana& dialogo) {
      for (const auto& [campo, texto] : ofrecidas) EXPECT_EQ(dialogo.celda(campo), texto) << campo;
      for (const auto& [campo, texto] : respuestas) dialogo.escribir(campo, texto).tecla(Key::Tab);
      dialogo.pulsar("Ejecutar el reporte");
    });
    hoja.pulsar("Recuperar. Recuperar el reporte con otros argumentos");
  };
  contestar({{"periodo_inicio", "Mayo"}, {"nivel", "Nivel 2"}, {"folio", "101"}});
  Ventana hoja = oficina.abrir<wr_balance_de_saldos>();
  oficina.elegir_empresa("CINCO");
  // The month and level 2 mean the same in both companies and are kept. The folio belongs to the
  // books of one company, so 101 isn't carried over and the dialog starts again at 1.
  preguntar(hoja, {{"periodo_inicio", "Mayo de 2024"}, {"nivel", "Nivel 2"}, {"folio", "1"}},
            {{"nivel", "Nivel 5"}, {"folio", "7"}});
  // Nothing is typed this time. Within the same company the last answers come back unchanged,
  // including the folio.
  preguntar(hoja, {{"periodo_inicio", "Mayo de 2024"}, {"nivel", "Nivel 5"}, {"folio", "7"}}, {});
  // Back in the first company, level 5 is cut to 3. The folio is 1 again: neither the 7 of the
  // other company nor the 101 answered here at first returns.
  oficina.elegir_empresa("0000000001");
  preguntar(hoja, {{"nivel", "Nivel 3"}, {"folio", "1"}}, {});  // this company's accounts have only 3 levels
}

TEST_F(Parametros, el_primer_dialogo_propone_el_mes_que_se_pidio_por_ultimo_en_la_empresa) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas", {{"id_empresa", "NUEVA"}, {"nombre", "NUEVA"}, {"mascara_de_cuenta", "#-##-###"}});
  write_months(bd, 2024, "NUEVA");
  write_months(bd, 2025);
  ASSERT_FALSE(bd.commit());
  // Opens a report by the name of its class, checks the month that its first dialog proposes, and
  // answers with another month. That answer is what the following call expects to be offered, so
  // the calls below form a chain and can't be reordered.
  const auto abrir = [this](const char* clase, const char* campo, const char* ofrecido, const char* mes) {
    oficina.en_el_dialogo([=](Ventana& dialogo) {
      EXPECT_EQ(dialogo.celda(campo), ofrecido) << clase;
      dialogo.escribir(campo, mes).tecla(Key::Tab).pulsar("Ejecutar el reporte");
    });
    oficina.abrir(clase);
  };
  Windows::add<wr_libro_diario>();
  Windows::add<wr_estado_de_resultados>();
  abrir("wr_libro_diario", "periodo_inicio", "Diciembre de 2024", "enero 2025");
  // The month passes from one report to another and between fields of different names: January
  // 2025 was asked as the beginning in the journal and is proposed here as the end.
  abrir("wr_estado_de_resultados", "periodo_final", "Enero de 2025", "diciembre 2024");
  abrir("wr_libro_diario", "periodo_inicio", "Diciembre de 2024", "mayo 2024");
  oficina.elegir_empresa("NUEVA");
  // In a company without documents, the dialog proposes the first month.
  abrir("wr_libro_diario", "periodo_inicio", "Enero de 2024", "junio");
  oficina.elegir_empresa("0000000001");
  // May 2024 was asked for in this company before the change to NUEVA. It is still proposed, and
  // June, asked for in NUEVA, isn't, so the month is remembered for each company separately.
  abrir("wr_estado_de_resultados", "periodo_final", "Mayo de 2024", "mayo 2024");
}

TEST_F(Parametros, un_mes_se_teclea_como_cada_quien_lo_escribe) {
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2025);
  // Books that begin in July 2024: the list shows August as 2024-02.
  insert(bd, "empresas", {{"id_empresa", "JULIO"}, {"nombre", "JULIO"}, {"mascara_de_cuenta", "#-##-###"}});
  for (const int ano : {2024, 2025}) write_months(bd, ano, "JULIO");
  // Twelve months are left, from July 2024 to June 2025.
  bd.execute(
      "DELETE FROM periodos_mensuales WHERE id_periodo_mensual STARTING 'JULIO' "
      "AND mes NOT BETWEEN '2024-07-01' AND '2025-06-30'");
  // The numbers in the list begin at 1 again: July goes from 7 to 1 and August from 8 to 2. The
  // number in the list and the month of the calendar now differ, which the JULIO cases rely on.
  bd.execute(
      "UPDATE periodos_mensuales SET secuencia = secuencia - 6 WHERE id_periodo_mensual STARTING 'JULIO'");
  ASSERT_FALSE(bd.commit());
  // Each case has the company, the text typed and the month it must mean. Six digits are read in
  // either order: "052024" has the month first and "202405" the year. For JULIO, "2 2025" and
  // "2024-08" must follow the calendar and not the numbers in its list.
  const struct {
    const char *empresa, *tecleado, *mes;
  } casos[] = {{"0000000001", "2", "Febrero de 2024"},
               {"0000000001", "mayo", "Mayo de 2024"},
               {"0000000001", "01/2024", "Enero de 2024"},
               {"0000000001", "2024 1", "Enero de 2024"},
               {"0000000001", "2 2024", "Febrero de 2024"},
               {"0000000001", "2024-12", "Diciembre de 2024"},
               {"0000000001", "may-24", "Mayo de 2024"},
               {"0000000001", "052024", "Mayo de 2024"},
               {"0000000001", "202405", "Mayo de 2024"},
               {"0000000001", "0524", "Mayo de 2024"},
               {"0000000001", "may24", "Mayo de 2024"},
               {"0000000001", "may2024", "Mayo de 2024"},
               // The list numbers the months of all years in a row, so January 2025 is "2025-13".
               {"0000000001", "2025-13", "Enero de 2025"},
               {"JULIO", "2 2025", "Febrero de 2025"},
               {"JULIO", "1 2025", "Enero de 2025"},
               {"JULIO", "2024-08", "Agosto de 2024"}};
  for (const auto& [empresa, tecleado, mes] : casos) {
    oficina.elegir_empresa(empresa);
    // Each case gets a new dialog, so the month typed in the case before isn't in the field.
    auto dialogo = preguntar({{"periodo_inicio", ""}});
    dialogo.escribir("periodo_inicio", tecleado).tecla(Key::Tab);
    EXPECT_EQ(dialogo.celda("periodo_inicio"), mes) << empresa << " " << tecleado;
  }
  // The company is still JULIO, from the last case. Its books have no January 2024. "2024-02" is
  // refused as well, although the list shows August under that number, because it reads as
  // February 2024.
  auto dialogo = preguntar({{"periodo_inicio", ""}});
  for (const char* no_hay : {"1 2024", "2024-02"}) {
    dialogo.escribir("periodo_inicio", no_hay).tecla(Key::Tab);
    EXPECT_EQ(oficina.mensaje().texto, '"' + QString(no_hay) + "\" no está en la lista.");
  }
}

// Without any year, the user means the latest such range that has begun, and of which a quarter has passed.
TEST_F(Parametros, un_rango_sin_anos_es_el_ultimo_que_ya_empezo) {
  const QDate hoy = QDate::currentDate();
  Connection& bd = conexionbd.of_bd();
  oficina.elegir_empresa("OTRA");
  // A range may begin two years back and end next year. In January 2025, December to November
  // means December 2023 to November 2024, and January to December without a year could reach into
  // 2025. The loop therefore writes four years.
  for (int ano = hoy.year() - 2; ano <= hoy.year() + 1; ++ano) write_months(bd, ano, "OTRA");
  write_entry(bd, "PDA", "OTRA", hoy, {}, {{"idf_periodo_mensual", "OTRA " + hoy.toString("yyyy-MM")}});
  // One dialog serves the 144 ranges. Its fields still hold the range before when the next one is
  // typed, and those leftovers must not influence the new meaning.
  auto dialogo = preguntar({{"periodo_inicio", ""},
                            {"periodo_final", ""},
                            {"fecha_inicio", QDate(hoy.year(), 1, 1)},
                            {"fecha_final", hoy}});
  for (int desde = 1; desde <= 12; ++desde)
    for (int hasta = 1; hasta <= 12; ++hasta) {
      // The remainder lets a range pass the end of the year: from 11 to 2 it gives 3 months. The
      // same month twice gives 0, and 11 is the largest distance.
      const int meses = (hasta - desde + 12) % 12;
      // The expected beginning is worked out apart from the dialog. It starts in this year and
      // goes back until it isn't in the future and a quarter of the range has passed. In January
      // 2025, December to November first goes to December 2024. One month has passed, and 4 * 1 is
      // less than 11, so it goes back once more to December 2023.
      QDate inicio(hoy.year(), desde, 1);
      while (inicio > hoy || 4 * months_between(inicio, hoy) < meses) inicio = inicio.addYears(-1);
      const QDate final = inicio.addMonths(meses);
      // The months are typed as two digits and the dates as day and month, such as "0103" for 1
      // March. Day 28 exists in every month, so the ends are valid dates.
      QStringList campos{"periodo_inicio", "periodo_final", "fecha_inicio", "fecha_final"},
          escritos{inicio.toString("MM"), final.toString("MM"), inicio.toString("01MM"),
                   final.toString("28MM")};
      QStringList entendidos;
      // The order in which he types them makes no difference.
      for (const int campo : hasta % 2 == 0 ? std::array{0, 1, 2, 3} : std::array{3, 2, 1, 0})
        dialogo.escribir(campos[campo], escritos[campo]).tecla(Key::Tab);
      // The values are read from the row of the dialog, since running it would end the dialog that
      // the next case needs.
      for (const QString& campo : campos) entendidos << hoja(dialogo).get(1, campo).text();
      EXPECT_EQ(entendidos, QStringList({inicio.toString("'OTRA' yyyy-MM"), final.toString("'OTRA' yyyy-MM"),
                                         inicio.toString("01/MM/yyyy"), final.toString("28/MM/yyyy")}));
    }
}

// A new company has no last year, and an old one may lack the months to come.
TEST_F(Parametros, un_rango_sin_anos_esta_entre_los_meses_de_la_empresa) {
  // The first day is used because adding months to a 31st would be cut to the length of shorter
  // months, and the bounds are compared with the dates of months below.
  const QDate este_mes = first_of_month(QDate::currentDate());
  Connection& bd = conexionbd.of_bd();
  // Both cases go against the usual rule. For NUEVA, a range from this month to eleven months
  // ahead has hardly begun and would move back a year, but there are no earlier months. For VIEJA,
  // the range from six months ago to five months ahead has passed its first quarter, as 4 * 6 is
  // more than 11. But the months end with the current one, so it moves back to -18 and -7.
  const struct {
    const char* empresa;
    int primero, ultimo, inicio, final;  // in months from this one
  } casos[] = {{"NUEVA", 0, 11, 0, 11}, {"VIEJA", -23, 0, -18, -7}};
  for (const auto& [empresa, primero, ultimo, inicio, final] : casos) {
    const auto llave = [&](int meses) { return empresa + este_mes.addMonths(meses).toString(" yyyy-MM"); };
    oficina.elegir_empresa(empresa);
    for (int ano = este_mes.year() - 2; ano <= este_mes.year() + 1; ++ano) write_months(bd, ano, empresa);
    bd.execute(
        "DELETE FROM periodos_mensuales "
        "WHERE id_periodo_mensual STARTING :empresa AND mes NOT BETWEEN :primero AND :ultimo",
        empresa, este_mes.addMonths(primero), este_mes.addMonths(ultimo));
    write_entry(bd, "PDA", empresa, este_mes, {}, {{"idf_periodo_mensual", llave(0)}});
    ASSERT_FALSE(bd.commit());
    auto dialogo = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
    // teclear() types into the field that has the focus, and Enter passes to the next one.
    // escribir(), used elsewhere, names its field.
    dialogo.teclear(este_mes.addMonths(inicio).toString("MM")).tecla(Key::Enter);
    dialogo.teclear(este_mes.addMonths(final).toString("MM")).pulsar("Ejecutar el reporte");
    EXPECT_EQ(respuestas(dialogo), QStringList({llave(inicio), llave(final)}));
  }
}

// The user types months without the year, such as "enero". In the month `hoy`, he means `desde` and `hasta`.
// To run a case today, the test moves its months by the time since `hoy`.
TEST_F(Parametros, sin_su_ano_se_entiende_el_ultimo_hasta_donde_alcanzan_los_libros) {
  // A row with four texts takes desde for solo. The others show where a range and a single month
  // differ: in January 2025, January to December means 2024, but January alone means January 2025.
  const struct {
    const char *hoy, *ultimo_con_documentos, *desde, *hasta;
    const char* solo = desde;  // what the beginning would mean without an end
  } casos[] = {
      {"2025-01", "2024-12", "2024-01", "2024-12"},  // in January, the last documents are of December
      {"2025-01", "2024-12", "2024-12", "2025-01"},
      {"2025-01", "2025-01", "2024-01", "2024-12", "2025-01"},
      {"2025-12", "2025-10", "2025-11", "2025-11"},
      {"2025-12", "2025-09", "2024-10", "2025-09", "2025-10"},
      {"2025-03", "2024-12", "2024-01", "2024-12"},
      {"2025-01", "2024-10", "2024-12", "2024-12"},  // nothing has happened after October
      {"2025-03", "2023-04", "2023-04", "2023-12"},  // the last documents are almost two years old
      {"2025-03", "2023-04", "2023-05", "2024-04"},
      {"2025-11", "2026-02", "2025-02", "2025-11"},  // the last documents are of a month to come
      {"2025-11", "2026-02", "2024-12", "2025-02"},
  };
  const QDate hoy = QDate::currentDate();
  Connection& bd = conexionbd.of_bd();
  oficina.elegir_empresa("OTRA");
  // Two years ahead are needed because the fiscal years are moved below. When they end before
  // December, the last months of next year belong to the fiscal year after it, and its row must
  // exist to be matched.
  for (int ano = hoy.year() - 4; ano <= hoy.year() + 2; ++ano) write_months(bd, ano, "OTRA");
  bd.execute("UPDATE periodos_mensuales SET mes = NULL WHERE id_periodo_mensual STARTING :ano",
             "OTRA " + QString::number(hoy.year() - 4));  // months from old archives may lack their date
  const QString documento =
      write_entry(bd, "PDA", "OTRA", hoy, {}, {{"idf_periodo_mensual", "OTRA " + hoy.toString("yyyy-MM")}});
  Ventana consulta = oficina.abrir<w_consulta_documentos>();
  for (const auto& [como_hoy, ultimo, desde, hasta, solo] : casos) {
    // Moves a month of the table by its distance from the row's own "today". In the row of
    // "2025-01", "2024-12" gives 12 * (2024 - 2025) + 12 - 1 = -1, which is the month before the
    // current one.
    const auto mes = [&, de = QDate::fromString(como_hoy, "yyyy-MM")](const char* mes) {
      const QDate suyo = QDate::fromString(mes, "yyyy-MM");
      return QDate(hoy.year(), hoy.month(), 1)
          .addMonths(12 * (suyo.year() - de.year()) + suyo.month() - de.month());
    };
    const auto llave = [](QDate mes) { return Text("OTRA " + mes.toString("yyyy-MM")); };
    const auto nombre = [&](QDate mes) { return f_nombre_periodo_mensual(llave(mes)).text(); };
    // Keeps the first word of the month's name, so "Enero de 2024" is typed as "Enero".
    const auto sin_su_ano = [&](QDate mes) { return nombre(mes).section(u' ', 0, 0); };
    // The end of the fiscal year moves along with the case. If the test runs in June and the row
    // is set in January, December 2024 falls in May, and the fiscal years must then end in May for
    // the row to mean the same.
    terminar_los_anos_en(bd, mes("2024-12").month());
    // There is a single document in this company. Moving it decides which month is the last with
    // documents, without leaving anything from the row before.
    bd.execute("UPDATE documentos_contables SET idf_periodo_mensual = :mes WHERE id_documento_contable = :id",
               llave(mes(ultimo)), documento);
    ASSERT_FALSE(bd.commit());
    const QDate inicio = mes(desde), final = mes(hasta);
    // A month remembered from the row before would be proposed in place of the last one with
    // documents, and the check below would fail.
    gs_mes_pedido.clear();
    auto dialogo = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
    EXPECT_EQ(dialogo.celda("periodo_inicio"), nombre(mes(ultimo)));
    dialogo.teclear(sin_su_ano(inicio)).tecla(Key::Enter).teclear(sin_su_ano(final));
    dialogo.pulsar("Ejecutar el reporte");
    const QStringList entendido{llave(inicio).text(), llave(final).text()};
    EXPECT_EQ(respuestas(dialogo), entendido) << como_hoy << " " << ultimo << " " << desde;

    // The same texts typed into the windows that F2 opens.
    gs_mes_pedido.clear();
    auto elegido = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
    for (const QDate& extremo : {inicio, final}) {
      oficina.en_el_dialogo([&](Ventana& meses) { meses.teclear(sin_su_ano(extremo)).tecla(Key::Enter); });
      // F2 opens the window that the function above answers, and Enter goes on to the next field.
      // In the second round, F2 therefore works on the final period.
      elegido.tecla(Key::F2).tecla(Key::Enter);
    }
    elegido.pulsar("Ejecutar el reporte");
    EXPECT_EQ(respuestas(elegido), entendido) << "F2 " << como_hoy << " " << ultimo << " " << desde;

    // The first press of pb_2 lets the criteria be typed and the second applies them. The same
    // window is used for each row, so the pair has to be complete before the next row begins.
    consulta.pulsar("pb_2").escribir("fecha", ">=" + inicio.toString("d/M"));
    consulta.escribir("periodos_mensuales_nombre", sin_su_ano(inicio)).pulsar("pb_2");
    // A query asks for a month or a date by itself and not for a range, so the expected month is
    // solo. The caption shows the year that was added to both.
    EXPECT_EQ(consulta->findChild<QTabWidget*>()->tabText(0),
              "Consulta aplicada: Fecha >= " + Value(mes(solo)).text() + " y Mes = " + nombre(mes(solo)));
    // A day alone belongs to the latest month with documents.
    consulta.pulsar("pb_2").escribir("fecha", "15").pulsar("pb_2");
    // If the last documents are of a month to come, the current month is taken. The format writes
    // 15 as the day, so only the month and year of the smaller date matter.
    EXPECT_EQ(consulta->findChild<QTabWidget*>()->tabText(0),
              "Consulta aplicada: Fecha = " + std::min(mes(ultimo), hoy).toString("15/MM/yyyy"));
  }
}

// VAT is declared each month, also by a company that has stopped selling.
TEST_F(Parametros, un_libro_de_iva_es_del_mes_que_acaba_de_terminar_aunque_no_haya_documentos) {
  const QDate hoy = QDate::currentDate();
  const auto llave = [&](int hace) { return hoy.addMonths(-hace).toString("yyyy-MM"); };
  Connection& bd = oficina.otra_estacion();
  for (int ano = hoy.year() - 2; ano <= hoy.year(); ++ano)
    if (ano != 2024) write_months(bd, ano);     // the ready books have 2024
  // The entries pile up from one round to the next. Going from 14 months ago to 0 makes each new
  // entry the latest, so the order can't be turned around.
  for (const int ultimos : {14, 8, 4, 1, 0}) {  // the latest documents, in months before today
    write_entry(bd, "PDA", qPrintable(llave(ultimos)), hoy.addMonths(-ultimos),
                {{"601002", 250}, {"101001", -250}});
    ASSERT_FALSE(bd.commit());
    // The month of twelve months ago has the same name as the current one. When the current month
    // has documents, the name means this month, so 0 is tried. Otherwise it means the month a year
    // ago, and 12 is tried.
    for (const int mes : {1, 2, 5, 11, ultimos == 0 ? 0 : 12}) {
      const QString nombre = f_nombre_periodo_mensual(llave(mes)).text();
      const auto teclear = [&](Ventana& lista) {
        lista.teclear(nombre.section(u' ', 0, 0)).tecla(Key::Enter);
      };
      // A month remembered from another report must not pull the VAT book back two years.
      gs_mes_pedido[gs_id_empresa.text()] = llave(24);  // in a journal
      oficina.en_el_dialogo([&](Ventana& dialogo) {
        teclear(dialogo);
        EXPECT_EQ(dialogo.celda("periodo_inicio"), nombre) << ultimos;
        // The same name is typed again, now into the window that F2 opens. It needs its own
        // function, set up while the dialog is still running. The click returns to the field that
        // Enter has left.
        oficina.en_el_dialogo(teclear);
        dialogo.clic("periodo_inicio").tecla(Key::F2);
        EXPECT_EQ(dialogo.celda("periodo_inicio"), nombre) << ultimos;
        dialogo.cerrar();
      });
      // Both functions above run during this call. They close the dialog, so no report is run.
      oficina.abrir("wr_iva_credito_v3");
    }
  }
}

// Typed without the list, "abril" would be a month that this company lacks.
TEST_F(Parametros, un_libro_de_iva_toma_el_mes_que_la_lista_abierta_marca) {
  oficina.en_el_dialogo([&](Ventana& dialogo) {
    // This company's months are those of 2024, while a VAT book asks for the latest month of that
    // name. The text is therefore refused although the list has a May.
    dialogo.teclear("mayo");
    for (int vez = 1; vez <= 2; ++vez) {  // it is refused again, although the field shows "Mayo de 2024"
      dialogo.pulsar("Ejecutar el reporte");
      EXPECT_TRUE(oficina.mensaje().texto.contains(" todavía no existe: ")) << vez;
    }
    // With the list open, the user sees which April he marks, so April 2024 is taken as it stands.
    dialogo.tecla(Key::F4).teclear("abril").tecla(Key::Enter);
    EXPECT_EQ(dialogo.celda("periodo_inicio"), "Abril de 2024");
    // The arrow moves the mark from April up to March, and Tab takes the marked month just as
    // Enter does.
    dialogo.tecla(Key::F4).tecla(Key::Up).tecla(Key::Tab);
    EXPECT_EQ(dialogo.celda("periodo_inicio"), "Marzo de 2024");
    dialogo.cerrar();
  });
  oficina.abrir("wr_iva_credito_v3");
}

TEST_F(Parametros, ninguna_respuesta_puede_faltar) {
  auto sin_ano = preguntar({{"ano", ""}});
  // The dialog has a single field, so two presses of Enter are enough to reach the end and ask for
  // the report. The refusal keeps it open, and the same keys succeed once a year is typed.
  sin_ano.tecla(Key::Enter).tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(), "Falta elegir \"Año fiscal\".");
  sin_ano.teclear("2024").tecla(Key::Enter).tecla(Key::Enter);
  EXPECT_EQ(respuestas(sin_ano), QStringList({"2024"}));

  for (const auto& [campo, titulo] : {std::pair("cuenta_final", "Cuenta final"),
                                      {"fecha_inicio", "Fecha inicial"},
                                      {"saldo_inicial", "Saldo final del banco"},
                                      {"folio", "Folio inicial"}}) {
    auto borrado = preguntar({{campo, ""}});
    // The dialog may have filled in a value when it opened. Writing nothing and pressing Delete
    // makes sure that the field is really without one.
    borrado.escribir(campo, "").tecla(Key::Delete).pulsar("Ejecutar el reporte");
    EXPECT_EQ(oficina.mensaje().texto, QString("Falta \"%1\".").arg(titulo));
  }
}

TEST_F(Parametros, sin_nada_que_elegir_se_dice_donde_se_crea) {
  // No data is written for this company here, so there is nothing to list for these fields. The
  // dialog then doesn't stay open, and its message ends with the place in the menu where the
  // missing data is created.
  oficina.elegir_empresa("NUEVA");
  for (const auto& [campo, donde] : {std::pair("ano", "Períodos contables anuales y mensuales."),
                                     {"periodo_final", "Períodos contables anuales y mensuales."},
                                     {"sucursal", "Sucursales."},
                                     {"documento", "Tipos de documentos."},
                                     {"cuentabancaria", "Cuentas bancarias."},
                                     {"cuenta_inicial", "Catálogo de cuentas contables."}}) {
    EXPECT_FALSE(preguntar({{campo, ""}}).abierta());
    EXPECT_TRUE(oficina.mensaje().texto.endsWith(QString("Configuración > ") + donde)) << campo;
  }
}

TEST_F(Parametros, sin_empresa_se_pide_elegir_una) {
  const char* const dicho = "Elija primero su empresa en Operación > Cambiar empresa.";
  oficina.elegir_empresa("");
  for (const char* reporte :
       {"wr_libro_diario", "wr_saldos_a_clientes", "wr_nomenclatura", "wr_iva_credito_v3"}) {
    oficina.abrir(reporte);
    EXPECT_EQ(oficina.mensaje(), dicho) << reporte;
  }
  EXPECT_FALSE(oficina.abrir("ws_cuentas_contables").abierta());
  EXPECT_EQ(oficina.mensaje(), dicho);
  // The list of companies doesn't depend on a chosen company, so it must open and show rows when
  // the other reports are refused.
  EXPECT_GT(oficina.abrir("wr_listado_empresas").filas(), 0);
}

TEST_F(Parametros, el_periodo_final_sigue_al_inicial_mientras_esta_vacio) {
  auto dialogo = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
  dialogo.escribir("periodo_inicio", "Abril").tecla(Key::Enter);
  EXPECT_EQ(dialogo.celda("periodo_final"), "Abril de 2024");
  // The final period was filled in by the first answer, so it no longer counts as empty. It keeps
  // April even though the range now begins in July.
  dialogo.escribir("periodo_inicio", "Julio").tecla(Key::Enter);
  EXPECT_EQ(dialogo.celda("periodo_final"), "Abril de 2024");
}

TEST_F(Parametros, un_mes_que_se_pide_solo_se_ofrece_como_el_de_inicio) {
  // Without an initial period to follow, the final one gets its own proposal: the last month with
  // documents.
  auto dialogo = preguntar({{"periodo_final", ""}});
  EXPECT_EQ(dialogo.celda("periodo_final"), "Diciembre de 2024");
}

// The first month that the user types must not become the beginning of a range, which the report doesn't ask
// for.
TEST_F(Parametros, un_mes_que_se_pide_solo_se_corrige_sin_volver_un_ano) {
  const QDate hoy = QDate::currentDate();
  trabajar_hasta(hoy);
  // The folio gives the first field a neighbour, so that the month can be left with Enter, taken
  // in, and then corrected after going back.
  auto dialogo = preguntar({{"periodo_final", ""}, {"folio", 1}});
  dialogo.teclear(hoy.addMonths(-1).toString("MM")).tecla(Key::Enter).tecla(Key::Tab, Key::Shift);
  dialogo.teclear(hoy.toString("MM")).pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo), QStringList({hoy.toString("yyyy-MM"), "1"}));
}

TEST_F(Parametros, f2_abre_la_ventana_que_le_toca_a_cada_campo) {
  // Each case has the field, the row chosen in its window, the text that the field shows
  // afterwards and the field that then has the focus. After the tax number the focus goes on to
  // the account, while the other two keep it.
  const struct {
    const char *campo, *elegido, *muestra, *sigue;
  } casos[] = {{"periodo_inicio", "Marzo de 2024", "Marzo de 2024", "periodo_inicio"},
               {"nit", "576937-K", "576937-K", "cuenta_final"},
               {"cuenta_final", "Ventas", "4-01-001", "cuenta_final"}};
  auto dialogo = preguntar({{"periodo_inicio", ""}, {"nit", ""}, {"cuenta_final", ""}});
  for (const auto& [campo, elegido, muestra, sigue] : casos) {
    // The choice must be set before F2, which opens the window and waits for it.
    oficina.elegir(elegido);
    dialogo.clic(campo).tecla(Key::F2);
    EXPECT_EQ(dialogo.celda(campo), muestra);
    EXPECT_EQ(hoja(dialogo).column_name(), sigue);
  }
  // The dialog also shows the names that belong to the number and the account, so these must
  // follow a choice made with F2.
  EXPECT_EQ(dialogo.celda("compute_1"), "Distribuidora La Ceiba, S. A.");
  EXPECT_EQ(dialogo.celda("compute_3"), "Ventas");
}

TEST_F(Parametros, una_fecha_sin_su_ano_es_la_ultima_que_ya_paso) {
  const QDate hoy = QDate::currentDate();
  for (const int hace : {0, 1, 11}) {
    // The 15th exists in every month, so going back doesn't change the day. With 0, the date may
    // still lie a few days ahead, yet it is expected in this month: what counts is the month, not
    // the day. Eleven months back is last year, except in December.
    const QDate fecha = QDate(hoy.year(), hoy.month(), 15).addMonths(-hace);
    auto saldo = preguntar({{"fecha_final", hoy}});
    saldo.teclear(fecha.toString("d/M")).tecla(Key::Enter);
    EXPECT_EQ(saldo.celda("fecha_final"), fecha.toString("dd/MM/yyyy"));
    oficina.en_el_dialogo([&](Ventana& dia) { dia.teclear(fecha.toString("d/M")).tecla(Key::Enter); });
    // The field already holds the right date from the typing above, and the window must arrive at
    // the same year from there.
    saldo.clic("fecha_final").tecla(Key::F2);
    EXPECT_EQ(saldo.celda("fecha_final"), fecha.toString("dd/MM/yyyy"));
  }
}

// Years that the user types are never changed, nor are fields that he leaves as they are.
TEST_F(Parametros, los_anos_que_se_escriben_o_se_ven_se_quedan) {
  const QDate hoy = QDate::currentDate();
  Connection& bd = oficina.otra_estacion();
  for (const int ano : {2023, 2025}) write_months(bd, ano);  // the ready books have 2024
  write_entry(bd, "PDA", "1", QDate(2025, 8, 9), {{"601002", 250}, {"101001", -250}});
  ASSERT_FALSE(bd.commit());
  // Each row has the two values proposed, the two texts typed and the resulting range. An empty
  // text leaves its field as it is. A year typed at one end also serves the other: "enero" with
  // "dic 24" begins in January 2024, and "enero 24" with "diciembre" ends in December 2024. A year
  // alone means its December when it is typed as the end.
  const struct {
    Value inicio, final;
    const char *primero, *ultimo, *entendido;
  } casos[] = {
      {"2025-08", "2025-08", "julio", "diciembre", "2025-07 2025-12"},
      {"2025-08", "2025-08", "julio 2024", "2024", "2024-07 2024-12"},
      {"2025-08", "2025-08", "enero", "2025", "2025-01 2025-12"},
      {"2025-08", "", "enero 24", "diciembre", "2024-01 2024-12"},
      {"2025-08", "", "enero", "dic 24", "2024-01 2024-12"},
      {"2025-08", "", "", "dic 24", "2025-08 2024-12"},  // the report refuses this range
      {"2025-07", "2025-12", "enero", "", "2025-01 2025-12"},
      {"2025-01", "2025-01", "febrero", "", "2025-02 2025-01"},  // the report refuses this range, too
      {"2023-11", "2024-02", "enero", "febrero", "2024-01 2024-02"},
      {"2025-08", "", "junio", "mayo 23", "2025-06 2023-05"},  // the company lacks June 2022
      {"2024-01", "", "febrero", "", "2024-02 2024-02"},       // the last report was of January 2024
      {QDate(2024, 7, 1), QDate(2024, 12, 31), "0101", "", "01/01/2024 31/12/2024"},
      {QDate(2024, 7, 1), QDate(2024, 12, 31), "0103", "3006", "01/03/2024 30/06/2024"},
      {QDate(2024, 7, 1), QDate(2024, 12, 31), "0101", "311223", "01/01/2023 31/12/2023"},
      {QDate(hoy.year(), 1, 1), hoy, "", "311224", "01/01/2024 31/12/2024"},  // proposed at first
      // A day alone has the month that the field shows. But after "1/11", "28" is in November, too, and after
      // "28/10", "3" is in November.
      {QDate(2024, 7, 10), QDate(2024, 7, 31), "", "5", "10/07/2024 05/07/2024"},
      {QDate(2024, 7, 1), QDate(2024, 12, 31), "0111", "28", "01/11/2024 28/11/2024"},
      {QDate(2024, 7, 1), QDate(2024, 12, 31), "2810", "3", "28/10/2024 03/11/2024"},
  };
  for (const auto& [inicio, final, primero, ultimo, entendido] : casos) {
    // The type of the first value decides between the fields for months and those for dates, so
    // one table serves both.
    const bool son_fechas = inicio.kind() == Value::Kind::Date;
    auto dialogo = preguntar({{son_fechas ? "fecha_inicio" : "periodo_inicio", inicio},
                              {son_fechas ? "fecha_final" : "periodo_final", final}});
    dialogo.teclear(primero).tecla(Key::Enter).teclear(ultimo).pulsar("Ejecutar el reporte");
    EXPECT_EQ(respuestas(dialogo).join(' '), entendido) << primero << " " << ultimo;
  }

  // The same for a year that he types to find the month in the open list, or in the window that F2 opens.
  for (const int tecla : {Key::F4, Key::F2}) {
    auto en_la_lista = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
    const auto abril = [](Ventana& lista) { lista.teclear("abril 2025").tecla(Key::Enter); };
    // F2 opens a separate window, whose function must be set up before the key. F4 opens the list
    // in the field itself, so the text is typed after the key.
    if (tecla == Key::F2) oficina.en_el_dialogo(abril);
    en_la_lista.tecla(tecla);
    if (tecla == Key::F4) abril(en_la_lista);
    en_la_lista.tecla(Key::Enter).teclear("junio 2024").pulsar("Ejecutar el reporte");
    // The range runs backwards, and it must stay so: both years were typed.
    EXPECT_EQ(respuestas(en_la_lista), QStringList({"2025-04", "2024-06"}));
  }

  auto del_calendario = preguntar({{"fecha_inicio", hoy}, {"fecha_final", hoy}});
  oficina.en_el_dialogo([](Ventana& calendario) { calendario.teclear("010425").tecla(Key::Enter); });
  // Closing the calendar passes the focus to the final date, so the next text is typed there.
  // "300624" is 30 June 2024.
  del_calendario.tecla(Key::F2).teclear("300624").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(del_calendario), QStringList({"01/04/2025", "30/06/2024"}));

  auto corregido = preguntar({{"fecha_inicio", hoy}, {"fecha_final", hoy}});
  // The year 2024 is typed once, and the correction "2805" has none. It keeps the year of the date
  // it replaces and doesn't return to the current one.
  corregido.teclear("150524").tecla(Key::Enter).tecla(Key::Tab, Key::Shift).teclear("2805").tecla(Key::Enter);
  EXPECT_EQ(corregido.celda("fecha_inicio"), "28/05/2024");

  // The last report ended in a month to come. The new one may begin until then.
  auto hasta_fin_de_ano = preguntar({{"fecha_inicio", hoy}, {"fecha_final", hoy.addMonths(3)}});
  // Typed without its year, a month ahead would normally move back to last year. Here the end that
  // the field shows lies later still, so the date stays where it is.
  hasta_fin_de_ano.teclear(hoy.addMonths(2).toString("01MM")).pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(hasta_fin_de_ano),
            QStringList({hoy.addMonths(2).toString("01/MM/yyyy"), hoy.addMonths(3).toString("dd/MM/yyyy")}));
  auto saldo = preguntar({{"fecha_final", hoy.addMonths(3)}});
  saldo.teclear(hoy.addMonths(2).toString("01MM")).pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(saldo), QStringList({hoy.addMonths(2).toString("01/MM/yyyy")}));

  // After a report on the last twelve months, he asks for the first of them.
  const QDate hace_un_ano = first_of_month(hoy.addYears(-1));
  // The month a year ago has the same name as the current one. The proposed range ends last month,
  // so the current month is outside it, and both texts must mean last year.
  auto una_parte = preguntar({{"fecha_inicio", hace_un_ano}, {"fecha_final", hoy.addMonths(-1)}});
  una_parte.teclear(hoy.toString("01MM")).tecla(Key::Enter).teclear(hoy.toString("28MM"));
  una_parte.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(una_parte),
            QStringList({hace_un_ano.toString("01/MM/yyyy"), hace_un_ano.toString("28/MM/yyyy")}));
}

TEST_F(Parametros, un_inicio_con_su_ano_se_queda_aunque_el_final_no_haya_llegado) {
  // Eleven months ahead is the farthest end that still has a different name from the beginning.
  const QDate hoy = QDate::currentDate(), ultimo = hoy.addMonths(11);
  Connection& bd = oficina.otra_estacion();
  for (const int ano : {hoy.year() - 1, hoy.year(), hoy.year() + 1}) write_months(bd, ano);
  ASSERT_FALSE(bd.commit());
  auto dialogo = preguntar({{"periodo_inicio", ""},
                            {"periodo_final", ""},
                            {"fecha_inicio", QDate(hoy.year(), 1, 1)},
                            {"fecha_final", hoy}});
  // The year typed at the beginning fixes it to this month. The end must come after it, so its
  // month is taken from the future rather than from last year.
  dialogo.teclear(hoy.toString("MM/yyyy")).tecla(Key::Enter).teclear(ultimo.toString("MM")).tecla(Key::Enter);
  dialogo.teclear(hoy.toString("01MMyyyy")).tecla(Key::Enter).teclear(ultimo.toString("15MM"));
  dialogo.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo), QStringList({hoy.toString("yyyy-MM"), ultimo.toString("yyyy-MM"),
                                              hoy.toString("01/MM/yyyy"), ultimo.toString("15/MM/yyyy")}));

  auto solo_el_ano = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
  // Two digits above 12 can't be a month, so they are read as a year, and a year alone at the
  // beginning means its January. The "12" that follows is a month and takes the same year.
  solo_el_ano.teclear(hoy.addYears(1).toString("yy")).tecla(Key::Enter).teclear("12");
  solo_el_ano.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(solo_el_ano),
            QStringList({hoy.addYears(1).toString("yyyy-01"), hoy.addYears(1).toString("yyyy-12")}));

  // A month to come that is proposed stays, too, if the range ends in it.
  const QDate por_venir(ultimo.year(), ultimo.month(), 1);
  auto un_mes = preguntar({{"fecha_inicio", por_venir}, {"fecha_final", por_venir}});
  // The first Enter leaves the proposed beginning as it is. The end then has the same month, so
  // moving it back a year would put it before the beginning.
  un_mes.tecla(Key::Enter).teclear(ultimo.toString("28MM")).pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(un_mes), QStringList({ultimo.toString("01/MM/yyyy"), ultimo.toString("28/MM/yyyy")}));

  // But a proposal doesn't mean that the range ends in a month to come. The report refuses this range.
  auto propuesto = preguntar({{"periodo_inicio", hoy.toString("yyyy-MM")}, {"periodo_final", ""}});
  propuesto.tecla(Key::Enter).teclear(ultimo.toString("MM")).pulsar("Ejecutar el reporte");
  // Eleven months ahead less one year is last month. The end therefore comes before the proposed
  // beginning, which isn't moved to meet it.
  EXPECT_EQ(respuestas(propuesto),
            QStringList({hoy.toString("yyyy-MM"), ultimo.addYears(-1).toString("yyyy-MM")}));
}

// Months from old archives may lack their date.
TEST_F(Parametros, una_fecha_sin_su_ano_es_de_este_si_los_meses_no_tienen_fecha) {
  oficina.otra_estacion().execute_and_commit("UPDATE periodos_mensuales SET mes = NULL");
  auto consulta = oficina.abrir<w_consulta_documentos>();
  // With no dates in the months, the last month with documents can't supply a year. The current
  // year is used in its place.
  consulta.pulsar("pb_2").escribir("fecha", "1/1").pulsar("pb_2");
  EXPECT_EQ(consulta->findChild<QTabWidget*>()->tabText(0),
            "Consulta aplicada: Fecha = " + QDate::currentDate().toString("01/01/yyyy"));
}

// A closing month has the date of its last day.
TEST_F(Parametros, un_mes_de_cierre_empieza_con_su_ultimo_mes) {
  const QDate hoy = QDate::currentDate();
  Connection& bd = oficina.otra_estacion();
  write_months(bd, hoy.year());
  write_entry(bd, "PDA", "1", hoy, {{"601002", 250}, {"101001", -250}});
  write_closing_month(bd);
  // The closing month gets this year's fiscal year and a late date, but its key stays "2024-13".
  // That key is what the answer must contain.
  bd.execute("UPDATE periodos_mensuales SET idf_periodo_anual = :ano, mes = :fin WHERE correlativo = 13",
             hoy.toString("yyyy"), DatesMeant::up_to(hoy).last);
  ASSERT_FALSE(bd.commit());
  auto dialogo = preguntar({{"periodo_inicio", ""}});
  dialogo.teclear("cierre").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo), QStringList({"2024-13"}));
}

// A year that is chosen in a list or in the calendar isn't changed.
TEST_F(Parametros, el_ano_que_se_elige_en_una_lista_se_queda) {
  const QDate hoy = QDate::currentDate();
  const auto llave = [&](int meses) { return hoy.addMonths(meses).toString("yyyy-MM"); };
  Connection& bd = oficina.otra_estacion();
  for (int ano = hoy.year() - 3; ano <= hoy.year() + 1; ++ano)
    if (ano != 2024) write_months(bd, ano);  // the ready books have 2024
  write_entry(bd, "PDA", "1", hoy, {{"601002", 250}, {"101001", -250}});
  ASSERT_FALSE(bd.commit());
  auto elegido = preguntar(
      {{"periodo_inicio", llave(0)}, {"periodo_final", ""}, {"fecha_inicio", hoy}, {"fecha_final", hoy}});
  const QDate por_venir = hoy.addMonths(10);
  oficina.en_el_dialogo(
      [&](Ventana& meses) { meses.teclear(por_venir.toString("MM/yyyy")).tecla(Key::Enter); });
  // The keys walk through the fields: Enter passes over the initial period, F2 opens the months
  // for the final one, and two more Enters pass over to the final date. The function for the
  // calendar is set up after this, since the first window uses up the one set up before.
  elegido.tecla(Key::Enter).tecla(Key::F2).tecla(Key::Enter).tecla(Key::Enter);
  oficina.en_el_dialogo(
      [&](Ventana& fecha) { fecha.teclear(por_venir.toString("ddMMyyyy")).tecla(Key::Enter); });
  elegido.tecla(Key::F2).pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(elegido),
            QStringList({llave(0), llave(10), hoy.toString("dd/MM/yyyy"), por_venir.toString("dd/MM/yyyy")}));

  // He chooses eleven months with the arrows. Then he corrects the beginning.
  auto con_flechas = preguntar({{"periodo_inicio", llave(-13)}, {"periodo_final", llave(-2)}});
  for (const char* campo : {"periodo_inicio", "periodo_final"})
    con_flechas.clic(campo).tecla(Key::F4).tecla(Key::Down).tecla(Key::Enter).tecla(Key::Enter);
  // The arrows have moved the range to between twelve months ago and last month. The new beginning
  // has its own year, and the end chosen in the list must not follow it.
  con_flechas.escribir("periodo_inicio", hoy.addMonths(-24).toString("MM/yyyy"));
  con_flechas.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(con_flechas), QStringList({llave(-24), llave(-1)}));

  // The company lacks the month that is meant.
  bd.execute_and_commit("DELETE FROM periodos_mensuales WHERE mes > CURRENT_DATE");
  auto con_ano = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
  con_ano.teclear(hoy.toString("MM/yyyy")).tecla(Key::Enter);
  // After a beginning in this month and year, the end means next month, which was just deleted.
  // The dialog must say so and not fall back on last year's month.
  con_ano.teclear(hoy.addMonths(1).toString("MM")).tecla(Key::Enter);
  EXPECT_TRUE(oficina.mensaje().texto.contains(" todavía no existe: "));
  oficina.elegir_empresa("OTRA");
  // The company's months are all of next year. The latest December that has begun lies before
  // them, so the message differs from the one for a month that doesn't exist yet.
  write_months(conexionbd.of_bd(), hoy.year() + 1, "OTRA");
  auto nueva = preguntar({{"periodo_inicio", ""}});
  nueva.teclear("diciembre").tecla(Key::Enter);
  EXPECT_TRUE(oficina.mensaje().texto.contains(" es anterior a los meses de esta empresa."));
}

// The user may print a certificate that he signs next week, also after one that was signed years ago.
TEST_F(Parametros, un_certificado_se_firma_hoy_o_pronto) {
  const QDate hoy = QDate::currentDate();
  for (const int dias : {0, 7}) {
    // The dialog has the field "certificar", and the date proposed is two years old. Neither that
    // old year nor the habit of looking back may be applied. In the last week of December, seven
    // days ahead is in next year, and the expected date follows.
    auto dialogo = preguntar({{"certificar", "S"}, {"fecha_final", hoy.addYears(-2)}});
    dialogo.escribir("fecha_final", hoy.addDays(dias).toString("dd/MM")).tecla(Key::Enter);
    EXPECT_EQ(dialogo.celda("fecha_final"), hoy.addDays(dias).toString("dd/MM/yyyy"));
  }
}

TEST_F(Parametros, el_calendario_empieza_en_la_fecha_del_campo) {
  auto dialogo = preguntar({{"fecha_final", QDate(2023, 12, 31)}, {"folio", ""}});
  oficina.en_el_dialogo([](Ventana& calendario) {
    EXPECT_EQ(calendario.titulo(), "Fecha final");
    // One day to the right of 31 December 2023 is 1 January 2024, which shows that the calendar
    // began at the field's date. pb_1 takes the day and passes on to the next field.
    calendario.tecla(Key::Right).pulsar("pb_1");
  });
  dialogo.clic("fecha_final").tecla(Key::F2);
  EXPECT_EQ(dialogo.celda("fecha_final"), "01/01/2024");
  EXPECT_EQ(hoja(dialogo).column_name(), "folio");

  // An empty field gives the calendar nothing to begin at. Accepting at once must then give today.
  oficina.en_el_dialogo([](Ventana& calendario) { calendario.pulsar("pb_1"); });
  dialogo.escribir("fecha_final", "").tecla(Key::Delete).tecla(Key::F2);
  EXPECT_EQ(dialogo.celda("fecha_final"), QDate::currentDate().toString("dd/MM/yyyy"));
}

TEST_F(Parametros, lo_que_se_corrige_en_un_extremo_no_cambia_al_escribir_el_otro) {
  const QDate hoy = QDate::currentDate();
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2023);
  // Months from old archives may lack their date.
  bd.execute("UPDATE periodos_mensuales SET mes = NULL WHERE id_periodo_mensual STARTING '2023'");
  ASSERT_FALSE(bd.commit());
  auto sin_fecha = preguntar({{"periodo_inicio", ""}, {"periodo_final", ""}});
  // The months of 2023 have no date to compare, so the year typed is what holds the beginning in
  // place while the end is typed.
  sin_fecha.teclear("enero de 2023").tecla(Key::Enter).teclear("noviembre 2024");
  sin_fecha.pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(sin_fecha), QStringList({"2023-01", "2024-11"}));

  // "28/11" is corrected by a day alone.
  auto solo_el_dia = preguntar({{"fecha_inicio", QDate(2024, 10, 1)}, {"fecha_final", QDate(2024, 10, 31)}});
  // The end is typed as 28 November, left and entered again. "15" then takes the month that the
  // field shows, November, and not the October first proposed. Typing 1 September at the beginning
  // afterwards must leave 15 November alone.
  solo_el_dia.tecla(Key::Enter).teclear("28/11").tecla(Key::Tab, Key::Shift).tecla(Key::Enter);
  solo_el_dia.teclear("15").tecla(Key::Tab, Key::Shift).teclear("01/09").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(solo_el_dia), QStringList({"01/09/2024", "15/11/2024"}));
  // The latest documents are of 2024, but the field shows this year.
  auto de_este_ano = preguntar({{"fecha_inicio", QDate(hoy.year(), 1, 1)}, {"fecha_final", hoy}});
  de_este_ano.teclear("15").tecla(Key::Enter).teclear("20/01").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(de_este_ano), QStringList({hoy.toString("15/01/yyyy"), hoy.toString("20/01/yyyy")}));

  auto borrado = preguntar({{"fecha_inicio", QDate(2024, 10, 1)}, {"fecha_final", QDate(2024, 10, 31)}});
  // The beginning is cleared on purpose. The complete date typed at the end must not fill it in
  // again, so the dialog has to report that it is missing.
  borrado.tecla(Key::Delete).tecla(Key::Enter).teclear("28/11/2024").pulsar("Ejecutar el reporte");
  EXPECT_EQ(oficina.mensaje(), "Falta \"Fecha inicial\".");
}

TEST_F(Parametros, despues_de_elegir_se_escribe_otro_mes_del_mismo_ano) {
  // With documents up to today, "febrero" by itself could mean a later year than 2024. The year of
  // the month just chosen must win, whether it was chosen in the window of F2 or in the list of
  // F4.
  trabajar_hasta(QDate::currentDate());
  auto dialogo = preguntar({{"periodo_inicio", ""}});
  oficina.en_el_dialogo([](Ventana& meses) { meses.teclear("enero 2024").tecla(Key::Enter); });
  dialogo.tecla(Key::F2).teclear("febrero").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(dialogo), QStringList({"2024-02"}));
  auto en_la_lista = preguntar({{"periodo_inicio", ""}});
  en_la_lista.tecla(Key::F4).teclear("enero de 2024").tecla(Key::Enter);
  en_la_lista.teclear("febrero").pulsar("Ejecutar el reporte");
  EXPECT_EQ(respuestas(en_la_lista), QStringList({"2024-02"}));
}
