// Counters that several workstations use at once.
#include "app/contadores.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <set>

#include "app/conexiones.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// Tests that counters give rising numbers without duplicates, also when two processes draw at
// once, a statement fails, stored counters are wrong or another workstation holds one. The
// document counter works on the caller's connection and belongs to its transaction, so the tests
// commit or roll back themselves. The company's counters take no connection: they use
// conexionalternabd and keep each number at once. `Estacion` runs by itself as a test, and is also
// what `Contadores` starts twice to compare the numbers of both processes.
constexpr int veces = 300;

// Starts another workstation: this same program, which runs only `Estacion`.
std::unique_ptr<QProcess> otra_estacion(const TestDatabase& libros) {
  auto estacion = std::make_unique<QProcess>();
  QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
  // Makes the child draw from these shared books instead of its own, and print its numbers.
  ambiente.insert("LIBROS", libros.path());
  estacion->setProcessEnvironment(ambiente);
  estacion->start(QCoreApplication::applicationFilePath(), {"--gtest_filter=Estacion.*"});
  return estacion;
}

}  // namespace

TEST(Estacion, cada_documento_recibe_un_numero_mayor) {
  const TestDatabase propios;
  const QString libros = qEnvironmentVariable("LIBROS", propios.path());
  for (auto* conexion : {&conexionbd, &conexionalternabd})
    ASSERT_TRUE(conexion->of_bd().open(libros, "SYSDBA", ""));
  QStringList numeros;
  for (int i = 0, documento = 0, mes = 0; i < veces; ++i) {
    // `exchange` stores the new number and returns the one before. As both start at 0, a failure
    // in the first round, which gives 0 or -1, breaks the test too.
    const int documento_anterior =
        std::exchange(documento, f_sq_documentos_en_periodo("2024-05", conexionbd.of_bd()));
    // Keeps the number and lets go of the counter. Without it, the other workstation would wait
    // and then get -1.
    conexionbd.of_bd().commit();
    const int mes_anterior = std::exchange(mes, f_sq_periodos_mensuales("0000000001"));
    EXPECT_GT(documento, documento_anterior);
    EXPECT_GT(mes, mes_anterior);
    numeros << QString("documento %1").arg(documento) << QString("mes %1").arg(mes);
  }
  if (qEnvironmentVariableIsSet("LIBROS")) std::puts(qUtf8Printable(numeros.join('\n')));
  conexionbd.of_desconectar();
  conexionalternabd.of_desconectar();
}

TEST(Contadores, dos_estaciones_nunca_reciben_el_mismo_numero) {
  const TestDatabase libros;
  // Both start before the loop waits for either, so that they draw at the same time.
  const auto una = otra_estacion(libros), otra = otra_estacion(libros);
  std::set<QString> numeros;
  for (QProcess* estacion : {una.get(), otra.get()}) {
    ASSERT_TRUE(estacion->waitForFinished(120'000));
    const QString salida = estacion->readAllStandardOutput();
    ASSERT_EQ(estacion->exitCode(), 0) << salida.toStdString();
    for (const QString& linea : salida.split('\n'))
      if (linea.startsWith("documento ") || linea.startsWith("mes ")) numeros.insert(linea);
  }
  // Two workstations draw 300 numbers from each of two counters, which makes 1200 lines. The set
  // drops duplicates, so a number given twice makes it smaller.
  EXPECT_EQ(numeros.size(), 2 * 2 * veces);
  // The highest numbers prove that none was left out. Months begin at 13, because the company already had 12.
  EXPECT_TRUE(numeros.contains(QString("documento %1").arg(2 * veces)));
  EXPECT_TRUE(numeros.contains(QString("mes %1").arg(12 + 2 * veces)));
}

TEST(Contadores, el_numero_de_un_documento_que_no_se_salva_queda_libre) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", bd), 1);
  bd.rollback();
  // The rollback has returned the 1. The next call gives 2 without a commit, because a transaction
  // sees its own draws.
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", bd), 1);
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", bd), 2);
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-06", bd), 1);
  EXPECT_EQ(f_sq_documentos_en_periodo("no existe", bd), 0);
}

TEST(Contadores, los_de_la_empresa_se_dan_de_una_vez) {
  Oficina oficina;
  EXPECT_EQ(f_sq_anos_fiscales("0000000001"), 2);
  EXPECT_EQ(f_sq_anos_fiscales("0000000001"), 3);
  EXPECT_EQ(f_sq_anos_fiscales("no existe"), 0);
  // Nothing here commits, yet the 3 is stored, and the call for an unknown company hasn't changed
  // it.
  EXPECT_EQ(oficina.valor("SELECT sq_anos_fiscales FROM empresas"), 3);
}

// If a failed number kept the company locked, nobody could save its accounts or take another number.
TEST(Contadores, un_numero_que_no_se_pudo_dar_no_deja_la_empresa_bloqueada) {
  Oficina oficina;
  int paso = 0;
  // Makes the first statement fail, then the second, and so on. The loop ends with the first run
  // that gives a number, when `paso` is beyond the last statement.
  for (bool fallo = true; fallo;) {
    const FailingStatement falla(conexionalternabd.of_bd(), ++paso);
    fallo = f_sq_anos_fiscales("0000000001") < 0;
    EXPECT_EQ(fallo, falla.has_failed());
    EXPECT_EQ(conexionalternabd.of_bd().sqlerrtext(), fallo ? "El disco está lleno." : "") << paso;
    EXPECT_FALSE(conexionalternabd.of_bd().has_work()) << paso;
  }
  // Proves that at least two different statements were made to fail.
  EXPECT_GT(paso, 2);
}

// An archive may bring books whose counters are missing or too low.
TEST(Contadores, ninguno_da_un_numero_que_los_libros_ya_tienen) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  write_entry(otra, "FAC", "1", QDate(2024, 5, 3), {}, {{"secuencia_mes_fiscal", 7}});
  // A year that isn't a number must not disturb the search for the highest one.
  insert(otra, "periodos_anuales",
         {{"id_periodo_anual", "x"}, {"idf_empresa", "0000000001"}, {"ano", "sin"}});
  for (const char* contador : {"NULL", "3"}) {
    for (const char* sql : {"UPDATE empresas SET sq_anos_fiscales = %1, sq_periodos_mensuales = %1",
                            "UPDATE periodos_mensuales SET sq_doctos_en_periodo = %1",
                            "UPDATE periodos_anuales SET ano = '0005' WHERE id_periodo_anual = '2024'"})
      ASSERT_GT(otra.execute(QString(sql).replace("%1", contador)), 0);
    ASSERT_FALSE(otra.commit());
    if (contador != Text("NULL")) {  // the program's start corrects the 3, which is too low
      EXPECT_FALSE(poner_contadores_al_dia() || conexionbd.of_bd().commit());
    }
    // Each number is one above the highest in the books, whether the counter was null or 3: year
    // 0005 gives 6, twelve months give 13, and sequence 7 gives 8.
    EXPECT_EQ(f_sq_anos_fiscales("0000000001"), 6);
    EXPECT_EQ(f_sq_periodos_mensuales("0000000001"), 13);
    EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", conexionbd.of_bd()), 8);
    // Lets go of the month, which the other workstation updates in the next round.
    conexionbd.of_bd().rollback();
  }
}

TEST(Contadores, una_estacion_que_no_suelta_el_suyo_no_detiene_a_las_demas) {
  Oficina oficina;
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", oficina.otra_estacion()), 1);
  QElapsedTimer espera;
  espera.start();
  // The other workstation hasn't committed its number, so this call has to wait, and must give up
  // with -1 and an error text.
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", conexionbd.of_bd()), -1);
  EXPECT_LT(espera.elapsed(), 15'000);
  EXPECT_NE(conexionbd.of_bd().sqlerrtext().text(), "");
}
