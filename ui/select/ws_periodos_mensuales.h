// Lets the user choose a month of the current company, and returns its key.
#pragma once

#include "ui/select/si_no_hay.h"
#include "ui/select/ws_basica.h"

// All months, with the number of their documents. If the user types "enero" and that month is closed or
// doesn't exist yet, a message says so, instead of choosing the January of another year.
class ws_periodos_mensuales_abier_y_cerrados : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_periodos_mensuales_abier_y_cerrados(
      const Text& titulo = "Selección de período contable (abiertos y cerrados)",
      const char* lista = "dws_periodos_mensual_abiert_y_cerrados")
      : ws_basica(titulo, lista, en_la_lista(), "id_periodo_mensual") {}

  // Returns the month that the user has typed as people write it, such as "05/2024", or 0.
  static int wf_nombrado(DataStore& meses, const Text& tecleado) {
    return meses.preferred(wf_nombrados(meses, tecleado, {"escrito"}));
  }

 protected:
  Text wf_si_no_hay() const override { return si_no_hay::meses; }
  // Returns the month that the caller has named, if it is in the list.
  int wf_primera_eleccion() override {
    const int nombrado = dw_1.find("id_periodo_mensual", wf_parte(0));
    return nombrado > 0 ? nombrado : std::max(wf_si_no_se_nombra(), ws_basica::wf_primera_eleccion());
  }
  Text wf_parte(int numero) const { return message().text.text().section(u';', numero, numero); }
  virtual int wf_si_no_se_nombra() {
    return dw_1.find("id_periodo_mensual", dw_1.get(1, "ultimo_con_documentos"));
  }
  int wf_buscar(const Text& tecleado) override;
  Text wf_por_que_no(const Text& buscado) const override;
  // Returns the month of the list that fits the text best.
  int wf_buscar_en_la_lista(const Text& tecleado) {
    ws_basica::wf_buscar(tecleado);
    return dw_1.preferred(wf_nombrados(dw_1, tecleado));
  }
  bool leer_todos();
  // The columns in which the pickers search, in the order of preference. The list shows a month's number in
  // the fiscal year, so a number alone means this one, not the number in the calendar.
  static std::vector<Name> en_la_lista() { return {"numero_en_el_ano", "escrito", "leido"}; }
  // Returns all months that fit the text equally well.
  static std::vector<int> wf_nombrados(DataStore& meses, const Text& tecleado,
                                       std::vector<Name> busca_en = en_la_lista());

  // All months, and those of the next year that nobody has created yet; read when first needed.
  DataStore todos_{"dws_periodos_mensual_abiert_y_cerrados"};

 private:
  Text is_impedimento;  // why the month that the user has typed can't be chosen, or ""
};

// For the end of a range: a month typed without its year means the first such month from `inicio` on.
void preferir_meses_desde(DataStore& meses, const Text& inicio);
// For reports that are filed each month: a month typed without its year means the latest one that has ended,
// however old the latest documents are.
void preferir_meses_terminados(DataStore& meses);

// All months, with the closed ones in another colour. The window is opened with the key of the month that is
// marked at first, ";" and, to ask for the end of a range, the key of the range's first month. A report that
// is filed each month appends ";S".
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
    if (wf_parte(2) == "S") preferir_meses_terminados(dw_1);
    return filas;
  }
  // Reports look back, so they never mean a month that doesn't exist yet.
  int wf_buscar(const Text& tecleado) override { return wf_buscar_en_la_lista(tecleado); }
};

// Only open months.
class ws_periodos_mensuales : public ws_periodos_mensuales_abier_y_cerrados {
  Q_OBJECT

 public:
  ws_periodos_mensuales()
      : ws_periodos_mensuales_abier_y_cerrados("Selección de períodos contables abiertos",
                                               "dws_periodos_mensual") {}

 private:
  Text wf_si_no_hay() const override;
  int wf_si_no_se_nombra() override;
};
