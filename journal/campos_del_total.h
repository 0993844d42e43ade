// The header's fields for the total and for the tax withheld from it: which amounts they accept, and what the
// user is asked about them.
#pragma once

#include "journal/total_de_documento.h"
#include "runtime/window/datawindow.h"

// Why a document can't have a total with this sign; "" if it can.
Text objecion_al_signo(const DocumentoContable& documento, const Value& valor);

class CamposDelTotal {
 public:
  CamposDelTotal(DataWindow& encabezado, DocumentoContable& documento, TotalDeDocumento& total)
      : encabezado_(encabezado), documento_(documento), total_(total) {}

  // These functions return false if the amount isn't accepted: the user has cancelled, or has been told why.
  bool aceptar_valor(const Value& valor);
  bool aceptar_retencion(const Value& retencion);
  bool distribuir();  // the user divides the total among the columns of the VAT books; false if cancelled

 private:
  bool distribuir_en_dialogo();
  bool repartir(const std::vector<Name>& partes);
  void elegir_columna();

  DataWindow& encabezado_;
  DocumentoContable& documento_;
  TotalDeDocumento& total_;
  bool se_distribuye_ = false;  // true while `distribuir()` runs, which books a newly typed total itself
};
