// Opens reports as a user does, with a year of business in the books.
#pragma once

#include <typeindex>

#include "tests/driver/oficina.h"
#include "tests/support/page_text.h"

class Reportes : public testing::Test {
 protected:
  Reportes() { write_year_of_business(oficina.otra_estacion()); }

  // Types into the next parameter dialog and runs the report.
  struct Respuesta {
    const char* campo;
    QString texto;
  };
  void contestar(const std::vector<Respuesta>& respuestas) {
    oficina.en_el_dialogo([=](Ventana& dialogo) {
      for (const auto& [campo, texto] : respuestas) dialogo.escribir(campo, texto).tecla(Key::Tab);
      dialogo.pulsar("Ejecutar el reporte");
    });
  }
  // Returns the rows of a report for these answers, which are the values of the dialog's fields. The sheet
  // stays open, and the next call retrieves it again.
  template <class W>
  DataWindow& pedir(const std::vector<Field>& respuestas) {
    oficina.en_el_dialogo([&](Ventana& dialogo) {
      for (const auto& [campo, valor] : respuestas) hoja(dialogo).set(1, campo, valor);
      dialogo.pulsar("Ejecutar el reporte");
    });
    const auto [abierta, es_nueva] = hojas_.try_emplace(typeid(W), nullptr);
    if (es_nueva)
      abierta->second = oficina.abrir<W>();
    else
      trigger(*abierta->second.operator->(), "ue_recuperar");
    return hoja(abierta->second);
  }
  static DataWindow& hoja(const Ventana& reporte) { return *reporte->findChild<DataWindow*>("dw_1"); }
  static QString pagina(const DataWindow& reporte) { return undated_page(reporte); }

  Oficina oficina;

 private:
  std::map<std::type_index, Ventana> hojas_;
};
