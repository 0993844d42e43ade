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
  int predeterminado = 1;     // the button of the set, from 1, that answers Enter
  int de_escape = 0;          // and the one that answers Esc; 0 is the last: Cancelar, No or the only one
  bool es_previsible = true;  // and may be answered before it is read
};

// 1 for Ok or Sí, 2 for No, 3 for Cancelar.
int messagebox(const str_parametros_mb& parametros);
int messagebox(const Text& titulo, const Text& mensaje, icon simbolo = icon::Information,
               button botones = button::Ok, int predeterminado = 1, int de_escape = 0);
// Whether the user wants something unusual, of which he learns only here. No is proposed.
bool lo_quiere_asi(const Text& titulo, const Text& mensaje);
// Whether one may go on where typed or marked work would be left behind: Sí saves it with `salvar`, No drops
// it. Cancelar, which Esc and the close box answer, too, is the way back: everything stays as it was.
bool dejar_los_cambios(str_parametros_mb pregunta, const std::function<bool()>& salvar);
// Stops somebody who types where nothing is taken: the rest would go into fields that it wasn't meant for.
// Answers 1, as the event textrefused() does.
int no_se_ingresa(const Text& que_ayuda);
