// Signing in.
#include "start/ingreso.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/opciones.h"
#include "tests/driver/oficina.h"

namespace {

// Types the password into the dialog, and Enter.
std::function<void(Ventana&)> contrasena(const QString& contrasena) {
  return [=](Ventana& dialogo) { dialogo.escribir("password", contrasena).tecla(Key::Enter); };
}

std::function<void(Ventana&)> usuario(const QString& usuario, const QString& contrasena) {
  return [=](Ventana& dialogo) {
    dialogo.escribir("usuario", usuario).tecla(Key::Enter).teclear(contrasena).tecla(Key::Enter);
  };
}

}  // namespace

TEST(Ingreso, el_cursor_espera_la_contrasena) {
  Oficina oficina;
  gs_perfil = "Principal";
  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("compute_1"), "Principal");
    EXPECT_EQ(dialogo.celda("usuario"), "admin");
    dialogo.teclear("secreto").tecla(Key::Enter);
  });
  EXPECT_EQ(f_login().text(), "admin");
}

TEST(Ingreso, propone_a_quien_entro_por_ultima_vez_con_el_perfil) {
  Oficina oficina;
  insert(conexionbd.of_bd(), "usuarios", {{"id_usuario", "ana"}, {"password", "3712423000ABC"}});
  conexionbd.of_bd().execute(
      "UPDATE usuarios SET password = (SELECT a.password FROM usuarios a WHERE a.id_usuario = 'admin')");
  gs_perfil = "Sucursal";
  oficina.en_el_dialogo(usuario("ANA ", "secreto"));
  EXPECT_EQ(f_login().text(), "ana");

  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("usuario"), "ana");
    dialogo.escribir("usuario", "Administrador").tecla(Key::Enter).teclear("secreto").tecla(Key::Enter);
  });
  EXPECT_EQ(f_login().text(), "admin");
  EXPECT_EQ(f_winreg_getstring_v2("Perfiles\\Sucursal", "usuario").text(), "admin");
}

TEST(Ingreso, tres_intentos) {
  Oficina oficina;
  oficina.en_el_dialogo(contrasena("Secreto"));
  oficina.en_el_dialogo(contrasena(""));
  oficina.en_el_dialogo(usuario("nadie", "secreto"));
  EXPECT_EQ(f_login().text(), "");
  EXPECT_EQ(oficina.mensaje(), "Conteo de usuario/password incorrecto 1");
  EXPECT_EQ(oficina.mensaje(), "Conteo de usuario/password incorrecto 2");
}

TEST(Ingreso, lo_que_se_teclea_despues_reemplaza_la_contrasena_equivocada) {
  Oficina oficina;
  oficina.en_el_dialogo(contrasena("equivocada"));
  oficina.en_el_dialogo([](Ventana& dialogo) { dialogo.teclear("secreto").tecla(Key::Enter); });
  EXPECT_EQ(f_login().text(), "admin");
  EXPECT_EQ(oficina.mensaje(), "Conteo de usuario/password incorrecto 1");
}

TEST(Ingreso, una_tecla_retenida_no_gasta_los_intentos_ni_cierra) {
  Oficina oficina;
  oficina.en_el_dialogo([](Ventana& dialogo) {
    dialogo.escribir("password", "a medias");
    const auto retener = [](QWidget* con_el_teclado, Qt::Key tecla) {
      QKeyEvent repetida(QEvent::KeyPress, tecla, Qt::NoModifier, "", true);
      QCoreApplication::sendEvent(con_el_teclado, &repetida);
      esperar();
    };
    retener(dialogo->findChild<QWidget*>("pb_aceptar"), Qt::Key_Return);
    dialogo.escribir("password", "a medias");
    retener(QApplication::focusWidget(), Qt::Key_Return);
    retener(QApplication::focusWidget(), Qt::Key_Escape);
    EXPECT_TRUE(dialogo.abierta());
    dialogo.tecla(Key::Esc);
  });
  EXPECT_EQ(f_login().text(), "");
}

TEST(Ingreso, quien_cierra_no_entra) {
  Oficina oficina;
  for (const auto& cerrar : {std::function([](Ventana& dialogo) { dialogo.tecla(Key::Esc); }),
                             std::function([](Ventana& dialogo) { dialogo.pulsar("pb_cancelar"); }),
                             std::function([](Ventana& dialogo) { dialogo.cerrar(); })}) {
    oficina.en_el_dialogo([&](Ventana& dialogo) {
      dialogo.escribir("password", "secreto");
      cerrar(dialogo);
    });
    EXPECT_EQ(f_login().text(), "");
  }
}

TEST(Ingreso, una_conexion_perdida_no_es_una_contrasena_incorrecta) {
  Oficina oficina;
  const Text conexion = "ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD='";
  oficina.en_el_dialogo([](Ventana& dialogo) {
    conexionbd.of_desconectar();
    dialogo.escribir("password", "secreto").tecla(Key::Enter);
  });
  oficina.en_el_dialogo([&](Ventana& dialogo) {
    conexionbd.of_conectar(conexion);
    dialogo.escribir("password", "otro").tecla(Key::Enter);
  });
  oficina.en_el_dialogo(contrasena("secreto"));
  EXPECT_EQ(f_login().text(), "admin");
  EXPECT_EQ(oficina.mensaje(), "No conectado");
  EXPECT_EQ(oficina.mensaje(), "Conteo de usuario/password incorrecto 1");
}

TEST(Ingreso, la_contrasena_no_se_ve) {
  Oficina oficina;
  oficina.en_el_dialogo([](Ventana& dialogo) {
    dialogo.escribir("password", "secreto");
    for (const auto* campo : dialogo->findChildren<QLineEdit*>())
      EXPECT_FALSE(campo->displayText().contains("secreto"));
    dialogo.tecla(Key::Tab);
    EXPECT_EQ(dialogo.celda("password"), "*******");
    dialogo.tecla(Key::Esc);
  });
  EXPECT_EQ(f_login().text(), "");
}
