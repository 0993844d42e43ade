// The bar of picture buttons along the top of a window. It knows no command of its own: its window gives each
// slot a picture, the event that a click triggers, and a tip.
//
//   void w_cierre_anual::uo_1_constructor() {
//     uo_1.of_activar_boton(1, "Right.jpg", "", "ue_cierre_anual", "Ejecutar ahora el cierre");
//     uo_1.of_activar_boton(6, "Help.png", "", "ue_ayuda", "Ayuda");
//   }
//
// A slot that nobody activates stays empty, and the others keep their places.
#pragma once

#include <QPointer>
#include <array>
#include <vector>

#include "runtime/window/buttons.h"
#include "runtime/window/group.h"

struct structdef_picturebutton {
  PictureButton* pb = nullptr;
  Text evento;  // of the bar's window
};

class vo_botones : public Group {
  Q_OBJECT

 public:
  vo_botones(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place, {39, 174, 152}) {}

  // Slots are numbered from 1 to 16. Activating one again replaces all that it had.
  int of_activar_boton(int ai_posicion, const Text& as_enabled_icon, const Text& as_disabled_icon,
                       const Text& as_evento, const Text& as_tip);
  PictureButton& boton(int posicion) { return *struct_botones.at(std::size_t(posicion - 1)).pb; }
  const Text& evento(int posicion) const { return struct_botones.at(std::size_t(posicion - 1)).evento; }

  // For a window in which one types without looking: keys come here only from a control that sends them. They
  // go back to it with the button that is pressed, as if it had been clicked, or when the window says so;
  // false when they aren't here.
  void of_tomar_teclado(QWidget& de, int ai_posicion);
  bool of_devolver_teclado();
  bool tiene_el_teclado() const;

 protected:
  // How a family of windows wants its bar. The pictures that it draws stand whatever a window names.
  struct Diseno {
    int paso;  // from one slot to the next, in pixels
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

// Of the windows in which one chooses something.
class vo_botones_para_ws : public vo_botones {
 public:
  vo_botones_para_ws(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place, {39, 183, 160, {"Accept.jpg"}}) {}
};

// Of the query windows.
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

// Of the reports.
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

// Of the editor of journal documents.
class vo_botones_documentos_contables : public vo_botones {
 public:
  vo_botones_documentos_contables(QWidget& owner, const char* name, const Place& place)
      : vo_botones(owner, name, place, {38, 183, 160}) {}
};
