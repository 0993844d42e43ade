// The chart of accounts of the company. While it is empty, it can be taken over from another company or from
// a file; later it can be written to one.
#pragma once

#include "common/usos.h"
#include "ui/base/w_base_1_entidad.h"

class w_cuentas_contables : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_cuentas_contables();

 public slots:
  int dw_1_ue_recuperar() override;
  void dw_1_ue_eliminar() override;
  int dw_1_itemchanged(int fila, Text campo, Text texto);
  int dw_1_ue_salvar() override;
  void ue_importar() override;

 private:
  void wf_llenar_listas() override;
  bool wf_confirmar() override {
    return wf_confirmar_codigos() && wf_confirmar_clases() && wf_confirmar_utilidad() && wf_confirmar_usos();
  }
  Fault wf_antes_de_salvar() override;
  Fault wf_despues_de_salvar() override;

  void wf_importacion_bdd();
  void wf_importacion_archivo();
  void wf_exportacion_archivo();
  Fault wf_revisar_codigos(DataStore& cuentas) const;
  void wf_agregar_cuentas(const DataStore& origen);

  void wf_leer_mascara();
  void wf_usar_mascara(const Text& as_mascara);
  Fault wf_revisar_formato();
  Fault wf_leer_repetidas(QStringList& repetidas) const;  // accounts whose code new ones take, too
  bool wf_confirmar_codigos();
  bool wf_confirmar_clases();    // new accounts unlike those beside them
  bool wf_confirmar_utilidad();  // another account that shows the period's profit
  bool wf_confirmar_usos();      // of accounts that a chart taken over hasn't got
  bool wf_es_otro_catalogo() const { return ib_importadas && dw_1.row_count() > 0; }
  Fault wf_revisar_usos() const;  // whether they are still those that the user was asked about
  int wf_fila_que_reemplaza(const UsoDeCuenta& uso) const;
  Value wf_clasificacion(const Value& tipo);  // null for one that doesn't exist
  void wf_uso_y_nivel(DataStore& cuentas, int fila, const Text& cuenta) const;  // derived from the code

  Text is_mascara;           // under which codes are shown and typed
  Text is_mascara_guardada;  // the company's; another one only until copied accounts are saved
  bool ib_importadas = false;
  QStringList repetidas_;          // those that the user accepts
  std::vector<UsoDeCuenta> usos_;  // of the accounts that the imported ones replace
};
