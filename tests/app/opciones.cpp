// Options of users.
#include "app/opciones.h"

#include <thread>

#include "app/conexiones.h"
#include "tests/driver/oficina.h"

// Tests how one option is read from a user's text of names and values, and how it is stored while
// others work. Names match in upper or lower case, and a missing option, text or user gives "".
// Storing must wait for another workstation's change to the same user, and must not commit what is
// pending on conexionbd.
TEST(Opciones, se_leen_de_textos_con_varias) {
  Oficina oficina;
  // `EMPRESA=` takes 8 characters, so the expected 248 x's end at character 256 of the text.
  const QString larga = "EMPRESA=" + QString(300, 'x');
  const struct {
    Value opciones;
    const char* opcion;
    QString valor;
  } casos[] = {
      {null, "EMPRESA", ""},
      {"", "EMPRESA", ""},
      {"EMPRESA=0000000001", "empresa", "0000000001"},
      {"Color=Azul;Empresa=0000000002;Zoom=90", "EMPRESA", "0000000002"},
      {"Color=Azul;Empresa=0000000002", "zoom", ""},
      {larga, "EMPRESA", QString(248, 'x')},
  };
  for (const auto& [opciones, opcion, valor] : casos) {
    conexionbd.of_bd().execute("UPDATE usuarios SET opciones = :opciones", opciones);
    EXPECT_EQ(f_opcion_usuario_recuperar("admin", opcion).text(), valor) << opciones.text().toStdString();
  }
  EXPECT_EQ(f_opcion_usuario_recuperar("nadie", "EMPRESA").text(), "");
}

TEST(Opciones, guardar_una_espera_a_quien_cambia_al_mismo_usuario) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  ASSERT_EQ(otra.execute("UPDATE usuarios SET opciones = 'EMPRESA=1'"), 1);
  // Commits from a second thread, because the main thread is by then waiting inside the save.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  f_opcion_usuario_guardar("admin", "EMPRESA", "0000000002");
  despues.join();
  EXPECT_EQ(f_opcion_usuario_recuperar("admin", "EMPRESA").text(), "0000000002");
}

TEST(Opciones, guardar_una_no_guarda_el_trabajo_de_otras_ventanas) {
  Oficina oficina;
  conexionbd.of_bd().execute("UPDATE empresas SET nombre = 'A medias'");
  f_opcion_usuario_guardar("admin", "EMPRESA", "0000000001");
  EXPECT_EQ(f_opcion_usuario_recuperar("admin", "EMPRESA").text(), "0000000001");
  // The old name shows that the change above is still uncommitted.
  EXPECT_EQ(oficina.valor("SELECT nombre FROM empresas").text(), "Comercial El Roble");
}
