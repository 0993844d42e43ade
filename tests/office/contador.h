// Somebody who keeps the books of an office's customers, in the words in which he tells his day. All that he
// does goes through the menu and the windows of the program.
#pragma once

#include "tests/driver/oficina.h"

class Contador : public testing::Test {
 protected:
  using Campos = std::vector<std::pair<QString, QString>>;  // by their titles: what he types into them
  struct Partida {
    const char* cuenta;
    QString debe, haber;
  };

  Contador();

  void entrar(const QString& usuario, const QString& contrasena, const QString& empresa = "");
  void salir();
  void cambiar_a(const QString& empresa);

  // New rows in the catalogue behind an entry of the menu "Configuración".
  void agregar(const QString& catalogo, const std::vector<Campos>& filas);
  void agregar_cuentas(const std::vector<QStringList>& cuentas);  // code, name and class

  // Documents of a month, one type after the other.
  Ventana abrir_diario(const QString& mes, const QString& tipo);
  void cambiar_tipo(Ventana& diario, const QString& tipo);
  // The next total belongs into this column of the VAT books: - goods, + services, * fuel.
  void reportar_en(int tecla);
  void anotar(Ventana& diario, const Campos& encabezado, const std::vector<Partida>& partidas = {});

  void cerrar_hasta(const QString& mes);

  Oficina oficina{Oficina::MaquinaVacia{}};
  Ventana marco{nullptr};
  const QString ano;  // the program proposes last year to whoever begins
};
