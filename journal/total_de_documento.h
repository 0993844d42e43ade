// The total of the document that is being entered: its taxes, its columns in the VAT books, and what it
// books.
#pragma once

#include <functional>

#include "journal/lineas_copiadas.h"
#include "runtime/values/name.h"

class TotalDeDocumento {
 public:
  // With its lines, and the time stamp of those that are entered now.
  TotalDeDocumento(DocumentoContable& documento, DataStore& lineas, const Text& marca_de_tiempo)
      : documento_(documento), asiento_(lineas), marca_de_tiempo_(marca_de_tiempo), lineas_(lineas) {}

  // ---- what changes it. First it finds out which lines it has, and what holds by now. Where that can't be
  // read nothing changes, and false is told after a message.
  // `cambio` puts another total or another distribution into the header; false gives up, and books nothing.
  // What is withheld follows, unless the user has typed it and wants to keep it.
  bool cambiar(const std::function<bool()>& cambio);
  bool cambiar_de_nit(const Text& nit, const std::function<bool()>& cambio);  // if its rates differ
  bool retener(const Value& retencion);                                       // the user knows it better
  bool eliminar_linea(int fila);  // of which it may be a part: it doesn't come back
  // A new one is booked with the accounts of its type and the taxes of its party as they are by now: the
  // balances of parties and banks go by them. A withheld tax that isn't the reckoned one is the user's.
  bool poner_al_dia();

  // ---- lines of another document, which is read first
  bool leer(const Text& id, Modelo& modelo, bool es_plantilla = false);
  bool la_escribio_ahora(int fila) const;  // the total alone, and it isn't stored yet
  bool hay_otras_lineas() const;
  void copiar(std::shared_ptr<const Modelo> modelo);
  bool tiene_las_cuentas_de(const Modelo& plantilla) const;
  // The lines whose place a template takes: what the total has written, unless the user has put another
  // amount there, or the total or a tax on another account; and a copy that is untouched.
  std::vector<int> las_que_ceden() const;
  bool lleva_su_total() const { return lineas_.fila_de(Monto::Documento) > 0; }

  void olvidar();                                            // another document has come
  int por_nombrar() const { return lineas_.por_nombrar(); }  // the line that lacks the user's own account

  // ---- in the VAT books
  bool alcanza() const;                      // for what stands apart there
  std::vector<Name> partes_sin_iva() const;  // what stands apart, when there is nothing else
  // The column, from 1, where most of it stands: goods, services or fuel. Without an amount there it is that
  // of the party's last document of the type; 0 for none. One gets all that carries VAT.
  int columna() const;
  void llevar_a(int columna);

  // ---- what is wrong with it, "" for nothing
  Text objecion_a_retener(const Value& retencion) const;
  bool hay_cambios() const;   // whether it books something else than what is stored
  Text discrepancia() const;  // what the entry books otherwise than the total says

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
  void contabilizar();  // as the header stands

  DocumentoContable& documento_;
  DataStore& asiento_;
  const Text& marca_de_tiempo_;
  LineasDelTotal lineas_;
  LineasCopiadas copiadas_{asiento_};
  DataStore tipo_de_ahora_{"d_tipo_de_documento"};
  Tasas tasas_;           // as they were read last
  Tasas contabilizadas_;  // of a new document, when its total was reckoned last
  bool se_escribio_la_retencion_ = false;
};
