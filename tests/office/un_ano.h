// The steps of a year in one office, in their order, and the companies and answers that they use.
#pragma once

#include "runtime/files/settings.h"
#include "tests/office/contador.h"

class UnAno : public Contador {
 protected:
  void abren_la_oficina();
  void preparan_el_roble();
  void copian_para_las_demas();
  void anotan_el_ano_del_roble();
  void anotan_lo_que_solo_hay_en_junio();
  void anotan_el_de_las_demas();
  void corrigen_un_mes_cerrado();
  void concilian_el_banco();
  void cierran_el_ano();
  void borran_y_recuperan_el_roble();
  void llevan_el_roble_a_otra_oficina();
  void imprimen_lo_mismo(const Paginas& antes);

  const QTemporaryDir memoria;  // stands for a USB stick
  const QString clave = installation_value("ContrasenaInicialAdmin")->text();
  const Campos respuestas{{"Año fiscal", "Año fiscal " + ano}, {"Período de inicio", mes(11)},
                          {"Período final", mes(11)},          {"Fecha inicial", fecha(1, 1)},
                          {"Fecha final", fecha(31, 12)},      {"NIT", "576937-K"},
                          {"Cuenta inicial", "101002"},        {"Cuenta final", "101002"}};

  const QString roble = "Comercial El Roble", cedro = "Librería El Cedro", esquina = "Tienda La Esquina";
};
