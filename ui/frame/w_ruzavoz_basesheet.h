// The base of every sheet (a window inside the frame). It has a help page and its own copy of the menu, which
// enables what the user and the company can use.
#pragma once

#include "runtime/window/frame.h"

class w_ruzavoz_basesheet : public Sheet {
  Q_OBJECT

 public:
  w_ruzavoz_basesheet(const Text& titulo, int ancho, int alto, const char* menu = "m_ruzavoz_sheet");

  int numero_de_su_clase() const;  // how many sheets of its class are open, itself included

 public slots:
  void on_open() override;
  virtual void ue_postopen();
  virtual void ue_ayuda();

 protected:
  int ii_help_topic_id = 0;
};
