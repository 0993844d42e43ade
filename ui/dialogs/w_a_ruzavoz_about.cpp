// The look of the about box.
#include "ui/dialogs/w_a_ruzavoz_about.h"

#include "runtime/values/functions.h"

w_a_ruzavoz_about::w_a_ruzavoz_about() : Window(Kind::Response, "", 2816, 1152, Centred) {
  set_colour(rgb(255, 255, 255));
  st_2.set_text("© " + mid(gs_compilacion, 7, 4) + " Velbrook");
  struct {
    StaticText& texto;
    int puntos;
  } const columna[] = {{st_1, 12}, {st_programa, 11}, {st_2, 10},
                       {st_3, 10}, {st_compilado, 8}, {st_version, 8}};
  for (const auto& [texto, puntos] : columna) {
    texto.set_font(puntos);
    texto.set_text_colour(rgb(128, 128, 128));
    texto.set_alignment(Qt::AlignHCenter);
  }
  shl_3.set_font(11);
  shl_3.setAlignment(Qt::AlignHCenter);
  shl_3.setVisible(sitio != "");
  pb_1.set_default();
  pb_1.set_cancel();
}
