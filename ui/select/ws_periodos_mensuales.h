// Choosing a month of the current company: the answer is its key.
#pragma once

#include "ui/select/si_no_hay.h"
#include "ui/select/ws_basica.h"

// Any, with the number of its documents.
class ws_periodos_mensuales_abier_y_cerrados : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_periodos_mensuales_abier_y_cerrados(
      const Text& titulo = "Selección de período contable (abiertos y cerrados)",
      const char* lista = "dws_periodos_mensual_abiert_y_cerrados")
      : ws_basica(titulo, lista, {"escrito"}, "id_periodo_mensual") {}

  // Behind a blank a number is finished: where there is no January, "2024 1" isn't October.
  static int wf_nombrado(DataStore& meses, const Text& tecleado) {
    return meses.preferred(meses.named({"escrito"}, tecleado + " "));
  }

 protected:
  Text wf_si_no_hay() const override { return si_no_hay::meses; }
  // The month that the caller names, where it can be chosen.
  int wf_primera_eleccion() override {
    const int nombrado = dw_1.find("id_periodo_mensual", wf_parte(0));
    return nombrado > 0 ? nombrado : std::max(wf_si_no_se_nombra(), ws_basica::wf_primera_eleccion());
  }
  Text wf_parte(int numero) const { return message().text.text().section(u';', numero, numero); }
  virtual int wf_si_no_se_nombra() {
    return dw_1.find("id_periodo_mensual", dw_1.get(1, "ultimo_con_documentos"));
  }
  int wf_buscar(const Text& tecleado) override {
    ws_basica::wf_buscar(tecleado);
    return wf_nombrado(dw_1, tecleado);
  }
};

// For the end of a range: a month without its year is the first such one from the beginning on.
void preferir_meses_desde(DataStore& meses, const Text& inicio);

// Any, with colours that tell open from closed ones. For the end of a range the caller names its beginning,
// too: "2025-08;2025-07".
class ws_periodos_mensuales_abiertos_cerrados : public ws_periodos_mensuales_abier_y_cerrados {
  Q_OBJECT

 public:
  ws_periodos_mensuales_abiertos_cerrados()
      : ws_periodos_mensuales_abier_y_cerrados("Selección de período contable",
                                               "dws_periodos_mensual_abierto_cerrado") {}

 protected:
  int wf_recuperar(const Text& parametro) override {
    const int filas = ws_periodos_mensuales_abier_y_cerrados::wf_recuperar(parametro);
    preferir_meses_desde(dw_1, wf_parte(1));
    return filas;
  }
};

// An open one. Who looks for one that is closed is told so: "diciembre" must not become the next one.
class ws_periodos_mensuales : public ws_periodos_mensuales_abier_y_cerrados {
  Q_OBJECT

 public:
  ws_periodos_mensuales()
      : ws_periodos_mensuales_abier_y_cerrados("Selección de períodos contables abiertos",
                                               "dws_periodos_mensual") {}

 private:
  Text wf_si_no_hay() const override;
  int wf_si_no_se_nombra() override;
  int wf_buscar(const Text& tecleado) override;
  Text wf_por_que_no(const Text& buscado) const override;
  bool leer_todos();

  DataStore todos_{"dws_periodos_mensual_abiert_y_cerrados"};  // read when they are asked for
  Text is_cerrado;                                             // the one that was looked for
};
