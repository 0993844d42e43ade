// Fits the box to its message and its buttons.
#include "ui/dialogs/w_mb_padre.h"

#include "runtime/values/functions.h"

w_mb_padre::w_mb_padre() : Window(Kind::Response, "Mensaje", 2843, 1078, TitleBar | Centred) {
  for (DataWindow* texto : {&dw_1, &dw_2}) {
    texto->set_border(false);
    texto->set_scroll_bars(false);
    texto->set_colour(colour());
    texto->insert();
  }
  for (CommandButton* boton : {&cb_si, &cb_no, &cb_ok, &cb_cancelar}) {
    boton->set_font(10);
    boton->hide();
  }
}

void w_mb_padre::on_open() {
  const auto* parametros = message().as<str_parametros_mb>();
  if (!parametros) return;
  dw_2.set(1, "titulo", parametros->titulo);
  dw_1.set(1, "mensaje", parametros->mensaje);
  mostrar_simbolo(parametros->simbolo);
  mostrar_botones(parametros->botones, parametros->predeterminado);
  acomodar_mensaje();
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

void w_mb_padre::mostrar_botones(button botones, int predeterminado) {
  std::vector<CommandButton*> juego;
  switch (botones) {
    case button::Ok: juego = {&cb_ok}; break;
    case button::OkCancelar: juego = {&cb_ok, &cb_cancelar}; break;
    case button::SiNo: juego = {&cb_si, &cb_no}; break;
    case button::SiNoCancelar: juego = {&cb_si, &cb_no, &cb_cancelar}; break;
  }
  // One or two stand side by side at the right, a third below them.
  if (juego.size() == 1) juego[0]->move_to(2395, 816);
  if (juego.size() >= 2) juego[0]->move_to(1979, 816), juego[1]->move_to(2395, 816);
  if (juego.size() == 3) set_outer_size(2843, 1244);
  for (CommandButton* boton : juego) boton->show();

  if (predeterminado < 1 || predeterminado > 3) return;
  CommandButton* elegido = juego[predeterminado <= int(juego.size()) ? predeterminado - 1 : 0];
  elegido->set_default();
  elegido->take_focus();
}

// A long message makes the window taller, as far as the screen goes; then the message scrolls.
void w_mb_padre::acomodar_mensaje() {
  const int falta = dw_1.content_height() - dw_1.place().height;
  const int cabe = tallest() - outer_height();
  if (falta <= 0) return;
  if (falta > cabe) dw_1.set_scroll_bars(true);
  const int mas = std::min(falta, cabe);
  dw_1.resize_to(2775, 508 + mas);
  for (CommandButton* boton : {&cb_si, &cb_no, &cb_ok, &cb_cancelar})
    boton->move_to(boton->place().x, boton->place().y + mas);
  set_outer_size(2843, outer_height() + mas);
}

int w_mb_padre::on_closequery() { return ib_autorizado_cerrar ? 0 : 1; }

void w_mb_padre::responder(const Text& respuesta) {
  ib_autorizado_cerrar = true;
  close_with(respuesta);
}
