// The program's own message box.
#include "common/messagebox.h"

#include "runtime/window/window.h"

// Shows a message in the window w_mb_padre and returns the number of the button pressed. The other
// functions fill in the parameters, and those that ask a question turn the number into a yes or no
// for the caller.
int messagebox(const str_parametros_mb& parametros) { return open_window("w_mb_padre", parametros).text; }

int messagebox(const Text& titulo, const Text& mensaje, icon simbolo, button botones, int predeterminado,
               int de_escape) {
  return messagebox(str_parametros_mb{titulo, mensaje, simbolo, botones, predeterminado, de_escape});
}

bool confirmar_lo_inusual(const Text& titulo, const Text& mensaje) {
  return messagebox({.titulo = titulo,
                     .mensaje = mensaje,
                     .simbolo = icon::Question,
                     .botones = button::SiNo,
                     .predeterminado = 2,
                     .es_previsible = false}) == 1;
}

bool dejar_los_cambios(str_parametros_mb pregunta, const std::function<bool()>& salvar) {
  pregunta.botones = button::SiNoCancelar;
  const int respuesta = messagebox(pregunta);
  // Only Sí calls salvar(), and its result is passed on: if saving fails, the caller must stay.
  return respuesta == 1 ? salvar() : respuesta == 2;
}

int no_se_ingresa(const Text& que_ayuda) {
  messagebox("Lo que tecleó no se ingresó", que_ayuda);
  return 1;
}
