// Lets the user choose an account from the deepest level of the current company's chart. The answer's `text`
// is the account's code without dashes. Its `object` is the account's key, because several accounts may have
// the same code. If the window is opened with "D", the list begins with the last code.
#pragma once

#include "app/globales.h"
#include "runtime/values/functions.h"
#include "ui/select/si_no_hay.h"
#include "ui/select/ws_basica.h"

class ws_cuentas_contables : public ws_basica {
  Q_OBJECT

 public:
  ws_cuentas_contables()
      : ws_basica("Selección de la cuenta", "dws_cuentas_contables", {"cuenta", "nombre"}, "cuenta") {}

 private:
  Text wf_si_no_hay() const override { return si_no_hay::cuentas; }
  int wf_recuperar(const Text& parametro) override {
    dw_1.column("cuenta").set_mask(gs_mascara_empresa);
    if (upper(left(parametro, 1)) == "D") dw_1.set_sort("cuenta D");
    return dw_1.retrieve(gs_id_empresa, gi_niveles_nomenclatura);
  }
  Message wf_respuesta() const override {
    Message cuenta = ws_basica::wf_respuesta();
    cuenta.object = Text(dw_1.get(dw_1.first_selected(), "id_cuenta_contable"));
    return cuenta;
  }
};
