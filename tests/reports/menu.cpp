// The reports as sheets of the program, opened from its menu.
#include "app/globales.h"
#include "runtime/files/settings.h"
#include "runtime/window/frame.h"
#include "runtime/window/unattended.h"
#include "tests/reports/reportes.h"

TEST_F(Reportes, se_abren_desde_el_menu) {
  EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
  // The answers below name this bank account, so the bank reports have something to show.
  insert(oficina.otra_estacion(), "cuentasbancarias",
         {{"id_cuentabancaria", "BA"}, {"idf_empresa", gs_id_empresa}, {"nombre", "Banco del Altiplano"}});
  // If a supplier were a small taxpayer, the older purchase books would show a message about his VAT.
  oficina.otra_estacion().execute("UPDATE clientes_y_proveedores SET pequeno_contribuyente = 'N'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  oficina.elegir_empresa("");
  Ventana marco = oficina.entrar();
  // The cast to a reference throws if the main window is not a Frame, so the test stops here.
  auto& frame = dynamic_cast<Frame&>(*marco.operator->());

  const struct {
    const char *opcion, *titulo;
    // Most reports ask something before they open, so only the exceptions write false.
    bool pregunta = true;
  } casos[] = {
      {"m_balancedesaldos", "Balance de Saldos"},
      {"m_inventarios", "Libro de Inventarios"},
      {"m_balancegeneral", "Balance General"},
      {"m_estadoderesultados", "Estado de resultados"},
      {"m_edr_detallado_1sem", "Estado de resultados detallado por mes"},
      {"m_edr_por_mes_ano", "Estado de resultados detallado por mes"},
      {"m_estadodeorígenesyaplicacionesdeefectivo", "Estado de Origen y Aplicación de los Fondos"},
      {"m_estadodeflujodeefectivo", "Estado de Flujo de Efectivo"},
      {"m_listadosdeempresas", "Listado de empresas en la base de datos", false},
      {"m_listado_de_cuentas_contables", "Listado de cuentas contables", false},
      {"m_clasificacion_cuentas_fde", "Clasificación cuentas Estado de Flujo de Efectivo", false},
      {"m_listadocondescripción", "Listado de documentos"},
      {"m_listadoconlibrador", "Listado de documentos"},
      {"m_listadodeuntipodedocumento", "Listado de documentos de un tipo"},
      {"m_diarioresumido", "Libro Diario resumido"},
      {"m_mayordetallado", "Mayor"},
      {"m_mayordetalladoordenfechadoctos", "Mayor ordenado por fecha de documentos"},
      {"m_mayorresumido", "Mayor"},
      {"m_ivacomprasversionampliada", "IVA compras"},
      {"m_ivaventasversionampliada", "IVA Ventas"},
      {"m_ivaventasconsolidadopordía", "IVA Ventas"},
      {"m_librodecompras", "IVA Compras"},
      {"m_librodeventas", "IVA Ventas"},
      {"m_ivacomprasversiónampliada", "IVA compras versión ampliada"},
      {"m_matrizdecomprasproveedoresvrsmeses", "Matriz de Compras. Proveedores vrs Meses"},
      {"m_saldosdecxp", "Saldos de CxP"},
      {"m_estadodecuentadeunproveedor", "Estado de cuenta de un proveedor"},
      {"m_matrizdeventasclientesvrsmeses", "Matriz de ventas. Clientes vrs Meses"},
      {"m_saldosdecxc", "Saldos de CxC"},
      {"m_estadodecuentadeuncliente", "Estado de cuenta de un cliente"},
      {"m_diariodetallado", "Libro Diario"},
      {"m_diariodealladoconnombresdecuentas", "Libro Diario con nombres de las cuentas"},
      {"m_diariodetalladoconnombresdecuentasporfechadedocumentos",
       "Libro Diario con nombres de las cuentas y ordenado por fecha del documento"},
      {"m_aplicaciónnetadecuentasenunaño", "Efecto neto mensual por cuenta"},
      {"m_saldosdefindemes", "Saldos mensuales de las cuentas"},
      {"m_movimientodeunacuenta", "Movimiento de cuenta"},
      {"m_movimientodeunacuentaentredosfechas", "Movimiento de cuenta entre dos fechas"},
      {"m_movimientodeunacuentaenunperiodo", "Movimientos de una cuenta bancaria en un periodo"},
      {"m_conciliación", "Conciliación de una cuenta bancaria"},
      {"m_gráficadegastos", "Gráfica de Cuentas de Gastos o Costos  en un Periodo"},
      {"m_mov_cta_varios_perios", "Gráfica de Gastos o Costos  Mensuales"},
      {"m_estadísticas", "Estadísticas de documentos operados"},
      {"m_estadísticasdedocumentosoperadosporempresa", "Documentos operados por empresa"},
      {"m_exportaciondedatosparahojaselectrónicas",
       "Exportacion de datos para  usar con tablas dinámicas y filtros (Excel, OpenOffice y LibreOffice)"},
      {"m_exportaciondedatosaexcelsolodocumentos", "Exportacion de datos para Excel. Sin contabilidad"},
  };
  // One list serves all dialogs. Each dialog is given every answer, including those for fields
  // that it does not have. The periods and the accounts begin and end with the same value, so a
  // range covers one month or one account.
  const std::vector<Field> respuestas{{"periodo_inicio", "2024-05"},
                                      {"periodo_final", "2024-05"},
                                      {"ano", "2024"},
                                      {"fecha_inicio", QDate(2024, 1, 1)},
                                      {"fecha_final", QDate(2024, 12, 31)},
                                      {"documento", "COM"},
                                      {"cuenta_inicial", "101002"},
                                      {"cuenta_final", "101002"},
                                      {"cuentabancaria", "BA"},
                                      {"nit", "576937-K"}};
  std::set<QString> archivos;  // the proposed file names, in lower case; all must differ
  // Replaces the file dialog for the whole loop. Names are compared in lower case because some
  // file systems do not tell capitals apart, and two reports would then write to one file. The
  // empty answer cancels, so nothing is written.
  unattended().at_file_dialog = [&](const Text&, const Text& propuesto) -> Text {
    EXPECT_TRUE(archivos.insert(propuesto.text().toLower()).second) << propuesto.text().toStdString();
    return "";
  };
  for (const auto& [opcion, titulo, pregunta] : casos) {
    // The dialog's answer is prepared only for a report that asks. Otherwise it would stay behind
    // and meet the dialog of a later report.
    if (pregunta)
      oficina.en_el_dialogo([&](Ventana& dialogo) {
        for (const auto& [campo, valor] : respuestas) hoja(dialogo).set(1, campo, valor);
        dialogo.pulsar("Ejecutar el reporte");
      });
    // The option is chosen by its name in the menu, so this also proves that the menu leads to the
    // right report.
    EXPECT_TRUE(frame.menu().choose(opcion)) << opcion;
    esperar();
    // This stops the test if no sheet opened, because the lines below use the window.
    ASSERT_TRUE(frame.active_sheet()) << opcion;
    const Ventana reporte(frame.active_sheet());
    EXPECT_EQ(reporte.titulo(), titulo);
    // An empty report would open with the right title too, so the rows are counted.
    EXPECT_GT(reporte.filas(), 0) << opcion;
    // Exporting makes the report propose a file name, which the function above collects.
    trigger(*reporte.operator->(), "ue_excel");
  }
  // The check inside the dialog finds repeated names, but not a report that never asked for one.
  // As many names as cases means that each report proposed its own.
  EXPECT_EQ(archivos.size(), std::size(casos));
  // The answer to the question that closing the program asks; it must be ready before cerrar().
  oficina.elegir("Si");
  marco.cerrar();
}
