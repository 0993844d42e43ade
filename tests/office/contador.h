// An accountant who keeps the books of several companies. Each function is one of his tasks, done through the
// program's menu and windows.
#pragma once

#include <map>

#include "tests/driver/oficina.h"

class Contador : public testing::Test {
 public:
  using Campos = std::vector<std::pair<QString, QString>>;  // titles of fields, and texts to type there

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

  // Adds rows to a catalogue, named by its item in the menu "Configuración".
  void agregar(const QString& catalogo, const std::vector<Campos>& filas);
  void agregar_cuentas(const std::vector<QStringList>& cuentas);  // code, name and type of each account
  // Copy from another company: the chart of accounts, and document types, whose accounts are chosen again.
  void copiar_cuentas_de(const QString& empresa);
  void copiar_tipos(const std::vector<std::pair<QString, Campos>>& tipos);
  void abrir_primer_ano();
  void abrir_ano();  // opens the year after the last one

  // Open the documents of a month, one type after the other.
  Ventana abrir_diario(const QString& mes, const QString& tipo);
  void cambiar_tipo(Ventana& diario, const QString& tipo);
  // Chooses the column of the next total in the VAT books: - goods, + services, * fuel.
  void reportar_en(int tecla);
  void anotar(Ventana& diario, const Campos& encabezado, const std::vector<Partida>& partidas = {});

  void cerrar_hasta(const QString& mes);
  void reabrir(const QString& mes);  // opens the month and all later ones of its year again
  void asentar_el_cierre();          // books the year's closing entry in its first open month

  // Return the first page of a report, or of all reports in the menu. `respuestas` answers their dialogs.
  QString reporte(const QString& opcion, const Campos& respuestas);
  using Paginas = std::map<QString, QString>;
  Paginas reportes(const Campos& respuestas);

  // Months count on beyond the year: 13 is next January. In a short month, 31 is the last day.
  QString mes(int numero) const;  // "Enero de 2025"
  QString fecha(int dia, int mes) const;

  Oficina oficina{Oficina::MaquinaVacia{}};
  Ventana marco{nullptr};
  // The first year of all companies, two years before the current one: then a fiscal year that begins in July
  // has ended, too, whenever the test runs. Otherwise the program would ask before it closes the year.
  const QString ano;

 private:
  bool ha_preguntado_ = true;  // the last report opened a dialog
};
