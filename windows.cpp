// Registers all window classes, so that they can be opened by name.
#include "windows.h"

#include <QCoreApplication>
#include <optional>

#include "app/conexiones.h"
#include "archive/exportar.h"
#include "archive/w_backup_v2_restaurar.h"
#include "archive/w_importar_una_empresa.h"
#include "catalogs/accounts/w_cuentas_contables.h"
#include "catalogs/banks/w_cuentasbancarias.h"
#include "catalogs/companies/w_configuracion_sistema.h"
#include "catalogs/companies/w_eliminar_una_empresa.h"
#include "catalogs/companies/w_empresas.h"
#include "catalogs/companies/w_grupos_de_empresas.h"
#include "catalogs/companies/w_notas.h"
#include "catalogs/companies/w_origenes_de_documentos.h"
#include "catalogs/companies/w_sucursales.h"
#include "catalogs/companies/w_usuarios.h"
#include "catalogs/documents/w_documentos.h"
#include "catalogs/documents/w_reconciliacion.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "catalogs/parties/w_clientes_y_proveedores_response.h"
#include "common/funciones_de_expresiones.h"
#include "common/messagebox.h"
#include "common/tablas.h"
#include "journal/w_consulta_detalles_de_diario.h"
#include "journal/w_consulta_documentos.h"
#include "journal/w_documentos_contables.h"
#include "journal/w_iva_de_documento.h"
#include "menus/menu_principal.h"
#include "periods/w_cierre_anual.h"
#include "periods/w_periodos_fiscales.h"
#include "periods/w_primer_ano.h"
#include "periods/w_proceso_abrir_cerrar_periodos.h"
#include "periods/w_proceso_renumerar_periodo_mensual.h"
#include "reports/analysis/checklists.h"
#include "reports/analysis/cuentas_por_mes.h"
#include "reports/analysis/estadisticas.h"
#include "reports/analysis/exportaciones.h"
#include "reports/analysis/graficas.h"
#include "reports/analysis/movimiento_de_cuentas.h"
#include "reports/banks/cuentas_bancarias.h"
#include "reports/books/wr_documento_contable.h"
#include "reports/books/wr_libro_diario.h"
#include "reports/books/wr_libro_mayor.h"
#include "reports/framework/w_vorovevivov.h"
#include "reports/framework/wp_basica.h"
#include "reports/lists/listados_de_documentos.h"
#include "reports/lists/listados_varios.h"
#include "reports/parties/saldos_y_matrices.h"
#include "reports/parties/wr_estado_de_cuenta.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/statements/wr_balance_de_saldos_grupo_de_empresas.h"
#include "reports/statements/wr_balance_general.h"
#include "reports/statements/wr_estado_de_resultados.h"
#include "reports/statements/wr_estado_de_resultados_acumulado.h"
#include "reports/statements/wr_flujos.h"
#include "reports/tax/asistelibros.h"
#include "reports/tax/libros_de_iva.h"
#include "runtime/database/faults.h"
#include "runtime/window/application.h"
#include "runtime/window/window.h"
#include "start/w_generador_password_ini.h"
#include "start/w_login.h"
#include "start/w_seleccion_de_perfil.h"
#include "start/w_splash.h"
#include "ui/dialogs/w_a_ruzavoz_about.h"
#include "ui/dialogs/w_a_ruzavoz_toolbars.h"
#include "ui/dialogs/w_ayuda_rapida_teclas.h"
#include "ui/dialogs/w_calculadora_facturas_especiales.h"
#include "ui/dialogs/w_colour_picker.h"
#include "ui/dialogs/w_dw_print_options.h"
#include "ui/dialogs/w_mas_o_menos.h"
#include "ui/dialogs/w_mb_padre.h"
#include "ui/dialogs/w_mensaje_por_lineas.h"
#include "ui/frame/w_ruzavoz_frame.h"
#include "ui/frame/w_ruzavoz_sheets.h"
#include "ui/select/ws_campos_vorove_vivov.h"
#include "ui/select/ws_clientes_y_proveedores.h"
#include "ui/select/ws_cuentas_contables.h"
#include "ui/select/ws_documentos.h"
#include "ui/select/ws_documentos_contables.h"
#include "ui/select/ws_empresas.h"
#include "ui/select/ws_fecha.h"
#include "ui/select/ws_opciones_multiples.h"
#include "ui/select/ws_perfiles_de_conexion.h"
#include "ui/select/ws_periodos_mensuales.h"
#include "ui/select/ws_plantillas_tipos_documentos.h"

// After the connection has broken, every read of a window fails with the same error. Until the current event
// is over, the user sees it only once.
static void tell_fault(const Text& title, const Text& message) {
  // Empty as long as no fault has been shown during the current event. An empty optional equals no
  // text, not even an empty one, so the first fault is shown whatever its message says.
  static std::optional<QString> told;
  // Both conditions are needed. If three reads fail with the same text during one event, the user
  // sees one box when the connection is gone, but three when it still stands, because then each
  // failure may have its own cause. Another text is shown even without a connection.
  if (told == message.text() && !conexionbd.of_bd().is_connected()) return;
  messagebox(title, message, icon::StopSign);
  // Only the latest text is kept. Without a connection, the messages A, A, B, A in one event
  // therefore give three boxes: A, B and again A.
  told = message.text();
  // A queued call waits until control is back in the event loop, which is what ends the silence
  // after the current event; a direct call would empty `told` at once, and the next failed read
  // would show its box again. It is posted after `messagebox` has returned, so that an event loop
  // run by the box can't process it too early. The lambda needs no capture, because `told` is
  // static and still exists when it runs.
  QMetaObject::invokeMethod(
      qApp, [] { told.reset(); }, Qt::QueuedConnection);
}

// First come the settings that windows rely on, then the menus, and then the window classes and
// two functions. To add a window, include its header above and add its class to the group where it
// belongs. A class that is left out still compiles, but isn't found when something opens it by
// name.
void prepare_windows() {
  prepare_application();
  registrar_funciones_de_expresiones();
  // `tell_fault` is static, so code in other files can't call it by name and reaches it only
  // through this pointer.
  set_fault_reporter(tell_fault);
  // Here `nombres_de_tablas` is called at once and its result handed over, whereas the line before
  // hands over a function for later.
  set_table_titles(nombres_de_tablas());

  // The compiler checks the second argument but not the string. If a menu is renamed, change both,
  // and also the places that ask for it by its name.
  add_menu("m_ruzavoz_frame", m_ruzavoz_frame);
  add_menu("m_ruzavoz_sheet", m_ruzavoz_sheet);
  add_menu("m_ruzavoz_reporte", m_ruzavoz_reporte);

  // The groups roughly follow the folders of the headers: frame and start, dialogs, pickers,
  // catalogs, journal, periods, single documents, archive and reports.
  Windows::add<w_ruzavoz_frame>();
  Windows::add<w_ruzavoz_sheet1>();
  Windows::add<w_ruzavoz_sheet2>();
  Windows::add<w_ruzavoz_sheet3>();
  Windows::add<w_generador_password_ini>();
  Windows::add<w_login>();
  Windows::add<w_seleccion_de_perfil>();
  Windows::add<w_splash>();

  Windows::add<w_a_ruzavoz_about>();
  Windows::add<w_a_ruzavoz_toolbars>();
  Windows::add<w_ayuda_rapida_teclas>();
  Windows::add<w_calculadora_facturas_especiales>();
  Windows::add<w_colour_picker>();
  Windows::add<w_dw_print_options>();
  // No header above bears the name of this class or of the two instructivo windows below. They are
  // declared through another include, so don't remove a header merely because the class of its
  // name isn't in this list.
  Windows::add<w_historia_de_versiones>();
  Windows::add<w_instructivo_backup>();
  Windows::add<w_instructivo_nerd>();
  Windows::add<w_mas_o_menos>();
  Windows::add<w_mb_padre>();

  // The pickers are sorted by name, which makes a missing or doubled entry easy to see.
  Windows::add<ws_campos_vorove_vivov>();
  Windows::add<ws_clientes_y_proveedores>();
  Windows::add<ws_clientes_y_proveedores_eliminar>();
  Windows::add<ws_cuentas_contables>();
  Windows::add<ws_documentos>();
  Windows::add<ws_documentos_con_cuentabancaria>();
  Windows::add<ws_documentos_contables>();
  Windows::add<ws_documentos_contables_1tipo>();
  Windows::add<ws_empresas>();
  Windows::add<ws_empresas_activas_e_inactivas>();
  Windows::add<ws_empresas_para_copiar_nomenclatura>();
  Windows::add<ws_fecha>();
  Windows::add<ws_opciones_multiples>();
  Windows::add<ws_perfiles_de_conexion>();
  // The three pickers of months aren't interchangeable, because they expect different things in
  // `Message::object`. This one takes the `DatesMeant` if a document is to be reversed, the next
  // one a `QDate`, and the third one the `DatesMeant`, in which it also returns the typed text.
  // Whoever opens another of them must change the object as well as the name.
  Windows::add<ws_periodos_mensuales>();
  // This class is the base of the other two and also a window of its own. No title or list is
  // given here, so it takes the defaults of its constructor, while the other two pass their own.
  Windows::add<ws_periodos_mensuales_abier_y_cerrados>();
  Windows::add<ws_periodos_mensuales_abiertos_cerrados>();
  Windows::add<ws_plantillas_tipos_documentos>();
  Windows::add<ws_tipos_documentos_todas_empresas>();

  Windows::add<w_clientes_y_proveedores>();
  Windows::add<w_clientes_y_proveedores_response>();
  Windows::add<w_configuracion_sistema>();
  Windows::add<w_cuentas_contables>();
  Windows::add<w_cuentasbancarias>();
  Windows::add<w_eliminar_una_empresa>();
  Windows::add<w_documentos>();
  Windows::add<w_empresas>();
  Windows::add<w_grupos_de_empresas>();
  Windows::add<w_notas>();
  Windows::add<w_origenes_de_documentos>();
  Windows::add<w_reconciliacion>();
  Windows::add<w_sucursales>();
  Windows::add<w_usuarios>();

  Windows::add<w_consulta_detalles_de_diario>();
  Windows::add<w_consulta_documentos>();
  Windows::add<w_documentos_contables>();

  Windows::add<w_periodos_fiscales>();
  Windows::add<w_primer_ano>();
  Windows::add<w_proceso_renumerar_periodo_mensual>();
  Windows::add<w_cierre_anual>();
  Windows::add<w_proceso_abrir_cerrar_periodos>();

  // This group mixes two folders: the first window belongs to the journal, the other two to the
  // books among the reports.
  Windows::add<w_iva_de_documento>();
  Windows::add<wr_documento_contable>();
  Windows::add<wr_documento_contable_formato2>();

  Windows::add<w_backup_v2_restaurar>();
  // Both versions are registered side by side, so the caller decides by the name which one opens.
  Windows::add<w_importar_una_empresa_version_1>();
  Windows::add<w_importar_una_empresa_version_2>();
  // These two names lead to functions instead of window classes. A function has no class from
  // which a name could be taken, so it is given as a string, which must be the one that callers
  // use. The functions are only handed over here and don't run yet.
  Windows::add_function("f_backup_v2", f_backup_v2);
  Windows::add_function("f_exportar_datos_empresa", f_exportar_datos_empresa);

  // The reports are sorted by name too, beginning with the two windows of the report framework.
  Windows::add<w_vorovevivov>();
  Windows::add<wp_basica>();
  Windows::add<wr_asistelibros_compras>();
  Windows::add<wr_asistelibros_ventas>();
  Windows::add<wr_balance_de_saldos>();
  Windows::add<wr_balance_de_saldos_grupo_de_empresas>();
  Windows::add<wr_balance_general>();
  Windows::add<wr_checklist_detallado>();
  Windows::add<wr_checklist_para_comenzar>();
  Windows::add<wr_estadisticas_empresa>();
  Windows::add<wr_estadisticas_todas_las_empresa>();
  Windows::add<wr_estado_de_cuenta_de_cliente>();
  Windows::add<wr_estado_de_cuenta_de_proveedor>();
  Windows::add<wr_estado_de_flujo_de_efectivo>();
  Windows::add<wr_estado_de_origen_y_aplicacion>();
  Windows::add<wr_estado_de_resultados>();
  Windows::add<wr_estado_de_resultados_acumulado>();
  Windows::add<wr_estado_de_resultados_acumulado_1semes>();
  Windows::add<wr_estado_de_resultados_sucursal>();
  // The names of this report and the next differ in more than their ending: `tablas_dinamicas` has
  // an underscore that `tablasdinamicas` lacks. Copy them exactly when you open one by name.
  Windows::add<wr_exportacion_tablas_dinamicas>();
  Windows::add<wr_exportacion_tablasdinamicas_no_conta>();
  Windows::add<wr_grafica_una_cuenta_periodo>();
  // The variants of the tax books are separate classes, and a higher number doesn't replace a
  // lower one. A caller that names `wr_iva_credito` doesn't get `wr_iva_credito_v3`.
  Windows::add<wr_iva_credito>();
  Windows::add<wr_iva_credito_v2>();
  Windows::add<wr_iva_credito_v3>();
  Windows::add<wr_iva_credito_v3_sucursal>();
  Windows::add<wr_iva_debito>();
  Windows::add<wr_iva_debito_v2>();
  Windows::add<wr_iva_debito_v2_por_dia>();
  Windows::add<wr_iva_debito_v2_sucursal>();
  Windows::add<wr_iva_debito_v2_sucursal_por_dia>();
  Windows::add<wr_libro_diario>();
  Windows::add<wr_libro_diario_landscape>();
  Windows::add<wr_libro_diario_landscape_orden_doctos>();
  Windows::add<wr_libro_diario_resumido>();
  Windows::add<wr_libro_inventarios>();
  Windows::add<wr_libro_mayor>();
  Windows::add<wr_libro_mayor_orden_fechas>();
  Windows::add<wr_libro_mayor_resumido>();
  Windows::add<wr_listado_de_documentos>();
  Windows::add<wr_listado_de_documentos_librado>();
  Windows::add<wr_listado_de_documentos_un_tipo>();
  Windows::add<wr_listado_empresas>();
  Windows::add<wr_listado_nits_problema>();
  Windows::add<wr_mov_cuentabancaria_periodo>();
  Windows::add<wr_movimiento_cuenta_contable_fechas>();
  Windows::add<wr_movimiento_de_una_cuenta>();
  Windows::add<wr_neto_mensual_de_cuentas_por_ano>();
  Windows::add<wr_nomenclatura>();
  Windows::add<wr_nomenclatura_fde>();
  Windows::add<wr_reconciliacion>();
  Windows::add<wr_saldos_a_clientes>();
  Windows::add<wr_saldos_a_proveedores>();
  Windows::add<wr_saldos_grafica_gastos>();
  Windows::add<wr_saldos_mensuales_de_cuentas>();
  Windows::add<wrc_compras_x_proveedor_mes>();
  Windows::add<wrc_ventas_x_cliente_mes>();
}
