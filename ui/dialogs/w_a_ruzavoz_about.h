// The about box: who made the program, its version, and when it was built.
#pragma once

#include "app/globales.h"
#include "runtime/files/settings.h"
#include "runtime/window/controls.h"

class w_a_ruzavoz_about : public Window {
  Q_OBJECT

 public:
  w_a_ruzavoz_about();

 public slots:
  void pb_1_clicked() { close_window(); }

 private:
  const Text sitio = installation_value("SitioOficial").value_or("");

  Picture p_1{*this, "p_1", "Acerca.jpg", {0, 0, 1042, 1128}};
  Picture phl_1{*this, "phl_1", "AppIcon!", {2532, 32, 220, 192}};
  StaticText st_1{*this, "st_1", "Velbrook", {1080, 136, 1664, 88}};
  StaticText st_programa{*this, "st_programa", gs_nombre_programa, {1080, 348, 1664, 80}};
  Hyperlink shl_3{*this, "shl_3", sitio, sitio, {1080, 436, 1664, 80}};
  StaticText st_2{*this, "st_2", "", {1080, 568, 1664, 72}};
  StaticText st_3{*this, "st_3", "Todos los derechos reservados", {1080, 648, 1664, 72}};
  StaticText st_compilado{*this, "st_compilado", "Compilado " + gs_compilacion, {1080, 808, 1664, 60}};
  StaticText st_version{*this, "st_version", "Versión " + gs_version, {1080, 880, 1664, 60}};
  PictureButton pb_1{*this, "pb_1", "Accept.jpg", "Cerrar", {2578, 944, 174, 152}};
};
