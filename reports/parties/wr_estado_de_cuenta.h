// The statement of a party's account between two dates.
#pragma once

#include "common/saldos.h"
#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// Asks for a NIT and two dates and shows that party's account, either as supplier or as customer.
// Both reports share the questions and the retrieval; what differs is the word for the party, the
// definition, the function that computes the opening balance and the first date proposed. The
// derived class passes the first three to the protected constructor and sets the date itself.
class wr_estado_de_cuenta_de_proveedor : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_estado_de_cuenta_de_proveedor()
      : wr_estado_de_cuenta_de_proveedor("proveedor", "dwr_estado_de_cuenta_cxp", f_saldo_anterior_cxp) {}

 protected:
  using SaldoAnterior = Number (*)(const Text& empresa, const Text& nit, const Date& fecha);
  wr_estado_de_cuenta_de_proveedor(const char* quien, const char* definicion, SaldoAnterior saldo_anterior)
      : w_ruzavoz_reporte(Text("Estado de cuenta de un ") + quien, definicion),
        is_quien(quien),
        saldo_anterior_(saldo_anterior) {
    ii_help_topic_id = 5;
  }
  // Protected so that the customer's report can propose another date. Here it is the first day of
  // the current month.
  Date id_fecha_inicio = date(year(today()), month(today()), 1);

 private:
  Preguntas preguntas() override {
    return {"Estado de cuenta de " + is_quien,
            {{"nit", is_nit}, {"fecha_inicio", id_fecha_inicio}, {"fecha_final", id_fecha_final}},
            "No encuentro ese NIT entre los clientes y proveedores."};
  }
  int dw_1_ue_recuperar() override;

  const Text is_quien;
  // Must belong to the same side as the definition, payable or receivable; otherwise the opening
  // balance wouldn't fit the movements listed below it.
  const SaldoAnterior saldo_anterior_;
  Text is_nit;
  Date id_fecha_final = today();
};

class wr_estado_de_cuenta_de_cliente : public wr_estado_de_cuenta_de_proveedor {
  Q_OBJECT

 public:
  wr_estado_de_cuenta_de_cliente()
      : wr_estado_de_cuenta_de_proveedor("cliente", "dwr_estado_de_cuenta_cxc", f_saldo_anterior_cxc) {
    // Runs after the base has set its own date and replaces it: on 15 May 2024, a customer's
    // statement proposes 1 January and a supplier's 1 May.
    id_fecha_inicio = date(year(today()), 1, 1);
  }
};
