// The form that encrypts passwords for the profile file.
#include "start/w_generador_password_ini.h"

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"
#include "start/cifrado_de_perfiles.h"

// Shows a form with a single row that turns a typed password into the text to copy into a profile.
// The row is inserted when the DataWindow is constructed, and opening the window puts this
// explanation into it. Accepting reads the password from the row and writes the result into the
// same row, so the dialog stays open for another password.
static const Text comentario =
    "Este cifrador esta diseñado para crear configuraciones en ambientes de red "
    "donde la base de datos no tiene la contraseña por defecto que maneja el "
    "el programa Zerozez Uvirurur 2."
    "\r\n\r\n"
    "El dato generado es el que se incluye en el campo 'Contrasena' de los perfiles "
    "en el archivo de configuración Ruzavozv2.ini"
    "\r\n\r\n"
    "Usualmente esta pantalla solo es utilizada por el personal de Velbrook para crear "
    "configuraciones avanzadas";

w_generador_password_ini::w_generador_password_ini()
    : w_dialogo_de_inicio("Generador de contraseñas para perfil de conexiones", 2300, 1100,
                          TitleBar | CloseBox | Centred, "d_cifrador_contrasena_perfiles",
                          {37, 32, 2194, 760}, 1865, 816) {}

void w_generador_password_ini::dw_1_constructor() {
  dw_1.set_scroll_bars(false);
  dw_1.insert();
  dw_1.set_colour(gl_fondo);
}

void w_generador_password_ini::on_open() {
  dw_1.take_focus();
  dw_1.set(1, "comentario", comentario);
  dw_1.set_column("password");
}

void w_generador_password_ini::pb_aceptar_clicked() {
  if (dw_1.accept() == -1) return;
  const Text cifrado = f_encriptarstring_codificar(gs_dbvendor, coalesce(dw_1.get(1, "password"), ""));
  // Set before the test for null, so that a refused password also removes the result of an earlier
  // one, which could otherwise be copied by mistake.
  dw_1.set(1, "cifrado", cifrado);
  if (cifrado.is_null())
    messagebox("Restricción del sistema",
               "Esta contraseña no se puede escribir en el archivo de configuración. Elija otra, con letras, "
               "números y signos corrientes.");
}
