// Lets the user choose a party (customer or supplier), and returns its NIT.
#pragma once

#include "ui/select/ws_basica.h"

class ws_clientes_y_proveedores : public ws_basica {
  Q_OBJECT

 public:
  ws_clientes_y_proveedores()
      : ws_clientes_y_proveedores("Selección del cliente o proveedor", "dws_clientes_y_proveedores", 2651,
                                  1744) {}

 protected:
  ws_clientes_y_proveedores(const char* titulo, const char* lista, int ancho, int alto)
      : ws_basica(titulo, lista, {"nit", "razon_social", "nombre_comercial"}, "nit", ancho, alto) {}
};

// Asks which party takes over the documents of a party that is being deleted. The window is opened with the
// NIT of the deleted party.
class ws_clientes_y_proveedores_eliminar : public ws_clientes_y_proveedores {
  Q_OBJECT

 public:
  ws_clientes_y_proveedores_eliminar()
      : ws_clientes_y_proveedores("Selección del cliente o proveedor a trasladar los documentos",
                                  "dws_clientes_y_proveedores_eliminar", 2893, 1880) {}

 private:
  int wf_recuperar(const Text& parametro) override { return dw_1.retrieve(parametro); }
};
