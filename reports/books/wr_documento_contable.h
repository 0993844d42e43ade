// Prints a stored journal document, whose key is the window's message.
#pragma once

#include "reports/framework/w_ruzavoz_reporte.h"

class wr_documento_contable : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_documento_contable() : wr_documento_contable("dwr_documento_contable") {}

 protected:
  explicit wr_documento_contable(const char* definicion)
      : w_ruzavoz_reporte("Asiento Contable", definicion) {}

 private:
  int dw_1_ue_recuperar() override;
  Text wf_nombre() const override { return title(); }  // the message isn't a menu item here
};

// The short form of a journal document, to be signed.
class wr_documento_contable_formato2 : public wr_documento_contable {
  Q_OBJECT

 public:
  wr_documento_contable_formato2() : wr_documento_contable("dwr_documento_contable_formato2") {}
};
