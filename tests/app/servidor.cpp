// An office whose server can't be reached for a while.
#include "app/conexiones.h"
#include "app/contadores.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "journal/w_documentos_contables.h"
#include "reports/tax/libros_de_iva.h"
#include "start/basededatos.h"
#include "tests/database/cable.h"
#include "tests/database/server.h"
#include "tests/driver/oficina.h"

// Stops the server or cuts the line to it, and checks that the program reports the loss,
// reconnects and stores nothing twice. `Server` alone is stopped between two calls, while `Cable`
// sits between program and server and loses either a question or an answer. A lost question has
// changed nothing, so it can be repeated unnoticed. After a lost answer the program can't know
// whether the server did the work, which matters most for the commit.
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
  // A fault counts as true, so this expects the commit to fail. The next call must work again all
  // the same.
  EXPECT_TRUE(bd.commit());
  servidor.start();
  EXPECT_GT(f_sq_anos_fiscales("0000000001"), 0);
}

// The connection breaks before anything is written, so the program reconnects without a message.
TEST(Servidor, que_vuelve_entre_un_libro_de_iva_y_la_factura_siguiente_no_se_nota) {
  Server servidor;
  Cable cable(servidor.port());
  Oficina oficina(servidor.address(cable.port()), "a';b=c");
  Ventana hoja = oficina.abrir<w_documentos_contables>("Mayo de 2024", "PDA");
  const auto escribir_otro = [&](const char* numero) {
    hoja.tecla(Key::F4).escribir("nit", "CF").escribir("numero", numero).escribir("valor", "50");
    hoja.linea("101001").debe("50");
    hoja.linea("401001").haber("50");
  };
  escribir_otro("1");
  hoja.tecla(Key::F11);
  oficina.en_el_dialogo([](Ventana& preguntas) {
    preguntas.escribir("periodo_inicio", "Mayo de 2024").tecla(Key::Tab).pulsar("Ejecutar el reporte");
  });
  oficina.abrir<wr_iva_credito_v3>();
  for (const char* numero : {"2", "3"}) {
    escribir_otro("*");
    cable.cut(Cable::Question);
    hoja.tecla(Key::F11);
    // The asterisk asks for the next number. Entry 1 exists, so the two saves must get 2 and 3,
    // without a gap from the cut.
    EXPECT_EQ(hoja.celda("numero"), numero);
  }
  EXPECT_EQ(oficina.filas("documentos_contables"), 3);
}

// Each save loses the answer to a later request than the save before, up to the commit.
TEST(Servidor, un_asiento_entra_una_sola_vez_aunque_la_linea_se_corte) {
  Server servidor;
  Cable cable(servidor.port());
  Oficina oficina(servidor.address(cable.port()), "a';b=c");
  Connection directa;
  // Goes round the cable, so that counting neither adds round trips nor meets the cut.
  ASSERT_TRUE(directa.open(servidor.address(servidor.port()), "SYSDBA", "a';b=c"));
  const auto dato = [&](const char* sql) { return int(directa.select(sql).value_or(-1)); };
  const auto guardados = [&] { return dato("SELECT COUNT(*) FROM documentos_contables"); };
  Ventana hoja = oficina.abrir<w_documentos_contables>("Mayo de 2024", "PDA");
  int numero = 0, preguntas = 0;
  bool se_corto = true;
  const auto salvar_otro = [&](int corte, bool sigue_cortada) {
    hoja.tecla(Key::F4).escribir("nit", "CF").escribir("numero", QString::number(++numero));
    hoja.escribir("valor", "50");
    hoja.linea("101001").debe("50");
    hoja.linea("401001").haber("50");
    const int antes = cable.round_trips();
    cable.cut(Cable::Answer, sigue_cortada, corte);
    hoja.tecla(Key::F11);
    preguntas = cable.round_trips() - antes;
    // A cut that is still pending means that the save needed fewer answers than `corte`.
    se_corto = !cable.will_be_cut();
    cable.cut(Cable::Answer, false, 0);
  };
  // Ends with the first save that no cut has reached. Its `preguntas` is then the full number of
  // round trips, and the last of them is the commit.
  for (int corte = 1; se_corto; ++corte) {
    salvar_otro(corte, false);
    if (guardados() < numero) {
      EXPECT_TRUE(oficina.mensaje().texto.startsWith("Se perdió la conexión con la base de datos. Lo que"));
    }
    // Stores the entry if the first attempt was lost. If it was already stored, this must not add
    // a second one.
    hoja.tecla(Key::F11);
    EXPECT_EQ(guardados(), numero) << corte;
  }

  // The commit's answer is lost, and the user doesn't check whether the document was stored. The next save
  // tells him.
  oficina.elegir("No");
  // The line stays cut after the lost answer, so the program can't ask the server what became of
  // the entry.
  salvar_otro(preguntas, true);
  cable.mend();
  hoja.tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Esto ya quedó guardado"));
  // Each entry has two lines, so a higher count would mean lines stored twice. The highest
  // sequence equals the number of entries, so lost attempts have used up no numbers.
  EXPECT_EQ(dato("SELECT COUNT(*) FROM detalles_de_diario"), 2 * numero);
  EXPECT_EQ(dato("SELECT MAX(secuencia_mes_fiscal) FROM documentos_contables"), numero);
  oficina.elegir("Si");
  hoja.cerrar();
}
