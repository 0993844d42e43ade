// The lines that the total of a document has written.
//
// It knows them whatever account the user has put there since, and a correction changes each by the
// difference. In lines that came another way, and after a deletion, its own are those that hold its amounts,
// on its accounts before any other, else whatever stands on its accounts. Only a tax stands there before it
// is sought by its amount elsewhere: an expense may be as large.
#pragma once

#include "journal/impuestos.h"
#include "journal/lineas.h"

// Where an entry books otherwise than its total says: "240.00 de IVA y su total 120.00"; else "".
Text comparar_con_el_total(const Number& hay, const Number& del_total, const Text& que = "");

class LineasDelTotal {
 public:
  explicit LineasDelTotal(DataStore& lineas) : lineas_(lineas) {}

  // Other lines have come. Before their total changes it is told what it would book today; the taxes that it
  // has booked are those of the lines, whatever party, type and rates say by now.
  void olvidar() { partes_.clear(); }
  void recordar(const std::vector<Monto>& montos);

  // Books the total, or corrects it. What the user has taken away isn't written again.
  void contabilizar(const std::vector<Monto>& de_ahora, const LineaNueva& nueva);
  // Type, party or rates have changed since. Its accounts and amounts follow where nobody has touched them.
  void poner_al_dia(const std::vector<Monto>& de_ahora, const LineaNueva& nueva);

  // The line of the complement while a new entry is as its total wrote it, and lacks only the user's own
  // account there; else 0.
  int por_nombrar() const;
  // The key of the complement's line, which changes when a tax comes before it; null without one.
  Text linea_del_complemento() const;
  bool hay();  // whether the entry has any
  // Whether it is one that may be written anew: the user has put neither another amount there, nor what was
  // paid or a tax on another account.
  bool cede(int fila) const;
  // Whether it has more than what the total alone has written, with that description; anywhere, or there.
  bool hay_ajenas(const Text& descripcion, const Text& cuenta) const;
  // The total alone; now, or also before it was stored.
  bool la_ha_escrito(int fila, const Text& descripcion, bool ahora = true) const;
  Monto::Papel papel_de(int fila) const;  // that of the complement for any other line
  // Of the lines that are neither the party's nor a tax, the last one takes up to so many cents that are left
  // over. More is shared by all of them, each in its proportion.
  void redondear(const Number& centavos);
  void repartir_lo_que_sobra();

  // What the entry books otherwise than the total says, "" when they agree: "240.00 de IVA y su total
  // 120.00". Of the taxes, and with `que` also of the total itself, whose line the user may have put on
  // another account.
  Text discrepancia(const std::vector<Monto>& montos, const char* que = nullptr);
  // The same of what stands on one account.
  Text discrepancia_en(const Text& cuenta, const Number& cantidad, const char* que) const;

 private:
  struct Parte : Monto {  // with what was booked last
    Parte(const Monto& monto) : Monto(monto) {}
    Text linea = null;  // the key of its line; null before there is one, "" once the user has taken it away
    Number no_cupo;     // what its line couldn't take without changing sides
  };

  bool esta_completo() const;
  bool ha_escrito() const;
  int fila_de(const Parte& parte) const;
  bool esta_intacta(const Parte& parte) const;
  bool es_suya(const Parte& parte) const;
  bool esta_en(const Parte& parte, int fila) const;
  bool es_de_alguna(int fila) const;
  bool es_del_gasto(int fila) const;
  Number lleva(const Parte& parte, const Number& del_total) const;
  std::vector<int> otras() const;
  void buscar(int centavos = 0);
  Value empezar(const std::vector<Monto>& montos);
  std::vector<Monto> con_las_de_antes(std::vector<Monto> montos);
  bool cambiar(Parte& parte, const Number& antes, const Number& cambio, const LineaNueva& nueva);
  int agregar(Parte& parte, const LineaNueva& nueva);
  void dejar_al_final(Parte& parte);

  DataStore& lineas_;
  std::vector<Parte> partes_;
};
