// Somebody who keeps the books of an office's customers, in the words in which he tells his day. All that he
// does goes through the menu and the windows of the program.
#pragma once

#include <map>

#include "tests/driver/oficina.h"

class Contador : public testing::Test {
 public:
  using Campos = std::vector<std::pair<QString, QString>>;  // by their titles: what he types into them

 protected:
  struct Partida {
    const char* cuenta;
    QString debe, haber;
  };

  Contador();

  void entrar(const QString& usuario, const QString& contrasena, const QString& empresa = "");
  void salir();
  void cambiar_a(const QString& empresa);
  void eliminar_empresa(const QString& empresa, const QString& nit);

  // New rows in the catalogue behind an entry of the menu "Configuración".
  void agregar(const QString& catalogo, const std::vector<Campos>& filas);
  void agregar_cuentas(const std::vector<QStringList>& cuentas);  // code, name and class
  // From another company: its chart, and a document type, whose accounts are chosen anew.
  void copiar_cuentas_de(const QString& empresa);
  void copiar_tipos(const std::vector<std::pair<QString, Campos>>& tipos);
  void abrir_ano();

  // Documents of a month, one type after the other.
  Ventana abrir_diario(const QString& mes, const QString& tipo);
  void cambiar_tipo(Ventana& diario, const QString& tipo);
  // The next total belongs into this column of the VAT books: - goods, + services, * fuel.
  void reportar_en(int tecla);
  void anotar(Ventana& diario, const Campos& encabezado, const std::vector<Partida>& partidas = {});

  void cerrar_hasta(const QString& mes);
  void reabrir(const QString& mes);  // and all behind it
  void asentar_el_cierre();          // of the year, in its first open month

  // The first page of a report, with these answers to what it asks; of every one that the menu has.
  QString reporte(const QString& opcion, const Campos& respuestas);
  using Paginas = std::map<QString, QString>;
  Paginas reportes(const Campos& respuestas);

  // Months count on over the years: 13 is next January. A short month ends before the 31st.
  QString mes(int numero) const;  // "Enero de 2025"
  QString fecha(int dia, int mes) const;

  Oficina oficina{Oficina::MaquinaVacia{}};
  Ventana marco{nullptr};
  const QString ano;  // the program proposes last year to whoever begins

 private:
  bool ha_preguntado_ = true;  // the last report
};
