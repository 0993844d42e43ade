// The total of the document that is being entered: its taxes, its columns in the VAT books, and the journal
// lines that the program writes for it.
#pragma once

#include <functional>

#include "journal/lineas_copiadas.h"
#include "runtime/values/name.h"

class TotalDeDocumento {
 public:
  // `lineas` are the journal lines of the document; new ones get `marca_de_tiempo`.
  TotalDeDocumento(DocumentoContable& documento, DataStore& lineas, const Text& marca_de_tiempo)
      : documento_(documento), asiento_(lineas), marca_de_tiempo_(marca_de_tiempo), lineas_(lineas) {}

  // ---- changes
  // Each of these first reads the present tax rates, and finds the lines that belong to the total. If the
  // rates can't be read, it changes nothing and returns false after a message.
  //
  // `cambio` writes another total or another distribution into the header; if it returns false, nothing is
  // booked. The withheld tax is calculated again, unless the user has typed it and wants to keep it.
  bool cambiar(const std::function<bool()>& cambio);
  // `cambio` writes the new NIT into the header. If this party has other tax rates than the former one, the
  // total is booked again.
  bool cambiar_de_nit(const Text& nit, const std::function<bool()>& cambio);
  // Books the withheld tax that the user has typed.
  bool retener(const Value& retencion);
  // Deletes a line. If the program wrote it for the total, it isn't written again.
  bool eliminar_linea(int fila);
  // Call this before a save. If the type's accounts or the tax rates have changed since a new document was
  // booked, it is booked again, because the balances of customers, suppliers and banks are calculated with
  // the type's present accounts. A withheld tax that the user has typed stays.
  bool poner_al_dia();

  // ---- lines copied from another document; call `leer()` first
  bool leer(const Text& id, Modelo& modelo, bool es_plantilla = false);
  bool la_escribio_ahora(int fila) const;  // whether the line is unsaved, and just as the program wrote it
  bool hay_otras_lineas() const;
  void copiar(std::shared_ptr<const Modelo> modelo);
  bool tiene_las_cuentas_de(const Modelo& plantilla) const;
  // The rows that a template replaces: the lines that the program wrote for the total, unless the user has
  // changed their amounts. A total or a tax that he has put on another account stays, too. If the whole entry
  // is a copy with unchanged amounts, all of its lines are replaced.
  std::vector<int> filas_reemplazables(const Modelo& plantilla) const;
  bool lleva_su_total() const { return lineas_.fila_de(Monto::Documento) > 0; }

  void olvidar();  // call this when another document is shown
  // The expense line whose account the next typed account replaces; 0 if there is none.
  int fila_del_gasto_propuesto() const { return lineas_.fila_del_gasto_propuesto(); }

  // ---- in the VAT books
  bool cubre_sus_partes() const;  // whether the total isn't smaller than imports, exports and other taxes
  // The columns of imports, exports and other taxes that have an amount, if the total consists only of them;
  // else none.
  std::vector<Name> partes_sin_iva() const;
  // The column of the VAT books to propose: 1 goods, 2 services, 3 fuel. It is the one that has the largest
  // part of the total now. If all are empty, it is that of the party's last document of this type, or else of
  // the month's last one that isn't mainly fuel. 0 if there is none.
  int columna() const;
  // Puts the total, less imports, exports and other taxes, into one of these three columns.
  void llevar_a(int columna);

  // ---- checks; a text is "" if nothing is wrong
  Text objecion_a_retener(const Value& retencion) const;
  bool hay_cambios() const;   // whether the party, an amount or a line differs from what is stored
  Text discrepancia() const;  // where the journal lines don't agree with the total

 private:
  bool es_la_calculada() const;
  bool conocer(bool con_columna = false);
  bool leer_tasas(const Text& nit, Tasas& tasas, bool con_columna = false);
  bool leer_tipo(const Text& nit, Tasas& tasas, bool con_columna = false);
  Number lo_que_va_aparte() const;
  LineaNueva linea_nueva() const;
  std::vector<Monto> montos() const { return montos_de(documento_, tasas_); }
  void calcular();
  void contabilizar(const Value& retencion);
  void contabilizar();  // books the total, with the withheld tax that the header has

  DocumentoContable& documento_;
  DataStore& asiento_;
  const Text& marca_de_tiempo_;
  LineasDelTotal lineas_;
  LineasCopiadas copiadas_{asiento_};
  DataStore tipo_de_ahora_{"d_tipo_de_documento"};
  Tasas tasas_;           // the tax rates that were read last
  Tasas contabilizadas_;  // the tax rates with which a new document was last booked
  bool se_escribio_la_retencion_ = false;
};
