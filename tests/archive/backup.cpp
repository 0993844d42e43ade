// Restoring a backup after the books were lost.
#include <QProcess>
#include <thread>

#include "archive/exportar.h"
#include "common/messagebox.h"
#include "periods/cierre_mensual.h"
#include "runtime/window/unattended.h"
#include "tests/archive/archivos.h"
#include "tests/support/failing_statement.h"

namespace {

// Takes backups and restores them the way a user does, then compares the database with what it
// held before. Answers for the dialogs are queued first, because the backup and restore functions
// ask for them while they run; messages are read afterwards, in the order they appeared. Changes
// between backup and restore go through a second connection, the other workstation, and have to be
// committed before the restore can replace them. Other tests make a statement fail, keep the books
// in use, or save from another thread, and check what survives.
class Backup : public Archivos {
 protected:
  // Queues the file name and the confirmation, then runs the backup. It reads the closing message
  // itself, so the next message a test reads belongs to a later step. The path it returns goes
  // straight into restaurar.
  QString respaldar() {
    oficina.elegir(ruta("copia.K2B")).elegir("Si");
    EXPECT_EQ(f_backup_v2(), 1);
    EXPECT_TRUE(oficina.mensaje().texto.endsWith("con un backup completo de la base de datos"));
    return ruta("copia.K2B");
  }
  // The answers must stand in the order of the questions. Pass false for the flag if the restore
  // stops before its last warning, since no question would then take the final "Si". The caller
  // reads the resulting message.
  void restaurar(const QString& archivo, bool llega_a_la_ultima_advertencia = true) {
    oficina.elegir("Si").elegir(archivo);
    // A K1B file brings one more question than a K2B file, between choosing the file and the last
    // warning.
    if (archivo.endsWith("K1B")) oficina.elegir("Si");
    if (llega_a_la_ultima_advertencia) oficina.elegir("Si");
    abrir_restauracion();
  }
  // From now on answers for the user: restores `archivo` and confirms every question, but saves no copy of
  // the rows that couldn't be restored.
  static void sin_preguntar(const QString& archivo) {
    unattended().at_window = [](Window& dialogo) {
      const auto* caja = dialogo.message().as<str_parametros_mb>();
      // A box with an OK button gets OK, and one with Yes and No gets Yes. Other sets of buttons
      // are cancelled, so that a repeated restore can't hang on a window.
      trigger(dialogo, caja->botones == button::Ok     ? "cb_ok_clicked"
                       : caja->botones == button::SiNo ? "cb_si_clicked"
                                                       : "cb_cancelar_clicked");
      return true;
    };
    // The lambda holds its own copy of the name, because it runs after this method has returned.
    // It recognises the restore dialog by its title; an empty name for other file dialogs declines
    // to save.
    unattended().at_file_dialog = [archivo](const Text& titulo, const Text&) {
      return titulo == "Restaurar un backup completo" ? Text(archivo) : Text("");
    };
  }
  void escribir_textos_raros() {
    Connection& bd = oficina.otra_estacion();
    int numero = 0;
    // Each text goes into two columns of one row, with the keys N1 to N9. Null and the empty text
    // are separate cases that the archive must keep apart, and commas, quotes and line breaks
    // would split a badly written CSV cell.
    for (const Value& texto :
         {Value("Compra, fact. 15"), Value("dos\r\nlíneas"), Value(""), null, Value(" blanco"),
          Value("dice \"sí\""), Value("Ñandú €"), Value("tab\tulador"), Value("'); DROP TABLE notas; --")})
      insert(bd, "notas", {{"id_nota", Text("N") + ++numero}, {"texto", texto}, {"titulo", texto}});
    // commit returns something true if it fails, hence ASSERT_FALSE. A failed assertion leaves
    // just this helper, and the calling test goes on.
    ASSERT_FALSE(bd.commit());
  }
};

}  // namespace

TEST_F(Backup, devuelve_cada_celda) {
  escribir_textos_raros();
  const auto antes = todo();
  const QString copia = respaldar();
  // The file exists by now, so a second backup asks before overwriting it. "No" must end it with
  // -1 and leave the first copy for the restore below.
  oficina.elegir(copia).elegir("No");
  EXPECT_EQ(f_backup_v2(), -1);
  EXPECT_TRUE(oficina.pregunta().texto.endsWith("¿Está seguro que desea sobre-escribirlo?"));
  // The backup includes the users' password column, so the group and others must not be able to
  // read the file.
  EXPECT_EQ(QFile::permissions(copia) & (QFile::ReadGroup | QFile::ReadOther), QFile::Permissions());
  Connection& bd = oficina.otra_estacion();
  // With the journal lines gone, the database differs from the backup. If the refused restore had
  // changed anything here, the count of 0 further down would show it.
  EXPECT_GT(bd.execute("DELETE FROM detalles_de_diario"), 0);
  ASSERT_FALSE(bd.commit());
  oficina.elegir("Si").elegir(copia).en_el_dialogo([](Ventana& advertencia) {
    EXPECT_FALSE(advertencia->is_expected()) << "what is typed while the archive is read would answer it";
    advertencia.pulsar("No");
  });
  abrir_restauracion();
  EXPECT_EQ(
      oficina.pregunta(),
      "Se van a borrar todos los datos actuales. Empresas que se borran: 2.\r\n\r\nEn su lugar quedarán "
      "los de copia.K2B.\r\n\r\n¿Desea continuar?");
  EXPECT_EQ(oficina.mensaje(), "No se restauró el backup. Los datos están como antes.");
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 0);
  // An update from the other connection succeeds only if the cancelled restore has released its
  // locks.
  EXPECT_GT(bd.execute("UPDATE notas SET texto = texto"), 0) << "the books are still reserved";
  bd.execute("UPDATE clientes_y_proveedores SET razon_social = 'otro'");
  // This user isn't in the backup. The restore must remove the row, not just put the old ones
  // back, or the final comparison fails.
  insert(bd, "usuarios", {{"id_usuario", "nuevo"}});
  ASSERT_FALSE(bd.commit());

  restaurar(copia);
  EXPECT_EQ(
      oficina.mensaje(),
      "Información restaurada completamente\r\n\r\nLos usuarios y sus accesos son los del backup, también "
      "los de quien ya no estaba. Cada uno entra con la contraseña de entonces. Solo \"admin\" conserva la "
      "que tenía antes de restaurar.");
  EXPECT_EQ(todo(), antes);
}

// A backup has to show the books as they were when it began. The hook commits one more note before
// each table is read, yet the restored database must have none of them.
TEST_F(Backup, guarda_los_libros_de_un_solo_momento) {
  int notas = 0;
  conexionbd.of_bd().disturb([&] {  // somebody saves before each table is read
    insert(oficina.otra_estacion(), "notas", {{"id_nota", ++notas}});
    return oficina.otra_estacion().commit();
  });
  const QString copia = respaldar();
  // The hook has to go before the rows are counted, because further inserts would change the
  // number being compared.
  conexionbd.of_bd().disturb({});
  EXPECT_EQ(oficina.filas("notas"), notas);
  restaurar(copia);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(oficina.filas("notas"), 0);
}

// After a restore on a new machine, nobody may remember the password that "admin" had in the backup.
TEST_F(Backup, deja_a_admin_su_contrasena_de_ahora) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "usuarios", {{"id_usuario", "maria"}, {"password", "la del backup"}});
  // This password starts like an Argon2 hash, so the warning below leaves its user out. The plain
  // ones of the other two users are named.
  insert(bd, "usuarios", {{"id_usuario", "jose"}, {"password", "$argon2id$v=19$"}});
  ASSERT_FALSE(bd.commit());
  const QString copia = respaldar();
  bd.execute("UPDATE usuarios SET password = 'la de ahora'");
  ASSERT_FALSE(bd.commit());

  restaurar(copia);
  EXPECT_TRUE(oficina.mensaje().texto.endsWith(
      "Solo \"admin\" conserva la que tenía antes de restaurar.\r\n\r\n"
      "Cambie en Configuración > Usuarios la contraseña de admin, maria. Es de una versión anterior, y "
      "quien tenga un backup puede averiguarla."));
  // Ends the other station's transaction, which might still see the users as they were before the
  // restore.
  bd.rollback();
  EXPECT_EQ(filas("usuarios").join('\n'),
            "\"admin\" \"Administrador del sistema\" \"la de ahora\" -\n\"jose\" - \"$argon2id$v=19$\" -\n"
            "\"maria\" - \"la del backup\" -");
}

TEST_F(Backup, nombra_los_tipos_de_cierre_que_llevan_ajustes) {
  Connection& bd = oficina.otra_estacion();
  // Two lines of 90 under a closing type, so the restore must name that type after finishing.
  write_entry(bd, "CIE", "inventario", {2024, 12, 31}, {{"101005", 90}, {"501001", -90}});
  ASSERT_FALSE(bd.commit());
  restaurar(respaldar());
  EXPECT_TRUE(oficina.mensaje().texto.contains("\r\nComercial El Roble, Asiento de cierre\r\n"));
}

// Older versions have left such books: a line without its amount, lines on another company's account, and a
// month that was corrected while the next one stayed closed with its old balances.
TEST_F(Backup, nombra_los_asientos_y_los_meses_por_corregir) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "cuentas_contables",
         {{"id_cuenta_contable", "ajena"}, {"idf_empresa", "otra"}, {"cuenta", "101001"}});
  write_entry(bd, "PDA", "ajena", {2024, 12, 30}, {{"ajena", 5}, {"ajena", -5}});
  for (int numero = 1; numero <= 51; ++numero)
    write_entry(bd, "PDA", QByteArray::number(numero), {2024, 12, 29}, {{"101001", 7}, {"601001", null}});
  // Its amounts balance at 5 and -5 despite the empty third line, so this entry must not be
  // reported.
  write_entry(bd, "PDA", "bueno", {2024, 12, 31}, {{"101001", 5}, {"601001", -5}, {"601002", null}});
  ASSERT_FALSE(bd.commit());
  for (const char* mes : {"2024-01", "2024-02", "2024-03"}) ASSERT_EQ(cerrar_mes(mes), 1);
  // March now opens with balances that differ by 1 from those February closed with. The message
  // therefore names February as the month to reopen.
  bd.execute_and_commit(
      "UPDATE saldos_mensuales SET saldo = saldo + 1 WHERE idf_periodo_mensual = '2024-03'");
  restaurar(respaldar());
  const QString mensaje = oficina.mensaje().texto;
  EXPECT_TRUE(
      mensaje.contains("reviértalo otra vez:\r\n"
                       "Comercial El Roble, Partida de diario ajena del 30/12/2024, 5.00\r\n"
                       "Comercial El Roble, Partida de diario 1 del 29/12/2024, 7.00\r\n"))
      << mensaje.toStdString();
  // There are 52 bad entries: one on the other company's account and 51 with an empty amount.
  // Fifty are listed and two are counted. Reporting the balanced entry as well would make it
  // three.
  EXPECT_TRUE(mensaje.contains("\r\n(y otros 2)\r\n\r\n"));
  EXPECT_TRUE(mensaje.endsWith("también los que se abren con él:\r\nComercial El Roble, Febrero de 2024"));
}

// Restores again and again, each time with a later statement that fails. Many are alike, so some are skipped.
TEST_F(Backup, una_restauracion_que_falla_no_cambia_nada) {
  const QString copia = respaldar();
  oficina.otra_estacion().execute("DELETE FROM notas");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const auto antes = todo();
  sin_preguntar(copia);
  int fallas = 0;
  // The step grows with the position: 1, 2, 3, 5, 7, 10, 14, 19 and so on. The loop ends at the
  // first restore that finishes before reaching the chosen statement.
  for (int paso = 1;; paso += 1 + paso / 3, ++fallas) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    abrir_restauracion();
    if (!falla.has_failed()) break;
    ASSERT_EQ(todo(), antes) << paso;
  }
  // Guards against a loop that ends too early. The eleventh failure is at statement 47, so a
  // restore that runs fewer statements doesn't pass.
  EXPECT_GT(fallas, 10);
}

TEST_F(Backup, con_otra_estacion_abierta_no_se_restaura_y_dice_de_quien_es) {
  const QString copia = respaldar();
  QProcess otra;
  // A separate process opens the same database, whose name comes from the server. It stays
  // connected until the QProcess object is destroyed at the end of the test.
  otra.start("isql-fb",
             {"-quiet", "-user", "SYSDBA",
              oficina.valor("SELECT RDB$GET_CONTEXT('SYSTEM', 'DB_NAME') FROM rdb$database").text()});
  otra.write("SELECT 'conectada' FROM parametros;\n");
  // The answer to the query proves that the other program is connected. Without this wait the
  // restore could start first and find nobody.
  ASSERT_TRUE(otra.waitForReadyRead());
  oficina.elegir("Si").elegir(copia);
  oficina.abrir<w_backup_v2_restaurar>();
  const QString mensaje = oficina.mensaje().texto;
  EXPECT_TRUE(mensaje.startsWith("Otra estación de trabajo está usando los libros."))
      << mensaje.toStdString();
  EXPECT_TRUE(mensaje.endsWith("\r\n\r\nLos usa otro programa abierto en esta computadora."));
  EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información");
}

// Another workstation saves while the user reads the last warning.
TEST_F(Backup, lo_que_otro_salva_mientras_se_restaura_queda_salvado) {
  const QString copia = respaldar();
  std::thread otro;
  oficina.elegir("Si").elegir(copia).en_el_dialogo([&](Ventana& advertencia) {
    otro = std::thread([&bd = oficina.otra_estacion()] {
      insert(bd, "notas", {{"id_nota", "nueva"}});
      EXPECT_FALSE(bd.commit());
    });
    // Gives the other thread time to send its insert while the warning is still open. The row must
    // end up in the restored books, not be wiped with the old ones.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    advertencia.elegir("Si");
  });
  abrir_restauracion();
  // The row can be counted only after the thread has committed. A std::thread destroyed without a
  // join would also end the whole program.
  otro.join();
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(oficina.filas("notas WHERE id_nota = 'nueva'"), 1);
}

TEST_F(Backup, que_no_encuentra_donde_trabajar_suelta_la_base_de_datos) {
  const QByteArray antes = qgetenv("TEMP");
  qputenv("TEMP", ruta("no hay").toLocal8Bit());
  oficina.elegir(ruta("copia.K2B")).elegir("Si");
  EXPECT_EQ(f_backup_v2(), -1);
  // Put back before the remaining checks, since the variable belongs to the process and later
  // tests use it too.
  qputenv("TEMP", antes);
  EXPECT_EQ(oficina.mensaje(), "No encuentro el directorio temporal del sistema");
  // One updated row shows that the failed backup left no lock behind.
  EXPECT_EQ(oficina.otra_estacion().execute("UPDATE parametros SET sitio_remoto = '1'"), 1);
}
