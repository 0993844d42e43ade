// The VAT books: of the company or of a branch, in their present and in former layouts.
#pragma once

#include "reports/tax/w_libro_de_iva.h"

// ---- purchases

class w_libro_de_compras : public w_libro_de_iva {
  Q_OBJECT

 protected:
  // Static, because the derived constructors pass one of these forms to the base before any member
  // of the object exists.
  static constexpr Forma de_la_empresa{"IVA compras", "dwr_iva_credito_v3"};
  static constexpr Forma de_sucursal{"IVA Compras de Sucursal", "dwr_iva_credito_v3_sucursal"};

  // The base gets both forms, whichever one opens first, because elegir_forma() may switch between
  // them after a change of company. `forma` sets only the initial title and definition.
  explicit w_libro_de_compras(const Forma& forma)
      : w_libro_de_iva({.version = 3, .de_la_empresa = de_la_empresa, .de_sucursal = de_sucursal}, forma) {}
};

class wr_iva_credito_v3 : public w_libro_de_compras {
  Q_OBJECT

 public:
  wr_iva_credito_v3() : w_libro_de_compras(de_la_empresa) { ib_boton_de_ayuda = true; }
};

class wr_iva_credito_v3_sucursal : public w_libro_de_compras {
  Q_OBJECT

 public:
  wr_iva_credito_v3_sucursal() : w_libro_de_compras(de_sucursal) {}
};

class wr_iva_credito_v2 : public w_libro_de_iva {
  Q_OBJECT

 public:
  // Without a form for a branch, elegir_forma() returns early and the book stays that of the whole
  // company. As a purchases book below version 3, it also warns about documents of small
  // taxpayers.
  wr_iva_credito_v2()
      : w_libro_de_iva(
            {.version = 2, .de_la_empresa = {"IVA compras versión ampliada", "dwr_iva_credito_v2"}}) {}
};

class wr_iva_credito : public w_libro_de_iva {
  Q_OBJECT

 public:
  // leer() passes the version to the retrieval, so it belongs to the definition named beside it.
  wr_iva_credito() : w_libro_de_iva({.version = 1, .de_la_empresa = {"IVA Compras", "dwr_iva_credito"}}) {}
};

// ---- sales

class w_libro_de_ventas : public w_libro_de_iva {
  Q_OBJECT

 protected:
  static constexpr Forma de_la_empresa{"IVA Ventas", "dwr_iva_debito_v2"};
  static constexpr Forma de_sucursal{"IVA Ventas de Sucursal", "dwr_iva_debito_v2_sucursal"};

  // `por_dia` makes dw_1_ue_recuperar() read into a separate store and add up from there, instead
  // of reading straight into the window.
  explicit w_libro_de_ventas(const Forma& forma, bool por_dia = false)
      : w_libro_de_iva({.version = 2,
                        .es_de_ventas = true,
                        .por_dia = por_dia,
                        .de_la_empresa = de_la_empresa,
                        .de_sucursal = de_sucursal},
                       forma) {}
};

class wr_iva_debito_v2 : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito_v2() : w_libro_de_ventas(de_la_empresa) {}
};

class wr_iva_debito_v2_sucursal : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito_v2_sucursal() : w_libro_de_ventas(de_sucursal) {}
};

class wr_iva_debito_v2_por_dia : public w_libro_de_ventas {
  Q_OBJECT

 public:
  // Has the same definition as the book with a line for each document. The lines are joined only
  // after the retrieval, by reunir_por_dia().
  wr_iva_debito_v2_por_dia() : w_libro_de_ventas(de_la_empresa, true) {}
};

class wr_iva_debito_v2_sucursal_por_dia : public w_libro_de_ventas {
  Q_OBJECT

 public:
  // If a change of company switches the form, the book keeps its lines by day, because `por_dia`
  // doesn't depend on the form.
  wr_iva_debito_v2_sucursal_por_dia() : w_libro_de_ventas(de_sucursal, true) {}
};

class wr_iva_debito : public w_libro_de_iva {
  Q_OBJECT

 public:
  wr_iva_debito()
      : w_libro_de_iva(
            {.version = 1, .es_de_ventas = true, .de_la_empresa = {"IVA Ventas", "dwr_iva_debito"}}) {}
};
