// An office whose server goes away while its people work.
#include "app/conexiones.h"
#include "app/contadores.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "start/basededatos.h"
#include "tests/database/server.h"
#include "tests/driver/oficina.h"

TEST(Servidor, lo_que_se_abre_sin_el_lo_dice_una_vez_y_se_llena_cuando_vuelve) {
  Server servidor;
  Oficina oficina;
  ASSERT_TRUE(conexionbd.of_bd().open(servidor.address(servidor.port()), "SYSDBA", "a';b=c"));
  servidor.stop();
  Ventana clientes = oficina.abrir<w_clientes_y_proveedores>();
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No hay comunicación con el servidor"));
  servidor.start();
  clientes.pulsar("Recuperar");
  EXPECT_EQ(clientes.filas(), 3);
}

TEST(Servidor, lo_que_se_interrumpe_con_el_se_repite_cuando_vuelve) {
  Server servidor;
  Connection& bd = conexionalternabd.of_bd();
  ASSERT_TRUE(bd.open(servidor.address(servidor.port()), "SYSDBA", "a';b=c"));
  EXPECT_EQ(f_bloquear_bdd(true, bd), 1);
  servidor.stop();
  EXPECT_EQ(f_bloquear_bdd(false, bd), -1);
  servidor.start();
  EXPECT_EQ(f_bloquear_bdd(true, bd), 1);
  servidor.stop();
  EXPECT_TRUE(bd.commit());
  servidor.start();
  EXPECT_GT(f_sq_anos_fiscales("0000000001"), 0);
}
