// Fits the box to its message and its buttons.
#include "ui/dialogs/w_mb_padre.h"

#include <QRegularExpression>
#include <QScrollBar>

#include "runtime/values/functions.h"
#include "runtime/window/keys.h"

namespace {

constexpr int margen = 64, margen_vertical = 56;

}  // namespace

w_mb_padre::w_mb_padre() : Window(Kind::Response, "Mensaje", 2843, 1078, TitleBar | Centred) {
  for (DataWindow* texto : {&dw_1, &dw_2}) {
    texto->set_border(false);
    texto->set_scroll_bars(false);
    texto->set_colour(colour());
    texto->setFocusPolicy(Qt::ClickFocus);  // Tab skips the texts and goes only to buttons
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
  ib_es_previsible = parametros->es_previsible;
  dw_2.set(1, "titulo", parametros->titulo);
  dw_1.set(1, "mensaje", parametros->mensaje);
  mostrar_simbolo(parametros->simbolo);
  mostrar_botones(*parametros);
  acomodar();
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

void w_mb_padre::mostrar_botones(const str_parametros_mb& parametros) {
  std::vector<CommandButton*> juego;
  switch (parametros.botones) {
    case button::Ok: juego = {&cb_ok}; break;
    case button::OkCancelar: juego = {&cb_ok, &cb_cancelar}; break;
    case button::SiNo: juego = {&cb_si, &cb_no}; break;
    case button::SiNoCancelar: juego = {&cb_si, &cb_no, &cb_cancelar}; break;
  }
  const int cuantos = int(juego.size());
  int x = inner_width() - margen + 18;
  for (auto boton = juego.rbegin(); boton != juego.rend(); ++boton) {
    x -= (*boton)->place().width + 18;
    (*boton)->move_to(x, 0);
    (*boton)->show();
  }

  const int de_escape = parametros.de_escape, predeterminado = parametros.predeterminado;
  juego[std::size_t(de_escape >= 1 && de_escape <= cuantos ? de_escape : cuantos) - 1]->set_cancel();
  if (predeterminado < 1 || predeterminado > 3) return;
  cb_propuesto = juego[std::size_t(predeterminado <= cuantos ? predeterminado : 1) - 1];
  propose_answer(true);
}

bool w_mb_padre::propose_answer(bool anew) {
  is_tecleado = "";
  if (anew && cb_propuesto) {
    cb_propuesto->set_default();
    cb_propuesto->take_focus();
  }
  return wf_pregunta();
}

// The user can answer "No" by typing N and Enter, and "Cancelar" with C and Enter. But he may have meant a
// text for a field, such as "no vino": its blank would press the button with the focus. So the first letter
// takes the focus away from the buttons.
int w_mb_padre::on_key(int key, int flags) {
  if (wf_desplazar(key, flags) == 1) return 1;
  if (key < 'A' || key > 'Z') return 0;
  is_tecleado += QChar(key);
  // A letter may be repeated, because the user may hold its key down.
  static const QRegularExpression si("^S+I*$"), no("^N+O*$"), cancelar("^C+(ANCELAR)?$");
  for (const auto& [boton, nombre] : {std::pair(&cb_si, &si), {&cb_no, &no}, {&cb_cancelar, &cancelar}})
    if (boton->isVisible() && nombre->match(is_tecleado).hasMatch()) {
      boton->set_default();
      setFocus();
      return 1;
    }
  return 0;
}

// If the message is higher than the screen, these keys scroll it, whatever control has the focus.
int w_mb_padre::wf_desplazar(int key, int flags) {
  QScrollBar& barra = *dw_1.verticalScrollBar();
  if (barra.maximum() == 0 || flags != 0) return 0;
  switch (key) {
    case Key::Up: barra.triggerAction(QScrollBar::SliderSingleStepSub); return 1;
    case Key::Down: barra.triggerAction(QScrollBar::SliderSingleStepAdd); return 1;
    case Key::PageUp: barra.triggerAction(QScrollBar::SliderPageStepSub); return 1;
    case Key::PageDown: barra.triggerAction(QScrollBar::SliderPageStepAdd); return 1;
    case Key::Home: barra.triggerAction(QScrollBar::SliderToMinimum); return 1;
    case Key::End: barra.triggerAction(QScrollBar::SliderToMaximum); return 1;
    default: return 0;
  }
}

// Makes the window as high as its texts. If the screen is too low for that, the message scrolls.
void w_mb_padre::acomodar() {
  const Place &titulo = dw_2.place(), &mensaje = dw_1.place(), &simbolo = p_simbolo.place();
  const int marco = outer_height() - inner_height();
  const int botones = margen_vertical + cb_ok.place().height + margen_vertical;

  dw_2.resize_to(titulo.width, dw_2.content_height());
  dw_1.move_to(mensaje.x, titulo.y + titulo.height + 20);
  const int cabe = tallest() - marco - mensaje.y - botones;
  const bool se_desplaza = dw_1.content_height() > cabe;
  dw_1.set_scroll_bars(se_desplaza);
  auto texto = dw_1.column("mensaje");
  const int barra = se_desplaza ? units_across(dw_1.verticalScrollBar()->sizeHint().width()) : 0;
  texto.set_place({texto->x, texto->y, texto->width - barra, texto->height});
  const int necesita = dw_1.content_height();
  // Makes the message's field a little higher than its text. Otherwise the text would scroll when the user
  // clicks on it, because a click selects the whole message.
  texto.set_place({texto->x, texto->y, texto->width, necesita + 16});
  dw_1.resize_to(mensaje.width, std::min(necesita, cabe));

  const int y = std::max(mensaje.y + mensaje.height, simbolo.y + simbolo.height) + margen_vertical;
  for (CommandButton* boton : {&cb_si, &cb_no, &cb_ok, &cb_cancelar}) boton->move_to(boton->place().x, y);
  set_outer_size(outer_width(), marco + y - margen_vertical + botones);
}

// Some desktops draw a close box although the window has asked for none. The close box presses "Cancelar", if
// that button is shown.
int w_mb_padre::on_closequery() {
  if (!ib_autorizado_cerrar && cb_cancelar.isVisible()) post(*this, "cb_cancelar_clicked");
  return ib_autorizado_cerrar ? 0 : 1;
}

void w_mb_padre::responder(const Text& respuesta) {
  ib_autorizado_cerrar = true;
  close_with(respuesta);
}
