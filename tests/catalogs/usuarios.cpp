// Users: who may sign in, with which password, and to which companies.
#include <thread>

#include "app/contrasenas.h"
#include "app/globales.h"
#include "catalogs/companies/w_eliminar_una_empresa.h"
#include "catalogs/companies/w_empresas.h"
#include "catalogs/companies/w_usuarios.h"
#include "start/ingreso.h"
#include "tests/driver/oficina.h"

namespace {

// Every test starts with "ana" stored in row 2, after "admin", with her password set and the
// cursor still in her record. The constructor can use the window because members are initialized
// before its body runs.
class Usuarios : public testing::Test {
 protected:
  // Adds "ana", who has no access to any company yet.
  Usuarios() {
    ventana.tecla(Key::F4).teclear("Ana").tecla(Key::Enter).teclear("Ana Castillo").tecla(Key::Enter);
    ventana.teclear("secreto de Ana").tecla(Key::F11);
  }
  // Reads the stored level, not the mark in the window, so it changes only after a save. The tests
  // expect "1" for access and "0" for access taken away.
  Value acceso_de_ana() {
    return oficina.valor("SELECT nivel_de_acceso FROM usuarios_empresas WHERE idf_usuario = 'ana'");
  }

  // Must stay above "ventana": members are initialized in the order of their declaration, and the
  // window is opened through the office.
  Oficina oficina;
  Ventana ventana = oficina.abrir<w_usuarios>();
};

}  // namespace

TEST_F(Usuarios, entran_con_la_contrasena_que_se_les_dio) {
  // The user was entered as "Ana" and is found as "ana" and "ANA", so capitals don't matter in the
  // name.
  EXPECT_TRUE(f_validar_usuario_password("ANA", "secreto de Ana"));

  // The password stays the same if the user leaves its field empty, or deletes what he has typed there.
  ventana.escribir("dummy_pwd", "x").tecla(Key::Enter).clic("dummy_pwd", 2).tecla(Key::Backspace);
  ventana.escribir("nombre", "Ana C. de León").tecla(Key::F11);
  EXPECT_TRUE(f_validar_usuario_password("ana", "secreto de Ana"));
  EXPECT_FALSE(f_validar_usuario_password("ana", ""));

  ventana.pulsar("Recuperar");
  // The field comes back empty although a password is stored. An empty field therefore means
  // "unchanged" and never "no password".
  EXPECT_EQ(ventana.celda("dummy_pwd", 2), "");
  // "No" comes first, while the old password is still valid. If "Si" came first, "otro" would
  // already be stored and the round with "No" would prove nothing.
  for (const char* respuesta : {"No", "Si"}) {
    oficina.elegir(respuesta);
    ventana.clic("dummy_pwd", 2).teclear("otro").tecla(Key::F11);
    EXPECT_EQ(f_validar_usuario_password("ana", "otro"), Text(respuesta) == "Si");
    ventana.tecla(Key::F11);  // saving again asks nothing
  }

  // Stores the hash of an empty password directly, which the window wouldn't do. Such a user must
  // not get in by typing nothing.
  oficina.otra_estacion().execute_and_commit("UPDATE usuarios SET password = :vacia WHERE id_usuario = 'ana'",
                                             f_hashear("", "ana"));
  for (const char* tecleada : {"", "à"})  // earlier versions stored both alike
    EXPECT_FALSE(f_validar_usuario_password("ana", tecleada)) << tecleada;
}

TEST_F(Usuarios, quien_deja_la_contrasena_que_hay_salva_lo_demas) {
  const auto nombre = [&] { return oficina.valor("SELECT nombre FROM usuarios WHERE id_usuario = 'ana'"); };
  ventana.clic("nombre", 2).escribir("nombre", "Ana de León").clic("dummy_pwd", 2).teclear("otro");
  // Esc answers neither yes nor no, so it stops the whole save: the new name isn't stored, and the
  // typed password stays in its field.
  oficina.en_el_dialogo([](Ventana& pregunta) { pregunta.tecla(Key::Esc); });
  ventana.tecla(Key::F11);
  EXPECT_EQ(nombre(), "Ana Castillo");
  EXPECT_EQ(ventana.celda("dummy_pwd", 2), "****");
  // "No" refuses only the new password. The save goes on, and the name that was left waiting is
  // stored.
  oficina.elegir("No");
  ventana.tecla(Key::F11);
  EXPECT_EQ(nombre(), "Ana de León");
  EXPECT_TRUE(f_validar_usuario_password("ana", "secreto de Ana"));
}

TEST_F(Usuarios, otra_contrasena_se_confirma_una_vez_aunque_no_se_salve) {
  // A single answer is prepared for two saves. The first save fails for lack of a user name, and
  // the second must not ask about the password of "ana" again.
  oficina.elegir("Si");
  ventana.clic("dummy_pwd", 2).teclear("otro").tecla(Key::F4).tecla(Key::Enter).teclear("Beto");
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Usuario\". Este dato no puede quedar vacío.");
  // The refused save has put the cursor in the missing field, so the text can be typed without a
  // click.
  ventana.teclear("beto").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Quien no tiene contraseña"));
  EXPECT_TRUE(f_validar_usuario_password("ana", "otro"));
}

TEST_F(Usuarios, sin_contrasena_no_entran_y_eso_se_dice) {
  ventana.tecla(Key::F4).teclear("beto").tecla(Key::F11);
  // The message names the user, and the user is stored all the same: a password can be added
  // later.
  EXPECT_EQ(oficina.mensaje(), "Quien no tiene contraseña todavía no puede entrar al programa:\r\n\r\nbeto");
  ventana.clic("nivel_de_acceso").tecla(Key::F11);  // a second save doesn't repeat the message
  // Row 3 is "beto", after "admin" and "ana". A first password replaces nothing, so no answer is
  // prepared for a question.
  ventana.clic("dummy_pwd", 3).teclear("clave").tecla(Key::F11);
  EXPECT_TRUE(f_validar_usuario_password("beto", "clave"));
}

TEST_F(Usuarios, una_contrasena_larga_no_se_corta_en_silencio) {
  // Has 22 characters, two more than the field takes. The "ú" counts as one, so the limit is in
  // characters and not in bytes of UTF-8.
  const QString larga = "veintiún letras sobran";
  ventana.clic("dummy_pwd", 2).teclear(larga).tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El texto tiene 22 caracteres y en este campo caben 20.");
  oficina.elegir("Si");
  ventana.teclear(larga.left(20)).tecla(Key::F11);
  EXPECT_TRUE(f_validar_usuario_password("ana", larga.left(20)));
  // Only the first 20 characters count when a user signs in, so the full text of 22 is accepted
  // too. With 19 it fails, which shows that the comparison isn't shorter than 20.
  EXPECT_TRUE(f_validar_usuario_password("ana", larga)) << "as earlier versions stored it";
  EXPECT_FALSE(f_validar_usuario_password("ana", larga.left(19)));
}

TEST_F(Usuarios, el_acceso_se_da_y_se_quita) {
  ventana.clic("nivel_de_acceso").tecla(Key::F11);
  EXPECT_EQ(acceso_de_ana(), "1");
  // The second click takes the access away. The stored level becomes "0", and the row for the
  // company stays.
  ventana.clic("nivel_de_acceso").tecla(Key::F11);
  EXPECT_EQ(acceso_de_ana(), "0");
  ventana.pulsar("Primero");
  EXPECT_EQ(ventana.filas("dw_derechos"), 0) << "admin reaches every company";
}

// The window believes that there is no row for this user and company, while another connection
// adds one. The save must then change that row to "1" instead of failing on a repeated key.
TEST_F(Usuarios, el_acceso_que_otra_estacion_dio_mientras_tanto_se_guarda_igual) {
  Connection& otra = oficina.otra_estacion();
  // Leaves the row uncommitted, so each caller decides whether the save finds it finished or still
  // in an open transaction.
  const auto darlo = [&] {
    insert(otra, "usuarios_empresas",
           {{"idf_usuario", "ana"}, {"idf_empresa", "0000000001"}, {"nivel_de_acceso", "0"}});
  };
  ventana.clic("nivel_de_acceso");
  darlo();
  ASSERT_FALSE(otra.commit());
  ventana.tecla(Key::F11);
  EXPECT_EQ(acceso_de_ana(), "1");

  // Exactly one deleted row also proves that the save didn't add a second one beside the row from
  // the other workstation.
  EXPECT_EQ(otra.execute("DELETE FROM usuarios_empresas"), 1);
  ASSERT_FALSE(otra.commit());
  ventana.pulsar("Recuperar").clic("id_usuario", 2).clic("nivel_de_acceso");
  darlo();
  // Now the row is still uncommitted when the save starts. The commit comes about 200 ms later, so
  // the save has to wait for it and then continue with the row that it finds.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  ventana.tecla(Key::F11);
  despues.join();
  EXPECT_EQ(acceso_de_ana(), "1");
}

TEST_F(Usuarios, el_acceso_es_de_alguien) {
  // The access is marked before the user has a name. The save is refused, but the mark must
  // survive until the name is there, and then both are stored together.
  ventana.tecla(Key::F4).clic("nivel_de_acceso").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Usuario\". Este dato no puede quedar vacío.");
  ventana.teclear("beto").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Quien no tiene contraseña"));
  EXPECT_EQ(oficina.valor("SELECT nivel_de_acceso FROM usuarios_empresas WHERE idf_usuario = 'beto'"), "1");
}

TEST_F(Usuarios, tienen_acceso_a_una_empresa_que_se_crea_mientras_tanto) {
  ventana.tecla(Key::F4).teclear("beto");
  // Counted while "beto" is still being typed. The new company must add one row to the list of
  // rights without disturbing that text.
  const int empresas = ventana.filas("dw_derechos");
  oficina.abrir<w_empresas>().tecla(Key::F4).llenar({"CEDRO", "El Cedro"}).tecla(Key::F11).cerrar();
  EXPECT_EQ(ventana.filas("dw_derechos"), empresas + 1);
  EXPECT_EQ(ventana.tecla(Key::Enter).celda("id_usuario"), "beto");
  oficina.elegir("Si");
  ventana.cerrar();
}

TEST_F(Usuarios, no_tienen_acceso_a_una_empresa_que_se_elimina_mientras_tanto) {
  Ventana empresas = oficina.abrir<w_empresas>();
  empresas.tecla(Key::F4).llenar({"CEDRO", "El Cedro"}).tecla(Key::F11);
  // Both numbers are taken with the company still there, since the checks below expect one less in
  // each list.
  const int con_acceso = ventana.filas("dw_derechos"), todas = empresas.filas();
  ventana.clic("nombre_empresa");
  // Marks every company, including the one about to be deleted, and doesn't save yet. The mark for
  // the deleted company must vanish with its row.
  for (int fila = 1; fila <= con_acceso; ++fila) ventana.clic("nivel_de_acceso", fila);
  Ventana eliminar = oficina.abrir<w_eliminar_una_empresa>("El Cedro");
  oficina.elegir("Si").elegir("Si");
  eliminar.pulsar("Eliminar la empresa");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Se han eliminado completamente"));
  EXPECT_EQ(ventana.filas("dw_derechos"), con_acceso - 1);
  EXPECT_EQ(empresas.filas(), todas - 1);
  ventana.tecla(Key::F11);
  // If the window still kept the deleted company, this save would try to store an access to
  // something that no longer exists.
  EXPECT_EQ(oficina.filas("usuarios_empresas WHERE idf_usuario = 'ana'"), con_acceso - 1);
}

TEST_F(Usuarios, un_acceso_sin_guardar_no_se_pierde_sin_preguntar) {
  ventana.clic("nivel_de_acceso");
  for (const char* salida : {"Primero", "Agregar"}) {
    // "No" means staying: "ana" must remain the current user, with her mark still unsaved, so that
    // the next way out asks again.
    oficina.elegir("No");
    ventana.pulsar(salida);
    EXPECT_EQ(ventana.celda("id_usuario"), "ana") << salida;
    EXPECT_TRUE(oficina.pregunta().texto.startsWith("Lo que marcó para \"ana")) << salida;
  }
  // One answer is for the click on another user, the other for closing the window.
  oficina.elegir("No").elegir("No");
  EXPECT_TRUE(ventana.clic("id_usuario", 1).cerrar().abierta());
  ventana.tecla(Key::F11);
  EXPECT_EQ(acceso_de_ana(), "1");

  // "Si" gives up the mark. The click had taken the access away, but after leaving for the first
  // user the save has nothing to store, and the level stays "1".
  oficina.elegir("Si");
  ventana.clic("nivel_de_acceso").pulsar("Primero").tecla(Key::F11);
  EXPECT_EQ(acceso_de_ana(), "1");
}

TEST_F(Usuarios, uno_que_apenas_comienza_no_tiene_nombre) {
  const int antes = ventana.filas();
  // An empty new record can be saved and deleted without a question, so no answer is prepared.
  ventana.tecla(Key::F4).tecla(Key::F11).pulsar("Eliminar");
  EXPECT_EQ(ventana.filas(), antes) << "nothing was in it, nor was it saved";

  oficina.elegir("No");
  // There is no name to show in the question yet, so its text differs from the one that quotes
  // "ana".
  ventana.tecla(Key::F4).clic("nivel_de_acceso").tecla(Key::F4);
  EXPECT_TRUE(oficina.pregunta().texto.startsWith("Lo que marcó todavía no está guardado."));
}

TEST_F(Usuarios, con_uno_se_va_su_acceso_pero_admin_se_queda) {
  ventana.clic("nivel_de_acceso").tecla(Key::F11);
  oficina.elegir("Si");
  ventana.pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta().titulo, "Borrar el usuario");
  EXPECT_EQ(oficina.filas("usuarios_empresas"), 0);

  // With "ana" gone the cursor is on "admin", whose stored record can't be deleted.
  ventana.pulsar("Eliminar");
  EXPECT_EQ(oficina.mensaje(), "No puede borrar el usuario administrador");
  EXPECT_EQ(oficina.valor("SELECT id_usuario FROM usuarios"), "admin");

  // A new user who was named "admin" by mistake can be deleted.
  oficina.elegir("Si");
  ventana.tecla(Key::F4).teclear(" Admin ").tecla(Key::Enter).pulsar("Eliminar").cerrar();
  EXPECT_FALSE(ventana.abierta());
}

TEST_F(Usuarios, administrador_es_admin_con_otro_nombre) {
  ventana.tecla(Key::F4).teclear("Administrador").tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(),
            "No puede definir un usuario 'administrador' porque Zerozez Uvirurur considera admin y "
            "administrador como equivalentes");
  // After Esc nothing is left to save, so the window closes without a question.
  ventana.tecla(Key::Esc).cerrar();
  EXPECT_FALSE(ventana.abierta());
}

TEST_F(Usuarios, un_id_que_no_se_acepta_se_corrige_en_su_lista_y_no_en_la_otra) {
  // The click moves to the list of rights while the name is still unacceptable. After the message
  // the cursor must be back in the name, or "eva" would be typed into the wrong list.
  ventana.tecla(Key::F4).teclear("Administrador").clic("nivel_de_acceso").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("No puede definir un usuario"));
  ventana.teclear("eva").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Quien no tiene contraseña"));
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM usuarios WHERE id_usuario = 'eva'"), 1);
}

TEST(PrimerDia, una_oficina_vacia_crea_su_empresa_y_su_segundo_usuario) {
  Oficina oficina;
  Connection& instalacion = oficina.otra_estacion();
  // The tables that refer to others come first and "empresas" last, so that no row is deleted
  // while another still points to it. An empty table gives 0, which is no error.
  for (const char* tabla :
       {"periodos_mensuales", "periodos_anuales", "documentos", "cuentas_contables", "empresas"})
    ASSERT_GE(instalacion.execute(QString("DELETE FROM ") + tabla), 0) << tabla;
  instalacion.commit();
  oficina.elegir_empresa("");

  auto empresas = oficina.abrir<w_empresas>();
  empresas.tecla(Key::F4).teclear("CEDRO").escribir("nombre", "Maderas El Cedro").tecla(Key::F11).cerrar();
  auto usuarios = oficina.abrir<w_usuarios>();
  // Enters the access to a company first, then the password, then the user's name.
  usuarios.tecla(Key::F4).clic("nivel_de_acceso").clic("dummy_pwd", 2).teclear("clave");
  usuarios.clic("id_usuario", 2).teclear("ana").tecla(Key::F11).cerrar();

  EXPECT_TRUE(f_validar_usuario_password("ana", "clave"));
  // The list of companies depends on who has signed in, so the user must be set before the window
  // opens. "ana" sees the company only because her access was stored.
  gs_usuario = "ana";
  auto de_ana = oficina.abrir<w_empresas>();
  EXPECT_EQ(de_ana.filas(), 1);
  EXPECT_EQ(de_ana.celda("nombre"), "Maderas El Cedro");
}
