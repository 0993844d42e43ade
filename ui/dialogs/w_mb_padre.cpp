// The window of the message box.
#include "ui/dialogs/w_mb_padre.h"

#include "runtime/values/functions.h"

w_mb_padre::w_mb_padre() : Window(Kind::Response, "Mensaje", 2843, 1244, TitleBar | Centred) {
  for (DataWindow* texto : {&dw_1, &dw_2}) {
    texto->set_colour(colour());
    texto->insert();
  }
}

void w_mb_padre::on_open() {
  const auto* parametros = message().as<str_parametros_mb>();
  if (!parametros) return;
  dw_2.set(1, "titulo", parametros->titulo);
  dw_1.set(1, "mensaje", parametros->mensaje);
  mostrar_simbolo(parametros->simbolo);
  colocar_botones(parametros->botones, parametros->predeterminado);
}

void w_mb_padre::mostrar_simbolo(icon simbolo) {
  struct Aspecto {
    const char* dibujo;
    Value color;
  };
  static const Aspecto aspectos[] = {{"bombilla64x64.png", rgb(0, 0, 255)},
                                     {"policia64x64.png", rgb(128, 0, 0)},
                                     {"exclamation64x64.png", rgb(0, 220, 0)},
                                     {"question64x64.png", rgb(255, 0, 0)}};
  if (simbolo == icon::None) return;
  const Aspecto& aspecto = aspectos[int(simbolo)];
  p_simbolo.set_picture(aspecto.dibujo);
  dw_1.column("mensaje").set_colour(aspecto.color);
}

void w_mb_padre::colocar_botones(button botones, int predeterminado) {
  std::vector<CommandButton*> juego;
  switch (botones) {
    case button::Ok: juego = {&cb_ok}; break;
    case button::OkCancelar: juego = {&cb_ok, &cb_cancelar}; break;
    case button::SiNo: juego = {&cb_si, &cb_no}; break;
    case button::SiNoCancelar: juego = {&cb_si, &cb_no, &cb_cancelar}; break;
  }
  for (CommandButton* boton : {&cb_ok, &cb_si, &cb_no, &cb_cancelar}) boton->hide();

  // The message takes the height that it needs; the buttons stand below it, in one row to the right.
  const int alto = std::max(dw_1.place().height, dw_1.content_height());
  dw_1.set_place({18, 292, 2775, alto});
  int x = 2811 - 416 * int(juego.size());
  for (CommandButton* boton : juego) {
    boton->move_to(x, 316 + alto);
    boton->show();
    x += 416;
  }
  set_inner_height(316 + alto + 112 + 36);

  if (predeterminado < 1 || predeterminado > 3) return;
  CommandButton* primero = juego[predeterminado <= int(juego.size()) ? predeterminado - 1 : 0];
  primero->set_default();
  primero->take_focus();
}

int w_mb_padre::on_closequery() { return ib_autorizado_cerrar ? 0 : 1; }

void w_mb_padre::responder(const Text& respuesta) {
  ib_autorizado_cerrar = true;
  close_with(respuesta);
}
