// The base of every report: a sheet with its preview, its button bar, and all that one can do with a report.
//
// A report is a definition, a title and how it is retrieved:
//
//   class wr_libro_diario : public w_ruzavoz_reporte {
//    public:
//     wr_libro_diario() : w_ruzavoz_reporte("Libro Diario", "dwr_libro_diario") {}
//
//    private:
//     int dw_1_ue_recuperar() override {
//       if (!preguntar("Libro Diario", {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}})) return
//       -1; return dw_1.retrieve(is_periodo_inicio, il_folio);
//     }
//
//     Text is_periodo_inicio;
//     int il_folio = 1;
//   };
//
// While dw_1_ue_recuperar() runs, the rows stand in the definition's own order without the user's filter, and
// after preguntar() everything is read from one moment of the books.
#pragma once

#include <functional>

#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"
#include "ui/base/vo_botones.h"
#include "ui/frame/w_ruzavoz_basesheet.h"

class w_ruzavoz_reporte : public w_ruzavoz_basesheet {
  Q_OBJECT

 public slots:
  void on_open() override;
  void on_close() override;
  void on_resize(int width, int height) override;
  int on_key(int key, int flags) override;
  void on_doubleclicked() override;
  void ue_postopen() override { ue_recuperar(); }

  // ---- of the button bar
  void ue_recuperar();
  void ue_salvar();
  void ue_filtrar();
  void ue_ordenar();
  void ue_zoom();
  void ue_marcador();
  void ue_lineas();
  void ue_excel();
  void ue_imprimir();
  void ue_help() { ue_ayuda(); }

  void uo_botones_constructor();
  virtual void dw_1_constructor();
  virtual int dw_1_ue_recuperar() { return dw_1.retrieve(); }
  int dw_1_ue_tecla(int key, int flags) { return on_key(key, flags); }
  void dw_1_clicked(int row, Text object);
  void dw_1_zoomchanged(int por_ciento) { sle_zoom.set_text(Value(por_ciento) + "%"); }

 protected:
  w_ruzavoz_reporte(const Text& titulo, const char* definicion);

  // A field of the form dp_basica, and the variable that keeps its answer: it is offered the next time. An
  // empty one leaves the form's own.
  struct Pregunta {
    template <class T>
    Pregunta(const char* campo, T& respuesta)
        : campo(campo),
          ofrecida(respuesta),
          guardar([&respuesta](const Value& valor) { respuesta = valor; }) {}
    const char* campo;
    Value ofrecida;
    std::function<void(const Value&)> guardar;
  };
  // The parameter dialog under the report's title; false when the user cancelled, and then the report keeps
  // what it shows.
  bool preguntar(const Text& titulo, const std::vector<Pregunta>& preguntas);

  vo_botones_reportes uo_botones{*this, "uo_botones", {0, 4, 2900, 176}};
  Rectangle r_marcador{*this, "r_marcador", {2898, 8, 110, 144}};
  StaticText sle_zoom{*this, "sle_zoom", "", {3017, 4, 370, 152}};
  DataWindow dw_1;
  bool ib_boton_de_ayuda = false;

 private:
  // What is read after the questions: all from one moment, while the user waits.
  struct Lectura {
    explicit Lectura(Connection& bd) : un_momento(bd) {}
    Connection::Snapshot un_momento;
    WaitPointer espera;
  };

  static inline int si_zoom = 100;  // of the report closed last
  std::optional<Lectura> lectura_;
  bool ib_seleccionar = false;
};
