// Months are closed and opened in any order, and their balances are always those of the journal.
#include "periods/cierre_mensual.h"

#include <QRandomGenerator>
#include <QThread>
#include <map>
#include <thread>

#include "app/conexiones.h"
#include "common/saldos.h"
#include "periods/w_proceso_abrir_cerrar_periodos.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

using Cuentas = std::map<QString, QString>;  // accounts and their balances

// A company with three fiscal years, whose months are closed, opened and written into at random. With
// --gtest_shuffle --gtest_repeat=100 a run tries a hundred other sequences.
class Camino {
 public:
  Camino(int meses_por_ano, int primer_mes) {
    insert(bd, "empresas", {{"id_empresa", "2"}});
    for (const char* cuenta : {"A", "B", "C"})
      insert(bd, "cuentas_contables",
             {{"id_cuenta_contable", cuenta}, {"idf_empresa", "2"}, {"cuenta", cuenta}});
    for (int ano = 1; ano <= 3; ++ano) {
      const QString id = QString("000%1").arg(ano);
      insert(bd, "periodos_anuales", {{"id_periodo_anual", id}, {"idf_empresa", "2"}, {"ano", id}});
      for (int mes = 1; mes <= meses_por_ano; ++mes) {
        meses.push_back(id + QString("-%1").arg(mes, 2, 10, QChar('0')));
        insert(bd, "periodos_mensuales",
               {{"id_periodo_mensual", meses.back()},
                {"idf_periodo_anual", id},
                {"correlativo", mes},
                {"mes", QDate(2020 + ano, primer_mes, 1).addMonths(mes - 1)},
                {"periodo_abierto", "S"}});
      }
    }
    bd.commit();
  }

  void dar_un_paso() {
    const Text mes = meses[azar.bounded(int(meses.size()))];
    const int que = azar.bounded(4);
    if (!esta_cerrado(mes) && que == 0) return escribir(mes);
    // Closed months are opened less often than open ones are closed. Otherwise no whole year would ever be
    // closed.
    if (esta_cerrado(mes) && que > 0) return;
    const bool cierra = !esta_cerrado(mes);
    const Text primero = cierra ? primer_abierto(mes) : mes;
    EXPECT_EQ(cierra ? cerrar_mes(primero) : abrir_mes(mes), 1);
    comprobar(cierra ? primero : Text(null));
  }

  // Compares the balances with the journal. The stored balances of a closed month may be outdated while an
  // earlier month is open, so they are skipped. But from the month `cerrado_ahora` on they must be right,
  // because a closing also updates all later months.
  void comprobar(const Text& cerrado_ahora) {
    const std::map<QString, Cuentas> diario = saldos_del_diario(), guardados = saldos_guardados();
    bool sin_abiertos = true;
    for (const Text& mes : meses) {
      Cuentas leidos;
      const Saldos saldos = saldos_al_fin_del_mes(mes);
      for (const SaldoDeCuenta& s : *saldos) leidos[s.cuenta.text()] = s.saldo.text();
      EXPECT_EQ(leidos, diario.at(mes.text())) << mes.text().toStdString();

      const bool cerrado = esta_cerrado(mes);
      sin_abiertos = sin_abiertos && cerrado;
      if (cerrado && !sin_abiertos && !(mes >= cerrado_ahora)) continue;
      EXPECT_EQ(guardados.contains(mes.text()) ? guardados.at(mes.text()) : Cuentas(),
                cerrado ? diario.at(mes.text()) : Cuentas())
          << mes.text().toStdString();
    }
  }

 private:
  bool esta_cerrado(const Text& mes) {
    return bd.select("SELECT periodo_abierto FROM periodos_mensuales WHERE id_periodo_mensual = :mes", mes)
               .value_or("") == "N";
  }
  // Returns the first open month of the fiscal year to which `mes` belongs.
  Text primer_abierto(const Text& mes) {
    return bd
        .select(
            "SELECT MIN(id_periodo_mensual) FROM periodos_mensuales WHERE periodo_abierto = 'S' "
            "AND idf_periodo_anual = (SELECT idf_periodo_anual FROM periodos_mensuales WHERE "
            "id_periodo_mensual = :mes)",
            mes)
        .value_or(mes);
  }

  void escribir(const Text& mes) {
    const char* const cuentas[] = {"A", "B", "C"};
    const int una = azar.bounded(3);
    const Number cantidad = Decimal::scaled(azar.bounded(1, 1'000'000), 2);
    write_entry(bd, "FAC", QByteArray::number(++asientos), QDate(2024, 1, 1),
                {{cuentas[una], cantidad}, {cuentas[(una + 1) % 3], -cantidad}},
                {{"idf_periodo_mensual", mes}});
    bd.commit();
  }

  std::map<QString, Cuentas> saldos_del_diario() {
    std::map<QString, Cuentas> saldos;
    std::map<QString, Number> suma;
    for (const Text& mes : meses) {
      Text cuenta;
      Number cantidad;
      for (auto c =
               bd.cursor("SELECT d.idf_cuenta_contable, SUM(d.cantidad) FROM documentos_contables dc "
                         "JOIN detalles_de_diario d ON d.idf_documento_contable = dc.id_documento_contable "
                         "WHERE dc.idf_periodo_mensual = :mes GROUP BY 1",
                         mes);
           c.fetch(cuenta, cantidad);)
        suma[cuenta.text()] += cantidad;
      for (const auto& [una, saldo] : suma) saldos[mes.text()][una] = saldo.text();
      saldos[mes.text()];
    }
    return saldos;
  }

  std::map<QString, Cuentas> saldos_guardados() {
    std::map<QString, Cuentas> saldos;
    Text mes, cuenta;
    Number saldo;
    for (auto c = bd.cursor("SELECT idf_periodo_mensual, idf_cuenta_contable, saldo FROM saldos_mensuales");
         c.fetch(mes, cuenta, saldo);)
      saldos[mes.text()][cuenta.text()] = saldo.text();
    return saldos;
  }

  Connection& bd = conexionbd.of_bd();
  QRandomGenerator azar{quint32(testing::UnitTest::GetInstance()->random_seed())};
  std::vector<Text> meses;
  int asientos = 0;
};

const char* const estado = "SELECT periodo_abierto FROM periodos_mensuales WHERE id_periodo_mensual = :mes";

}  // namespace

TEST(CierreMensual, los_saldos_son_los_del_diario_por_cualquier_camino) {
  for (const auto& [meses_por_ano, primer_mes] : {std::pair(12, 1), std::pair(13, 7)}) {
    Oficina oficina;
    Camino camino(meses_por_ano, primer_mes);
    for (int paso = 0; paso < 80 && !testing::Test::HasFailure(); ++paso) camino.dar_un_paso();
  }
}

// The user closes February while another workstation is saving an entry into it. The closing must wait, and
// count this entry. January would prove nothing, because every closing locks the first month anyway.
TEST(CierreMensual, cuenta_lo_que_otra_estacion_guarda_en_ese_momento) {
  Oficina oficina;
  ASSERT_EQ(cerrar_mes("2024-01"), 1);
  Connection& otra = oficina.otra_estacion();
  otra.select("SELECT 1 FROM periodos_mensuales WHERE id_periodo_mensual = '2024-02' WITH LOCK");
  write_entry(otra, "FAC", "1", QDate(2024, 2, 5), {{"101001", 7}, {"401001", -7}});
  std::thread mas_tarde([&] {
    QThread::msleep(200);
    otra.commit();
  });
  EXPECT_EQ(cerrar_mes("2024-02"), 1);
  mas_tarde.join();
  EXPECT_EQ(oficina.valor("SELECT saldo FROM saldos_mensuales WHERE idf_cuenta_contable = '101001'"), 7);
}

TEST(CierreMensual, se_hace_entero_o_no_se_hace) {
  Oficina oficina;
  write_year_of_business(conexionbd.of_bd());
  const auto guardado = [&] {
    return oficina.valor(
        "SELECT (SELECT COUNT(*) || ' ' || COALESCE(SUM(saldo * saldo), 0) FROM saldos_mensuales) || ' ' || "
        "(SELECT SUM(IIF(periodo_abierto = 'N', correlativo * correlativo, 0)) FROM periodos_mensuales) "
        "FROM rdb$database");
  };
  constexpr struct {
    int (*hacer)(const Text& mes);
    const char* mes;
  } procesos[] = {{cerrar_mes, "2024-01"}, {cerrar_mes, "2024-02"}, {abrir_mes, "2024-01"}};
  for (const auto& proceso : procesos) {
    const Value antes = guardado();
    for (int paso = 1, fallo = 1; fallo; ++paso) {
      const FailingStatement falla(conexionbd.of_bd(), paso);
      const int respuesta = proceso.hacer(proceso.mes);
      fallo = falla.has_failed();
      EXPECT_EQ(respuesta, fallo ? -1 : 1) << paso;
      EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << paso;
      EXPECT_EQ(guardado() == antes, fallo) << paso;
    }
  }
}

// Old archives may contain months without a date, which the program can't number at its start.
TEST(CierreMensual, de_un_mes_sin_numero_dice_lo_que_le_falta) {
  Oficina oficina;
  conexionbd.of_bd().execute_and_commit(
      "UPDATE periodos_mensuales SET correlativo = NULL, mes = NULL WHERE id_periodo_mensual = '2024-05'");
  for (const auto proceso : {cerrar_mes, abrir_mes}) {
    EXPECT_EQ(proceso("2024-05"), -1);
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("El período no tiene número, porque le falta su fecha."));
  }
}

TEST(CierreMensual, la_pregunta_no_tapa_el_mes) {
  Oficina oficina;
  ASSERT_FALSE(
      oficina.otra_estacion().execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'N'"));
  auto ventana = oficina.abrir<w_proceso_abrir_cerrar_periodos>();
  ventana->move(0, 200);  // moves the list to where questions appear
  for (int mes = 1; mes <= 12; ++mes) {
    oficina.en_el_dialogo([&](Ventana& pregunta) {
      EXPECT_FALSE(pregunta->geometry().intersects(ventana->subject())) << mes;
      pregunta.pulsar("No");
    });
    ventana.tecla(Key::Enter).tecla(Key::Down);
  }
}

TEST(CierreMensual, no_se_hace_cuando_no_se_pudo_preguntar) {
  Oficina oficina;
  oficina.elegir("No");
  for (int paso = 1; oficina.pregunta() == ""; ++paso) {
    auto ventana = oficina.abrir<w_proceso_abrir_cerrar_periodos>();
    const FailingStatement falla(conexionbd.of_bd(), paso);
    ventana.tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(), falla.has_failed() ? "El disco está lleno." : "") << paso;
    EXPECT_EQ(oficina.valor(estado, "2024-01"), "S") << paso;
    ventana.cerrar();
  }
}

TEST(CierreMensual, una_lista_que_no_se_pudo_leer_se_lee_con_enter) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_proceso_abrir_cerrar_periodos>();
  {
    const FailingStatement falla(conexionbd.of_bd(), 1);
    ventana.tecla(Key::Enter);
  }
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  EXPECT_EQ(ventana.filas(), 0);
  ventana.tecla(Key::Enter);
  EXPECT_EQ(ventana.filas(), 12);
}

TEST(CierreMensual, se_hace_mes_por_mes_desde_el_teclado) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  for (const char* numero : {"1", "2"}) write_entry(otra, "FAC", numero, {2024, 1, 3}, {});
  ASSERT_FALSE(otra.execute_and_commit(
      "UPDATE periodos_mensuales SET nombre = NULLIF(nombre, 'Febrero de 2024'), sq_doctos_en_periodo = 2"));
  auto ventana = oficina.abrir<w_proceso_abrir_cerrar_periodos>();
  // The journal has grown, but its indexes can't be measured after the closing. The user isn't told, because
  // the month is closed all the same.
  const FailingStatement una_medida(conexionalternabd.of_bd(), 1);
  oficina.elegir("Si");
  ventana.tecla(Key::Enter);
  EXPECT_TRUE(una_medida.has_failed());
  EXPECT_EQ(oficina.pregunta(), "¿Está seguro que desea cerrar el período?\r\n\r\nEnero de 2024");
  EXPECT_EQ(ventana.celda("periodo_abierto"), "Cerrado");
  EXPECT_EQ(oficina.valor(estado, "2024-01"), "N");

  // March is refused before the user is asked to confirm, because February is open.
  ventana.tecla(Key::Down).tecla(Key::Down).tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(),
            "No puedo cerrar un período que tiene períodos abiertos antes. Cierre primero 02/2024.");
  EXPECT_EQ(ventana.celda("periodo_abierto"), "Abierto");

  oficina.elegir("Si");
  ventana.tecla(Key::Up).tecla(Key::Enter);
  oficina.elegir("Si");
  ventana.tecla(Key::Up).tecla(Key::Enter);
  EXPECT_EQ(oficina.pregunta(),
            "¿Está seguro que desea abrir el período Y TODOS los posteriores del año?\r\n\r\nEnero de 2024");
  EXPECT_EQ(oficina.valor(estado, "2024-02"), "S");

  oficina.elegir_empresa("2");
  ventana.tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema");
}
