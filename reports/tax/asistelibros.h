// How the records are filled that the tax authority's program imports: a sheet for each VAT book.
#pragma once

#include "app/globales.h"
#include "reports/framework/w_ruzavoz_reporte.h"

class wr_asistelibros_compras : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_asistelibros_compras() : wr_asistelibros_compras("IVA Compras", "d_asistelibros_compras") {}

 protected:
  wr_asistelibros_compras(const Text& titulo, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion) {}

 private:
  int dw_1_ue_recuperar() override { return dw_1.retrieve(gs_id_empresa); }
};

class wr_asistelibros_ventas : public wr_asistelibros_compras {
  Q_OBJECT

 public:
  wr_asistelibros_ventas() : wr_asistelibros_compras("IVA Ventas", "d_asistelibros_ventas") {}
};
