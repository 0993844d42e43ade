// Creates the buttons of a bar, and passes their clicks on to its window.
#include "ui/base/vo_botones.h"

#include <QEvent>

namespace {

// Keys that do the same as a button. The button's tip names its key: "Salvar (F11)".
constexpr struct {
  const char *evento, *tecla;
} teclas[] = {{"ue_boton_insertar", "F4"}, {"ue_boton_salvar", "F11"}, {"ue_boton_help", "F1"},
              {"ue_ayuda", "F1"},          {"ue_imprimir", "F12"},     {"ue_seleccionar", "Enter"}};

// In a sheet, the tip doesn't name F1, because the frame's menu already does.
Text con_su_tecla(const Text& tip, const Name& evento, bool es_de_hoja) {
  for (const auto& una : teclas)
    if (evento == una.evento && !(es_de_hoja && Text(una.tecla) == "F1")) return tip + " (" + una.tecla + ")";
  return tip;
}

}  // namespace

vo_botones::vo_botones(QWidget& owner, const char* name, const Place& place, const Diseno& diseno)
    : Group(owner, name, place), dibujos_(diseno.dibujos) {
  int posicion = 0;
  for (structdef_picturebutton& lugar : struct_botones) {
    const Place sitio{units_across(diseno.paso * posicion), 0, diseno.ancho, diseno.alto};
    const QByteArray nombre = "pb_" + QByteArray::number(++posicion);
    lugar.pb = new PictureButton(*this, nombre, "", "", sitio);
    lugar.pb->hide();
    lugar.pb->setFocusPolicy(Qt::TabFocus);  // a click leaves the focus where the user works
    lugar.pb->installEventFilter(this);
    connect(lugar.pb, &QAbstractButton::clicked, this, [this, &lugar] {
      of_devolver_teclado();
      tell_window(lugar.evento);
    });
  }
}

// A double click on the button that adds rows counts as one click, because the user wants only one row. In
// the list of years, a second year would even be saved at once. On all other buttons, such as "next row",
// every click counts.
bool vo_botones::eventFilter(QObject* boton, QEvent* suceso) {
  if (suceso->type() != QEvent::MouseButtonDblClick) return false;
  const auto lugar = std::ranges::find(struct_botones, boton, &structdef_picturebutton::pb);
  return lugar != struct_botones.end() && lugar->evento == "ue_boton_insertar";
}

int vo_botones::of_activar_boton(int ai_posicion, const Text& as_enabled_icon, const Text& as_disabled_icon,
                                 const Text& as_evento, const Text& as_tip) {
  PictureButton& pb = boton(ai_posicion);
  const auto indice = std::size_t(ai_posicion - 1);
  const bool es_de_hoja = Window::holding(this)->kind() == Window::Kind::Sheet;
  pb.set_tip(con_su_tecla(as_tip, as_evento, es_de_hoja));
  pb.setAccessibleDescription(pb.toolTip());  // the status line shows it while the button has the focus
  pb.setFlat(false);
  pb.set_picture(indice < dibujos_.size() ? Text(dibujos_[indice]) : as_enabled_icon, as_disabled_icon);
  pb.show();
  struct_botones[indice].evento = as_evento;
  return 1;
}

int vo_botones::of_flatstyle(bool ab_estado) {
  for (const structdef_picturebutton& lugar : struct_botones) lugar.pb->setFlat(ab_estado);
  return 1;
}

bool vo_botones::tiene_el_teclado() const {
  const QWidget* actual = window()->focusWidget();
  return actual && isAncestorOf(actual);
}

void vo_botones::of_tomar_teclado(QWidget& de, int ai_posicion) {
  teclado_de_ = &de;
  if (!tiene_el_teclado()) boton(ai_posicion).take_focus();
}

bool vo_botones::of_devolver_teclado() {
  if (!teclado_de_ || !tiene_el_teclado()) return false;
  teclado_de_->setFocus(Qt::OtherFocusReason);
  return true;
}
