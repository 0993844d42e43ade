// What must not pass unnoticed: a test that leaves something unread or unasked fails.
#include <gtest/gtest-spi.h>

#include "common/messagebox.h"
#include "tests/driver/oficina.h"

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
