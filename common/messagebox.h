// The program's own message box: every message, warning and question goes through it.
#pragma once

#include <functional>

#include "runtime/values/value.h"

enum class icon { Information = 0, StopSign = 1, Exclamation = 2, Question = 3, None = 4 };
enum class button { Ok = 0, OkCancelar = 1, SiNo = 4, SiNoCancelar = 5 };

struct str_parametros_mb {
  Text titulo;
  Text mensaje;
  icon simbolo = icon::Information;
  button botones = button::Ok;
  int predeterminado = 1;     // the button that Enter presses, from 1
  int de_escape = 0;          // the button that Esc presses; 0: the last one (Cancelar, No or Ok)
  bool es_previsible = true;  // false: the user doesn't expect it, so keys typed ahead don't answer it
};

// Returns 1 for Ok or Sí, 2 for No, 3 for Cancelar.
int messagebox(const str_parametros_mb& parametros);
int messagebox(const Text& titulo, const Text& mensaje, icon simbolo = icon::Information,
               button botones = button::Ok, int predeterminado = 1, int de_escape = 0);
// Asks whether the user really wants something unusual. He doesn't expect this question, so keys typed ahead
// don't answer it, and the default is No.
bool confirmar_lo_inusual(const Text& titulo, const Text& mensaje);
// Asks what to do with unsaved work, such as typed texts or marked rows, before the user leaves it: Sí saves
// it with `salvar`, No drops it. Cancelar, Esc and the close box leave everything as it was. Returns whether
// the caller may go on.
bool dejar_los_cambios(str_parametros_mb pregunta, const std::function<bool()>& salvar);
// Tells the user that his text wasn't entered, because the current field takes none: otherwise he would type
// on into other fields. Returns 1, which the event textrefused() must return when the user has been told.
int no_se_ingresa(const Text& que_ayuda);
