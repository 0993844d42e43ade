// Branches of the company.
#include "app/conexiones.h"
#include "catalogs/companies/w_sucursales.h"
#include "common/empresas.h"
#include "tests/driver/oficina.h"

// The comparisons with this text are exact, so they also fail if a save shows some other message,
// or none.
const char* const esta_cerrado = "Este dato no se puede cambiar.";

// Each part goes on with the branch that the part before it left in the window, so the order of
// the steps matters. A code becomes fixed once it is stored with some text in it.
TEST(Sucursales, una_nueva_esta_activa_y_su_codigo_ya_no_cambia) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_sucursales>();
  ventana.tecla(Key::F4).teclear("7").tecla(Key::Enter).escribir("nombre", "Zona 10").tecla(Key::F11);
  // The result is the key of the branch and not a yes or no. It is null if no active branch has
  // that code.
  const Text llave = f_existe_sucursal_activa("0000000001", "7");
  EXPECT_EQ(f_nombre_sucursal(llave), "Zona 10");
  ventana.clic("sucursal").teclear("8").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), esta_cerrado);
  EXPECT_EQ(ventana.celda("sucursal"), "7");

  // The click turns the mark off, and the count falls to 0 because f_conteo_sucursales leaves out
  // branches that are not active.
  ventana.clic("activa").tecla(Key::F11);
  EXPECT_EQ(f_conteo_sucursales("0000000001"), 0);

  // A branch that was saved without a code can still get one, and the user can correct it until he saves.
  ventana.tecla(Key::F4).escribir("nombre", "Mixco").tecla(Key::F11);
  // Both codes are entered before the same save. "21" was never stored, so "12" may still replace
  // it.
  ventana.escribir("sucursal", "21").tecla(Key::Enter).escribir("sucursal", "12").tecla(Key::F11);
  EXPECT_FALSE(f_existe_sucursal_activa("0000000001", "12").is_null());
  ventana.clic("sucursal").teclear("9").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), esta_cerrado);
  EXPECT_EQ(ventana.celda("sucursal"), "12");

  // Archives may contain an empty text as the code of a branch. The user can replace it, as if the code were
  // missing.
  oficina.otra_estacion().execute("UPDATE sucursales SET sucursal = '' WHERE sucursal = '12'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The window holds "12" until it reads the row again. Without this step the empty code that the
  // other connection stored would not be the one under test.
  ventana.pulsar("Recuperar").escribir("sucursal", "30").tecla(Key::F11);
  EXPECT_FALSE(f_existe_sucursal_activa("0000000001", "30").is_null());
}

TEST(Sucursales, dos_activas_no_tienen_el_mismo_codigo) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  // Writes straight to the table, past the checks of the window. That is how two active rows can
  // share the code "1" here.
  const auto agregar = [&](const char* id, const char* codigo, const char* activa) {
    insert(bd, "sucursales",
           {{"id_sucursal", id},
            {"idf_empresa", "0000000001"},
            {"sucursal", codigo},
            {"nombre", QString("Zona ") + id},
            {"activa", activa}});
    // A failed ASSERT leaves only this lambda, which must return void for that reason. The test
    // itself would go on.
    ASSERT_FALSE(bd.commit());
  };
  agregar("1", "1", "S");
  agregar("2", "1", "S");  // older versions allowed repeated codes
  agregar("3", "1", "N");
  auto ventana = oficina.abrir<w_sucursales>();
  // Saves and tells whether the save went through without a message. Any message other than the
  // one about a repeated code fails the test, so a false result can't hide another problem.
  const auto pasa = [&] {
    ventana.tecla(Key::F11);
    const QString mensaje = oficina.mensaje().texto;
    EXPECT_TRUE(mensaje.isEmpty() || mensaje.startsWith("Ya hay otra sucursal activa con el código "));
    return mensaje.isEmpty();
  };
  // Rows 1 and 2 already share a code, but only a name changes, so the save is not refused. Old
  // data must not keep the user from correcting something else.
  EXPECT_TRUE((ventana.escribir("nombre", "Centro"), pasa()));
  // Activating the closed branch would add one more active "1". The next click turns the mark off
  // again, and then the same window can save.
  EXPECT_FALSE((ventana.pulsar("Ultimo").clic("activa"), pasa()));
  EXPECT_TRUE((ventana.clic("activa"), pasa()));

  ventana.tecla(Key::F4).teclear("4").escribir("nombre", "Mixco");
  agregar("4", "4", "S");  // another workstation saves the same code
  EXPECT_FALSE(pasa());
  // Codes are compared as text, not as numbers: "04" is free although "4" is taken.
  EXPECT_TRUE((ventana.escribir("sucursal", "04"), pasa()));
}

TEST(Sucursales, los_reportes_tambien_ofrecen_una_cerrada_mientras_tenga_documentos) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  for (const auto& [id, activa] : {std::pair("abierta", "S"), {"con documentos", "N"}, {"sin nada", "N"}})
    insert(bd, "sucursales", {{"id_sucursal", id}, {"idf_empresa", "0000000001"}, {"activa", activa}});
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {}, {{"idf_sucursal", "con documentos"}});
  ASSERT_FALSE(bd.commit());
  DataStore lista("dwdd_sucursales");
  // The list reads through the program's own connection, so it finds the rows only because the
  // other one has committed them.
  lista.set_transaction(conexionbd.of_bd());
  EXPECT_EQ(lista.retrieve("0000000001"), 2);
  EXPECT_EQ(lista.get(1, "id_sucursal"), "abierta");
  EXPECT_EQ(lista.get(2, "id_sucursal"), "con documentos");
}

TEST(Sucursales, con_la_ultima_activa_se_van_los_libros_de_iva_por_sucursal_y_se_pregunta) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  for (const char* id : {"1", "2"})
    insert(bd, "sucursales",
           {{"id_sucursal", id},
            {"idf_empresa", "0000000001"},
            {"sucursal", id},
            {"nombre", QString("Zona ") + id},
            {"activa", "S"}});
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {}, {{"idf_sucursal", "1"}});
  ASSERT_FALSE(bd.commit());
  auto ventana = oficina.abrir<w_sucursales>();
  // One active branch remains after this save, so no answer is prepared for a question.
  ventana.clic("activa", 1).tecla(Key::F11);
  EXPECT_EQ(f_conteo_sucursales("0000000001"), 1);
  // The answers are used in this order: "No" for the first save that closes the last branch, "Si"
  // for the second.
  oficina.elegir("No").elegir("Si");
  ventana.clic("activa", 2).tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.contains("el cambio de \"Zona 2\": 1, también"));
  EXPECT_EQ(f_conteo_sucursales("0000000001"), 1);
  // "No" stopped the save but left the mark as the user had set it. Saving again is enough to get
  // the question once more, with no second click.
  ventana.tecla(Key::F11);
  EXPECT_EQ(f_conteo_sucursales("0000000001"), 0);
}
