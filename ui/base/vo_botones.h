// The bar of picture buttons along the top of a window. It has no commands of its own: the window gives each
// slot a picture, the event that a click triggers, and a tip.
//
//   void w_cierre_anual::uo_1_constructor() {
//     uo_1.of_activar_boton(1, "Right.jpg", "", "ue_cierre_anual", "Ejecutar ahora el cierre");
//     uo_1.of_activar_boton(6, "Help.png", "", "ue_ayuda", "Ayuda");
//   }
//
// A slot that nobody activates stays empty: the buttons behind it don't move up.
#pragma once

#include <QPointer>
#include <array>
#include <vector>

#include "runtime/window/buttons.h"
#include "runtime/window/group.h"

struct structdef_picturebutton {
  PictureButton* pb = nullptr;
  Text evento;  // the event that a click triggers in the bar's window
};

class vo_botones : public Group {
  Q_OBJECT

 public:
  vo_botones(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place, {39, 174, 152}) {}

  // Slots are numbered from 1 to 16. Activating a slot again replaces its picture, event and tip.
  int of_activar_boton(int ai_posicion, const Text& as_enabled_icon, const Text& as_disabled_icon,
                       const Text& as_evento, const Text& as_tip);
  // Shows all buttons without edges. A button that is activated later has edges again.
  int of_flatstyle(bool ab_estado);
  int of_deshabilitar(int) { return 1; }  // changes nothing
  PictureButton& boton(int posicion) { return *struct_botones.at(std::size_t(posicion - 1)).pb; }
  const Text& evento(int posicion) const { return struct_botones.at(std::size_t(posicion - 1)).evento; }

  // For windows in which the user works without the mouse. of_tomar_teclado() moves the keyboard focus from
  // the control `de` to a button. Pressing the button moves the focus back to `de`, so that the user can go
  // on typing. of_devolver_teclado() moves it back without a press, and returns false if no button has the
  // focus.
  void of_tomar_teclado(QWidget& de, int ai_posicion);
  bool of_devolver_teclado();
  bool tiene_el_teclado() const;

 protected:
  // The look of the bar in all windows of one kind, such as reports. `dibujos` are the pictures of its first
  // buttons: they replace those that a window passes to of_activar_boton().
  struct Diseno {
    int paso;  // the distance from one slot to the next, in pixels
    int ancho, alto;
    std::vector<const char*> dibujos = {};
  };
  vo_botones(QWidget& owner, const char* name, const Place& place, const Diseno& diseno);
  bool eventFilter(QObject* boton, QEvent* suceso) override;

 private:
  const std::vector<const char*> dibujos_;
  QPointer<QWidget> teclado_de_;
  std::array<structdef_picturebutton, 16> struct_botones;
};

// The bar of windows in which the user chooses a row.
class vo_botones_para_ws : public vo_botones {
 public:
  vo_botones_para_ws(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place, {39, 183, 160, {"Accept.jpg"}}) {}
};

// The bar of the query windows.
class vo_botones_consultas : public vo_botones {
 public:
  vo_botones_consultas(QWidget& owner, const char* name, const Place& place)
      : vo_botones(
            owner, name, place,
            {39,
             183,
             160,
             {"Retrieve.jpg", "Find.jpg", "Revertir.jpg", "Relacionado.jpg", "Print1.jpg", "Help.png"}}) {}
};

// The bar of the reports.
class vo_botones_reportes : public vo_botones {
 public:
  vo_botones_reportes(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place,
                   {40,
                    183,
                    160,
                    {"Retrieve.jpg", "ToDisk.jpg", "Filter.jpg", "Sort.jpg", "Zoom.jpg", "Marker.jpg",
                     "Lineas.jpg", "ToExcel.jpg", "Printer.jpg", "Help.png"}}) {}
};

// The bar of the journal editor.
class vo_botones_documentos_contables : public vo_botones {
 public:
  vo_botones_documentos_contables(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place, {38, 183, 160}) {}
};
