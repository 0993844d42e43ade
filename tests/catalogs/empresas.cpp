// Companies: creating, correcting and deleting them. A new one gets nothing from a deleted one with the same
// id.
#include "app/conexiones.h"
#include "app/globales.h"
#include "catalogs/companies/w_empresas.h"
#include "tests/driver/oficina.h"

namespace {

// Drives the window of companies through keys, clicks and typed text, and checks the result in its
// cells, in the messages and questions, and by SQL in the database. Each test builds its own
// Oficina, opens the window from it, and queues answers with elegir before the step that asks for
// them. Added, changed and deleted rows stay in the window until F11 saves them. Tests that need
// data from elsewhere write it through otra_estacion, a second connection whose rows have to be
// committed before the window can read them. nueva_empresa only adds a row and fills in two
// fields, so its caller decides when to save.
Ventana& nueva_empresa(Ventana& ventana, const QString& id, const QString& nombre) {
  return ventana.pulsar("Agregar").escribir("id_empresa", id).escribir("nombre", nombre);
}

}  // namespace

TEST(Empresas, una_nueva_trae_sus_valores_y_fija_lo_que_no_cambia) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  nueva_empresa(ventana, "ROBLE2", "El Roble Dos");
  EXPECT_EQ(ventana.celda("mascara_de_cuenta"), "#-##-### (3 niveles)");
  EXPECT_EQ(ventana.celda("computado_registro"), "Registro 2/2 (Registro nuevo)");

  ventana.tecla(Key::F11);

  // The four values are joined into one text: 13, #-##-###, GT and S. In SQL, joining with a null
  // gives null, so a single missing default would also fail the comparison.
  EXPECT_EQ(oficina.valor("SELECT periodos_por_ano || mascara_de_cuenta || iso_pais || empresa_activa "
                          "FROM empresas WHERE id_empresa = 'ROBLE2'"),
            "13#-##-###GTS");
  EXPECT_EQ(ventana.celda("computado_registro"), "Registro 2/2");
  // A click on a field that takes the cursor would make it the current column. A different
  // column_name therefore shows that the field is closed once the company is saved.
  for (const char* fijo : {"id_empresa", "periodos_por_ano", "mascara_de_cuenta", "mes_fiscal_inicial"}) {
    ventana.clic(fijo);
    EXPECT_NE(dynamic_cast<DataWindow*>(ventana->findChild<QWidget*>("dw_1"))->column_name(), fijo);
  }
}

TEST(Empresas, el_formato_de_sus_cuentas_se_elige_escribiendolo) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  ventana.tecla(Key::F4);
  // "#-##-##-####" and "#-##-###" share their first seven characters, so the right one can be
  // found only if the whole typed text counts, not just its beginning.
  for (const char* formato : {"##-##-###", "#-##-##-####", "#-##-###"}) {
    ventana.clic("mascara_de_cuenta").teclear(formato).tecla(Key::Enter);
    EXPECT_TRUE(ventana.celda("mascara_de_cuenta").startsWith(formato + QString(" "))) << formato;
  }
  // The row added with F4 was never saved, so closing asks first, and the answer must already be
  // queued.
  oficina.elegir("Si");
  ventana.cerrar();
}

// Companies from old archives may have accounts, but neither an account format nor levels.
TEST(Empresas, con_el_formato_reciben_su_nivel_las_cuentas) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE empresas SET mascara_de_cuenta = NULL");
  bd.execute("UPDATE cuentas_contables SET nivel_de_la_cuenta = NULL, uso_de_la_cuenta = NULL");
  ASSERT_FALSE(bd.commit());
  auto ventana = oficina.abrir<w_empresas>();
  ventana.clic("mascara_de_cuenta").teclear("#-##-###").tecla(Key::F11);
  // Under #-##-### the digits of 100000 split into 1, 00 and 000. Only the first group is filled,
  // which makes it level 1. Accounts that begin with 102 fill two groups or all three, which gives
  // levels 2 and 3. Only the last level gets O; the levels above it get T.
  EXPECT_EQ(oficina.valor("SELECT LIST(uso_de_la_cuenta || nivel_de_la_cuenta) FROM cuentas_contables "
                          "WHERE cuenta STARTING WITH '102' OR cuenta = '100000'"),
            "T1,T2,O3");
}

TEST(Empresas, su_nombre_se_propone_como_razon_social) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  nueva_empresa(ventana, "CEDRO", "El Sedro").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("nombre_largo"), "El Sedro");
  // While the company is unsaved and nobody has typed a legal name, a correction of the name is
  // carried over to it as well.
  ventana.escribir("nombre", "El Cedro").tecla(Key::Enter);
  EXPECT_EQ(ventana.celda("nombre_largo"), "El Cedro");
  // Enter has moved the cursor from nombre to nombre_largo, so teclear writes there. From then on
  // the legal name is the user's own, and a new nombre leaves it alone.
  ventana.teclear("El Cedro, S.A.").escribir("nombre", "Librería El Cedro").tecla(Key::F11);
  EXPECT_EQ(ventana.celda("nombre_largo"), "El Cedro, S.A.");

  // Once saved, the legal name no longer follows the name, even if both were equal.
  ventana.escribir("nombre_largo", "Librería El Cedro").tecla(Key::F11).escribir("nombre", "El Cedro 2");
  EXPECT_EQ(ventana.tecla(Key::Enter).celda("nombre_largo"), "Librería El Cedro");
}

// Companies from old archives may lack the legal name, and only the user knows it.
TEST(Empresas, a_una_sin_razon_social_se_le_pide) {
  Oficina oficina;
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("UPDATE empresas SET nombre_largo = NULL"));
  auto ventana = oficina.abrir<w_empresas>();
  // Another field is changed so that the row has something to save. Its value must survive the
  // refused save, and is therefore checked together with the legal name at the end.
  ventana.escribir("dodavivu_nombre", "Ana").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Razón social\". Este dato no puede quedar vacío.");
  ventana.teclear("El Roble, S.A.").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT nombre_largo || '/' || dodavivu_nombre FROM empresas"),
            "El Roble, S.A./Ana");
}

TEST(Empresas, lo_que_falta_se_pide_por_su_titulo_y_espera_el_cursor) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  // "Primero" leaves the incomplete row before saving. The check has to find the row anyway and
  // bring the cursor back to its ID, since the next text is typed without a click.
  ventana.pulsar("Agregar").escribir("nombre", "Sin ID").pulsar("Primero").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"ID\". Este dato no puede quedar vacío.");
  EXPECT_EQ(ventana.celda("nombre"), "Sin ID");
  ventana.teclear("SINID").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("empresas WHERE id_empresa = 'SINID'"), 1);
}

TEST(Empresas, tiene_nombre_y_un_nit_que_parece_valido) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  ventana.tecla(Key::F4).teclear("SINNOMBRE").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Nombre\". Este dato no puede quedar vacío.");
  ventana.teclear("El Cedro").tecla(Key::F11);

  // The first Enter gets "No", which leaves the number and the cursor in the field. The second
  // Enter asks again and gets "Si".
  oficina.elegir("No").elegir("Si");
  // The last digit of a NIT is a check digit. For 1234567, the sum 1*8 + 2*7 + 3*6 + 4*5 + 5*4 +
  // 6*3 + 7*2 is 112, which leaves 2 when divided by 11, and 11 - 2 = 9. So 1234567-9 would pass
  // without a question, and 1234567-8 does not.
  ventana.clic("nit").teclear("1234567-8").tecla(Key::Enter);
  EXPECT_EQ(oficina.pregunta(), "El NIT parece no ser válido. ¿Desea registrar el NIT 1234567-8?");
  ventana.tecla(Key::Enter).tecla(Key::F11);  // the cursor is still in the NIT
  EXPECT_EQ(oficina.valor("SELECT nit FROM empresas WHERE nombre = 'El Cedro'"), "1234567-8");
}

TEST(Empresas, los_libros_legales_llevan_su_razon_social_y_el_isr_es_un_porcentaje) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  ventana.escribir("nombre_largo", "").tecla(Key::Backspace).tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Razón social\". Este dato no puede quedar vacío.");
  ventana.teclear("El Roble").escribir("tasa_isr", "101").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El valor debe estar entre 0 y 100.");
  ventana.teclear("7").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT nombre_largo || tasa_isr FROM empresas"), "El Roble7.00");
}

TEST(Empresas, un_id_repetido_no_guarda_nada_y_conserva_lo_escrito) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  // This change to the existing company is valid, but it shares a save with the repeated ID. It
  // must not reach the database alone, and it must still be pending when the ID is corrected.
  ventana.escribir("nit", "7654321-8");
  nueva_empresa(ventana, "0000000001", "Otra").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Otro registro ya tiene \"0000000001\" en \"ID\".");
  EXPECT_EQ(oficina.filas("empresas"), 1);
  EXPECT_EQ(oficina.valor("SELECT nit FROM empresas"), "1234567-9");

  ventana.escribir("id_empresa", "OTRA").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("empresas"), 2);
  EXPECT_EQ(oficina.valor("SELECT nit FROM empresas WHERE id_empresa = '0000000001'"), "7654321-8");
}

TEST(Empresas, el_id_no_lleva_espacios_alrededor_ni_queda_vacio) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  nueva_empresa(ventana, "   ", "Sin id").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Falta \"ID\"."));
  ventana.escribir("id_empresa", " DOS ").tecla(Key::F11);
  // The brackets make leftover blanks visible: " DOS " has to be stored as "DOS".
  EXPECT_EQ(oficina.valor("SELECT '[' || id_empresa || ']' FROM empresas WHERE nombre = 'Sin id'"), "[DOS]");
}

TEST(Empresas, una_nueva_no_hereda_lo_que_dejo_otra_con_su_id) {
  Oficina oficina;
  Connection& antes = oficina.otra_estacion();
  // The access and the note refer to VIEJA, which has no row in empresas. If they outlived the
  // creation of a company with that ID, ana would have access to it without anyone having granted
  // it.
  insert(antes, "usuarios", {{"id_usuario", "ana"}});
  insert(antes, "usuarios_empresas",
         {{"idf_usuario", "ana"}, {"idf_empresa", "VIEJA"}, {"nivel_de_acceso", "1"}});
  insert(antes, "notas", {{"id_nota", "N"}, {"idf_empresa", "VIEJA"}});
  antes.commit();

  auto ventana = oficina.abrir<w_empresas>();
  nueva_empresa(ventana, "VIEJA", "Recién creada").tecla(Key::F11);

  antes.commit();
  EXPECT_EQ(oficina.filas("usuarios_empresas"), 0);
  EXPECT_EQ(oficina.filas("notas"), 0);
}

TEST(Empresas, el_pais_propone_su_moneda_y_su_autoridad) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  ventana.escribir("iso_pais", "Guatemala").tecla(Key::Tab);  // the country stays the same: no question
  oficina.elegir("Si");
  ventana.escribir("iso_pais", "Honduras").tecla(Key::Tab);
  EXPECT_EQ(oficina.pregunta(),
            "Ha cambiado el país a Honduras. ¿Desea cambiar 'Moneda' y 'Autoridad Fiscal' ?");
  EXPECT_EQ(ventana.celda("nombre_corto"), "Lempiras");
  EXPECT_EQ(ventana.celda("autoridad_fiscal"), "Dirección Ejecutiva de Ingresos");

  oficina.elegir("No");
  ventana.escribir("iso_pais", "El Salvador").tecla(Key::Tab);
  EXPECT_EQ(ventana.celda("nombre_corto"), "Lempiras");
  // No answer is queued for this change, because "Otro" has no currency or authority to propose
  // and so must not ask.
  ventana.escribir("iso_pais", "Otro").tecla(Key::Tab);
  oficina.elegir("Si");
  ventana.cerrar();
}

TEST(Empresas, la_actual_se_corrige_y_se_cierra_con_lo_que_se_guarda) {
  Oficina oficina;
  oficina.elegir_empresa("CEDRO");
  auto ventana = oficina.abrir<w_empresas>();
  ventana.escribir("nombre", "Maderas El Cedro").escribir("nombre_largo", "Maderas, S.A.").tecla(Key::F11);
  EXPECT_EQ(gs_nombre_empresa, "Maderas El Cedro");

  oficina.elegir("Si");
  ventana.pulsar("Eliminar");
  // "Eliminar" takes effect only with F11, so the company stays the current one until then.
  EXPECT_EQ(gs_id_empresa, "CEDRO");
  ventana.tecla(Key::F11);
  EXPECT_EQ(gs_id_empresa, "");
  EXPECT_EQ(oficina.filas("empresas"), 1);
}

TEST(Empresas, una_con_libros_se_elimina_en_otro_lugar) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_empresas>();
  ventana.pulsar("Eliminar");
  EXPECT_TRUE(
      oficina.mensaje().texto.startsWith("\"Comercial El Roble\" ya tiene datos. Se elimina con todos ellos "
                                         "en Archivo > Eliminar los datos de una "
                                         "empresa."));
  // gs_usuario is global and outlives this test, so it has to be set back to "admin" for the tests
  // that follow.
  gs_usuario = "ana";  // a user who may not delete companies with books
  ventana.pulsar("Eliminar");
  EXPECT_TRUE(oficina.mensaje().texto.contains("Solo \"admin\" puede eliminarla"));
  gs_usuario = "admin";
  EXPECT_EQ(ventana.filas(), 1);
}

TEST(Empresas, quien_crea_una_sabe_como_llega_a_ella) {
  Oficina oficina;
  gs_usuario = "ana";
  auto ventana = oficina.abrir<w_empresas>();
  ventana.tecla(Key::F4).teclear("NUEVA").escribir("nombre", "Nueva").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "Se creó \"Nueva\". Podrá elegirla cuando \"admin\" le dé acceso en Configuración > Usuarios.");
  gs_usuario = "admin";
}

// Another workstation enters data for the company while it is being deleted here.
TEST(Empresas, una_con_libros_no_se_borra_y_lo_demas_se_guarda_despues) {
  Oficina oficina;
  oficina.elegir_empresa("ALFA");
  ASSERT_FALSE(conexionbd.of_bd().commit());
  auto ventana = oficina.abrir<w_empresas>();
  nueva_empresa(ventana, "NUEVA", "Recién escrita");
  oficina.elegir("Si");
  ventana.pulsar("Primero").pulsar("Eliminar");
  EXPECT_EQ(oficina.pregunta().titulo, "Borrar la empresa");
  // The branch arrives after the user has confirmed the deletion and before F11, so only the save
  // itself can discover it.
  insert(oficina.otra_estacion(), "sucursales", {{"id_sucursal", "S"}, {"idf_empresa", "ALFA"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  ventana.tecla(Key::F11);
  const QString motivo = oficina.mensaje().texto;
  EXPECT_TRUE(motivo.startsWith("\"ALFA ALFA\" no se puede borrar")) << qPrintable(motivo);
  // Names of tables and fields contain underscores here. One in the message would mean that the
  // database's own wording reached the user.
  EXPECT_FALSE(motivo.contains(u'_')) << qPrintable(motivo);
  EXPECT_EQ(oficina.filas("empresas"), 2);
  EXPECT_EQ(ventana.celda("nombre"), "ALFA");
  // The refused company is back in its place as the first of three rows, and NUEVA is still
  // unsaved. The next F11 no longer tries the deletion and stores NUEVA, which makes 2 + 1 = 3
  // companies.
  EXPECT_EQ(ventana.celda("computado_registro"), "Registro 1/3");

  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("empresas"), 3);
  ventana.cerrar();
}
