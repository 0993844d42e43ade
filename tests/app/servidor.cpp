// An office whose server goes away while its people work.
#include "app/conexiones.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "tests/database/server.h"
#include "tests/driver/oficina.h"

TEST(Servidor, lo_que_se_abre_sin_el_lo_dice_una_vez_y_se_llena_cuando_vuelve) {
  Server servidor;
  Oficina oficina;
  ASSERT_EQ(conexionbd.of_conectar(servidor.connect_text()), 1);
  servidor.stop();
  Ventana clientes = oficina.abrir<w_clientes_y_proveedores>();
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No hay comunicación con el servidor"));
  servidor.start();
  clientes.pulsar("Recuperar");
  EXPECT_EQ(clientes.filas(), 3);
}
