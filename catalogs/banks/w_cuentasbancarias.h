// The bank accounts of the company, each with the ledger account that carries it in the books.
#pragma once

#include "ui/base/w_base_1_entidad.h"

class w_cuentasbancarias : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_cuentasbancarias();

 private:
  void wf_llenar_listas() override;
  bool wf_confirmar() override;         // asks before a bank account gets another ledger account
  Fault wf_antes_de_salvar() override;  // moves document types to the new ledger account
};
