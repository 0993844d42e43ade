// The window with notes for all companies and for the current one.
#include "common/notas.h"

#include "catalogs/companies/w_notas.h"
#include "common/empresa_actual.h"
#include "tests/driver/oficina.h"

// Writes notes as a user would and checks the stored text, the questions asked and the row in
// view. The window keeps two lists, general notes without a company and notes of the current
// company, and one F11 saves both. The last test changes the same note through a second connection
// between two saves, to see whose text remains.
TEST(Notas, generales_y_de_la_empresa_se_guardan_juntas) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_notas>();
  ventana.tecla(Key::F4)
      .teclear("IVA")
      .tecla(Key::Enter)
      .clic("texto")
      .teclear("Vence")
      .tecla(Key::Enter)
      .teclear("hoy");
  ventana.elegir("Notas de la empresa").tecla(Key::F4).teclear("Cierre").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT texto FROM notas WHERE idf_empresa IS NULL AND es_aviso = 'N'"),
            "Vence\nhoy");
  EXPECT_EQ(oficina.valor("SELECT titulo FROM notas WHERE idf_empresa = '0000000001' AND es_aviso = 'S'"),
            "Cierre");

  EXPECT_EQ(f_mostrar_notas_empresa("0000000001", "Comercial El Roble"), 1);
  EXPECT_EQ(oficina.mensaje().titulo, "Nota de Comercial El Roble");

  oficina.elegir("Si");
  ventana.pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta().titulo, "Borrar la nota");
  EXPECT_EQ(oficina.pregunta(), " 'Cierre'\r\n\r\n¿Está seguro que desea hacerlo?");
  EXPECT_EQ(oficina.filas("notas"), 1);

  // Without a current company the second list has no owner, so after reading again only the
  // general notes are offered.
  cerrar_empresa();
  ventana.pulsar("Recuperar");
  EXPECT_FALSE(ventana.ofrece("Notas de la empresa"));
  EXPECT_EQ(ventana.celda("titulo"), "IVA");
}

TEST(Notas, quien_escribe_una_larga_la_salva_mientras_tanto) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_notas>();
  ventana.tecla(Key::F4).clic("texto").teclear("Uno").tecla(Key::F11).clic("titulo").clic("texto");
  // Saving must leave the cursor at the end of the text. Otherwise the next words would replace
  // "Uno" or land elsewhere.
  for (const char* texto : {" dos", " tres"}) ventana.teclear(texto).tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT texto FROM notas"), "Uno dos tres");

  oficina.elegir("No");
  ventana.pulsar("Eliminar");
  EXPECT_TRUE(oficina.pregunta().texto.startsWith(" 'Uno dos tres'")) << "it has no title";
}

TEST(Notas, la_que_se_elimina_esta_a_la_vista) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_notas>();
  for (const char* titulo : {"1", "2", "3", "4", "5", "6"}) ventana.tecla(Key::F4).teclear(titulo);
  auto& dw = *ventana->findChild<DataWindow*>("dw_1");
  // The list is scrolled away while the cursor stays in row 6. If all six rows fitted on the page,
  // the test would prove nothing, hence the assertion below.
  dw.scroll_to_row(1);
  ASSERT_LT(dw.last_row_on_page(), 6);
  oficina.elegir("No");
  ventana.pulsar("Eliminar");
  EXPECT_TRUE(oficina.pregunta().texto.startsWith(" '6'")) << "still in its field";
  EXPECT_EQ(dw.last_row_on_page(), 6);
}

// The workstation that saves last is shown the other one's text, and its user decides.
TEST(Notas, lo_que_otra_estacion_escribio_no_se_pierde_sin_aviso) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_notas>();
  const auto anadir = [&](const char* texto) { ventana.clic("texto").teclear(texto).tecla(Key::F11); };
  const auto guardada = [&] { return oficina.valor("SELECT texto FROM notas").text(); };
  ventana.tecla(Key::F4).teclear("Pendientes");
  anadir("Facturas ");
  // The database has cut off the blank after "Facturas", which must not look like another user's change.
  anadir("de mayo");
  ASSERT_EQ(guardada(), "Facturas de mayo");

  // Both fields change here, but the window has only texto to save. So only texto is a conflict,
  // and the new title must survive.
  EXPECT_FALSE(oficina.otra_estacion().execute_and_commit(
      "UPDATE notas SET titulo = 'Urgente', texto = 'Facturas de mayo y llamar al banco'"));
  anadir(" y junio");
  EXPECT_EQ(oficina.mensaje(),
            "Otra estación de trabajo cambió \"texto\" mientras tanto. Ahora dice:\r\n\r\n"
            "Facturas de mayo y llamar al banco\r\n\r\n"
            "Si salva otra vez, queda lo que usted escribió.");
  EXPECT_EQ(guardada(), "Facturas de mayo y llamar al banco");
  EXPECT_EQ(ventana.celda("texto"), "Facturas de mayo y junio");

  // The refusal has already shown the other text, so the same value is now accepted and overwrites
  // it.
  ventana.tecla(Key::F11);
  EXPECT_EQ(guardada(), "Facturas de mayo y junio");
  EXPECT_EQ(oficina.valor("SELECT titulo FROM notas"), "Urgente") << "which was changed there alone";
}
