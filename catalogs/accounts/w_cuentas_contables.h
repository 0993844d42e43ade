// The company's chart of accounts. While it is empty, the user can import one from another company or from a
// file; later the chart can be exported to a file.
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
  Fault wf_leer_repetidas(QStringList& repetidas) const;  // accounts with a code that is already in use
  bool wf_confirmar_codigos();
  bool wf_confirmar_clases();    // asks about new accounts such as an asset among expenses
  bool wf_confirmar_utilidad();  // asks before the balance sheet shows the profit in another account
  bool wf_confirmar_usos();      // asks about accounts in use that an imported chart lacks or renames
  bool wf_es_otro_catalogo() const { return ib_importadas && dw_1.row_count() > 0; }
  Fault wf_revisar_usos() const;  // refuses the save if others have changed what `usos_` contains
  int wf_fila_que_reemplaza(const UsoDeCuenta& uso) const;
  Value wf_clasificacion(const Value& tipo);  // null for an unknown type
  // Sets the account's level, and whether it is a title or takes entries. Both follow from its code.
  void wf_uso_y_nivel(DataStore& cuentas, int fila, const Text& cuenta) const;

  Text is_mascara;  // the mask with which codes are shown and typed: "#-##-###"
  // The company's stored mask. `is_mascara` differs from it only until an imported chart is saved.
  Text is_mascara_guardada;
  bool ib_importadas = false;
  QStringList repetidas_;          // accounts with a code already in use, which the user accepts
  std::vector<UsoDeCuenta> usos_;  // document types and bank accounts that use the accounts being replaced
};
