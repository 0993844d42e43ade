// The base of the dialogs at the start: a DataWindow to fill in or to choose from, and buttons to accept and
// to cancel.
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/keys.h"

class w_dialogo_de_inicio : public Window {
  Q_OBJECT

 public:
  w_dialogo_de_inicio(const Text& titulo, int ancho, int alto, int rasgos, const char* definicion,
                      const Place& lugar_de_dw, int x_de_botones, int y_de_botones)
      : Window(Kind::Response, titulo, ancho, alto, rasgos),
        dw_1(*this, "dw_1", definicion, lugar_de_dw),
        pb_aceptar(*this, "pb_aceptar", "Accept.jpg", "Ejecutar el reporte",
                   {x_de_botones, y_de_botones, 174, 152}),
        pb_cancelar(*this, "pb_cancelar", "Cancel.jpg", "Cancelar",
                    {x_de_botones + 192, y_de_botones, 174, 152}) {
    pb_aceptar.set_picture("Accept.jpg", "CaraTriste.jpg");
    pb_aceptar.set_default();
    pb_cancelar.set_cancel();
  }

 public slots:
  virtual void pb_aceptar_clicked() = 0;
  void pb_cancelar_clicked() { close_with(""); }
  virtual int dw_1_ue_tecla(int key) {
    if (key != Key::Esc && key != Key::Enter) return 0;
    if (key == Key::Esc) return press_button(key);  // cancels at once, whatever is being typed
    pb_aceptar.take_focus();
    post(*this, "pb_aceptar_clicked");
    return 1;
  }

 protected:
  DataWindow dw_1;
  PictureButton pb_aceptar, pb_cancelar;
};
