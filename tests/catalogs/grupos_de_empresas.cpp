// Groups of companies and their members.
#include "catalogs/companies/w_grupos_de_empresas.h"
#include "tests/driver/oficina.h"

// Checks that companies appear as possible members only after their group is saved, and that
// clicking es_miembro and saving turns the stored mark to "S", then back to "N".
TEST(GruposDeEmpresas, sus_miembros_se_marcan_cuando_el_grupo_ya_esta_guardado) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_grupos_de_empresas>();
  ventana.tecla(Key::F4).teclear("Los Robles").elegir("Miembros");
  EXPECT_EQ(ventana.filas("dw_2"), 0);
  ventana.tecla(Key::F11);
  EXPECT_EQ(ventana.filas("dw_2"), 1) << "companies of its mask";

  const char* const miembro =
      "SELECT es_miembro FROM miembros_grupo_empresas WHERE idf_empresa = '0000000001'";
  ventana.clic("es_miembro").tecla(Key::F11);
  EXPECT_EQ(oficina.valor(miembro), "S");
  ventana.clic("es_miembro").tecla(Key::F11);
  EXPECT_EQ(oficina.valor(miembro), "N");
}
