// The window in which the user marks the documents that the bank statement contains.
#include <thread>

#include "app/conexiones.h"
#include "app/opciones.h"
#include "catalogs/documents/w_reconciliacion.h"
#include "common/periodos.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// Three cheques, the first of a closed month. The list begins with the newest.
class Reconciliacion : public testing::Test {
 protected:
  // Marks cheques with the month of the bank statement that contains them, and checks the stored
  // marks, the month proposed and what happens when others change the same documents. This
  // constructor writes the bank account, the document type and the cheques through the second
  // connection; the call of escribir at its end commits them all. marcas lists the marks by cheque
  // number, while the window shows the newest first, so row 1 is cheque 3 and row 3 is cheque 1.
  // Type and month are chosen through queued answers, which must be ready before the window opens.
  Reconciliacion() {
    Connection& bd = oficina.otra_estacion();
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"cuentabancaria", "Monetarios"}});
    insert(bd, "documentos",
           {{"id_documento", "CHE"},
            {"idf_empresa", "0000000001"},
            {"abreviatura", "CHE"},
            {"nombre", "Cheques"},
            {"activo", "S"},
            {"idf_cuentabancaria", "B"},
            {"idf_cuenta_contable_isr_credito", "201003"},
            {"signo_isr_credito", -1}});
    const std::vector<Line> lineas{{"601001", 100}, {"101002", -100}};
    write_entry(bd, "CHE", "1", QDate(2024, 1, 20), lineas);
    write_entry(bd, "CHE", "2", QDate(2024, 2, 20), lineas, {{"estado_del_documento", "3"}});
    // The sign of -1 on the type takes the withheld tax off the value, so this cheque of 100 is
    // listed as 100 - 5 = 95.00.
    write_entry(bd, "CHE", "3", QDate(2024, 2, 20), lineas, {{"retencion_isr", 5}});
    escribir("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = '2024-01'");
  }
  // ASSERT_FALSE returns from the function in which it stands, so it needs one that returns void
  // and cannot be used in the constructor directly. A failure ends escribir, but not the test that
  // called it.
  void escribir(const char* sql) {
    const Fault fallo = oficina.otra_estacion().execute_and_commit(sql);
    ASSERT_FALSE(fallo) << fallo.text().text().toStdString();
  }
  // Returns the months in which cheques 1, 2 and 3 are marked as reconciled.
  QString marcas() {
    // LIST leaves out nulls. Without the "-" for an unmarked cheque, the text would not tell which
    // cheque a month belongs to.
    return oficina
        .valor(
            "SELECT LIST(COALESCE(m, '-'), ' ') FROM (SELECT idf_periodo_conciliacion m "
            "FROM documentos_contables WHERE idf_documento = 'CHE' ORDER BY numero)")
        .text();
  }

  // Opens the window, types the month of the statement into the list of months, and returns the title.
  QString titulo_al_teclear(const char* mes) {
    f_seguir_en_el_mes("Conciliaciones", gs_id_empresa, "");  // other tests have chosen months
    // The function is queued because opening the window does not return until the dialog has been
    // answered. It runs while the dialog is open.
    oficina.elegir("Cheques").en_el_dialogo([=](Ventana& meses) { meses.teclear(mes).tecla(Key::Enter); });
    return oficina.abrir<w_reconciliacion>().titulo();
  }

  Oficina oficina;
};

}  // namespace

TEST_F(Reconciliacion, marca_con_el_asterisco_y_con_doble_clic) {
  // Cheques of an inactive type are still listed.
  escribir("UPDATE documentos SET activo = 'N' WHERE id_documento = 'CHE'");
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  EXPECT_EQ(ventana.titulo(), "Marcando documentos Cheques como conciliados el periodo Marzo de 2024");
  EXPECT_EQ(ventana.celda("numero", 1), "3");
  EXPECT_EQ(ventana.celda("valor", 1), "95.00") << "what the bank paid";
  // The asterisk marks row 1 and the double click row 3, which are cheques 3 and 1. January being
  // closed does not prevent marking cheque 1, since the mark is of March.
  ventana.teclear("x").tecla(Key::Multiply).doble_clic("librado", 3).tecla(Key::F4).tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El asterisco (*) marca el documento y el botón \"Quitar\" borra la marca.");
  EXPECT_EQ(marcas(), "2024-03 - 2024-03");

  // If the document is already marked, a message tells how to remove the mark, and the cursor moves on.
  ventana.doble_clic("numero", 3).tecla(Key::Multiply);
  EXPECT_EQ(oficina.mensaje(), "Para quitar el periodo de conciliación debe oprimir el botón respectivo");
  ventana.tecla(Key::Up).tecla(Key::Multiply);
  EXPECT_EQ(ventana.celda("mes_nombre", 2), "Marzo de 2024");

  // "No" keeps the mark of row 3, which is cheque 1, and "Si" removes that of row 1, cheque 3.
  // Cheque 2 was marked just before, so cheques 1 and 2 remain marked.
  oficina.elegir("No").elegir("Si");
  ventana.clic("b_quitar", 3).clic("b_quitar", 1).tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.endsWith(
      "\r\n\r\nCheques 3 del 20/02/2024, 95.00\r\nConciliado en Marzo de 2024"));
  EXPECT_EQ(marcas(), "2024-03 2024-03 -");
}

// On February 26, the user marks the cheques of January's statement, and on March 1 its deposits. Later in
// March, the bank sends the statement of February.
TEST_F(Reconciliacion, propone_el_mismo_mes_durante_una_semana_y_despues_el_ultimo_que_termino) {
  const QDate hoy = QDate::currentDate();
  // Stores January 2024 as the month last used, so many days ago, and accepts with Enter whatever
  // month the dialog then proposes. The title ends with that month, after "periodo ". Seven days
  // is the last age at which the stored month is still proposed.
  const auto propuesto = [&](int hace_dias) {
    f_winreg_setstring_v2("Conciliaciones\\" + gs_perfil, "0000000001",
                          "2024-01;" + hoy.addDays(-hace_dias).toString("dd/MM/yyyy"));
    oficina.elegir("Cheques").en_el_dialogo([](Ventana& meses) { meses.tecla(Key::Enter); });
    return oficina.abrir<w_reconciliacion>().titulo().section("periodo ", 1);
  };
  EXPECT_EQ(propuesto(7), "Enero de 2024");
  EXPECT_EQ(propuesto(8), "Febrero de 2024") << "the latest month with documents";

  Connection& bd = oficina.otra_estacion();
  write_closing_month(bd);
  // The entry is dated December 31 but belongs to the closing month 2024-13. That is now the
  // latest month with documents, yet the proposal must be December.
  write_entry(bd, "CHE", "5", {2024, 12, 31}, {}, {{"idf_periodo_mensual", "2024-13"}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(propuesto(8), "Diciembre de 2024") << "no bank statement is of the closing month";

  // There are documents of this month, but no bank statement yet.
  for (const int ano : {hoy.year() - 1, hoy.year()}) write_months(bd, ano);
  write_entry(bd, "CHE", "4", hoy, {});
  ASSERT_FALSE(bd.commit());
  // In January the previous month lies in another year, which is why the months of both years are
  // written. On January 15, 2025, for example, this gives December 1, 2024, and the month
  // "2024-12".
  const QDate pasado = QDate(hoy.year(), hoy.month(), 1).addMonths(-1);
  EXPECT_EQ(propuesto(8), f_nombre_periodo_mensual(pasado.toString("yyyy-MM")).text());
}

TEST_F(Reconciliacion, un_mes_sin_su_ano_sigue_al_ultimo_en_que_se_marcaron_documentos_del_tipo) {
  write_months(oficina.otra_estacion(), 2025);
  escribir("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-02' WHERE numero = '1'");
  // A mistake
  escribir("UPDATE documentos_contables SET idf_periodo_conciliacion = '2025-02' WHERE numero = '2'");
  // Cheque 2 is of February 2024 but marked a year later. Following that mark would lead to March
  // 2025, so the one of cheque 1 has to decide.
  EXPECT_TRUE(titulo_al_teclear("marzo").endsWith("Marzo de 2024"));
}

TEST_F(Reconciliacion, un_mes_sin_su_ano_esta_cerca_del_primer_documento_sin_marca) {
  for (const int ano : {2023, 2025, 2026}) write_months(oficina.otra_estacion(), ano);
  write_entry(oficina.otra_estacion(), "CHE", "4", QDate(2025, 4, 10), {});
  write_entry(oficina.otra_estacion(), "CHE", "8", QDate(2023, 7, 10), {});  // nobody has cashed it
  // These three cheques also stay unmarked, but their state or the document that annuls them must
  // keep them from counting. If they did count, the month would be one of 2024.
  for (const auto& [numero, campo] : {std::pair{"5", Field{"estado_del_documento", "2"}},
                                      {"6", {"estado_del_documento", "3"}},
                                      {"7", {"idf_documento_anulacion", "CHE-6"}}})
    write_entry(oficina.otra_estacion(), "CHE", numero, QDate(2024, 1, 10), {}, {campo});
  escribir("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-02' WHERE numero < '4'");
  // Cheque 4 of April 10, 2025 sets the year. March 2025 lies just before it, so looking only
  // forward would wrongly give March 2026.
  for (const char* mes : {"Marzo", "Abril"})
    EXPECT_TRUE(titulo_al_teclear(mes).endsWith(QString(mes) + " de 2025"));
}

TEST_F(Reconciliacion, la_ultima_marca_de_un_tipo_inactivo_se_puede_corregir) {
  escribir("UPDATE documentos SET activo = 'N' WHERE id_documento = 'CHE'");
  escribir("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-02'");
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  EXPECT_EQ(ventana.filas(), 3);
  ventana.cerrar();
  // With February closed, its marks can no longer be corrected. Nothing is left to list for an
  // inactive type, so the window does not open.
  escribir("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = '2024-02'");
  EXPECT_FALSE(oficina.abrir<w_reconciliacion>().abierta());
  oficina.mensaje();
}

TEST_F(Reconciliacion, dice_que_falta_cuando_ningun_tipo_es_de_un_banco) {
  escribir("UPDATE documentos SET idf_cuentabancaria = NULL");
  EXPECT_FALSE(oficina.abrir<w_reconciliacion>().abierta());
  EXPECT_EQ(
      oficina.mensaje(),
      "Ningún tipo de documento tiene cuenta bancaria. Se elige en Configuración > Tipos de documentos.");
}

TEST_F(Reconciliacion, en_otra_empresa_no_queda_la_lista_de_la_anterior) {
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  oficina.elegir_empresa("OTRA");
  // The new company has no document type with a bank account, so there is no list to show. The
  // window must close, or the cheques of the former company would remain open to marking.
  open_window("w_reconciliacion");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Ningún tipo de documento tiene cuenta bancaria."));
  EXPECT_FALSE(ventana.abierta());
}

TEST_F(Reconciliacion, la_lista_que_empieza_con_marcados_tambien_se_marca_con_el_teclado) {
  escribir("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-02' WHERE numero = '3'");
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  // Row 1 is already marked, so the asterisk only brings a message. The keyboard must still work
  // from there: Down leads to cheque 2, which can be marked.
  ventana.tecla(Key::Multiply);
  EXPECT_EQ(oficina.mensaje().titulo, "Alerta");
  ventana.tecla(Key::Down).tecla(Key::Multiply).tecla(Key::F11);
  EXPECT_EQ(marcas(), "- 2024-03 2024-02");
}

TEST_F(Reconciliacion, no_pisa_ni_marca_lo_que_otra_estacion_cambio_mientras_tanto) {
  write_entry(oficina.otra_estacion(), "CHE", "4", QDate(2024, 1, 10), {{"601001", 70}, {"101002", -70}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  // The rows are cheques 3, 2, 1 and 4, by descending date. Three of them are then changed
  // elsewhere, one marked, one deleted and one given a new value, so only the mark of cheque 3 may
  // be stored.
  for (int fila : {1, 2, 3, 4}) ventana.doble_clic("numero", fila);
  escribir("UPDATE documentos_contables SET idf_periodo_conciliacion = '2024-02' WHERE numero = '1'");
  escribir("DELETE FROM documentos_contables WHERE numero = '2'");
  escribir("UPDATE documentos_contables SET valor = 700 WHERE numero = '4'");
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "Otra estación de trabajo cambió o eliminó mientras tanto 3 documentos, que no se salvaron. Los "
            "demás se salvaron.\r\n\r\nCheques 2 del 20/02/2024, 100.00\r\nCheques 1 del 20/01/2024, "
            "100.00\r\nCheques 4 del 10/01/2024, 70.00\r\n\r\nLa lista se leyó de nuevo.");
  EXPECT_EQ(marcas(), "2024-02 2024-03 -");
  EXPECT_EQ(ventana.celda("mes_nombre", 2), "Febrero de 2024");
  // The message names cheque 4 with the 70.00 the user saw, while the list, read again, has the
  // new 700.00. No marks are pending now, so the window closes without asking.
  EXPECT_EQ(ventana.celda("valor", 3), "700.00");
  ventana.cerrar();
  EXPECT_FALSE(ventana.abierta());
}

// Events of the window of documents tell open lists what has changed.
TEST_F(Reconciliacion, muestra_lo_que_se_corrige_mientras_tanto_y_conserva_las_marcas) {
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  ventana.doble_clic("numero", 1).doble_clic("numero", 3);
  const auto avisar = [&](const char* evento, const char* numero) {
    trigger(*ventana.operator->(), evento,
            Text(oficina.valor(
                "SELECT id_documento_contable FROM documentos_contables WHERE numero = :numero", numero)));
  };
  escribir("UPDATE documentos_contables SET valor = 250 WHERE numero = '1'");
  avisar("ue_cambiado", "1");
  EXPECT_EQ(ventana.celda("valor", 3), "250.00");
  write_entry(oficina.otra_estacion(), "CHE", "4", QDate(2024, 1, 31), {{"601001", 70}, {"101002", -70}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  avisar("ue_cambiado", "4");
  // January 31 lies between February 20 and January 20, so cheque 4 goes in after cheques 3 and 2
  // and before cheque 1.
  EXPECT_EQ(ventana.celda("numero", 3), "4") << "at its place";
  // The ID has to be read before the deletion, because afterwards no row is left to look it up in.
  const Text segundo =
      oficina.valor("SELECT id_documento_contable FROM documentos_contables WHERE numero = '2'");
  escribir("DELETE FROM documentos_contables WHERE numero = '2'");
  trigger(*ventana.operator->(), "ue_eliminado", segundo);
  ASSERT_EQ(ventana.filas(), 3);
  // Changes of names or of many documents are shown when the window is activated.
  escribir("UPDATE documentos_contables SET librado = 'El Roble'");
  trigger(*ventana.operator->(), "ue_documentos_cambiados");
  ventana->on_activate();
  esperar();
  EXPECT_EQ(ventana.celda("librado", 3), "El Roble");
  ventana.tecla(Key::F11);
  // The value of cheque 1 was changed elsewhere, but the list was told of it, so its mark is saved
  // without complaint. The last "-" belongs to cheque 4, since cheque 2 is gone.
  EXPECT_EQ(marcas(), "2024-03 2024-03 -");
}

TEST_F(Reconciliacion, se_guarda_entera_o_espera) {
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  ventana.doble_clic("numero", 1).doble_clic("numero", 3);
  // Each pass makes a later statement of the save fail, until a pass in which none fails. If
  // saving took three statements, passes 1 to 3 would fail and pass 4 would succeed. fallo starts
  // at 1 only to enter the loop.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    ventana.tecla(Key::F11);
    fallo = falla.has_failed();
    EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << paso;
    EXPECT_EQ(marcas(), fallo ? "- - -" : "2024-03 - 2024-03") << paso;
    // After a failure the marks must still be in the window, since the next pass presses F11
    // without marking anything again.
    EXPECT_EQ(ventana.celda("mes_nombre", 3), "Marzo de 2024") << paso;
  }
}

TEST_F(Reconciliacion, el_mes_sigue_siendo_el_que_se_eligio) {
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  ventana.doble_clic("numero", 1);
  // The user opens the list of months with the button, then with the menu, and leaves it with Esc.
  const auto desistir = [](Ventana& lista) { lista.tecla(Key::Esc); };
  oficina.elegir("Cheques").en_el_dialogo(desistir);
  ventana.pulsar("Recuperar");
  oficina.en_el_dialogo(desistir);
  open_window("w_reconciliacion");
  // Leaving the dialogs must change neither the month nor the marks already made. The double click
  // still uses March, and cheque 3, marked before them, is saved too.
  ventana.doble_clic("numero", 2).tecla(Key::F11);
  EXPECT_EQ(marcas(), "- 2024-03 2024-03");

  for (const bool es_otra_ventana : {false, true}) {
    oficina.elegir("Cheques").en_el_dialogo([](Ventana& meses) { meses.tecla(Key::Enter); });
    if (es_otra_ventana)
      ventana = oficina.abrir<w_reconciliacion>();
    else
      ventana.pulsar("Recuperar");
    EXPECT_TRUE(ventana.titulo().endsWith("Marzo de 2024")) << es_otra_ventana;
  }
}

TEST_F(Reconciliacion, las_marcas_no_se_pierden_al_pasar_al_tipo_siguiente) {
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Marzo de 2024");
  // "Cancelar" stores nothing and stays in March. "Si" stores the mark of cheque 3 and goes on to
  // April. "No" drops the new mark of cheque 2 and keeps what was stored before.
  const struct {
    const char *respuesta, *marcas;
  } casos[] = {{"Cancelar", "- - -"}, {"Si", "- - 2024-03"}, {"No", "- - 2024-03"}};
  for (const auto& [respuesta, marcas] : casos) {
    // Only the first letter of the answer is compared. For "No" a row still without a mark is
    // needed, so that there is something to discard.
    ventana.doble_clic("numero", *respuesta == 'N' ? 2 : 1);
    oficina.elegir("Cheques").elegir("Abril de 2024").elegir(respuesta);
    ventana.pulsar("Recuperar");
    // The variable from the table hides the method of the same name, so the method has to be
    // called through this.
    EXPECT_EQ(this->marcas(), marcas) << respuesta;
    EXPECT_EQ(ventana.titulo().endsWith("Marzo de 2024"), *respuesta == 'C') << respuesta;
    EXPECT_EQ(ventana.celda("mes_nombre", 1), "Marzo de 2024") << respuesta;
  }
  EXPECT_EQ(ventana.celda("mes_nombre", 2), "");
}

// Whoever closes January and February locks them in this order. If this window held February while it waits
// for January, the two would wait for each other.
TEST_F(Reconciliacion, espera_los_meses_por_su_fecha) {
  auto ventana = oficina.abrir<w_reconciliacion>("Cheques", "Enero de 2024");
  ventana.tecla(Key::Multiply);  // cheque 3, of February
  Connection& otra = oficina.otra_estacion();
  const auto bloquear = [&](const char* mes) {
    return otra.select("SELECT 1 FROM periodos_mensuales WHERE id_periodo_mensual = :mes WITH LOCK", mes)
               .value_or(0) == 1;
  };
  // January must be locked before the thread starts and before F11, so that the save has to wait
  // for it.
  EXPECT_TRUE(bloquear("2024-01"));
  // The pause gives F11 time to reach its wait for January. Locking February then succeeds only if
  // the save does not hold it yet, and the rollback releases both months so that the save can go
  // on.
  std::thread cierre([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_TRUE(bloquear("2024-02"));
    otra.rollback();
  });
  ventana.tecla(Key::F11);
  // The thread uses the second connection, so it has to finish before the marks are read.
  // Destroying a std::thread that was not joined would also end the program.
  cierre.join();
  EXPECT_EQ(marcas(), "- - 2024-01");
}
