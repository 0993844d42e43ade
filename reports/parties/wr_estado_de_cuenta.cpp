// The statement of a party's account.
#include "reports/parties/wr_estado_de_cuenta.h"

#include "app/globales.h"
#include "common/clientes_y_proveedores.h"

// The first row is the opening balance. If the NIT is neither registered nor in any document, the report
// stays empty, because a balance of 0.00 would mean that the NIT exists.
int wr_estado_de_cuenta_de_proveedor::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(gs_id_empresa, is_nit, id_fecha_inicio, id_fecha_final);
  if (filas < 0) return -1;
  const Number saldo_anterior = saldo_anterior_(gs_id_empresa, is_nit, id_fecha_inicio);
  if (Text nit = is_nit; filas == 0 && saldo_anterior == 0 && !f_existe_cliente_y_proveedor(nit)) return 0;
  f_poner_encabezados(dw_1);
  const int fila = dw_1.insert(1);
  dw_1.mark_section_start(fila);
  for (const char* signo : {"signo_cxp", "signo_cxc"}) dw_1.set(fila, signo, 1);
  for (const char* retencion : {"signo_retencion", "retencion_isr"}) dw_1.set(fila, retencion, 0);
  dw_1.set(fila, "fecha", id_fecha_inicio);
  dw_1.set(fila, "descripcion_del_documento", "Saldo anterior");
  dw_1.set(fila, "valor", saldo_anterior);
  dw_1.set(fila, "razon_social", f_razon_social_proveedor(is_nit));
  return filas + 1;
}
