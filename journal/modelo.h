// Another document, whose lines are copied: one that the user chooses, or the template of a NIT.
#pragma once

#include <vector>

#include "journal/impuestos.h"

struct Modelo {
  // With the type that it has, and the rates of its party. A reversal is read as what it reverses.
  bool leer(const Text& id);
  // One serves documents of its own kind, that of an invoice also its credit note.
  bool sirve_para(const DocumentoContable& otro) const;
  // Several lines on one account become one.
  void juntar_cuentas();
  // On which account a line stands in a document whose total books `alli`: the total and its taxes on those
  // of that document.
  Cuenta cuenta_en(const std::vector<Monto>& alli, int fila) const;
  // The line of its total, if it stands on an account that neither type names, such as "Caja" for
  // "Proveedores"; else 0. Where both are banks or cash, it goes with the type.
  int total_en_otra_cuenta(const DocumentoContable& otro) const;
  bool deja_su_total = false;  // there
  // Whether it holds a tax that the total of that one lacks.
  bool se_va_en(const std::vector<Monto>& alli, int fila) const;
  // What its total books, on the accounts of that one. Taxes that it lacks are left to fall away.
  std::vector<Monto> montos_en(const std::vector<Monto>& alli) const;

  DataStore encabezado{"dw_documentos_contables"}, lineas{"d_copia_de_detalles_contables"},
      tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};
  std::vector<Monto> montos;  // what its total books

 private:
  const Monto* parte_del_total(int fila) const;  // that the line stands for; null for what the total is for
};
