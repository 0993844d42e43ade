// What the program repairs in the database at its start, and what it leaves as it is.
#include <thread>

#include "app/conexiones.h"
#include "app/contrasenas.h"
#include "app/globales.h"
#include "common/tablas.h"
#include "periods/cierre_mensual.h"
#include "runtime/files/settings.h"
#include "runtime/values/functions.h"
#include "start/basededatos.h"
#include "start/columnas.h"
#include "start/ingreso.h"
#include "start/instalacion.h"
#include "tests/database/server.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// A start without a profile file opens the program's own database.
void arrancar() {
  EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
  // Saves what the test has changed through this connection before the start connects, so that the
  // start finds it in the database.
  conexionbd.of_bd().commit();
  EXPECT_EQ(f_basededatos_conectar(), 1);
}

}  // namespace

// With only the user's name in the settings, the start must choose the default profile by itself.
// The three globals show which profile, database type and site it has chosen.
TEST(Arranque, la_base_de_datos_propia_sin_preguntar) {
  Oficina oficina;
  arrancar();
  EXPECT_EQ(gs_perfil.text(), "PerfilDefault");
  EXPECT_EQ(gs_dbvendor.text(), "QUARTZEN");
  EXPECT_EQ(gs_sitio_remoto.text(), "1");
}

TEST(Arranque, pone_lo_que_falta) {
  Oficina oficina;
  for (const char* tabla : {"parametros", "tipos_de_cuenta", "usuarios"})
    conexionbd.of_bd().execute(QString("DELETE FROM ") + tabla);
  // This column is emptied rather than its rows deleted: the start must also fill gaps in rows
  // that exist.
  conexionbd.of_bd().execute("UPDATE documentos SET solo_cierre_y_apertura = NULL");
  EXPECT_FALSE(set_installation_value("ContrasenaInicialAdmin", "primera"));
  arrancar();

  // The row is read as one text: id 1, site 1, and a last key of nine letters A, from which new
  // keys go on.
  EXPECT_EQ(oficina.valor("SELECT id || sitio_remoto || ultima_llave FROM parametros").text(), "11AAAAAAAAA");
  EXPECT_EQ(oficina.filas("documentos WHERE solo_cierre_y_apertura IS NULL"), 0);
  // Each item joins a type's four digits, its classification and its sign: "00012-1" is type 0001,
  // classification 2, sign -1, and "000211" is type 0002, classification 1, sign 1. The inner
  // query sorts the rows, because LIST has no order of its own.
  EXPECT_EQ(oficina
                .valor("SELECT LIST(id_tipo_de_cuenta || clasificacion || signo, ' ') FROM "
                       "(SELECT * FROM tipos_de_cuenta ORDER BY id_tipo_de_cuenta)")
                .text(),
            "00012-1 000211 00032-1 000411 000551 00063-1 00073-1 00083-1 000961 001011 00114-1 001211 "
            "00132-1 001411 001511 00162-1 00172-1 00183-1");
  EXPECT_EQ(oficina.valor("SELECT nombre FROM tipos_de_cuenta WHERE id_tipo_de_cuenta = '0006'").text(),
            "Utilidades del período");
  // Compares through the program's own check, which takes the stored form, the typed password and
  // the user, because the column doesn't hold the password as it was typed.
  EXPECT_TRUE(es_la_contrasena(oficina.valor("SELECT password FROM usuarios WHERE id_usuario = 'admin'"),
                               "primera", "admin"));
}

TEST(Arranque, un_usuario_que_ya_existe_se_queda_como_esta) {
  Oficina oficina;
  EXPECT_FALSE(f_crear_usuario("Ana", contrasena_para_guardar("clave"), "Ana López"));
  // The names differ only in case, so this is the same user. The call reports no error, yet it
  // must change neither his name nor his password, as the next two checks show.
  EXPECT_FALSE(f_crear_usuario("ana", contrasena_para_guardar("otra"), "Otra"));
  EXPECT_EQ(oficina.valor("SELECT nombre FROM usuarios WHERE id_usuario = 'ana'"), "Ana López");
  EXPECT_TRUE(f_validar_usuario_password("ANA", "clave"));
}

// Totals leave out an account without a level, and a document without a state looks annulled.
TEST(Arranque, completa_lo_que_archivos_viejos_dejan_vacio) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  const auto cuentas = [&] {
    return oficina.valor(
        "SELECT LIST(cuenta || uso_de_la_cuenta || nivel_de_la_cuenta) FROM cuentas_contables");
  };
  // The accounts as they are before the damage. The start has to work out the same use and level
  // for each from what is left, so the two lists must be equal.
  const Value antes = cuentas();
  // A journal line that belongs to no document. The start removes it; the two entries below have
  // no lines, so the journal must be empty afterwards.
  insert(bd, "detalles_de_diario", {{"id_detalle_de_diario", "suelta"}, {"idf_cuenta_contable", "101001"}});
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {}, {{"estado_del_documento", null}});
  write_entry(bd, "FAC", "2", QDate(2024, 5, 3), {}, {{"estado_del_documento", "2"}});
  // The count proves that the update has emptied some accounts. If it matched none, the comparison
  // with the earlier list would succeed without any repair.
  EXPECT_GT(bd.execute("UPDATE cuentas_contables SET nivel_de_la_cuenta = NULL, uso_de_la_cuenta = NULL "
                       "WHERE cuenta < '301000'"),
            0);
  arrancar();

  EXPECT_EQ(cuentas(), antes);
  // Number and state are joined: document 1 had no state and gets 1, and document 2 keeps its 2.
  EXPECT_EQ(oficina.valor("SELECT LIST(numero || estado_del_documento) FROM documentos_contables"), "11,22");
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 0);
}

// The journal would leave out an entry without a type, and no archive of its company could be imported.
TEST(Arranque, un_asiento_sin_tipo_recibe_uno) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {{"101001", 5}, {"401001", -5}}, {{"idf_documento", null}});
  write_entry(bd, "FAC", "2", QDate(2024, 5, 3), {});
  arrancar();
  // The second start finds the data already repaired and must leave the result as it is.
  arrancar();
  // "1S/T0000000001" is document 1 with a type abbreviated S/T in company 0000000001. Document 2
  // had a type and keeps FAC.
  EXPECT_EQ(oficina.valor("SELECT LIST(numero || abreviatura || idf_empresa) FROM documentos_contables "
                          "JOIN documentos ON id_documento = idf_documento"),
            "1S/T0000000001,2FAC0000000001");
}

// Older versions left another company's bank account in the types that they copied.
TEST(Arranque, un_tipo_copiado_cambia_el_banco_de_la_otra_empresa_por_el_suyo) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  insert(bd, "empresas", {{"id_empresa", "2"}});
  // Both bank accounts use the ledger account 101002, but only "propio" belongs to the company
  // whose types are repaired.
  for (const auto& [banco, empresa] : {std::pair{"propio", "0000000001"}, {"ajeno", "2"}})
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", banco}, {"idf_empresa", empresa}, {"idf_cuenta_contable", "101002"}});
  // FAC already has a bank account of its company and keeps it, although the ledger accounts
  // differ. COM has a foreign one, but its ledger account 101002 leads to "propio", which replaces
  // it. PDA and CIE have the ledger account 101003, for which the company has no bank account, so
  // theirs is cleared.
  for (const auto& [tipo, banco, cuenta] : {std::tuple{"FAC", "propio", "101003"},
                                            {"COM", "ajeno", "101002"},
                                            {"PDA", "ajeno", "101003"},
                                            {"CIE", "de una empresa eliminada", "101003"}})
    bd.execute(
        "UPDATE documentos SET idf_cuentabancaria = :banco, idf_cuenta_contable_docto = :cuenta "
        "WHERE id_documento = :tipo",
        banco, cuenta, tipo);
  arrancar();
  // Joining a text with NULL gives NULL, and LIST skips it. PDA and CIE are therefore missing from
  // the result once their bank account is cleared.
  EXPECT_EQ(oficina.valor("SELECT LIST(id_documento || idf_cuentabancaria) FROM "
                          "(SELECT * FROM documentos ORDER BY id_documento)"),
            "COMpropio,FACpropio");
}

// If the start didn't number years and months, every balance would be 0.
TEST(Arranque, numera_los_anos_y_los_meses_por_sus_fechas) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  bd.execute("UPDATE empresas SET mes_fiscal_inicial = 7, sq_anos_fiscales = 9");
  bd.execute("DELETE FROM periodos_mensuales");
  bd.execute("DELETE FROM periodos_anuales");
  // The years are inserted out of order. One has its right place, one has none and one has an
  // empty text. 2006 also lacks its legal year, so its place must come from something else, such
  // as its name.
  for (const auto& [ano, lugar] : {std::pair{2005, Value("0002")}, {2006, null}, {2004, Value("")}})
    insert(bd, "periodos_anuales",
           {{"id_periodo_anual", Text(ano)},
            {"idf_empresa", "0000000001"},
            {"nombre_corto", Text(ano)},
            {"ano_fiscal_legal", ano == 2006 ? null : Value(ano)},
            {"ano", lugar}});
  // The fiscal year begins in July, so July is month 1, December 6 and June 12. The last day of
  // the fiscal year, June 30, is month 13, which keeps it apart from the June that begins on the
  // 1st.
  for (const auto& [id, mes] : {std::pair{"a", QDate(2004, 7, 1)},
                                {"b", QDate(2004, 12, 1)},
                                {"c", QDate(2005, 6, 1)},
                                {"d", QDate(2005, 6, 30)}})
    insert(bd, "periodos_mensuales",
           {{"id_periodo_mensual", id}, {"idf_periodo_anual", "2004"}, {"mes", mes}});
  // The first round starts with places that are missing. The second starts with two years that
  // share place 0001, which the update at the end of the first round has caused. Both must end
  // with the same numbers.
  for (const char* antes : {"sin lugar", "con el mismo"}) {
    arrancar();
    EXPECT_EQ(oficina.valor("SELECT LIST(id_periodo_anual || '=' || ano) FROM "
                            "(SELECT * FROM periodos_anuales ORDER BY ano)"),
              "2004=0001,2005=0002,2006=0003")
        << antes;
    bd.execute("UPDATE periodos_anuales SET ano = '0001' WHERE id_periodo_anual = '2006'");
    bd.commit();
  }
  EXPECT_EQ(oficina.valor("SELECT LIST(id_periodo_mensual || correlativo) FROM "
                          "(SELECT * FROM periodos_mensuales ORDER BY mes)"),
            "a1,b6,c12,d13");
}

// Reports print the dates of months, which old archives may lack.
TEST(Arranque, pone_las_fechas_que_faltan_a_los_meses) {
  // Each case gives the company's first month, the legal year and the month's number, then the
  // date that the start must find. With July as first month, number 2 is August 2024, number 7 is
  // already January 2025, and number 13 is the last day of the fiscal year, June 30, 2025. Without
  // a first month the year begins in January. An empty date means that the month must stay without
  // one.
  const struct {
    Value primer_mes, ano, numero;
    const char* fecha;
  } casos[] = {
      {null, 2024, 2, "2024-02-01"}, {1, null, 13, "2024-12-31"},  // the year has its number only in its name
      {7, 2024, 2, "2024-08-01"},    {7, 2024, 7, "2025-01-01"},
      {7, 2024, 13, "2025-06-30"},   {1, 2024, 5, ""},  // another month has this date
      {1, 2024, null, ""},           {1, 0, 2, ""}};
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  // Keeps the month under test and month 5, whose date collides in one of the cases. The other
  // months would hold further dates that the cases need to be free.
  bd.execute("DELETE FROM periodos_mensuales WHERE correlativo NOT IN (2, 5)");
  for (const auto& [primer_mes, ano, numero, fecha] : casos) {
    bd.execute("UPDATE empresas SET mes_fiscal_inicial = :mes", primer_mes);
    bd.execute("UPDATE periodos_anuales SET ano_fiscal_legal = :ano", ano);
    bd.execute(
        "UPDATE periodos_mensuales SET correlativo = :numero, mes = NULL WHERE id_periodo_mensual = "
        "'2024-02'",
        numero);
    arrancar();
    // COALESCE turns a missing date into an empty text, so that the cases without a date can be
    // compared in the same way.
    EXPECT_EQ(oficina.valor(
                  "SELECT COALESCE(mes, '') FROM periodos_mensuales WHERE id_periodo_mensual = '2024-02'"),
              fecha);
  }
}

// The start adds up a company's closed months again if its years were in the wrong order, or if balances were
// missing. Otherwise the wrong balance of 99.00 stays.
TEST(Arranque, lo_cerrado_que_no_tiene_sus_saldos_se_suma_de_nuevo) {
  // The balances are listed by the month's id in descending order: January 2025, December 2024,
  // then company 2, whose id begins with "2 " and so sorts last. Added up, December has 5.00 and
  // January 5 + 7 = 12.00. Company 2 has no damage and must keep its 99.00. In the last case only
  // the legal year changes while the places of the years stay right, so nothing is added up again.
  const struct {
    const char *cambio, *saldos;
  } casos[] = {
      {"UPDATE periodos_anuales SET ano = '0001' WHERE id_periodo_anual = '2025'", "12.00,5.00,99.00"},
      {"UPDATE periodos_anuales SET ano = '0009' WHERE id_periodo_anual = '2024'", "12.00,5.00,99.00"},
      {"DELETE FROM saldos_mensuales WHERE idf_periodo_mensual STARTING WITH '202'", "12.00,5.00,99.00"},
      {"UPDATE periodos_anuales SET ano_fiscal_legal = 2034 WHERE id_periodo_anual = '2024'",
       "99.00,99.00,99.00"}};
  for (const auto& [cambio, saldos] : casos) {
    Oficina oficina;
    Connection& bd = conexionbd.of_bd();
    write_months(bd, 2025);
    insert(bd, "empresas", {{"id_empresa", "2"}});
    write_months(bd, 2026, "2");
    write_entry(bd, "FAC", "1", QDate(2024, 12, 3), {{"101001", 5}, {"401001", -5}});
    write_entry(bd, "FAC", "2", QDate(2025, 1, 3), {{"101001", 7}, {"401001", -7}});
    // The months are closed by hand, with a balance of 99 that no sum of the entries gives. So
    // each balance shows whether the start has worked it out or left it alone.
    for (const char* mes : {"2024-12", "2025-01", "2 2026-01"}) {
      bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = :mes", mes);
      insert(bd, "saldos_mensuales",
             {{"idf_periodo_mensual", mes}, {"idf_cuenta_contable", "101001"}, {"saldo", 99}});
    }
    // If the change matched no row, the case would test a database without damage.
    ASSERT_GT(bd.execute(cambio), 0);
    arrancar();
    EXPECT_EQ(oficina.valor("SELECT LIST(saldo) FROM (SELECT saldo FROM saldos_mensuales "
                            "WHERE idf_cuenta_contable = '101001' ORDER BY idf_periodo_mensual DESC)"),
              saldos)
        << cambio;
  }
}

TEST(Arranque, deja_lo_que_es_de_la_oficina) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  const Value contrasena = oficina.valor("SELECT password FROM usuarios");
  bd.execute("UPDATE parametros SET sitio_remoto = NULL, ultima_llave = 'B'");
  // Turns every sign around and renames each type. The names belong to the office and must
  // survive; the signs are checked one by one at the end.
  bd.execute("UPDATE tipos_de_cuenta SET signo = -signo, nombre = 'Otro nombre'");
  insert(bd, "tipos_de_cuenta", {{"id_tipo_de_cuenta", "9"}, {"clasificacion", 3}, {"signo", 1}});
  insert(bd, "tipos_de_cuenta", {{"id_tipo_de_cuenta", "10"}});
  arrancar();

  // A site that is missing in the database counts as 1 in the program, but the row itself keeps
  // its NULL.
  EXPECT_EQ(gs_sitio_remoto.text(), "1");
  EXPECT_EQ(oficina.valor("SELECT ultima_llave FROM parametros WHERE sitio_remoto IS NULL").text(), "B");
  EXPECT_EQ(oficina.filas("tipos_de_cuenta WHERE nombre = 'Otro nombre'"), 18);
  EXPECT_TRUE(oficina.valor("SELECT password FROM usuarios").same_as(contrasena));
  const struct {
    const char* tipo;
    int signo;
  } signos[] = {{"0002", -1}, {"0009", -1}, {"0001", -1}, {"0011", -1}, {"0018", -1}, {"9", -1}, {"10", 1}};
  // Types of classifications 2, 3 and 4 must end with -1, even if 1 was stored: 0001, 0011, 0018
  // and the office's own type 9. Types 0002 and 0009, of classifications 1 and 6, keep the -1 that
  // the office has given them. Type 10 has neither classification nor sign, and gets 1.
  for (const auto& [tipo, signo] : signos)
    EXPECT_EQ(oficina.valor("SELECT signo FROM tipos_de_cuenta WHERE id_tipo_de_cuenta = :tipo", tipo), signo)
        << tipo;
}

// Without an initial password the start creates no administrator at all, rather than one with an
// empty password. The message names the setting that is missing.
TEST(Arranque, sin_contrasena_inicial_no_hay_administrador) {
  Oficina oficina;
  conexionbd.of_bd().execute("DELETE FROM usuarios");
  EXPECT_FALSE(set_installation_value("ContrasenaInicialAdmin", ""));
  arrancar();
  EXPECT_TRUE(oficina.mensaje().texto.contains("ContrasenaInicialAdmin"));
  EXPECT_EQ(oficina.filas("usuarios"), 0);
}

// Databases of older versions lack tables and columns.
TEST(Arranque, agrega_las_tablas_y_columnas_que_faltan) {
  Oficina oficina;
  // Counts the columns of the tables that aren't Firebird's own, so a column that is missing or
  // superfluous changes the number.
  const auto columnas = [&] { return oficina.filas("rdb$relation_fields WHERE rdb$system_flag = 0"); };
  // Lists the keyed columns of the two tables that are dropped below, each with its delete rule.
  // Primary keys have no such rule, hence the LEFT JOIN and COALESCE. A table that came back
  // without a key, or with another rule, would change the list.
  const auto llaves = [&] {
    return oficina.valor(
        "SELECT LIST(una, ' ') FROM (SELECT TRIM(c.rdb$relation_name) || '.' || TRIM(s.rdb$field_name) || "
        "COALESCE(r.rdb$delete_rule, '') una FROM rdb$relation_constraints c "
        "JOIN rdb$index_segments s ON s.rdb$index_name = c.rdb$index_name "
        "LEFT JOIN rdb$ref_constraints r ON r.rdb$constraint_name = c.rdb$constraint_name "
        "WHERE c.rdb$relation_name IN ('USUARIOS_EMPRESAS', 'CUENTASBANCARIAS') ORDER BY 1)");
  };
  const int columnas_antes = columnas();
  const Value llaves_antes = llaves();
  for (const char* cambio : {"ALTER TABLE empresas DROP normas_contables", "ALTER TABLE notas DROP titulo",
                             "DROP TABLE usuarios_empresas", "DROP TABLE cuentasbancarias"})
    ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(cambio)) << cambio;
  arrancar();
  EXPECT_EQ(columnas(), columnas_antes);
  EXPECT_EQ(llaves(), llaves_antes);
}

TEST(Arranque, a_libros_ajenos_no_les_agrega_nada) {
  // In the second case usuarios_empresas goes first, because Firebird doesn't drop a table while a
  // foreign key of another one refers to it.
  for (const QStringList& tablas :
       {QStringList("origenes_de_los_documentos"), {"usuarios_empresas", "usuarios"}}) {
    Oficina oficina;
    Connection& otra = oficina.otra_estacion();
    // This column alone would be added, as in the test above. It must stay away here, because the
    // missing tables show that the books aren't the program's own.
    ASSERT_FALSE(otra.execute_and_commit("ALTER TABLE notas DROP titulo"));
    for (const QString& tabla : tablas) ASSERT_FALSE(otra.execute_and_commit("DROP TABLE " + tabla));
    arrancar();
    const QString dice = oficina.mensaje().texto;
    for (const QString& falta : tablas + QStringList("notas.titulo")) EXPECT_TRUE(dice.contains(falta));
    // A second start that lists the same things proves that the first one has added none of them.
    arrancar();
    EXPECT_EQ(oficina.mensaje().texto, dice);
  }
}

// No column is added without its foreign key.
TEST(Arranque, lo_que_no_se_pudo_agregar_viene_la_proxima_vez) {
  Oficina oficina;
  Connection &bd = conexionbd.of_bd(), &otra = oficina.otra_estacion();
  // The end of a query, from its first table on. It serves both to look up the name of the foreign
  // key and to count whether it exists.
  const char* const llaves =
      "rdb$relation_constraints c JOIN rdb$index_segments s ON s.rdb$index_name = c.rdb$index_name "
      "WHERE c.rdb$constraint_type = 'FOREIGN KEY' AND s.rdb$field_name = 'IDF_CUENTA_CONTABLE_ISR_CREDITO'";
  const Text llave = oficina.valor(("SELECT c.rdb$constraint_name FROM " + QByteArray(llaves)).constData());
  // The foreign key goes before its column, since Firebird refuses to drop a column that a
  // constraint uses. Its name comes padded with spaces from the system table, hence trim().
  ASSERT_FALSE(otra.execute_and_commit("ALTER TABLE documentos DROP CONSTRAINT " + trim(llave).text()));
  ASSERT_FALSE(otra.execute_and_commit("ALTER TABLE documentos DROP idf_cuenta_contable_isr_credito"));
  ASSERT_FALSE(otra.execute_and_commit("DROP TABLE usuarios_empresas"));
  int paso = 0;
  // Lets the first statement fail, then the second, and so on, until a round ends before its
  // statement is reached. Each round goes on from what the failed one has left, as the next start
  // of the program would.
  for (bool fallo = true; fallo; ++paso) {
    const FailingStatement falla(bd, paso + 1);
    fallo = bool(completar_tablas(bd));
    // An error must be reported exactly when a statement has failed: neither swallowed nor
    // invented.
    EXPECT_EQ(fallo, falla.has_failed()) << paso;
    // Ends the transaction of the other workstation, so that its next one sees what has been saved
    // since.
    oficina.otra_estacion().rollback();
    // Either both the column and its foreign key exist, or neither does. After any failure the two
    // counts are 0 and 0, or 1 and 1.
    EXPECT_EQ(oficina.filas(llaves),
              oficina.filas("rdb$relation_fields WHERE rdb$relation_name = 'DOCUMENTOS' "
                            "AND rdb$field_name = 'IDF_CUENTA_CONTABLE_ISR_CREDITO'"))
        << paso;
    // The same rule for a whole table: it may be missing, but may not exist without its foreign
    // key.
    EXPECT_EQ(oficina.filas("rdb$relation_constraints WHERE rdb$relation_name = 'USUARIOS_EMPRESAS' "
                            "AND rdb$constraint_type = 'FOREIGN KEY'"),
              oficina.filas("rdb$relations WHERE rdb$relation_name = 'USUARIOS_EMPRESAS'"))
        << paso;
  }
  // Makes sure that the loop has really met several failures, and hasn't ended in its first rounds
  // because there was nothing to add.
  EXPECT_GT(paso, 5);
}

TEST(Arranque, dos_estaciones_agregan_lo_mismo_a_la_vez) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  ASSERT_FALSE(otra.execute_and_commit("ALTER TABLE notas DROP titulo"));
  ASSERT_FALSE(otra.execute_and_commit("DROP TABLE empresas_cyp"));
  // The other workstation adds the same column and table, but hasn't committed yet. Its work
  // becomes visible only when the thread below commits, in the middle of completar_tablas().
  ASSERT_EQ(otra.execute("ALTER TABLE notas ADD titulo VARCHAR(80)"), 0);
  ASSERT_EQ(otra.execute("CREATE TABLE empresas_cyp (idf_empresa VARCHAR(10))"), 0);
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  // An empty text means no error: what the other workstation has added meanwhile counts as done.
  EXPECT_EQ(completar_tablas(conexionbd.of_bd()).text(), "");
  despues.join();
}

// If two programs add columns at once, the database engine mixes up their keys and refuses both.
TEST(Arranque, una_estacion_espera_a_la_que_agrega_columnas) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  for (const char* cambio : {"ALTER TABLE notas DROP titulo", "ALTER TABLE empresas DROP normas_contables"})
    ASSERT_FALSE(otra.execute_and_commit(cambio));
  std::atomic<bool> ha_terminado = false;
  std::thread a_la_vez;
  otra.listen([&](const QString& sql) {
    // The listener hears each statement of this connection, but only the first ALTER starts the
    // second workstation. Once the thread is joinable, later ones are passed over.
    if (!sql.startsWith("ALTER") || a_la_vez.joinable()) return;
    a_la_vez = std::thread([&] {
      EXPECT_EQ(completar_tablas(conexionbd.of_bd()).text(), "");
      ha_terminado = true;
    });
    // Holds up the first workstation in the middle of its work. A second one that didn't wait
    // would finish within this time.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(ha_terminado);
  });
  EXPECT_EQ(completar_tablas(otra).text(), "");
  // The listener refers to local variables that end before the connection does, so it is removed
  // first.
  otra.listen({});
  a_la_vez.join();
}

// The other workstation may be restoring a backup.
TEST(Arranque, agrega_columnas_mientras_otra_estacion_escribe_en_todas_las_tablas) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  ASSERT_FALSE(otra.execute_and_commit("ALTER TABLE notas DROP titulo"));
  // Reserves the tables of a backup and leaves the transaction open. The deletion below adds
  // unsaved work in the very table that gets the column.
  ASSERT_FALSE(otra.reserve(gs_tablasbackup_v2));
  EXPECT_EQ(otra.execute("DELETE FROM notas"), 0);
  // Must succeed while the other transaction is still open. That one commits only in the next
  // line, on this same thread, so waiting for it here would never end.
  EXPECT_EQ(completar_tablas(conexionbd.of_bd()).text(), "");
  EXPECT_FALSE(otra.commit());
}

// The later workstation uses what the other one has added.
TEST(Arranque, dos_estaciones_llenan_una_base_nueva_a_la_vez) {
  Oficina oficina;
  Connection &bd = conexionbd.of_bd(), &otra = oficina.otra_estacion();
  ASSERT_FALSE(bd.execute_and_commit("DELETE FROM usuarios"));
  // The other workstation has created the administrator, but not committed. The repair meets the
  // same key and has to accept the other's row instead of reporting a duplicate.
  insert(otra, "usuarios", {{"id_usuario", "admin"}});
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  EXPECT_FALSE(set_installation_value("ContrasenaInicialAdmin", "otra"));
  EXPECT_EQ(reparar_datos().text(), "");
  despues.join();
}

TEST(Arranque, lo_que_no_se_pudo_completar_se_completa_la_proxima_vez) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  // Damages four things that the start repairs: missing account types, accounts without a level,
  // an entry without a type, and an amount without an account. The loop then lets one statement
  // after the other fail.
  bd.execute("DELETE FROM tipos_de_cuenta WHERE id_tipo_de_cuenta > '0014'");
  bd.execute("UPDATE cuentas_contables SET nivel_de_la_cuenta = 0 WHERE nivel_de_la_cuenta = 3");
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {{"101001", 5}, {"401001", -5}}, {{"idf_documento", null}});
  bd.execute("UPDATE detalles_de_diario SET idf_cuenta_contable = NULL WHERE cantidad < 0");
  ASSERT_FALSE(bd.commit());
  int paso = 0;
  for (bool fallo = true; fallo; ++paso) {
    const FailingStatement falla(bd, paso + 1);
    fallo = bool(reparar_datos());
    EXPECT_EQ(fallo, falla.has_failed()) << paso;
    // After a failure, too, no transaction may stay open. Otherwise half of a repair could be
    // saved later together with other work.
    EXPECT_FALSE(bd.has_work()) << paso;
    oficina.otra_estacion().rollback();
    const int tipos = oficina.filas("tipos_de_cuenta WHERE id_tipo_de_cuenta > '0014'");
    // The types 0015 to 0018 come together or not at all.
    EXPECT_TRUE(tipos == 0 || tipos == 4) << paso;
    // The levels and the entry's type are saved in one step. As long as an account has level 0,
    // the entry still lacks its type, and afterwards neither gap is left.
    EXPECT_EQ(oficina.filas("documentos_contables WHERE idf_documento IS NULL"),
              oficina.filas("cuentas_contables WHERE nivel_de_la_cuenta = 0") > 0 ? 1 : 0)
        << paso;
  }
  EXPECT_GT(paso, 9);
  EXPECT_EQ(oficina.filas("detalles_de_diario WHERE idf_cuenta_contable IS NULL"), 0);
}

// Amounts without an account get one at the start of the program. Closed months show only stored balances, so
// these amounts must be added to the stored balances, too.
TEST(Arranque, un_importe_sin_cuenta_llega_a_los_meses_cerrados) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  write_entry(bd, "FAC", "1", QDate(2024, 1, 3), {{"101001", 5}, {"401001", -2}, {"401001", -3}});
  write_entry(bd, "FAC", "2", QDate(2024, 2, 3), {{"101001", 7}, {"401001", -7}});
  // Takes the account from the negative lines, three in all. The months are closed after this, so
  // their stored balances lack these amounts until the start adds them.
  bd.execute("UPDATE detalles_de_diario SET idf_cuenta_contable = NULL WHERE cantidad < 0");
  ASSERT_FALSE(bd.commit());
  for (const char* mes : {"2024-01", "2024-02"}) ASSERT_EQ(cerrar_mes(mes), 1);
  arrancar();
  // Balances accumulate: January has -2 - 3 = -5, and February adds -7, which makes -12. The new
  // account has an id that begins with SIN.
  EXPECT_EQ(oficina.valor("SELECT LIST(saldo) FROM (SELECT saldo FROM saldos_mensuales "
                          "WHERE idf_cuenta_contable STARTING WITH 'SIN' ORDER BY idf_periodo_mensual)"),
            "-5.00,-12.00");
}

// Older versions stored explanations as lines without an account.
TEST(Arranque, el_texto_de_un_asiento_se_queda) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  write_entry(bd, "FAC", "1", QDate(2024, 1, 3), {{"101001", 5}, {"401001", -5}});
  // A line is a mere text if its amount is missing or 0. Both kinds must keep their empty account,
  // and no account named "Sin cuenta" may be created for them.
  for (const auto& [id, cantidad] : {std::pair{"texto", null}, {"otro", Value(0)}})
    insert(bd, "detalles_de_diario",
           {{"id_detalle_de_diario", id},
            {"idf_documento_contable", "FAC-1"},
            {"descripcion", "Según acta 12"},
            {"cantidad", cantidad}});
  ASSERT_FALSE(bd.commit());
  ASSERT_EQ(cerrar_mes("2024-01"), 1);
  arrancar();
  EXPECT_EQ(oficina.filas("detalles_de_diario WHERE idf_cuenta_contable IS NULL"), 2);
  EXPECT_EQ(oficina.filas("cuentas_contables WHERE nombre = 'Sin cuenta'"), 0);
}

TEST(Arranque, la_primera_vez_dice_la_contrasena_con_que_se_entra) {
  Oficina oficina;
  // preparar_instalacion() may change these two variables of the process, so their values are kept
  // and put back for later tests.
  const QByteArray motor = qgetenv("FIREBIRD"), candados = qgetenv("FIREBIRD_LOCK");
  testing::internal::CaptureStdout();
  EXPECT_EQ(preparar_instalacion().text(), "");
  // The second call finds the installation prepared. It must not print a password again, which the
  // count of 1 below checks.
  EXPECT_EQ(preparar_instalacion().text(), "");
  const QString aviso = QString::fromStdString(testing::internal::GetCapturedStdout());
  qputenv("FIREBIRD", motor);
  qputenv("FIREBIRD_LOCK", candados);

  EXPECT_EQ(aviso.count("Contraseña:"), 1);
  EXPECT_EQ(f_basededatos_conectar(), 1);
  // The answer is arranged before f_login() opens the dialog. It types what was printed between
  // "Contraseña: " and the end of that line, so the test fails if the printed password isn't the
  // one that works.
  oficina.en_el_dialogo([&](Ventana& dialogo) {
    dialogo.teclear(aviso.section("Contraseña: ", 1).section('\n', 0, 0)).tecla(Key::Enter);
  });
  EXPECT_EQ(f_login().text(), "admin");
}

TEST(Arranque, la_portada_se_cierra_sola) {
  Oficina oficina;
  auto portada = oficina.abrir("w_splash");
  // Calls the timer's handler directly instead of waiting for real seconds. The window must still
  // be open before the sixth call and closed after it.
  for (int segundo = 1; segundo <= 6; ++segundo) {
    EXPECT_TRUE(portada.abierta());
    portada->on_timer();
  }
  EXPECT_FALSE(portada.abierta());
}

TEST(Arranque, la_base_de_datos_se_limpia_cuando_se_pide) {
  Oficina oficina;
  arrancar();
  // Opens a new connection for each reading, because Firebird's monitoring tables keep showing the
  // same state within one transaction.
  const auto dato = [](const char* campo) {
    Connection ahora;
    ahora.connect("ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD='");
    return int(ahora.select(QString("SELECT %1 FROM mon$database").arg(campo)).value_or(-1));
  };
  // An interval of 0 turns off the automatic sweep of Firebird, so old record versions are cleared
  // only when the program asks for it.
  EXPECT_EQ(dato("mon$sweep_interval"), 0);
  // A change that is rolled back leaves a transaction that holds back the oldest one that the
  // database must remember. Only a sweep lets that number move on, which the last check looks for.
  conexionbd.of_bd().execute("UPDATE empresas SET nombre = 'A medias'");
  conexionbd.of_bd().rollback();
  const int pendiente = dato("mon$oldest_transaction");
  ASSERT_FALSE(conexionbd.of_bd().execute_and_commit("DROP TABLE empresas_cyp"));
  limpiar_tablas();
  EXPECT_GT(dato("mon$oldest_transaction"), pendiente);
}

TEST(Arranque, estadisticas_de_todos_los_indices) {
  Oficina oficina;
  // A name with small letters and an accent is valid only in quotes. Measuring all indexes must
  // cope with it.
  conexionbd.of_bd().execute("CREATE INDEX \"Con minúsculas\" ON empresas (nombre)");
  conexionbd.of_bd().commit();
  write_year_of_business(conexionbd.of_bd());
  conexionbd.of_bd().commit();
  // This change stays unsaved on purpose. Measuring has to commit its own work, and must not save
  // this along with it.
  conexionbd.of_bd().execute("UPDATE empresas SET nombre = 'A medias'");

  const char* indice =
      "SELECT rdb$statistics FROM rdb$indices WHERE rdb$relation_name = 'DETALLES_DE_DIARIO' "
      "AND rdb$unique_flag = 1";
  f_estadisticas_bdd("quartzen");
  // Read after the call with the small letters. If that call had measured the index, the next one
  // would find the same value, so the difference shows that only "QUARTZEN" measures.
  const Value antes = oficina.valor(indice);
  f_estadisticas_bdd("QUARTZEN");
  EXPECT_FALSE(oficina.valor(indice).same_as(antes));
  EXPECT_EQ(oficina.filas("empresas WHERE nombre = 'A medias'"), 0);
}

// Databases of older versions lack indexes. The start adds them, but doesn't wait for a workstation that is
// saving.
TEST(Arranque, los_indices_que_faltan_se_agregan_cuando_nadie_salva) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  for (const char* indice : {"documentos_por_secuencia", "documentos_por_tipo_y_numero"})
    ASSERT_FALSE(otra.execute_and_commit(QString("DROP INDEX ") + indice));
  // Leaves an unsaved document on the other workstation. The first start must give up on the
  // indexes instead of waiting, since the commit comes later on this same thread.
  write_entry(otra, "FAC", "1", QDate(2024, 5, 3), {});
  // In Firebird, index type 1 is descending. The index by sequence must have this direction and
  // two columns, not just the right name.
  const char* const agregados =
      "rdb$indices WHERE (rdb$index_name = 'DOCUMENTOS_POR_SECUENCIA' AND rdb$index_type = 1 "
      "AND rdb$segment_count = 2) OR rdb$index_name = 'DOCUMENTOS_POR_TIPO_Y_NUMERO'";
  arrancar();
  EXPECT_EQ(oficina.filas(agregados), 0);
  ASSERT_FALSE(otra.commit());
  arrancar();
  EXPECT_EQ(oficina.filas(agregados), 2);
}

// With the index statistics of an empty journal, the database would read all of it for every month.
TEST(Arranque, antes_de_un_reporte_se_miden_los_indices_si_el_diario_crecio) {
  Oficina oficina;
  // The statistic of a unique index is 1 divided by the number of its rows, so its inverse tells
  // how many documents there were when it was last measured. NULLIF avoids a division by 0 for an
  // index measured while empty.
  const auto medidos = [&] {
    return oficina.valor(
        "SELECT CAST(1 / NULLIF(rdb$statistics, 0) AS INTEGER) FROM rdb$indices "
        "WHERE rdb$relation_name = 'DOCUMENTOS_CONTABLES' AND rdb$unique_flag = 1");
  };
  Connection& bd = conexionbd.of_bd();
  write_year_of_business(bd);
  bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 1000");
  bd.commit();
  const int documentos = oficina.filas("documentos_contables");
  estadisticas_antes_de_un_reporte();
  EXPECT_EQ(medidos(), documentos);

  const auto agregar = [&](int cuantos) {
    // The counter is static, so the second call goes on with new numbers and repeats none.
    for (static int numero = 0; cuantos > 0; --cuantos)
      write_entry(bd, "FAC", QByteArray::number(++numero).prepend('X'), QDate(2024, 5, 3),
                  {{"101003", 1}, {"401001", -1}});
    bd.commit();
  };
  // One document less than double must not start a new measurement. With 10 documents measured, 9
  // more make 19 and the value stays 10; the tenth makes 20, and the indexes are measured again.
  agregar(documentos - 1);
  estadisticas_antes_de_un_reporte();
  EXPECT_EQ(medidos(), documentos);
  agregar(1);
  estadisticas_antes_de_un_reporte();
  EXPECT_EQ(medidos(), 2 * documentos);
}

// Measuring reads the indexes of all companies. After each closing, it would take longer than the closing
// itself.
TEST(Arranque, tras_un_cierre_se_miden_los_indices_si_los_meses_cerrados_se_duplicaron) {
  Oficina oficina;
  write_year_of_business(conexionbd.of_bd());
  ASSERT_FALSE(conexionbd.of_bd().commit());
  // Measures once while no month is closed, so the count starts from an empty table of balances.
  f_estadisticas_bdd("QUARTZEN");
  QStringList medidos;
  for (int mes = 1; mes <= 8; ++mes) {
    ASSERT_EQ(cerrar_mes(QString("2024-0%1").arg(mes)), 1);
    estadisticas_despues_de_un_cierre();
    // The first column of the unique index distinguishes the months, so the inverse of its
    // statistic is the number of closed months at the last measurement.
    medidos << oficina
                   .valor(
                       "SELECT CAST(1 / NULLIF(s.rdb$statistics, 0) AS INTEGER) FROM rdb$index_segments s "
                       "JOIN rdb$indices i ON i.rdb$index_name = s.rdb$index_name "
                       "WHERE i.rdb$relation_name = 'SALDOS_MENSUALES' AND i.rdb$unique_flag = 1 "
                       "AND s.rdb$field_position = 0")
                   .text();
  }
  // The first closing leaves an empty text. Then 2 months are measured, 3 are not, 4 are, and the
  // value stays 4 for months 5 to 7 until the eighth doubles it again.
  EXPECT_EQ(medidos.join(' '), " 2 2 4 4 4 4 8");
}

namespace {

// The books are on a server, and belong to another user.
class ArranqueDeOtroUsuario : public testing::Test {
 protected:
  // Gives the user ana all rights on each table, but the tables still belong to someone else. She
  // can work with the data, yet can't alter tables or measure indexes. The commit is needed
  // because Firebird carries out such changes only then.
  ArranqueDeOtroUsuario() {
    Connection& bd = conexionbd.of_bd();
    EXPECT_GE(bd.execute("CREATE USER ana PASSWORD 'ana'"), 0);
    for (const Tabla& tabla : tablas)
      EXPECT_GE(bd.execute(QString("GRANT ALL ON %1 TO ana").arg(tabla.nombre)), 0);
    EXPECT_FALSE(bd.commit());
  }
  // The settings name ana just while the program connects. Afterwards they name the owner again,
  // but the program's connection stays hers.
  static void arrancar_como_ana() {
    EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "ana"));
    EXPECT_FALSE(set_installation_value("ContrasenaBDPorDefecto", "ana"));
    EXPECT_EQ(f_basededatos_conectar(), 1);
    EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
    EXPECT_FALSE(set_installation_value("ContrasenaBDPorDefecto", ""));
  }

  // The server is declared first because the office needs its address. Members are destroyed in
  // reverse order, so the server also outlives the connections to it.
  const Server servidor;
  Oficina oficina{servidor.address(servidor.port()), "a';b=c"};
};

}  // namespace

TEST_F(ArranqueDeOtroUsuario, lo_que_solo_hace_el_dueno_se_dice_a_quien_lo_pide) {
  Connection& bd = conexionbd.of_bd();
  write_year_of_business(bd);
  bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 1000");
  ASSERT_FALSE(bd.commit());
  arrancar_como_ana();
  estadisticas_despues_de_un_cierre();
  limpiar_tablas();

  // Measuring by explicit request: ana isn't the owner, so the program has to tell her who can do
  // it.
  f_estadisticas_bdd("QUARTZEN");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Solo el dueño de la base de datos"));
}

TEST_F(ArranqueDeOtroUsuario, sin_poder_agregar_lo_que_falta_se_le_dice_quien_puede) {
  for (const char* cambio :
       {"ALTER TABLE notas DROP titulo", "DROP TABLE empresas_cyp", "DROP INDEX nits_sin_guiones"})
    ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(cambio));
  oficina.otra_estacion().disconnect();
  arrancar_como_ana();
  const QString dice = oficina.mensaje().texto;
  // The message names tables first, then columns with their table, then indexes, and ends with who
  // can add them.
  EXPECT_TRUE(
      dice.contains("Le falta: empresas_cyp, notas.titulo, índice nits_sin_guiones.\r\n\r\nSolo el dueño"))
      << dice.toStdString();
  EXPECT_EQ(oficina.mensaje(), "") << "it is said once";

  // Now the owner adds what is missing, through the other connection. Ana's next start then has
  // nothing to complain about.
  EXPECT_EQ(completar_tablas(oficina.otra_estacion()).text(), "");
  oficina.otra_estacion().disconnect();
  arrancar_como_ana();
  // The rights that the fixture gave on this table went with it when it was dropped. This deletion
  // works only if the table was added again together with rights for ana.
  EXPECT_FALSE(conexionbd.of_bd().execute_and_commit("DELETE FROM empresas_cyp"));
}

// The program measures the indexes after a month is closed. Here two workstations have closed one at the same
// time.
TEST(Arranque, dos_estaciones_miden_los_indices_a_la_vez) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  // Measures one index over and over until the test ends. The jthread is declared after the
  // office, so it is stopped and joined before the connection that it uses goes away.
  const std::jthread mide([&](const std::stop_token& fin) {
    while (!fin.stop_requested()) {
      otra.execute("SET STATISTICS INDEX documentos_por_nit");
      otra.commit();
    }
  });
  // Repeats the measurement of all indexes often enough to collide with the thread.
  for (int vez = 0; vez < 20; ++vez) f_estadisticas_bdd("QUARTZEN");
}

TEST(Arranque, el_candado_del_respaldo) {
  Oficina oficina;
  EXPECT_EQ(f_bloquear_bdd(true, conexionalternabd.of_bd()), 1);
  // The backup lock is held by the first connection, so the second one gets -1.
  EXPECT_EQ(f_bloquear_bdd(true, oficina.otra_estacion()), -1);
  // Releases the lock after 300 milliseconds, while the next request is already waiting. That
  // request must be patient enough to get it instead of failing at once.
  std::thread termina([] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_EQ(f_bloquear_bdd(false, conexionalternabd.of_bd()), 1);
  });
  EXPECT_EQ(f_bloquear_bdd(true, oficina.otra_estacion()), 1);
  termina.join();
}
