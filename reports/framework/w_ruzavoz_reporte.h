// The base of every report: a sheet with its preview, its button bar, and all that one can do with a report.
//
// A report is a title, a definition, its questions and how it is retrieved:
//
//   class wr_libro_diario : public w_ruzavoz_reporte {
//     Q_OBJECT
//
//    public:
//     wr_libro_diario() : w_ruzavoz_reporte("Libro Diario", "dwr_libro_diario") {}
//
//    private:
//     Preguntas preguntas() override {
//       return {"Libro Diario", {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}}};
//     }
//     int dw_1_ue_recuperar() override { return dw_1.retrieve(is_periodo_inicio, il_folio); }
//
//     Text is_periodo_inicio;
//     int il_folio = 1;
//   };
//
// A ledger also shows opening balances, even of accounts without entries:
//
//   int wr_libro_mayor::dw_1_ue_recuperar() {
//     const int filas = dw_1.retrieve(gs_id_empresa, is_periodo_inicio, il_folio);
//     if (filas < 0 || !wf_sumar_a_todas("saldo_anterior", saldos_al_inicio_del_mes(is_periodo_inicio),
//                                        {{"descripcion_del_detalle", "Sin movimiento en el período"}}))
//       return -1;
//     return filas;
//   }
//
// A statement's query returns the accounts with a `saldo` of 0. The report then fills in the balances, and
// adds them up to the titles:
//
//     const Saldos saldos = saldos_al_fin_del_mes(is_periodo_inicio);
//     if (!wf_sumar("saldo", con_la_utilidad_en_su_cuenta(saldos))) return -1;
//     wf_consolidar_a_nivel(1, {"saldo"});
//     wf_reducir_a_nivel(ii_nivel);
//
// If a statement shows only some classes of accounts, as a balance sheet does, it first calls
// `wf_clasificar_titulos(1, 3)`, because titles may have any type.
#pragma once

#include <functional>

#include "reports/framework/condiciones.h"
#include "reports/framework/cuentas_del_reporte.h"
#include "reports/framework/encabezados.h"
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

  // ---- commands of the button bar
  virtual void ue_recuperar();
  void ue_salvar();
  void ue_filtrar();
  void ue_ordenar();
  void ue_zoom();
  void ue_marcador();
  void ue_lineas();
  void ue_excel();
  void ue_imprimir();
  void ue_help() { ue_ayuda(); }

  virtual void uo_botones_constructor();
  virtual void dw_1_constructor();
  void dw_1_clicked(int row, Text object);
  void dw_1_zoomchanged(int por_ciento) { sle_zoom.set_text(Value(por_ciento) + "%"); }

 protected:
  w_ruzavoz_reporte(const Text& titulo, const char* definicion, const char* menu = "m_ruzavoz_reporte");

  // ---- what each report defines

  // A question: a field of the form datawindows/framework/dp_basica.dw, and the variable for its answer. The
  // dialog proposes the last answer or, if there is none, the form's default. `titulo` replaces the field's
  // title.
  struct Pregunta {
    template <class T>
    Pregunta(const char* campo, T& respuesta, const char* titulo = nullptr)
        : campo(campo),
          titulo(titulo),
          respuesta([&respuesta] { return Value(respuesta); }),
          guardar([&respuesta](const Value& valor) { respuesta = valor; }) {}
    const char* campo;
    const char* titulo;
    std::function<Value()> respuesta;
    std::function<void(const Value&)> guardar;
  };
  struct Preguntas {
    Text titulo;
    std::vector<Pregunta> campos;
    Text si_no_hay_nada = "";  // explains an empty report, which might look like an error
    // The report is filed for each month, also for one without documents. So "diciembre" means the latest
    // December that has ended, and the dialog proposes the month before instead of a closing month.
    bool es_de_cada_mes = false;

    Value contestado(const char* campo) const;  // null if the report doesn't ask for `campo`
  };
  // The questions before every retrieval; without any, no dialog appears. If the user cancels, the report
  // stays as it is.
  virtual Preguntas preguntas() { return {}; }

  // Whether the report needs a current company; if none is chosen, the user is told to choose one.
  virtual bool wf_es_de_la_empresa() const { return true; }

  // Retrieves the rows, and fills in what the query can't provide. Returns -1 after an error, which leaves
  // the report empty. All queries in this function see the same moment of the books. The user's filter and
  // sort order are applied afterwards. If the function has changed rows, they are sorted again, with empty
  // values first.
  virtual int dw_1_ue_recuperar() { return dw_1.retrieve(); }

  // A warning, shown after the retrieval, about data that fit the user's answers but aren't in the report; or
  // "".
  virtual Text wf_aviso_de_datos_omitidos() const { return ""; }

  // The name for files and prints: the chosen menu item, because some reports share a title.
  virtual Text wf_nombre() const { return message().text == "" ? title() : message().text; }

  // ---- filling in amounts
  // Call f_poner_encabezados() before inserting rows such as an opening balance or "SIN MOVIMIENTO". The
  // balances are in common/saldos.h; cuentas_del_reporte.h explains the functions that add them.

  using Montos = CuentasDelReporte::Montos;
  using Campos = CuentasDelReporte::Campos;
  [[nodiscard]] bool wf_sumar(const char* columna, const Saldos& saldos) {
    return cuentas_.sumar(columna, saldos);
  }
  [[nodiscard]] bool wf_sumar_a_todas(const char* columna, const Saldos& saldos, const Campos& campos = {}) {
    return cuentas_.sumar_a_todas(columna, saldos, campos);
  }
  void wf_clasificar_titulos(int desde, int hasta) { cuentas_.clasificar_titulos(desde, hasta); }
  void wf_consolidar_a_nivel(int nivel, const Montos& montos = {}) {
    cuentas_.consolidar_a_nivel(nivel, montos);
  }
  void wf_reducir_a_nivel(int nivel) { cuentas_.reducir_a_nivel(nivel); }
  void wf_eliminar_niveles_inferiores(int nivel) { cuentas_.quitar_niveles_superiores(nivel); }

  // The months before and after one of the current company; null if there is none.
  static Text wf_periodo_anterior(const Text& as_periodo_actual);
  static Text wf_periodo_siguiente(const Text& as_periodo_actual);

  // ---- the look of the rows
  void wf_poner_marcador(int ai_x, int ai_y, int ai_height, int ai_width, int al_color);
  void wf_poner_lineas(int ai_x1, int ai_x2, int ai_y, int al_color, int ai_repetir);
  // Hides the objects that begin at `al_x_maximo` or further right.
  static void wf_eliminar_objetos_a_la_derecha(DataWindow& adw, int al_x_maximo);

  vo_botones_reportes uo_botones{*this, "uo_botones", {0, 4, 1840, 176}};
  Rectangle r_marcador{*this, "r_marcador", {2898, 8, 110, 144}};
  StaticText sle_zoom{*this, "sle_zoom", "", {3017, 52, 200, 64}};
  StaticText st_filtro{*this, "st_filtro", "", {1860, 8, 1000, 72}};
  StaticText st_orden{*this, "st_orden", "", {1860, 88, 1000, 72}};
  DataWindow dw_1;
  bool ib_boton_de_ayuda = false;
  // The end of proposed file names: the company and all answers, unless the report sets something else while
  // it is retrieved.
  Text is_detalle_del_nombre;
  Text is_empresa;  // the current company when the report was opened or its questions were last answered

 private:
  bool preguntar(const Preguntas& preguntas);
  Value por_ofrecer(const Pregunta& pregunta) const;
  void nombrar_impresion();
  // Retrieves the report. All its queries see the same moment of the books, so entries that are saved
  // meanwhile can't make its amounts disagree. Returns a message for the user, or "".
  Text recuperar(const Preguntas& preguntas);
  bool leer();
  // Explains an empty or incomplete report, which might look as if there were no entries; or "".
  Text por_que_falta_algo(const Preguntas& preguntas) const;
  Text nombre_de_archivo() const;
  // Shows the filter and the sort order. Both stay active in later retrievals, and the user must not take the
  // filtered rows for all rows.
  void mostrar_filtro_y_orden();
  // Draws frames around marked rows, and lines between rows, if they are switched on.
  void mostrar_marcador_y_lineas();
  int ancho_de_las_filas() const;

  static inline int si_zoom = 100;  // the zoom of the report closed last, with which the next one opens
  CuentasDelReporte cuentas_{dw_1};
  bool ib_seleccionar = false, ib_lineas = false;
  FiltroPuesto i_filtro;
};
