// Entries are stored whole, into open months, and numbered without a gap.
#include "common/asientos.h"

#include <thread>

#include "app/conexiones.h"
#include "app/llaves.h"
#include "runtime/datawindow/store.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// Prepares an entry that balances but isn't saved: one document and two lines of 100 and -100,
// joined by the same new key. "oficina" is declared first because the month is read through it.
class Asientos : public testing::Test {
 protected:
  Asientos() {
    documento.set_transaction(conexionbd.of_bd());
    detalles.set_transaction(conexionbd.of_bd());
    const Text id = f_crea_llave();
    documento.insert();
    documento.set(1, "id_documento_contable", id);
    documento.set(1, "idf_documento", oficina.valor("SELECT FIRST 1 id_documento FROM documentos"));
    documento.set(1, "idf_periodo_mensual", mes);
    for (const int cantidad : {100, -100}) {
      const int fila = detalles.insert();
      detalles.set(fila, "id_detalle_de_diario", f_crea_llave());
      detalles.set(fila, "idf_documento_contable", id);
      detalles.set(fila, "cuenta_contable",
                   oficina.valor("SELECT FIRST 1 id_cuenta_contable FROM cuentas_contables"));
      detalles.set(fila, "cantidad", cantidad);
    }
  }
  // Counts documents and lines together, so a whole entry adds 3 and a half-stored one adds 1 or
  // 2.
  int guardados() { return oficina.filas("documentos_contables") + oficina.filas("detalles_de_diario"); }
  // A month without entries may have a null counter. It is read as 0, so that adding 1 gives a
  // number to compare with.
  Value contador() {
    return oficina.valor(
        "SELECT COALESCE(sq_doctos_en_periodo, 0) FROM periodos_mensuales WHERE id_periodo_mensual = :mes",
        mes);
  }

  Oficina oficina;
  const Text mes = oficina.valor("SELECT FIRST 1 id_periodo_mensual FROM periodos_mensuales ORDER BY mes");
  DataStore documento{"dw_documentos_contables"}, detalles{"dw_detalle_de_diario"};
};

}  // namespace

TEST_F(Asientos, entran_enteros_o_no_entran) {
  const int antes = guardados();
  const Value numero = contador();
  // Makes the first statement fail, then the second, and so on, until the chosen step lies beyond
  // the last statement and the save succeeds. If a save ran 6 statements, steps 1 to 6 would fail
  // and step 7 would end the loop. Each failure must leave everything as it was, because the next
  // round saves the same entry again.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    const int respuesta = salvar_asiento(documento, detalles, mes);
    esperar();
    fallo = falla.has_failed();
    EXPECT_EQ(respuesta, fallo ? -1 : 1) << paso;
    EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << paso;
    EXPECT_EQ(guardados(), fallo ? antes : antes + 3) << paso;
    EXPECT_EQ(contador(), fallo ? numero : numero + 1) << paso;
    // The number must also be taken back from the document in memory. Otherwise the user would see
    // a number that was never given out.
    EXPECT_EQ(documento.get(1, "secuencia").is_null(), fallo) << paso;
  }
}

TEST_F(Asientos, no_entran_en_un_mes_cerrado_ni_descuadrados) {
  // 100 - 99 leaves a difference of 1. The month is still open here, so only the balance can cause
  // the refusal.
  detalles.set(2, "cantidad", -99);
  EXPECT_EQ(salvar_asiento(documento, detalles, mes), -1);
  EXPECT_TRUE(
      oficina.mensaje().texto.startsWith("El asiento contable no cuadra. No se han salvado los cambios."));

  // Balanced again, so that the closed month is the only reason left for the second refusal.
  detalles.set(2, "cantidad", -100);
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = :mes", mes));
  EXPECT_EQ(salvar_asiento(documento, detalles, mes), -1);
  EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema");
}

TEST_F(Asientos, encuentran_el_mes_despues_de_esperar_a_que_se_restaure_un_backup) {
  Connection& otra = oficina.otra_estacion();
  const Value ano = otra.select("SELECT id_periodo_anual FROM periodos_anuales").value_or(null);
  // The month is looked for both by the lock alone and by a complete save, since either may be the
  // one that has to wait.
  const std::function<void()> trabajos[] = {
      [&] { EXPECT_FALSE(bloquear_mes_abierto(mes)); },
      [&] { EXPECT_EQ(salvar_asiento(documento, detalles, mes), 1); },
  };
  for (const auto& trabajo : trabajos) {
    ASSERT_EQ(otra.execute("DELETE FROM periodos_mensuales WHERE id_periodo_mensual = :mes", mes), 1);
    // The month returns under the same key but as a new row, still uncommitted. Whoever waited for
    // the old row must look again after the commit, instead of reporting that the month is gone.
    insert(otra, "periodos_mensuales",
           {{"id_periodo_mensual", mes}, {"idf_periodo_anual", ano}, {"periodo_abierto", "S"}});
    std::thread restaurado([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(200));
      EXPECT_FALSE(otra.commit());
    });
    trabajo();
    restaurado.join();
    EXPECT_EQ(oficina.mensaje(), "");
    // Frees the month that the lock still holds. Otherwise the other connection couldn't delete it
    // in the next round.
    conexionbd.of_bd().rollback();
  }
}

// If the wait for one month freed the others, two workstations that lock the same months could wait for each
// other.
TEST_F(Asientos, varios_meses_se_bloquean_sin_volver_a_comenzar) {
  std::vector<Value> meses;
  for (int numero = 1; numero <= 12; ++numero) meses.push_back(QString::asprintf("2024-%02d", numero));
  Connection &bd = conexionbd.of_bd(), &otra = oficina.otra_estacion();
  // The uncommitted change keeps May locked, in the middle of the list, so the lock of the twelve
  // months has to wait there.
  ASSERT_EQ(otra.execute("UPDATE periodos_mensuales SET secuencia = 5 WHERE id_periodo_mensual = '2024-05'"),
            1);
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_FALSE(otra.commit());
  });
  int intentos = 0;
  // Counts the calls and returns an empty Fault, which lets the work go on. A second call would
  // mean that the locking had started over.
  bd.disturb([&] { return ++intentos, Fault(); });
  EXPECT_FALSE(bloquear_meses(meses));
  bd.disturb({});
  despues.join();
  EXPECT_EQ(intentos, 1);
  // December comes after the month that caused the wait. If it is locked as well, the lock went on
  // to the end of the list.
  otra.select_after_writers("SELECT 1 FROM periodos_mensuales WHERE id_periodo_mensual = '2024-12'");
  EXPECT_TRUE(otra.was_locked());
  bd.rollback();
  meses.push_back("no existe");
  EXPECT_EQ(bloquear_meses(meses).text(), "El mes ya no existe.");
  bd.rollback();
}

// Two workstations correct a document at nearly the same moment. This one changes the lines, and the other
// one calculates the withheld tax from them. The stored tax must fit the stored lines.
TEST_F(Asientos, dos_que_corrigen_el_mismo_en_el_mismo_instante_no_se_mezclan) {
  ASSERT_EQ(salvar_asiento(documento, detalles, mes), 1);
  const Text id = documento.get(1, "id_documento_contable");
  Connection& otra = oficina.otra_estacion();
  // The pause before saving grows from 10 to 400 microseconds, so this save meets the other
  // transaction at a different point each time.
  for (int vez = 1; vez <= 40; ++vez) {
    ASSERT_EQ(documento.retrieve(id) + detalles.retrieve(id), 3);
    // The lines stay balanced and change in every round: round 3 has 103 and -103.
    for (const int fila : {1, 2})
      detalles.set(fila, "cantidad", detalles.get(fila, "cantidad") > 0 ? 100 + vez : -100 - vez);
    std::thread al_mismo_tiempo([&] {
      // Takes the document before reading its lines, so that a save by the other side can't come
      // between the reading and the update.
      otra.select("SELECT 1 FROM documentos_contables WITH LOCK");
      const int corregidos = otra.execute(
          "UPDATE documentos_contables "
          "SET retencion_isr = (SELECT MAX(cantidad) FROM detalles_de_diario) + 0.01 * :vez",
          vez);
      EXPECT_TRUE(corregidos == 1 && !otra.commit());
    });
    std::this_thread::sleep_for(std::chrono::microseconds(10 * vez));
    // The result isn't checked, because either workstation may be the first. Only the stored
    // outcome matters.
    salvar_asiento(documento, detalles, mes);
    al_mismo_tiempo.join();
    esperar();
    oficina.mensaje();  // says that the other workstation was faster
    // In round 3, lines of 103 need a tax of 103.03, and the difference times 100 gives 3. A tax
    // calculated from older lines, or left over from an earlier round, gives another number.
    ASSERT_EQ(oficina.valor("SELECT (retencion_isr - (SELECT MAX(cantidad) FROM detalles_de_diario)) * 100 "
                            "FROM documentos_contables"),
              vez);
    otra.commit();
  }
}
