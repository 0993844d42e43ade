// The VAT books: of the company or of a branch, in their present and in former layouts.
#pragma once

#include "reports/tax/w_libro_de_iva.h"

// ---- purchases

class wr_iva_credito_v3 : public w_libro_de_iva {
  Q_OBJECT

 public:
  wr_iva_credito_v3() : w_libro_de_iva("IVA compras", "dwr_iva_credito_v3", {.version = 3}) {
    ib_boton_de_ayuda = true;
  }
};

class wr_iva_credito_v3_sucursal : public w_libro_de_iva {
  Q_OBJECT

 public:
  wr_iva_credito_v3_sucursal()
      : w_libro_de_iva("IVA Compras de Sucursal", "dwr_iva_credito_v3_sucursal",
                       {.version = 3, .de_sucursal = true}) {}
};

class wr_iva_credito_v2 : public w_libro_de_iva {
  Q_OBJECT

 public:
  wr_iva_credito_v2()
      : w_libro_de_iva("IVA compras versión ampliada", "dwr_iva_credito_v2",
                       {.version = 2, .recuerda = false}) {}
};

class wr_iva_credito : public w_libro_de_iva {
  Q_OBJECT

 public:
  wr_iva_credito() : w_libro_de_iva("IVA Compras", "dwr_iva_credito", {.version = 1, .recuerda = false}) {}
};

// ---- sales

class w_libro_de_ventas : public w_libro_de_iva {
  Q_OBJECT

 protected:
  w_libro_de_ventas(const Text& titulo, const char* definicion, const Libro& libro)
      : w_libro_de_iva(titulo, definicion, libro, "IVA Débito") {}
};

class wr_iva_debito_v2 : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito_v2() : w_libro_de_ventas("IVA Ventas", "dwr_iva_debito_v2", {.version = 2}) {}
};

class wr_iva_debito_v2_sucursal : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito_v2_sucursal()
      : w_libro_de_ventas("IVA Ventas de Sucursal", "dwr_iva_debito_v2_sucursal",
                          {.version = 2, .de_sucursal = true}) {}
};

class wr_iva_debito : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito() : w_libro_de_ventas("IVA Ventas", "dwr_iva_debito", {.version = 1, .recuerda = false}) {}
};

class wr_iva_debito_v2_por_dia : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito_v2_por_dia()
      : w_libro_de_ventas("IVA Ventas", "dwr_iva_debito_v2",
                          {.version = 2, .recuerda = false, .por_dia = true}) {}
};

class wr_iva_debito_v2_sucursal_por_dia : public w_libro_de_ventas {
  Q_OBJECT

 public:
  wr_iva_debito_v2_sucursal_por_dia()
      : w_libro_de_ventas("IVA Ventas de Sucursal", "dwr_iva_debito_v2_sucursal",
                          {.version = 2, .de_sucursal = true, .por_dia = true}) {}
};
