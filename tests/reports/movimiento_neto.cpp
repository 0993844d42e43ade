// The net movement of each account, month by month.
#include "reports/analysis/wr_neto_mensual_de_cuentas_por_ano.h"
#include "tests/reports/reportes.h"
#include "tests/support/page_text.h"

TEST_F(Reportes, el_movimiento_neto_muestra_un_mes_en_cada_columna) {
  // The answers are handed over before the report opens, because its dialog asks for them during
  // opening. The sheet is then compared with a stored page.
  contestar({{"cuenta_inicial", "101001"},
             {"cuenta_final", "301001"},
             {"periodo_inicio", "Enero"},
             {"periodo_final", "Marzo"}});
  auto reporte = oficina.abrir<wr_neto_mensual_de_cuentas_por_ano>();
  EXPECT_PAGE(page_as_text(hoja(reporte)), "movimiento_neto.txt");
}
