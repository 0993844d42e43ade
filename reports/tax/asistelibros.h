// Two reports, for the purchases and the sales. They tell the user how to fill in each field of the records
// that the tax authority's program imports.
#pragma once

#include "app/globales.h"
#include "reports/tax/w_libro_de_iva.h"

// Explains the fields of a purchase. Asks the same questions as a VAT book, though the answers change nothing
// in this report.
class wr_asistelibros_compras : public w_libro_de_iva {
  Q_OBJECT

 public:
  wr_asistelibros_compras() : wr_asistelibros_compras("IVA Compras", "d_asistelibros_compras") {}

 protected:
  wr_asistelibros_compras(const char* titulo, const char* definicion)
      : w_libro_de_iva({.de_la_empresa = {titulo, definicion}}) {}

 private:
  int dw_1_ue_recuperar() override { return dw_1.retrieve(gs_id_empresa); }
  Text wf_aviso_de_datos_omitidos() const override { return ""; }
};

class wr_asistelibros_ventas : public wr_asistelibros_compras {
  Q_OBJECT

 public:
  wr_asistelibros_ventas() : wr_asistelibros_compras("IVA Ventas", "d_asistelibros_ventas") {}
};
