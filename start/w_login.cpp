// The sign-in dialog. The password goes from its field to the check and nowhere else.
#include "start/w_login.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/opciones.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"
#include "start/ingreso.h"
#include "start/perfiles.h"

static Text llave_del_perfil() { return llave_de_perfiles + "\\" + gs_perfil; }

w_login::w_login()
    : w_dialogo_de_inicio(gs_nombre_programa, 2336, 920, TitleBar | CloseBox | Centred, "d_login",
                          {786, 48, 1463, 500}, 1883, 616) {}

void w_login::dw_1_constructor() {
  dw_1.set_border(false);
  dw_1.set_scroll_bars(false);
  dw_1.set_colour(colour());
  dw_1.insert();
  dw_1.set(1, "perfil", gs_perfil);
  const Text ultimo = f_winreg_getstring_v2(llave_del_perfil(), "usuario");
  dw_1.set(1, "usuario", ultimo == "" ? "admin" : ultimo);
  dw_1.set_column("password");
}

int w_login::dw_1_ue_tecla(int key) {
  if (key != Key::Enter || dw_1.column_name() != "usuario") return w_dialogo_de_inicio::dw_1_ue_tecla(key);
  dw_1.next_field();
  return 1;
}

void w_login::pb_aceptar_clicked() {
  if (dw_1.accept() == -1) return;
  // Removes blanks at the end of the id, because the user doesn't see them. The database ignores them, but
  // the program would take "admin " for another user than "admin".
  Text usuario = ::lower(righttrim(coalesce(dw_1.get(1, "usuario"), "")));
  if (usuario == "administrador") usuario = "admin";

  if (f_validar_usuario_password(usuario, dw_1.get(1, "password"))) {
    f_winreg_setstring_v2(llave_del_perfil(), "usuario", usuario);
    close_with(usuario);
  } else if (const Fault fallo = conexionbd.of_bd().fault()) {
    messagebox("Error", fallo.text());
  } else {
    rechazar();
  }
}

void w_login::rechazar() {
  if (++ii_conteovecesfallidas >= 3) {
    close_with("");
    return;
  }
  messagebox("Error", "Conteo de usuario/password incorrecto " + Text(ii_conteovecesfallidas));
  dw_1.take_focus();
  dw_1.set_column("password");
  // Selects the wrong password, so that the user's typing replaces it.
  dw_1.select_text(1, int(dw_1.edit_text().text().size()));
}
