// Tests the entry that closes a year.
#include <QThread>
#include <map>
#include <thread>

#include "app/conexiones.h"
#include "common/saldos.h"
#include "periods/cierre_mensual.h"
#include "periods/cierres_anuales.h"
#include "periods/w_cierre_anual.h"
#include "periods/w_proceso_abrir_cerrar_periodos.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// What the tests pass to `pulsar` to start the closing.
constexpr const char* ejecutar =
    "Ejecutar ahora el proceso de generación del asiento contable de cierre anual";

// Each test starts with the books of a year of business, written once `oficina` exists: members
// are made before the body of the constructor runs. In the amounts of `write_entry`, a debit is
// positive and a credit negative, so income has a minus sign.
class CierreAnual : public testing::Test {
 protected:
  CierreAnual() { write_year_of_business(conexionbd.of_bd()); }

  // Opens the window and fills in all that a closing needs except the account
  // `cuenta_utilidad_x_distribuir`. The tests write that one themselves, or leave it out to see
  // the complaint. The tax of 5000 stays unless a test changes it.
  Ventana abrir() {
    Ventana ventana = oficina.abrir<w_cierre_anual>();
    // Each field is left with Tab before the next one is written.
    ventana.escribir("id_mes", "Diciembre").tecla(Key::Tab).escribir("isr", "5000").tecla(Key::Tab);
    ventana.escribir("cuenta_isr", "ISR retenido por pagar").tecla(Key::Tab);
    ventana.escribir("cuenta_reserva_legal", "Capital").tecla(Key::Tab);
    ventana.escribir("id_documento", "Asiento de cierre").tecla(Key::Tab);
    return ventana;
  }

  // Returns the balance sheet by account class, with the year's result in the equity.
  static std::map<int, Number> balance() {
    std::map<int, Number> clases;
    const Saldos saldos = con_la_utilidad_en_su_cuenta(saldos_al_fin_del_mes("2024-12"));
    // A class that isn't in the map yet starts at zero.
    for (const SaldoDeCuenta& s : *saldos) clases[int(s.clasificacion)] += s.saldo;
    return clases;
  }

  Oficina oficina;
};

}  // namespace

TEST_F(CierreAnual, deja_en_cero_los_resultados_y_el_balance_igual) {
  // Taken before the closing, since the comparison below needs the balance with the result still
  // in its own accounts.
  const std::map<int, Number> antes = balance();
  Ventana ventana = abrir();
  ventana.pulsar(ejecutar);
  // The account for the profit hasn't been given yet, so the first attempt ends with a message
  // about it.
  EXPECT_EQ(oficina.mensaje().titulo, "Problema con la cuenta de 'Utilidades por distribuir'");

  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 11");

  std::map<int, Number> despues = balance();
  // Credits are negative, so the closing lowered the liabilities by 5000 and raised the equity by
  // as much. Undoing both has to give the former balance.
  despues[2] += 5000;  // the tax is now a liability
  despues[3] -= 5000;
  EXPECT_EQ(despues, antes);
  const Saldos saldos = saldos_al_fin_del_mes("2024-12");
  for (const SaldoDeCuenta& s : *saldos) {
    // Classes from 4 up hold the results and must be zero. For the others the expected value is
    // the balance itself, so this loop checks nothing about them; the comparison of the classes
    // above does.
    const Number esperado = s.clasificacion >= 4 ? Number(0) : s.saldo;
    EXPECT_EQ(s.saldo, esperado) << s.cuenta.text().toStdString();
  }
  // The closing entry carries the last day of its month as its date.
  EXPECT_EQ(oficina.valor("SELECT fecha FROM documentos_contables WHERE idf_documento = 'CIE'"),
            QDate(2024, 12, 31));
  // An account without a balance gets no line in the entry.
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM detalles_de_diario WHERE cantidad = 0"), 0);
  EXPECT_EQ(oficina.valor("SELECT MAX(CHAR_LENGTH(marca_de_tiempo)) FROM detalles_de_diario"), 17);

  // A second closing finds nothing left to close, in this window or in a new one.
  const char* const ya_se_cerro =
      "No se ha generado el asiento contable. Las cuentas de resultados ya están en cero al final de este "
      "mes.";
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), ya_se_cerro);
  ventana.cerrar();
  ventana = abrir();
  // The new window finds the profit already distributed, so none is left to show.
  EXPECT_EQ(ventana.celda("compute_uai"), "0.00");
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), ya_se_cerro);
  // Neither of the two later attempts has added an entry.
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos_contables WHERE idf_documento = 'CIE'"), 1);
}

TEST_F(CierreAnual, una_cuenta_que_no_puede_ser_se_pregunta) {
  // The same field is tried with two kinds of unsuitable account: cash, which the balance sheet
  // would then not count, and an expense, which would carry part of the result into the next year.
  const struct {
    const char *cuenta, *pregunta;
  } casos[] = {
      {"Caja general",
       "Con \"Caja general\", el cierre anual llevaría efectivo, y el balance general no lo contaría. "
       "¿Desea hacerlo así?\r\n\r\n"
       "Los pagos se ingresan aparte, con un tipo que se use todos los meses."},
      {"Sueldos",
       "Con \"Sueldos\", parte del resultado quedaría en una cuenta de ingresos, costos o gastos, y contaría "
       "en el año siguiente. ¿Desea hacerlo así?\r\n\r\n"
       "El ISR va a una cuenta por pagar; la reserva y la utilidad, a cuentas de capital."}};
  for (const auto& [cuenta, pregunta] : casos) {
    Ventana ventana = abrir();
    ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
    ventana.escribir("cuenta_isr", cuenta).tecla(Key::Tab);
    // The answer is given beforehand, because the question appears while `pulsar` is still
    // running.
    oficina.elegir("No");
    ventana.pulsar(ejecutar);
    EXPECT_EQ(oficina.pregunta(), pregunta);
    // After "No", nothing has been stored, so the next case starts from the same books.
    EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos_contables WHERE idf_documento = 'CIE'"), 0);
  }

  Ventana ventana = abrir();
  // With a tax of 0 the cash account gets no line, so the program has no reason to ask.
  ventana.escribir("isr", "0").tecla(Key::Tab).escribir("cuenta_isr", "Caja general").tecla(Key::Tab);
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 11") << "it takes no cash";
}

TEST_F(CierreAnual, lo_que_se_corrige_despues_se_incluye_antes_de_cerrar_el_mes) {
  Ventana ventana = abrir();
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 11");
  ventana.cerrar();
  // Closes January to November and leaves December open, which the window below is to close.
  // `string` with "00" writes the month with two digits, as in "2024-03".
  for (int mes = 1; mes < 12; ++mes) ASSERT_EQ(cerrar_mes("2024-" + string(Value(mes), "00")), 1);
  // An expense of 400 that arrives after the closing entry: December now holds a result that
  // nobody has distributed.
  write_entry(conexionbd.of_bd(), "PDA", "9999", {2024, 12, 30}, {{"601001", 400}, {"101001", -400}});
  // `commit` returns something that counts as true if it fails, hence ASSERT_FALSE here and in the
  // other tests.
  ASSERT_FALSE(conexionbd.of_bd().commit());

  auto meses = oficina.abrir<w_proceso_abrir_cerrar_periodos>();
  // Presses Enter in the window of the months, then reads from the database whether December is
  // really closed, so the answer doesn't depend on what the window shows.
  const auto cerrar_diciembre = [&] {
    meses.tecla(Key::Enter);
    return oficina.valor(
               "SELECT periodo_abierto FROM periodos_mensuales WHERE id_periodo_mensual = '2024-12'") == "N";
  };
  // Two questions are expected. The first is answered with "Si" and the second, which warns of the
  // result that is left, with "No", so December stays open.
  oficina.elegir("Si").elegir("No");
  EXPECT_FALSE(cerrar_diciembre());
  oficina.pregunta();
  EXPECT_TRUE(oficina.pregunta().texto.contains("ejecute otra vez \"Cierre anual\" en este mes"));

  ventana = abrir();
  // The window shows only what the first closing didn't include.
  EXPECT_EQ(ventana.celda("compute_uai"), "-400.00");
  // `abrir` has entered 5000 again, but the tax was already booked with the first entry.
  ventana.escribir("isr", "0").tecla(Key::Tab);
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 12");
  ventana.cerrar();
  // The new entry takes 400 out of the expense and puts 400 into the equity, so its amounts add up
  // to 800 without their signs. More would mean that it repeats part of the first closing.
  EXPECT_EQ(
      oficina.valor("SELECT SUM(ABS(cantidad)) FROM detalles_de_diario JOIN documentos_contables "
                    "ON id_documento_contable = idf_documento_contable WHERE secuencia_mes_fiscal = 12"),
      800);

  // With the result distributed, one answer is enough: the warning no longer comes.
  oficina.elegir("Si");
  EXPECT_TRUE(cerrar_diciembre());
}

TEST_F(CierreAnual, con_lo_que_otro_guarda_mientras_tanto_se_revisa_de_nuevo) {
  Ventana ventana = abrir();
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  const auto utilidad = [&] { return ventana.celda("compute_uai").remove(',').toDouble(); };
  const double antes = utilidad();
  // The window has already read the result when another workstation saves this expense. Closing
  // with the old figures would leave 400 undistributed.
  write_entry(oficina.otra_estacion(), "PDA", "9999", QDate(2024, 12, 30),
              {{"601001", 400}, {"101001", -400}});
  ASSERT_FALSE(oficina.otra_estacion().commit());

  ventana.pulsar(ejecutar);
  EXPECT_TRUE(oficina.mensaje().texto.contains("se guardaron documentos que cambian el resultado"));
  // The refusal also brings the window up to date, so that the user sees the new result before
  // trying again.
  EXPECT_EQ(utilidad(), antes - 400);

  // The closing waits for a workstation that is saving at that moment.
  Connection& otra = oficina.otra_estacion();
  // Locks the row of December until `otra` commits. The entry written next is therefore still
  // pending when the closing starts.
  otra.select("SELECT 1 FROM periodos_mensuales WHERE id_periodo_mensual = '2024-12' WITH LOCK");
  write_entry(otra, "PDA", "9998", QDate(2024, 12, 30), {{"601001", 30}, {"101001", -30}});
  // `pulsar` holds up this thread while it waits for the lock, so the commit has to come from
  // another one. The pause of 200 ms gives the closing time to reach the lock. From here until
  // `join`, only the new thread may use `otra`.
  std::thread mas_tarde([&] {
    QThread::msleep(200);
    otra.commit();
  });
  ventana.pulsar(ejecutar);
  // Comes before the checks, since a thread that is destroyed without having been joined ends the
  // program.
  mas_tarde.join();
  EXPECT_TRUE(oficina.mensaje().texto.contains("se guardaron documentos que cambian el resultado"));
  // Both expenses now count: 400 and 30.
  EXPECT_EQ(utilidad(), antes - 430);
  // Nothing has changed since the last refusal, so the same button now makes the entry.
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 11");
}

TEST_F(CierreAnual, lo_que_un_cierre_posterior_ya_repartio_no_se_reparte_otra_vez) {
  Ventana ventana = abrir();
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 11");

  // Answers the question whether to close a month that isn't the last of its fiscal year. The
  // message about the later closing comes after it.
  oficina.elegir("Si");
  ventana.escribir("id_mes", "Noviembre").tecla(Key::Tab).pulsar(ejecutar);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Noviembre de 2024 no es el último mes de su año fiscal."));
  EXPECT_TRUE(oficina.mensaje().texto.contains("\nDiciembre de 2024: asiento 11, \"Asiento de cierre\"\r"));
  // Only the entry of December exists; November got none.
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos_contables WHERE idf_documento = 'CIE'"), 1);

  // If the later closing entry was reversed or annulled, the earlier month can be closed, and the later
  // closing needn't be repeated.
  for (const auto& [mes, quitado] :
       {std::pair("Noviembre", "idf_documento_anulacion = id_documento_contable"),
        {"Octubre", "estado_del_documento = '2'"}}) {
    // The UPDATE has no month in its condition, so in the second round it also annuls the entry
    // that the first round made for November. Otherwise that one would stand in the way of
    // October.
    ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
        QString("UPDATE documentos_contables SET %1 WHERE idf_documento = 'CIE'").arg(quitado)));
    oficina.elegir("Si");
    ventana.escribir("id_mes", mes).tecla(Key::Tab).pulsar(ejecutar);
    EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 9") << mes;
    // Starts with the wrong answer, so the test fails if the function leaves it as it is.
    bool falta = true;
    // The function returns whether reading failed, and gives its answer through `falta`.
    EXPECT_FALSE(leer_si_falta_repetir_el_cierre_anual("2024-12", falta));
    EXPECT_FALSE(falta) << mes;
  }
}

TEST_F(CierreAnual, propone_el_mes_en_que_termina_un_ano_y_pregunta_por_el_que_falta) {
  // Gives the window a second year to choose from. As long as 2024 has open months, its December
  // is still the one proposed.
  write_months(oficina.otra_estacion(), 2025);
  ASSERT_FALSE(oficina.otra_estacion().commit());
  EXPECT_EQ(oficina.abrir<w_cierre_anual>().celda("id_mes"), "Diciembre de 2024");
  // This time all twelve months are closed, so the proposal has to move on to 2025.
  for (int mes = 1; mes <= 12; ++mes) ASSERT_EQ(cerrar_mes("2024-" + string(Value(mes), "00")), 1);

  // Not opened with `abrir`, which would write a month over the one that is to be checked.
  Ventana ventana = oficina.abrir<w_cierre_anual>();
  EXPECT_EQ(ventana.celda("id_mes"), "Diciembre de 2025");
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.escribir("cuenta_reserva_legal", "Capital").tecla(Key::Tab);
  ventana.escribir("id_documento", "Asiento de cierre").tecla(Key::Tab);
  // The result of 2024 is still in its accounts although its months are closed. The user is asked
  // about it and stops here.
  oficina.elegir("No");
  ventana.pulsar(ejecutar);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("El resultado del año anterior no se ha repartido"));

  // Once 2024 has a closing entry, the closing of 2025 no longer asks about 2024. If that entry has left a
  // part of the result, the user is asked when he closes its month.
  write_entry(oficina.otra_estacion(), "CIE", "1", {2024, 12, 31}, {});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The window has stayed open, so it has to look for the entry of 2024 again when the button is
  // pressed.
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 1");
}

// If months are never closed, closing entries decide which year is proposed.
TEST_F(CierreAnual, propone_el_ano_que_sigue_al_ultimo_cierre_cuando_ya_termino) {
  Connection& bd = oficina.otra_estacion();
  // `anterior` is the last year that has ended, with today counted in: on 31 December, tomorrow's
  // year is already the next one, and the year that ends today can be closed.
  const int este = QDate::currentDate().addDays(1).year(), anterior = este - 1;
  // Without these lines no account has a result, so each case decides by itself what there is to
  // close.
  bd.execute("DELETE FROM detalles_de_diario");
  write_months(bd, anterior);
  write_months(bd, este);
  // The entries stay in the books from one case to the next. The second moves 100 from an asset
  // into a cost account, which distributes nothing, so 2024 is still proposed. The third takes
  // that 100 out again against the equity; 2024 is then finished, and the proposal moves to
  // `anterior`. In the last case `anterior` has its own closing too, but the year after it hasn't
  // ended, so the proposal stays.
  const struct {
    QDate cierre;
    std::vector<Line> lineas;
    int propuesto;
  } casos[] = {{{2024, 6, 30}, {}, 2024},  // closes half a year
               {{2024, 12, 31}, {{"501001", 100}, {"101005", -100}}, 2024},
               {{2024, 12, 31}, {{"501001", -100}, {"301002", 100}}, anterior},
               {{anterior, 12, 31}, {}, anterior}};
  int numero = 0;
  for (const auto& [cierre, lineas, propuesto] : casos) {
    // `numero` is raised for each case, so no two entries have the same number.
    write_entry(bd, "CIE", QByteArray::number(++numero).constData(), cierre, lineas);
    ASSERT_FALSE(bd.commit());
    EXPECT_EQ(oficina.abrir<w_cierre_anual>().celda("id_mes"), QString("Diciembre de %1").arg(propuesto))
        << numero;
  }
  // If there is nothing to close, the user isn't told to delete later closing entries.
  Ventana ventana = abrir();
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  // November 2024 lies before closing entries that exist by now. As its accounts are empty, the
  // message about zero balances has to come first.
  ventana.escribir("id_mes", "Noviembre de 2024").tecla(Key::Tab).pulsar(ejecutar);
  EXPECT_TRUE(oficina.mensaje().texto.contains("ya están en cero"));
}

TEST_F(CierreAnual, propone_el_ano_cerrado_que_se_corrige) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM detalles_de_diario");
  write_months(bd, 2025);
  write_entry(bd, "CIE", "1", {2024, 12, 31}, {});
  // Months are written as year and month, so comparing them as text follows the calendar. December
  // itself stays open, and only its closing entry shows that 2024 is done.
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual < '2024-12'");
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(oficina.abrir<w_cierre_anual>().celda("id_mes"), "Diciembre de 2025");
  // A correction in the closed year leaves an expense of 400 that isn't distributed, so the
  // proposal returns from 2025 to 2024.
  write_entry(bd, "PDA", "9999", {2024, 12, 30}, {{"601001", 400}, {"101001", -400}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(oficina.abrir<w_cierre_anual>().celda("id_mes"), "Diciembre de 2024");
}

// Some offices book the cost of each month's sales with a closing type. That closes no year.
TEST_F(CierreAnual, un_asiento_de_cierre_en_enero_no_cierra_ese_ano) {
  Connection& bd = oficina.otra_estacion();
  // Goes from an asset to a cost account and touches no equity, so it can't be the closing of a
  // year, although it has the closing type.
  write_entry(bd, "CIE", "1", {2024, 1, 31}, {{"501001", 100}, {"101005", -100}});
  ASSERT_FALSE(bd.commit());
  // Starts as true, so that only an answer from the function can make it false.
  bool falta = true;
  EXPECT_FALSE(leer_si_falta_repetir_el_cierre_anual("2024-01", falta));
  EXPECT_FALSE(falta);
}

TEST_F(CierreAnual, lo_que_se_repartio_en_enero_no_falta_en_diciembre) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM detalles_de_diario");
  write_months(bd, 2025);
  // An income of 1000 in 2024 which no entry distributes at first.
  write_entry(bd, "PDA", "9999", {2024, 6, 30}, {{"401001", -1000}, {"101001", 1000}});
  ASSERT_FALSE(bd.commit());
  // Starts as false because the first answer has to be true. The second check then needs the
  // function to change it back.
  bool falta = false;
  write_entry(bd, "CIE", "0", {2025, 1, 31}, {{"501001", 100}, {"101005", -100}});  // an inventory adjustment
  ASSERT_FALSE(bd.commit());
  EXPECT_FALSE(leer_si_falta_cerrar_otro_ano("2025-12", falta));
  EXPECT_TRUE(falta);
  // Moves the income of 2024 into the equity, though with a date in 2025. The result of 2024 is
  // thereby distributed, and the closing of 2025 has nothing to ask about.
  write_entry(bd, "CIE", "1", {2025, 1, 31}, {{"401001", 1000}, {"301002", -1000}});
  ASSERT_FALSE(bd.commit());
  EXPECT_FALSE(leer_si_falta_cerrar_otro_ano("2025-12", falta));
  EXPECT_FALSE(falta);
}

TEST_F(CierreAnual, no_ofrece_un_tipo_inactivo) {
  // Makes all types of document inactive, so the list in the window has to be empty, not merely
  // shorter.
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE documentos SET activo = 'N'"));
  Ventana ventana = oficina.abrir<w_cierre_anual>();
  EXPECT_EQ(ventana->findChild<DataWindow*>("dw_2")->child("id_documento").row_count(), 0);
}

TEST_F(CierreAnual, para_repetirlo_se_eliminan_antes_los_de_anos_posteriores) {
  Connection& bd = oficina.otra_estacion();
  // Three years in a row have a closing entry, and 2024 is the one to be closed again. The entries
  // of both later years would have to go first.
  write_months(bd, 2025);
  write_entry(bd, "CIE", "1", {2024, 12, 31}, {});
  write_months(bd, 2026);
  write_entry(bd, "CIE", "2", {2025, 12, 31}, {});
  write_entry(bd, "CIE", "3", {2026, 12, 31}, {});
  ASSERT_FALSE(bd.commit());
  // Leaves December 2024 as the month that the window closes next.
  for (int mes = 1; mes < 12; ++mes) ASSERT_EQ(cerrar_mes("2024-" + string(Value(mes), "00")), 1);
  oficina.elegir("Si").elegir("No");
  oficina.abrir<w_proceso_abrir_cerrar_periodos>().tecla(Key::Enter);
  oficina.pregunta();
  // The warning has to name the closing entries of both later years, not just the nearest one.
  EXPECT_TRUE(oficina.pregunta().texto.contains("\nDiciembre de 2025: asiento "));
  EXPECT_TRUE(oficina.pregunta().texto.contains("\nDiciembre de 2026: asiento "));
}

TEST_F(CierreAnual, sin_utilidad_no_propone_reserva) {
  // The expense is large enough to turn the year into a loss, but it is dated 30 December.
  // November, chosen first, therefore still has a profit and a reserve, and changing the month has
  // to take the proposed reserve back to zero.
  write_entry(conexionbd.of_bd(), "PDA", "9999", QDate(2024, 12, 30),
              {{"601001", 9'000'000}, {"101001", -9'000'000}});
  auto ventana = oficina.abrir<w_cierre_anual>();
  ventana.escribir("id_mes", "Noviembre").tecla(Key::Tab);
  EXPECT_NE(ventana.celda("reserva_legal"), "0.00");
  ventana.escribir("id_mes", "Diciembre").tecla(Key::Tab);
  EXPECT_EQ(ventana.celda("reserva_legal"), "0.00");
}

// If a year is closed several times, each reserve is a percentage of the change in its profit.
TEST_F(CierreAnual, la_reserva_es_de_la_utilidad_de_todo_el_ano) {
  Connection& bd = oficina.otra_estacion();
  // Books an income of `cantidad`, or a loss if it is negative: the sign turns around because
  // income is a credit.
  const auto ganar = [&](const char* numero, int cantidad) {
    write_entry(bd, "PDA", numero, {2025, 12, 30}, {{"401001", -cantidad}, {"101001", cantidad}});
    ASSERT_FALSE(bd.commit());
  };
  bd.execute("DELETE FROM detalles_de_diario");
  write_months(bd, 2025);
  // Income, the tax and the reserve that must be proposed.
  const struct {
    int ganado;
    const char *isr, *reserva;
  } cierres[] = {{-1000, "100", "0.00"}, {1100, "200", "0.00"},  // the tax exceeds the profit
                 {400, "0", "20.00"},    {400, "100", "15.00"},
                 {-300, "0", "-15.00"},  {-1600, "0", "-30.00"}};
  int numero = 0;
  for (const auto& [ganado, isr, reserva] : cierres) {
    ganar(QByteArray::number(++numero).constData(), ganado);
    // A new window for each closing, as the proposal depends on what the earlier ones have stored.
    Ventana ventana = abrir();
    ventana.escribir("id_mes", "Diciembre de 2025").tecla(Key::Tab).escribir("isr", isr).tecla(Key::Tab);
    ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
    // Read before the button is pressed, since the closing distributes the profit on which the
    // proposal rests.
    EXPECT_EQ(ventana.celda("reserva_legal"), reserva) << ganado;
    ventana.pulsar(ejecutar);
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Se ha generado")) << ganado;
  }
}

// The reserve covers all undistributed profit, whichever year has made it.
TEST_F(CierreAnual, la_reserva_es_de_lo_que_reparte) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM detalles_de_diario");
  write_months(bd, 2025);
  // Each reserve is 5% of the profit still undistributed at that point: 1000 gives 50, 1500 gives
  // 75, and the 500 that are left after the user's own entry give 25. The cost of 100 leaves 400,
  // hence 20. Once these are distributed nothing remains, and a new income of 200 gives 10. The
  // cost has the closing type but lowers the profit like any other.
  const struct {
    const char* tipo;
    QDate fecha;
    std::vector<Line> lineas;
    // What the closing proposes for the reserve after this entry and those listed above it.
    const char* reserva;
  } asientos[] = {{"PDA", {2024, 12, 30}, {{"401001", -1000}, {"101001", 1000}}, "50.00"},
                  {"PDA", {2025, 12, 30}, {{"401001", -500}, {"101001", 500}}, "75.00"},
                  // The user closes 2024 with an entry of his own.
                  {"PDA", {2025, 1, 5}, {{"401001", 1000}, {"301002", -1000}}, "25.00"},
                  {"CIE", {2025, 12, 31}, {{"501001", 100}, {"101005", -100}}, "20.00"},
                  {"CIE", {2025, 12, 31}, {{"401001", 500}, {"501001", -100}, {"301002", -400}}, "0.00"},
                  {"PDA", {2025, 12, 30}, {{"401001", -200}, {"101001", 200}}, "10.00"}};
  for (const auto& [tipo, fecha, lineas, reserva] : asientos) {
    // The expected reserve also serves as the number of the entry, since it differs in each case.
    write_entry(bd, tipo, reserva, fecha, lineas);
    ASSERT_FALSE(bd.commit());
    Ventana ventana = oficina.abrir<w_cierre_anual>();
    EXPECT_EQ(ventana.escribir("id_mes", "Diciembre de 2025").tecla(Key::Tab).celda("reserva_legal"),
              reserva);
  }
}

TEST_F(CierreAnual, la_reserva_no_cuenta_el_ano_anterior_que_se_cerro_en_enero) {
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2025);
  // The previous year is distributed in January 2025, so that entry has accounts of results in the
  // books of 2025. Counting it as part of this year would go wrong in both cases: the profit of
  // 500 alone gives 25, and the loss of 300 gives none, whatever the year before has brought.
  const struct {
    int anterior, este;
    const char* reserva;
  } casos[] = {{-1000, 500, "25.00"}, {1000, -300, "0.00"}};
  for (const auto& [anterior, este, reserva] : casos) {
    // Each case starts without entries, so the numbers can be used again.
    bd.execute("DELETE FROM documentos_contables");
    write_entry(bd, "PDA", "1", {2024, 12, 30}, {{"401001", -anterior}, {"101001", anterior}});
    // Reverses the income of the year before against the equity, with the closing type and a date
    // in the new year.
    write_entry(bd, "CIE", "1", {2025, 1, 2}, {{"401001", anterior}, {"301002", -anterior}});
    write_entry(bd, "PDA", "2", {2025, 12, 30}, {{"401001", -este}, {"101001", este}});
    ASSERT_FALSE(bd.commit());
    Ventana ventana = oficina.abrir<w_cierre_anual>();
    ventana.escribir("id_mes", "Diciembre de 2025").tecla(Key::Tab);
    EXPECT_EQ(ventana.celda("reserva_legal"), reserva);
  }
}

TEST_F(CierreAnual, reparte_lo_que_un_titulo_de_otro_tipo_tiene) {
  Connection& bd = oficina.otra_estacion();
  // Gives the heading account 601000 the type of the income account 401001, so it differs from the
  // type of the expenses. `execute` returns the number of rows changed, and exactly one account
  // may be affected.
  ASSERT_EQ(bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = (SELECT idf_tipo_de_cuenta FROM "
                       "cuentas_contables WHERE cuenta = '401001') WHERE cuenta = '601000'"),
            1);
  // Books an amount on the heading itself. The closing has to empty it too, or a part of the
  // result would remain.
  write_entry(bd, "PDA", "9999", {2024, 12, 30}, {{"601000", 400}, {"101001", -400}});
  ASSERT_FALSE(bd.commit());
  Ventana ventana = abrir();
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  ventana.pulsar(ejecutar);
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 11");
}

TEST_F(CierreAnual, sin_resultados_no_guarda_nada_y_un_mes_que_no_ha_terminado_se_pregunta) {
  Connection& bd = oficina.otra_estacion();
  // The next year, whose December can't have ended on any day on which the test runs.
  const int ano = QDate::currentDate().year() + 1;
  bd.execute("DELETE FROM detalles_de_diario");
  // Comes before the months of `ano` are written, so that those are the only open ones and the
  // window proposes their December.
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N'");
  write_months(bd, ano);
  ASSERT_FALSE(bd.commit());
  // Fills in a new window and starts the closing. It does without `abrir`, which would choose a
  // month and enter a tax, and with a tax there would be something to book.
  const auto cerrar = [&] {
    Ventana ventana = oficina.abrir<w_cierre_anual>();
    EXPECT_EQ(ventana.celda("id_mes"), QString("Diciembre de %1").arg(ano));
    ventana.escribir("cuenta_reserva_legal", "Capital").tecla(Key::Tab);
    ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
    ventana.escribir("id_documento", "Asiento de cierre").tecla(Key::Tab).pulsar(ejecutar);
  };
  // The accounts are empty, and that is told without first asking about the month that hasn't
  // ended: no answer has been prepared here.
  cerrar();
  EXPECT_TRUE(oficina.mensaje().texto.contains("ya están en cero"));

  // Now there is a profit of 100 to distribute, so the date of the month matters and the question
  // comes.
  write_entry(bd, "PDA", "1", {ano, 1, 2}, {{"401001", -100}, {"101001", 100}});
  ASSERT_FALSE(bd.commit());
  oficina.elegir("No");
  cerrar();
  EXPECT_TRUE(oficina.pregunta().texto.contains(QString("termina hasta el 31/12/%1.").arg(ano)));
  // The answer "No" leaves the books without a closing entry.
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos_contables WHERE idf_documento = 'CIE'"), 0);
}

TEST_F(CierreAnual, se_guarda_entero_o_no_se_guarda) {
  Ventana ventana = abrir();
  ventana.escribir("cuenta_utilidad_x_distribuir", "Utilidades de años anteriores").tecla(Key::Tab);
  // Adds up the entries, their lines and the counters of the months, so that a trace left in one
  // of these tables changes the sum. The counters matter because a number used up by a failed save
  // would leave a gap.
  const auto guardado = [&] {
    return oficina.filas("documentos_contables") + oficina.filas("detalles_de_diario") +
           int(oficina.valor("SELECT COALESCE(SUM(sq_doctos_en_periodo), 0) FROM periodos_mensuales"));
  };
  const int antes = guardado();
  // Makes the first statement fail, then the second, and so on, until `paso` is larger than the
  // number of statements in a closing. That round is the first without a failure, and it ends the
  // loop.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    // The same window is used for all attempts, so after each failure it also has to be fit for
    // another one.
    ventana.pulsar(ejecutar);
    fallo = falla.has_failed();
    EXPECT_EQ(oficina.mensaje().texto,
              fallo ? "El disco está lleno." : "Se ha generado el asiento contable 11")
        << paso;
    // The sum is the same as before exactly if a statement failed. This covers both halves of the
    // rule: a failed closing leaves nothing behind, and the last one does store its entry.
    EXPECT_EQ(guardado() == antes, fallo) << paso;
    // After a failed save, a second message says that no entry was made. The test skips this message.
    while (!oficina.mensaje().texto.isEmpty()) continue;
  }
}
