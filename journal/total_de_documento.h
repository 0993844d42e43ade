// The total of the document that is being entered: its taxes, its columns in the VAT books, and what it
// books.
//
// Whoever changes it calls `conocer()` first, and then one of those that book it.
#pragma once

#include "journal/lineas_del_total.h"
#include "runtime/values/name.h"

struct Modelo;

class TotalDeDocumento {
 public:
  // The header, after dw_documentos_contables, its lines, the one row of its type, after d_tipo_de_documento,
  // and the time stamp of lines that are entered now.
  TotalDeDocumento(DataStore& documento, DataStore& lineas, DataStore& tipo, const Text& marca_de_tiempo)
      : lineas(lineas),
        documento_(documento),
        asiento_(lineas),
        tipo_(tipo),
        marca_de_tiempo_(marca_de_tiempo) {}

  // ---- what holds by now; where it can't be read nothing changes, and false is told after a message
  bool leer_tasas(const Text& nit, Tasas& tasas) const { return leer_tasas(nit, tasas, nullptr); }
  bool conocer();  // the rates of its party, and the lines that it has
  // A new one is booked with the accounts of its type and the taxes of its party as they are by now: the
  // balances of parties and banks go by them. A withheld tax that isn't the reckoned one is the user's.
  bool poner_al_dia();

  // ---- in the VAT books
  bool alcanza() const;                      // for what stands apart there
  std::vector<Name> partes_sin_iva() const;  // what stands apart, when there is nothing else
  // The column, from 1, where most of it stands: goods, services or fuel. Without an amount there it is that
  // of the party's last document of the type; 0 for none. One gets all that carries VAT.
  int columna() const;
  void llevar_a(int columna);

  // ---- what it books
  void calcular();  // with the tax that is withheld of it, or that the user has typed and wants to keep
  void calcular_con(const Tasas& tasas);                  // of another party, if they differ
  Text objecion_a_retener(const Value& retencion) const;  // "" for none
  void retener(const Value& retencion);                   // the user knows it better
  // Lines of another document. Amounts grow as the total does; without one of the totals they stay as they
  // are. Where the total has no lines, these become its own and follow it. They carry their own descriptions,
  // or all the one given.
  void copiar(const Modelo& modelo, const std::vector<int>& filas, const Text& descripcion = null);
  // What the entry books otherwise than the total says, "" for nothing.
  Text discrepancia();

  LineasDelTotal lineas;

 private:
  bool esta_guardado() const;
  bool es_la_calculada() const;
  bool leer_tasas(const Text& nit, Tasas& tasas, int* columna) const;
  bool leer_tipo(const Text& nit, DataStore& leido, Tasas& tasas) const;
  Number lo_que_va_aparte() const;
  LineaNueva linea_nueva() const;
  bool hay_cambios() const;
  void contabilizar();  // as the header stands

  DataStore& documento_;
  DataStore& asiento_;
  DataStore& tipo_;
  const Text& marca_de_tiempo_;
  Tasas tasas_;           // as they were read last
  Tasas contabilizadas_;  // of a new document, when its total was reckoned last
  bool se_escribio_la_retencion_ = false;
  int columna_anterior_ = 0;
};
