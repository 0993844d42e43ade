// Numbers that several workstations draw at the same moment.
#include "app/contadores.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <map>
#include <set>

#include "app/conexiones.h"
#include "tests/driver/oficina.h"

namespace {

constexpr int veces = 100;

// A workstation is this same program, run for the one test that draws numbers.
std::unique_ptr<QProcess> otra_estacion(const QString& base_de_datos) {
  auto estacion = std::make_unique<QProcess>();
  QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
  ambiente.insert("BASE_DE_DATOS", base_de_datos);
  estacion->setProcessEnvironment(ambiente);
  estacion->start(QCoreApplication::applicationFilePath(),
                  {"--gtest_filter=Estacion.*", "--gtest_also_run_disabled_tests"});
  return estacion;
}

}  // namespace

TEST(Estacion, DISABLED_salva_documentos) {
  const QString base_de_datos = qEnvironmentVariable("BASE_DE_DATOS");
  for (auto* conexion : {&conexionbd, &conexionalternabd})
    ASSERT_TRUE(conexion->of_bd().open(base_de_datos, "SYSDBA", ""));
  for (int i = 0; i < veces; ++i) {
    const int documento = f_sq_documentos_en_periodo("2024-05", conexionbd.of_bd());
    conexionbd.of_bd().commit();
    std::printf("mes %d\nempresa %d\n", documento, f_sq_periodos_mensuales("0000000001"));
  }
}

TEST(Contadores, dos_estaciones_nunca_reciben_el_mismo_numero) {
  const TestDatabase libros;
  const auto una = otra_estacion(libros.path()), otra = otra_estacion(libros.path());
  std::map<QString, std::set<int>> numeros;
  for (QProcess* estacion : {una.get(), otra.get()}) {
    ASSERT_TRUE(estacion->waitForFinished(120'000));
    const QString salida = estacion->readAllStandardOutput();
    ASSERT_EQ(estacion->exitCode(), 0) << salida.toStdString();
    for (const QString& linea : salida.split('\n'))
      if (linea.startsWith("mes ") || linea.startsWith("empresa "))
        numeros[linea.section(' ', 0, 0)].insert(linea.section(' ', 1).toInt());
  }
  // The month begins with 1, the company had 12 months.
  EXPECT_EQ(numeros["mes"].size(), 2 * veces);
  EXPECT_EQ(*numeros["mes"].rbegin(), 2 * veces);
  EXPECT_EQ(numeros["empresa"].size(), 2 * veces);
  EXPECT_EQ(*numeros["empresa"].rbegin(), 12 + 2 * veces);
}

TEST(Contadores, el_numero_de_un_documento_que_no_se_salva_queda_libre) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", bd), 1);
  bd.rollback();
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
  EXPECT_EQ(oficina.valor("SELECT sq_anos_fiscales FROM empresas"), 3);
}

TEST(Contadores, una_estacion_que_no_suelta_el_suyo_no_detiene_a_las_demas) {
  Oficina oficina;
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", oficina.otra_estacion()), 1);
  QElapsedTimer espera;
  espera.start();
  EXPECT_EQ(f_sq_documentos_en_periodo("2024-05", conexionbd.of_bd()), -1);
  EXPECT_LT(espera.elapsed(), 15'000);
  EXPECT_NE(conexionbd.of_bd().sqlerrtext().text(), "");
}
