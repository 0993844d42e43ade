// The small services for windows.
#include "common/ventanas.h"

#include "common/mascaras.h"
#include "runtime/window/datawindow.h"
#include "tests/driver/oficina.h"

TEST(Ventanas, la_fila_actual_lleva_un_indicador) {
  Window ventana(Window::Kind::Main, "Máscaras", 1400, 900);
  DataWindow lista(ventana, "dw_1", "dd_mascaras_para_cuentas", {0, 0, 1300, 700});
  f_cargar_formatos_de_cuentas(lista);
  EXPECT_EQ(f_pone_indicador_de_fila(lista, 65535), 1);
  lista.set_row(3);
  for (int fila = 1; fila <= lista.row_count(); ++fila)
    EXPECT_EQ(lista.object("indicador_de_fila")->visible.of(lista.context(fila)), fila == 3) << fila;
}

TEST(Ventanas, una_pagina_de_internet_se_abre_fuera_del_programa) {
  Oficina oficina;
  f_abrir_pagina_de_internet("https://example.com");
  EXPECT_EQ(oficina.mensaje(), "https://example.com");
}
