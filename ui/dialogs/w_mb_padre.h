// The window of the message box: a picture, a title, the message, and the buttons. Only a button can close
// it; the close box presses "Cancelar", if that button is shown.
#pragma once

#include "common/messagebox.h"
#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

class w_mb_padre : public Window {
  Q_OBJECT

 public:
  w_mb_padre();
  bool is_expected() const override { return wf_pregunta() && ib_es_previsible; }
  bool takes_text() const override { return false; }
  bool propose_answer(bool anew) override;

 public slots:
  void on_open() override;
  int on_key(int key, int flags) override;
  int on_closequery() override;
  int dw_1_ue_tecla(int key, int flags) { return wf_desplazar(key, flags); }

  void cb_ok_clicked() { responder("1"); }
  void cb_si_clicked() { responder("1"); }
  void cb_no_clicked() { responder("2"); }
  void cb_cancelar_clicked() { responder("3"); }

 private:
  void mostrar_simbolo(icon simbolo);
  void mostrar_botones(const str_parametros_mb& parametros);
  void acomodar();
  void responder(const Text& respuesta);
  bool wf_pregunta() const { return cb_si.isVisible() || cb_cancelar.isVisible(); }
  int wf_desplazar(int key, int flags);  // 1 if the key has scrolled the message

  Picture p_simbolo{*this, "p_simbolo", "", {64, 56, 293, 256}};
  DataWindow dw_2{*this, "dw_2", "d_titulo_mb", {416, 56, 2331, 80}};
  DataWindow dw_1{*this, "dw_1", "d_mb_padre", {416, 156, 2331, 72}};
  CommandButton cb_ok{*this, "cb_ok", "&Ok", {0, 0, 402, 112}};
  CommandButton cb_si{*this, "cb_si", "&Si", {0, 0, 402, 112}};
  CommandButton cb_no{*this, "cb_no", "&No", {0, 0, 402, 112}};
  CommandButton cb_cancelar{*this, "cb_cancelar", "&Cancelar", {0, 0, 402, 112}};

  CommandButton* cb_propuesto = nullptr;
  QString is_tecleado;
  bool ib_autorizado_cerrar = false, ib_es_previsible = true;
};
