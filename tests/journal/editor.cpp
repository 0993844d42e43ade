// Typing documents.
#include "tests/journal/editor.h"

TEST_F(Editor, una_compra_se_contabiliza_sola_y_se_guarda_sin_soltar_el_teclado) {
  Ventana hoja = abrir("COM");
  EXPECT_EQ(hoja.titulo(), "COM 05/2024 (Mayo de 2024)");

  hoja.tecla(Key::F4);
  responder(Key::Enter);  // all of it in goods
  teclear(hoja, {"03/05/2024", "576937-K", "A", "15", "", "Mercaderías", "1120"});
  EXPECT_EQ(lineas(hoja), QStringList({"201001 -1120.00", "101004 120.00", "101005 1000.00"}));
  EXPECT_EQ(hoja.celda("descripcion", 1), "Mercaderías");
  EXPECT_EQ(hoja.celda("bienes"), "1,120.00");
  hoja.tecla(Key::F11);
  EXPECT_EQ(hoja.celda("secuencia"), "1");
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 3);

  hoja.tecla(Key::F4);  // the next one
  EXPECT_EQ(hoja.celda("fecha"), "03/05/2024");
  EXPECT_EQ(hoja.celda("valor"), "");
}
