// Renumbering the documents of a month.
#include "app/conexiones.h"
#include "common/asientos.h"
#include "periods/w_proceso_renumerar_periodo_mensual.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"
#include "ui/select/ws_periodos_mensuales.h"

namespace {

class Renumerar : public testing::Test {
 protected:
  // May has the numbers 2, 5 and 9, in the opposite order of the dates.
  Renumerar() {
    Connection& bd = conexionbd.of_bd();
    int dia = 20;
    // dia goes down before it is used: number 2 gets May 15, number 5 gets May 10 and number 9
    // gets May 5.
    for (const int numero : {2, 5, 9})
      write_entry(bd, "FAC", QByteArray::number(numero), QDate(2024, 5, dia -= 5),
                  {{"101001", 10}, {"401001", -10}}, {{"secuencia_mes_fiscal", numero}});
    bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 9 WHERE id_periodo_mensual = '2024-05'");
    // A constructor can't hold an ASSERT, so this is an EXPECT.
    EXPECT_FALSE(bd.commit());
    Windows::add<ws_periodos_mensuales>();
  }
  Ventana abrir() { return oficina.abrir<w_proceso_renumerar_periodo_mensual>("Mayo de 2024"); }

  // The numbers of FAC-2, FAC-5 and FAC-9, and the last one of the month.
  Text numeros() {
    // The numbers are sorted by the id of the document, whatever its month, so the position tells
    // whose number it is: "3 2 1 / 3" means that FAC-2 has 3 and FAC-9 has 1.
    return oficina.valor(
        "SELECT (SELECT LIST(secuencia_mes_fiscal, ' ') FROM (SELECT secuencia_mes_fiscal FROM "
        "documentos_contables "
        "ORDER BY id_documento_contable)) || ' / ' || sq_doctos_en_periodo "
        "FROM periodos_mensuales WHERE id_periodo_mensual = '2024-05'");
  }

  Oficina oficina;
};

}  // namespace

TEST_F(Renumerar, sigue_el_orden_que_se_ve) {
  auto ventana = abrir();
  oficina.elegir("No");
  ventana.pulsar("Cambiar el estado");
  EXPECT_TRUE(oficina.pregunta().texto.endsWith("los documentos del periodo?\r\n\r\nMayo de 2024"));
  // The first answer starts the renumbering, the second one declines to save it. The list then
  // shows 3 for FAC-9 while the database still has 9.
  oficina.elegir("Si").elegir("No");
  ventana.pulsar("Cambiar el estado");
  EXPECT_EQ(oficina.pregunta(),
            "La lista muestra los números nuevos, que todavía no están guardados. "
            "¿Desea guardarlos?\r\n\r\nMayo de 2024");
  EXPECT_EQ(ventana.celda("secuencia_mes_fiscal", 3), "3");
  EXPECT_EQ(numeros(), "2 5 9 / 9");

  oficina.elegir("Si").elegir("Si");
  ventana.pulsar("Cambiar el estado");
  EXPECT_EQ(numeros(), "1 2 3 / 3");

  // The steps for the dialog are set before the button that opens it. By date FAC-9 comes first,
  // then FAC-5 and FAC-2, so they get 1, 2 and 3, which reads "3 2 1" by id.
  oficina.en_el_dialogo([](Ventana& orden) { orden.teclear("Fecha").pulsar("Ordenar"); });
  ventana.pulsar("Cambiar el orden");
  oficina.elegir("Si").elegir("Si");
  ventana.pulsar("Cambiar el estado");
  EXPECT_EQ(numeros(), "3 2 1 / 3");
}

TEST_F(Renumerar, cancelar_regresa_a_los_numeros_de_antes) {
  auto ventana = abrir();
  // Esc at the second question does more than "No": it also puts the old numbers back into the
  // list, so row 3 shows 9 and not 3.
  oficina.elegir("Si").en_el_dialogo([](Ventana& pregunta) { pregunta.tecla(Key::Esc); });
  ventana.pulsar("Cambiar el estado");
  EXPECT_EQ(ventana.celda("secuencia_mes_fiscal", 3), "9");
  EXPECT_EQ(numeros(), "2 5 9 / 9");
}

TEST_F(Renumerar, desde_el_menu_pregunta_otra_vez_el_mes) {
  auto ventana = abrir();
  // The open window is used again for June, which has no documents, so the same handle now counts
  // 0 rows.
  oficina.elegir("Junio de 2024");
  open_window(ventana->class_name());
  EXPECT_EQ(ventana.filas(), 0);

  // The window still belongs to the company that was open before.
  oficina.elegir_empresa("OTRA");
  open_window(ventana->class_name());
  EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema");
  ventana.pulsar("Cambiar el estado");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Esta ventana es de la empresa"));
}

TEST_F(Renumerar, un_mes_sin_su_ano_lo_pide_tambien_la_segunda_vez) {
  // With the months of 2025 there are two Januaries, so "enero" without a year can't be resolved.
  // The checks in the dialog run later, when open_window() brings it up.
  write_months(oficina.otra_estacion(), 2025);
  ASSERT_FALSE(oficina.otra_estacion().commit());
  auto ventana = oficina.abrir<w_proceso_renumerar_periodo_mensual>("Marzo de 2024");
  oficina.en_el_dialogo([&](Ventana& meses) {
    meses.teclear("enero").tecla(Key::Enter);
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Puede ser Enero de 2024 o de "));
    meses.tecla(Key::Esc);
  });
  open_window(ventana->class_name());
}

TEST_F(Renumerar, rechaza_un_mes_que_ya_es_otro) {
  Connection& otra = oficina.otra_estacion();
  // Each case is committed by another station while the window is open, and builds on the one
  // before. The second moves FAC-5 to June and leaves 2 rows in May; the third brings it back, so
  // the list with 2 rows is outdated again and gets 3.
  struct {
    const char *cambio, *numeros;
    int filas;
  } const casos[] = {
      {"UPDATE periodos_mensuales SET periodo_abierto = 'N'", "2 5 9 / 9", 3},
      {"UPDATE documentos_contables SET idf_periodo_mensual = '2024-06' WHERE numero = '5'", "2 5 9 / 9", 2},
      {"UPDATE documentos_contables SET idf_periodo_mensual = '2024-05' WHERE numero = '5'", "2 5 9 / 9", 3}};
  auto ventana = abrir();
  for (const auto& [cambio, numeros, filas] : casos) {
    ASSERT_GT(otra.execute(cambio), 0);
    ASSERT_FALSE(otra.commit());
    oficina.elegir("Si").elegir("Si");
    ventana.pulsar("Cambiar el estado");
    EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema") << cambio;
    EXPECT_EQ(this->numeros(), numeros) << cambio;
    EXPECT_EQ(ventana.filas(), filas) << cambio;
    // Opens the months again, so that the next case is refused for its own change and not for a
    // closed month.
    ASSERT_GT(otra.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S'"), 0);
    ASSERT_FALSE(otra.commit());
  }
}

TEST_F(Renumerar, todo_o_nada) {
  auto ventana = abrir();
  int pasos = 0;
  // Each pass lets a later statement fail, until one pass gets through. pasos also goes up after
  // that pass, so five failures and one success make 6.
  for (bool fallo = true; fallo; ++pasos) {
    const FailingStatement falla(conexionbd.of_bd(), pasos + 1);
    oficina.elegir("Si").elegir("Si");
    ventana.pulsar("Cambiar el estado");
    // Read right after the click, so that it tells about the statements of the window and not
    // about the queries in the checks below.
    fallo = falla.has_failed();
    EXPECT_EQ(oficina.mensaje().texto.endsWith("El disco está lleno."), fallo) << pasos;
    EXPECT_EQ(numeros(), fallo ? "2 5 9 / 9" : "1 2 3 / 3") << pasos;
    EXPECT_EQ(ventana.celda("secuencia_mes_fiscal", 3), "3") << pasos;
  }
  // One failure each at the lock, the count, the documents, the counter and the commit, then a success.
  EXPECT_EQ(pasos, 6);
}
