// Small helper functions for windows.
#include "common/ventanas.h"

#include "common/mascaras.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/menu.h"
#include "runtime/window/tabs.h"
#include "tests/driver/oficina.h"

// Tries the helpers on real windows and controls built in the test, without a definition or menu
// of the application being changed. Where a helper reaches outside the program, an Oficina catches
// the call as a message.
TEST(Ventanas, la_fila_actual_lleva_un_indicador) {
  Window ventana(Window::Kind::Main, "Máscaras", 1400, 900);
  DataWindow lista(ventana, "dw_1", "dd_mascaras_para_cuentas", {0, 0, 1300, 700});
  f_cargar_formatos_de_cuentas(lista);
  EXPECT_EQ(f_pone_indicador_de_fila(lista, 65535), 1);
  lista.set_row(3);
  // The indicator's visibility is an expression, so it is evaluated in the context of each row. It
  // must follow the set_row() made after the indicator was set up.
  for (int fila = 1; fila <= lista.row_count(); ++fila)
    EXPECT_EQ(lista.object("indicador_de_fila")->visible.of(lista.context(fila)), fila == 3) << fila;
}

TEST(Ventanas, un_menu_da_sus_paginas_a_una_carpeta) {
  Window ventana(Window::Kind::Main, "Carpeta", 1400, 900);
  TabControl carpeta(ventana, "tab_1", {0, 0, 1300, 700});
  const std::vector<MenuItem> menu{
      {.name = "m_uno", .text = "Uno", .items = {{.name = "m_dentro", .text = "Dentro"}}},
      {.name = "m_dos", .text = "Dos"}};
  f_asociar_menu_a_tab(menu, carpeta);
  // The nested "Dentro" gets no page of its own. tabText() counts from 0, so 1 is the second page.
  ASSERT_EQ(carpeta.count(), 2);
  EXPECT_EQ(carpeta.tabText(1), "Dos");
}

TEST(Ventanas, paginas_y_colores) {
  Oficina oficina;
  f_abrir_pagina_de_internet("https://example.com");
  EXPECT_EQ(oficina.mensaje(), "https://example.com");
  EXPECT_EQ(f_color_del_sistema("ventana", "Fondo"), 12632256);
  EXPECT_EQ(f_color_del_sistema("VENTANA", "TEXTO"), 0);
}
