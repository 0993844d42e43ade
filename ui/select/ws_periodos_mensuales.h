// Lets the user choose a month of the current company, and returns its key.
#pragma once

#include "common/periodos.h"
#include "ui/select/si_no_hay.h"
#include "ui/select/ws_basica.h"

// All months, with the number of their documents, for bank statements. The window is opened with the key of
// the month that is marked at first and, in `Message::object`, with the `QDate` of the document type's last
// statement.
//
// If the user types "enero", he gets the January that follows the last statement or, in
// `ws_periodos_mensuales`, that of the year in which he works. If he may also mean another January, or if
// that January is closed or doesn't exist yet, a message says so.
class ws_periodos_mensuales_abier_y_cerrados : public ws_basica {
  Q_OBJECT

 public:
  explicit ws_periodos_mensuales_abier_y_cerrados(
      const Text& titulo = "Selección de período contable (abiertos y cerrados)",
      const char* lista = "dws_periodos_mensual_abiert_y_cerrados")
      : ws_basica(titulo, lista, en_la_lista(), "id_periodo_mensual") {}

  // Returns the month that the user has typed as people write it, such as "05/2024", or 0.
  static int wf_nombrado(DataStore& meses, const Text& tecleado) {
    return meses.preferred(meses.named({"escrito"}, tecleado + " "));
  }
  // The message that the company lacks a month.
  static Text wf_no_existe(const DataStore& meses, const QDate& mes);

 protected:
  Text wf_si_no_hay() const override { return si_no_hay::meses; }
  int wf_recuperar(const Text& parametro) override;
  // The month of the last bank statement or, in `ws_periodos_mensuales`, of the last document that the user
  // entered or of the one that he reverses; invalid if there is none. Is called before the user types,
  // because a search hides the other months.
  virtual QDate wf_elegido() const;
  int wf_primera_eleccion() override;
  virtual int wf_si_no_se_nombra();
  int wf_buscar(const Text& tecleado) override;
  Text wf_por_que_no(const Text& buscado) override;
  // Hides the months that the text doesn't fit, and returns the one that it fits best.
  int wf_buscar_en_la_lista(const Text& tecleado) {
    ws_basica::wf_buscar(tecleado);
    return dw_1.preferred(wf_nombrados(dw_1, tecleado));
  }

  struct Entendido {
    QDate mes;
    bool es_dudoso = false;  // whether the user may also mean this month of a later year
  };
  // Returns the month that the user means if he leaves out its year. `uno` is this month of any year.
  virtual Entendido wf_entender(const QDate& uno) const;

  // The latest month with documents. In a company without documents, it is the first month of the list, and
  // `fin_del_ano` the last one.
  UltimoMes ultimo_;
  QDate elegido_;  // see wf_elegido()

 private:
  // The columns in which the pickers search, in the order of preference.
  static std::vector<Name> en_la_lista() { return {"numero_en_el_ano", "escrito", "leido"}; }
  // Returns all months that fit the text equally well.
  static std::vector<int> wf_nombrados(DataStore& meses, const Text& tecleado);
  // After a message has asked the year of a month, the user may type only the year. Returns both, "10/2027".
  Text wf_con_su_mes(const Text& tecleado) const;

  QDate id_dudoso;   // the month that the typed text means, or that of a later year
  QDate id_sin_ano;  // the month of which a message has asked the year
};

// All months, with the closed ones in another colour, for reports. The window is opened with the key of the
// month that is marked at first and, in `Message::object`, with the `DatesMeant`. There, it returns the text
// that the user has typed to find the month.
class ws_periodos_mensuales_abiertos_cerrados : public ws_periodos_mensuales_abier_y_cerrados {
  Q_OBJECT

 public:
  ws_periodos_mensuales_abiertos_cerrados()
      : ws_periodos_mensuales_abier_y_cerrados("Selección de período contable",
                                               "dws_periodos_mensual_abierto_cerrado") {}

 protected:
  int wf_recuperar(const Text& parametro) override;
  // Reports look back, so the latest month is meant.
  int wf_buscar(const Text& tecleado) override { return wf_buscar_en_la_lista(tecleado); }
  Message wf_respuesta() const override;
  Text wf_por_que_no(const Text& buscado) override { return ws_basica::wf_por_que_no(buscado); }
};

// Only open months. The window may be opened with the key of the month that is marked at first. To reverse a
// document, `Message::object` also contains the `DatesMeant` since the document's month.
class ws_periodos_mensuales : public ws_periodos_mensuales_abier_y_cerrados {
  Q_OBJECT

 public:
  ws_periodos_mensuales()
      : ws_periodos_mensuales_abier_y_cerrados("Selección de períodos contables abiertos",
                                               "dws_periodos_mensual") {}

 private:
  Text wf_si_no_hay() const override;
  QDate wf_elegido() const override;
  Entendido wf_entender(const QDate& uno) const override;
  Entendido wf_para_revertir(const QDate& uno) const;
  Entendido wf_para_ingresar(const QDate& uno) const;
  int wf_si_no_se_nombra() override;
};
