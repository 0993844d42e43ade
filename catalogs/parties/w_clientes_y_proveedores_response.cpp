// Registers a NIT that was typed in a document.
#include "catalogs/parties/w_clientes_y_proveedores_response.h"

#include "common/clientes_y_proveedores.h"
#include "common/messagebox.h"
#include "runtime/window/keys.h"

w_clientes_y_proveedores_response::w_clientes_y_proveedores_response()
    : w_clientes_y_proveedores(Kind::Response) {
  wf_poner_titulo("Clientes y proveedores (F8 salva y vuelve al documento)");
}

void w_clientes_y_proveedores_response::on_open() {
  w_clientes_y_proveedores::on_open();
  post(*this, "ue_agregar_nit");  // waits until the list is read: reading removes new rows
}

// Takes the NIT exactly as it was typed, because the document searches for that text again.
void w_clientes_y_proveedores_response::ue_agregar_nit() {
  dw_1_ue_insertar();
  dw_1.set(dw_1.row(), "nit", message().text);
  dw_1.set_column("razon_social");
}

int w_clientes_y_proveedores_response::wf_tecla(DataWindow& adw, int key) {
  if (key != Key::F8) return w_clientes_y_proveedores::wf_tecla(adw, key);
  post(*this, "ue_salvar_y_cerrar");
  return 1;
}

void w_clientes_y_proveedores_response::ue_salvar_y_cerrar() {
  if (dw_1_ue_salvar() == 1) close_window();
}

// If another workstation has registered the NIT meanwhile, removes the new row, which would only repeat it.
int w_clientes_y_proveedores_response::dw_1_ue_salvar() {
  Text nit = message().text;
  const std::vector<int> filas = dw_1.find_all("nit", nit);  // a new row is always the last one
  if (filas.empty() || !is_new(dw_1.status(filas.back())) || !f_existe_cliente_y_proveedor(nit))
    return w_clientes_y_proveedores::dw_1_ue_salvar();
  dw_1.remove(filas.back());
  messagebox("Restricción del sistema",
             "El NIT [" + nit +
                 "] ya está registrado: otra estación de trabajo lo agregó mientras tanto.\r\n\r\n"
                 "Para seguir con el documento basta con cerrar esta ventana.");
  return -1;
}
