// The fields of the header for the total and the tax that is withheld of it: what they take, and what the
// user is asked about it.
#pragma once

#include "journal/total_de_documento.h"
#include "runtime/window/datawindow.h"

// Why a document can't have that total, "" when it can.
Text objecion_al_signo(const DocumentoContable& documento, const Value& valor);

class CamposDelTotal {
 public:
  CamposDelTotal(DataWindow& encabezado, DocumentoContable& documento, TotalDeDocumento& total)
      : encabezado_(encabezado), documento_(documento), total_(total) {}

  // False after a message when it is refused.
  bool aceptar_valor(const Value& valor);
  bool aceptar_retencion(const Value& retencion);
  bool distribuir();  // into the columns of the VAT books, by hand; false when he gives up

 private:
  bool distribuir_en_dialogo();
  bool repartir(const std::vector<Name>& partes);
  void elegir_columna();

  DataWindow& encabezado_;
  DocumentoContable& documento_;
  TotalDeDocumento& total_;
  bool se_distribuye_ = false;  // which also books the total that was just typed
};
