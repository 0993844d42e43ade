// Checklists for a new company, a short and a detailed one. They contain only fixed text, so only the buttons
// for exporting and printing are enabled.
#pragma once

#include "app/conexiones.h"
#include "reports/framework/w_ruzavoz_reporte.h"

class wr_checklist_detallado : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_checklist_detallado() : wr_checklist_detallado("d_checklist_detallado", "m_ruzavoz_reporte") {}

 public slots:
  void ue_postopen() override {}
  void uo_botones_constructor() override {
    w_ruzavoz_reporte::uo_botones_constructor();
    for (int boton = 1; boton <= 7; ++boton) uo_botones.boton(boton).setEnabled(false);
  }
  void dw_1_constructor() override {
    dw_1.set_transaction(conexionbd.of_bd());
    dw_1.insert();
  }

 protected:
  wr_checklist_detallado(const char* definicion, const char* menu)
      : w_ruzavoz_reporte("Reporte", definicion, menu) {}
};

class wr_checklist_para_comenzar : public wr_checklist_detallado {
  Q_OBJECT

 public:
  wr_checklist_para_comenzar() : wr_checklist_detallado("d_checklist", "m_ruzavoz_sheet") {}
};
