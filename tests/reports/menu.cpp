// The reports as sheets of the program, opened from its menu.
#include "app/globales.h"
#include "runtime/files/settings.h"
#include "runtime/window/frame.h"
#include "tests/reports/reportes.h"

TEST_F(Reportes, se_abren_desde_el_menu) {
  EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
  oficina.elegir_empresa("");
  oficina.en_el_dialogo([](Ventana& dialogo) {
    dialogo.escribir("usuario", "admin").tecla(Key::Enter).teclear("secreto").tecla(Key::Enter);
  });
  oficina.elegir("Comercial El Roble");
  Ventana marco = oficina.abrir("w_ruzavoz_frame");
  auto& frame = dynamic_cast<Frame&>(*marco.operator->());

  const struct {
    const char *opcion, *titulo;
  } casos[] = {
      {"m_balancedesaldos", "Balance de Saldos"},
      {"m_inventarios", "Libro de Inventarios"},
      {"m_balancegeneral", "Balance General"},
      {"m_estadoderesultados", "Estado de resultados"},
      {"m_edr_detallado_1sem", "Estado de resultados detallado por mes"},
      {"m_edr_por_mes_ano", "Estado de resultados detallado por mes"},
      {"m_estadodeorígenesyaplicacionesdeefectivo", "Estado de Origen y Aplicación de los Fondos"},
      {"m_estadodeflujodeefectivo", "Estado de Flujo de Efectivo"},
      {"m_diariodetallado", "Libro Diario"},
      {"m_diariodealladoconnombresdecuentas", "Libro Diario con nombres de las cuenta"},
      {"m_diariodetalladoconnombresdecuentasporfechadedocumentos",
       "Libro Diario con nombres de las cuentas y ordenado por fecha del documento"},
      {"m_aplicaciónnetadecuentasenunaño", "Efecto neto mensual por cuenta"},
  };
  for (const auto& [opcion, titulo] : casos) {
    oficina.en_el_dialogo([](Ventana& dialogo) {
      for (const char* mes : {"periodo_inicio", "periodo_final"}) hoja(dialogo).set(1, mes, "2024-05");
      hoja(dialogo).set(1, "ano", "2024");
      dialogo.pulsar("Ejecutar el reporte");
    });
    EXPECT_TRUE(frame.menu().choose(opcion)) << opcion;
    esperar();
    ASSERT_TRUE(frame.active_sheet()) << opcion;
    const Ventana reporte(frame.active_sheet());
    EXPECT_EQ(reporte.titulo(), titulo);
    EXPECT_GT(reporte.filas(), 0) << opcion;
  }
  oficina.elegir("Si");
  marco.cerrar();
}
