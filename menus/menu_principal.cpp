// The main menu, item by item, in the order of the screen.
#include "menus/menu_principal.h"

#include "app/globales.h"
#include "menus/comandos.h"
#include "runtime/window/keys.h"
#include "runtime/window/services.h"

namespace {

// Copied into `.tag` as a plain mark; nothing here acts on it. Submenu headings carry it as well
// as single items, and some items under a marked heading have no tag of their own, such as
// m_conciliación under m_bancos. Moving such an item to an unmarked heading would lose the
// condition, so give it the tag when you move it.
const Text con_empresa = "Empresa=S";  // for menu items that need an open company
// Used by one item, m_restaurarbackup. An item with neither tag, such as m_usuarios, states no
// condition about the company, so leaving the tag out is a third choice and not the same as this
// one.
const Text sin_empresa = "Empresa=N";  // for menu items that work only while no company is open

// A separator has a name too, so it can be found like other items. Pass false when the items
// around it are hidden, or two lines would meet on the screen: in configuracion(), m_2012117_1157
// is followed only by a hidden item and then by the visible line m_0908172303.
MenuItem linea(const char* nombre, bool visible = true) {
  // C++ wants designated members in the order in which the struct declares them, and those left
  // out keep their defaults. When you add a member to an item in this file, put it in its place:
  // for example `.tag` before `.help`, then `.key`, `.visible` and `.enabled`, with `.items` at
  // the end.
  return {.name = nombre, .text = "-", .visible = visible};
}

// clang-format off
MenuItem archivo() {
  // The variants at the end of the file look up m_file, m_print, m_print_query and m_exit by these
  // names, so rename them in both places. The text after \t is only part of the caption, while
  // `.key` holds the key itself: to move "Cerrar" from Ctrl+F4, change both. Two items run a
  // command of their own and therefore name their window in `.opens`; the abre() items give it as
  // the first argument.
  return {.name = "m_file", .text = "&Archivo", .items = {
    {.name = "m_mejoraderendimiento", .text = "Mejora de rendimiento", .command = mejorar_rendimiento},
    abre("w_configuracion_sistema", {.name = "m_configuracionsistema", .text = "Valores globales"}),
    {.name = "m_new", .text = "Ingreso de documentos\tCtrl+D", .help = "Abrir una pantalla de operación de documentos contables", .visible = false, .enabled = false},
    linea("m_110630_1430", false),
    {.name = "m_open", .text = "&Abrir...\tF3", .help = "Abrir un documento ya existente en el sistema", .key = Key::F3, .visible = false, .enabled = false},
    avisa("ue_close", {.name = "m_close", .text = "&Cerrar\tCtrl+F4", .help = "Cerrar el documento actual", .key = Key::WithCtrl + Key::F4, .visible = false}),
    linea("m_dash1"),
    avisa("ue_print", {.name = "m_print", .text = "Imprimir", .help = "Imprimir el documento actual", .visible = false, .enabled = false}),
    avisa("ue_print_query", {.name = "m_print_query", .text = "&Imprimir...\tCtrl+P", .help = "Imprimir el documento actual", .key = Key::WithCtrl + 'P', .visible = false, .enabled = false}),
    {.name = "m_printersetup", .text = "Configuración de impresión", .help = "Configuración de impresión", .command = choose_default_printer},
    linea("m_200503020000"),
    {.name = "m_calculadoras", .text = "Calculadoras", .items = {
      {.name = "m_calculadoradelsistema", .text = "Calculadora del sistema", .button = {"calcfinanciera.png", "Calculadora", 80}, .command = start_calculator},
      abre("w_calculadora_facturas_especiales", {.name = "m_calculadoradefacturasespeciales", .text = "Calculadora de facturas especiales", .help = "Calculadora de facturas especiales", .button = {"compute5!", "Calc FE", 90}}),
    }},
    linea("m_dash2"),
    abre("w_a_ruzavoz_toolbars", {.name = "m_toolbars", .text = "&Barras de botones...", .help = "Barras de botones"}),
    linea("m_110701_1616"),
    abre("f_exportar_datos_empresa", {.name = "m_exportarlosdatosdeunaempresa", .text = "Exportar los datos de una empresa", .help = "Exportar los datos de la empresa que se seleccione para tal fin", .button = {"tousb1_16x16.png", "Exportar", 900}}),
    {.name = "m_importarlosdatosdeunaempresa", .text = "Importar los datos de una empresa", .command = importar_una_empresa, .opens = "w_importar_una_empresa_version_2"},
    abre("w_eliminar_una_empresa", {.name = "m_eliminarunatotalmenteunaempresa", .text = "Eliminar los datos de una empresa"}),
    linea("m_121011071801"),
    abre("f_backup_v2", {.name = "m_backupdetodalabasededatos", .text = "Backup interno", .button = {"backup1_16x16.png", "Backup", 990}}),
    {.name = "m_restaurarbackup", .text = "Restaurar backup interno", .tag = sin_empresa, .command = restaurar_backup, .opens = "w_backup_v2_restaurar"},
    linea("m_dash3"),
    avisa("ue_terminar", {.name = "m_exit", .text = "S&alir", .help = "Salir del programa", .button = {"exit!", "Terminar,Terminar la aplicación", 1000, true}}),
  }};
}

// "Empresas" and "Usuarios" carry no tag, so they don't ask for an open company, and the first
// company can be entered while there is none. The tagged items below them do ask for one. The item
// for groups of companies is hidden together with the line above it; show both or neither.
MenuItem configuracion() {
  // Item names may contain accented letters, as here. A name is an ordinary string, so code that
  // looks for this item must spell it with the accent, and the source files must share one
  // encoding.
  return {.name = "m_definición", .text = "&Configuración", .items = {
    abre("w_empresas", {.name = "m_crearyredefinirempresas", .text = "Empresas", .help = "Creación y modificación de empresas"}),
    abre("w_usuarios", {.name = "m_usuarios", .text = "Usuarios"}),
    abre("w_clientes_y_proveedores", {.name = "m_clientesyproveedores", .text = "Clientes y proveedores", .tag = con_empresa, .help = "Clientes y proveedores", .button = {"cliente1_16x16.png", "Proveedores", 70}}),
    linea("m_2012117_1157", false),
    abre("w_grupos_de_empresas", {.name = "m_grupodeempresas", .text = "(Invisible) Grupo de empresas (Usuarios avanzados)", .visible = false}),
    linea("m_0908172303"),
    abre("w_sucursales", {.name = "m_sucursalesenfuturasversiones", .text = "Sucursales", .tag = con_empresa}),
    abre("w_cuentas_contables", {.name = "m_nomenclatura", .text = "Catálogo de cuentas contables", .tag = con_empresa}),
    abre("w_cuentasbancarias", {.name = "m_cuentasbancarias", .text = "Cuentas bancarias", .tag = con_empresa}),
    abre("w_documentos", {.name = "m_documentosquemanejalaempresa", .text = "Tipos de documentos", .tag = con_empresa}),
    linea("m_200410061245"),
    abre("w_periodos_fiscales", {.name = "m_períodoscontables", .text = "Períodos contables anuales y mensuales ", .tag = con_empresa}),
  }};
}

// The helper decides what a second click does. With hoja(), "Ingreso de documentos" opens one more
// sheet, so several documents can be worked on side by side; with abre(), "Conciliaciones" brings
// the window that is already open to the front. Changing the company is left to the frame through
// avisa(), which runs the event only after the click has been handled.
MenuItem operacion() {
  // The third value of a button is its `.order`, which m_resultados writes out by name. The
  // numbers form one series across all the menus: 1 for "Operar" here, 60 for "Empresa", 70 for
  // "Proveedores" in configuracion(), up to 1000 for "Terminar" in archivo(). Choose the number of
  // a new button by looking at the other menus too, not just at its own.
  return {.name = "m_operación", .text = "&Operación", .items = {
    avisa("ue_seleccionar_empresa", {.name = "m_cambiardeempresa", .text = "Cambiar empresa", .help = "Cambiar empresa", .button = {"change1_16x16.png", "Empresa", 60, true}}),
    linea("m_200507081947"),
    hoja("w_documentos_contables", {.name = "m_ingresodedocumentos", .text = "Ingreso de documentos", .tag = con_empresa, .help = "Operar documentos", .button = {"thunder16x16.png", "Operar", 1}}),
    abre("w_reconciliacion", {.name = "m_conciliaciones", .text = "Conciliaciones", .tag = con_empresa}),
    abre("w_notas", {.name = "m_notas", .text = "Notas", .button = {"notas16x16.png", "Notas", 885}}),
    linea("m_200507081949"),
    abre("w_consulta_documentos", {.name = "m_consultayreversión", .text = "Consulta y reversión de documentos", .tag = con_empresa}),
    abre("w_consulta_detalles_de_diario", {.name = "m_consultadedetallesdellibrodediario", .text = "Consulta de detalles del libro de diario", .tag = con_empresa}),
  }};
}

// `.enabled = false` is a state of its own beside the tag: m_cierreanual has both. The variants
// below enable only the two print items, so this one leaves all three menu functions disabled, as
// m_balancegeneral and m_estadoderesultados do in reportes().
MenuItem procesos() {
  return {.name = "m_procesos", .text = "&Procesos", .items = {
    abre("w_proceso_renumerar_periodo_mensual", {.name = "m_renumerarlosdocumentosdeunperíodomensua", .text = "Renumerar los documentos de un período mensual", .tag = con_empresa}),
    linea("m_121227_1103"),
    abre("w_proceso_abrir_cerrar_periodos", {.name = "m_cierremensualabrirocerrarunperíodomensual", .text = "Cierre mensual. Abrir o cerrar un período mensual", .tag = con_empresa}),
    abre("w_cierre_anual", {.name = "m_cierreanual", .text = "Cierre anual. Generación de asiento contable de cierre", .tag = con_empresa, .enabled = false}),
  }};
}

// Not a menu of the bar but the first submenu of reportes(). Apart from the separators, it is the
// only direct entry there without con_empresa, and its items have no tag either, so these lists
// don't ask for an open company. A report on the open company placed here would need its own tag.
MenuItem listados() {
  return {.name = "m_listadosdeempresas22", .text = "Listados varios", .items = {
    hoja("wr_listado_empresas", {.name = "m_listadosdeempresas", .text = "Listado de empresas"}),
    hoja("wr_estadisticas_todas_las_empresa", {.name = "m_estadísticasdedocumentosoperadosporempresa", .text = "Estadística de documentos operados por empresa"}),
    hoja("wr_listado_nits_problema", {.name = "m_listadodenitsqueconvienerevisar", .text = "Listado de NITs que conviene revisar"}),
  }};
}

// A submenu of reportes(), which complements the libro_de_iva() items there. If the company has
// branches, "IVA compras" opens wr_iva_credito_v3_sucursal for one branch, and the consolidated
// item here is the way to wr_iva_credito_v3 for the whole company. Without branches, "IVA compras"
// already opens wr_iva_credito_v3. The items made with hoja() open the same class in both cases.
MenuItem otros_libros_de_iva() {
  // The classes of the two consolidated books, wr_iva_credito_v3 and wr_iva_debito_v2, are also
  // the first arguments of libro_de_iva() in reportes(). If a newer class replaces one of them,
  // change both places, or companies with and without branches would get different books.
  return {.name = "m_ivacomprasyventasversionesantiguas", .text = "IVA compras y ventas (otros reportes)", .tag = con_empresa, .items = {
    libro_de_iva_consolidado("wr_iva_credito_v3", {.name = "m_ivacomprasconsolidado", .text = "IVA compras consolidado (Integra todas las compras en un solo reporte)", .tag = con_empresa}),
    libro_de_iva_consolidado("wr_iva_debito_v2", {.name = "m_ivaventasconsolidado", .text = "IVA ventas consolidado (Integra todas las ventas en un solo reporte)", .tag = con_empresa}),
    linea("m_20120812_1908"),
    hoja("wr_iva_credito", {.name = "m_librodecompras", .text = "IVA compras (Versión antigua)", .tag = con_empresa, .help = "IVA Compras"}),
    hoja("wr_iva_debito", {.name = "m_librodeventas", .text = "IVA ventas (Versión antigua)", .tag = con_empresa, .help = "IVA Ventas"}),
    linea("m_120811_1823"),
    hoja("wr_iva_credito_v2", {.name = "m_ivacomprasversiónampliada", .text = "IVA compras (Versión ampliada)", .tag = con_empresa}),
  }};
}

// Its reports open as sheets, so the same report can be open twice, for instance to compare two
// periods. The VAT books go through libro_de_iva(), which takes two classes and picks one by
// whether the company has branches; a new book of that kind needs both. Under m_balancesdesaldos
// only the heading is hidden: its item has no `.visible = false`, so it would appear as soon as
// the heading is shown.
MenuItem reportes() {
  // The heading has a button but no command: `.drops_down` makes the button offer the submenu
  // instead. Its order, 800, falls between "Calc FE" with 90 and "Notas" with 885. Several reports
  // below have buttons without a number, which keep the default order.
  return {.name = "m_resultados", .text = "&Reportes", .help = "Reportes", .button = {.picture = "report!", .text = "Reportes", .order = 800, .drops_down = true}, .items = {
    listados(),
    linea("m_1109262157"),
    {.name = "m_listado_carta_de_cuenta", .text = "Catálogos de cuentas", .tag = con_empresa, .help = "Catálogos de cuentas", .items = {
      hoja("wr_nomenclatura", {.name = "m_listado_de_cuentas_contables", .text = "Listado completo de cuentas contables"}),
      hoja("wr_nomenclatura_fde", {.name = "m_clasificacion_cuentas_fde", .text = "Clasificación de cuentas para el estado de flujo de efectivo"}),
    }},
    {.name = "m_listadodedocumentos", .text = "Listado de documentos", .tag = con_empresa, .items = {
      hoja("wr_listado_de_documentos", {.name = "m_listadocondescripción", .text = "Listado con descripción", .tag = con_empresa, .help = "Listado de documentos", .button = {"custom070!", "Documentos"}}),
      hoja("wr_listado_de_documentos_librado", {.name = "m_listadoconlibrador", .text = "Listado con librado", .tag = con_empresa}),
      hoja("wr_listado_de_documentos_un_tipo", {.name = "m_listadodeuntipodedocumento", .text = "Listado de un tipo de documento", .tag = con_empresa}),
    }},
    linea("m_200410141229"),
    {.name = "m_movimientosdecuenta", .text = "Movimientos de cuenta", .tag = con_empresa, .items = {
      hoja("wr_movimiento_de_una_cuenta", {.name = "m_movimientodeunacuenta", .text = "Movimiento de cuenta", .tag = con_empresa, .button = {"custom003!", "Movimiento"}}),
      hoja("wr_movimiento_cuenta_contable_fechas", {.name = "m_movimientodeunacuentaentredosfechas", .text = "Movimiento de una cuenta entre dos fechas"}),
      hoja("wr_neto_mensual_de_cuentas_por_ano", {.name = "m_aplicaciónnetadecuentasenunaño", .text = "Efecto neto mensual por cuenta", .tag = con_empresa}),
      hoja("wr_saldos_mensuales_de_cuentas", {.name = "m_saldosdefindemes", .text = "Saldos de fin de mes de las cuentas", .tag = con_empresa}),
    }},
    hoja("wr_balance_de_saldos", {.name = "m_balancedesaldos", .text = "Balance de saldos", .tag = con_empresa, .button = {"selectreturn!", "Balance"}}),
    {.name = "m_balancesdesaldos", .text = "(Invisible) Balances de saldos", .tag = con_empresa, .visible = false, .items = {
      hoja("wr_balance_de_saldos_grupo_de_empresas", {.name = "m_balancedesaldosdeungrupodeempresas", .text = "(Invisible) Balance de saldos de un grupo de empresas (Que incluyen a la empresa actual)"}),
    }},
    linea("m_200410141230"),
    hoja("wr_libro_inventarios", {.name = "m_inventarios", .text = "Libro de Inventario", .tag = con_empresa}),
    hoja("wr_balance_general", {.name = "m_balancegeneral", .text = "Balance general", .tag = con_empresa, .enabled = false}),
    {.name = "m_estadosderesultados", .text = "Estados de resultados", .tag = con_empresa, .items = {
      hoja("wr_estado_de_resultados", {.name = "m_estadoderesultados", .text = "Estado de resultados", .tag = con_empresa, .enabled = false}),
      hoja("wr_estado_de_resultados_sucursal", {.name = "m_edrporsucursal", .text = "Estado de resultados por sucursal", .tag = con_empresa}),
      hoja("wr_estado_de_resultados_acumulado_1semes", {.name = "m_edr_detallado_1sem", .text = "Estado de resultados detallado por mes. Primer semestre", .tag = con_empresa}),
      hoja("wr_estado_de_resultados_acumulado", {.name = "m_edr_por_mes_ano", .text = "Estado de resultados detallado por mes. Año completo", .tag = con_empresa}),
    }},
    {.name = "m_edoyap", .text = "Flujo de efectivo", .tag = con_empresa, .items = {
      hoja("wr_estado_de_origen_y_aplicacion", {.name = "m_estadodeorígenesyaplicacionesdeefectivo", .text = "Orígenes y aplicaciones"}),
      hoja("wr_estado_de_flujo_de_efectivo", {.name = "m_estadodeflujodeefectivo", .text = "Estado de Flujo de efectivo"}),
    }},
    linea("m_200410141230aab"),
    {.name = "m_librodediario", .text = "Libro Diario", .tag = con_empresa, .items = {
      hoja("wr_libro_diario", {.name = "m_diariodetallado", .text = "Diario detallado", .tag = con_empresa}),
      hoja("wr_libro_diario_landscape", {.name = "m_diariodealladoconnombresdecuentas", .text = "Diario detallado con nombres de cuentas", .tag = con_empresa}),
      hoja("wr_libro_diario_landscape_orden_doctos", {.name = "m_diariodetalladoconnombresdecuentasporfechadedocumentos", .text = "Diario detallado con nombres de cuentas y ordenado por fecha de documentos"}),
      hoja("wr_libro_diario_resumido", {.name = "m_diarioresumido", .text = "Diario resumido", .tag = con_empresa}),
    }},
    {.name = "m_libromayorgeneral", .text = "Libro Mayor", .tag = con_empresa, .items = {
      hoja("wr_libro_mayor", {.name = "m_mayordetallado", .text = "Mayor detallado", .tag = con_empresa, .help = "Mayor detallado", .button = {"datawindow1!", "Mayor", 0, true}}),
      hoja("wr_libro_mayor_orden_fechas", {.name = "m_mayordetalladoordenfechadoctos", .text = "Mayor detallado ordenado por fecha de documentos"}),
      hoja("wr_libro_mayor_resumido", {.name = "m_mayorresumido", .text = "Mayor resumido", .tag = con_empresa}),
    }},
    linea("m_200410171229"),
    libro_de_iva("wr_iva_credito_v3", "wr_iva_credito_v3_sucursal", {.name = "m_ivacomprasversionampliada", .text = "IVA compras", .tag = con_empresa, .button = {"datawindow!", "IVA Compras"}}),
    libro_de_iva("wr_iva_debito_v2", "wr_iva_debito_v2_sucursal", {.name = "m_ivaventasversionampliada", .text = "IVA ventas", .tag = con_empresa, .button = {"DataWindow5!", "IVA Ventas"}}),
    libro_de_iva("wr_iva_debito_v2_por_dia", "wr_iva_debito_v2_sucursal_por_dia", {.name = "m_ivaventasconsolidadopordía", .text = "IVA ventas consolidado por día", .tag = con_empresa}),
    otros_libros_de_iva(),
    linea("m_120812_1728"),
    {.name = "m_bancos", .text = "Bancos", .tag = con_empresa, .items = {
      hoja("wr_mov_cuentabancaria_periodo", {.name = "m_movimientodeunacuentaenunperiodo", .text = "Movimiento de una cuenta bancaria", .tag = con_empresa}),
      hoja("wr_reconciliacion", {.name = "m_conciliación", .text = "Conciliación"}),
    }},
    {.name = "m_cuentasporpagaryporcobrar", .text = "CxP e informes de compras realizadas", .tag = con_empresa, .items = {
      hoja("wrc_compras_x_proveedor_mes", {.name = "m_matrizdecomprasproveedoresvrsmeses", .text = "Matriz de compras. Proveedores vrs Meses"}),
      hoja("wr_saldos_a_proveedores", {.name = "m_saldosdecxp", .text = "Saldos de CxP", .tag = con_empresa}),
      hoja("wr_estado_de_cuenta_de_proveedor", {.name = "m_estadodecuentadeunproveedor", .text = "Estado de cuenta de un proveedor", .tag = con_empresa}),
    }},
    {.name = "m_ventas", .text = "CxC e informes de ventas realizadas", .tag = con_empresa, .items = {
      hoja("wrc_ventas_x_cliente_mes", {.name = "m_matrizdeventasclientesvrsmeses", .text = "Matriz de ventas. Clientes vrs meses"}),
      hoja("wr_saldos_a_clientes", {.name = "m_saldosdecxc", .text = "Saldos de CxC", .tag = con_empresa}),
      hoja("wr_estado_de_cuenta_de_cliente", {.name = "m_estadodecuentadeuncliente", .text = "Estado de cuenta de un cliente", .tag = con_empresa}),
    }},
    linea("m_1210291519"),
    {.name = "m_gráficas", .text = "Gráficas", .tag = con_empresa, .items = {
      hoja("wr_saldos_grafica_gastos", {.name = "m_gráficadegastos", .text = "Costos o gastos de un periodo contable", .tag = con_empresa}),
      hoja("wr_grafica_una_cuenta_periodo", {.name = "m_mov_cta_varios_perios", .text = "Movimiento de una cuenta a lo largo de varios periodos"}),
    }},
    hoja("wr_estadisticas_empresa", {.name = "m_estadísticas", .text = "Estadísticas de documentos operados", .tag = con_empresa}),
    linea("m_1210071755"),
    hoja("wr_exportacion_tablas_dinamicas", {.name = "m_exportaciondedatosparahojaselectrónicas", .text = "Exportacion de datos a Excel. Contabilidad", .tag = con_empresa}),
    hoja("wr_exportacion_tablasdinamicas_no_conta", {.name = "m_exportaciondedatosaexcelsolodocumentos", .text = "Exportacion de datos a Excel. Solo documentos", .tag = con_empresa}),
  }};
}

// Each command here is an event of the frame, which holds the sheets that are to be arranged; a
// new arrangement needs an event there as well as an item here. The items start disabled, and the
// variants below leave them so.
MenuItem ventana() {
  return {.name = "m_window", .text = "&Ventana", .items = {
    avisa("ue_mosaico_vertical", {.name = "m_tilevertical", .text = "Mosaico &Vertical", .help = "Arreglar los documentos como mosaico vertical", .enabled = false}),
    avisa("ue_mosaico_horizontal", {.name = "m_tilehorizontal", .text = "Mosaico &Horizontal", .help = "Arreglar los documentos como mosaico horizontal", .enabled = false}),
    avisa("ue_capas", {.name = "m_layer", .text = "&Capas", .help = "Arreglar los documentos por capas", .enabled = false}),
    avisa("ue_cascada", {.name = "m_cascade", .text = "&Cascada", .help = "Arreglar los documentos en cascada", .enabled = false}),
    linea("m_dash6"),
    avisa("ue_iconos", {.name = "m_arrangeicons", .text = "Arreglar &Iconos", .help = "Arreglar todos los íconos", .enabled = false}),
  }};
}

// The address for checking versions is put together when the menu is built: if gs_version is
// "4.2", it ends in version=4.2. So gs_version must be set before m_ruzavoz_frame() is called, and
// a menu that is already built keeps the old number. The first argument of pagina() is the name of
// a setting, not an address: without "SitioDeLeyes" in the installation, "Leyes de Guatemala" is
// disabled while the other links may still work.
MenuItem ayuda() {
  // The utm_ parameters tell web statistics where a visitor came from. The two links to a site's
  // front page share this text; the version check has a path and a query of its own, so it doesn't
  // use it.
  const Text origen = "/?utm_source=Programas&utm_medium=Dodavivu";
  // F1 and Ctrl+T are the two keys of the whole menu with `.key_everywhere`; F3, Ctrl+F4 and
  // Ctrl+P don't have it. Clicking the help item and pressing F1 run the same command, and
  // mostrar_ayuda() itself tells them apart: the key shows the page of the current window, the
  // click the index.
  return {.name = "m_help", .text = "A&yuda", .items = {
    {.name = "m_helpindex", .text = "&Indice de la ayuda\tF1", .help = "Mostrar el índice de la ayuda", .key = Key::F1, .key_everywhere = true, .button = {"help16x16.png", "Ayuda", 995}, .command = mostrar_ayuda},
    pagina("SitioOficial", origen, {.name = "m_iralsitiooficialdezerozezuvirurur", .text = "Sitio oficial de Zerozez Uvirurur", .help = "Sitio oficial del programa"}),
    abre("w_ayuda_rapida_teclas", {.name = "m_consultarápidadeteclas", .text = "Consulta rápida de teclas\tCtrl+T", .key = Key::WithCtrl + 'T', .key_everywhere = true}),
    linea("m_100206a"),
    {.name = "m_compras", .text = "Tienda Ruzavoz", .help = "Tienda de confianza", .visible = false},
    pagina("SitioDeLeyes", origen, {.name = "m_morvanta", .text = "Leyes de Guatemala", .help = "Leyes de Guatemala", .button = {"banderaguatemala.png", "Leyes", 990}}),
    linea("m_2012030101"),
    abre("w_generador_password_ini", {.name = "m_generarcontraseñaparaperfildeconexiones", .text = "Generar contraseña para perfil de conexiones"}),
    linea("m_121227_1110"),
    pagina("SitioOficial", "/validar_version?version=" + gs_version, {.name = "m_verificarsihaynuevasversiones", .text = "Verificar si hay nuevas versiones"}),
    abre("w_a_ruzavoz_about", {.name = "m_aboutvelumor", .text = "&Acerca...", .help = "Mostrar la ventana Acerca"}),
  }};
}
// clang-format on

}  // namespace

// The base of the other two menus. It builds new items at each call and returns them by value, so
// a variant can change its own menu without touching the one that another window has. A change
// made in the functions above reaches all three menus.
std::vector<MenuItem> m_ruzavoz_frame() {
  // This order is the order of the menu bar. listados() and otros_libros_de_iva() are missing on
  // purpose: reportes() already contains them, and here they would appear a second time.
  return {archivo(), configuracion(), operacion(), procesos(), reportes(), ventana(), ayuda()};
}

// Differs from the frame's menu only in the button of m_exit. Since m_ruzavoz_sheet() starts from
// this menu, whatever is changed here applies to data entry sheets too.
std::vector<MenuItem> m_ruzavoz_reporte() {
  std::vector<MenuItem> menu = m_ruzavoz_frame();
  // item_named() also finds nested items, as m_exit is inside m_file, and returns a reference, so
  // the assignment changes `menu` itself. Only the button goes: "Salir" stays in the menu and
  // still works.
  item_named(menu, "m_exit").button.shown = false;
  return menu;
}

// Adds its changes to those of m_ruzavoz_reporte(), so the button of m_exit is hidden here as
// well. What should hold for data entry sheets but not for reports belongs in this function.
std::vector<MenuItem> m_ruzavoz_sheet() {
  std::vector<MenuItem> menu = m_ruzavoz_reporte();
  // archivo() gives m_file no help text. Two blanks are not the same as an empty text, so don't
  // shorten them to "".
  item_named(menu, "m_file").help = "  ";
  // These items are hidden, but their keys work.
  for (const char* opcion : {"m_print", "m_print_query"}) item_named(menu, opcion).enabled = true;
  // Compared with the frame's menu, four items now differ: m_exit has no button, m_file has a
  // blank help text, and m_print and m_print_query are enabled. Both print items still have
  // `.visible = false`, so the user sees no new entry, but Ctrl+P of m_print_query reaches the
  // frame's event ue_print_query.
  return menu;
}
