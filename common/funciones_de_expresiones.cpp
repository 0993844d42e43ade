// The one list of functions that expressions may call.
#include "common/funciones_de_expresiones.h"

#include "common/clientes_y_proveedores.h"
#include "common/cuentas.h"
#include "common/documentos.h"
#include "common/empresas.h"
#include "common/fechas_en_letras.h"
#include "common/periodos.h"
#include "runtime/expression/expression.h"
#include "runtime/values/functions.h"

// A certificate's date: "quince del mes de marzo del año dos mil veinticuatro".
static Text f_fecha_en_letras(const Date& fecha) {
  return f_fecha_en_string(year(fecha), month(fecha), day(fecha));
}

void registrar_funciones_de_expresiones() {
  using enum ReadsDatabase;
  register_function("f_nombre_cuenta_contable", f_nombre_cuenta_contable, Yes);
  register_function("f_nombre_por_cuenta", f_nombre_por_cuenta, Yes);
  register_function("f_nombre_documento", f_nombre_documento, Yes);
  register_function("f_nombre_empresa", f_nombre_empresa, Yes);
  register_function("f_nombre_sucursal", f_nombre_sucursal, Yes);
  register_function("f_razon_social_proveedor", f_razon_social_proveedor, Yes);
  register_function("f_conteo_documentos_periodo_mensual", f_conteo_documentos_periodo_mensual, Yes);
  register_function("f_fecha_en_string", f_fecha_en_string, No);
  register_function("f_fecha_en_letras", f_fecha_en_letras, No);
  register_function("f_es_pequeno_contribuyente", f_es_pequeno_contribuyente, Yes);
}
