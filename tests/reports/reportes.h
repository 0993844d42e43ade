// Reports as their users open them, on a year of business.
#pragma once

#include "tests/driver/oficina.h"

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
  static DataWindow& hoja(const Ventana& reporte) { return *reporte->findChild<DataWindow*>("dw_1"); }

  Oficina oficina;
};
