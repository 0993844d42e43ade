// The test driver itself: a test fails if it leaves a message unread or a question unanswered.
#include <gtest/gtest-spi.h>

#include "app/conexiones.h"
#include "common/clientes_y_proveedores.h"
#include "common/messagebox.h"
#include "runtime/database/query.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

// Makes the driver fail on purpose and checks that it says why. In the first three tests the whole
// life of the Oficina lies inside EXPECT_NONFATAL_FAILURE, so a failure reported as late as its
// destruction still counts. The macro wants exactly one failure, with the given text in it. The
// last test leaves that pattern and reads a message as an ordinary test would.
TEST(Usuario, un_mensaje_que_nadie_lee_es_una_falla) {
  EXPECT_NONFATAL_FAILURE(
      {
        Oficina oficina;
        messagebox("Error", "Algo salió mal");
      },
      "Algo salió mal");
}

TEST(Usuario, una_pregunta_sin_respuesta_preparada_es_una_falla_y_no_espera) {
  EXPECT_NONFATAL_FAILURE(
      {
        Oficina oficina;
        messagebox("Por favor confirme", "¿Borrar todo?", icon::Question, button::SiNo);
      },
      "¿Borrar todo?");
}

TEST(Usuario, una_eleccion_que_nadie_pidio_es_una_falla) {
  EXPECT_NONFATAL_FAILURE(
      {
        Oficina oficina;
        oficina.elegir("Si");
      },
      "No dialog asked for the choice Si");
}

TEST(Usuario, una_consulta_que_olvida_la_empresa_es_una_falla) {
  Oficina oficina;
  oficina.abrir("w_sucursales");
  // Each statement misses the company in its own way: no condition, one undone by OR, a join
  // narrowed only by idf_nit, a subquery tied to the outer row by <>, and an UPDATE whose idf_
  // column is merely assigned.
  for (const char* consulta :
       {"SELECT nombre FROM documentos WHERE activo = 'S'",
        "SELECT nombre FROM documentos WHERE idf_empresa = :empresa OR activo = 'S'",
        "SELECT numero FROM documentos JOIN documentos_contables ON idf_documento = id_documento "
        "WHERE idf_nit = :nit",
        "SELECT numero FROM documentos_contables d WHERE idf_periodo_mensual = :mes "
        "AND EXISTS (SELECT 1 FROM documentos t WHERE t.id_documento <> d.idf_documento)",
        "UPDATE documentos SET idf_cuenta_contable_iva = :cuenta WHERE activo = 'S'"})
    EXPECT_NONFATAL_FAILURE(Query(conexionbd.of_bd(), consulta), "Any company's documentos");
}

TEST(Usuario, una_lectura_que_fallo_se_dice_aunque_nada_la_siga) {
  Oficina oficina;
  Window ventana(Window::Kind::Main, "Una ventana", 900, 700);
  post(ventana, [] {
    // falla must stay in scope during the call. The lookup then returns an empty text, and the
    // error shows up only as the message read below.
    const FailingStatement falla(conexionbd.of_bd(), 1);
    EXPECT_EQ(f_razon_social_proveedor("576937-K"), "");
  });
  esperar();
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
}
