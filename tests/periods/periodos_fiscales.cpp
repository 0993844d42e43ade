// Fiscal years and their months.
#include <thread>

#include "app/conexiones.h"
#include "periods/w_periodos_fiscales.h"
#include "periods/w_primer_ano.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// Changes how a company divides its fiscal years.
void dividir(const Text& empresa, int periodos, int mes_inicial) {
  Connection& bd = conexionbd.of_bd();
  // Exactly one row must change, so an unknown company fails here. A failed ASSERT only leaves
  // this helper, and the calling test runs on.
  ASSERT_EQ(bd.execute("UPDATE empresas SET periodos_por_ano = :periodos, mes_fiscal_inicial = :mes "
                       "WHERE id_empresa = :empresa",
                       periodos, mes_inicial, empresa),
            1);
  // commit() returns something that counts as true when it fails, hence ASSERT_FALSE.
  ASSERT_FALSE(bd.commit());
}

// Adds the bare year without months, so tests that use it count 12 months for two years. The
// number follows from the year: 2025 - 2023 gives "0002", right after the "0001" of 2024. The
// commit also ends any lock that `bd` was holding, which un_ano_con_otro_posterior_no_se_borra
// relies on.
void insertar_ano(Connection& bd, int ano) {
  insert(bd, "periodos_anuales",
         {{"id_periodo_anual", ano},
          {"idf_empresa", "0000000001"},
          {"ano", string(ano - 2023, "0000")},
          {"nombre_corto", ano},
          {"ano_fiscal_legal", ano}});
  ASSERT_FALSE(bd.commit());
}

// Gives years and months as one text, such as "1/12" for a newly opened Oficina. The counts are
// not limited to one company.
const char* const anos_y_meses =
    "SELECT (SELECT COUNT(*) FROM periodos_anuales) || '/' || (SELECT COUNT(*) FROM periodos_mensuales) "
    "FROM empresas";

}  // namespace

TEST(PeriodosFiscales, un_ano_nuevo_trae_todos_sus_meses) {
  // A fiscal year is named after the calendar year in which it begins, but its months carry their
  // own. When it begins in July 2025, month 6 is December 2025 and month 7 is January 2026. The
  // 13th period is dated on the last day of the fiscal year and not on the first of a month: a
  // year from December 2025 closes on 30/11/2026.
  struct {
    int periodos, mes_inicial, correlativo;
    const char *nombre, *mes;
  } const casos[] = {
      {12, 1, 1, "Enero de 2025", "01/01/2025"},     {12, 1, 12, "Diciembre de 2025", "01/12/2025"},
      {13, 1, 13, "Cierre de 2025", "31/12/2025"},   {12, 7, 1, "Julio de 2025", "01/07/2025"},
      {12, 7, 6, "Diciembre de 2025", "01/12/2025"}, {12, 7, 7, "Enero de 2026", "01/01/2026"},
      {13, 7, 12, "Junio de 2026", "01/06/2026"},    {13, 7, 13, "Cierre de 2026", "30/06/2026"},
      {13, 12, 13, "Cierre de 2026", "30/11/2026"}};
  for (const auto& [periodos, mes_inicial, correlativo, nombre, mes] : casos) {
    Oficina oficina;
    dividir("0000000001", periodos, mes_inicial);
    auto ventana = oficina.abrir<w_periodos_fiscales>();
    ventana.tecla(Key::F4);
    EXPECT_EQ(ventana.celda("nombre"), "Año fiscal 2025");
    EXPECT_EQ(ventana.celda("tasa_de_iva"), "12.00");
    EXPECT_EQ(ventana.filas("dw_2"), periodos);
    const char* const consulta =
        "SELECT m.nombre || m.periodo_abierto || m.secuencia || ' ' || m.idpr FROM periodos_mensuales m "
        "JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual "
        "WHERE a.ano = '0002' AND a.ano_fiscal_legal = 2025 AND m.correlativo = :correlativo";
    // `secuencia` runs on through the years. The 12 months of 2024 come first, so January 2025 is
    // expected as "Enero de 2025S13 4.60", and a 13th period gets 25. The "S" means that a new
    // month is open.
    EXPECT_EQ(oficina.valor(consulta, correlativo), Text(nombre) + "S" + Text(12 + correlativo) + " 4.60");
    EXPECT_EQ(ventana.celda("mes", correlativo), mes) << nombre;
  }
}

TEST(PeriodosFiscales, un_ano_nuevo_conserva_la_tasa_de_iva) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  // Both updates belong together: the rate of 0 is what makes the missing VAT accounts acceptable
  // until the rate is raised below.
  bd.execute("UPDATE periodos_anuales SET tasa_de_iva = 0");
  bd.execute("UPDATE documentos SET idf_cuenta_contable_iva = NULL");
  ASSERT_FALSE(bd.commit());
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  ventana.tecla(Key::F4);
  EXPECT_EQ(ventana.celda("tasa_de_iva"), "0.00");

  // While the rate was 0, document types of sales needed no VAT account. Now they lack it.
  ventana.escribir("tasa_de_iva", "12");
  // F4 has to save the changed rate before it can add a year, so it is refused for the same reason
  // as F11. The typed 12 stays in the window between the two keys.
  for (const int tecla : {Key::F11, Key::F4}) {
    ventana.tecla(tecla);
    EXPECT_TRUE(oficina.mensaje().texto.contains("les falta la cuenta de IVA: ")) << tecla;
  }
  // MAX covers both years, so a 12 stored in either of them would show.
  EXPECT_EQ(oficina.valor("SELECT MAX(tasa_de_iva) FROM periodos_anuales"), 0);
}

TEST(PeriodosFiscales, el_primer_ano_lo_elige_el_usuario) {
  Oficina oficina;
  oficina.elegir_empresa("NUEVA");
  dividir("NUEVA", 13, 1);
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  const int este = year(today());

  // The answer to the dialog is registered before F4 is pressed, because the dialog opens and
  // closes while that key is being handled.
  oficina.en_el_dialogo([&](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("ano"), QString::number(este - 1));
    dialogo.pulsar("Cancelar");
  });
  ventana.tecla(Key::F4);
  EXPECT_EQ(ventana.filas(), 0);

  // The user must confirm a year that is more than four years ago.
  oficina.en_el_dialogo([&](Ventana& dialogo) {
    // Five years back needs a confirmation, and "No" returns to the dialog, which stays open for
    // another year. Four years back is accepted without a question. In 2030, for example, 2025
    // would ask and 2026 would not.
    oficina.elegir("No");
    dialogo.escribir("ano", QString::number(este - 5)).pulsar("Aceptar");
    EXPECT_EQ(oficina.pregunta().titulo, "Alerta");
    EXPECT_TRUE(dialogo.abierta());
    dialogo.escribir("ano", QString::number(este - 4)).pulsar("Aceptar");
  });
  ventana.tecla(Key::F4);
  EXPECT_EQ(ventana.celda("nombre_corto"), QString::number(este - 4));
  EXPECT_EQ(ventana.filas("dw_2"), 13);
}

// Another workstation adds the year 2025 at the same moment. So the new year is 2026, and gets the number
// after that of 2025: balances are added up in the order of these numbers.
TEST(PeriodosFiscales, otra_estacion_no_crea_el_mismo_ano) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  int creados = 0;
  // The listener sees the SQL of the program's own connection and uses the locking of the company
  // row as the moment to let the other workstation in. The counter is reached only by statements
  // that match, and it keeps a repeated lock from inserting 2025 twice.
  conexionbd.of_bd().listen([&](const QString& sql) {
    if (sql.contains("FROM empresas") && sql.contains("WITH LOCK") && ++creados == 1)
      insertar_ano(oficina.otra_estacion(), 2025);
  });
  ventana.tecla(Key::F4);
  // The listener refers to local variables of this test, so it must be removed before they go out
  // of scope.
  conexionbd.of_bd().listen({});
  EXPECT_EQ(ventana.celda("nombre_corto"), "2026");
  EXPECT_EQ(oficina.valor("SELECT LIST(ano || '=' || nombre_corto) FROM "
                          "(SELECT * FROM periodos_anuales ORDER BY ano)"),
            "0001=2024,0002=2025,0003=2026");
}

TEST(PeriodosFiscales, sin_numero_de_periodos_no_se_crea_nada) {
  Oficina oficina;
  dividir("0000000001", 0, 1);
  oficina.abrir<w_periodos_fiscales>().tecla(Key::F4);
  EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema");
  EXPECT_EQ(oficina.valor(anos_y_meses), "1/12");
}

TEST(PeriodosFiscales, los_meses_editados_se_guardan_al_cambiar_de_ano) {
  Oficina oficina;
  insertar_ano(conexionbd.of_bd(), 2025);
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  const auto mayo = [&] {
    return oficina.valor("SELECT mes FROM periodos_mensuales WHERE id_periodo_mensual = '2024-05'");
  };

  // "Recuperar" drops the edit, so the stored date is shown again.
  ventana.clic("mes", 5).escribir("mes", "31/05/2023").pulsar("Recuperar");
  EXPECT_EQ(ventana.celda("mes", 5), "01/05/2024");

  // Moving to another year saves the edit. Any day typed for an ordinary month becomes the first
  // of that month, so 31/05/2023 is stored as 01/05/2023. The grid is empty afterwards because
  // insertar_ano gave 2025 no months.
  ventana.clic("mes", 5).escribir("mes", "31/05/2023").pulsar("Siguiente");
  EXPECT_EQ(mayo(), Date("01/05/2023"));
  EXPECT_EQ(ventana.filas("dw_2"), 0);

  // A month without a date can't be saved, and so the window stays on 2024.
  ventana.pulsar("Anterior").clic("mes", 5).escribir("mes", "").tecla(Key::Backspace).pulsar("Siguiente");
  EXPECT_EQ(oficina.mensaje(), "Escriba la fecha en que inicia el período.");
  EXPECT_EQ(ventana.celda("nombre_corto"), "2024");

  // F4 also saves first. The year it adds is 2026, because 2025 exists already.
  ventana.escribir("mes", "17/05/2024").tecla(Key::F4);
  EXPECT_EQ(mayo(), Date("01/05/2024"));
  EXPECT_EQ(ventana.celda("nombre_corto"), "2026");
}

TEST(PeriodosFiscales, una_fecha_sin_su_ano_es_del_ano_que_se_mira) {
  Oficina oficina;
  // F4 adds 2025 and "Anterior" goes back to 2024, so the loop first steps forward to 2025 and
  // then back again.
  auto ventana = oficina.abrir<w_periodos_fiscales>().tecla(Key::F4).clic("mes", 5).pulsar("Anterior");
  for (const auto& [boton, inicio] : {std::pair("Siguiente", "01/05/2025"), {"Anterior", "01/05/2024"}}) {
    ventana.pulsar(boton).escribir("mes", "1/5").tecla(Key::Enter);
    // After a change of year the first row is current, although the fifth was clicked before. The
    // date typed therefore lands in row 1.
    EXPECT_EQ(ventana.celda("mes", 1), inicio);
    // Without this the next button would try to save the edit, and 1 May already belongs to the
    // fifth month.
    ventana.pulsar("Recuperar");
  }
}

// If two months began on the same day, reports would add both.
TEST(PeriodosFiscales, un_mes_no_toma_la_fecha_de_otro_ni_deja_la_suya_con_documentos) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  // Adds 2025, whose February the second case runs into.
  oficina.abrir<w_periodos_fiscales>().tecla(Key::F4);
  write_entry(otra, "FAC", "1", QDate(2024, 5, 3), {});
  ASSERT_FALSE(otra.commit());
  // The cases share one database. The last one, without `por_que`, is accepted because February
  // has no documents and no month begins on 01/02/2023. May is refused for its documents alone,
  // since its new date is free as well.
  const struct {
    int mes;
    const char *inicio, *por_que;
  } casos[] = {{2, "01/03/2024", "ese día inicia \"Marzo de 2024\""},
               {2, "01/02/2025", "ese día inicia \"Febrero de 2025\""},
               {5, "01/05/2023", "ya tiene documentos"},
               {2, "01/02/2023", nullptr}};
  for (const auto& [mes, inicio, por_que] : casos) {
    auto ventana = oficina.abrir<w_periodos_fiscales>();
    ventana.clic("mes", mes).escribir("mes", inicio).tecla(Key::F11);
    const QString texto = oficina.mensaje().texto;
    if (por_que) {
      EXPECT_TRUE(texto.contains(por_que)) << texto.toStdString();
      ventana.pulsar("Recuperar");
    } else {
      EXPECT_EQ(texto, "");
    }
  }

  // A month may get its proper date back, even if it has documents. A month without a number is in the first
  // row, and only its date tells which month it is.
  for (const auto& [falta, fila] : {std::pair{"mes = NULL", 5}, {"mes = NULL, correlativo = NULL", 1}}) {
    // The first pass puts the date back, so the second has to remove it again, this time together
    // with the number.
    ASSERT_FALSE(otra.execute_and_commit(
        QString("UPDATE periodos_mensuales SET %1 WHERE id_periodo_mensual = '2024-05'").arg(falta)));
    auto ventana = oficina.abrir<w_periodos_fiscales>();
    ventana.clic("mes", fila).escribir("mes", "1/4").tecla(Key::F11);
    const QString texto = oficina.mensaje().texto;
    EXPECT_TRUE(texto.contains("ese día inicia \"Abril de 2024\"")) << texto.toStdString();
    // Only a month with a number can be told which date is its own. In the second pass the number
    // is missing too, so the message names just the month that already begins on that day.
    EXPECT_EQ(texto.contains("le corresponde"), fila == 5) << texto.toStdString();
    ventana.escribir("mes", "1/5").tecla(Key::F11);
    EXPECT_EQ(oficina.mensaje(), "");
    EXPECT_EQ(oficina.valor("SELECT mes FROM periodos_mensuales WHERE id_periodo_mensual = '2024-05'"),
              Date("01/05/2024"));
  }
}

// A month from an old archive may have neither number nor date.
TEST(PeriodosFiscales, el_ultimo_dia_del_ano_dice_que_un_mes_sin_numero_es_el_de_cierre) {
  Oficina oficina;
  // The month has no `correlativo`, which puts it in the first row of the grid.
  insert(oficina.otra_estacion(), "periodos_mensuales",
         {{"id_periodo_mensual", "2024-13"}, {"idf_periodo_anual", "2024"}, {"nombre", "Cierre de 2024"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // In an ordinary month 31/12 would become 01/12, the day on which December begins. Here the last
  // day of the fiscal year is kept as typed, and the year 2024 is added to it.
  oficina.abrir<w_periodos_fiscales>().clic("mes", 1).escribir("mes", "31/12").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
  EXPECT_EQ(oficina.valor("SELECT mes FROM periodos_mensuales WHERE id_periodo_mensual = '2024-13'"),
            Date("31/12/2024"));
}

TEST(PeriodosFiscales, otra_tasa_pregunta_si_hay_libros_de_iva) {
  Oficina oficina;
  const auto tasa = [&] { return oficina.valor("SELECT tasa_de_iva FROM periodos_anuales"); };
  // A "FAC" entry alone raises no question, so the first change of the rate is saved at once. The
  // "VEN" entry further down is what makes the program ask.
  write_entry(oficina.otra_estacion(), "FAC", "1", QDate(2024, 5, 3), {});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  ventana.escribir("tasa_de_iva", "10").tecla(Key::F11);
  EXPECT_EQ(tasa(), 10);

  write_entry(oficina.otra_estacion(), "VEN", "1", QDate(2024, 5, 3), {{"101001", 10}}, {{"idf_nit", "CF"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  ventana.escribir("tasa_de_iva", "12");
  for (const int tecla : {Key::F11, Key::F4}) {  // F4 saves before it adds a year
    oficina.elegir("No");
    ventana.tecla(tecla);
    EXPECT_EQ(tasa(), 10);
  }
  // The rate is not typed again: after two refusals the 12 is still waiting in the window.
  oficina.elegir("Si");
  ventana.tecla(Key::F11);
  EXPECT_EQ(tasa(), 12);
}

TEST(PeriodosFiscales, la_tasa_es_un_porcentaje) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  for (const char* tasa : {"-1", "120"}) {
    ventana.escribir("tasa_de_iva", tasa).tecla(Key::F11);
    EXPECT_EQ(oficina.mensaje(), "El valor debe estar entre 0 y 100.");
  }
  // 0.12 lies between 0 and 100, so it is not rejected like the values above, but the user is
  // asked about it. The 10 that follows is saved without a question.
  oficina.elegir("No");
  ventana.escribir("tasa_de_iva", "0.12").tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("La tasa de IVA de 2024 sería de 0.12 %"));
  ventana.escribir("tasa_de_iva", "10").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT tasa_de_iva FROM periodos_anuales"), 10);
}

TEST(PeriodosFiscales, un_mes_se_corrige_mientras_otra_estacion_salva_documentos_en_el) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  ventana.clic("mes", 5).escribir("mes", "17/05/2023");
  Connection& otra = oficina.otra_estacion();
  // The uncommitted update keeps all 12 months locked, among them the one edited in the window.
  ASSERT_EQ(otra.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 1"), 12);
  // The commit needs its own thread, because F11 blocks this one until the lock is gone. Don't put
  // an ASSERT between here and join(): leaving the test with a thread that can still be joined
  // ends the whole program.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  ventana.tecla(Key::F11);
  despues.join();
  EXPECT_EQ(oficina.valor("SELECT mes FROM periodos_mensuales WHERE correlativo = 5"), Date("01/05/2023"));
}

TEST(PeriodosFiscales, lo_que_se_teclea_no_cae_en_otro_campo) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  // The invalid "13%" keeps the cursor in its field, so neither click takes effect.
  ventana.escribir("tasa_de_iva", "13%").clic("sq_doctos_en_periodo", 5).clic("mes", 5).tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "\"13%\" no es un número.");
  // "13" is typed without a click, which proves that the cursor never left the rate. The "5" then
  // goes to a field that can't be changed, and must not end up in the name or date of May, which
  // the query below reads.
  ventana.teclear("13").clic("nombre_corto", 1).teclear("5").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Este dato no se puede cambiar.");
  EXPECT_EQ(ventana.celda("tasa_de_iva"), "13.00");
  EXPECT_EQ(oficina.valor("SELECT nombre || mes FROM periodos_mensuales WHERE correlativo = 5"),
            "Mayo de 20242024-05-01");
}

TEST(PeriodosFiscales, un_mes_no_queda_sin_el_nombre_que_muestran_los_libros) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  // Shift+Tab goes from the date back to the name, and Backspace empties it.
  ventana.clic("mes", 5).tecla(Key::Tab, Key::Shift).tecla(Key::Backspace).tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Nombre\". Este dato no puede quedar vacío.");
  EXPECT_EQ(oficina.valor("SELECT nombre FROM periodos_mensuales WHERE correlativo = 5"), "Mayo de 2024");
}

TEST(PeriodosFiscales, un_ano_se_borra_con_sus_meses_mientras_nada_los_nombra) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  const auto borrar = [&] {
    // The answer must be chosen before the button is pressed, because the question appears during
    // the click.
    oficina.elegir("Si");
    ventana.pulsar("Eliminar");
    EXPECT_EQ(oficina.pregunta().titulo, "Borrar el año");
  };
  ventana.tecla(Key::F4);
  EXPECT_EQ(oficina.valor(anos_y_meses), "2/24");
  borrar();
  // A deletion takes effect only when it is saved. F4 saves first, which frees 2025, and then adds
  // that year anew, so the counts are 2/24 again.
  ventana.tecla(Key::F4);  // adds the same year again
  EXPECT_EQ(ventana.celda("nombre_corto"), "2025");
  EXPECT_EQ(oficina.valor(anos_y_meses), "2/24");
  borrar();
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.valor(anos_y_meses), "1/12");

  // A document may be reconciled in a month of another year.
  write_entry(conexionbd.of_bd(), "FAC", "1", QDate(2024, 5, 3), {{"101001", 10}, {"401001", -10}});
  ventana.tecla(Key::F4);
  Connection& bd = oficina.otra_estacion();
  // The changes are committed and add up from case to case. 2024 also has a later year, yet its
  // documents are what the message names. In the third case the reconciled document is still
  // there, but the closed months are reported.
  const struct {
    const char *ano, *uso, *mensaje;
  } casos[] = {
      {"2024", "", "En el año 2024 hay documentos. No se puede borrar."},
      {"2025",
       "UPDATE documentos_contables SET idf_periodo_conciliacion = (SELECT FIRST 1 id_periodo_mensual "
       "FROM periodos_mensuales WHERE idf_periodo_anual <> '2024')",
       "En el año 2025 hay documentos conciliados. No se puede borrar."},
      {"2025",
       "INSERT INTO saldos_mensuales (idf_periodo_mensual, idf_cuenta_contable, saldo) "
       "SELECT FIRST 1 id_periodo_mensual, '101001', 10 FROM periodos_mensuales "
       "WHERE idf_periodo_anual <> '2024'",
       "En el año 2025 hay meses cerrados, con sus saldos. Para borrarlo, abra antes su primer mes."}};
  for (const auto& [ano, uso, mensaje] : casos) {
    if (*uso) bd.execute(uso);
    ASSERT_FALSE(bd.commit());
    // Text is needed for the comparison, because == on two char pointers would compare addresses.
    ventana.clic("nombre", Text(ano) == "2024" ? 1 : 2);
    borrar();
    ventana.tecla(Key::F11);
    EXPECT_EQ(oficina.mensaje(), mensaje);
    // After a refusal the year is back in the window and is the current one, so the next case
    // starts with nothing left to delete.
    EXPECT_EQ(ventana.celda("nombre_corto"), ano);
    EXPECT_EQ(oficina.valor(anos_y_meses), "2/24") << ano;
  }
}

TEST(PeriodosFiscales, un_ano_con_otro_posterior_no_se_borra) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  Connection& otra = oficina.otra_estacion();  // another workstation, which adds 2025 meanwhile
  // This lock lasts until insertar_ano commits in the other thread. The deletion has to wait for
  // it, and only then can it see that 2025 has come after 2024.
  otra.select("SELECT 1 FROM empresas WHERE id_empresa = '0000000001' WITH LOCK");
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    insertar_ano(otra, 2025);
  });
  oficina.elegir("Si");
  ventana.pulsar("Eliminar").tecla(Key::F11);
  despues.join();
  EXPECT_EQ(oficina.mensaje(), "El año 2024 no se puede borrar mientras exista uno posterior: 2025.");
  EXPECT_EQ(oficina.valor(anos_y_meses), "2/12");
}

// Old books may contain a year twice.
TEST(PeriodosFiscales, un_ano_repetido_se_borra_aunque_haya_otro_posterior) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  insertar_ano(bd, 2025);
  insertar_ano(bd, 2026);
  // Only `ano_fiscal_legal` is changed, so the three years now count as 2024, 2024 and 2026.
  ASSERT_FALSE(
      bd.execute_and_commit("UPDATE periodos_anuales SET ano_fiscal_legal = 2024 WHERE ano = '0002'"));
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  // The order matters. Row 2 may go because another 2024 remains, which brings three years down to
  // two. After that row 1 is the only 2024, and 2026 protects it.
  for (const auto& [fila, mensaje] :
       {std::pair{2, ""}, {1, "El año 2024 no se puede borrar mientras exista uno posterior: 2026."}}) {
    oficina.elegir("Si");
    ventana.clic("nombre_corto", fila).pulsar("Eliminar").tecla(Key::F11);
    EXPECT_EQ(oficina.mensaje(), mensaje);
    EXPECT_EQ(oficina.valor(anos_y_meses), "2/12");
  }
}

TEST(PeriodosFiscales, varios_anos_se_borran_de_una_vez) {
  Oficina oficina;
  insertar_ano(oficina.otra_estacion(), 2025);
  auto ventana = oficina.abrir<w_periodos_fiscales>();
  // One answer for each of the two deletions.
  oficina.elegir("Si").elegir("Si");
  // 2024 may go although 2025 follows it, because both deletions are saved together.
  ventana.clic("nombre_corto", 1).pulsar("Eliminar").pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "");
  EXPECT_EQ(oficina.valor(anos_y_meses), "0/0");
}

TEST(PeriodosFiscales, un_ano_que_falla_no_deja_nada_a_medias) {
  for (auto* conexion : {&conexionbd, &conexionalternabd}) {
    Oficina oficina;
    auto ventana = oficina.abrir<w_periodos_fiscales>();
    ventana.escribir("nombre", "Mi primer año").tecla(Key::Enter);
    int pasos = 0;
    // Each pass lets a later statement fail, until a pass gets through without a failure and the
    // year is added. If a failure left a year or some months behind, the counts would no longer be
    // "1/12", and the loop would end with a result other than "2/24".
    while (oficina.valor(anos_y_meses) == "1/12") {
      EXPECT_EQ(ventana.celda("nombre"), "Mi primer año") << pasos;
      EXPECT_EQ(ventana.filas("dw_2"), 12) << pasos;
      // The object lives until the end of the pass, so the count in the loop condition runs
      // without an induced failure.
      const FailingStatement falla(conexion->of_bd(), ++pasos);
      ventana.tecla(Key::F4);
      EXPECT_EQ(oficina.mensaje().texto, falla.has_failed() ? "El disco está lleno." : "") << pasos;
    }
    EXPECT_EQ(oficina.valor(anos_y_meses), "2/24");
    // Guards against a loop that ends at once because no statement was made to fail.
    EXPECT_GT(pasos, 4);
  }
}

TEST(PeriodosFiscales, el_mes_de_cierre_inicia_el_ultimo_dia_de_su_ano_aunque_se_teclee_sin_el) {
  // The year added to the date is the one in which the fiscal year ends. For 2025 beginning in
  // July, 30/6 must become 30/06/2026, since 30/06/2025 would lie before its first day.
  for (const auto& [mes_inicial, tecleado, inicio] :
       {std::tuple{1, "31/12", "31/12/2025"}, {7, "30/6", "30/06/2026"}}) {
    Oficina oficina;
    dividir("0000000001", 13, mes_inicial);
    auto ventana = oficina.abrir<w_periodos_fiscales>();
    ventana.tecla(Key::F4).clic("mes", 13).escribir("mes", tecleado).tecla(Key::Tab);
    EXPECT_EQ(ventana.celda("mes", 13), inicio);
  }
}
